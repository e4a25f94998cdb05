/*
 * Scales the samples of a resampling input channel and checks the settings it has to share with
 * the lead channel. The factor that a family returns from getScalingFactor enters in two places:
 * the linear scaling of raw codes, and the conversions between values, where forward multiplies by
 * it and reverse divides by it. Both paths must keep using the same factor, or limits and samples
 * would no longer match.
 */
#include "qxmiox/ai/dsa/resamplingInputChannelExpert.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
static const auto registration =
    registeredAbstract<tResamplingDSA_AIChannelExpert>("nOSTRAX100::tResamplingDSA_AIChannelExpert");

void tResamplingDSA_AIChannelExpert::registerAttributes(Status& status) {
  registerDelayAttributes(map, status);
  map.registerAttributes(status, autoZeroMode, coupling, compression, bypassResampler, calibrationArea, attribute6392);
  excitation.initialize(map, *this, *caps, status);
}

void tResamplingDSA_AIChannelExpert::checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  if (read(scanlistFlag, status)) {
    excitation.validateExcitation(*interval, terminal.getUsage(status), status);
    // The timing expert reads bypassResampler from the first channel of the scanlist and applies
    // it to the whole engine, so a channel that differs from the lead must be refused.
    mustAgree(lead, {code::settingsDiffer, "tResamplingDSA_AIChannelExpert"}, status, bypassResampler);
    tPXIe_QV_AIBaseChannelExpert::checkSharedAttribute(lead, status);
  }
}

void tResamplingDSA_AIChannelExpert::scaleSample(Status& status) {
  scaleLinearly(interval->getCodeWeight() * getScalingFactor(), interval->getCodeOffset(), status);
  applyResultScale();
}

void tResamplingDSA_AIChannelExpert::describeTriggerChannel(tInputRangeRecord& description, Status& status) {
  interval->validate(status);  // triggers are settled before the channels commit
  tPXIe_QV_AIBaseChannelExpert::describeTriggerChannel(description, status);
}

f64 tResamplingDSA_AIChannelExpert::scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) {
  const f64 scaled = tPXIe_QV_AIBaseChannelExpert::scaleForward(value, a, b, inverted, status);
  return status.isFatal() ? value : scaled * getScalingFactor();
}
f64 tResamplingDSA_AIChannelExpert::scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) {
  // Undoes scaleForward in the opposite order. With a factor of 2, forward turns the base's 3 into
  // 6, and reverse halves 6 to 3 before the base converts it.
  return status.isFatal()
             ? value
             : tPXIe_QV_AIBaseChannelExpert::scaleReverse(value / getScalingFactor(), a, b, inverted, status);
}
}  // namespace nOSTRAX100
