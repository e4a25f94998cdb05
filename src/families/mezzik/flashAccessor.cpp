/*
 * Passes calls from a calibrating tool to the Mezzik loader, with the area chosen by the caller.
 * Nothing is checked here; errors come back through the status.
 */
#include "families/mezzik/flashAccessor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
using tAccessor = tMezzikFlashAccessor;

// The signed area converts to the loader's u32, so -1 would arrive as 4294967295. The same holds
// for the three methods below.
u32 tAccessor::mezzikGetAIGainConstant(i32 area, u32 channel, u32 range, Status& status) {
  return loader.getAIGainConstant(area, channel, range, status);
}
void tAccessor::mezzikSetAIGainConstant(i32 area, u32 channel, u32 range, u32 value, Status& status) {
  loader.setAIGainConstant(area, channel, range, value, status);
}
i32 tAccessor::mezzikGetAIOffsetConstant(i32 area, u32 channel, u32 range, Status& status) {
  return loader.getAIOffsetConstant(area, channel, range, status);
}
void tAccessor::mezzikSetAIOffsetConstant(i32 area, u32 channel, u32 range, i32 value, Status& status) {
  loader.setAIOffsetConstant(area, channel, range, value, status);
}

QXORB_EXPORTS_OF(tMezzikFlashAccessor)
static const auto registration = registered<tMezzikFlashAccessor>("nOSTRA100::tMezzikFlashAccessor");
}  // namespace nOSTRA100
