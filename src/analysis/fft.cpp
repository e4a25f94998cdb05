#include "analysis/fft.h"

#include <algorithm>

#include "platform/names.h"

namespace analysis {
namespace {

// The first stages only spread the leaves, each with its offsets in input and output. Stage 0 runs innermost, so that
// neighbours in the input are used together.
template <class Leaf>
void spreadLeaves(const FftPlan& plan, i64 s, i64 from, i64 to, const Leaf& leaf) {
  if (s < 0) return leaf(from, to);
  const FftStage& stage = plan.stages[s];
  const i64 step = plan.size / (stage.radix * stage.m);
  for (i64 j = 0; j < stage.radix; j++) spreadLeaves(plan, s - 1, from + j * step, to + j * stage.m, leaf);
}

template <class Join>
void joinPieces(const FftPlan& plan, size_t s, i64 at, const Join& join) {
  if (s + 1 >= plan.stages.size()) return;
  const FftStage& stage = plan.stages[s];
  for (i64 j = 0; j < stage.radix && s + 2 < plan.stages.size(); j++) joinPieces(plan, s + 1, at + j * stage.m, join);
  join(stage, at);
}

// Decimation in time: a leaf makes all short transforms of the last two stages in one pass, then each stage joins the
// pieces that the stages behind it have left in the output.
template <class Leaf, class Join>
void runStages(const FftPlan& plan, const Leaf& leaf, const Join& join) {
  const i64 depth = std::ssize(plan.stages);
  const FftStage& last = plan.stages.back();
  const i64 count = depth > 1 ? plan.stages[depth - 2].radix : 1, stride = plan.size / (last.radix * count);
  spreadLeaves(plan, depth - 3, 0, 0, [&](i64 from, i64 to) { leaf(last, from, to, stride, count); });
  joinPieces(plan, 0, 0, join);
}

void runRealFftStages(const FftPlan& plan, const f64* in, f64* out, i64 inStride, i64 outStride) {
  if (plan.size == 1) {
    *out = *in;
    return;
  }
  runStages(
      plan,
      [&](const FftStage& stage, i64 from, i64 to, i64 stride, i64 count) {
        stage.passes->realNoTwiddle(stage, in + from * inStride, out + to * outStride, stride * inStride, outStride,
                                    count);
      },
      [&](const FftStage& stage, i64 at) { stage.passes->realTwiddle(stage, out + at * outStride, outStride); });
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

void runComplexFftStages(const FftPlan& plan, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i64 inStride,
                         i64 outStride) {
  if (plan.size == 1) {
    *outRe = *inRe;
    *outIm = *inIm;
    return;
  }
  runStages(
      plan,
      [&](const FftStage& stage, i64 from, i64 to, i64 stride, i64 count) {
        from *= inStride;
        to *= outStride;
        stage.passes->complexNoTwiddle(stage, inRe + from, inIm + from, outRe + to, outIm + to, stride * inStride,
                                       outStride, count);
      },
      [&](const FftStage& stage, i64 at) {
        stage.passes->complexTwiddle(stage, outRe + at * outStride, outIm + at * outStride, outStride);
      });
}

i32 complexFft(const FftPlan& plan, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i32 inStride,
               i32 outStride, i32 n) {
  return withStatus(plan, n, [&] { runComplexFftStages(plan, inRe, inIm, outRe, outIm, inStride, outStride); });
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
