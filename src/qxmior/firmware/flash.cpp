#include "qxmior/firmware/flash.h"

#include <cstring>

namespace nOSTRA100 {
using tBlock = nQXMRL100::tFixedSizeControlParameterBlock;

bool tFlash::isUpdating() const {
  Status probe;
  send<>(*getDriver(), kDriverCmdCheckNormalMode, probe);
  return probe.isFatal();
}

tStorageExtent tFlash::getRegion(i32 region, Status& status) {
  if (status.isFatal()) return {};
  if (isUpdating()) {
    const auto [size, address] = send<u32, u32>(*getDriver(), kDriverCmdGetFlashRegion, status, region);
    return {size, address};
  }
  const tStorageAccess access(storage, tStorageAccess::read, status);
  return storage.queryRegion(region, status);
}

std::vector<std::byte> tFlash::read(const tStorageExtent& place, Status& status) {
  checkStorageSize(place.size, status);
  if (status.isFatal()) return {};
  std::vector<std::byte> bytes(place.size);
  if (isUpdating()) {
    tBlock input(2 * sizeof(u32)), output(bytes.data(), place.size);
    nQXORB100::write(input, std::tie(place.address, place.size), status.code);
    getDriver()->control(kDriverCmdReadFlash, &input, &output, status);
    return bytes;
  }
  const tStorageAccess access(storage, tStorageAccess::read, status);
  storage.readBytes(bytes, place.address, status);
  return bytes;
}

void tFlash::write(std::span<const std::byte> bytes, u32 address, Status& status) {
  if (status.isFatal()) return;
  if (isUpdating()) {
    const u32 count = static_cast<u32>(bytes.size());
    tBlock input(2 * sizeof(u32) + count);
    nQXORB100::write(input, std::tie(address, count), status.code);
    input.writeBytes(bytes, status.code);
    getDriver()->control(kDriverCmdWriteFlash, &input, nullptr, status);
    return;
  }
  const tStorageAccess access(storage, tStorageAccess::write, status);
  storage.writeBytes(bytes, address, status);
}

void tFlash::erase(const tStorageExtent& place, Status& status) {
  if (status.isFatal()) return;
  if (isUpdating()) {
    send<>(*getDriver(), kDriverCmdEraseFlash, status, place.address, place.size);
    return;
  }
  const tStorageAccess access(storage, tStorageAccess::write, status);
  storage.eraseRange(place.address, place.size, status);
}

u32 tFlash::readU32(u32 address, Status& status) {
  u32 value = 0;
  const std::vector<std::byte> bytes = read({sizeof value, address}, status);
  if (status.isNotFatal()) std::memcpy(&value, bytes.data(), sizeof value);
  return value;
}
void tFlash::writeU32(u32 address, u32 value, Status& status) {
  write(std::as_bytes(std::span(&value, 1)), address, status);
}
}  // namespace nOSTRA100
