#pragma once
// Timing of delta-sigma outputs. A sample leaves the module late by a whole number of sample periods that only depends
// on the rate: what filters and converter leave of that time, the engine waits.
#include "qxmiox/ai/dsa/resamplingTimingExpert.h"

namespace nOSTRAX100 {
struct tUpdateRateDelay {  // up to this sample rate
  f64 rate = 0;
  u32 samples = 0;
};

class tResamplingDSABaseAOTimingExpert : public tResamplingDSABaseTimingExpert {
 public:
  tResamplingDSABaseAOTimingExpert() { secondSize.id = attribute::outputSecondSize; }
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;

  void fillDelayWords(nOSTRA100::tChannelConfigHeader& header, Status& status);

 protected:
  // What families give
  virtual u32 getUpdateRateDelay(f64 rate, u32 isExtended, Status& status) = 0;  // sample periods
  virtual f64 getFixedAnalogDelay() const = 0;                                   // seconds
  virtual u32 getEngineIndex() const { return getEngine(); }                     // among the output engines

  std::span<const i32> getAttributeOrder(Status& status) override;
  void computeTiming(f64 requestedRate, iFIRFilterTapSpecifier& device, Status& status) override;
  void computeChannelDelays(f64 baseRate, Status& status) override;
  tDelayBounds getChannelDelayBounds(u32 channel, f64 baseRate) const override;
  void fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) override;

 private:
  void delayWithoutResampler(f64 baseRate, Status& status);
  tAttribute<f64>* findReportedDelay(u32 channel, Status& status) const;
  f64 getCalibratedDelay(u32 channel, Status& status) const;  // seconds

  f64 requestedRate = 0;  // the clock may run faster by one step of the synthesizer
  bool isBypassed = false;
  f64 longestRequestedDelay = 0;  // seconds
  iAOChannelDelayProvider* delays = nullptr;
  tAttribute<u32> attribute12540{12540};
};
}  // namespace nOSTRAX100
