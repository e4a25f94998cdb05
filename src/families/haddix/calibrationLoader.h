#pragma once
// The constants of a power amplifier with two outputs.
#include "qxmior/cal/baseCalibrationLoader.h"

namespace nOSTRA100 {
class tHaddixCalibrationLoader : public tPXIe_QVBaseCalibrationLoader {
 public:
  tHaddixCalibrationLoader();
  f64 getGainConstant(u32 channel, Status& status);
  f64 getOffsetConstant(u32 channel, Status& status);  // volts
  void setConstants(u32 channel, f64 gain, f64 offset, Status& status);
  // From a level at the output to the one in front of the amplifier. After an error they are not changed.
  void getScalingCoefficients(u32 channel, std::vector<f64>& coefficients, Status& status);
};
}  // namespace nOSTRA100
