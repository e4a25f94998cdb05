#pragma once
// Lets a calibrating tool read and write the constants of the R573 and R574. Terminal configurations and couplings are
// those of the channels' attributes.
#include "families/r573/calibrationLoader.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
class tPXIe_R573FlashAccessor : public tLoaderFlashAccessor<tPXIe_R573CalibrationLoader, eBackup::store> {
 public:
  QXORB_EXPORTS
  u32 pxieR573GetAIGainConstant(i32 area, u32 channel, u32 range, i32 terminals, Status& status);
  void pxieR573SetAIGainConstant(i32 area, u32 channel, u32 range, i32 terminals, u32 gain, Status& status);
  i32 pxieR573GetAIOffsetConstant(i32 area, u32 channel, u32 range, i32 terminals, i32 coupling, Status& status);
  void pxieR573SetAIOffsetConstant(i32 area, u32 channel, u32 range, i32 terminals, i32 coupling, i32 offset,
                                   Status& status);
  u32 pxieR573GetAOGainConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status);
  void pxieR573SetAOGainConstant(i32 area, u32 channel, i32 terminals, u32 range, u32 gain, Status& status);
  i32 pxieR573GetAOOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, Status& status);
  void pxieR573SetAOOffsetConstant(i32 area, u32 channel, i32 terminals, u32 range, i32 offset, Status& status);
  f64 pxieR573GetPhaseOffsetConstant(i32 area, u32 channel, Status& status);
  void pxieR573SetPhaseOffsetConstant(i32 area, u32 channel, f64 phase, Status& status);
  f32 pxieR573GetAOCommonModeLSBWeight(i32 area, u32 channel, Status& status);
  void pxieR573SetAOCommonModeLSBWeight(i32 area, u32 channel, f32 weight, Status& status);
  f32 pxieR573GetAOCommonModeOffset(i32 area, u32 channel, Status& status);
  void pxieR573SetAOCommonModeOffset(i32 area, u32 channel, f32 offset, Status& status);
  u16 pxieR573GetVCXOCalDacValue(i32 area, Status& status);
  void pxieR573SetVCXOCalDacValue(i32 area, u16 code, Status& status);
  f64 pxieR573GetTCXOFrequency(i32 area, Status& status);
  void pxieR573SetTCXOFrequency(i32 area, f64 frequency, Status& status);
};
}  // namespace nOSTRA100
