#pragma once
// How a module family counts the levels of an analog trigger, and where it keeps the result.
#include "qxmior/settings/blocks.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
enum class eAnalogTriggerMode : i32 { below, above, window, aboveWithHysteresis, belowWithHysteresis, none };

struct tAnalogTriggerSettings {
  eAnalogTriggerMode mode = eAnalogTriggerMode::none;
  i32 firstCode = 0, secondCode = 0;
  u32 input = 1;  // of the comparator: 1 is the converter
  u32 channelIndex = 0;
  bool isACCoupled = false;
};
struct tLevelCode {
  f64 code = 0;
  f64 level = 0;  // that the code stands for
};

struct iAnalogTriggerSettingsStrategy {
  virtual ~iAnalogTriggerSettingsStrategy() = default;
  virtual tF64kInterval getCodeRange(const tInputRangeRecord& source, Status&) = 0;  // lowest code, number of codes
  // Nothing: codes are in proportion to the range.
  virtual std::optional<tLevelCode> levelToCode(const tInputRangeRecord& source, f64 level, Status&) = 0;
  virtual void writeTriggerSettings(const tAnalogTriggerSettings& settings, Status&) = 0;
};

class tPXIe_QV_AIAnalogTriggerSettingsStrategy : public iAnalogTriggerSettingsStrategy {
 public:
  tF64kInterval getCodeRange(const tInputRangeRecord& source, Status& status) override;
  std::optional<tLevelCode> levelToCode(const tInputRangeRecord& source, f64 level, Status& status) override;
  void writeTriggerSettings(const tAnalogTriggerSettings& settings, Status& status) override;

  nOSTRA100::tChannelSubRecord* target = nullptr;  // in the device's record; null: the settings go nowhere
};
}  // namespace nOSTRAX100
