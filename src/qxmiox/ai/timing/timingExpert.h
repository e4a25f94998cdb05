#pragma once
// Timing of analog inputs: what the experts of multiplexed and of delta-sigma modules share.
#include "qxmiox/timing/timingExpert.h"

namespace nOSTRAX100 {
class tPXIe_QV_AITimingExpert : public tTimingExpert,
                                public virtual iPXIe_QVTimingExpert,
                                public virtual iPXIe_QV_AITimingExpertAccessor,
                                public virtual iSupportedSyncStrategies {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void update(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist&, Status&) override {}
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

  iAttribute* getAttribute(i32 id, Status& status) override;  // what the user sees
  iAttribute* getAttributeByID(i32 id, Status& status) override { return map.getAttribute(id, status); }
  u32 getTimingControllerID(Status& status) override;
  iAttributeProvider* getAttributeProvider() override { return &map; }
  f64 getMaximumSampleClockRate(Status& status) override { return read(maximumRate, status); }
  i32 getReferenceTriggerType(Status& status) override;
  void getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference, tChannelNameAttribute*& pause,
                                        Status& status) override;
  u32 getAnalogTriggerSampleOffset(Status&) override { return 0; }

 protected:
  bool isHardwareTimed(Status& status) { return read(sampleTimingType, status) != value::onDemand; }
  bool isHardwareTimedSinglePoint(Status& status);

  tAttributeEnum<nQXVDXA100::tAcquisitionType> sampleMode{attribute::sampleMode};
  tAttribute<u64> samplesPerChannel{attribute::samplesPerChannel};
  tAttributeEnum<nQXVDXA100::tSampleTimingType> sampleTimingType{attribute::sampleTimingType};
  tAttribute<u32> retrigger{attribute::retrigger};
  tAttribute<f64> maximumRate{attribute::maximumSampleClockRate};
  tAttribute<i32> attribute6251{6251};
  tAttribute<u64> secondSize{8980};
  tAttribute<u32> attribute9554{9554}, attribute9555{9555};
  tAttribute<u32> timingSourceParameter{attribute::timingSourceParameter};
  tAttribute<i32> timingSource{attribute::timingSource};
  tAttribute<f64> attribute9556{9556};
  tAttributeObservable<i32> syncPulseMode{attribute::syncPulseMode};
  tAttribute<u32> attribute8941{8941}, attribute8942{8942};
  tAttributeEnum<nQXVDXA100::tWaitMode> sampleClockWaitMode{attribute::sampleClockWaitMode};
};
}  // namespace nOSTRAX100
