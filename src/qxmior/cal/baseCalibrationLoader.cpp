#include "qxmior/cal/baseCalibrationLoader.h"

#include "foundation/atExit.h"

namespace nOSTRA100 {
namespace {
constexpr Field<u64> kDate{.base = 0};
constexpr Field<f32> kTemperature{.base = 8};
}  // namespace

void tPXIe_QVBaseCalibrationLoader::initialize(nQXMRL120::tDriverProxy&, const nOSTRALP100::tDeviceCaps&,
                                               bool isSimulated, Status& status) {
  if (!isSimulated || status.isFatal()) return;
  Status dropped;
  writeDefaultConstants(dropped);
}

// The order of the messages is that of the module's firmware. When the area cannot be selected, the runtime stays open
// until the storage is used again.
void tPXIe_QVBaseCalibrationLoader::loadFromEEPROM(tMIOEEPROMRuntimeManager& storage, bool isSimulated,
                                                   Status& status) {
  if (isSimulated || status.isFatal()) return;
  forgetConstants();
  storage.openRuntime(status);
  storage.beginRead(status);
  storage.sendCommand285(status);
  storage.dropPending(status);
  storage.selectArea(value::externalCalibrationArea, status);
  if (status.isFatal()) return;
  AtExit close(status, [&](Status& own) { storage.closeRuntime(own); });
  AtExit end(status, [&](Status& own) { storage.endAccess(own); });
  AreaImage image = external;
  readImage(storage, storage.queryAreaLayout(value::externalCalibrationArea, status), image, status);
  afterLoad(storage, status);
  if (status.isNotFatal()) external = std::move(image);  // the last of all images: none is there without the others
  const auto isLost = [](const AreaImage* one) {         // one with stamps alone has nothing to lose
    return one->layoutSize > AreaImage::kStamps && one->isErased();
  };
  if (std::ranges::any_of(getImages(), isLost)) raise(status, {code::coefficientReplaced});
}

void tPXIe_QVBaseCalibrationLoader::storeToEEPROM(tMIOEEPROMRuntimeManager& storage, Status& status) {
  if (!hasConstants()) raise(status, {code::internalInconsistency});
  storage.openRuntime(status);
  storage.sendCommand285(status);
  storage.beginWrite(status);
  storage.selectArea(value::externalCalibrationArea, status);
  if (status.isFatal()) return;
  AtExit close(status, [&](Status& own) { storage.closeRuntime(own); });
  AtExit end(status, [&](Status& own) { storage.endAccess(own); });
  writeImage(storage, storage.queryAreaLayout(value::externalCalibrationArea, status), external, status);
  afterStore(storage, status);
  storage.commitArea(status);
}

void tPXIe_QVBaseCalibrationLoader::readImage(tMIOEEPROMRuntimeManager& storage, const tStorageExtent& place,
                                              AreaImage& image, Status& status) {
  if (place.size < image.layoutSize) raise(status, {code::dataFormatInvalid});
  const u32 size = image.isWhole ? place.size : image.layoutSize;
  checkStorageSize(size, status);
  if (status.isFatal()) return;
  std::vector<std::byte> bytes(size);
  storage.dropPending(status);
  storage.readBlock(bytes, place.address, status);
  if (status.isNotFatal()) image.bytes = std::move(bytes);
}
void tPXIe_QVBaseCalibrationLoader::writeImage(tMIOEEPROMRuntimeManager& storage, const tStorageExtent& place,
                                               const AreaImage& image, Status& status) {
  if (place.size < image.layoutSize) raise(status, {code::dataFormatInvalid});
  for (u32 i = 0; i < place.size && i < image.bytes.size() && status.isNotFatal(); ++i)
    storage.writeByte(place.address + i, static_cast<u8>(image.bytes[i]), status);
}

void tPXIe_QVBaseCalibrationLoader::writeDefaultConstants(Status& status) {
  if (status.isFatal()) return;
  const bool isFirst = !hasConstants();
  if (isFirst) {
    for (AreaImage* image : getImages()) image->bytes.resize(image->layoutSize);
  }
  fillDefaultConstants(status);
  if (isFirst && status.isFatal()) forgetConstants();
}
void tPXIe_QVBaseCalibrationLoader::forgetConstants() {
  for (AreaImage* image : getImages()) image->bytes.clear();
}
void tPXIe_QVBaseCalibrationLoader::fillDefaultConstants(Status& status) { raise(status, {code::notSupported}); }

AreaImage& tPXIe_QVBaseCalibrationLoader::getCalAreaBuffer(u32 area, Status& status) {
  if (area != value::externalCalibrationArea) raise(status, {code::selectorOutOfRange});
  return external;
}
void tPXIe_QVBaseCalibrationLoader::setCalibrationDate(u64 seconds, u32 area, Status& status) {
  kDate.set(getCalAreaBuffer(area, status), {}, seconds, status);
}
void tPXIe_QVBaseCalibrationLoader::setCalibrationTemperature(f32 degrees, u32 area, Status& status) {
  kTemperature.set(getCalAreaBuffer(area, status), {}, degrees, status);
}
u64 tPXIe_QVBaseCalibrationLoader::getCalibrationDate(u32 area, Status& status) {
  return kDate.get(getCalAreaBuffer(area, status), {}, status);
}
f32 tPXIe_QVBaseCalibrationLoader::getCalibrationTemperature(u32 area, Status& status) {
  return kTemperature.get(getCalAreaBuffer(area, status), {}, status);
}
}  // namespace nOSTRA100
