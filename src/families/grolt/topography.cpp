// The terminals to which the router can lead signals.
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
struct tFamily;
const auto registration = registered<tTopography<tFamily, kEngineInputs>>("nGrolt::tTopography");
}  // namespace
}  // namespace nOSTRAX100
