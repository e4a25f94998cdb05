#pragma once
// A family's loader on a plugged-in module. What it writes is looked for in the module's memory.
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"

constexpr i32 kExternal = value::externalCalibrationArea, kSelf = value::selfCalibrationArea;

template <class Loader>
struct tLoaded {
  explicit tLoaded(std::string_view model, bool isSimulated = false) : device(model) {
    storage.initialize(device.channel, status);
    const auto* caps = nOSTRALP100::tCapsList::findCapsByName(model, status);
    loader.initialize(device.channel, *caps, isSimulated, status);
    loader.loadFromEEPROM(storage, isSimulated, status);
  }
  ~tLoaded() { EXPECT_EQ(status.code, 0); }

  void store() { loader.storeToEEPROM(storage, status); }
  template <class T>
  T stored(i32 area, u32 offset) const {
    return device->memory.template get<T>(device->memory.area(area).address + offset);
  }
  // The code of a call that must fail and answer 0, if it answers
  template <class... A>
  i32 refusal(auto call, A... arguments) {
    Status own;
    if constexpr (std::is_void_v<decltype((loader.*call)(arguments..., own))>) {
      (loader.*call)(arguments..., own);
    } else {
      EXPECT_EQ((loader.*call)(arguments..., own), 0);
    }
    return own.code;
  }

  tDevice device;
  Status status;
  nOSTRA100::tMIOEEPROMRuntimeManager storage;
  Loader loader;
};
