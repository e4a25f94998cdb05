#pragma once
// The timing expert of one device of a task, as the device expert knows it: what a user may set for inputs and outputs
// of all modules, and the record that starts and stops the timing engine.
#include "qxmiox/timing/timingExpert.h"

namespace nOSTRAX100 {
class tPXIe_QVBaseTimingExpert : public tTimingExpert,
                                 public virtual iPXIe_QVTimingExpert,
                                 public virtual iSupportedSyncStrategies {
 public:
  void update(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist&, Status&) override {}
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

  iAttribute* getAttribute(i32 id, Status& status) override;  // what the user sees
  iAttribute* getAttributeByID(i32 id, Status& status) override { return map.getAttribute(id, status); }
  tMIOAttributeMap* getAttributeProvider() override { return &map; }
  f64 getMaximumSampleClockRate(Status& status) override { return read(maximumRate, status); }
  bool isHardwareTimedSinglePoint(Status& status);

 protected:
  virtual void addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) = 0;  // while it has its record
  virtual bool replacesStream(Status&) { return false; }  // samples come without a stream: the engine starts like one

  void registerTaskAttributes(Status& status);
  bool isOnDemand(Status& status) { return read(sampleTimingType, status) == value::onDemand; }

  tAttributeEnum<nQXVDXA100::tAcquisitionType> sampleMode{attribute::sampleMode};
  tAttribute<u64> samplesPerChannel{attribute::samplesPerChannel};
  tAttributeEnum<nQXVDXA100::tSampleTimingType> sampleTimingType{attribute::sampleTimingType};
  tAttribute<u32> retrigger{attribute::retrigger};
  tAttribute<f64> maximumRate{attribute::maximumSampleClockRate};
  tAttribute<u64> secondSize{attribute::inputSecondSize};  // experts of outputs make it outputSecondSize
  tAttributeObservable<i32> syncPulseMode{attribute::syncPulseMode};
  tAttribute<i32> timingSource{attribute::timingSource};
  tAttribute<u32> timingSourceParameter{attribute::timingSourceParameter};
  tAttributeEnum<nQXVDXA100::tWaitMode> sampleClockWaitMode{attribute::sampleClockWaitMode};
  tAttribute<u32> attribute8941{8941}, attribute8942{8942}, attribute9554{9554}, attribute9555{9555};
};
}  // namespace nOSTRAX100
