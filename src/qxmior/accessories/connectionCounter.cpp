#include "qxmior/accessories/connectionCounter.h"

#include <cstring>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/exchange.h"
#include "qxmiorlp/accessoryImage.h"

namespace nOSTRA100 {
using tHelper = tCalAccessoryConnectionCountHelper;

namespace {  // places in the block
constexpr u32 kLimit = 6, kSlotCount = 10, kFirstSlot = 13, kSlotSize = 6, kSlotCrc = 4;

u16 crcOf(const u32& count) { return computeAccessoryCrc16(std::as_bytes(std::span(&count, 1))); }
void warn(i32 warning, Status& status) {
  if (status.code == 0) raise(status, {warning});
}
}  // namespace

template <class T>
T tHelper::read(u32 offset, Status& status) const {
  T value{};
  if (u64{block} + offset + sizeof value > image.size()) raise(status, {code::internalInconsistency});
  if (status.isNotFatal()) std::memcpy(&value, &image[block + offset], sizeof value);
  return value;
}

tHelper::tCalAccessoryConnectionCountHelper(std::span<const std::byte> image, u32 block,
                                            nQXMRL120::tDriverProxy& driver, Status& status)
    : image(image), block(block), driver(driver) {
  slots.resize(read<u8>(kSlotCount, status));
  bool isAnyValid = false;
  for (u32 i = 0; i < slots.size(); ++i) {
    const u32 place = kFirstSlot + i * kSlotSize;
    const u32 stored = read<u32>(place, status);
    slots[i].isValid = read<u16>(place + kSlotCrc, status) == crcOf(stored) && status.isNotFatal();
    if (!slots[i].isValid) continue;
    if (!isAnyValid) nextSlot = 1 % slots.size();
    isAnyValid = true;
    if (stored <= count) continue;
    count = stored;
    nextSlot = (i + 1) % slots.size();
  }
  if (!isAnyValid) warn(code::noValidConnectionCount, status);
}

u32 tHelper::readConnectionCountLimit(Status& status) const { return read<u32>(kLimit, status); }
void tHelper::warnAboveLimit(Status& status) const {
  const u32 limit = readConnectionCountLimit(status);
  if (count > limit) warn(code::connectionLimitExceeded, status);
}
u32 tHelper::getConnectionCount(Status& status) const {
  if (status.isFatal()) return 0;
  warnAboveLimit(status);
  return count;
}

void tHelper::incrementConnectionCount(Status& status) {
  if (status.isFatal()) return;
  ++count;
  if (nextSlot < slots.size()) slots[nextSlot].isPending = true;
  warnAboveLimit(status);
}
void tHelper::setConnectionCount(u32 value, Status& status) {
  if (status.isFatal()) return;
  for (tSlot& slot : slots) slot.isPending = true;
  count = value;
  writeConnectionCounts(status);
}

void tHelper::writeConnectionCounts(Status& status) {
  for (const bool isValid : {false, true}) {
    for (u32 i = 0; i < slots.size(); ++i)
      if (slots[i].isPending && slots[i].isValid == isValid) writeSlot(i, status);
  }
}
void tHelper::writeSlot(u32 slot, Status& status) {  // cut short between the two, the checksum tells
  const u16 place = static_cast<u16>(block + kFirstSlot + slot * kSlotSize);
  send<>(driver, kDriverCmdWriteAccessoryEEPROM, status, place, u32{sizeof count}, count);
  if (status.isFatal()) return;
  const u16 crc = crcOf(count);
  send<>(driver, kDriverCmdWriteAccessoryEEPROM, status, static_cast<u16>(place + kSlotCrc), u32{sizeof crc}, crc);
}
}  // namespace nOSTRA100
