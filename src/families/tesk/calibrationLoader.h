#pragma once
// The constants of the resistance module: gain and offset of each input, from an external calibration alone.
#include "qxmior/cal/baseCalibrationLoader.h"

namespace nOSTRA100 {
class tTeskCalibrationLoader : public tPXIe_QVBaseCalibrationLoader {
 public:
  static constexpr u32 kNominalGain = 5592405, kNominalOffset = 8388608;

  tTeskCalibrationLoader() : tPXIe_QVBaseCalibrationLoader(176) {}

  // After an error a result is 0, and nothing is written.
  u32 getGain(u32 channel, Status& status) const;
  void setGain(u32 channel, u32 value, Status& status);
  u32 getOffset(u32 channel, Status& status) const;
  void setOffset(u32 channel, u32 value, Status& status);

 protected:
  void fillDefaultConstants(Status& status) override;
};
}  // namespace nOSTRA100
