#pragma once
// Tolerant comparisons, and conversions that report a value outside their range.
#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

// Equal, or closer than the tolerance.
inline bool near(f64 a, f64 b, f64 tolerance) { return a == b || std::abs(a - b) < tolerance; }

// Toward zero. A negative value that fits i32 gives its bit pattern. Anything else outside the range, NaN too, is an
// error and 0.
inline u32 convertDoubleToU32(f64 value, Status& status) {
  if (status.isFatal()) return 0;
  if (value >= 0 && value <= 4294967295.0) return static_cast<u32>(value);
  if (value < 0 && value >= -2147483648.0) return static_cast<u32>(static_cast<i32>(value));
  raise(status, {code::internalInconsistency});
  return 0;
}

inline u32 roundDoubleToU32(f64 value, Status& status) {  // to the closest integer, halves away from zero
  if (value == 4294967295.0) return convertDoubleToU32(value, status);
  return convertDoubleToU32(value > 0 ? value + 0.5 : value - 0.5, status);
}
