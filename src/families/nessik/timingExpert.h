#pragma once
// Timing of the modules that also sample faster than their resampling engine: up to 20 MS/s, on a divided timebase.
#include "qxmiox/ai/dsa/resamplingInputTimingExpert.h"

namespace nOSTRAX100 {
class tNessikResamplingDSATimingExpert : public tResamplingDSA_AITimingExpert {
 public:
  // The task samples past the resampling engine. Its samples then come through one filter that has a fixed delay.
  bool isHighRateMode(Status& status);

 protected:
  f64 getRequestedSampleRate(Status& status) override;
  void computeTiming(f64 requestedRate, iFIRFilterTapSpecifier& taps, Status& status) override;
  tResamplingRatio computeResamplingRatio(const nOSTRALP100::tBaseRate& base, Status& status) const override;
  u32 getResamplerMode(Status& status) override { return isHighRateMode(status); }
  void computeAnalogTriggerSampleOffset(Status& status) override;
  void fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) override;
};
}  // namespace nOSTRAX100
