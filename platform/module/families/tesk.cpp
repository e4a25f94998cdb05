// Tesk: resistance and RTD inputs, PXIe-R872.
#include "platform/module/channelRecord.h"
#include "platform/module/families.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R872", product::pxieR872, 24, 0, 20, 0}};
constexpr tClassRow supervisors[] = {
    {"tChannelInterfaceSupervisor<nOSTRAP100::tTeskChannelInterfacePrimitive,nOSTRA100::tTeskChannelInterfaceSettings>",
     eRole::channels},
};
constexpr tFill constants[] = {{16, 8, 20, u32_, list<5592405>}, {20, 8, 20, u32_, list<unity23>}};
constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {176, constants},
                         .sensorStep = 0.0625,
                         .inputWords = {.record = "TeskChannelInterface",
                                        .size = 3,
                                        .gain = 1,
                                        .offset = 2,
                                        .unity = 5592405,
                                        .isOffsetFirst = true,
                                        .zero = unity23,
                                        .step = -4 / 3.0,
                                        .before = skip<std::vector<tInputEntry>, std::vector<u32>, u32>}};
const tListed listed(family);
}  // namespace
}  // namespace modules
