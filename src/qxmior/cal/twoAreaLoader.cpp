#include "qxmior/cal/twoAreaLoader.h"

#include <cstring>

#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
// In the blob an image follows its size.
void append(std::vector<std::byte>& blob, const AreaImage& image) {
  const u32 size = static_cast<u32>(image.bytes.size());
  const auto bytes = std::as_bytes(std::span(&size, 1));
  blob.insert(blob.end(), bytes.begin(), bytes.end());
  blob.insert(blob.end(), image.bytes.begin(), image.bytes.end());
}
AreaImage take(std::span<const std::byte>& blob, Status& status) {
  u32 size = 0;
  if (blob.size() > sizeof size) std::memcpy(&size, blob.data(), sizeof size);
  if (size == 0 || size > blob.size() - sizeof size) raise(status, {code::dataFormatInvalid});
  if (status.isFatal()) return {};
  const auto bytes = blob.subspan(sizeof size, size);
  blob = blob.subspan(sizeof size + size);
  return {{bytes.begin(), bytes.end()}};
}
}  // namespace

tR57xBaseCalibrationLoader::tR57xBaseCalibrationLoader(u32 layoutSize)
    : tPXIe_QV_ZCSBackedCalibrationLoader(layoutSize) {
  external.bytes.clear();  // until the module has told its size
}

bool tR57xBaseCalibrationLoader::hasSelfArea() const { return caps && caps->calibration.self; }

AreaImage& tR57xBaseCalibrationLoader::getCalAreaBuffer(u32 area, Status& status) {
  if (area == value::selfCalibrationArea && hasSelfArea()) return self;
  return tPXIe_QV_ZCSBackedCalibrationLoader::getCalAreaBuffer(area, status);
}

void tR57xBaseCalibrationLoader::copyExternalToSelfCalArea(Status& status) {
  if (status.isNotFatal() && hasSelfArea()) self = external;
}

void tR57xBaseCalibrationLoader::prepareImages(tMIOEEPROMRuntimeManager& storage, Status& status) {
  if (status.isFatal() || isPrepared) return;
  {
    tStorageAccess access(storage, tStorageAccess::read, status);
    storage.sendCommand285(status);
    storage.dropPending(status);
    const auto fit = [&](AreaImage& image, u32 area) {  // constants that it holds already must survive a failure
      const u32 size = queryArea(storage, area, status).size;
      checkStorageSize(size, status);
      if (status.isNotFatal()) image.bytes.resize(size);
    };
    fit(external, value::externalCalibrationArea);
    if (hasSelfArea()) fit(self, value::selfCalibrationArea);
  }
  isPrepared = status.isNotFatal();
}

void tR57xBaseCalibrationLoader::afterLoad(tMIOEEPROMRuntimeManager& storage, Status& status) {
  if (hasSelfArea()) readImage(storage, queryArea(storage, value::selfCalibrationArea, status), self, status);
}
void tR57xBaseCalibrationLoader::afterStore(tMIOEEPROMRuntimeManager& storage, Status& status) {
  if (!hasSelfArea()) return;
  const tStorageExtent area = queryArea(storage, value::selfCalibrationArea, status);
  if (self.bytes.size() < area.size) raise(status, {code::outsideTable});
  writeImage(storage, area, self, status);
}

std::vector<std::byte> tR57xBaseCalibrationLoader::buildBlob() const {
  std::vector<std::byte> blob;
  append(blob, external);
  if (hasSelfArea()) append(blob, self);
  return blob;
}
void tR57xBaseCalibrationLoader::parseBlob(std::span<const std::byte> blob, Status& status) {
  AreaImage newExternal = take(blob, status), newSelf = hasSelfArea() ? take(blob, status) : AreaImage();
  if (status.isFatal()) return;  // both images must be of one calibration
  external = std::move(newExternal);
  self = std::move(newSelf);
}

static const auto registration =
    registeredAbstract<tR57xBaseCalibrationLoader>("nOSTRA100::tR57xBaseCalibrationLoader");
}  // namespace nOSTRA100
