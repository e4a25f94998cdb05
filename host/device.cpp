/*
 * Plays the life of one module whose memory claims old firmware. The functions share the module
 * and its host: addOutdatedModule makes both, the steps between use them, and removeModule must
 * come last. Updates and the detection of accessories go on in the background, so each step asks
 * again and again until the result is there, and throws after ten seconds.
 */
#include "host/device.h"

#include <chrono>
#include <cstring>
#include <thread>

#include "host/text.h"
#include "platform/module/accessories.h"
#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/qxmxdfu/services.h"
#include "platform/zcs/store.h"

namespace {
constexpr std::size_t installedVersionAddress = 0x1A;
// One byte for each part, the highest first: 00 09 00 00 is 0.9.0.0.
constexpr u32 olderVersion = 0x00090000;

std::shared_ptr<modules::tModule> module;
std::unique_ptr<nQXMRL120::tDeviceHost> host;

// Tests first, so a condition that already holds costs no wait. Conditions should also be true
// after a fatal error, or the error would be hidden by ten seconds of waiting and an exception.
void waitUntil(const std::function<bool()>& isTrue) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
  while (!isTrue()) {
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("waited in vain");
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

// Empty when the attributes cannot be reached. Copying character by character suffices for digits
// and dots.
std::string readVersion(Status& status) {
  auto* attributes = interfaceOf<nQXDCL100::iReadableDeviceAttributes>(*host->getClient(), status);
  nQXAVL100::tValue<Wide> version;
  if (attributes) attributes->getAttribute(attribute::installedFirmwareVersion, u"", version, status);
  return std::string(version.get().begin(), version.get().end());
}
}  // namespace

std::string addOutdatedModule(Status& status) {
  module = std::make_shared<modules::tModule>("PXIe-R869", u"Dev3");
  // Written before the module is plugged in, so that the host meets the old version from the
  // start.
  std::memcpy(&module->memory.bytes[installedVersionAddress], &olderVersion, sizeof olderVersion);
  modules::plugIn(module);
  host = std::make_unique<nQXMRL120::tDeviceHost>(module->getGUID(), status);
  std::string version;
  // The assignment inside the condition keeps the version that ended the wait for the text below.
  waitUntil([&] { return status.isFatal() || (version = readVersion(status)) != "0.9.0.0"; });
  return "PXIe-R869 as Dev3, updated from 0.9.0.0 to " + version;
}

std::string installFirmwareAgain(Status& status) {
  auto* attributes = interfaceOf<nQXDCL100::iWriteableDeviceAttributes>(*host->getClient(), status);
  auto* manager = interfaceOf<nQXDCL100::iDeviceFirmwareManager2>(*host->getClient(), status);
  if (!attributes || !manager) throw std::runtime_error("no firmware manager");
  // Turned off first, so that the update that follows is the one started here.
  attributes->setAttribute(attribute::automaticFirmwareUpdate, u"", nQXAVL100::tValue<u32>(0), status);
  if (auto* action = manager->createFirmwareAction(status)) action->startUpdate(1, u"1.0.0.0", status);

  i32 state = firmwareState::begun;
  u32 progress = 0;
  waitUntil([&] {
    // The outcome of the update arrives apart from that of the question about it. Merging them
    // lets a failure of either end the wait.
    Status result;
    manager->getStatus(state, progress, result, status);
    status.merge(result);
    return status.isFatal() || state == firmwareState::ready;
  });
  return text("progress %u %%", progress) + ", version " + readVersion(status);
}

std::string connectAccessory(Status&) {
  module->setAccessory(modules::accessoryImage(1, 29875, 7, "TB-R869", "PXIe QV 32-chan thermocouple"));
  std::string name;
  waitUntil([&] {
    // The store is read anew in each round. An accessory is an entry whose parent is the module,
    // and its name stands in the entry of its class; while that is unknown the name stays empty
    // and the wait goes on.
    for (const auto& [id, object] : zcs::tStore::open().read()) {
      if (object.parent != module->getGUID()) continue;
      const Wide type = zcs::tStore::open().find(object.classID).value_or(zcs::tObject{}).name;
      name.assign(type.begin(), type.end());
    }
    return !name.empty();
  });
  return name + " is in the store";
}

std::string removeModule(Status& status) {
  // The module is released last, since its identifier is needed to unplug it.
  host->remove(status);
  host.reset();
  modules::unplug(module->getGUID());
  module.reset();
  return "Dev3 is gone";
}
