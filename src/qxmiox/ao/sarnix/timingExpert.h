/*
 * Settles how the outputs are clocked and keeps the result as a settings record for the timing
 * controller. The device expert drives it in order: initialize, then commit with the scanlist,
 * then it reads isHardwareTimed and the records, then deploy. The control operations for commit,
 * start, stop and uncommit are added to the caller's list through separate hooks. The settings are
 * attributes held as members and looked up by id, so the expert must outlive the pointers it hands
 * out.
 */
#pragma once
// The clock of the outputs: a timebase divided by the timing chip, which also counts the samples of a waveform.
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/settings/output.h"
#include "qxmiox/timing/timingExpert.h"
#include "qxmiox/timing/updateRateStrategy.h"
#include "qxmiox/triggers/pauseTriggerExpert.h"
#include "qxmiox/triggers/startTriggerExpert.h"

namespace nOSTRAX100 {
class tAORefactorTimingExpert : public tTimingExpert,
                                public virtual iPXIe_QVTimingExpert,
                                public virtual iSupportedSyncStrategies {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  // Does nothing, so a changed scanlist has no effect on the clock until the next commit, which
  // takes the scanlist again.
  void update(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist&, Status&) override {}
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;

  // For the device expert, between commit and deploy
  bool isHardwareTimed() const { return isClocked; }
  // A reference into the settings manager of this expert, not a copy: what the caller writes here
  // changes the held record, and the reference ends with the expert.
  nOSTRA100::tOutputTimingControllerRecord& getRecord() { return controller.record.controller; }
  // Writes into a record that belongs to the caller, unlike getRecord, which exposes the one held
  // here.
  void fillSinglePointRecord(u32 isMapped, nOSTRA100::tOutputHWTSPControllerRecord& record, Status& status);
  void deploy(Status& status);

  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  // Adds nothing to the list at start, though the timing hooks for commit and stop are not empty.
  void addTimingStartControlOperations(iItemAdder<Op>&, Status&) override {}
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

  iAttribute* getAttribute(i32 id, Status& status) override;
  iAttribute* getAttributeByID(i32 id, Status& status) override { return map.getAttribute(id, status); }
  u32 getTimingControllerID(Status&) override { return controller.getID(); }
  iAttributeProvider* getAttributeProvider() override { return &map; }
  // Refreshes the attribute before returning it, so the answer follows the current settings and a
  // failed refresh shows up in the status.
  f64 getMaximumSampleClockRate(Status& status) override { return read(maximumRate, status); }
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override;

 protected:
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

  // Both start false, so isHardwareTimed answers no until the flag has been set; this is why it is
  // to be asked after commit.
  bool isClocked = false, isClockedOnDemand = false;
  bool isStartedByData = false;  // the transfer of a buffer starts and stops the clock
  // Source of both the record that getRecord exposes and the ID that getTimingControllerID
  // returns.
  tSettingsManager<nOSTRA100::tOutputTimingControllerSettings> controller;
  tAnalogTriggerSubExpert comparator;  // the module has none
  tOutputRouteExpert clockOutput;
  tUpdateRateCommittalStrategy rateChange;

  // The id given to each attribute is its lookup key and must be unique within the map, which
  // refuses a second registration.
  tAttribute<u32> retrigger{attribute::retrigger};
  tAttribute<i32> syncPulseMode{attribute::syncPulseMode};
  tAttribute<u64> samplesPerChannel{attribute::samplesPerChannel};
  tAttributeEnum<nQXVDXA100::tAcquisitionType> sampleMode{attribute::sampleMode};
  tAttributeEnum<nQXVDXA100::tSampleTimingType> sampleTimingType{attribute::sampleTimingType};
  tAttribute<f64> maximumRate{attribute::maximumSampleClockRate};
  tAttribute<u32> hardwareTimedOnDemand{attribute::hardwareTimedOnDemand};
  tAttribute<u64> secondSize{8981};
  tAttribute<u32> attribute9554{9554}, attribute9555{9555};
  tAttributeEnum<nQXVDXA100::tUnderflowBehavior> underflowBehavior{attribute::underflowBehavior};
  tAttributeEnum<nQXVDXA100::tOverflowBehavior> overflowBehavior{attribute::overflowBehavior};
  tAttribute<u32> attribute8941{8941}, attribute8942{8942}, attribute12540{12540};
  tAttributeEnum<nQXVDXA100::tWaitMode> sampleClockWaitMode{attribute::sampleClockWaitMode};
  tAttribute<u32> timingSourceParameter{attribute::timingSourceParameter};
  tAttributeEnum<nQXVDXA100::tSignal> timingSource{attribute::timingSource};
};
}  // namespace nOSTRAX100
