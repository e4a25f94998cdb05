#pragma once
// Tests a new constant against the limits of its range, and names the range in reports.
#include "foundation/physicalValue.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
enum class eConstant { offset, gain };
// False, without an error, also for a range that has no limits.
bool isWithinCalLimits(f64 value, const tInterval& range, eConstant constant, const nOSTRALP100::tDeviceCaps& caps,
                       Status& status);

std::string physicalValueToString(const tPhysicalValue& value);  // "80mV", without a sign
std::string formatRangeName(const tInterval& range);             // "k10V_10V", "k0_5V"
}  // namespace nOSTRA100
