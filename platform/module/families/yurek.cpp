// Yurek: isolated voltage inputs up to 600 V, PXIe-R826.
#include "platform/module/isolatedInputs.h"

namespace modules {
namespace {
constexpr tModel models[] = {{"PXIe-R826", product::pxieR826, 16, 0, 8, 0}};
constexpr tClassRow supervisors[] = {
    {"tChannelInterfaceSupervisor<nOSTRAP100::tYurekChannelInterfacePrimitive,"
     "nOSTRA100::tYurekChannelInterfaceSettings>",
     eRole::channels},
};
constexpr tFamily family = isolatedInputs(models, supervisors);
const tListed listed(family);
}  // namespace
}  // namespace modules
