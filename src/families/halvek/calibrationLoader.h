#pragma once
// The constants of a module with eight converters and four ranges: trim capacitors, then offset and gain, then the
// terms of second to fifth order.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"

namespace nOSTRA100 {
class tHalvekCalibrationLoader : public tR57xBaseCalibrationLoader, public iTrimCapacitorRetriever {
 public:
  tHalvekCalibrationLoader() : tR57xBaseCalibrationLoader(793) {}

  // After an error a result is 0, and nothing is written.
  f32 getCalReferenceVoltage(u32 area, u32 index, Status& status);
  void setCalReferenceVoltage(u32 area, u32 index, f32 volts, Status& status);
  u8 getTrimCapValue(u32 area, u32 index, Status& status) override;
  void setTrimCapValue(u32 area, u32 index, u8 value, Status& status);
  f32 getAIOffsetCalConstant(u32 area, u32 channel, u32 range, Status& status);
  void setAIOffsetCalConstant(u32 area, u32 channel, u32 range, f32 value, Status& status);
  f32 getAIGainCalConstant(u32 area, u32 channel, u32 range, Status& status);
  void setAIGainCalConstant(u32 area, u32 channel, u32 range, f32 value, Status& status);
  void getAILinearityPolynomial(u32 area, u32 channel, u32 range, std::vector<f32>& terms, Status& status);
  void setAILinearityPolynomial(u32 area, u32 channel, u32 range, const std::vector<f32>& terms, Status& status);

 private:
  AreaImage& find(u32 area, u32 line, Status& status);
};
}  // namespace nOSTRA100
