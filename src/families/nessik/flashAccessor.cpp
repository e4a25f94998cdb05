/*
 * Forwards the calibration constants between a calibrating tool and the loader, one call for one
 * constant, with the caller's status passed straight through. Reading names the external area
 * explicitly. Of the writing calls just the one for the temperature does, as the loader's other
 * setters take no area.
 */
#include "families/nessik/flashAccessor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
using tAccessor = tNessikFlashAccessor;
constexpr u32 kArea = value::externalCalibrationArea;

u32 tAccessor::nessikGetAIGainConstant(u32 channel, u32 range, Status& status) {
  return loader.getAIGainConstant(kArea, channel, range, status);
}
void tAccessor::nessikSetAIGainConstant(u32 channel, u32 range, u32 value, Status& status) {
  loader.setAIGainConstant(channel, range, value, status);
}
i32 tAccessor::nessikGetAIOffsetConstant(u32 channel, u32 range, Status& status) {
  return loader.getAIOffsetConstant(kArea, channel, range, status);
}
void tAccessor::nessikSetAIOffsetConstant(u32 channel, u32 range, i32 value, Status& status) {
  loader.setAIOffsetConstant(channel, range, value, status);
}
f64 tAccessor::nessikGetAIChargeGainScalerConstant(u32 channel, Status& status) {
  return loader.getAIChargeGainScalerConstant(kArea, channel, status);
}
void tAccessor::nessikSetAIChargeGainScalerConstant(u32 channel, f64 value, Status& status) {
  loader.setAIChargeGainScalerConstant(channel, value, status);
}
void tAccessor::nessikSetCalTemp(f32 degrees, Status& status) {
  loader.setCalibrationTemperature(degrees, kArea, status);
}

// The device record asks for the accessor by this same string, so the two have to stay equal.
QXORB_EXPORTS_OF(tNessikFlashAccessor)
static const auto registration = registered<tNessikFlashAccessor>("nOSTRA100::tNessikFlashAccessor");
}  // namespace nOSTRA100
