#pragma once
// Sessions with modules that calibrate themselves: they keep the constants of both calibrations.
#include "tests/families/session.h"

namespace nOSTRA100 {
struct tSelfCalibrating : tSessionTest {
  using tSessionTest::tSessionTest;

  i32 selfCalibrate() {
    Status own;
    manager->selfCalibrate(own);
    return own.code;
  }
  std::span<const std::byte> getArea(i32 area) const {
    const auto place = device->memory.area(area);
    return std::span(device->memory.bytes).subspan(place.address, place.size);
  }
  template <class T>
  void store(i32 area, u32 offset, T value) {  // into the module
    std::memcpy(&device->memory.bytes[device->memory.area(area).address + offset], &value, sizeof value);
  }
  // Both areas in the module, in the form of the store's copy
  std::vector<std::byte> getAreas() const {
    std::vector<std::byte> all;
    for (const i32 area : {value::externalCalibrationArea, value::selfCalibrationArea}) {
      const auto bytes = getArea(area);
      const u32 size = static_cast<u32>(bytes.size());
      const auto header = std::as_bytes(std::span(&size, 1));
      all.insert(all.end(), header.begin(), header.end());
      all.insert(all.end(), bytes.begin(), bytes.end());
    }
    return all;
  }
  void expectStamps(i32 area, bool isNew) {  // with the time and the temperature of now
    const u32 place = device->memory.area(area).address;
    EXPECT_EQ(device->memory.get<u64>(place) == static_cast<u64>(clock.getTime().seconds), isNew) << area;
    EXPECT_EQ(device->memory.get<f32>(place + 8) == device->temperature, isNew) << area;
  }
  // Wherever a self-calibration is cut off, both calibrations are as before, or all of the new one is there. The store
  // agrees with the module, and the next one works.
  void surviveCuts(u32 stride) {
    i32 code = -123;
    for (u32 place = 0; code == -123; place += stride) {
      const auto before = getAreas();
      device->failAfter(place, -123);
      code = selfCalibrate();
      device->failAfter(0, 0);
      if (code != 0 && getAreas() != before) expectStamps(value::selfCalibrationArea, true);
      EXPECT_EQ(getAreas(), storedBlob(device)) << place;
      clock.now += 1'000'000;
    }
    EXPECT_EQ(code, 0);
  }
};
}  // namespace nOSTRA100
