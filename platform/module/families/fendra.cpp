// Fendra: inputs for LVDT and RVDT sensors, which it excites, PXIe-R857.
#include <cmath>
#include <numbers>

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

tCoding coding(const tModule&, const tScanChannel& channel) {  // a ratio, or volts of one side
  return {isInput(channel) ? std::ldexp(1, -26) : 1.4301496089e-6};
}

// Secondary over primary of a sensor. A committed task may connect the converters of both sides to the excitation or to
// ground; until then the bench has the sensor.
tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  if (!isInput(channel)) return terminals.selected(channel);
  const tScanChannel* primary = findChannel(terminals.module, u"_" + channel.name + u"pri", false);
  const tScanChannel* secondary = findChannel(terminals.module, u"_" + channel.name + u"sec", false);
  const auto isExcited = [](const tScanChannel* side) { return folded(side->text(attribute::inputSource)) == "_exc"; };
  if (!primary || !secondary || !isExcited(primary)) return terminals.outside(channel.name);
  return {isExcited(secondary) ? 1.0 : 0.0};
}

std::optional<tVoltage> point(const tTerminals& terminals, std::string_view name, u32 channel) {
  if (name != "exc") return {};
  const tScanChannel* sensor = findChannel(terminals.module, inputName(channel), false);
  if (!sensor) return tVoltage{};  // excited while its task is committed
  const double amplitude = std::numbers::sqrt2 * sensor->setting(attribute::excitationValue, 0);
  const double turn = 2 * std::numbers::pi * sensor->setting(attribute::excitationFrequency, 0);
  return tVoltage{0, [=](double time) { return amplitude * std::sin(turn * time); }};
}

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {188, {}},
                         .self = {188, constants},
                         .sensorStep = 0.25,
                         .coding = coding,
                         .connection = connection,
                         .point = point};
const tListed listed(family);
}  // namespace
}  // namespace modules
