#pragma once
// Measured values become whole numbers on their way into the constants of a module.
#include <cmath>
#include <limits>

#include "platform/types.h"

// Halves go away from zero. What does not fit becomes the closest T, no number becomes the smallest.
template <class T>
T roundTo(f64 value) {
  constexpr T lowest = std::numeric_limits<T>::min(), highest = std::numeric_limits<T>::max();
  value = std::round(value);
  if (!(value > lowest)) return lowest;
  return value < highest ? static_cast<T>(value) : highest;
}
