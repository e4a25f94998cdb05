#pragma once
// Couples one settings record to the task's runtime.
#include "platform/names.h"
#include "platform/qxvdxfu/experts.h"

template <class T>
class tSettingsManager {  // T: a settings record, which the owner fills in place
 public:
  T record;

  tSettingsManager() = default;
  tSettingsManager(const tSettingsManager&) = delete;
  ~tSettingsManager() { release(); }

  void bind(nQXMEL200::iTaskFacade& facade, const Env& given, std::string_view supervisorClass, Status& status) {
    const u32 reserved = facade.reservePrimitiveID(status);
    if (status.isFatal()) return;
    release();
    store = &facade;
    environment = given;
    supervisor = supervisorClass;
    id = reserved;
    record.setRuntimePrimitiveID(id);
  }
  // Adds the record the first time and updates it afterwards. After a failed add the next commit adds again.
  void commit(Status& status, u32 changed = 0) {
    if (!store) status.mergeCode(code::notFound);
    if (status.isFatal()) return;
    if (added) return store->updatePrimitive(record, environment, changed, status);
    store->addPrimitive(record, supervisor, environment, status);
    added = status.isNotFatal();
  }
  void remove(Status& status) {  // after an error, too: the runtime must not keep what the task no longer needs
    if (!std::exchange(added, false)) return;
    withOwnStatus(status, [this](Status& own) { store->removePrimitive(id, environment, own); });
  }
  void addOperation(nQXMEL200::iItemAdder<Op>& list, u32 action, Status& status) const {
    if (added) list.addItem({id, action}, status);
  }
  bool isAdded() const { return added; }
  u32 getID() const { return id; }

 private:
  static constexpr u32 none = 0xFFFFFFFF;
  void release() {
    Status dropped;
    if (id != none) store->releasePrimitiveID(std::exchange(id, none), dropped);
    added = false;
  }
  nQXMEL200::iTaskFacade* store = nullptr;
  Env environment;
  std::string supervisor;
  u32 id = none;
  bool added = false;
};
