#include "platform/module/memory.h"

namespace modules {
namespace {
static_assert(std::endian::native == std::endian::little, "the modules are little-endian");

// The map of every module's memory.
constexpr u32 memorySize = 0xA000;
constexpr u32 updateFlagPointer = 0x0000, updateFlag = 0x0004;
constexpr tMemory::tExtent firmwareRegion{0x8000, 8192}, informationRegion{0x0010, 14}, powerUpRegion{0x0080, 128};
constexpr u32 externalArea = 0x1000, selfArea = 0x4000;

constexpr u64 calibrationDate = 1704067200;  // seconds; a zero date would count as never calibrated
constexpr f32 calibrationTemperature = 25.0f;

template <class T>
void put(std::vector<std::byte>& bytes, u32 address, const T& value) {
  std::memcpy(bytes.data() + address, &value, sizeof value);
}

void put(std::vector<std::byte>& bytes, u32 address, eValue type, double value) {
  switch (type) {
    case eValue::u8_:
      return put(bytes, address, static_cast<u8>(value));
    case eValue::u16_:
      return put(bytes, address, static_cast<u16>(value));
    case eValue::u32_:
      return put(bytes, address, static_cast<u32>(value));
    case eValue::u64_:
      return put(bytes, address, static_cast<u64>(value));
    case eValue::f32_:
      return put(bytes, address, static_cast<f32>(value));
    case eValue::f64_:
      return put(bytes, address, value);
  }
}

void fillArea(std::vector<std::byte>& bytes, const tMemory::tExtent& area, std::span<const tFill> fills) {
  if (!area.size) return;
  put(bytes, area.address, calibrationDate);
  put(bytes, area.address + 8, calibrationTemperature);
  for (const tFill& fill : fills) {
    for (u32 i = 0; i < fill.count; ++i) {
      put(bytes, area.address + fill.at + i * fill.stride, fill.type, fill.values[i % fill.values.size()]);
    }
  }
}
}  // namespace

tMemory::tMemory(const tFamily& family, const tModel& model)
    : bytes(memorySize),
      strings{{storage::informationString, u""}, {storage::fixedPassword, u"alt"}, {storage::password, u"ext"}} {
  external = {externalArea, family.external.size};
  self = {selfArea, family.self.size};
  if (family.hasPowerUpStates) powerUpStates = powerUpRegion;

  put(bytes, updateFlagPointer, updateFlag);
  put(bytes, updateFlag, ~0u);
  constexpr u16 autoUpdate[] = {userInformation::autoUpdate, 2, 1}, version[] = {userInformation::installedVersion, 4};
  constexpr u32 information = informationRegion.address;
  put(bytes, information, autoUpdate);
  put(bytes, information + 6, version);
  put(bytes, information + 10, kInstalledVersion);
  put(bytes, firmwareRegion.address, model.interfaceNumber);
  put(bytes, firmwareRegion.address + 4, model.interfaceNumber);
  fillArea(bytes, external, family.external.fresh);
  fillArea(bytes, self, family.self.fresh);
}

tMemory::tExtent tMemory::area(i32 id) const {
  if (id == value::externalCalibrationArea) return external;
  if (id == value::selfCalibrationArea) return self;
  return {};
}

tMemory::tExtent tMemory::region(i32 id) const {
  if (id == flashRegion::firmware) return firmwareRegion;
  if (id == flashRegion::userInformation) return informationRegion;
  if (id == flashRegion::powerUpStates) return powerUpStates;
  return {};
}
}  // namespace modules
