#include "foundation/runtimeSession.h"

#include "foundation/atExit.h"
#include "platform/names.h"

using tChangeLists = nQXMRL100::tRuntimeSpecificationChangeListFactory;

RuntimeSession::~RuntimeSession() {
  Status dropped;
  close(dropped);
}

void RuntimeSession::open(std::string_view host, nQXMRL100::iPrimitiveSettings& record,
                          std::string_view supervisorClass, const nQXMRL100::tEnvironmentID& environment,
                          Status& status) {
  if (status.isFatal()) return;
  Status dropped;  // what goes wrong with the last session is none of this one's business
  close(dropped);
  runtime = nQXMRL110::tRuntimeFactory::createRuntime(host, status);
  if (status.isFatal()) return close(status);
  id = runtime->reservePrimitiveID(status);
  change(
      record, [&](auto& changes) { changes.addPrimitive(record, supervisorClass, environment, status); }, status);
}

void RuntimeSession::update(nQXMRL100::iPrimitiveSettings& record, const nQXMRL100::tEnvironmentID& environment,
                            Status& status) {
  if (!runtime) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  change(
      record, [&](auto& changes) { changes.updatePrimitive(record, environment, 1, status); }, status);
}

void RuntimeSession::change(nQXMRL100::iPrimitiveSettings& record, auto&& add, Status& status) {
  record.setRuntimePrimitiveID(id);
  {
    auto* changes = tChangeLists::createChangeList(status);
    AtExit destroy(status, [&](Status& own) { tChangeLists::destroyChangeList(changes, own); });
    if (status.isNotFatal()) add(*changes);
    if (status.isNotFatal()) runtime->applyChangeList(*changes, status);
  }
  if (status.isFatal()) close(status);
}

void RuntimeSession::program(Status& status) {
  if (!runtime) status.mergeCode(code::notFound);
  const i32 state = getState(status);
  if (status.isFatal() || state == runtimeState::committed) return;
  if (state == runtimeState::invalid) {
    Status dropped;  // the module that would have to answer is gone
    unprogram(dropped);
  }
  if (state != runtimeState::reserved) runtime->reserve(status);
  runtime->program(status);
}

void RuntimeSession::start(Status& status) {
  if (status.isNotFatal()) runtime->start(status);
}

void RuntimeSession::unprogram(Status& status) {
  if (!runtime) return;
  withOwnStatus(status, [&](Status& own) { runtime->unprogram(own); });
  withOwnStatus(status, [&](Status& own) { runtime->unreserve(own); });
}

void RuntimeSession::close(Status& status) {
  if (!runtime) return;
  unprogram(status);
  withOwnStatus(status, [&](Status& own) { runtime->releasePrimitiveID(std::exchange(id, 0xFFFFFFFF), own); });
  withOwnStatus(status, [&](Status& own) { nQXMRL110::tRuntimeFactory::destroyRuntime(runtime, own); });
}

i32 RuntimeSession::getState(Status& status) const {
  return runtime ? runtime->getState(status) : runtimeState::notReserved;
}

void RuntimeSession::control(u32 message, Block* input, Block* output, Status& status) {
  if (status.isFatal()) return;
  if (!runtime) {
    status.mergeCode(code::notFound);
    return;
  }
  runtime->control({id, message}, input, output, status);
}
