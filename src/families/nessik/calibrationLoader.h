#pragma once
// The constants of the six-channel modules for voltage and charge: gain and offset of each channel and range, and a
// scaler of each channel for charge. There is only the external area.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"

namespace nOSTRA100 {
class tNessikCalibrationLoader : public tR57xBaseCalibrationLoader, public virtual iVCXOCalibrationDataRetriever {
 public:
  tNessikCalibrationLoader() : tR57xBaseCalibrationLoader(302) {}

  // After an error a result is 0, and nothing is written.
  u32 getAIGainConstant(u32 area, u32 channel, u32 range, Status& status);
  void setAIGainConstant(u32 channel, u32 range, u32 value, Status& status);
  i32 getAIOffsetConstant(u32 area, u32 channel, u32 range, Status& status);
  void setAIOffsetConstant(u32 channel, u32 range, i32 value, Status& status);
  f64 getAIChargeGainScalerConstant(u32 area, u32 channel, Status& status);
  void setAIChargeGainScalerConstant(u32 channel, f64 value, Status& status);

  static u32 getNominalAIGainConstant(u32 range, Status& status);

  u16 getVCXOCalDacValue(u32 area, Status& status) override;  // of the external area, whatever is asked for
  void setVCXOCalDacValue(u32 area, u16 code, Status& status);

 protected:
  void fillDefaultConstants(Status& status) override;
};
}  // namespace nOSTRA100
