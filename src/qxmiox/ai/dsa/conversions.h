#pragma once
// Conversions that report a value outside the target's range, and wide integers for exact ratios.
#include "platform/qxmdbgu/status.h"

namespace nOSTRAX100 {
__extension__ using u128 = unsigned __int128;

// Toward zero. A negative value that fits the signed type of the same width gives its bit pattern. Anything else
// outside the range, NaN too, is -50150 and 0.
u32 convertDoubleToU32(f64 value, Status& status);
u64 convertDoubleToU64(f64 value, Status& status);
u32 roundDoubleToU32(f64 value, Status& status);  // to the closest integer, halves away from zero

constexpr u128 gcd(u128 a, u128 b) {  // std::gcd takes no 128 bits in strict mode
  while (b) {
    const u128 rest = a % b;
    a = b;
    b = rest;
  }
  return a;
}
}  // namespace nOSTRAX100
