#pragma once
// Timing of the multiplexed inputs, whose sample clock is a timebase divided by the timing chip.
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/settings/input.h"
#include "qxmiox/ai/timing/timingExpert.h"
#include "qxmiox/timing/updateRateStrategy.h"
#include "qxmiox/triggers/pauseTriggerExpert.h"

namespace nOSTRAX100 {
class tPXIe_QV_AISampleLevelTimingExpert : public tPXIe_QV_AITimingExpert {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

  u32 getTimingControllerID(Status&) override { return controller.getID(); }
  void getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference, tChannelNameAttribute*& pause,
                                        Status& status) override;
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override;

 protected:
  // Steps of a commit that families extend. The minimum start delay is in ticks of the timebase; 0: the timing chip's.
  virtual void validateTriggersAndSampleCounts(iPXIe_QVBaseDeviceExpertAccessor& device, u32 minimumStartDelay,
                                               Status& status);
  virtual void commitClock(Status& status);  // before the others: the rate is known then
  f64 getConverterRate() const;              // the highest one for the channels of the task, in samples a second
  // While the task runs, its rate can be changed up to this one; samples a second.
  virtual f64 getHighestRunningRate() const { return maximumRate.coerced; }
  void checkRate(Status& status);  // against the maximum, which is known by then
  virtual void commitTimingControllerSettings(Status& status);
  void buildTriggerFilterLineSpecification(Status& status) override;
  void addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) override;

  tSettingsManager<nOSTRA100::tInputTimingControllerSettings> controller;
  bool hasTimingSourceChanged = false;  // the record names another one than before
  tPauseTriggerExpert pauseTrigger;

 private:
  void settleMaximumRate(Status& status);
  void fillTimingControllerSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);

  u32 pauseFilterLine = 0;
  tUpdateRateCommittalStrategy rateChange;
};
}  // namespace nOSTRAX100
