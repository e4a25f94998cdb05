// What the hardware of a module gets wrong, and how far the constants that it was sent take that away.
#include <cmath>

#include "platform/module/channelRecord.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
// Joins the errors of the hardware to the constants that a task's records brought, as straight
// lines. keepCorrections picks the records and keep stores their constants in module.signals;
// deliveryOf for inputs and levelOf for outputs look them up there and combine them with errorOf.
// Errors that the bench states for a name and range go before those of the family, and the
// channel's own name goes before its front end.
tHardwareError findError(const tModule& module, const tScanChannel& channel) {
  for (const Wide& name : {channel.name, frontEndOf(channel)}) {
    for (const auto& [range, error] : module.bench.errors) {
      if (range.first == name && isRange(channel, range.second)) return error;
    }
  }
  return module.family.error ? module.family.error(module, channel) : tHardwareError{};
}

double levelWeight(const tModule& module, const tScanChannel* channel) {
  if (module.family.levelWeight) return module.family.levelWeight(channel);
  const double span = channel ? spanOf(*channel, attribute::dacRangeHigh, attribute::dacRangeLow) : 20;
  return std::ldexp(span, -24) * 1.1778 / 32;
}

void keep(tModule& module, const tChannelWords& places, std::u16string_view kind, std::span<const std::byte> record) {
  nQXORB100::tArrayObjectReader reader(record);
  i32 code = 0;
  (places.before ? places.before : skip<tResampledChannels>)(reader, code);
  std::map<Wide, tCorrection> found;
  std::map<u32, u32> sources;
  std::map<Wide, bool> couplings;
  std::vector<u32> words(places.size);
  for (u32 left = reader.readU32(code); left > 0 && code == 0; --left) {
    for (u32& word : words) word = reader.readU32(code);
    const double gain = words[places.gain] / places.unity;
    const double offset = (static_cast<i32>(words[places.offset]) - places.zero) * places.step;
    const Wide channel = numbered(kind, words[0]);
    // Word 0 is the channel's number, so a place of 0 is free to mean that there is no such word.
    if (places.source) sources[words[0]] = words[places.source];
    if (places.coupling) couplings[channel] = words[places.coupling] == 1;
    // Corrections are kept as gain first, offset second. (x + 100) * 0.5 is x * 0.5 + 50, so an
    // offset that is added before the gain has to be multiplied by it here.
    found[channel] = {gain, places.isOffsetFirst ? offset * gain : offset};
  }
  if (code != 0) return;  // half a record changes nothing
  for (const auto& [channel, correction] : found) module.signals.corrections[channel] = correction;
  for (const auto& [channel, source] : sources) module.signals.sources[channel] = source;
  for (const auto& [channel, isAC] : couplings) module.signals.acCoupled[channel] = isAC;
}
}  // namespace

bool isRange(const tScanChannel& channel, double high) {
  const i32 end = channel.name.starts_with(u"ao") ? attribute::dacRangeHigh : attribute::inputRangeHigh;
  // The tolerance is a millionth of the range: 10 matches 10.000001. An end of zero or below
  // matches nothing.
  return std::abs(high - channel.setting(end, 10)) < 1e-6 * high;
}

tHardwareError errorOf(const tModule& module, const tScanChannel& channel) {
  const tHardwareError error = findError(module, channel);
  return {error.gain, module.signals.isZeroed ? 0 : error.offset};
}

tLine deliveryOf(const tModule& module, const tScanChannel& channel) {
  const tHardwareError error = errorOf(module, channel);
  const auto correction = module.signals.corrections.find(frontEndOf(channel));
  if (correction == module.signals.corrections.end()) {
    const bool isPerfect = !module.family.hostCorrects && channel.setting(attribute::bypassCalibration, 0) == 0;
    return isPerfect ? tLine{} : tLine{1 + error.gain, error.offset};
  }
  const auto& [gain, offset] = correction->second;
  // The correction acts on what the hardware has already bent: an error of 0.01 and a gain of 0.99
  // leave 1.01 * 0.99 = 0.9999. The offset counts codes of full resolution, so packed samples need
  // fullWeightOf here, not their own weight.
  return {(1 + error.gain) * gain, error.offset * gain + offset * fullWeightOf(module, channel)};
}

tLine levelOf(const tModule& module, const tScanChannel* channel) {
  const double weight = levelWeight(module, channel);
  if (!channel) return {weight};
  const tHardwareError error = errorOf(module, *channel);
  const auto correction = module.signals.corrections.find(channel->name);
  const auto [gain, offset] = correction == module.signals.corrections.end() ? tCorrection{} : correction->second;
  // The other way round than for inputs: the code is corrected first, then weighted, and the
  // hardware comes last. That is why its gain error also scales the corrected offset.
  return {weight * gain * (1 + error.gain), weight * offset * (1 + error.gain) + error.offset};
}

void keepCorrections(tModule& module, std::string_view supervisor, std::span<const std::byte> record) {
  for (const auto& [kind, places] :
       {std::pair{u"ai", &module.family.inputWords}, {u"ao", &module.family.outputWords}}) {
    // An empty name would be found in every supervisor, so it is ruled out first.
    const bool isRecord = !places->record.empty() && supervisor.find(places->record) != supervisor.npos;
    if (isRecord) keep(module, *places, kind, record);
  }
}
}  // namespace modules
