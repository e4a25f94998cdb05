#include "platform/zcs/store.h"

namespace zcs {
static bool isRefused(std::atomic<i64>& untilFailure) { return untilFailure >= 0 && untilFailure-- == 0; }

tStore& tStore::open() {
  static tStore& store = *new tStore;  // lives as long as the process
  return store;
}

std::map<Guid, tObject> tStore::read() const {
  std::lock_guard lock(guard);
  return working;
}
std::optional<tObject> tStore::find(const Guid& id) {
  std::lock_guard lock(guard);
  const auto found = working.find(id);
  return isRefused(untilFailure) || found == working.end() ? std::nullopt : std::optional(found->second);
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
bool tStore::save() {
  std::lock_guard lock(guard);
  if (isRefused(untilFailure)) return false;
  saved = std::map(working);  // all or nothing, should memory run out
  return true;
}
void tStore::discard() {
  std::lock_guard lock(guard);
  working = std::map(saved);
}
}  // namespace zcs
