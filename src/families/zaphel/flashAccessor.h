#pragma once
// Lets a calibrating tool read and write the constants of the two generator outputs.
#include "families/zaphel/calibrationLoader.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
class tZaphelFlashAccessor : public tLoaderFlashAccessor<tZaphelCalibrationLoader, eBackup::store> {
 public:
  QXORB_EXPORTS
  void writeDefaultConstants(Status& status) override;  // there are none

  u32 zaphelGetAOGainConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status);
  void zaphelSetAOGainConstant(i32 area, u32 channel, i32 terminals, u32 range, u32 gain, Status& status);
  i32 zaphelGetAOOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status);
  void zaphelSetAOOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, i32 offset, Status& status);
  f64 zaphelGetPhaseOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status);
  void zaphelSetPhaseOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, f64 phase, Status& status);
};
}  // namespace nOSTRA100
