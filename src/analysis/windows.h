#pragma once
// Cosine-sum windows: a0 - a1 cos(2 pi k / n) + a2 cos(4 pi k / n) - ...
#include "platform/types.h"

namespace analysis {

enum class WindowType : u32 {
  rectangular,
  hanning,
  hamming,
  blackmanHarris3,
  exactBlackman,
  blackman,
  flatTop,
  blackmanHarris4,
  blackmanHarris7,
  lowSidelobe,
  blackmanNuttall = 11,
};

// Empty for a type that has none.
std::span<const f64> getWindowCoefficients(WindowType type);

// Multiplies x by the window. Normalised windows have the mean value 1. A single sample stays as it is.
i32 applyWindowByType(f64* x, i32 n, WindowType type, bool normalise);
i32 applyCosineSumWindow(f64* x, i32 n, std::span<const f64> coefficients, bool normalise);

}  // namespace analysis
