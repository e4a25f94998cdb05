#pragma once
// What a module remembers about its calibration beside the constants: two passwords, a short text, and for each area
// the date and the temperature.
#include "qxmior/cal/eepromRuntimeManager.h"

namespace nOSTRA100 {
struct tCalibrationFactsRules {  // in which models differ
  i32 noSelfDate = code::noCalibrationDate, noSelfTemperature = code::noCalibrationTemperature;
  bool isDriverTold = false;  // of every write
};

class tCalibrationFacts {
 public:
  static constexpr u32 longestText = 5, longestPassword = 4;

  explicit tCalibrationFacts(tMIOEEPROMRuntimeManager& storage, const tCalibrationFactsRules& rules = {})
      : storage(storage), rules(rules) {}

  // Either password will do. They keep people from calibrating by accident and protect nothing: they lie in the module
  // as plain text, and the second one never changes.
  bool acceptsPassword(const Wide& password, Status& status);
  void changePassword(const Wide& password, Status& status);

  Wide getInformation(Status& status);
  void setInformation(const Wide& text, Status& status);  // cut to its longest length

  // Of an area that was never calibrated they are errors.
  u64 getDate(u32 area, Status& status);         // seconds
  f32 getTemperature(u32 area, Status& status);  // degrees Celsius

 private:
  void writeText(u32 id, const Wide& text, Status& status);

  tMIOEEPROMRuntimeManager& storage;
  const tCalibrationFactsRules rules;
};
}  // namespace nOSTRA100
