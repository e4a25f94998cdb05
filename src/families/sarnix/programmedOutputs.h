#pragma once
// Outputs without a buffer in the host's memory: every sample that the task writes goes to the device at once.
#include "qxmior/settings/output.h"
#include "qxmiox/transfer/programmedDataTransferExpert.h"

namespace nOSTRAX100 {
template <class Settings>
using tProgrammedOutput = tProgrammedDataTransferExpert<eDirection::output, Settings>;

// A supervisor beside the device takes the samples and hands them to the converters.
class tImmediateOutput : public tProgrammedOutput<nOSTRA100::tAOImmedTransferSettings> {
 public:
  void setConverterRecord(u32 id) { settings.record.dacPeerID = id; }
  void commit(Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>&, Status&) override {}  // it only ever has to end
  void addStartControlOperations(iItemAdder<Op>&, Status&) override {}
  void addUncommitControlOperations(iItemAdder<Op>&, Status&) override {}

 private:
  void bindSettings(Status& status) override;
};

// The registers of the converters are mapped into this process.
class tMemoryMappedOutput : public tProgrammedOutput<nOSTRA100::tAORefactorMemoryMappedSettings> {
 public:
  void commit(Status& status) override;

 private:
  void bindSettings(Status& status) override;
};

// The samples wait in the memory of the device for their clock.
class tFIFOOutput : public tProgrammedOutput<nOSTRA100::tOutputFIFOTransferSettings> {
 public:
  void commit(Status& status) override;
  void addStopControlOperations(iItemAdder<Op>&, Status&) override {}  // stops with its clock

 private:
  void bindSettings(Status& status) override;
};
}  // namespace nOSTRAX100
