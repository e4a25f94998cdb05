// The update of a module: from an image file into its flash.
#include <cstring>

#include "foundation/logPrefix.h"
#include "platform/qxpalu/log.h"
#include "platform/qxpalu/sync.h"
#include "qxmior/device/eepromProbe.h"
#include "qxmior/firmware/deviceFirmwareManager.h"
#include "qxmior/firmware/imageFile.h"
#include "qxmior/firmware/updateTurn.h"

namespace nOSTRA100 {
namespace {
constexpr i32 kLeftWithNotice = -201177;  // the module's answer to leaving its update mode; the firmware is in place
constexpr i32 kErrorSeverity = 10, kInformationSeverity = 40;
constexpr std::size_t kChunk = 4096;  // bytes

std::vector<std::byte> readImage(const tFirmwareVersionRecord& version, Status& status) {
  Status unreadable;
  std::vector<std::byte> image = readImageFile(version.path, unreadable);
  const u32 expected[] = {version.hardwareVersion, version.oldestCompatibleVersion};
  if (image.size() < sizeof expected || std::memcmp(image.data(), expected, sizeof expected) != 0) {
    raise(status, {code::firmwareImageInvalid});
  }
  return image;
}
}  // namespace

void tDeviceFirmwareManager::performUpdateIfNeeded(Status& status) {
  if (!isUsable(status)) return;
  std::lock_guard lock(actionLock);
  const tUpdateTurn turn(getDevice(), tUpdateTurn::wait);
  Wide version;
  if (!needsUpdate(version, status)) return;
  setState(firmwareState::begun);
  i32 newState = firmwareState::failed;
  nQXORB100::guarded(status.code, [&] { newState = install(version, status); });
  setState(newState);
  if (status.isNotFatal()) return;
  withOwnStatus(status,
                [&](Status& own) { send<>(*flash.getDriver(), kDriverCmdReportUpdateFailure, own, status.code); });
}

i32 tDeviceFirmwareManager::updateFirmware(const Wide& version, Status& status) {
  if (!isUsable(status)) return firmwareState::begun;
  std::lock_guard lock(actionLock);
  const tUpdateTurn turn(getDevice(), tUpdateTurn::wait);
  return install(version, status);
}

static void logUpdate(u32 serialNumber, tSSVersion before, tSSVersion after, i32 outcome) {
  const std::string from = before.toString(), to = after.toString();
  if (outcome >= 0 || outcome == kLeftWithNotice) {
    _palLogEvent("dedoza", "", kInformationSeverity, "",
                 "Successfully updated firmware on device with S/N 0x%08X from version %s to version %s.\n",
                 serialNumber, from.c_str(), to.c_str());
  } else {
    _palLogEvent("dedoza", logPrefix().c_str(), kErrorSeverity, "",
                 "Updating firmware on device with S/N 0x%08X from version %s to version %s returned error code %d.\n",
                 serialNumber, from.c_str(), to.c_str(), outcome);
  }
}

i32 tDeviceFirmwareManager::install(const Wide& version, Status& status) {
  const tFirmwareCatalogue catalogue(*caps, status);
  const tFirmwareVersionRecord* wanted = catalogue.find(version, status);
  if (!wanted || isSimulated) return firmwareState::begun;
  const u32 before = readInstalled(catalogue, status).version;
  const std::vector<std::byte> image = readImage(*wanted, status);
  const tStorageExtent region = flash.getRegion(flashRegion::firmware, status);
  if (image.size() != region.size) raise(status, {code::imageSizeWrong});
  if (status.isFatal()) return firmwareState::begun;

  nQXMRL120::tDriverProxy& driver = *flash.getDriver();
  send<>(driver, kDriverCmdEnterUpdateMode, status);
  const u32 updateFlag = flash.readU32(0, status);
  // A flash that answers nothing sensible must not be written, least of all where it keeps this address.
  if (updateFlag == 0 || updateFlag == 0xFFFFFFFF) raise(status, {code::internalInconsistency});
  flash.writeU32(updateFlag, 1, status);  // stays when the update breaks off
  const auto recordVersion = [&](u32 installed, Status& own) {
    changeUserInformation(own, [&](auto& section) { section.setSSVersion(installed, own); });
  };
  std::vector<std::byte> oldImage;
  Status restoring;
  if (before >= wanted->version && status.isNotFatal()) {  // half an image could pass for the version on record
    oldImage = flash.read(region, restoring);
    recordVersion(0, status);
  }
  flash.erase(region, status);
  if (status.isFatal() && !oldImage.empty() && flash.read(region, restoring) == oldImage) {
    recordVersion(before, restoring);  // the refused erase has left the old firmware as sound as it was
  }
  writeImage(image, region, status);
  const bool isWritten = status.isNotFatal();
  recordVersion(wanted->version, status);
  flash.writeU32(updateFlag, 0, status);
  send<>(driver, kDriverCmdLeaveUpdateMode, status);
  const i32 outcome = status.code;
  if (outcome >= 0) setState(firmwareState::settingUp);
  if (outcome == kLeftWithNotice) setState(firmwareState::settingUpWithNotice);

  runEEPROMProbe(*caps, driver, isSimulated, status);
  u32 serialNumber = 0;
  withOwnStatus(status,
                [&](Status& own) { serialNumber = std::get<0>(send<u32>(driver, kDriverCmdGetSerialNumber, own)); });
  logUpdate(serialNumber, {before}, {wanted->version}, outcome);
  return isWritten ? firmwareState::ready : firmwareState::failed;
}

void tDeviceFirmwareManager::writeImage(std::span<const std::byte> image, const tStorageExtent& region,
                                        Status& status) {
  progress = 0;
  for (std::size_t written = 0; written < image.size();) {
    const auto chunk = image.subspan(written, std::min(kChunk, image.size() - written));
    flash.write(chunk, region.address + static_cast<u32>(written), status);
    if (status.isFatal()) return;
    written += chunk.size();
    progress = static_cast<u32>(100 * u64{written} / image.size());
    tThreadUtility::yield();
  }
}
}  // namespace nOSTRA100
