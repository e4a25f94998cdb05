/*
 * Passes each request on to the calibration loader and keeps no values itself. Constants go
 * through as raw integers and excitations as volts, with no scaling or range check on the way, so
 * the caller must use the loader's own units and numbering.
 */
#include "families/grolt/flashAccessor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
using tAccessor = tGroltFlashAccessor;

// The setting is the number of an excitation, which tGroltCalibrator counts from 0 to kExcitations
// - 1.
u8 tAccessor::groltGetExcitationDACCode(u32 channel, u32 setting, Status& status) {
  return loader.getExcitationDACCode(channel, setting, status);
}
void tAccessor::groltSetExcitationDACCode(u8 code, u32 channel, u32 setting, Status& status) {
  loader.setExcitationDACCode(code, channel, setting, status);
}
f32 tAccessor::groltGetActualExcitation(u32 channel, u32 setting, Status& status) {
  return loader.getActualExcitation(channel, setting, status);
}
// The calibrator stores a code and the voltage measured with it together; a tool that changes one
// should renew the other, or the two no longer describe the same excitation.
void tAccessor::groltSetActualExcitation(f32 volts, u32 channel, u32 setting, Status& status) {
  loader.setActualExcitation(volts, channel, setting, status);
}
u32 tAccessor::groltGetAIGainConstant(tTable table, u32 channel, u16 gain, u16 mode, u32 setting, Status& status) {
  return loader.getAIGainConstant(table, channel, gain, mode, setting, status);
}
void tAccessor::groltSetAIGainConstant(u32 value, tTable table, u32 channel, u16 gain, u16 mode, u32 setting,
                                       Status& status) {
  loader.setAIGainConstant(value, table, channel, gain, mode, setting, status);
}
i32 tAccessor::groltGetAIOffsetConstant(tTable table, u32 channel, u16 gain, u16 mode, u32 setting, Status& status) {
  return loader.getAIOffsetConstant(table, channel, gain, mode, setting, status);
}
void tAccessor::groltSetAIOffsetConstant(i32 value, tTable table, u32 channel, u16 gain, u16 mode, u32 setting,
                                         Status& status) {
  loader.setAIOffsetConstant(value, table, channel, gain, mode, setting, status);
}
// Unlike the other setters this one names its area itself: the temperature goes to the external
// calibration.
void tAccessor::groltSetCalTemp(f32 degrees, Status& status) {
  loader.setCalibrationTemperature(degrees, value::externalCalibrationArea, status);
}

QXORB_EXPORTS_OF(tGroltFlashAccessor)
static const auto registration = registered<tGroltFlashAccessor>("nOSTRA100::tGroltFlashAccessor");
}  // namespace nOSTRA100
