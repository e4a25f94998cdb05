#pragma once
// Wide integers for exact ratios.
#include "foundation/numbers.h"

namespace nOSTRAX100 {
__extension__ using u128 = unsigned __int128;

constexpr u128 gcd(u128 a, u128 b) {  // std::gcd takes no 128 bits in strict mode
  while (b) {
    const u128 rest = a % b;
    a = b;
    b = rest;
  }
  return a;
}
}  // namespace nOSTRAX100
