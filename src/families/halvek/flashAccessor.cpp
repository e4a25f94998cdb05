/*
 * Passes each request of a calibrating tool on to the calibration loader, which holds the
 * constants, and hands back its answer. The accessor keeps no copy and checks nothing itself, so
 * limits on area, channel and range, and the errors for them, have to come from the loader through
 * the status.
 */
#include "families/halvek/flashAccessor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
f32 tHalvekFlashAccessor::getCalReferenceVoltage(i32 area, u32 index, Status& status) {
  return loader.getCalReferenceVoltage(area, index, status);
}
void tHalvekFlashAccessor::setCalReferenceVoltage(i32 area, u32 index, f32 volts, Status& status) {
  loader.setCalReferenceVoltage(area, index, volts, status);
}
u8 tHalvekFlashAccessor::getTrimCapValue(i32 area, u32 index, Status& status) {
  return loader.getTrimCapValue(area, index, status);
}
void tHalvekFlashAccessor::setTrimCapValue(i32 area, u32 index, u8 value, Status& status) {
  loader.setTrimCapValue(area, index, value, status);
}
f32 tHalvekFlashAccessor::getAIOffsetCalConstant(i32 area, u32 channel, u32 range, Status& status) {
  return loader.getAIOffsetCalConstant(area, channel, range, status);
}
void tHalvekFlashAccessor::setAIOffsetCalConstant(i32 area, u32 channel, u32 range, f32 value, Status& status) {
  loader.setAIOffsetCalConstant(area, channel, range, value, status);
}
f32 tHalvekFlashAccessor::getAIGainCalConstant(i32 area, u32 channel, u32 range, Status& status) {
  return loader.getAIGainCalConstant(area, channel, range, status);
}
void tHalvekFlashAccessor::setAIGainCalConstant(i32 area, u32 channel, u32 range, f32 value, Status& status) {
  loader.setAIGainCalConstant(area, channel, range, value, status);
}
// The terms come back through the caller's vector, not as a return value; the other getters return
// theirs.
void tHalvekFlashAccessor::getAILinearityPolynomial(i32 area, u32 channel, u32 range, std::vector<f32>& terms,
                                                    Status& status) {
  loader.getAILinearityPolynomial(area, channel, range, terms, status);
}
void tHalvekFlashAccessor::setAILinearityPolynomial(i32 area, u32 channel, u32 range, const std::vector<f32>& terms,
                                                    Status& status) {
  loader.setAILinearityPolynomial(area, channel, range, terms, status);
}

// The registered name must stay equal to the flashAccessor text in the device record, which is how
// the record refers to this class.
QXORB_EXPORTS_OF(tHalvekFlashAccessor)
static const auto registration = registered<tHalvekFlashAccessor>("nOSTRA100::tHalvekFlashAccessor");
}  // namespace nOSTRA100
