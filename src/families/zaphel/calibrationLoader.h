#pragma once
// The constants of the module with two generator outputs. Those of an output depend on its terminal configuration and
// its range.
#include "qxmior/cal/timebaseLoader.h"

namespace nOSTRA100 {
class tZaphelCalibrationLoader : public tTimebaseLoader {
 public:
  tZaphelCalibrationLoader() : tTimebaseLoader(24, 230) {}

  // Terminals as in the channel's attribute, ranges by their codes. After an error a result is 0, and nothing is
  // written.
  u32 getAOGainConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status);  // 2^22 is 1
  void setAOGainConstant(u32 area, u32 channel, i32 terminals, u32 range, u32 gain, Status& status);
  i32 getAOOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status);  // codes of the range
  void setAOOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, i32 offset, Status& status);
  f64 getPhaseOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status);  // seconds
  void setPhaseOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, f64 phase, Status& status);
  static u32 getRangeSlot(u32 range, i32 terminals, Status& status);  // place of a channel's constant among its six

  u32 getExternalCalibrationInterval(Status& status);  // months
  void setDueTime(u64 seconds, Status& status);        // of the next calibration from outside
};
}  // namespace nOSTRA100
