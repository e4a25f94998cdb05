#pragma once
// The loader of modules that calibrate their levels and their clock themselves: both areas hold the voltage of the
// reference on board, the code that tunes the clock and the frequency of the oscillator that it was compared with.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"

namespace nOSTRA100 {
class tTimebaseLoader : public tR57xBaseCalibrationLoader, public virtual iTimebaseCalibrationDataAccessor {
 public:
  void copyExternalToSelfCalArea(Status& status);

  // After an error a result is 0, and nothing is written.
  f32 getReferenceVoltage(u32 area, Status& status);
  void setReferenceVoltage(u32 area, f32 volts, Status& status);
  u16 getVCXOCalDacValue(u32 area, Status& status) override;
  void setVCXOCalDacValue(u32 area, u16 code, Status& status) override;
  f64 getTCXOFrequency(u32 area, Status& status) override;
  void setTCXOFrequency(u32 area, f64 frequency, Status& status) override;

 protected:
  tTimebaseLoader(u32 offset, u32 layoutSize)
      : tR57xBaseCalibrationLoader(layoutSize),
        reference{.base = offset},
        code{.base = offset + 4},
        frequency{.base = offset + 6} {}

 private:
  Field<f32> reference;
  Field<u16> code;
  Field<f64> frequency;
};
}  // namespace nOSTRA100
