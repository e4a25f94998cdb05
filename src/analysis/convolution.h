#pragma once
// Linear convolution of two sequences.
#include "platform/types.h"

namespace analysis {

enum class ConvolutionMethod : i32 { direct, fft };

// y takes the nx + nh - 1 values of the linear convolution of x and h.
i32 convolveSequences(const f64* x, i32 nx, const f64* h, i32 nh, ConvolutionMethod method, f64* y);

}  // namespace analysis
