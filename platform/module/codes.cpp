// Samples as a module codes them.
#include <cmath>
#include <cstring>
#include <limits>

#include "platform/module/module.h"

namespace modules {
namespace {
bool isPacked(const tModule& module, const tScanChannel& channel) {
  return module.model.packedBits && channel.setting(attribute::packedSamples, 0) != 0;
}
double codesOf(const tModule& module, const tScanChannel& channel) {  // over the span of the range
  const double all = std::ldexp(1, isPacked(module, channel) ? module.model.packedBits : module.model.resolution);
  if (module.isSimulated && module.family.simulatedCodes > 0) return module.family.simulatedCodes;
  if (module.family.codes > 0) return module.family.codes;
  return module.isSimulated ? all - 2 : all;
}

struct tPlaces {  // of one code
  std::byte* first;
  std::size_t count, distance;
};
template <class T, std::size_t size = sizeof(T)>
void store(const tPlaces& places, double code, double low = std::numeric_limits<T>::min(),
           double high = std::numeric_limits<T>::max()) {
  if (std::isnan(code)) code = 0;  // 0 V on a range without width
  const T value = static_cast<T>(std::clamp(std::round(code), low, high));
  for (std::size_t i = 0; i < places.count; ++i) std::memcpy(places.first + i * places.distance, &value, size);
}
template <class T>
i32 load(const std::byte* sample) {
  T value;
  std::memcpy(&value, sample, sizeof value);
  return static_cast<i32>(value);
}
}  // namespace

double spanOf(const tScanChannel& channel, i32 high, i32 low) {
  return channel.setting(high, 10) - channel.setting(low, -10);
}

tCoding usualCoding(const tModule& module, const tScanChannel& channel) {
  const double span = spanOf(channel, attribute::inputRangeHigh, attribute::inputRangeLow);
  return {span / codesOf(module, channel) * module.family.weightFactor};
}

tCoding codingOf(const tModule& module, const tScanChannel& channel) {
  return module.family.coding ? module.family.coding(module, channel) : usualCoding(module, channel);
}

double fullWeightOf(const tModule& module, const tScanChannel& channel) {
  const i32 dropped = isPacked(module, channel) ? module.model.resolution - module.model.packedBits : 0;
  return std::ldexp(codingOf(module, channel).weight, -dropped);
}

u32 sampleSize(u32 dataType) {
  switch (dataType) {
    case 3:
    case 4:
      return 2;
    case 10:
      return 3;
    default:
      return 4;
  }
}

void encode(std::byte* sample, u32 dataType, double code, std::size_t count, std::size_t distance) {
  const tPlaces places{sample, count, distance};
  switch (dataType) {
    case 3:
      return store<u16>(places, code);
    case 4:
      return store<i16>(places, code);
    case 10:
      return store<i32, 3>(places, code, -0x800000, 0x7FFFFF);
    default:
      return store<i32>(places, code);
  }
}

i32 decode(const std::byte* sample, u32 dataType) {
  switch (dataType) {
    case 3:
      return load<u16>(sample);
    case 4:
      return load<i16>(sample);
    case 10: {
      u32 value = 0;
      std::memcpy(&value, sample, 3);
      return static_cast<i32>(value << 8) >> 8;
    }
    default:
      return load<i32>(sample);
  }
}
}  // namespace modules
