#include "families/zaphel/flashAccessor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
using tAccessor = tZaphelFlashAccessor;

void tAccessor::writeDefaultConstants(Status& status) { raise(status, {code::calibrationNotSupported}); }

u32 tAccessor::zaphelGetAOGainConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  return loader.getAOGainConstant(area, channel, terminals, range, status);
}
void tAccessor::zaphelSetAOGainConstant(i32 area, u32 channel, i32 terminals, u32 range, u32 gain, Status& status) {
  loader.setAOGainConstant(area, channel, terminals, range, gain, status);
}
i32 tAccessor::zaphelGetAOOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  return loader.getAOOffsetConstant(area, channel, terminals, range, status);
}
void tAccessor::zaphelSetAOOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, i32 offset, Status& status) {
  loader.setAOOffsetConstant(area, channel, terminals, range, offset, status);
}
f64 tAccessor::zaphelGetPhaseOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  return loader.getPhaseOffsetConstant(area, channel, terminals, range, status);
}
void tAccessor::zaphelSetPhaseOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, f64 phase,
                                             Status& status) {
  loader.setPhaseOffsetConstant(area, channel, terminals, range, phase, status);
}

QXORB_EXPORTS_OF(tZaphelFlashAccessor)
static const auto registration = registered<tZaphelFlashAccessor>("nOSTRA100::tZaphelFlashAccessor");
}  // namespace nOSTRA100
