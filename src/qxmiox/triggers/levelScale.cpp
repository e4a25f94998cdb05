/*
 * Converts trigger levels between the user's units, the units of the input range and comparator
 * codes. The constructor fetches the ranges and fails if one is empty; the conversions rely on
 * that, because they divide by the widths.
 */
#include "qxmiox/triggers/levelScale.h"

#include <algorithm>

namespace nOSTRAX100 {
namespace {
// Linear: 2.5 in a span from 0 to 10 becomes 16384 in a span from 0 to 65536.
f64 map(f64 x, const tSpan& from, const tSpan& to) {
  return (to.high - to.low) * (x - from.low) / (from.high - from.low) + to.low;
}
tSpan getSpan(const tF64kInterval& interval, Status& status) {
  return {getValue(interval.minimum, status), getValue(interval.maximum, status)};
}
}  // namespace

tLevelScale::tLevelScale(const tInputRangeRecord& source, u32 bits, iAnalogTriggerSettingsStrategy& strategy,
                         Status& status)
    : source(source), bits(bits), strategy(strategy) {
  codes = getSpan(strategy.getCodeRange(source, status), status);
  range = getSpan({source.minimum, source.maximum}, status);
  // Written as a negation so that NaN fails as well.
  if (!(range.high > range.low && codes.high > codes.low)) {
    raise(status, {code::internalInconsistency, "tAnalogTriggerSubExpert"});
  }
  if (status.isFatal()) return;
  // codes.high is one past the last code. With codes from -32768 to 32768 and a range of -10 to
  // 10, the highest level is about 9.9997.
  levels = {map(codes.low, codes, range), map(codes.high - 1, codes, range)};
}

f64 tLevelScale::fromUser(f64 level, bool& isReversed, Status& status) const {
  if (!source.scaler) return level;
  u32 inverted = isReversed;  // the channel's own part cancels out
  // Goes through the code and back, which leaves only the user's scale applied.
  const f64 code = source.scaler->scale(level, 2, kUserToCode, 1, &inverted, status);
  level = source.scaler->scale(code, 2, kCodeToUnits, 1, &inverted, status);
  isReversed = inverted != 0;
  return level;
}

f64 tLevelScale::toUser(f64 level, Status& status) const {
  if (!source.scaler) return level;
  u32 inverted = 0;
  const f64 code = source.scaler->scale(level, 2, kUnitsToCode, 1, &inverted, status);
  return source.scaler->scale(code, 2, kCodeToUser, 1, &inverted, status);
}

tLevelCode tLevelScale::toCode(f64 level, const tSpan& span, Status& status) const {
  if (status.isFatal()) return {};
  if (const auto converted = strategy.levelToCode(source, level, status)) return *converted;
  // The strategy had no conversion of its own, so the level is mapped in proportion and rounded,
  // then mapped back to show what the code stands for.
  const f64 code = roundLevelCode(map(level, span, codes), bits, codes.low < 0);
  return {code, map(code, codes, span)};
}

i32 roundLevelCode(f64 code, u32 bits, bool isSigned) {
  const tSpan limits = bits > 16  ? tSpan{-2147483648.0, 2147483647.0}
                       : isSigned ? tSpan{-32768, 32767}
                                  : tSpan{0, 65535};
  // Clamped before the cast, since converting an f64 outside the range of i32 is undefined. An
  // unsigned 16-bit code of 65536 becomes 65535.
  return static_cast<i32>(std::clamp(std::round(code), limits.low, limits.high));
}
}  // namespace nOSTRAX100
