#pragma once
// What a module remembers about its calibration beside the constants: two passwords, a short text, and for each area
// the date and the temperature. Each access opens and closes the storage's runtime.
#include "qxmior/cal/eepromRuntimeManager.h"

namespace nOSTRA100 {
class tCalibrationFacts {
 public:
  static constexpr u32 longestText = 5, longestPassword = 4;

  explicit tCalibrationFacts(tMIOEEPROMRuntimeManager& storage) : storage(storage) {}

  // Either password will do. They keep people from calibrating by accident and protect nothing: they lie in the module
  // as plain text, and the second one never changes.
  bool acceptsPassword(const Wide& password, Status& status);
  void changePassword(const Wide& password, Status& status);

  Wide getInformation(Status& status);
  void setInformation(const Wide& text, Status& status);  // cut to its longest length

  u64 getDate(u32 area, Status& status);         // seconds; never calibrated: -200543
  f32 getTemperature(u32 area, Status& status);  // degrees Celsius; never calibrated: -200544

 private:
  tMIOEEPROMRuntimeManager& storage;
};
}  // namespace nOSTRA100
