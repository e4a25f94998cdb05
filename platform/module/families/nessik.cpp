// Nessik: charge and vibration inputs, PXIe-R594 and R595.
#include "platform/module/families.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R594", product::pxieR594, 31, 23, 6, 0},
                             {"PXIe-R595", product::pxieR595, 31, 23, 6, 0}};
constexpr tClassRow supervisors[] = {
    {"tNessikDSATimingEngineSupervisor", eRole::timing},
    {"tNessikChannelInterfaceSupervisor", eRole::channels},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tNessikDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr tFill constants[] = {
    {28, 0, 1, u16_, list<vcxoMiddle>},
    {62, 8, 24, u32_, list<10745807, 8539603, 8514437, 10703864>},
    {254, 8, 6, f64_, list<1.0>},
};
constexpr tFamily family{
    .models = models, .supervisors = supervisors, .external = {302, constants}, .sensorStep = 0.25};
const tListed listed(family);
}  // namespace
}  // namespace modules
