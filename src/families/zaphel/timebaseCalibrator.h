#pragma once
// Tunes the module's clock: with its own crystal, or with an instrument that measures a tone on the first output. The
// latter also tells the frequency of that crystal.
#include <cmath>

#include "families/zaphel/calibrationLoader.h"
#include "qxmior/cal/vcxoCalibrator.h"

namespace nOSTRA100 {
class tZaphelTimebaseCalibrator : public tResamplingDSA_VCXOCalibrator {
 public:
  static constexpr f64 kToneFrequency = 22000;  // Hz, when the clock is right

  tZaphelTimebaseCalibrator(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                            tZaphelCalibrationLoader& loader, const Wide& deviceName, Status& status)
      : tResamplingDSA_VCXOCalibrator(device, caps, status), loader(loader), deviceName(deviceName) {}

  void calibrateVCXO(Status& status);  // writes the area of the self-calibration

  // An outside tool takes turns with both until the search is done. Each set-up plays the tone with another code of the
  // oscillator. After an error the search begins anew.
  void setupTimebaseStep(Status& status);
  void adjustTimebaseStep(f64 measured, Status& status);  // Hz
  bool isDone() const { return isWritten; }

 private:
  struct tSearch {
    tVCXOCodes codes{kNominalVCXOCode};
    u32 steps = 0;
    u16 bestCode = 0;
    f64 bestError = HUGE_VAL;  // relative
  };
  void createGenerationTask(Status& status);
  void playTone(Status& status);
  bool isFound(f64 error, Status& status);  // chooses the next code otherwise
  void writeConstants(f64 clock, Status& status);

  tZaphelCalibrationLoader& loader;
  const Wide deviceName;
  tSearch search;
  bool isWritten = false;
};
}  // namespace nOSTRA100
