#pragma once
// The flash of a module. During a firmware update the supervisor of its storage does not answer, and the driver takes
// over.
#include "qxmior/cal/eepromRuntimeManager.h"

namespace nOSTRA100 {
class tFlash {
 public:
  void initialize(nQXMRL120::tDriverProxy& device, Status& status) { storage.initialize(device, status); }
  nQXMRL120::tDriverProxy* getDriver() const { return storage.getDriver(); }  // null before initialize

  tStorageExtent getRegion(i32 region, Status& status);  // of namespace flashRegion
  std::vector<std::byte> read(const tStorageExtent& place, Status& status);
  void write(std::span<const std::byte> bytes, u32 address, Status& status);
  void erase(const tStorageExtent& place, Status& status);
  u32 readU32(u32 address, Status& status);
  void writeU32(u32 address, u32 value, Status& status);

 private:
  bool isUpdating() const;
  tMIOEEPROMRuntimeManager storage;
};
}  // namespace nOSTRA100
