#include "qxmior/cal/baseCalibrationLoader.h"

#include "foundation/atExit.h"

namespace nOSTRA100 {
namespace {
constexpr Field<u64> kDate{.base = 0};
constexpr Field<f32> kTemperature{.base = 8};
}  // namespace

// The order of the messages is that of the module's firmware. When the area cannot be selected, the runtime stays open
// until the storage is used again.
void tPXIe_QVBaseCalibrationLoader::loadFromEEPROM(tMIOEEPROMRuntimeManager& storage, bool isSimulated,
                                                   Status& status) {
  if (isSimulated) return;
  isLoadFailed = true;
  prepareImages(storage, status);
  storage.openRuntime(status);
  storage.beginRead(status);
  storage.sendCommand285(status);
  storage.dropPending(status);
  storage.selectArea(value::externalCalibrationArea, status);
  if (status.isFatal()) return;
  AtExit close(status, [&](Status& own) { storage.closeRuntime(own); });
  AtExit end(status, [&](Status& own) { storage.endAccess(own); });
  readImage(storage, queryArea(storage, value::externalCalibrationArea, status), external, status);
  afterLoad(storage, status);
  isLoadFailed = status.isFatal();
}

void tPXIe_QVBaseCalibrationLoader::storeToEEPROM(tMIOEEPROMRuntimeManager& storage, Status& status) {
  if (isLoadFailed) raise(status, {code::internalInconsistency});
  prepareImages(storage, status);
  storage.openRuntime(status);
  storage.sendCommand285(status);
  storage.beginWrite(status);
  storage.selectArea(value::externalCalibrationArea, status);
  if (status.isFatal()) return;
  AtExit close(status, [&](Status& own) { storage.closeRuntime(own); });
  AtExit end(status, [&](Status& own) { storage.endAccess(own); });
  writeImage(storage, queryArea(storage, value::externalCalibrationArea, status), external, status);
  afterStore(storage, status);
  storage.commitArea(status);
}

tStorageExtent tPXIe_QVBaseCalibrationLoader::queryArea(tMIOEEPROMRuntimeManager& storage, u32 area,
                                                        Status& status) const {
  const tStorageExtent place = storage.queryAreaLayout(area, status);
  if (place.size < layoutSize) raise(status, {code::dataFormatInvalid});
  return place;
}
void tPXIe_QVBaseCalibrationLoader::readImage(tMIOEEPROMRuntimeManager& storage, const tStorageExtent& place,
                                              AreaImage& image, Status& status) {
  storage.dropPending(status);
  storage.readBlock(image.bytes, place.address, status);
}
void tPXIe_QVBaseCalibrationLoader::writeImage(tMIOEEPROMRuntimeManager& storage, const tStorageExtent& place,
                                               const AreaImage& image, Status& status) {
  for (u32 i = 0; i < place.size && i < image.bytes.size() && status.isNotFatal(); ++i)
    storage.writeByte(place.address + i, static_cast<u8>(image.bytes[i]), status);
}

void tPXIe_QVBaseCalibrationLoader::writeDefaultConstants(Status& status) {
  if (status.isFatal()) return;
  fillDefaultConstants(status);
  if (status.isNotFatal()) isLoadFailed = false;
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
