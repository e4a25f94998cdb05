#pragma once
// Timing of resampling inputs: the base with a reference trigger, and the data sheets of smart sensors.
#include "qxmior/settings/device.h"
#include "qxmiox/ai/dsa/resamplingTimingExpert.h"
#include "qxmiox/triggers/referenceTriggerExpert.h"

namespace nOSTRAX100 {
class tResamplingDSA_AITimingExpert : public tResamplingDSABaseTimingExpert,
                                      public virtual iPXIe_QV_AITimingExpertAccessor {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override;

  i32 getReferenceTriggerType(Status& status) override;
  void getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference, tChannelNameAttribute*& pause,
                                        Status& status) override;
  u32 getAnalogTriggerSampleOffset(Status&) override { return 0; }  // the engine takes it into account by itself

 protected:
  std::span<const i32> getAttributeOrder(Status& status) override;
  void validateTriggers(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) override;
  void fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) override;
  bool replacesStream(Status& status) override;
  // Into triggerLatency: by how many samples the data of the trigger's channel lag behind it.
  virtual void computeAnalogTriggerSampleOffset(Status& status);

  u32 triggerOffset = 0;  // samples that an analog trigger needs before it

 private:
  void validateReferenceTrigger(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);
  void checkSampleCount(Status& status);

  std::unique_ptr<tReferenceTriggerExpert> referenceTrigger;  // null: the module has none
  tSettingsManager<nOSTRA100::tTEDSSettings> sensors;         // bound on modules that read data sheets
};
}  // namespace nOSTRAX100
