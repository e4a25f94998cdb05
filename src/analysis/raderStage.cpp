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
  std::vector<f64> re = std::vector<f64>(radix), im = re;
  std::vector<f64> workRe = std::vector<f64>(length), workIm = workRe, spectrumRe = workRe, spectrumIm = workRe;

  explicit RaderColumn(const FftStage& stage) : stage(stage) {}

  void transform() {
    const f64 firstRe = re[0], firstIm = im[0];
    for (i64 k = 1; k < radix; k++) {
      workRe[k - 1] = re[stage.raderInputOrder[k]];
      workIm[k - 1] = im[stage.raderInputOrder[k]];
    }
    std::fill(workRe.begin() + radix - 1, workRe.end(), 0.0);
    std::fill(workIm.begin() + radix - 1, workIm.end(), 0.0);
    run(workRe, workIm, spectrumRe, spectrumIm);
    re[0] += spectrumRe[0];
    im[0] += spectrumIm[0];
    for (i64 k = 0; k < length; k++) {
      const f64 a = spectrumRe[k], b = spectrumIm[k], c = stage.raderKernelRe[k], d = stage.raderKernelIm[k];
      spectrumRe[k] = a * c - b * d;
      spectrumIm[k] = a * d + b * c;
    }
    run(spectrumIm, spectrumRe, workIm, workRe);  // with the parts exchanged: the inverse transform
    for (i64 k = 1; k < radix; k++) {
      re[stage.raderOutputOrder[k]] = firstRe + workRe[k - 1];
      im[stage.raderOutputOrder[k]] = firstIm + workIm[k - 1];
    }
  }

  void run(const std::vector<f64>& inRe, const std::vector<f64>& inIm, std::vector<f64>& outRe,
           std::vector<f64>& outIm) const {
    runComplexFftStages(*stage.raderPlan, inRe.data(), inIm.data(), outRe.data(), outIm.data(), 1, 1);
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
  std::vector<f64> kernelRe(length), kernelIm(length);
  for (i64 k = 0; k < n; k++) {
    const auto root = roots(powers[k + 1]) / static_cast<f64>(length);
    kernelRe[k] = root.real();
    kernelIm[k] = root.imag();
    if (k == 0) continue;
    kernelRe[length - n + k] = root.real();  // once more in front of the first one, for the cycle
    kernelIm[length - n + k] = root.imag();
  }
  stage.raderKernelRe.resize(length);
  stage.raderKernelIm.resize(length);
  runComplexFftStages(*stage.raderPlan, kernelRe.data(), kernelIm.data(), stage.raderKernelRe.data(),
                      stage.raderKernelIm.data(), 1, 1);
}

}  // namespace analysis
