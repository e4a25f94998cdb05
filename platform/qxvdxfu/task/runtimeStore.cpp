/*
 * Holds the runtime of a task and a change list in which settings records gather until the runtime
 * is brought up. Adding, updating or removing a record touches the change list alone; bringUp
 * applies it, then reserves and programs, and bringDown undoes those two in reverse order.
 * Calibration steps are borrowed pointers, which their owners add and withdraw.
 */
#include "platform/qxvdxfu/task/runtimeStore.h"

#include <algorithm>

#include "platform/module/signals.h"
#include "platform/names.h"

namespace nQXMSAI100 {
tRuntimeStore::tRuntimeStore(const Wide& host, Status& status)
    : host(host),
      runtime(nQXMRL110::tRuntimeFactory::createRuntime(std::string(host.begin(), host.end()), status)),
      changes(nQXMRL100::tRuntimeSpecificationChangeListFactory::createChangeList(status)) {}

void tRuntimeStore::tDestroyRuntime::operator()(nQXMRL110::iRuntime* runtime) const {
  Status dropped;  // the task has brought it down before
  nQXMRL110::tRuntimeFactory::destroyRuntime(runtime, dropped);
}

void tRuntimeStore::addPrimitive(const Record& record, std::string_view supervisorClass, const Env& environment,
                                 Status& status) {
  changes->addPrimitive(record, supervisorClass, environment, status);
}
void tRuntimeStore::releasePrimitiveID(u32 id, Status& status) {
  modules::forgetWaveform(id);
  removePrimitive(id, {}, status);
}
void tRuntimeStore::removePrimitive(u32 id, const Env& environment, Status& status) {
  withOwnStatus(status, [&](Status& own) { changes->removePrimitive(id, environment, own); });  // destructors come here
}
void tRuntimeStore::updatePrimitive(const Record& record, const Env& environment, u32 changed, Status& status) {
  changes->updatePrimitive(record, environment, changed, status);
}

void tRuntimeStore::addCalibrationStep(nQXMAS100::iCalibrationStep* step, Status& status) {
  if (status.isNotFatal()) steps.push_back(step);
}
void tRuntimeStore::removeCalibrationStep(nQXMAS100::iCalibrationStep* step, Status& status) {
  if (status.isNotFatal()) std::erase(steps, step);
}
void tRuntimeStore::runCalibrationSteps(nQXMAS100::iTask& task, Status& status) {
  // Walks a copy, since a step may change the list while it runs and so invalidate iterators into
  // it. If A of A, B, C withdraws B, the copy still holds B, but the lookup misses it and C is
  // next. A step added meanwhile waits for the next call.
  for (auto* step : std::vector(steps)) {
    const bool isStillThere = std::ranges::find(steps, step) != steps.end();  // one may withdraw another
    if (isStillThere && status.isNotFatal()) step->runCalibrationStep(task, status);
  }
}

void tRuntimeStore::bringUp(Status& status) {
  if (status.isFatal()) return;
  runtime->applyChangeList(*changes, status);
  // Clears the list even when applying it has failed, so that the next bringUp sees just the
  // changes made since.
  withOwnStatus(status, [&](Status& own) { changes->clear(own); });
  runtime->reserve(status);
  runtime->program(status);
  if (status.isFatal()) bringDown(status);  // the next attempt begins with new supervisors
}
void tRuntimeStore::bringDown(Status& status) {
  withOwnStatus(status, [&](Status& own) { runtime->unprogram(own); });
  withOwnStatus(status, [&](Status& own) { runtime->unreserve(own); });
}
bool tRuntimeStore::isDeviceLost() const {
  // An error of the query is dropped; the state alone decides.
  Status none;
  return runtime->getState(none) == runtimeState::invalid;
}
}  // namespace nQXMSAI100
