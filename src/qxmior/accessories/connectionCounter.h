#pragma once
// How often a calibration accessory was connected. Its memory keeps the number in several slots with a checksum each,
// so that a write which is cut short leaves the others.
#include "platform/qxmxdfu/driverProxy.h"

namespace nOSTRA100 {
class tCalAccessoryConnectionCountHelper {
 public:
  // The image of the accessory's memory stays the owner's. No intact slot: a warning, and the count is 0.
  tCalAccessoryConnectionCountHelper(std::span<const std::byte> image, u32 block, nQXMRL120::tDriverProxy& driver,
                                     Status& status);

  u32 readConnectionCountLimit(Status& status) const;
  u32 getConnectionCount(Status& status) const;   // above the limit: a warning
  void incrementConnectionCount(Status& status);  // in memory, until it is written; above the limit: a warning
  void setConnectionCount(u32 value, Status& status);
  void writeConnectionCounts(Status& status);  // into one slot more, damaged ones first

 private:
  struct tSlot {
    bool isValid = false, isPending = false;
  };
  template <class T>
  T read(u32 offset, Status& status) const;
  void writeSlot(u32 slot, Status& status);
  void warnAboveLimit(Status& status) const;

  const std::span<const std::byte> image;
  const u32 block;
  nQXMRL120::tDriverProxy& driver;
  std::vector<tSlot> slots;
  u32 nextSlot = 0, count = 0;
};
}  // namespace nOSTRA100
