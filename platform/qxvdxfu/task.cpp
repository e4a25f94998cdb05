#include "platform/qxvdxfu/task.h"

#include "platform/names.h"
#include "platform/qxvdxfu/task/measurementTask.h"

namespace nQXMSAI100 {
static tMeasurementTask& measurement(tTask& task) { return static_cast<tMeasurementTask&>(task); }  // there is no other

void MAPICreateTask(tTask*& out, const Wide&, const Wide&, const Wide&, iTaskRegistrar*, const Wide& host,
                    Status& status) {
  out = nullptr;
  if (status.isFatal()) return;
  out = nQXORB100::guarded(status.code, [&]() -> tTask* { return new tMeasurementTask(host, status); });
}
void MAPICreateChannel(tTask& task, const Wide& name, const Wide& physicalChannels, i32 measurementType,
                       i32 channelType, i32, const Wide&, std::vector<Wide>& created, Status& status) {
  if (status.isFatal()) return;
  nQXORB100::guarded(status.code, [&] {
    measurement(task).addChannels(name, physicalChannels, measurementType, channelType, created, status);
  });
}
void MAPIDestroyTask(tTask* task, iTaskRegistrar*, Status& status) {
  if (!task) return;
  measurement(*task).destroy(status);
  delete task;
}

void MAPIWaitUntilDone(tTask& task, f64, Status& status) {
  if (status.isNotFatal()) measurement(task).waitUntilDone(status);
}
void MAPIGetTaskState(tTask& task, u32& state, Status& status) {
  if (status.isNotFatal()) state = measurement(task).getState();
}

// The simulated terminals have no sensor that a scan would find, so there is nothing to save either.
void MAPIScanForHardwareTeds(const Wide&, const Wide&, Status& status) { status.mergeCode(code::notFound); }
void MAPISaveTeds(const Wide&, const Wide&, Status& status) { status.mergeCode(code::notFound); }
}  // namespace nQXMSAI100
