/*
 * Computes the sample timing for two modes. Up to 1.25 MS/s and on demand the base class does the
 * work with its resampler; above that the rate is the 20 MHz timebase divided by a whole number.
 * isHighRateMode makes the choice, and the overriding methods ask it anew, so they agree as long
 * as the desired rate stays on the same side of the boundary.
 */
#include "families/nessik/timingExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/timing/rounding.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tNessikResamplingDSATimingExpert";
constexpr f64 kFastestResampled = 1.25e6, kSameRate = 0.00117;  // samples a second
constexpr f64 kFastTimebase = 2e7;                              // Hz
constexpr f64 kFastFilterDelay = 8.5e-7;                        // seconds
// Adding 4 before dividing by 5 rounds up: 2^48 / 5 is 56294995342131.2 and becomes
// 56294995342132.
constexpr u64 kFastTuningWord = ((1ull << 48) + 4) / 5;         // of the timebase, 48 bits, rounded up
constexpr u32 kFastLatency = 48;                                // ticks
constexpr u32 kFastTriggerLatency = 40;                         // periods of the timebase, behind the filter

const auto registration = registered<tNessikResamplingDSATimingExpert>("nOSTRAX100::tNessikResamplingDSATimingExpert");
}  // namespace

// A rate within kSameRate of the boundary still counts as 1.25 MS/s, so rounding noise does not
// change the mode. The answer is also false when the status is fatal, so callers have to check it
// before relying on a false.
bool tNessikResamplingDSATimingExpert::isHighRateMode(Status& status) {
  const bool isFast = rate.desired > kFastestResampled && !near(rate.desired, kFastestResampled, kSameRate);
  return isFast && !isOnDemand(status) && status.isNotFatal();
}

f64 tNessikResamplingDSATimingExpert::getRequestedSampleRate(Status& status) {
  if (isOnDemand(status)) return kFastestResampled;
  if (!isHighRateMode(status)) return tResamplingDSA_AITimingExpert::getRequestedSampleRate(status);
  // The rate is moved to one the timebase can be divided down to: 4 MS/s takes 5 periods and stays
  // as it is. Zero periods, for a rate beyond the timebase, must not reach the division.
  const u32 periods = saturate(kFastTimebase / rate.desired);
  if (periods > 0) return kFastTimebase / periods;
  raise(status, {code::valueOutOfRange, kSource},
        continuousRangeItems(rate.id, rate.desired, caps->dsa->minimumRate, caps->dsa->maximumRate));
  return 0;
}

void tNessikResamplingDSATimingExpert::computeTiming(f64 requestedRate, iFIRFilterTapSpecifier& taps, Status& status) {
  if (!isHighRateMode(status)) return tResamplingDSA_AITimingExpert::computeTiming(requestedRate, taps, status);
  // The 48-bit word is split into its upper 32 bits, 858993459, and its lower 16, 13108.
  clock = {.tuningWord = static_cast<u32>(kFastTuningWord >> 16),
           .tuningWordLow = static_cast<u32>(kFastTuningWord & 0xFFFF),
           .oversampling = floorToU32(kFastTimebase / requestedRate)};
  timebaseRate.setValue(kFastTimebase, status);
  divisor.setValue(clock.oversampling, status);
  rate.setValue(requestedRate, status);

  resamplerMode = 1;
  // The ratio is fixed in this mode and not worked out by computeResamplingRatio.
  ratio = {.whole = 1ull << 31};
  decimation = {.factor = clock.oversampling};
  filterDelay = {.seconds = kFastFilterDelay};
  computeChannelDelays(kFastTimebase, status);
  spreadChannelDelays();
  computeEngineDelay(kFastTimebase, kFastLatency, status);
  reportEngineDelay(status);
}

// The hardware takes the fraction as it is left by the halving steps: a shortened one would be another rate.
tResamplingRatio tNessikResamplingDSATimingExpert::computeResamplingRatio(const nOSTRALP100::tBaseRate& base,
                                                                          Status& status) const {
  constexpr u64 topBit = 1ull << 63;
  // Both products are widened to 64 bits first, since two 32-bit factors would overflow.
  u64 denominator = u64{base.divisor} * clock.tuningWord;
  const u64 numerator = u64{base.tuningWord} * clock.oversampling;
  if (denominator == 0) raise(status, {code::internalInconsistency, kSource});
  if (status.isFatal()) return {};
  u64 whole = numerator / denominator, rest = numerator % denominator;
  // Multiplies the quotient by two in each step, as a binary long division: 5/3 is 1 rest 2, and
  // after one step 3 rest 1, which is 10/3. A factor of 1 takes 32 steps, a factor of 8 takes 29.
  for (u64 steps = (1ull << 32) / decimation.factor; steps > 1; steps /= 2) {
    // With the top bit clear in both, neither doubling below can overflow 64 bits.
    if ((whole | rest) & topBit) {
      raise(status, {code::internalInconsistency, kSource});
      return {};
    }
    rest *= 2;
    whole = 2 * whole + rest / denominator;
    rest %= denominator;
  }
  // Brings the denominator below 2^31 and halves the rest along with it, dropping low bits: 2^33
  // takes three steps to 2^30.
  for (; denominator >= 1ull << 31; denominator /= 2) rest /= 2;
  return {whole, rest, denominator};
}

void tNessikResamplingDSATimingExpert::computeAnalogTriggerSampleOffset(Status& status) {
  if (!isHighRateMode(status)) return tResamplingDSA_AITimingExpert::computeAnalogTriggerSampleOffset(status);
  // The filter delay of 8.5e-7 s is 17 periods of the timebase, to which the 40 behind the filter
  // are added.
  triggerLatency = ceilToU32(kFastFilterDelay * kFastTimebase) + kFastTriggerLatency;
}

void tNessikResamplingDSATimingExpert::fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device,
                                                                Status& status) {
  tResamplingDSA_AITimingExpert::fillTimingEngineSettings(device, status);
  auto& engine = engineSettings.record.timing.engine;
  // Copies a mask that the base class has just filled in, so this has to follow its call.
  engine.secondChannelMask = engine.channelMask;
  engine.lastWord = isHighRateMode(status);
}
}  // namespace nOSTRAX100
