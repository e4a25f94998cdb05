/*
 * Passes calls from a calibrating tool straight to the loader that the base class holds. Channel,
 * range and status go through unchecked here, so errors come back from the loader. There is no
 * area argument, unlike in the Mezzik accessor.
 */
#include "families/lumik/flashAccessor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
using tAccessor = tLumikFlashAccessor;

u32 tAccessor::lumikGetAIGainConstant(u32 channel, u16 range, Status& status) {
  return loader.getAIGainConstant(channel, range, status);
}
void tAccessor::lumikSetAIGainConstant(u32 value, u32 channel, u16 range, Status& status) {
  loader.setAIGainConstant(value, channel, range, status);
}
i32 tAccessor::lumikGetAIOffsetConstant(u32 channel, u16 range, Status& status) {
  return loader.getAIOffsetConstant(channel, range, status);
}
void tAccessor::lumikSetAIOffsetConstant(i32 value, u32 channel, u16 range, Status& status) {
  loader.setAIOffsetConstant(value, channel, range, status);
}
// The temperature is filed under the external calibration area, whatever was calibrated before.
void tAccessor::lumikSetCalTemp(f32 degrees, Status& status) {
  loader.setCalibrationTemperature(degrees, value::externalCalibrationArea, status);
}

QXORB_EXPORTS_OF(tLumikFlashAccessor)
static const auto registration = registered<tLumikFlashAccessor>("nOSTRA100::tLumikFlashAccessor");
}  // namespace nOSTRA100
