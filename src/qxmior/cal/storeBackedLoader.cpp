#include "qxmior/cal/storeBackedLoader.h"

#include "platform/qxmdbgu/create.h"
#include "qxmior/device/eepromProbe.h"

namespace nOSTRA100 {
using tDeviceCaps = nOSTRALP100::tDeviceCaps;
using tBase = tPXIe_QVBaseCalibrationLoader;

void tPXIe_QV_ZCSBackedCalibrationLoader::initialize(nQXMRL120::tDriverProxy& driver, const tDeviceCaps& deviceCaps,
                                                     bool isSimulatedDevice, Status& status) {
  if (status.isFatal()) return;
  device = driver.getDeviceGUID(status);
  host = driver.getHostname(status);
  caps = &deviceCaps;
  isSimulated = isSimulatedDevice;
  tBase::initialize(driver, deviceCaps, isSimulated, status);
}

void tPXIe_QV_ZCSBackedCalibrationLoader::loadFromEEPROM(tMIOEEPROMRuntimeManager& storage, bool isSkipped,
                                                         Status& status) {
  if (isSkipped || isSimulated || status.isFatal()) return;
  tBase::loadFromEEPROM(storage, false, status);
  replaceErasedAreas(status);
  mirrorToStore(status);
}
void tPXIe_QV_ZCSBackedCalibrationLoader::replaceErasedAreas(Status& status) {
  const auto images = getImages();
  if (std::ranges::none_of(images, &AreaImage::isErased)) return;
  const auto copy = readCalBlob(device, host, status);  // if it can't be read now, nothing may replace it
  if (status.isFatal()) return forgetConstants();
  std::vector<AreaImage> read;
  for (const AreaImage* image : images) read.push_back(*image);
  Status dropped;
  setCalibrationBlob(copy, dropped);
  for (size_t i = 0; i < read.size(); ++i) {
    const bool isReplaced = read[i].isErased() && !images[i]->isErased();
    if (!isReplaced) *images[i] = std::move(read[i]);
  }
}
void tPXIe_QV_ZCSBackedCalibrationLoader::storeToEEPROM(tMIOEEPROMRuntimeManager& storage, Status& status) {
  if (isSimulated || status.isFatal()) return;
  nQXORB100::guarded(status.code, [&] {
    tBase::storeToEEPROM(storage, status);
    mirrorToStore(status);
  });
  if (status.isNotFatal() || !hasConstants()) return;
  // Only the device knows how far a store came that broke off. The images stay as they are for another try.
  Status dropped;
  runCalBlobUpdater(storage, *caps, dropped);
}
void tPXIe_QV_ZCSBackedCalibrationLoader::updateCalibrationBlob(const Guid& id, std::string_view hostName,
                                                                tMIOEEPROMRuntimeManager& storage,
                                                                const tDeviceCaps& deviceCaps, Status& status) {
  if (!caps) caps = &deviceCaps;
  device = id;
  host = hostName;
  tBase::loadFromEEPROM(storage, false, status);
  replaceErasedAreas(status);
  writeCalBlob(device, host, getCalibrationBlob(), status);
}

void tPXIe_QV_ZCSBackedCalibrationLoader::restoreFromStore(Status& status) {
  if (isSimulated || status.isFatal()) return;
  forgetConstants();
  setCalibrationBlob(readCalBlob(device, host, status), status);
}
void tPXIe_QV_ZCSBackedCalibrationLoader::mirrorToStore(Status& status) {
  if (isSimulated) return;
  if (!hasConstants()) raise(status, {code::internalInconsistency});
  writeCalBlob(device, host, getCalibrationBlob(), status);
}

std::vector<std::byte> tPXIe_QV_ZCSBackedCalibrationLoader::getCalibrationBlob() const {
  return hasConstants() ? buildBlob() : std::vector<std::byte>();
}
std::vector<std::byte> tPXIe_QV_ZCSBackedCalibrationLoader::buildBlob() const { return external.bytes; }
void tPXIe_QV_ZCSBackedCalibrationLoader::setCalibrationBlob(std::span<const std::byte> blob, Status& status) {
  if (status.isNotFatal()) parseBlob(blob, status);
}
void tPXIe_QV_ZCSBackedCalibrationLoader::parseBlob(std::span<const std::byte> blob, Status& status) {
  if (blob.size() < external.layoutSize) return raise(status, {code::dataFormatInvalid});
  external.bytes.assign(blob.begin(), blob.end());
}

static const auto registration =
    registered<tPXIe_QV_ZCSBackedCalibrationLoader>("nOSTRA100::tPXIe_QV_ZCSBackedCalibrationLoader");
}  // namespace nOSTRA100
