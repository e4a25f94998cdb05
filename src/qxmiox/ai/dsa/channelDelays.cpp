// The filters between converter and sample clock hold every sample back. The engine can delay each channel by more, so
// that the channels of a task, and the modules beside this one, have the same moment in the same sample.
#include <cfloat>

#include "foundation/errorContext.h"
#include "qxmiox/ai/dsa/engineSettings.h"
#include "qxmiox/ai/dsa/resamplingTimingExpert.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSABaseTimingExpert";
// 4294967295 ticks of 10 ns. The next limit is 18 such ticks lower.
constexpr f64 kLongestEngineDelay = 42.94967295;      // seconds: 32 bits of ticks
constexpr f64 kLongestAdditionalDelay = 42.94967277;  // what the latency leaves of it
constexpr u32 kPipelineSamples = 1023;                // that the engine can hold back
constexpr f64 kLongestOutputDelay = 1.31071;          // of a finite output, seconds

static i32 getExtraDelayID(bool isOutput) {
  return isOutput ? attribute::outputExtraDelay : attribute::inputExtraDelay;
}

// What is closer to a bound than the tolerance, absolute or relative, counts as outside.
static bool isAbove(f64 value, f64 bound, f64 tolerance = 1e-12) {
  // The margin is absolute up to a magnitude of 1 and relative beyond: at the default tolerance a
  // value near 1000 must exceed its bound by more than 1e-9.
  return value - bound > tolerance * std::max({1.0, std::abs(value), std::abs(bound)});
}
static bool isInside(f64 value, const tDelayBounds& bounds) {
  return isAbove(value, bounds.low) && isAbove(bounds.high, value);
}

// Units other than the two known ones raise an error and give false, which reads as seconds, so
// callers test the status before they use the result.
bool tResamplingDSABaseTimingExpert::isDelayInPeriods(u32 channel, Status& status) const {
  const i32 id = isOutput ? attribute::outputDelayUnits : attribute::inputDelayUnits;
  const i32 units = readChannel<i32>(channel, id, status);
  if (status.isNotFatal() && units != value::sampleClockPeriods && units != value::seconds) {
    raise(status, {code::selectorOutOfRange, kSource});
  }
  return units == value::sampleClockPeriods;
}
// In seconds, whatever the user's units: 5 periods at a rate of 1000 give 0.005. The coerced rate
// must be settled before.
f64 tResamplingDSABaseTimingExpert::getRequestedDelay(u32 channel, Status& status) const {
  const f64 delay = readChannel<f64>(channel, getExtraDelayID(isOutput), status);
  return isDelayInPeriods(channel, status) ? delay / rate.coerced : delay;
}

void tResamplingDSABaseTimingExpert::addChannelNameToStatus(u32 channel, Status& status) const {
  // The names are read under a separate status, so the lookup leaves the error alone that is about
  // to get its context.
  Status dropped;
  std::vector<Wide> names;
  scanlist->getChannelNames(names, dropped);
  addErrorContextToStatus(status, names[channel]);
}

// Inputs choose whether the filter delay is made up for, all of them alike. Outputs always are.
bool tResamplingDSABaseTimingExpert::isDelayCompensated(u32 channel, Status& status) const {
  return isOutput || readChannel<u32>(channel, attribute::delayCompensation, status);
}
// To be called for the channels in ascending order: each is compared with the coerced value of
// channel 0, which the call for channel 0 sets.
void tResamplingDSABaseTimingExpert::settleDelayCompensation(u32 channel, Status& status) {
  const auto find = [&](u32 index) {
    return castAttribute<tAttribute<u32>>(scanlist->getChannelAttribute(index, attribute::delayCompensation, status),
                                          status);
  };
  auto *compensation = find(channel), *ofFirst = find(0);
  if (status.isFatal()) return;
  const bool isSinglePoint = isHardwareTimedSinglePoint(status);
  // Single point timing cannot make up for the delay. An explicit request for it is refused, while
  // an unset value quietly becomes 0 below.
  if (isSinglePoint && isSet(*compensation) && compensation->desired) {
    return raise(status, {code::valueOutOfRange, kSource}, valueOf(sampleMode),
                 property(report::attribute, compensation->id),
                 property(report::requestedValue, compensation->id, static_cast<i32>(compensation->desired)),
                 property(report::neededValue, compensation->id, 0));
  }
  compensation->setValue(isSinglePoint ? 0 : compensation->desired, status);
  if (compensation->coerced == ofFirst->coerced) return;
  raise(status, {code::settingsDiffer, kSource}, valueOf(*compensation));
  addChannelNameToStatus(channel, status);
}

// Of inputs. Outputs have a delay model of their own.
void tResamplingDSABaseTimingExpert::computeChannelDelays(f64 baseRate, Status& status) {
  const f64 additional = read(additionalEngineDelay, status);
  minimumChannelDelay = DBL_MAX;
  for (u32 i = 0; i < channelDelays.size(); ++i) {
    auto* reported =
        castAttribute<tAttribute<f64>>(scanlist->getChannelAttribute(i, attribute::inputFilterDelay, status), status);
    const f64 ownFilterDelay = getFilterDelay(i).seconds;
    const f64 unit = isDelayInPeriods(i, status) ? 1 / rate.coerced : 1;
    if (status.isFatal()) return;
    // In the units of the channel: 0.001 s at a rate of 10000 is reported as 10 periods.
    reported->setValue(ownFilterDelay / unit, status);
    settleDelayCompensation(i, status);

    f64 delay = 0;
    if (isDelayCompensated(i, status)) delay = ownFilterDelay + getRequestedDelay(i, status);
    if (status.isFatal()) return;
    delay *= baseRate;
    minimumChannelDelay = std::min(minimumChannelDelay, delay);
    channelDelays[i] = baseRate * additional + delay;
  }
}

// The shortest delay that the engine can make is more than 0: all channels then wait longer by the same time.
f64 tResamplingDSABaseTimingExpert::getExtraDelay(f64 baseRate) const {
  // Both delays are in periods of baseRate, the result is in seconds. With a minimum of 8 and a
  // shortest channel of -2, which a negative request can cause, the extra is 10 periods.
  return std::max(0.0, caps->dsa->minimumDelay - minimumChannelDelay) / baseRate;
}
void tResamplingDSABaseTimingExpert::spreadChannelDelays() {
  const f64 least = caps->dsa->minimumDelay;
  if (minimumChannelDelay >= least) return;
  // One shift for all keeps the differences between channels, and the max catches a sum that
  // rounds to just below the minimum. minimumChannelDelay keeps its value, so getExtraDelay still
  // returns this shift afterwards, but a second call would add it again.
  for (f64& delay : channelDelays) delay = std::max(delay + (least - minimumChannelDelay), least);
}

void tResamplingDSABaseTimingExpert::computeEngineDelay(f64 baseRate, u32 latency, Status& status) {
  const f64 additional = read(additionalEngineDelay, status);
  f64 longest = kLongestAdditionalDelay;
  // The extra delay takes its share of the engine's range, so the user's part shrinks by what an
  // input without a request of its own would need.
  if (isDelayCompensated(0, status)) longest -= std::max(0.0, caps->dsa->minimumDelay / baseRate - filterDelay.seconds);
  if (status.isFatal()) return;
  // Written as a negated condition so that NaN is refused too.
  if (!(additional >= 0 && isAbove(longest, additional, 1e-7))) {
    return raise(status, {code::valueOutOfRange, kSource},
                 continuousRangeItems(additionalEngineDelay.id, additional, 0.0, longest));
  }
  // Rounded down once, after the sum: with 10 ns ticks, an extra delay of 25 ns, no additional
  // delay and a latency of 18, 20.5 becomes 20 ticks.
  delayTicks = convertDoubleToU32(
      std::floor(getExtraDelay(baseRate) / kEngineTick + additional / kEngineTick + latency), status);
}

void tResamplingDSABaseTimingExpert::reportEngineDelay(Status& status) {
  const f64 delay = delayTicks * kEngineTick;
  engineDelay.setValue(delay, status);
  // The part that the user did not ask for: latency and extra delay, in whole ticks.
  // computeEngineDelay must have set delayTicks.
  fixedEngineDelay.setValue(delay - additionalEngineDelay.coerced, status);
  settleCommonEngineDelay(commonEngineDelay, delay, {code::valueOutOfRange, kSource}, status);
  if (!isSet(clockDivisor)) clockDivisor.setValue(1, status);
}

f64 tResamplingDSABaseTimingExpert::getPipelineDelay(u32 channel, f64 baseRate) const {
  // In samples of the channel, hence the conversion of the 4 periods of baseRate. At a baseRate of
  // 100000 and a rate of 50000 they are 2 samples, so a filter of 30 samples gives 38.
  return 4 / baseRate * rate.coerced + getFilterDelay(channel).samples + 6;
}
tDelayBounds tResamplingDSABaseTimingExpert::getChannelDelayBounds(u32 channel, f64 baseRate) const {
  // In seconds. The same numbers give -30 / 50000 = -0.0006 and (1023 - 38) / 50000 = 0.0197.
  return {-1.0 * getFilterDelay(channel).samples / rate.coerced,
          (kPipelineSamples - getPipelineDelay(channel, baseRate)) / rate.coerced};
}

// Whether the engine can make the delay that the user asks of each channel. Each bound is that of the requested delay:
// what the hardware takes, less the rest of the channel's delay.
void tResamplingDSABaseTimingExpert::checkRequestedDelays(f64 baseRate, Status& status) {
  // Asking channel 0 is enough, because inputs that differ from it in compensation have already
  // been refused.
  if (isResamplerBypassed(status) || isHardwareTimedSinglePoint(status) || !isDelayCompensated(0, status)) return;
  const f64 additional = additionalEngineDelay.coerced, extra = getExtraDelay(baseRate), window = getSkewWindow();
  const bool isFiniteOutput = isOutput && read(sampleMode, status) == value::finite;
  f64 earliest = DBL_MAX, latest = -DBL_MAX;
  struct tRequest {
    f64 delay;
    tDelayBounds bounds;
  };
  std::vector<tRequest> requests;
  for (u32 i = 0; i < channelDelays.size(); ++i) {
    const f64 requested = getRequestedDelay(i, status), total = channelDelays[i] / baseRate;
    // channelDelays must already contain the shift of spreadChannelDelays, as extra is taken off
    // again here. For an input, rest is then its filter delay.
    const f64 common = total - requested, rest = common - additional - extra;
    const tDelayBounds pipeline = getChannelDelayBounds(i, baseRate);
    const f64 latency = kEngineLatency * kEngineTick;
    tDelayBounds bounds;
    // The more negative a request, the more extra delay the engine must add: the low bound is
    // where that, the additional delay and the latency use up the engine's range. The high bound
    // is where the channel's delay reaches 4294967295 periods of baseRate.
    bounds.narrow(additional + latency + caps->dsa->minimumDelay / baseRate - kLongestEngineDelay - rest,
                  4294967295.0 / baseRate - additional - rest);
    bounds.narrow(pipeline.low - (rest - latency), pipeline.high - (rest - latency));
    // Keeps the channel within the skew window of those before it. With a window of 0.01, earlier
    // totals from 0.002 to 0.005 and a common part of 0.001, the request must lie between -0.006
    // and 0.011. For the first channel the DBL_MAX start values set no limit.
    bounds.narrow(latest - window - common, earliest + window - common);
    if (isFiniteOutput) bounds.high = std::min(bounds.high, kLongestOutputDelay - filterDelay.seconds);
    earliest = std::min(earliest, total);
    latest = std::max(latest, total);
    requests.push_back({requested, bounds});
  }
  for (u32 i = 0; i < requests.size() && status.isNotFatal(); ++i) {
    const auto& [delay, bounds] = requests[i];
    // No request could satisfy such bounds, so the user's value is not blamed.
    if (bounds.high < bounds.low) return raise(status, {code::internalInconsistency, kSource});
    if (isInside(delay, bounds)) continue;
    // Requests and bounds are held in seconds and reported in the user's units: 0.002 s at a rate
    // of 50000 appears as 100 periods.
    const f64 unit = isDelayInPeriods(i, status) ? rate.coerced : 1;
    raise(status, {code::valueOutOfRange, kSource},
          continuousRangeItems(getExtraDelayID(isOutput), delay * unit, bounds.low * unit, bounds.high * unit));
    addChannelNameToStatus(i, status);
  }
}

// Tests the final delays against the engine delay in whole ticks, so computeEngineDelay must run
// first. A failure here counts as an internal error and names no channel, unlike a request refused
// by checkRequestedDelays.
void tResamplingDSABaseTimingExpert::checkChannelDelays(f64 baseRate, Status& status) {
  if (status.isFatal() || isHardwareTimedSinglePoint(status)) return;
  f64 earliest = DBL_MAX, latest = -DBL_MAX;
  for (u32 i = 0; i < channelDelays.size(); ++i) {
    const f64 total = channelDelays[i] / baseRate;
    // The engine delay is common to all channels, so the pipeline has to supply just what remains
    // of each total.
    if (!isInside(total - delayTicks * kEngineTick, getChannelDelayBounds(i, baseRate))) {
      return raise(status, {code::internalInconsistency, kSource});
    }
    earliest = std::min(earliest, total);
    latest = std::max(latest, total);
  }
  // The spread must stay below the window by more than the tolerance; a spread equal to it fails.
  if (!isAbove(getSkewWindow(), latest - earliest)) raise(status, {code::internalInconsistency, kSource});
}
}  // namespace nOSTRAX100
