// Halvek: 32 inputs over eight converters, PXIe-R821.
#include <cmath>

#include "platform/module/channelRecord.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R821", product::pxieR821, 18, 0, 32, 0}};
constexpr tClassRow supervisors[] = {
    {"tHalvekInputTimingControllerSupervisor", eRole::timing, eStream::none, 13},
    {"tChannelInterfaceSupervisor<nOSTRAP100::tHalvekChannelConfigPrimitive,nOSTRA100::tHalvekChannelConfigSettings>",
     eRole::channels},
};
constexpr double gain = 1.025;
constexpr double bend = 1.0667e-5;  // part of a range by which the converters read too much at its ends
constexpr double cubic = -bend * gain * gain * gain;
constexpr tFill constants[] = {
    {12, 0, 1, f32_, list<7.0>},
    {16, 1, 9, u8_, list<128>},
    {25, 4, 32, f32_, list<-0.0005, -0.004, -0.08, -0.05>},
    {153, 4, 32, f32_, list<gain>},
    {285, 16, 32, f32_, list<cubic / 0.01, cubic, cubic / 225, cubic / 100>},
};

tHardwareError error(const tModule& module, const tScanChannel& channel) {  // what the fresh constants take away
  if (module.isSimulated) return {};
  tHardwareError error{1 / gain - 1, 0};
  for (const auto& [high, offset] : {std::pair{0.1, 0.0005}, {1.0, 0.004}, {10.0, 0.05}, {15.0, 0.08}}) {
    if (isRange(channel, high)) error.offset = offset;
  }
  return error;
}

struct tConversion {
  u32 isSample = 0;
  u8 position = 0;  // in the scan
  u32 range = 0, slot = 0;
  static auto fields(auto& c) { return std::tie(c.isSample, c.position, c.range, c.slot); }
};
void configured(tModule& module, std::string_view supervisor, std::span<const std::byte> fields) {
  if (supervisor.find("HalvekChannelConfig") == supervisor.npos) return;
  nQXORB100::tArrayObjectReader reader(fields);
  std::vector<std::vector<tConversion>> converters;
  i32 code = 0;
  skip<u32>(reader, code);
  read(reader, converters, code);
  constexpr u32 plain = 1;  // others convert a zero, or a second input, too
  module.signals.isZeroed = reader.readU32(code) != plain;
  for (u32 i = 0; i < converters.size(); ++i) {
    for (const tConversion& conversion : converters[i]) {
      if (conversion.isSample) module.signals.sources[conversion.position] = conversion.slot * 8 + i;
    }
  }
}

constexpr u32 poorConverter = 5;  // it hums, and its source is a little off

// The hum grows with the distance of the trim capacitor from the best one.
tVoltage ground(const tModule& module, u32 converter) {
  constexpr i32 best = 103;
  constexpr double step = 1e-6, turns = 2e6;  // volts, a second
  const i32 trim = static_cast<i32>(module.word(kRuntimeMsgWriteSourceOutput, firstTrimSource + converter));
  if (converter != poorConverter || trim == 0) return {};
  const double size = std::abs(trim - best) * step;
  return {0, [=](double time) { return size * static_cast<double>(std::llround(time * turns) % 3); }};
}

// Each converter has eight slots: four inputs, then signals inside the module.
tVoltage signalAt(const tTerminals& terminals, u32 slot, u32 converter) {
  constexpr u32 firstInputs[] = {0, 16, 8, 24};
  constexpr std::string_view signals[] = {"7vref_vs_aignd", "calsrclo_vs_aignd", "calsrchi_vs_aignd"};
  if (slot < 4) return terminals.outside(inputName(firstInputs[slot] + converter));
  if (slot == 4) return ground(terminals.module, converter);
  return terminals.inner(signals[slot - 5], converter);
}
tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  const u32 source = sourceOf(terminals.module, positionOf(channel));
  tVoltage signal = signalAt(terminals, source / 8 % 8, source % 8);
  if (terminals.module.isSimulated) return signal;
  const auto bent = [range = channel.setting(attribute::inputRangeHigh, 10)](double volts) {
    return volts + bend * std::pow(volts / range, 3) * range;
  };
  if (!signal.varying) return {bent(signal.constant)};
  return {0, [=](double time) { return bent(signal.at(time)); }};
}

// Every channel has a source of its own; a second one plays a waveform to all of them.
std::optional<tVoltage> point(const tTerminals& terminals, std::string_view name, u32 channel) {
  if (name != "calsrchi") return {};
  const tModule& module = terminals.module;
  constexpr double step = 24 / 4294967295.0, codeRate = 4000, wrong = 0.02;  // volts a code, codes a second, volts
  tVoltage voltage;
  if (module.word(kRuntimeMsgEnableSourceOutput, channel)) {
    voltage.constant = static_cast<i32>(module.word(kRuntimeMsgWriteSourceOutput, channel)) * step;
    if (channel == poorConverter) voltage.constant += wrong;
  }
  const std::deque<i32>& codes = module.signals.sourceCodes;
  if (!module.word(kRuntimeMsgEnableSourceOutput, waveformSource) || codes.empty()) return voltage;
  voltage.varying = [period = std::vector<i32>(codes.begin(), codes.end())](double time) {
    return period[static_cast<std::size_t>(time * codeRate + 1e-6) % period.size()] * step;
  };
  return voltage;
}

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {793, constants},
                         .self = {793, constants},
                         .hasTrimCapacitors = true,
                         .sensorStep = 0.25,
                         .codes = 4294967295.0,
                         .simulatedCodes = 262144,
                         .hostCorrects = true,
                         .error = error,
                         .reference = 7.0,
                         .connection = connection,
                         .point = point,
                         .configured = configured};
const tListed listed(family);
}  // namespace
}  // namespace modules
