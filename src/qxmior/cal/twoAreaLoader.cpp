/*
 * Adds a second image, self, to a loader that has one for the external constants, and carries both
 * through loading, storing and the blob. hasSelfArea decides whether the second one takes part;
 * without it the class works on the external image alone. The blob holds external first, then
 * self, and buildBlob and parseBlob must agree on that order.
 */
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
std::vector<std::byte> take(std::span<const std::byte>& blob, u32 smallest, Status& status) {
  u32 size = 0;
  if (blob.size() > sizeof size) std::memcpy(&size, blob.data(), sizeof size);
  // A blob no longer than the size field leaves size at 0, which any smallest above 0 refuses. A
  // size of 100 needs at least 104 bytes here.
  if (size < smallest || size > blob.size() - sizeof size) raise(status, {code::dataFormatInvalid});
  if (status.isFatal()) return {};
  const auto bytes = blob.subspan(sizeof size, size);
  // Moves the caller's view on, so that the next call finds the next image.
  blob = blob.subspan(sizeof size + size);
  return {bytes.begin(), bytes.end()};
}
}  // namespace

// Before caps are set there is no self area.
bool tR57xBaseCalibrationLoader::hasSelfArea() const { return caps && caps->calibration.self; }

AreaImage& tR57xBaseCalibrationLoader::getCalAreaBuffer(u32 area, Status& status) {
  if (area == value::selfCalibrationArea && hasSelfArea()) return self;
  return tPXIe_QV_ZCSBackedCalibrationLoader::getCalAreaBuffer(area, status);
}

std::vector<AreaImage*> tR57xBaseCalibrationLoader::getImages() {
  return hasSelfArea() ? std::vector{&external, &self} : std::vector{&external};
}

void tR57xBaseCalibrationLoader::copyExternalToSelfCalArea(Status& status) {
  // Changes only the image in memory; afterStore writes it out.
  if (status.isNotFatal() && hasSelfArea()) self = external;
}

void tR57xBaseCalibrationLoader::afterLoad(tMIOEEPROMRuntimeManager& storage, Status& status) {
  if (hasSelfArea()) readImage(storage, storage.queryAreaLayout(value::selfCalibrationArea, status), self, status);
}
void tR57xBaseCalibrationLoader::afterStore(tMIOEEPROMRuntimeManager& storage, Status& status) {
  if (!hasSelfArea()) return;
  const tStorageExtent area = storage.queryAreaLayout(value::selfCalibrationArea, status);
  if (self.bytes.size() < area.size) raise(status, {code::outsideTable});  // the rest would be of another calibration
  writeImage(storage, area, self, status);
}

std::vector<std::byte> tR57xBaseCalibrationLoader::buildBlob() const {
  std::vector<std::byte> blob;
  append(blob, external);
  if (hasSelfArea()) append(blob, self);
  return blob;
}
void tR57xBaseCalibrationLoader::parseBlob(std::span<const std::byte> blob, Status& status) {
  // Nothing is assigned until both images have been taken, so a bad second one leaves the first as
  // it was.
  auto newExternal = take(blob, external.layoutSize, status);
  auto newSelf = hasSelfArea() ? take(blob, self.layoutSize, status) : std::vector<std::byte>();
  if (status.isFatal()) return;  // both images must be of one calibration
  external.bytes = std::move(newExternal);
  self.bytes = std::move(newSelf);
}

static const auto registration =
    registeredAbstract<tR57xBaseCalibrationLoader>("nOSTRA100::tR57xBaseCalibrationLoader");
}  // namespace nOSTRA100
