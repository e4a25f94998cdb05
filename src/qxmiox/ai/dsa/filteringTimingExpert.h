#pragma once
// Timing of resampling inputs whose samples the module can also filter one by one: low rates have other decimation
// filters, and a hardware-timed single-point task may take its sample clock from outside.
#include "qxmiox/ai/dsa/resamplingInputTimingExpert.h"

namespace nOSTRAX100 {
class tFilteringDSATimingExpert : public tResamplingDSA_AITimingExpert {
 public:
  u32 isLowRateMode(Status& status) override;

 protected:
  void validateSampleClockSource(Status& status) override;
  u32 getResamplerMode(Status& status) override { return !isHardwareTimedSinglePoint(status); }
};
}  // namespace nOSTRAX100
