/*
 * Picks a synchronization strategy by intersecting the class names that the task's devices support
 * and trying the remaining ones until one accepts the task. The chosen object is kept and handed
 * out again until release, after which choose starts anew.
 */
#include "platform/qxvdxfu/task/strategy.h"

#include <algorithm>

#include "platform/names.h"

namespace nQXMSAI100 {
using nQXMAS100::iSynchronizationStrategy;

namespace {
std::vector<std::string> getSupportedNames(nQXMEL200::iDeviceExpertAccessor& device, Status& status) {
  std::vector<std::string> names;
  nQXMETL100::tVectorItemAdder<std::string> adder(names);
  if (auto* supported = interfaceOf<nQXMEL200::iSupportedSyncStrategies>(device, status))
    supported->getSupportedSyncStrategies(adder, status);
  return names;
}

std::vector<std::string> getCommonNames(nQXMAS100::iTask& task, Status& status) {
  std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
  task.getDeviceExperts(devices, status);
  std::vector<std::string> common;
  for (auto* device : devices) {
    const auto names = getSupportedNames(*device, status);
    // The first device fills the list and the others strike names out, so its order decides which
    // strategy is tried first: A, B, C against C, A leaves A, C. A device without the interface
    // has no names and empties the list.
    if (device == devices[0]) common = names;
    std::erase_if(common, [&](const auto& name) { return std::ranges::find(names, name) == names.end(); });
  }
  // The lookup serves as a test: a name that gives a negative code has no class to create and is
  // dropped without an error.
  std::erase_if(common, [](const auto& name) {
    i32 unknown = 0;
    Class::forName(name, unknown);
    return unknown < 0;
  });
  return common;
}
}  // namespace

iSynchronizationStrategy* tStrategy::choose(nQXMAS100::iTask& task, Status& status) {
  if (status.isFatal() || chosen) return status.isFatal() ? nullptr : chosen.get();
  Status failed;  // a strategy reports a model that it does not know, but the next one may know it
  for (const std::string& name : getCommonNames(task, status)) {
    Status own;
    auto candidate = makeOwned<iSynchronizationStrategy>(name, own);
    if (candidate) candidate->initialize(&task, own);
    if (candidate && candidate->canSynchronize(own) && own.isNotFatal()) {
      chosen = std::move(candidate);
      return chosen.get();
    }
    // Errors of rejected candidates reach the caller only if no candidate fits. Each is released
    // before its object is destroyed at the end of the pass.
    failed.merge(own);
    if (candidate) withOwnStatus(failed, [&](Status& releasing) { candidate->release(releasing); });
  }
  status.merge(failed);
  status.mergeCode(code::notSupported);
  return nullptr;
}

bool tStrategy::isThere(nQXMAS100::iTask& task, Status& status) { return !getCommonNames(task, status).empty(); }

void tStrategy::release(Status& status) {
  if (!chosen) return;
  withOwnStatus(status, [&](Status& own) { chosen->release(own); });
  chosen = nullptr;
}
}  // namespace nQXMSAI100
