// Stages of a prime radix without a codelet. In the order of the powers of a primitive root the transform of the
// elements 1 to p - 1 is a cyclic convolution of the length p - 1, made with two transforms of that or a longer length.
#include <algorithm>

#include "analysis/fft.h"
#include "analysis/fftPasses.h"
#include "analysis/roots.h"

namespace analysis {
namespace {

struct RaderColumn {
  using Value = f64;
  const FftStage& stage;
  const i64 radix = stage.radix, length = stage.raderPlan->size;
  std::vector<std::complex<f64>> sequence = std::vector<std::complex<f64>>(length);
  std::vector<f64> re = std::vector<f64>(length), im = re;

  explicit RaderColumn(const FftStage& stage) : stage(stage) {}

  template <class In, class Out>
  void transform(const In& in, const Out& out) {
    const Complex<f64> first = in(0);
    for (i64 k = 1; k < radix; k++) {
      const Complex<f64> z = in(stage.raderInputOrder[k]);
      sequence[k - 1] = {z.re, z.im};
    }
    std::fill(sequence.begin() + radix - 1, sequence.end(), 0.0);
    runComplexFftStages(*stage.raderPlan, sequence.data(), re.data(), im.data());
    out(0, first + Complex<f64>{re[0], im[0]});
    for (i64 k = 0; k < length; k++) {
      const Complex<f64> product = Complex<f64>{re[k], im[k]}.times(stage.raderKernelRe[k], stage.raderKernelIm[k]);
      sequence[k] = {product.im, product.re};  // with the parts exchanged: the inverse transform
    }
    runComplexFftStages(*stage.raderPlan, sequence.data(), im.data(), re.data());
    for (i64 k = 1; k < radix; k++) out(stage.raderOutputOrder[k], first + Complex<f64>{re[k - 1], im[k - 1]});
  }
};

}  // namespace

constinit const FftPasses raderPasses = makePasses<RaderColumn>();

void setUpRaderStage(FftStage& stage) {
  const i64 p = stage.radix, n = p - 1;
  // Where p - 1 has large primes itself, padding to a fast length keeps the cost at p log p.
  const bool fast = nextFastFftSize(n) == n;
  stage.raderPlan = createOrFindFftPlan(nextFastFftSize(fast ? n : 2 * n - 1));
  if (!stage.raderPlan) throw std::bad_alloc();

  auto& powers = stage.raderOutputOrder;  // powers[k] = g ^ (k - 1) for the smallest primitive root g
  powers.resize(p);
  for (i64 g = 2, order = 0; order != n; g++) {
    order = 0;
    for (i64 power = 1; order == 0 || power != 1; power = power * g % p) powers[++order] = static_cast<i32>(power);
  }
  stage.raderInputOrder = powers;  // the same powers backwards
  std::reverse(stage.raderInputOrder.begin() + 2, stage.raderInputOrder.end());

  const Roots roots(p);
  const i64 length = stage.raderPlan->size;
  std::vector<std::complex<f64>> kernel(length);
  for (i64 k = 0; k < n; k++) {
    const auto root = roots(powers[k + 1]) / static_cast<f64>(length);
    kernel[k] = root;
    if (k > 0) kernel[length - n + k] = root;  // once more in front of the first one, for the cycle
  }
  stage.raderKernelRe.resize(length);
  stage.raderKernelIm.resize(length);
  runComplexFftStages(*stage.raderPlan, kernel.data(), stage.raderKernelRe.data(), stage.raderKernelIm.data());
}

}  // namespace analysis
