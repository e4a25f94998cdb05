/*
 * Keeps a voltage, a DAC code and a frequency as packed fields in the image of the area that the
 * caller names. Each accessor lets getCalAreaBuffer choose the image and works on memory; storing
 * to the module is a separate step. Copying to the self area first demands an external voltage
 * that is a number.
 */
#include "qxmior/cal/timebaseLoader.h"

#include <cmath>

namespace nOSTRA100 {
void tTimebaseLoader::copyExternalToSelfCalArea(Status& status) {
  // The levels from outside were lost with the reference. The module may still have its own.
  if (std::isnan(getReferenceVoltage(value::externalCalibrationArea, status))) {
    raise(status, {code::internalInconsistency});
  }
  // After the error above, the base sees a fatal status and leaves the self area alone.
  tR57xBaseCalibrationLoader::copyExternalToSelfCalArea(status);
}

f32 tTimebaseLoader::getReferenceVoltage(u32 area, Status& status) {
  return reference.get(getCalAreaBuffer(area, status), {}, status);
}
void tTimebaseLoader::setReferenceVoltage(u32 area, f32 volts, Status& status) {
  reference.set(getCalAreaBuffer(area, status), {}, volts, status);
}
u16 tTimebaseLoader::getVCXOCalDacValue(u32 area, Status& status) {
  return code.get(getCalAreaBuffer(area, status), {}, status);
}
void tTimebaseLoader::setVCXOCalDacValue(u32 area, u16 value, Status& status) {
  code.set(getCalAreaBuffer(area, status), {}, value, status);
}
f64 tTimebaseLoader::getTCXOFrequency(u32 area, Status& status) {
  return frequency.get(getCalAreaBuffer(area, status), {}, status);
}
void tTimebaseLoader::setTCXOFrequency(u32 area, f64 value, Status& status) {
  frequency.set(getCalAreaBuffer(area, status), {}, value, status);
}
}  // namespace nOSTRA100
