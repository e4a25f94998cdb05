// Tesk: resistance and RTD inputs, PXIe-R872.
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
constexpr tFamily family{
    .models = models, .supervisors = supervisors, .external = {176, constants}, .sensorStep = 0.0625};
const tListed listed(family);
}  // namespace
}  // namespace modules
