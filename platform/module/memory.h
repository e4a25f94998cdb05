#pragma once
// The durable memory of a module: firmware, flash sections, calibration areas and strings.
#include <cstring>

#include "platform/module/families.h"

namespace modules {
class tMemory {
 public:
  tMemory(const tFamily& family, const tModel& model);  // fresh content
  std::vector<std::byte> bytes;
  std::map<u32, Wide> strings;  // by id, at most 5 units each
  struct tExtent {              // as the commands write it
    u32 address = 0, size = 0;
  };
  tExtent area(i32 id) const;    // self and external calibration; absent: size 0
  tExtent region(i32 id) const;  // firmware, user information, power-up states; absent: size 0

  template <class T>
  T get(u32 address) const {
    T value;
    std::memcpy(&value, bytes.data() + address, sizeof value);
    return value;
  }

 private:
  tExtent external, self, powerUpStates;
};

constexpr u32 kInstalledVersion = 0x01000000;  // of the firmware in a new module and in the catalogue
}  // namespace modules
