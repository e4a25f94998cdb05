#include "platform/qxvdxfu/task.h"

#include "platform/names.h"

namespace nQXMSAI100 {
void beginAttributeTransaction(Transactions& transactions, i32 id, Status& status) {
  for (auto* transaction : transactions)
    if (status.isNotFatal()) transaction->beginTransaction(id, status);
}
void endAttributeTransaction(Transactions& transactions, i32 id, Status& status) {
  for (auto* transaction : transactions)
    withOwnStatus(status, [&](Status& own) { transaction->endTransaction(id, own); });
}

// The simulated terminals have no sensor that a scan would find, so there is nothing to save either.
void MAPIScanForHardwareTeds(const Wide&, const Wide&, Status& status) { status.mergeCode(code::notFound); }
void MAPISaveTeds(const Wide&, const Wide&, Status& status) { status.mergeCode(code::notFound); }

// Running a task is not built yet: everything below reports that and does nothing.
static auto refuse(Status& status) {
  status.mergeCode(code::notSupported);
  return nullptr;
}
nQXMEL200::iAttribute* tReader::getAttribute(i32, Status& status) { return refuse(status); }
void tReader::read(u32, u32, nQXMSRL100::tScalingStrategy&, u64&, u32, Status& status) { refuse(status); }
void tReader::readRaw(u32, u32, void*, u64&, Status& status) { refuse(status); }
nQXMEL200::iAttribute* tWriter::getAttribute(i32, Status& status) { return refuse(status); }
void tWriter::write(u32, u32, nQXMSRL100::tScalingStrategy&, u64&, Status& status) { refuse(status); }
void tWriter::writeRaw(u32, u32, const void*, u64&, Status& status) { refuse(status); }
void tTask::verify(Status& status) { refuse(status); }
void tTask::commit(Status& status) { refuse(status); }
void tTask::start(Status& status) { refuse(status); }
void tTask::stop(Status& status) { refuse(status); }
void tTask::uncommit(Status& status) { refuse(status); }
tReader* tTask::getReader() { return nullptr; }
tWriter* tTask::getWriter() { return nullptr; }
void MAPICreateTask(tTask*& out, const Wide&, const Wide&, const Wide&, iTaskRegistrar*, const Wide&, Status& status) {
  out = refuse(status);
}
void MAPICreateChannel(tTask&, const Wide&, const Wide&, i32, i32, i32, const Wide&, std::vector<Wide>&,
                       Status& status) {
  refuse(status);
}
void MAPIDestroyTask(tTask* task, iTaskRegistrar*, Status& status) {
  if (task) refuse(status);
}
void MAPIWaitUntilDone(tTask&, f64, Status& status) { refuse(status); }
void MAPIGetTaskState(tTask&, u32&, Status& status) { refuse(status); }
void getChannelAttributeList(tTask&, i32, const std::vector<Name>&, AttributeList&, Status& status) { refuse(status); }
void getChannelAttributeList(tTask&, i32, const std::vector<Name>&, AttributeList&, Transactions&, Status& status) {
  refuse(status);
}
void getChannelAttributeErrorContext(tTask&, i32, const std::vector<Name>&, u32, Wide&, Status& status) {
  refuse(status);
}
void getTimingAttributePtrList(tTask&, const std::vector<Name>&, i32, AttributeList&, Status& status) {
  refuse(status);
}
void getClockMasterTimingAttributePtrList(tTask&, const std::vector<Name>&, i32, AttributeList&, Status& status) {
  refuse(status);
}
void getTriggerMasterTimingAttributePtrList(tTask&, const std::vector<Name>&, i32, AttributeList&, Status& status) {
  refuse(status);
}
void verifyAttributes(tTask&, Status& status) { refuse(status); }
void setAttributeStateNotVerified(tTask&, Status& status) { refuse(status); }
}  // namespace nQXMSAI100
