#pragma once
// The constants of the LVDT module. All of them come from its self-calibration.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"

namespace nOSTRA100 {
class tFendraCalibrationLoader : public tR57xBaseCalibrationLoader, public virtual iVCXOCalibrationDataRetriever {
 public:
  tFendraCalibrationLoader() : tR57xBaseCalibrationLoader(188) { external.layoutSize = AreaImage::kStamps; }

  // These four also read on an errored status. A simulated device has ideal constants.
  f64 getExcitationGainConstant(u8 channel, Status& status);    // measured amplitude / requested amplitude
  f64 getExcitationOffsetConstant(u8 channel, Status& status);  // volts
  u32 getSecondaryAIGainConstant(u8 channel, Status& status);   // 2^23 is 1
  f64 getAIOffsetConstant(u8 channel, Status& status);

  void setExcitationGainConstant(f64 value, u8 channel, Status& status);
  void setExcitationOffsetConstant(f64 value, u8 channel, Status& status);
  void setSecondaryAIGainConstant(u32 value, u8 channel, Status& status);
  void setAIOffsetConstant(f64 value, u8 channel, Status& status);

  // Ideal constants, in the image only. Each bit stands for a step of the calibration that is to start without them.
  enum eReset : u32 { secondaryGain = 2, inputOffset = 4, excitation = 8 };
  void resetConstants(u8 channel, u32 mask, Status& status);

  u16 getVCXOCalDacValue(u32, Status&) override { return 0; }

 protected:
  void fillDefaultConstants(Status& status) override;

 private:
  template <class T>
  T get(const Field<T, 1>& constant, u8 channel, Status& status);
  template <class T>
  void set(const Field<T, 1>& constant, u8 channel, T value, Status& status);
};
}  // namespace nOSTRA100
