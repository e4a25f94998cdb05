#pragma once
// The constants of the modules with two inputs and two outputs. Those of an input also depend on its terminal
// configuration and its coupling, those of an output on its terminal configuration.
#include "qxmior/cal/timebaseLoader.h"

namespace nOSTRA100 {
class tPXIe_R573CalibrationLoader : public tTimebaseLoader {
 public:
  tPXIe_R573CalibrationLoader() : tTimebaseLoader(24, 550) {}

  // After an error a result is 0, and nothing is written.
  u32 getExternalCalibrationInterval(Status& status);  // months

  // Inputs: terminals 0 differential, 1 pseudodifferential; a gain of 2^23 is 1
  u32 getAIGainConstant(u32 area, u32 channel, u32 range, u32 terminals, Status& status);
  void setAIGainConstant(u32 area, u32 channel, u32 range, u32 terminals, u32 value, Status& status);
  i32 getAIOffsetConstant(u32 area, u32 channel, u32 range, u32 terminals, i32 coupling, Status& status);
  void setAIOffsetConstant(u32 area, u32 channel, u32 range, u32 terminals, i32 coupling, i32 value, Status& status);

  // Outputs: terminals as in the channel's attribute
  u32 getAOGainConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status);
  void setAOGainConstant(u32 area, u32 channel, i32 terminals, u32 range, u32 value, Status& status);
  i32 getAOOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status);
  void setAOOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, i32 value, Status& status);
  f32 getAOCommonModeLSBWeight(u32 area, u32 channel, Status& status);
  void setAOCommonModeLSBWeight(u32 area, u32 channel, f32 weight, Status& status);
  f32 getAOCommonModeOffset(u32 area, u32 channel, Status& status);
  void setAOCommonModeOffset(u32 area, u32 channel, f32 offset, Status& status);
  f64 getPhaseOffsetConstant(u32 area, u32 channel, Status& status);
  void setPhaseOffsetConstant(u32 area, u32 channel, f64 phase, Status& status);
};
}  // namespace nOSTRA100
