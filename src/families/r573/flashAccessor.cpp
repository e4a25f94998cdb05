#include "families/r573/flashAccessor.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
using tAccessor = tPXIe_R573FlashAccessor;

namespace {
u32 indexOf(i32 terminals, Status& status) {  // inputs have their constants by index
  return nOSTRALP100::tConnectorCaps::getTerminalConfigurationIndex(terminals, status);
}
}  // namespace

u32 tAccessor::pxieR573GetAIGainConstant(i32 area, u32 channel, u32 range, i32 terminals, Status& status) {
  return loader.getAIGainConstant(area, channel, range, indexOf(terminals, status), status);
}
void tAccessor::pxieR573SetAIGainConstant(i32 area, u32 channel, u32 range, i32 terminals, u32 gain, Status& status) {
  loader.setAIGainConstant(area, channel, range, indexOf(terminals, status), gain, status);
}
i32 tAccessor::pxieR573GetAIOffsetConstant(i32 area, u32 channel, u32 range, i32 terminals, i32 coupling,
                                           Status& status) {
  return loader.getAIOffsetConstant(area, channel, range, indexOf(terminals, status), coupling, status);
}
void tAccessor::pxieR573SetAIOffsetConstant(i32 area, u32 channel, u32 range, i32 terminals, i32 coupling, i32 offset,
                                            Status& status) {
  loader.setAIOffsetConstant(area, channel, range, indexOf(terminals, status), coupling, offset, status);
}

u32 tAccessor::pxieR573GetAOGainConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  return loader.getAOGainConstant(area, channel, terminals, range, status);
}
void tAccessor::pxieR573SetAOGainConstant(i32 area, u32 channel, i32 terminals, u32 range, u32 gain, Status& status) {
  loader.setAOGainConstant(area, channel, terminals, range, gain, status);
}
i32 tAccessor::pxieR573GetAOOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  return loader.getAOOffsetConstant(area, channel, terminals, range, status);
}
void tAccessor::pxieR573SetAOOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, i32 offset,
                                            Status& status) {
  loader.setAOOffsetConstant(area, channel, terminals, range, offset, status);
}

f64 tAccessor::pxieR573GetPhaseOffsetConstant(i32 area, u32 channel, Status& status) {
  return loader.getPhaseOffsetConstant(area, channel, status);
}
void tAccessor::pxieR573SetPhaseOffsetConstant(i32 area, u32 channel, f64 phase, Status& status) {
  loader.setPhaseOffsetConstant(area, channel, phase, status);
}
f32 tAccessor::pxieR573GetAOCommonModeLSBWeight(i32 area, u32 channel, Status& status) {
  return loader.getAOCommonModeLSBWeight(area, channel, status);
}
void tAccessor::pxieR573SetAOCommonModeLSBWeight(i32 area, u32 channel, f32 weight, Status& status) {
  loader.setAOCommonModeLSBWeight(area, channel, weight, status);
}
f32 tAccessor::pxieR573GetAOCommonModeOffset(i32 area, u32 channel, Status& status) {
  return loader.getAOCommonModeOffset(area, channel, status);
}
void tAccessor::pxieR573SetAOCommonModeOffset(i32 area, u32 channel, f32 offset, Status& status) {
  loader.setAOCommonModeOffset(area, channel, offset, status);
}

u16 tAccessor::pxieR573GetVCXOCalDacValue(i32 area, Status& status) { return loader.getVCXOCalDacValue(area, status); }
void tAccessor::pxieR573SetVCXOCalDacValue(i32 area, u16 code, Status& status) {
  loader.setVCXOCalDacValue(area, code, status);
}
f64 tAccessor::pxieR573GetTCXOFrequency(i32 area, Status& status) { return loader.getTCXOFrequency(area, status); }
void tAccessor::pxieR573SetTCXOFrequency(i32 area, f64 frequency, Status& status) {
  loader.setTCXOFrequency(area, frequency, status);
}

QXORB_EXPORTS_OF(tPXIe_R573FlashAccessor)
static const auto registration = registered<tPXIe_R573FlashAccessor>("nOSTRA100::tPXIe_R573FlashAccessor");
}  // namespace nOSTRA100
