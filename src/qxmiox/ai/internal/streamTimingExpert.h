/*
 * Fills the place of a timing expert for streams that need no timing operations: the hooks for
 * commit, start, stop and uncommit are empty, and the choices travel in the stream's record. The
 * device expert calls initialize, then bind once its record has an ID, and fillRecord while it
 * fills the channels. One map serves the lookup and the export of the attributes.
 */
#pragma once
// Timing of a diagnostic stream. The signals have rates of their own: a task chooses no more than the reference clock
// and the number of samples.
#include "qxmior/settings/blocks.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
class tInternalStreamTimingExpert : public virtual iPXIe_QVTimingExpert, public virtual iTimingExpert {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  // Must run before getTimingControllerID is asked, which returns this ID as it stands.
  void bind(u32 recordID) { streamID = recordID; }  // the stream's record stands for a timing engine
  // streamRate is that of the first channel; the device expert has compared the others with it.
  // The caller must check the status before it uses the record.
  void fillRecord(nOSTRA100::tInternalStreamBlock& record, f64 streamRate, Status& status);

  // Empty because the device expert calls fillRecord itself when it fills its channels; work added
  // here would be done apart from the record.
  void update(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist&, Status&) override {}
  void commit(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist&, Status&) override {}
  void addCommitControlOperations(iItemAdder<Op>&, Status&) override {}
  void addTimingCommitControlOperations(iItemAdder<Op>&, Status&) override {}
  void addTimingStartControlOperations(iItemAdder<Op>&, Status&) override {}
  void addStartControlOperations(iItemAdder<Op>&, Status&) override {}
  void addStopControlOperations(iItemAdder<Op>&, Status&) override {}
  void addTimingStopControlOperations(iItemAdder<Op>&, Status&) override {}
  void addUncommitControlOperations(iItemAdder<Op>&, Status&) override {}

  iAttribute* getAttributeByID(i32 id, Status& status) override { return map.getAttribute(id, status); }
  u32 getTimingControllerID(Status&) override { return streamID; }
  // Points to a member: the map lives no longer than this expert.
  tMIOAttributeMap* getAttributeProvider() override { return &map; }
  f64 getMaximumSampleClockRate(Status& status) override;
  iAttribute* getAttribute(i32 id, Status& status) override { return map.getAttribute(id, status); }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override {
    map.exportUserDesiredValues(target, status);
  }

 private:
  // On success the rate attribute holds the signals' rate, even if the user set none.
  void settleRate(f64 streamRate, Status& status);
  i32 getClockCode(Status& status);
  // Anything but continuous or finite is refused, since the record has just this one number to
  // express the mode.
  u32 getSampleCount(Status& status);

  // Keeps this initial value until bind is called.
  u32 streamID = 0xFFFFFFFF;
  tMIOAttributeMap map;
  tAttribute<f64> rate{attribute::sampleClockRate};
  tAttributeEnum<nQXVDXA100::tSampleTimingType> sampleTimingType{attribute::sampleTimingType};
  tAttributeEnum<nQXVDXA100::tAcquisitionType> sampleMode{attribute::sampleMode};
  tAttribute<u64> samplesPerChannel{attribute::samplesPerChannel};
  tAttribute<Name> referenceClockSource{attribute::referenceClockSource};
  // Registered so that the map can answer for them; like sampleTimingType, these and the ones
  // below have no part in what fillRecord writes.
  tAttribute<u32> retrigger{attribute::retrigger};
  tAttributeObservable<i32> referenceTriggerType{attribute::referenceTriggerType};
  tAttribute<u32> pretriggerSamples{attribute::pretriggerSamples};
  tAttribute<u64> secondSize{attribute::inputSecondSize};
  tAttribute<u32> attribute9554{9554}, attribute9555{9555};
};
}  // namespace nOSTRAX100
