/*
 * Compares a gain or offset with the limits that the device's capabilities list for a range, and
 * builds short names for ranges out of their physical values.
 */
#include "qxmior/cal/calibrationLimits.h"

#include <cstdlib>

#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
bool isWithinCalLimits(f64 value, const tInterval& range, eConstant constant, const nOSTRALP100::tDeviceCaps& caps,
                       Status& status) {
  const auto* limits = nOSTRALP100::tCalRanges::findRange(caps.calibration.ranges, range, status);
  if (!limits) return false;
  // The order of the names matters: the maximum comes first. Both bounds are exclusive, so a value
  // equal to a limit fails, and so does a NaN.
  const auto& [maximum, nominal, minimum] = constant == eConstant::gain ? limits->gain : limits->offset;
  return minimum < value && value < maximum;
}

// 80 with exponent -3 and unit 1 gives step 12, prefix 4 and unit index 3, hence "80mV".
std::string physicalValueToString(const tPhysicalValue& value) {
  constexpr std::string_view prefixes[] = {"f", "p", "n", "u", "m", "", "k", "M"};              // from 10^-15 on
  constexpr std::string_view units[] = {"VV", "dB", "", "V", "A", "Vrms", "Arms", "ohm", "C"};  // from -2 on
  constexpr std::size_t longest = 15;
  const i32 step = value.exponent + 15, unit = value.unit + 2;
  std::string text = std::to_string(std::abs(i64{value.mantissa}));
  // A step of -3 would pass the remainder test, so the sign is tested first. Exponent -2 gives
  // step 13 and the fallback text, cut below.
  text += step >= 0 && step % 3 == 0 && step / 3 < std::ssize(prefixes)
              ? prefixes[step / 3]
              : "You didn't update nSIPrefix::toString(), did you?";
  text +=
      unit >= 0 && unit < std::ssize(units) ? units[unit] : "You didn't update nPhysicalUnits::toString(), did you?";
  return text.substr(0, longest);
}

// A low end of zero or more is written as 0.
std::string formatRangeName(const tInterval& range) {
  return "k" + (range.low.mantissa < 0 ? physicalValueToString(range.low) : "0") + "_" +
         physicalValueToString(range.high);
}
}  // namespace nOSTRA100
