#pragma once
// Counts of clock ticks, held within 32 bits. Quotients of rates that should be whole may miss it by a little.
#include "qxmiox/numbers.h"

namespace nOSTRAX100 {
inline constexpr f64 kRateTolerance = 1e-7;  // Hz, and of divisors

inline u32 floorToU32(f64 count) { return saturate(count + kRateTolerance); }
inline u32 ceilToU32(f64 count) { return saturate(std::ceil(count - kRateTolerance)); }
inline u32 roundToU32(f64 count) { return saturate(count + 0.5); }
}  // namespace nOSTRAX100
