#pragma once
// Lets a calibrating tool read and write the constants of the 32-channel modules.
#include "families/lumik/calibrationLoader.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
class tLumikFlashAccessor : public tLoaderFlashAccessor<tLumikCalibrationLoader> {
 public:
  QXORB_EXPORTS
  u32 lumikGetAIGainConstant(u32 channel, u16 range, Status& status);
  void lumikSetAIGainConstant(u32 value, u32 channel, u16 range, Status& status);
  i32 lumikGetAIOffsetConstant(u32 channel, u16 range, Status& status);
  void lumikSetAIOffsetConstant(i32 value, u32 channel, u16 range, Status& status);
  void lumikSetCalTemp(f32 degrees, Status& status);
};
}  // namespace nOSTRA100
