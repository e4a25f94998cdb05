#include "analysis/fft.h"

#include <algorithm>

#include "platform/names.h"

namespace analysis {
namespace {

// Each stage joins the pieces that the stages behind it have left.
void joinPieces(const FftPlan& plan, size_t s, f64* re, f64* im) {
  if (s + 1 >= plan.stages.size()) return;
  const FftStage& stage = plan.stages[s];
  for (i64 j = 0; j < stage.radix; j++) joinPieces(plan, s + 1, re + j * stage.m, im + j * stage.m);
  stage.passes->join(stage, re, im);
}

// Decimation in time of pairs of real and imaginary part. With first = 1 stage 0 is left out: the pairs are the first
// of the sequences that it would join.
void runStages(const FftPlan& plan, size_t first, const f64* in, f64* outRe, f64* outIm) {
  if (plan.stages.size() == first) {
    *outRe = in[0];
    *outIm = in[1];
    return;
  }
  const FftStage& last = plan.stages.back();
  const i64 placeStep = first ? plan.stages[0].radix : 1, count = std::ssize(plan.places) / placeStep;
  last.passes->transformLeaves(last, in, count, outRe, outIm, plan.places.data(), placeStep);
  joinPieces(plan, first, outRe, outIm);
}

void runRealFftStages(const FftPlan& plan, const f64* in, f64* out) {
  const i64 n = plan.size;
  if (n % 2 == 0) {  // even samples are taken as real parts, odd ones as imaginary parts
    runStages(plan, 1, in, out, out + n / 2);
    plan.stages[0].passes->joinEvenAndOdd(plan.stages[0], out);
    return;
  }
  std::vector<f64> work(3 * n);  // pairs with the imaginary part 0, then the imaginary parts of the spectrum
  for (i64 t = 0; t < n; t++) work[2 * t] = in[t];
  f64* im = work.data() + 2 * n;
  runStages(plan, 0, work.data(), out, im);
  for (i64 k = 1; 2 * k < n; k++) out[n - k] = im[k];
}

void runRealFftStages(const FftPlan& plan, const f64* in, f64* out, i64 inStride, i64 outStride) {
  if (inStride == 1 && outStride == 1) return runRealFftStages(plan, in, out);
  std::vector<f64> samples(plan.size), spectrum(plan.size);
  for (i64 t = 0; t < plan.size; t++) samples[t] = in[t * inStride];
  runRealFftStages(plan, samples.data(), spectrum.data());
  for (i64 k = 0; k < plan.size; k++) out[k * outStride] = spectrum[k];
}

template <class F>
i32 withStatus(const FftPlan& plan, i32 n, F transform) {
  if (n != plan.size) return code::transformLengthMismatch;
  try {
    transform();
    return 0;
  } catch (const std::bad_alloc&) {
    return code::analysisOutOfMemory;
  }
}

}  // namespace

void runComplexFftStages(const FftPlan& plan, const std::complex<f64>* in, f64* outRe, f64* outIm) {
  runStages(plan, 0, reinterpret_cast<const f64*>(in), outRe, outIm);
}

i32 complexFft(const FftPlan& plan, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i32 inStride,
               i32 outStride, i32 n) {
  return withStatus(plan, n, [&] {
    std::vector<std::complex<f64>> in(n);
    for (i64 t = 0; t < n; t++) in[t] = {inRe[t * inStride], inIm[t * inStride]};
    if (outStride == 1) return runComplexFftStages(plan, in.data(), outRe, outIm);
    std::vector<f64> re(n), im(n);
    runComplexFftStages(plan, in.data(), re.data(), im.data());
    for (i64 k = 0; k < n; k++) {
      outRe[k * outStride] = re[k];
      outIm[k * outStride] = im[k];
    }
  });
}

i32 forwardRealFft(const FftPlan& plan, const f64* in, f64* out, i32 inStride, i32 outStride, i32 n) {
  return withStatus(plan, n, [&] { runRealFftStages(plan, in, out, inStride, outStride); });
}

// The Hartley transform, which is real and its own inverse but for the scale, is the sum of the real and imaginary
// parts that a halfcomplex spectrum holds at k and n - k.
i32 inverseRealFft(const FftPlan& plan, f64* in, f64* out, i32 inStride, i32 outStride, i32 n) {
  const auto fold = [n](f64* h, i64 stride, f64 scale) {
    h[0] *= scale;
    if (n % 2 == 0) h[n / 2 * stride] *= scale;
    for (i64 k = 1; 2 * k < n; k++) {
      const f64 a = scale * h[k * stride], b = scale * h[(n - k) * stride];
      h[k * stride] = a - b;
      h[(n - k) * stride] = a + b;
    }
  };
  return withStatus(plan, n, [&] {
    fold(in, inStride, 1.0 / n);
    runRealFftStages(plan, in, out, inStride, outStride);
    fold(out, outStride, 1.0);
  });
}

void unpackHalfcomplex(std::complex<f64>* spectrum, i32 n, bool centred) {
  for (i64 k = 1; 2 * k < n; k++) {
    const std::complex bin(spectrum[k].real(), spectrum[n - k].real());
    spectrum[k] = bin;
    spectrum[n - k] = std::conj(bin);
  }
  spectrum[0].imag(0);
  if (n % 2 == 0) spectrum[n / 2].imag(0);
  if (centred) std::rotate(spectrum, spectrum + (n + 1) / 2, spectrum + n);
}

void multiplyHalfcomplex(const f64* a, const f64* b, f64* out, i32 n) {
  out[0] = a[0] * b[0];
  for (i64 k = 1; 2 * k < n; k++) {
    out[k] = a[k] * b[k] - a[n - k] * b[n - k];
    out[n - k] = a[n - k] * b[k] + a[k] * b[n - k];
  }
  if (n % 2 == 0) out[n / 2] = a[n / 2] * b[n / 2];
}

}  // namespace analysis
