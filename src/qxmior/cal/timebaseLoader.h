#pragma once
// The loader of modules whose own clock is calibrated: both areas hold the code that tunes it and the frequency of the
// oscillator that it was compared with.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"

namespace nOSTRA100 {
class tTimebaseLoader : public tR57xBaseCalibrationLoader, public virtual iTimebaseCalibrationDataAccessor {
 public:
  u16 getVCXOCalDacValue(u32 area, Status& status) override;
  void setVCXOCalDacValue(u32 area, u16 code, Status& status) override;
  f64 getTCXOFrequency(u32 area, Status& status) override;
  void setTCXOFrequency(u32 area, f64 frequency, Status& status) override;

 protected:
  tTimebaseLoader(u32 offset, u32 layoutSize)
      : tR57xBaseCalibrationLoader(layoutSize), code{.base = offset}, frequency{.base = offset + 2} {}

 private:
  Field<u16> code;
  Field<f64> frequency;
};
}  // namespace nOSTRA100
