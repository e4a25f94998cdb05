#pragma once
// The constants of the four-channel vibration module: gain and offset of each channel and range.
#include "qxmior/cal/timebaseLoader.h"

namespace nOSTRA100 {
class tMezzikCalibrationLoader : public tTimebaseLoader {
 public:
  tMezzikCalibrationLoader() : tTimebaseLoader(12, 226) {}

  // After an error a result is 0, and nothing is written.
  u32 getAIGainConstant(u32 area, u32 channel, u32 range, Status& status);  // 2^23 is 1
  void setAIGainConstant(u32 area, u32 channel, u32 range, u32 value, Status& status);
  i32 getAIOffsetConstant(u32 area, u32 channel, u32 range, Status& status);  // codes
  void setAIOffsetConstant(u32 area, u32 channel, u32 range, i32 value, Status& status);
};
}  // namespace nOSTRA100
