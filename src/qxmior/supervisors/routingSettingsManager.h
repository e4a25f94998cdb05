/*
 * Splits the work between two borrowed objects: IDs are reserved and released in the runtime at
 * once, while adding, removing and updating primitives is only noted in the change list and waits
 * until the owner applies it. Questions about the place get the local answer, not remote and an
 * empty host name. The pointers are used unchecked, so both must be set before a route is compiled
 * and must outlive the manager's use.
 */
#pragma once
// Lets route specifiers put their primitives into a private runtime of this computer.
#include "platform/qxmru2u/routing.h"
#include "platform/qxmxdfu/runtime.h"

namespace nOSTRA100 {
class tRoutingRuntimePrimitiveSettingsManager : public nQXMRU220::iPrimitiveSettingsManager {
 public:
  using iRuntime = nQXMRL110::iRuntime;
  using iChangeList = nQXMRL100::iRuntimeSpecificationChangeList;
  tRoutingRuntimePrimitiveSettingsManager(iRuntime* runtime, iChangeList* changes)  // both borrowed
      : runtime(runtime), changes(changes) {}

  u32 isRemote(Status&) override { return 0; }
  Wide& getHostName(Wide& out, Status&) override { return out = Wide(); }
  u32 reservePrimitiveID(Status& status) override { return runtime->reservePrimitiveID(status); }
  void releasePrimitiveID(u32 id, Status& status) override { runtime->releasePrimitiveID(id, status); }
  void addPrimitive(const Record& record, std::string_view supervisorClass, const Env& environment,
                    Status& status) override {
    changes->addPrimitive(record, supervisorClass, environment, status);
  }
  void removePrimitive(u32 id, const Env& environment, Status& status) override {
    changes->removePrimitive(id, environment, status);
  }
  void updatePrimitive(const Record& record, const Env& environment, u32 changed, Status& status) override {
    changes->updatePrimitive(record, environment, changed, status);
  }

 private:
  iRuntime* runtime;
  iChangeList* changes;
};
}  // namespace nOSTRA100
