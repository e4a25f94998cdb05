#pragma once
// Constant and alternating part of a signal.
#include <algorithm>
#include <cmath>
#include <numeric>

#include "platform/types.h"

namespace analysis {

inline f64 computeMean(std::span<const f64> x) {
  return std::accumulate(x.begin(), x.end(), 0.0) / static_cast<f64>(x.size());
}

inline f64 computeRms(std::span<const f64> x) {
  if (x.empty()) return 0;
  return std::sqrt(std::inner_product(x.begin(), x.end(), x.begin(), 0.0) / static_cast<f64>(x.size()));
}

// Without the constant part. A steady level can come out below 0 by rounding.
inline f64 computeAcRms(std::span<const f64> x) {
  const f64 rms = computeRms(x), mean = computeMean(x);
  return std::sqrt(std::max(rms * rms - mean * mean, 0.0));
}

}  // namespace analysis
