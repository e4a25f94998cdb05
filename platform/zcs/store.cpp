#include "platform/zcs/store.h"

namespace zcs {
tStore& tStore::open() {
  static tStore& store = *new tStore;  // lives as long as the process
  return store;
}

std::map<Guid, tObject> tStore::read() const {
  std::lock_guard lock(guard);
  return working;
}
std::optional<tObject> tStore::find(const Guid& id) const {
  std::lock_guard lock(guard);
  const auto found = working.find(id);
  return found == working.end() ? std::nullopt : std::optional(found->second);
}
void tStore::write(const Guid& id, tObject value) {
  std::lock_guard lock(guard);
  working.insert_or_assign(id, std::move(value));
}
void tStore::remove(const Guid& id) {
  std::lock_guard lock(guard);
  working.erase(id);
  std::erase_if(working, [&](const auto& entry) { return entry.second.parent == id; });
}
void tStore::save() {
  std::lock_guard lock(guard);
  saved = working;
}
void tStore::discard() {
  std::lock_guard lock(guard);
  working = saved;
}
}  // namespace zcs
