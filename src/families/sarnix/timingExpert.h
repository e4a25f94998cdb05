/*
 * Decides how output samples are clocked and keeps the settings of the timing controller.
 * initialize comes first; commit then settles clock, triggers and counts. Between commit and
 * deploy the caller may still adjust the record or have a single-point record filled. The flags
 * set by commit steer deploy and the lists of control operations, so those calls rely on a commit
 * before them.
 */
#pragma once
// The clock of the outputs: a timebase divided by the timing chip, which also counts the samples of a waveform.
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/settings/output.h"
#include "qxmiox/timing/baseTimingExpert.h"
#include "qxmiox/timing/updateRateStrategy.h"
#include "qxmiox/triggers/pauseTriggerExpert.h"
#include "qxmiox/triggers/startTriggerExpert.h"

namespace nOSTRAX100 {
class tAORefactorTimingExpert : public tPXIe_QVBaseTimingExpert {
 public:
  // secondSize is inherited, and a member initializer list cannot name it, so its ID is assigned
  // in the body.
  tAORefactorTimingExpert() { secondSize.id = attribute::outputSecondSize; }

  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;

  // For the device expert, between commit and deploy
  bool isHardwareTimed() const { return isClocked; }
  // Refers into the settings themselves: commit resets the record, and a change made after commit
  // goes out with deploy.
  nOSTRA100::tOutputTimingControllerRecord& getRecord() { return controller.record.controller; }
  void fillSinglePointRecord(u32 isMapped, nOSTRA100::tOutputHWTSPControllerRecord& record, Status& status);
  void deploy(Status& status);

  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStartControlOperations(iItemAdder<Op>&, Status&) override {}
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

  u32 getTimingControllerID(Status&) override { return controller.getID(); }
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override;

 protected:
  void addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) override;
  bool replacesStream(Status&) override { return !isStartedByData; }

  tStartTriggerExpert startTrigger;
  tPauseTriggerExpert pauseTrigger;

 private:
  void settleTimingType(Status& status);
  void settleClock(Status& status);
  void settleMaximumRate(u32 channels, Status& status);
  void allowRateChanges(Status& status);
  void settleTriggers(Status& status);
  void fillRecord(bool hasBuffer, Status& status);
  void countSamples(Status& status);

  // Hardware-timed on demand sets both flags, so isClocked alone does not mean that there is a
  // divided sample clock.
  bool isClocked = false, isClockedOnDemand = false;
  bool isStartedByData = false;  // the transfer of a buffer starts and stops the clock
  tSettingsManager<nOSTRA100::tOutputTimingControllerSettings> controller;
  // Needed all the same, because the pause trigger is initialized with a comparator.
  tAnalogTriggerSubExpert comparator;  // the module has none
  tOutputRouteExpert clockOutput;
  tUpdateRateCommittalStrategy rateChange;

  tAttribute<u32> hardwareTimedOnDemand{attribute::hardwareTimedOnDemand};
  tAttributeEnum<nQXVDXA100::tUnderflowBehavior> underflowBehavior{attribute::underflowBehavior};
  tAttributeEnum<nQXVDXA100::tOverflowBehavior> overflowBehavior{attribute::overflowBehavior};
  tAttribute<u32> attribute12540{12540};
};
}  // namespace nOSTRAX100
