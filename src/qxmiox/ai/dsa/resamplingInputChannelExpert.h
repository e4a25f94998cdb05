#pragma once
// A channel of the modules for vibration sensors, without what tExcitedChannelExpert takes from the family. The other
// resampling inputs have no use for it: their samples are scaled in other ways.
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/channel/excitationSubExpert.h"
#include "qxmiox/ai/dsa/channelAttributes.h"

namespace nOSTRAX100 {
class tResamplingDSA_AIChannelExpert : public tPXIe_QV_AIBaseChannelExpert, tDelayAttributes {
 public:
  void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;
  void describeTriggerChannel(tInputRangeRecord& description, Status& status) override;

 protected:
  virtual f64 getScalingFactor() const = 0;  // from the range's code weight to the volts of the family's front end

  void registerAttributes(Status& status) override;
  void scaleSample(Status& status) override;
  f64 scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  f64 scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;

  tAIExcitationSubExpert excitation;
  tAttributeEnum<nQXVDXA100::tRawDataCompressionType> compression{attribute::rawDataCompressionType};
  tAttribute<u32> bypassResampler{attribute::bypassResampler};
  tAttribute<i32> calibrationArea{attribute::calibrationArea};
};
}  // namespace nOSTRAX100
