#pragma once
// The constants of the bridge module: codes and measured voltages of its excitations, then gains and offsets.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"

namespace nOSTRA100 {
enum class tGroltEEPROMCalArea : u32 { voltage, bridge, further };  // tables of gains and offsets

class tGroltCalibrationLoader : public tR57xBaseCalibrationLoader, public virtual iVCXOCalibrationDataRetriever {
 public:
  tGroltCalibrationLoader() : tR57xBaseCalibrationLoader(3738) {}

  // Excitations are numbered from the lowest voltage. On a simulated device results are 0, and nothing is written.
  u8 getExcitationDACCode(u32 channel, u32 excitation, Status& status);
  void setExcitationDACCode(u8 code, u32 channel, u32 excitation, Status& status);
  f32 getActualExcitation(u32 channel, u32 excitation, Status& status);  // volts
  void setActualExcitation(f32 volts, u32 channel, u32 excitation, Status& status);

  // Range and mode are the codes of the input range. Mode and excitation matter for bridges only. A gain of 2^23 is 1.
  u32 getAIGainConstant(tGroltEEPROMCalArea table, u32 channel, u16 range, u16 mode, u32 excitation, Status& status);
  void setAIGainConstant(u32 value, tGroltEEPROMCalArea table, u32 channel, u16 range, u16 mode, u32 excitation,
                         Status& status);
  i32 getAIOffsetConstant(tGroltEEPROMCalArea table, u32 channel, u16 range, u16 mode, u32 excitation, Status& status);
  void setAIOffsetConstant(i32 value, tGroltEEPROMCalArea table, u32 channel, u16 range, u16 mode, u32 excitation,
                           Status& status);

  static constexpr u32 kExcitations = 10;
  static f64 getNominalExcitation(u32 excitation);  // volts
  static u32 findExcitationSetting(f64 volts, Status& status);
  static u8 getNominalExcitationDACCode(u32 excitation, Status& status);

  // Both write into the external area, whatever area is given.
  void setCalibrationDate(u64 seconds, u32 area, Status& status) override;
  void setCalibrationTemperature(f32 degrees, u32 area, Status& status) override;
  u16 getVCXOCalDacValue(u32 area, Status& status) override;
};
}  // namespace nOSTRA100
