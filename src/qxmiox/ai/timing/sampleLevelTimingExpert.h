#pragma once
// Timing of the multiplexed inputs, whose sample clock is a timebase divided by the timing chip.
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/settings/input.h"
#include "qxmiox/ai/timing/timingExpert.h"
#include "qxmiox/timing/updateRateStrategy.h"
#include "qxmiox/triggers/pauseTriggerExpert.h"
#include "qxmiox/triggers/referenceTriggerExpert.h"
#include "qxmiox/triggers/startTriggerExpert.h"

namespace nOSTRAX100 {
class tPXIe_QV_AISampleLevelTimingExpert : public tPXIe_QV_AITimingExpert {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

  u32 getTimingControllerID(Status&) override { return controller.getID(); }
  i32 getReferenceTriggerType(Status& status) override { return read(referenceTrigger.type, status); }
  void getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference, tChannelNameAttribute*& pause,
                                        Status& status) override;
  u32 getAnalogTriggerSampleOffset(Status&) override { return triggerOffset; }
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override;

 protected:
  // Steps of a commit that families extend. The minimum start delay is in ticks of the timebase; 0: the timing chip's.
  virtual void validateTriggersAndSampleCounts(iPXIe_QVBaseDeviceExpertAccessor& device, u32 minimumStartDelay,
                                               Status& status);
  virtual void commitTimingControllerSettings(Status& status);
  void buildTriggerFilterLineSpecification(Status& status) override;

  iPXIe_QVScanlist* scanlist = nullptr;  // of the last commit
  tSettingsManager<nOSTRA100::tInputTimingControllerSettings> controller;
  bool hasTimingSourceChanged = false;  // the record names another one than before

  tPXIe_QV_AIAnalogTriggerSettingsStrategy triggerSettings;
  tAnalogTriggerSubExpert comparator;  // of both analog triggers
  tStartTriggerExpert startTrigger;
  tReferenceTriggerExpert referenceTrigger;
  tPauseTriggerExpert pauseTrigger;
  std::unique_ptr<tOutputRouteExpert> clockOutput;

 private:
  void commitClock(Status& status);
  void settleMaximumRate(Status& status);
  void fillTimingControllerSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);
  void addDataOperation(u32 action, iItemAdder<Op>& list, Status& status);

  u32 pretriggerCount = 0;
  u32 triggerOffset = 0;  // samples that an analog reference trigger needs before it, too
  u32 startFilterLine = 0, referenceFilterLine = 0, pauseFilterLine = 0;
  tUpdateRateCommittalStrategy rateChange;
};
}  // namespace nOSTRAX100
