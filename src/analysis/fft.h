#pragma once
// Fourier transforms of any length. Forward transforms have the sign exp(-2 pi i k t / n) and no factor; the inverse
// carries 1 / n. The halfcomplex spectrum h of n real samples holds Re X[k] in h[k] for k <= n / 2 and Im X[k] in
// h[n - k] for 0 < k < n / 2. Input and output must not overlap; strides count elements.
#include <complex>

#include "analysis/fftPlan.h"

namespace analysis {

i32 forwardRealFft(const FftPlan& plan, const f64* in, f64* out, i32 inStride, i32 outStride, i32 n);

// Uses the input as work space.
i32 inverseRealFft(const FftPlan& plan, f64* in, f64* out, i32 inStride, i32 outStride, i32 n);

i32 complexFft(const FftPlan& plan, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i32 inStride,
               i32 outStride, i32 n);

// The real parts of spectrum hold a halfcomplex spectrum, which becomes n complex bins in place. Centred puts the bin
// of frequency 0 at n / 2 and the negative frequencies before it.
void unpackHalfcomplex(std::complex<f64>* spectrum, i32 n, bool centred);

void multiplyHalfcomplex(const f64* a, const f64* b, f64* out, i32 n);

// The complex transform without checks, for stages that need transforms of their own. Throws std::bad_alloc.
void runComplexFftStages(const FftPlan& plan, const std::complex<f64>* in, f64* outRe, f64* outIm);

}  // namespace analysis
