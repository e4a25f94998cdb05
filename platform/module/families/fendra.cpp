// Fendra: inputs for LVDT and RVDT sensors, which it excites, PXIe-R857.
#include <cmath>
#include <numbers>

#include "platform/module/filters.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R857", product::pxieR857, 24, 0, 4, 0}};
constexpr tClassRow supervisors[] = {
    {"tFendraDSATimingEngineSupervisor", eRole::timing},
    {"tResamplingDSAChannelInterfaceSupervisor<nOSTRAP100::tFendraChannelConfigPrimitive,"
     "nOSTRA100::tFendraChannelConfigSettings>",
     eRole::channels},
    {"tFendraRawInternalStreamSupervisor", eRole::record},
    {"tFendraFaultDetectionSupervisor", eRole::faults},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tFendraDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr tFill constants[] = {{28, 40, 4, f64_, list<1.0>}, {52, 40, 4, u32_, list<unity23>}};

struct tEntry {  // what the record of a task's channels says of one
  u8 channel = 0;
  std::array<u32, 6> words{};  // by eWord
  u8 halvings = 0;             // of the converter's rate, in front of the demodulator
  tBytes<19> others{};
  static auto fields(auto& e) { return std::tie(e.channel, e.words, e.halvings, e.others); }
};
enum eWord : u32 { frequency, amplitude, excitationOffset, gain, zeroLow, zeroHigh };

// By which the samples of an input show the past, seconds. The filters in front of the demodulator halve the rate, and
// behind it as many more interpolators take it back.
double lagOf(const tPath& path, u32 halvings) {
  constexpr double converterRate = 195312.5, demodulatorPeriods = 97, analogDelay = 1.536e-5;
  double rate = converterRate, delay = analogDelay;
  for (u32 left = halvings; left > 0; --left, rate /= 2) delay += (left == 1 ? 34 : 14) / 2.0 / rate;
  delay += demodulatorPeriods / rate;
  delay += delayOf({.converterRate = rate, .outerTaps = 195, .innerTaps = 39, .interpolators = 2 + halvings}, path);
  for (const tDelay& wait : path.delays) delay -= (wait.periods + wait.fraction * 0x1p-32) / converterRate;
  return delay;
}

// Each sensor has a converter on its primary and one on its secondary side.
constexpr u32 excited = 2, converters = 8;
constexpr tSource sources[] = {{excited, "exc"}, {3, "aignd_vs_aignd"}, {4, "gnd_vs_gnd"}};

u32 converterOf(const tScanChannel& side) {
  const std::string name = folded(side.name);
  return name == "_selftest" ? converters : 2 * lastNumber(name) + name.ends_with("sec");
}
void keepSides(tModule& module, std::span<const std::byte> fields) {
  for (const tInnerSignal& side : readInnerStream(fields)) {
    if (side.signal < converters) module.signals.sources[side.signal] = side.setting + side.signal % 2;
  }
}

void configured(tModule& module, std::string_view supervisor, std::span<const std::byte> fields) {
  if (supervisor.ends_with("tFendraRawInternalStreamSupervisor")) return keepSides(module, fields);
  if (!supervisor.ends_with("tFendraChannelConfigSettings>")) return;
  nQXORB100::tArrayObjectReader reader(fields);
  tResampledChannels resampled;
  std::vector<tEntry> entries;
  i32 code = 0;
  read(reader, resampled, code);
  read(reader, entries, code);
  if (code != 0) return;
  for (std::size_t place = 0; place < entries.size(); ++place) {
    const tEntry& entry = entries[place];
    const bool isBuffered = place < resampled.paths.size() && resampled.paths[place].mode == 0;
    auto& lag = module.signals.lags[entry.channel].filters;
    lag = isBuffered ? std::optional(lagOf(resampled.paths[place], entry.halvings)) : std::nullopt;
    for (u32 i = 0; i < entry.words.size(); ++i) module.words[{i, entry.channel}] = entry.words[i];
    module.signals.corrections[inputName(entry.channel)] = {entry.words[gain] / unity23, 0};
  }
}

double excitationOf(const tScanChannel& channel) { return channel.setting(attribute::excitationValue, 1); }

// A ratio, or volts of one side. The error of a ratio's zero grows with the frequency of the excitation.
tCoding coding(const tModule& module, const tScanChannel& channel) {
  if (!isInput(channel)) return {1.4301496089e-6};
  constexpr double highest = 10000;                              // Hz
  constexpr double wordsPerVolt = unity23 / 11.996964450600185;  // of the zero's correction
  const u32 number = numberOf(channel);
  const double word = std::ldexp(module.word(zeroHigh, number), 32) + module.word(zeroLow, number);
  const double correction = word / (std::numbers::sqrt2 * excitationOf(channel) * wordsPerVolt * 4096);
  const double missing = 1 - channel.setting(attribute::excitationFrequency, highest) / highest;
  return {std::ldexp(1, -26), errorOf(module, channel).offset * missing + correction};
}

// Secondary over primary of a sensor. A committed task may connect the converters of both sides to the excitation or to
// ground; until then the bench has the sensor.
tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  if (!isInput(channel)) return terminals.selected(channel, converterOf(channel));
  const tScanChannel* primary = findChannel(terminals.module, u"_" + channel.name + u"pri", false);
  const tScanChannel* secondary = findChannel(terminals.module, u"_" + channel.name + u"sec", false);
  const auto isExcited = [&](const tScanChannel* side) {
    return sourceOf(terminals.module, converterOf(*side)) == excited;
  };
  if (!primary || !secondary || !isExcited(primary)) return terminals.outside(channel.name);
  return {isExcited(secondary) ? 1.0 : 0.0};
}

// The excitation has errors of its own, those of "ex0" at 7 V.
std::optional<tVoltage> point(const tTerminals& terminals, std::string_view name, u32 channel) {
  if (name != "exc") return {};
  const tModule& module = terminals.module;
  const tScanChannel* sensor = findChannel(module, inputName(channel), false);
  if (!sensor) return tVoltage{};  // excited while its task is committed
  const auto found = module.bench.errors.find({numbered(u"ex", channel), 7});
  const tHardwareError error = found == module.bench.errors.end() ? tHardwareError{} : found->second;
  constexpr double amplitudeStep = 12.761925 / unity23;  // volts
  const double excitation = std::numbers::sqrt2 * excitationOf(*sensor);
  const u32 code = module.word(amplitude, channel);  // 0: no task has told the module
  const double volts = (code ? code * amplitudeStep : excitation) * (1 + error.gain);
  const double turn = 2 * std::numbers::pi * sensor->setting(attribute::excitationFrequency, 0);
  const double correction = static_cast<i32>(module.word(excitationOffset, channel)) / unity23 * excitation;
  return tVoltage{error.offset - correction, [=](double time) { return volts * std::sin(turn * time); }};
}

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {188, {}},
                         .self = {188, constants},
                         .sensorStep = 0.25,
                         .coding = coding,
                         .sources = sources,
                         .connection = connection,
                         .point = point,
                         .configured = configured};
const tListed listed(family);
}  // namespace
}  // namespace modules
