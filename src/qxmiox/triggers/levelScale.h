#pragma once
// Levels of an analog trigger's source: in the user's units, in those of its input range, and as codes.
#include "qxmiox/triggers/analogTriggerSettingsStrategy.h"

namespace nOSTRAX100 {
struct tSpan {
  f64 low = 0, high = 0;
};

class tLevelScale {
 public:
  tLevelScale(const tInputRangeRecord& source, u32 bits, iAnalogTriggerSettingsStrategy& strategy, Status& status);
  f64 fromUser(f64 level, bool& isReversed, Status& status) const;  // toggled where a scale reverses the signal
  f64 toUser(f64 level, Status& status) const;
  // The span is that of all codes, for a strategy that leaves the conversion open.
  tLevelCode toCode(f64 level, const tSpan& span, Status& status) const;
  bool isOutside(f64 level, f64 tolerance) const {
    return level <= levels.low - tolerance || level >= levels.high + tolerance;
  }

  const tInputRangeRecord& source;
  tSpan range, codes;
  tSpan levels;  // of the first and the last code

 private:
  const u32 bits;
  iAnalogTriggerSettingsStrategy& strategy;
};
i32 roundLevelCode(f64 code, u32 bits, bool isSigned);
}  // namespace nOSTRAX100
