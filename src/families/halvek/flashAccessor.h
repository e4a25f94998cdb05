#pragma once
// Lets a calibrating tool read and write each constant of a module with eight converters.
#include "families/halvek/calibrationLoader.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
class tHalvekFlashAccessor : public tLoaderFlashAccessor<tHalvekCalibrationLoader> {
 public:
  QXORB_EXPORTS
  // Areas, places and errors are those of the loader.
  f32 getCalReferenceVoltage(i32 area, u32 index, Status& status);
  void setCalReferenceVoltage(i32 area, u32 index, f32 volts, Status& status);
  u8 getTrimCapValue(i32 area, u32 index, Status& status);
  void setTrimCapValue(i32 area, u32 index, u8 value, Status& status);
  f32 getAIOffsetCalConstant(i32 area, u32 channel, u32 range, Status& status);
  void setAIOffsetCalConstant(i32 area, u32 channel, u32 range, f32 value, Status& status);
  f32 getAIGainCalConstant(i32 area, u32 channel, u32 range, Status& status);
  void setAIGainCalConstant(i32 area, u32 channel, u32 range, f32 value, Status& status);
  void getAILinearityPolynomial(i32 area, u32 channel, u32 range, std::vector<f32>& terms, Status& status);
  void setAILinearityPolynomial(i32 area, u32 channel, u32 range, const std::vector<f32>& terms, Status& status);
};
}  // namespace nOSTRA100
