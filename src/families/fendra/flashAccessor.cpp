/*
 * Passes each read or write of a calibration constant to the loader held by the base class, with
 * arguments and status unchanged; nothing is checked on the way. A channel has four constants:
 * three are f64, while the secondary gain is a u32 and must not be treated as a factor in floating
 * point.
 */
#include "families/fendra/flashAccessor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
using tAccessor = tFendraFlashAccessor;

f64 tAccessor::getExcitationOffsetConstant(u8 channel, Status& status) {
  return loader.getExcitationOffsetConstant(channel, status);
}
void tAccessor::setExcitationOffsetConstant(f64 value, u8 channel, Status& status) {
  loader.setExcitationOffsetConstant(value, channel, status);
}
f64 tAccessor::getExcitationGainConstant(u8 channel, Status& status) {
  return loader.getExcitationGainConstant(channel, status);
}
void tAccessor::setExcitationGainConstant(f64 value, u8 channel, Status& status) {
  loader.setExcitationGainConstant(value, channel, status);
}
u32 tAccessor::getSecondaryAIGainConstant(u8 channel, Status& status) {
  return loader.getSecondaryAIGainConstant(channel, status);
}
void tAccessor::setSecondaryAIGainConstant(u32 value, u8 channel, Status& status) {
  loader.setSecondaryAIGainConstant(value, channel, status);
}
f64 tAccessor::getAIOffsetConstant(u8 channel, Status& status) { return loader.getAIOffsetConstant(channel, status); }
void tAccessor::setAIOffsetConstant(f64 value, u8 channel, Status& status) {
  loader.setAIOffsetConstant(value, channel, status);
}

QXORB_EXPORTS_OF(tFendraFlashAccessor)
static const auto registration = registered<tFendraFlashAccessor>("nOSTRA100::tFendraFlashAccessor");
}  // namespace nOSTRA100
