#include "analysis/convolution.h"

#include <algorithm>

#include "analysis/fft.h"
#include "platform/names.h"

namespace analysis {
namespace {

void convolveDirectly(const f64* x, i64 nx, const f64* h, i64 nh, f64* y) {
  std::fill_n(y, nx + nh - 1, 0.0);
  for (i64 i = 0; i < nx; i++)
    for (i64 j = 0; j < nh; j++) y[i + j] += x[i] * h[j];
}

i32 convolveByFft(const f64* x, i64 nx, const f64* h, i64 nh, f64* y) {
  const i32 n = nextFastFftSize(nx + nh - 1);
  const FftPlanHolder plan(acquireFftPlan(n));
  if (!plan) return code::analysisOutOfMemory;
  std::vector<f64> a(n), b(n), spectrum(n);
  std::copy_n(x, nx, a.begin());
  std::copy_n(h, nh, b.begin());
  if (const i32 status = forwardRealFft(*plan, a.data(), spectrum.data(), 1, 1, n)) return status;
  if (const i32 status = forwardRealFft(*plan, b.data(), a.data(), 1, 1, n)) return status;
  multiplyHalfcomplex(spectrum.data(), a.data(), b.data(), n);
  if (const i32 status = inverseRealFft(*plan, b.data(), a.data(), 1, 1, n)) return status;
  std::copy_n(a.begin(), nx + nh - 1, y);
  return 0;
}

}  // namespace

i32 convolveSequences(const f64* x, i32 nx, const f64* h, i32 nh, ConvolutionMethod method, f64* y) {
  if (nx < 1 || nh < 1) return code::analysisLengthTooSmall;
  if (method == ConvolutionMethod::direct) convolveDirectly(x, nx, h, nh, y);
  if (method != ConvolutionMethod::fft) return 0;
  try {
    return convolveByFft(x, nx, h, nh, y);
  } catch (const std::bad_alloc&) {
    return code::analysisOutOfMemory;
  }
}

}  // namespace analysis
