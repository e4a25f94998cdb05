#pragma once
// Lets a calibrating tool read and write the constants of the six inputs, of the external area.
#include "families/nessik/calibrationLoader.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
class tNessikFlashAccessor : public tLoaderFlashAccessor<tNessikCalibrationLoader, eBackup::store> {
 public:
  QXORB_EXPORTS
  u32 nessikGetAIGainConstant(u32 channel, u32 range, Status& status);
  void nessikSetAIGainConstant(u32 channel, u32 range, u32 value, Status& status);
  i32 nessikGetAIOffsetConstant(u32 channel, u32 range, Status& status);
  void nessikSetAIOffsetConstant(u32 channel, u32 range, i32 value, Status& status);
  f64 nessikGetAIChargeGainScalerConstant(u32 channel, Status& status);
  void nessikSetAIChargeGainScalerConstant(u32 channel, f64 value, Status& status);
  void nessikSetCalTemp(f32 degrees, Status& status);
};
}  // namespace nOSTRA100
