/*
 * Turns floating-point values into unsigned integers; a negative value that fits the signed type
 * of the same width keeps its bit pattern, so -1 gives all ones, while anything out of range, NaN
 * included, raises an error and gives 0.
 */
#include "qxmiox/ai/dsa/conversions.h"

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRAX100 {
u32 convertDoubleToU32(f64 value, Status& status) {
  if (status.isFatal()) return 0;
  if (value >= 0 && value <= 4294967295.0) return static_cast<u32>(value);
  if (value < 0 && value >= -2147483648.0) return static_cast<u32>(static_cast<i32>(value));
  raise(status, {code::internalInconsistency});
  return 0;
}

u64 convertDoubleToU64(f64 value, Status& status) {
  if (status.isFatal()) return 0;
  if (value >= 0 && value < 0x1p64) return static_cast<u64>(value);
  if (value < 0 && value >= -0x1p63) return static_cast<u64>(static_cast<i64>(value));
  raise(status, {code::internalInconsistency});
  return 0;
}

u32 roundDoubleToU32(f64 value, Status& status) {
  // Adding 0.5 here would exceed the limit that convertDoubleToU32 checks.
  if (value == 4294967295.0) return convertDoubleToU32(value, status);
  return convertDoubleToU32(value > 0 ? value + 0.5 : value - 0.5, status);
}
}  // namespace nOSTRAX100
