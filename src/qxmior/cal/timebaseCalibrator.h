#pragma once
// Calibrates the clock of delta-sigma inputs: with the module's own crystal, or with a tone from outside, which tells
// the frequency of that crystal, too. It measures at 204,800 samples/s, which the module has to reach.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/vcxoCalibrator.h"

namespace nOSTRA100 {
class tTimebaseCalibrator : public tResamplingDSA_VCXOCalibrator {
 public:
  tTimebaseCalibrator(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                      iTimebaseCalibrationDataAccessor& constants, Status& status)
      : tResamplingDSA_VCXOCalibrator(device, caps, status), constants(constants) {}

  // Writes the self-calibration area.
  void calibrateVCXOToTimebase(const Wide& deviceName, Status& status);
  // Writes both areas. The tone has about 90 kHz and lies on the first input.
  void calibrateVCXOToReference(const Wide& deviceName, f64 frequency, Status& status);

 private:
  iTimebaseCalibrationDataAccessor& constants;
};
}  // namespace nOSTRA100
