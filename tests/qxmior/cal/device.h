#pragma once
// A plugged-in module with its driver channel and what the storage has been told.
#include <algorithm>

#include "platform/zcs/store.h"
#include "tests/platform/module/fixture.h"

struct tDevice : tPlugged {
  using tPlugged::tPlugged;
  nQXMRL120::tDriverProxy channel = [this] {
    Status status;
    return nQXMRL120::tDriverProxy(module->getGUID(), status);
  }();

  // Messages to the EEPROM supervisor since the last call, with bytes that are written one by one counted once.
  std::vector<u32> takeMessages() {
    std::vector<u32> numbers;
    for (const modules::tTraffic& one : module->traffic) {
      const bool isRecord = one.number == 0,
                 isNextByte = one.number == kRuntimeMsgWriteByte && !numbers.empty() && numbers.back() == one.number;
      if (one.receiver == "nOSTRA100::tEEPROMSupervisor" && !isRecord && !isNextByte) numbers.push_back(one.number);
    }
    module->traffic.clear();
    return numbers;
  }
  u32 count(u32 number) const {
    return static_cast<u32>(
        std::ranges::count(module->traffic, number, [](const modules::tTraffic& one) { return one.number; }));
  }
};

inline std::vector<std::byte> bytesOf(std::initializer_list<int> values) {
  std::vector<std::byte> bytes;
  for (const int value : values) bytes.push_back(static_cast<std::byte>(value));
  return bytes;
}
using tMessages = std::vector<u32>;

inline std::vector<std::byte> storedBlob(const tDevice& device) {
  return zcs::tStore::open().find(device.module->getGUID())->calibrationBlob;
}
