#pragma once
// A settings record together with its place in the task's store: added once, updated afterwards.
#include "platform/qxvdxfu/experts.h"

template <class T>  // T: a settings record
class tSettingsManager {
 public:
  T record;

  tSettingsManager() = default;
  tSettingsManager(const tSettingsManager&) = delete;
  ~tSettingsManager() {
    Status dropped;
    if (id != kNoID) store->releasePrimitiveID(id, dropped);
  }

  void bind(nQXMEL200::iTaskFacade& facade, const Env& where, std::string_view supervisorClass, Status& status) {
    const u32 reserved = facade.reservePrimitiveID(status);
    if (status.isFatal()) return;
    store = &facade, environment = where, supervisor = supervisorClass, id = reserved;
    record.setRuntimePrimitiveID(id);
  }
  void commit(Status& status, u32 changed = 0) {
    if (status.isFatal()) return;
    if (!store) return void(status.mergeCode(-50004));
    if (added) return store->updatePrimitive(record, environment, changed, status);
    store->addPrimitive(record, supervisor, environment, status);
    added = status.isNotFatal();
  }
  void remove(Status& status) {  // call it through withOwnStatus
    if (std::exchange(added, false)) store->removePrimitive(id, environment, status);
  }
  void addOperation(nQXMEL200::iItemAdder<Op>& list, u32 action, Status& status) const {  // while the record is in
    if (added) list.addItem({id, action}, status);
  }
  u32 getID() const { return id; }
  bool isAdded() const { return added; }

 private:
  static constexpr u32 kNoID = 0xFFFFFFFF;
  nQXMEL200::iTaskFacade* store = nullptr;
  Env environment;
  std::string supervisor;
  u32 id = kNoID;
  bool added = false;
};
