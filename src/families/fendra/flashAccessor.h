#pragma once
// Lets a calibrating tool read and write the constants of the module for position sensors.
#include "families/fendra/calibrationLoader.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
class tFendraFlashAccessor : public tLoaderFlashAccessor<tFendraCalibrationLoader> {
 public:
  QXORB_EXPORTS
  f64 getExcitationOffsetConstant(u8 channel, Status& status);
  void setExcitationOffsetConstant(f64 value, u8 channel, Status& status);
  f64 getExcitationGainConstant(u8 channel, Status& status);
  void setExcitationGainConstant(f64 value, u8 channel, Status& status);
  u32 getSecondaryAIGainConstant(u8 channel, Status& status);
  void setSecondaryAIGainConstant(u32 value, u8 channel, Status& status);
  f64 getAIOffsetConstant(u8 channel, Status& status);
  void setAIOffsetConstant(f64 value, u8 channel, Status& status);
};
}  // namespace nOSTRA100
