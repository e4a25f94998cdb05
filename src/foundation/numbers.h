#pragma once
// Tolerant comparisons, and conversions that report a value outside the target's range.
#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

// Equal, or closer than the tolerance.
inline bool near(f64 a, f64 b, f64 tolerance) { return a == b || std::abs(a - b) < tolerance; }

// Toward zero. A negative value that fits the signed type of the same width gives its bit pattern. Anything else
// outside the range, NaN too, is -50150 and 0.
template <class Unsigned>
Unsigned convertDouble(f64 value, Status& status) {
  using Signed = std::make_signed_t<Unsigned>;
  const f64 end = std::ldexp(1.0, 8 * sizeof(Unsigned));
  if (status.isFatal()) return 0;
  if (value >= 0 && value < end) return static_cast<Unsigned>(value);
  if (value < 0 && value >= -end / 2) return static_cast<Unsigned>(static_cast<Signed>(value));
  raise(status, {code::internalInconsistency});
  return 0;
}
inline u32 convertDoubleToU32(f64 value, Status& status) {
  constexpr f64 largest = 4294967295.0;  // a fraction above it does not fit any more
  return convertDouble<u32>(value > largest ? largest + 1 : value, status);
}
inline u64 convertDoubleToU64(f64 value, Status& status) { return convertDouble<u64>(value, status); }

inline u32 roundDoubleToU32(f64 value, Status& status) {  // to the closest integer, halves away from zero
  if (value == 4294967295.0) return convertDoubleToU32(value, status);
  return convertDoubleToU32(value > 0 ? value + 0.5 : value - 0.5, status);
}
