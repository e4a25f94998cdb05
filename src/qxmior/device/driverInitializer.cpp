// What happens to a device when the host adds it, before it gets its client, and when the host removes it.
#include "foundation/driverParameters.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "qxmior/accessories/accessoryDetection.h"
#include "qxmior/device/eepromProbe.h"
#include "qxmior/firmware/autoUpdate.h"
#include "qxmior/firmware/deviceFirmwareManager.h"

namespace nOSTRA100 {
using nOSTRALP100::tDeviceCaps;

class tDriverInitializer : public virtual nQXMRL100::iDriverInitializer {
 public:
  void initializeDevice(nQXMRL120::tDriverProxy& device, Status& status) override;
};
class tDriverFinalizer : public virtual nQXMRL120::iDriverFinalizer {
 public:
  void finalizeDevice(nQXMRL120::tDriverProxy& device, Status& status) override;
};

namespace {
// The manager must be gone when the module enters its update mode: it would take that for an update that broke off.
bool isUpdateDue(const tDeviceCaps& caps, nQXMRL120::tDriverProxy& device, Status& status) {
  tDeviceFirmwareManager manager;
  manager.initialize(&caps, false, device, status);
  if (status.isFatal()) return false;
  Status own;
  Wide version, installed;
  const bool isNeeded = manager.needsUpdate(version, own);
  if (isNeeded) manager.getInstalledFirmwareVersion(installed, own);  // an update would stop without it
  return isNeeded && own.isNotFatal();
}
}  // namespace

void tDriverInitializer::initializeDevice(nQXMRL120::tDriverProxy& device, Status& status) {
  if (status.isFatal()) return;
  const auto [productID] = send<u32>(device, kDriverCmdGetProductID, status);
  const tDeviceCaps* caps = nOSTRALP100::tCapsList::findCapsByProductID(productID, status);
  if (!caps) return;
  const u32 isEnabled =
      caps->enabledByDefault ? 1 : getGlobalDriverParameter(driverParameter::overrideDisabledDevices, status);
  send<>(device, kDriverCmdSetDeviceEnabled, status, isEnabled);
  const bool isSimulated = std::get<0>(send<u32>(device, kDriverCmdGetSimulated, status)) != 0;
  const Guid id = device.getDeviceGUID(status);
  if (status.isFatal()) return;
  if (!isSimulated && !caps->connector.accessories.empty()) addAccessoryDetectionDevice(id, status);

  nQXMRL120::tDriverProxy local(id, status);
  if (!isSimulated && caps->firmware.isUpdatable() && isUpdateDue(*caps, local, status)) {
    send<>(local, kDriverCmdEnterUpdateMode, status);
    if (status.isFatal()) return;
    addAutoUpdateThread(*caps, id, status);  // probes the storage when it has finished
    if (status.isNotFatal()) return;
    Status dropped;
    tDeviceFirmwareManager().initialize(caps, false, local, dropped);  // at its end it reports an update mode
    return;
  }
  if (status.isFatal()) return;
  Status dropped;  // a device without calibration data can still be used
  send<>(local, kDriverCmdControl16, dropped);
  runEEPROMProbe(*caps, local, isSimulated, dropped);
}

void tDriverFinalizer::finalizeDevice(nQXMRL120::tDriverProxy& device, Status& status) {
  const Guid id = device.getDeviceGUID(status);
  if (status.isFatal()) return;
  removeAutoUpdateThread(id);
  removeAccessoryDetectionDevice(id, status);
}

static const nQXORB100::tClassImplementation registrations[]{
    registered<tDriverInitializer>("nOSTRA100::tDriverInitializer"),
    registered<tDriverFinalizer>("nOSTRA100::tDriverFinalizer"),
};
}  // namespace nOSTRA100
