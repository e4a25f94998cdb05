#include "qxmior/firmware/firmwareAction.h"

#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
// A state that admits another action, as every refusal sets it, lets the manager delete this one at once. So it is set
// last.
void tFirmwareAction::refuseOperation(Status& status) {
  if (status.isFatal()) return;
  raise(status, {manager ? code::notSupported : code::internalInconsistency});
  if (manager) manager->setState(firmwareState::ready);
}

tFirmwareAction::tRefusal tFirmwareAction::checkVersion(bool isForced, const Wide& version, Status& status) {
  if (!manager->isAutoUpdateDisabled(status)) return {firmwareState::automatic, code::automaticUpdateEnabled};
  if (manager->isVersionInstalled(version, status) && !isForced) {
    return {firmwareState::ready, code::versionAlreadyInstalled};
  }
  return {};
}

void tFirmwareAction::startUpdate(const u32& force, const Wide& version, Status& status) {
  if (status.isFatal()) return;
  if (!manager || isStarted.exchange(true)) {
    return raise(status, {manager ? code::updateRunning : code::internalInconsistency});
  }
  const tRefusal refusal = checkVersion(force != 0, version, status);
  std::lock_guard lock(manager->stateLock);  // the thread cannot end before it is released
  if (refusal.reason != 0) {
    raise(status, {refusal.reason});
    manager->state = refusal.state;
  }
  wanted = version;
  if (status.isNotFatal()) thread.start(*this, status);
  isStarted = thread.isRunning();
}

void tFirmwareAction::run() {
  Status own;
  i32 state = firmwareState::failed;
  nQXORB100::guarded(own.code, [&] { state = manager->updateFirmware(wanted, own); });
  std::lock_guard lock(manager->stateLock);
  manager->state = state;
  manager->result.merge(own);
  isFinished = true;
}

static const auto registration = registered<tFirmwareAction>("nOSTRA100::tFirmwareAction");
}  // namespace nOSTRA100
