#pragma once
// The constants of the 32-channel modules: gain and offset of each channel, for one range on modules of 42 V and for
// two on those of 10 V.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"

namespace nOSTRA100 {
class tLumikCalibrationLoader : public tR57xBaseCalibrationLoader, public virtual iVCXOCalibrationDataRetriever {
 public:
  tLumikCalibrationLoader() : tR57xBaseCalibrationLoader(766) {}

  // After an error a result is 0, and nothing is written. A simulated device has ideal constants.
  u32 getAIGainConstant(u32 channel, u16 range, Status& status);  // 2^23 is 1
  void setAIGainConstant(u32 value, u32 channel, u16 range, Status& status);
  i32 getAIOffsetConstant(u32 channel, u16 range, Status& status);  // codes
  void setAIOffsetConstant(i32 value, u32 channel, u16 range, Status& status);
  u16 getVCXOCalDacValue(u32 area, Status& status) override;

 protected:
  void fillDefaultConstants(Status& status) override;
};
}  // namespace nOSTRA100
