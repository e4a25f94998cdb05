#include <cmath>
#include <cstring>
#include <limits>

#include "platform/module/module.h"

namespace modules {
namespace {
double spanOf(const tScanChannel& channel, i32 high, i32 low, double otherwise) {
  return channel.setting(high, otherwise / 2) - channel.setting(low, -otherwise / 2);
}

double codesOf(const tModule& module, const tScanChannel& channel) {  // over the span of the range
  const bool isPacked = module.model.packedBits && channel.setting(attribute::packedSamples, 0) != 0;
  const double all = std::ldexp(1, isPacked ? module.model.packedBits : module.model.resolution);
  if (module.isSimulated && module.model.family == eFamily::Halvek) return all;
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

tCoding codingOf(const tModule& module, const tScanChannel& channel) {
  const bool isInternal = !channel.name.starts_with(u"ai");
  const auto general = [&](double factor) {
    const double span = spanOf(channel, attribute::inputRangeHigh, attribute::inputRangeLow, 20);
    return tCoding{span / codesOf(module, channel) * module.family.weightFactor * factor};
  };
  switch (module.model.family) {
    case eFamily::Zaphel:
      return {0.00038070678710937504, -12.475};
    case eFamily::Fendra:
      return {isInternal ? 1.4301496089e-6 : std::ldexp(1, -26)};
    case eFamily::R573:
      if (!isInternal) return general(1);
      return {std::ldexp(spanOf(channel, attribute::inputMaximum, attribute::inputMinimum, 20), -24)};
    case eFamily::Lumik:
      return isInternal ? tCoding{} : general(1);
    case eFamily::Corvik:
      return general(channel.name.starts_with(u"_cjtemp") ? 2 : 1);
    default:
      return general(1);
  }
}

tBench::tError errorOf(const tModule& module, const tScanChannel& channel) {
  const double high = channel.setting(attribute::inputRangeHigh, 10);
  const auto isHigh = [&](double end) { return std::abs(end - high) < 1e-6 * end; };
  for (const auto& [range, error] : module.bench.errors) {
    if (range.first == channel.name && isHigh(range.second)) return error;
  }
  if (module.model.family != eFamily::Halvek || module.isSimulated) return {};
  const double autoZero = channel.setting(attribute::autoZeroMode, value::none);
  const bool isZeroed = autoZero == value::once || autoZero == value::everySample;
  tBench::tError error{1 / 1.025 - 1, 0};
  for (const auto& [end, offset] : {std::pair{0.1, 0.0005}, {1.0, 0.004}, {10.0, 0.05}, {15.0, 0.08}}) {
    if (!isZeroed && isHigh(end)) error.offset = offset;
  }
  return error;
}

double levelWeight(const tModule& module, const tScanChannel* channel) {
  if (module.model.family != eFamily::Sarnix) {
    const double span = channel ? spanOf(*channel, attribute::dacRangeHigh, attribute::dacRangeLow, 20) : 20;
    return std::ldexp(span, -24) * 1.1778 / 32;
  }
  const bool isCurrent = channel && channel->setting(attribute::outputType, value::voltage) == value::current;
  return std::ldexp(isCurrent ? 0.04 : 32, -16) * 1.0437956204379566;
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
