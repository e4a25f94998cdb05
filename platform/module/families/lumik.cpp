// Lumik: vibration and thermocouple inputs with a cold junction, PXIe-R814 to R817.
#include "platform/module/terminals.h"

namespace modules {
namespace {
constexpr tModel models[] = {{"PXIe-R814", product::pxieR814, 24, 0, 32, 0},
                             {"PXIe-R815", product::pxieR815, 24, 0, 32, 0},
                             {"PXIe-R816", product::pxieR816, 24, 0, 32, 0},
                             {"PXIe-R817", product::pxieR817, 24, 0, 32, 0}};
constexpr tClassRow supervisors[] = {
    {"tLumikDSATimingEngineSupervisor", eRole::timing},
    {"tLumikChannelInterfaceSupervisor", eRole::channels},
    {"tLumikCJCImmediateTransferSupervisor", eRole::transfer, eStream::input},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tLumikDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr tFill constants[] = {{254, 8, 64, eValue::u32_, list<unity23>}};

tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  constexpr double steps = 16;  // of the cold junction's sensor, a degree Celsius
  return folded(channel.name) == "_cjtemp" ? tVoltage{terminals.module.temperature * steps} : terminals.usual(channel);
}
tCoding coding(const tModule& module, const tScanChannel& channel) {
  return isInput(channel) ? usualCoding(module, channel) : tCoding{};
}

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {766, constants},
                         .sensorStep = 0.25,
                         .coding = coding,
                         .connection = connection};
const tListed listed(family);
}  // namespace
}  // namespace modules
