// Orlin: bridge inputs with shunt calibration, PXIe-R845 and R846.
#include "platform/module/channelRecord.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R845", product::pxieR845, 24, 24, 8, 0},
                             {"PXIe-R846", product::pxieR846, 24, 24, 8, 0}};
constexpr tClassRow supervisors[] = {
    {"tOrlinDSATimingEngineSupervisor", eRole::timing},
    {"tChannelInterfaceSupervisor<nOSTRAP100::tOrlinChannelInterfacePrimitive,"
     "nOSTRA100::tOrlinChannelInterfaceSettings>",
     eRole::shunt},
    {"tChannelInterfaceSupervisor<nOSTRAP100::tOrlinChannelInterfacePrimitive,nOSTRA100::tTEDSSettings>", eRole::teds},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tOrlinDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr tFill constants[] = {
    {16, 8, 240, f32_, list<1.0>},
    {1936, 1, 80, u8_, list<14, 23, 35, 46, 57, 63, 76, 115, 172, 229>},
    {2016, 4, 24, f32_, list<1.0>},
    {2112, 4, 16, f32_, list<1.0>},
};

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {2176, constants},
                         .sensorStep = 0.0625,
                         .inputWords = {.record = "tOrlinChannelInterfaceSettings",
                                        .size = 3,
                                        .gain = 1,
                                        .offset = 2,
                                        .isOffsetFirst = true,
                                        .before = skip<std::vector<tInputEntry>, std::vector<tBytes<15>>, tBytes<17>>},
                         .configured = keepSources};
const tListed listed(family);
}  // namespace
}  // namespace modules
