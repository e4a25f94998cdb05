// Haddix: power amplifiers, PXIe-R904.
#include "platform/module/families.h"

namespace modules {
namespace {
constexpr tModel models[] = {{"PXIe-R904", product::pxieR904, 0, 0, 0, 2, 0}};
constexpr tFill constants[] = {{20, 8, 2, eValue::u32_, list<10000000>}};
constexpr tFamily family{.models = models, .external = {32, constants}};
const tListed listed(family);
}  // namespace
}  // namespace modules
