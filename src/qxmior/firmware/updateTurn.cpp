#include "qxmior/firmware/updateTurn.h"

#include <condition_variable>
#include <set>

namespace nOSTRA100 {
namespace {
std::mutex turnsGuard;
std::condition_variable turnEnded;
std::set<Guid> updating;
}  // namespace

tUpdateTurn::tUpdateTurn(const Guid& device, eKind kind) : device(device) {
  std::unique_lock lock(turnsGuard);
  if (kind == wait) turnEnded.wait(lock, [&] { return !updating.contains(device); });
  isHeld = updating.insert(device).second;
}
tUpdateTurn::~tUpdateTurn() {
  if (!isHeld) return;
  std::lock_guard lock(turnsGuard);
  updating.erase(device);
  turnEnded.notify_all();
}
}  // namespace nOSTRA100
