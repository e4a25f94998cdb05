#pragma once
#include "qxmiox/ao/sarnix/programmedOutput.h"

namespace nOSTRAX100 {
// A supervisor beside the device takes the samples and hands them to the converters.
class tImmediateOutput : public tProgrammedOutput<nOSTRA100::tAOImmedTransferSettings> {
 public:
  void initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVTimingExpertAccessor& timing,
                  Status& status) override;
  void setConverterRecord(u32 id) { settings.record.dacPeerID = id; }
  void commit(Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>&, Status&) override {}  // it only ever has to end
  void addStartControlOperations(iItemAdder<Op>&, Status&) override {}
  void addUncommitControlOperations(iItemAdder<Op>&, Status&) override {}
};

// The registers of the converters are mapped into this process.
class tMemoryMappedOutput : public tProgrammedOutput<nOSTRA100::tAORefactorMemoryMappedSettings> {
 public:
  void initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVTimingExpertAccessor& timing,
                  Status& status) override;
  void commit(Status& status) override;
  void removeSettings(Status& status) override;

 private:
  nQXTOLK3X100::tMappedIOSettingsManager mappedIO;
};

// The samples wait in the memory of the device for their clock.
class tFIFOOutput : public tProgrammedOutput<nOSTRA100::tOutputFIFOTransferSettings> {
 public:
  void initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVTimingExpertAccessor& timing,
                  Status& status) override;
  void commit(Status& status) override;
  void addStopControlOperations(iItemAdder<Op>&, Status&) override {}  // stops with its clock
};
}  // namespace nOSTRAX100
