#include "qxmior/device/eepromProbe.h"

#include "families/halvek/calibrationLoader.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/accessories/accessoryDetection.h"
#include "qxmior/cal/calibrationAccessors.h"

namespace nOSTRA100 {
using nOSTRALP100::tDeviceCaps;

void runCalBlobUpdater(const Guid& device, std::string_view host, tMIOEEPROMRuntimeManager& storage,
                       const tDeviceCaps& caps, Status& status) {
  if (const auto loader = createAs<iZCSCalBlobUpdater>(caps.calibration.loader, status)) {
    loader->updateCalibrationBlob(device, host, storage, caps, status);
  }
}

namespace {
void copyConstants(const tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver, Status& status) {
  tMIOEEPROMRuntimeManager storage;
  storage.initialize(driver, status);
  const tStorageAccess access(storage, tStorageAccess::query, status);
  runCalBlobUpdater(driver.getDeviceGUID(status), driver.getHostname(status), storage, caps, status);
}

void loadFromStore(tR57xBaseCalibrationLoader& loader, const tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver,
                   Status& status) {
  loader.initialize(driver, caps, false, status);
  loader.restoreFromStore(status);
}

bool trimClock(const tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver, Status& status) {  // false: it has no value
  const auto loader = createAs<iZCSCalBlobUpdater>(caps.calibration.loader, status);
  auto* clock = dynamic_cast<iVCXOCalibrationDataRetriever*>(loader.get());
  if (!clock) return false;
  if (auto* areas = dynamic_cast<tR57xBaseCalibrationLoader*>(loader.get()))
    loadFromStore(*areas, caps, driver, status);
  const u32 code = clock->getVCXOCalDacValue(value::selfCalibrationArea, status);
  send<>(driver, kDriverCmdSetVCXOCalDac, status, code);
  return true;
}

void trimCapacitors(const tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver, Status& status) {
  tHalvekCalibrationLoader loader;
  loadFromStore(loader, caps, driver, status);
  std::array<u8, 9> values{};
  for (u32 i = 0; i < values.size(); ++i) values[i] = loader.getTrimCapValue(value::selfCalibrationArea, i, status);
  send<>(driver, kDriverCmdSetTrimCapacitors, status, values);
}
}  // namespace

void runEEPROMProbe(const tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver, bool isSimulated, Status& status) {
  if (status.isFatal() || isSimulated) return;
  const std::string_view loader = caps.calibration.loader;
  if (!loader.empty()) copyConstants(caps, driver, status);
  if (!loader.empty() && caps.firmware.vcxo && status.isNotFatal() && !trimClock(caps, driver, status)) return;
  if (loader == "nOSTRA100::tHalvekCalibrationLoader") trimCapacitors(caps, driver, status);
  if (!caps.connector.accessories.empty()) postDeviceInitialized(driver.getDeviceGUID(status), status);
}
}  // namespace nOSTRA100
