#include "qxmior/firmware/firmwareAction.h"

#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
void tFirmwareAction::refuse(i32 state, i32 reason, Status& status) {
  if (status.isFatal()) return;
  if (manager) manager->setState(state);
  raise(status, {manager ? reason : code::internalInconsistency});
}

void tFirmwareAction::checkVersion(bool isForced, const Wide& version, Status& status) {
  const bool isManual = manager->isAutoUpdateDisabled(status);
  if (!isManual) return refuse(firmwareState::automatic, code::automaticUpdateEnabled, status);
  const bool isInstalled = manager->isVersionInstalled(version, status);
  if (isInstalled && !isForced) refuse(firmwareState::ready, code::versionAlreadyInstalled, status);
}

void tFirmwareAction::startUpdate(const u32& force, const Wide& version, Status& status) {
  if (status.isFatal()) return;
  if (!manager || isStarted.exchange(true)) {
    return raise(status, {manager ? code::updateRunning : code::internalInconsistency});
  }
  checkVersion(force != 0, version, status);
  // Until the lock is released, the thread cannot end and the manager cannot delete this object.
  std::lock_guard lock(manager->stateLock);
  wanted = version;
  if (status.isNotFatal()) thread.start(*this, status);
  isStarted = thread.isRunning();
}

void tFirmwareAction::run() {
  Status own;
  const i32 state = manager->updateFirmware(wanted, own);
  std::lock_guard lock(manager->stateLock);
  manager->state = state;
  manager->result.merge(own);
  isFinished = true;
}

static const auto registration = registered<tFirmwareAction>("nOSTRA100::tFirmwareAction");
}  // namespace nOSTRA100
