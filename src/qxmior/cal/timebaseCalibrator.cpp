#include "qxmior/cal/timebaseCalibrator.h"

#include "foundation/atExit.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kClock = 106.25e6;  // Hz
}

void tTimebaseCalibrator::calibrateVCXOToTimebase(const Wide& deviceName, Status& status) {
  AtExit free(status, [&](Status& own) { task.destroy(own); });
  createFrequencyTask(deviceName + u"/ai0", 204800, status);
  const f64 crystal = constants.getTCXOFrequency(value::externalCalibrationArea, status);
  const u16 code = findCodeForClock(kClock, 1e-6, crystal, status);
  constants.setVCXOCalDacValue(value::selfCalibrationArea, code, status);
}

void tTimebaseCalibrator::calibrateVCXOToReference(const Wide& deviceName, f64 frequency, Status& status) {
  AtExit free(status, [&](Status& own) { task.destroy(own); });
  const tVCXOResult found = findCodeForTone(deviceName, frequency, status);
  if (status.isFatal()) return;
  const f64 crystal = computeCrystalFrequency(kClock / found.ratio, status);
  for (const u32 area : {value::externalCalibrationArea, value::selfCalibrationArea}) {
    constants.setVCXOCalDacValue(area, found.code, status);
  }
  constants.setTCXOFrequency(value::externalCalibrationArea, crystal, status);
}
}  // namespace nOSTRA100
