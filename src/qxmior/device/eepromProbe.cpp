/*
 * Brings a module's calibration constants into use in a fixed order: copy, trim values, accessory
 * lookup. runEEPROMProbe drives the steps and passes one Status through them. The copy and the
 * trim step each create their own loader from the class name in the caps, so nothing is handed
 * over in memory between them. A model with an empty loader name goes straight to the accessory
 * lookup.
 */
#include "qxmior/device/eepromProbe.h"

#include "platform/qxmdbgu/create.h"
#include "qxmior/accessories/accessoryDetection.h"
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"

namespace nOSTRA100 {
using nOSTRALP100::tDeviceCaps;

void runCalBlobUpdater(tMIOEEPROMRuntimeManager& storage, const tDeviceCaps& caps, Status& status) {
  if (!storage.getDriver()) status.mergeCode(code::notFound);
  const auto loader = createAs<iZCSCalBlobUpdater>(caps.calibration.loader, status);
  if (!loader) return;
  const nQXMRL120::tDriverProxy& driver = *storage.getDriver();
  loader->updateCalibrationBlob(driver.getDeviceGUID(status), driver.getHostname(status), storage, caps, status);
}

void trimCapacitors(iTrimCapacitorRetriever& capacitors, nQXMRL120::tDriverProxy& driver, Status& status) {
  std::array<u8, 9> values{};
  for (u32 i = 0; i < values.size(); ++i) values[i] = capacitors.getTrimCapValue(value::selfCalibrationArea, i, status);
  send<>(driver, kDriverCmdSetTrimCapacitors, status, values);
}

namespace {
void copyConstants(const tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver, Status& status) {
  tMIOEEPROMRuntimeManager storage;
  storage.initialize(driver, status);
  // Declared after the storage it is built on, so it is destroyed first.
  const tStorageAccess access(storage, tStorageAccess::query, status);
  runCalBlobUpdater(storage, caps, status);
}

bool trim(const tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver, Status& status) {  // false: no value for the clock
  const auto loader = createAs<iZCSCalBlobUpdater>(caps.calibration.loader, status);
  auto* clock = dynamic_cast<iVCXOCalibrationDataRetriever*>(loader.get());
  auto* capacitors = dynamic_cast<iTrimCapacitorRetriever*>(loader.get());
  // A vcxo model whose loader has no clock value ends the probe here, without the accessory
  // lookup. A model without vcxo may lack trim capacitors too; true then lets the probe go on.
  if (caps.firmware.vcxo && !clock) return false;
  if (!caps.firmware.vcxo && !capacitors) return true;

  // The loader was created just above, so one of this kind has to be filled from the store before
  // a value is read from it.
  if (auto* areas = dynamic_cast<tR57xBaseCalibrationLoader*>(loader.get())) {
    areas->initialize(driver, caps, false, status);
    areas->restoreFromStore(status);
  }
  if (caps.firmware.vcxo) send<>(driver, kDriverCmdSetVCXOCalDac, status, u32{clock->getCodeInForce(status)});
  if (capacitors) trimCapacitors(*capacitors, driver, status);
  return true;
}
}  // namespace

void runEEPROMProbe(const tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver, bool isSimulated, Status& status) {
  if (status.isFatal() || isSimulated) return;
  const bool hasConstants = !caps.calibration.loader.empty();
  if (hasConstants) copyConstants(caps, driver, status);
  if (hasConstants && status.isNotFatal() && !trim(caps, driver, status)) return;
  if (!caps.connector.accessories.empty()) postDeviceInitialized(driver.getDeviceGUID(status), status);
}
}  // namespace nOSTRA100
