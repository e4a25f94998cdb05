// What follows from the clock of the converters: how far samples lag behind their moment, and when the engine can
// start.
#include "families/orlin/timingExpert.h"
#include "foundation/reportItems.h"
#include "qxmiox/ai/dsa/engineSettings.h"
#include "qxmiox/timing/rounding.h"
#include "registration/dsaTimebase.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tPXIe_QV_DSATimingExpert";
constexpr f64 kFixedClock = 100e6;  // Hz, counts the delays that don't depend on the synthesizer
constexpr u32 kMaximumDivider = 131071;

f64 tPXIe_QV_DSATimingExpert::getRequestedRate(Status& status) {
  const f64 highest = caps->dsa->maximumRate, lowest = caps->dsa->minimumRate;
  if (isOnDemand(status)) return highest;
  const bool isSinglePoint = isHardwareTimedSinglePoint(status);
  if (!isSinglePoint && isSet(engineRate)) reportNeedsSinglePoint(engineRate, status);
  if (isSinglePoint && !isSet(engineRate)) return highest;

  const f64 wanted = std::max(lowest, isSinglePoint ? engineRate.desired : rate.desired);
  if (!(wanted - highest < 1e-4)) {
    raise(status, {code::valueOutOfRange, kSource, 1481}, continuousRangeItems(rate.id, rate.desired, lowest, highest));
  }
  const bool isExact = ofChannels<u32>(attribute::bypassCalibration, status).getValue(status);
  return isExact || status.isFatal() ? wanted : roundRequestedRate(wanted);
}

void tPXIe_QV_DSATimingExpert::computeTiming(Status& status) {
  const f64 requested = getRequestedRate(status);
  if (status.isFatal()) return;
  clock = tOversampledClock::of(requested, status);
  engineRate.setValue(clock.getRate(), status);
  timebaseRate.setValue(clock.getFrequency(), status);
  taskDivider = clock.divider;
  taskRatio = clock.getRatio();

  const bool isSinglePoint = isHardwareTimedSinglePoint(status);
  const u32 share = isSinglePoint ? shareEngine(status) : 1;
  if (status.isFatal()) return;
  divisor.setValue(clock.getRatio() * share, status);
  rate.setValue(clock.getRate() / share, status);
  maximumRate.setValue(caps->dsa->maximumRate, status);
  computeDelays(status);
  if (isSinglePoint) limitRate(status);
  settleCommonEngineDelay(commonEngineDelay, engineDelay.coerced, {code::valueOutOfRange, kSource, 1275}, status);
}

// A single-point task gets one in so many samples of the engine. An external clock picks them, else the divider.
u32 tPXIe_QV_DSATimingExpert::shareEngine(Status& status) {
  const f64 actual = clock.getRate();
  const u32 share = floorToU32(actual / rate.desired);
  if (!clockSource.canRouteCurrentSource(status)) return share;
  if (!share || u64{taskDivider} * share > kMaximumDivider) {
    raise(status, {code::rateNotAccepted, kSource, 1565}, relatedItems(rate.id, rate.desired),
          item(report::suggestedLimit, actual / (kMaximumDivider / taskDivider)));
    return 0;
  }
  taskDivider *= share;
  taskRatio *= share;
  return share;
}

void tPXIe_QV_DSATimingExpert::computeDelays(Status& status) {
  delay = tConverterDelay::of(clock);
  const f64 actual = clock.getRate();
  const f64 ofConverter = (delay.filter + 1.0) / clock.getFrequency() + (delay.fixed + 1.0) / kFixedClock;
  const f64 samples = ofConverter * actual;
  partialSample = clock.getRatio() * (1 - (samples - std::floor(samples)));

  const f64 clocksPerSample = ofChannels<u32>(attribute::clocksPerSample, status).getValue(status);
  filterDelay = ofConverter + (clocksPerSample - 1) / actual;
  const bool isInSeconds = ofChannels<i32>(attribute::inputDelayUnits, status).getValue(status) == value::seconds;
  const f64 told = isInSeconds ? filterDelay : filterDelay * actual;
  ofChannels<f64>(attribute::inputFilterDelay, status).setValue(told, status);
  shiftSamples(status);
  computeEngineDelay(status);
}

void tPXIe_QV_DSATimingExpert::computeEngineDelay(Status& status) {
  using dsaTimebase::latency;
  if (status.isFatal()) return;
  const f64 frequency = clock.getFrequency();
  const f64 aligned = delay.alignment / frequency + latency;
  fixedEngineDelay.setValue(aligned + 5 / frequency, status);
  const bool followedStrategy = std::exchange(followsStrategy, isSet(strategyDelay) && !isSet(additionalEngineDelay));
  if (followedStrategy) additionalEngineDelay.setValue(additionalEngineDelay.desired, status);
  if (followsStrategy) followStrategy(aligned, status);
  offsetTicks = roundDoubleToU32((latency + additionalEngineDelay.coerced) * frequency, status);
  engineDelay.setValue((delay.alignment + 5 + offsetTicks) / frequency + 2.52e-5 + 7e-8, status);
}

// The engine starts so much later that its samples fall together with those of the other devices.
void tPXIe_QV_DSATimingExpert::followStrategy(f64 aligned, Status& status) {
  const f64 late = aligned - strategyDelay.coerced - 8e-7, period = 1 / rate.coerced;
  if (late < 0) raise(status, {code::internalInconsistency, kSource, 1419});
  additionalEngineDelay.setValue(period - std::fmod(late, period), status);
}

// In single point the task may take earlier samples: as far as the filter's delay goes back, and whole ones.
void tPXIe_QV_DSATimingExpert::shiftSamples(Status& status) {
  if (status.isFatal()) return;
  if (!isHardwareTimedSinglePoint(status)) {
    if (timeShift.desired != 0) return reportNeedsSinglePoint(timeShift, status);
    timeShift.setValue(0, status);
    return;
  }
  const u32 sample = clock.getRatio();
  const u32 lag = clockSource.canRouteCurrentSource(status) ? 0 : sample;  // of an external clock
  const u32 furthest = std::min(delay.filter - std::min(delay.filter, lag), 0xFFFFFFFF - delay.alignment);
  const u32 shift = convertDoubleToU32(-timeShift.desired * clock.getFrequency(), status) / sample * sample;
  if (delay.filter < lag || shift > furthest) {
    return raise(status, {code::timeShiftOutOfRange, kSource, 1666}, relatedItems(timeShift.id, timeShift.desired),
                 item(report::lowerBound, -1.0 * furthest / clock.getFrequency()), item(report::upperBound, 0.0));
  }
  timeShift.setValue(-1.0 * shift / clock.getFrequency(), status);
  delay.filter -= lag + shift;
  delay.alignment += shift;
}

// A sample is there when the filter is through with it. In single point the next one must not be due before.
void tPXIe_QV_DSATimingExpert::limitRate(Status& status) {
  if (status.isFatal()) return;
  const f64 actual = clock.getRate();
  maximumRate.setValue(actual / ceilToU32(actual * (timeShift.coerced + filterDelay)), status);
  if (rate.coerced - maximumRate.coerced < kRateTolerance) return;
  const u32 clocksPerSample = ofChannels<u32>(attribute::clocksPerSample, status).getValue(status);
  const auto ofEngine = [&](Description& d, Status& s) {
    if (near(engineRate.desired, maximumEngineRate.coerced, kRateTolerance)) return;
    grouped(newline, relatedItems(engineRate.id, engineRate.coerced),
            item(report::maximumRate, maximumEngineRate.coerced))(d, s);
  };
  const auto ofClock = [&](Description& d, Status& s) {
    if (clocksPerSample == 1) return;
    grouped(newline, relatedItems(attribute::clocksPerSample, clocksPerSample), item(report::suggestedLimit, 1u))(d, s);
  };
  raise(status, {code::rateAboveMaximum, kSource, 1621}, relatedItems(rate.id, rate.desired),
        item(report::maximumRate, maximumRate.coerced), ofEngine, ofClock);
}

void tPXIe_QV_DSATimingExpert::reportNeedsSinglePoint(const tAttributeBase& a, Status& status) {
  raise(status, {code::needsSinglePoint, kSource, 1640}, property(report::relatedAttribute, a.id), newline,
        relatedItems(sampleMode.id, sampleMode.coerced));
}
}  // namespace nOSTRAX100
