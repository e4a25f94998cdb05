// Mezzik: sound and vibration inputs, PXIe-R572.
#include "platform/module/families.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R572", product::pxieR572, 25, 0, 4, 0}};
constexpr tClassRow supervisors[] = {
    {"tMezzikDSATimingEngineSupervisor", eRole::timing},
    {"tChannelInterfaceSupervisor<nOSTRAP100::tMezzikChannelConfigPrimitive,nOSTRA100::tMezzikChannelConfigSettings>",
     eRole::channels},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tMezzikDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr tFill constants[] = {
    {12, 0, 1, f32_, list<5.0>},
    {16, 0, 1, u16_, list<vcxoMiddle>},
    {18, 0, 1, f64_, list<1e7>},
    {34, 8, 24, u32_, list<unity23>},
};
constexpr tFamily family{
    .models = models,
    .supervisors = supervisors,
    .external = {226, constants},
    .self = {226, constants},
    .sensorStep = 0.25,
    .weightFactor = 1.078,
    .inputWords = {.record = "MezzikChannelConfig", .size = 11, .gain = 9, .offset = 10, .source = 3, .coupling = 4},
    .filters = {.converterRate = 6250000.0 / 30, .outerTaps = 195, .innerTaps = 39}};
const tListed listed(family);
}  // namespace
}  // namespace modules
