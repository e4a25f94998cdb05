#include <cmath>
#include <cstring>
#include <limits>

#include "platform/module/channelRecord.h"
#include "platform/module/terminals.h"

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

bool isRange(const tScanChannel& channel, double high) {
  const i32 end = channel.name.starts_with(u"ao") ? attribute::dacRangeHigh : attribute::inputRangeHigh;
  return std::abs(high - channel.setting(end, 10)) < 1e-6 * high;
}

static tHardwareError findError(const tModule& module, const tScanChannel& channel) {
  for (const Wide& name : {channel.name, frontEndOf(channel)}) {
    for (const auto& [range, error] : module.bench.errors) {
      if (range.first == name && isRange(channel, range.second)) return error;
    }
  }
  return module.family.error ? module.family.error(module, channel) : tHardwareError{};
}
tHardwareError errorOf(const tModule& module, const tScanChannel& channel) {
  const tHardwareError error = findError(module, channel);
  const double autoZero = channel.setting(attribute::autoZeroMode, value::none);
  const bool isZeroed = autoZero == value::once || autoZero == value::everySample;
  return {error.gain, module.family.zeroesItself && isZeroed ? 0 : error.offset};
}

namespace {
double levelWeight(const tModule& module, const tScanChannel* channel) {
  if (module.family.levelWeight) return module.family.levelWeight(channel);
  const double span = channel ? spanOf(*channel, attribute::dacRangeHigh, attribute::dacRangeLow) : 20;
  return std::ldexp(span, -24) * 1.1778 / 32;
}
}  // namespace

tLine deliveryOf(const tModule& module, const tScanChannel& channel) {
  const tHardwareError error = errorOf(module, channel);
  const auto correction = module.signals.corrections.find(frontEndOf(channel));
  if (correction == module.signals.corrections.end()) {
    const bool isPerfect = !module.family.hostCorrects && channel.setting(attribute::bypassCalibration, 0) == 0;
    return isPerfect ? tLine{} : tLine{1 + error.gain, error.offset};
  }
  const auto& [gain, offset] = correction->second;
  const i32 dropped = isPacked(module, channel) ? module.model.resolution - module.model.packedBits : 0;
  const double weight = std::ldexp(codingOf(module, channel).weight, -dropped);
  return {(1 + error.gain) * gain, error.offset * gain + offset * weight};
}

tLine levelOf(const tModule& module, const tScanChannel* channel) {
  const double weight = levelWeight(module, channel);
  if (!channel) return {weight};
  const tHardwareError error = errorOf(module, *channel);
  const auto correction = module.signals.corrections.find(channel->name);
  const auto [gain, offset] = correction == module.signals.corrections.end() ? tCorrection{} : correction->second;
  return {weight * gain * (1 + error.gain), weight * offset * (1 + error.gain) + error.offset};
}

namespace {
void keep(tModule& module, const tChannelWords& places, std::u16string_view kind, std::span<const std::byte> record) {
  nQXORB100::tArrayObjectReader reader(record);
  i32 code = 0;
  (places.before ? places.before : skip<tResampledChannels>)(reader, code);
  std::map<Wide, tCorrection> found;
  std::vector<u32> words(places.size);
  for (u32 left = reader.readU32(code); left > 0 && code == 0; --left) {
    for (u32& word : words) word = reader.readU32(code);
    const double gain = words[places.gain] / places.unity;
    const double offset = (static_cast<i32>(words[places.offset]) - places.zero) * places.step;
    found[numbered(kind, words[0])] = {gain, places.isOffsetFirst ? offset * gain : offset};
  }
  if (code != 0) return;  // half a record changes nothing
  for (const auto& [channel, correction] : found) module.signals.corrections[channel] = correction;
}
}  // namespace

void keepCorrections(tModule& module, std::string_view supervisor, std::span<const std::byte> record) {
  for (const auto& [kind, places] :
       {std::pair{u"ai", &module.family.inputWords}, {u"ao", &module.family.outputWords}}) {
    const bool isRecord = !places->record.empty() && supervisor.find(places->record) != supervisor.npos;
    if (isRecord) keep(module, *places, kind, record);
  }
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
