#include "qxmior/firmware/autoUpdate.h"

#include "platform/qxmdbgu/errors.h"
#include "qxmior/firmware/deviceFirmwareManager.h"

namespace nOSTRA100 {
namespace {
struct tThreads {
  std::mutex guard;
  std::map<Guid, std::unique_ptr<tAutoUpdateFirmwareThread>> byDevice;
};
// Made when it is first used, so it goes before everything that the threads need when the component is unloaded.
tThreads& threads() {
  static tThreads all;
  return all;
}
}  // namespace

void tAutoUpdateFirmwareThread::run() {
  Status status;  // an update reports its failure to the module
  nQXORB100::guarded(status.code, [&] {
    if (manager) return manager->performUpdateIfNeeded(status);
    nQXMRL120::tDriverProxy driver(device, status);
    tDeviceFirmwareManager own;
    own.initialize(caps, false, driver, status);
    own.performUpdateIfNeeded(status);
  });
}

void addAutoUpdateThread(const nOSTRALP100::tDeviceCaps& caps, const Guid& device, Status& status) {
  if (status.isFatal()) return;
  std::lock_guard lock(threads().guard);
  const auto [place, isNew] =
      threads().byDevice.try_emplace(device, std::make_unique<tAutoUpdateFirmwareThread>(caps, device));
  if (!isNew) return raise(status, {code::internalInconsistency});
  nQXORB100::guarded(status.code, [&] { place->second->start(status); });
  if (status.isFatal()) threads().byDevice.erase(place);
}

void removeAutoUpdateThread(const Guid& device) {
  std::unique_lock lock(threads().guard);
  const auto thread = threads().byDevice.extract(device);
  lock.unlock();  // the other modules need not wait for the update that this one is in
}
}  // namespace nOSTRA100
