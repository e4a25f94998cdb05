#pragma once
// Lets a calibrating tool read and write the constants of the four-channel vibration module.
#include "families/mezzik/calibrationLoader.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
class tMezzikFlashAccessor : public tLoaderFlashAccessor<tMezzikCalibrationLoader, eBackup::store> {
 public:
  QXORB_EXPORTS
  u32 mezzikGetAIGainConstant(i32 area, u32 channel, u32 range, Status& status);
  void mezzikSetAIGainConstant(i32 area, u32 channel, u32 range, u32 value, Status& status);
  i32 mezzikGetAIOffsetConstant(i32 area, u32 channel, u32 range, Status& status);
  void mezzikSetAIOffsetConstant(i32 area, u32 channel, u32 range, i32 value, Status& status);
};
}  // namespace nOSTRA100
