// Vondra: isolated voltage inputs, PXIe-R812.
#include "platform/module/isolatedInputs.h"

namespace modules {
namespace {
constexpr tModel models[] = {{"PXIe-R812", product::pxieR812, 16, 0, 8, 0}};
constexpr tClassRow supervisors[] = {
    {"tChannelInterfaceSupervisor<nOSTRAP100::tVondraChannelInterfacePrimitive,"
     "nOSTRA100::tVondraChannelInterfaceSettings>",
     eRole::channels},
};
constexpr tFamily family = isolatedInputs(models, supervisors);
const tListed listed(family);
}  // namespace
}  // namespace modules
