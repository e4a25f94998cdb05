#pragma once
// The constants of the bridge module: gain and offset of each input at each excitation and sample rate, and what its
// excitation, its bridge completion and its shunts need.
#include "qxmior/cal/baseCalibrationLoader.h"

namespace nOSTRA100 {
struct tOrlinCorrection {
  f64 gain = 1, offset = 0;  // a factor, and codes
};

class tOrlinCalibrationLoader : public tPXIe_QVBaseCalibrationLoader {
 public:
  tOrlinCalibrationLoader() : tPXIe_QVBaseCalibrationLoader(2176) {}

  // The excitation is an index, from getExcitationIndex; the rate is one of three points. After an error a result is 0,
  // and nothing is written.
  f32 getAIGainConstant(u32 channel, u32 excitation, u32 ratePoint, Status& status) const;
  void setAIGainConstant(f32 gain, u32 channel, u32 excitation, u32 ratePoint, Status& status);
  i32 getAIOffsetConstant(u32 channel, u32 excitation, u32 ratePoint, Status& status) const;  // codes
  void setAIOffsetConstant(i32 offset, u32 channel, u32 excitation, u32 ratePoint, Status& status);
  // Between the rate points, in samples a second of the converter
  tOrlinCorrection interpolate(u32 channel, u32 excitation, f64 rate, Status& status) const;

  static u32 getExcitationIndex(f64 volts, Status& status);
  u8 getExcitationConstant(u32 channel, f64 volts, Status& status) const;  // DAC code
  void setExcitationConstant(u32 channel, u32 excitation, u8 code, Status& status);

  void setQuarterBridgeConstant(u32 channel, u32 index, f32 value, Status& status);
  f32 getShuntCalAConstant(u32 channel, u32 index, Status& status) const;
  void setShuntCalAConstant(u32 channel, u32 index, f32 value, Status& status);

 protected:
  void fillDefaultConstants(Status& status) override;
};
}  // namespace nOSTRA100
