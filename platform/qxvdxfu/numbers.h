#pragma once
// Conversions of numbers that calibrations and scalings share.
#include "platform/qxmdbgu/status.h"

namespace nQXMSAI100 {
inline f64 evaluatePolynomial(std::span<const f64> lowestFirst, f64 x) {
  f64 value = 0;
  for (auto c = lowestFirst.rbegin(); c != lowestFirst.rend(); ++c) value = value * x + *c;
  return value;
}
// Fits x(y), lowest coefficient first, to `points` equally spaced x between the limits and y = forward(x).
void calculateReversePolyCoeff(const std::vector<f64>& forward, u32 count, f64 upper, f64 lower, u32 points, u32 order,
                               std::vector<f64>& out, Status&);
u64 f64_convertToU64(f64);  // toward zero, saturated; NaN: 0
}  // namespace nQXMSAI100
