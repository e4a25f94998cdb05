#pragma once
// Codelets: the passes of every radix that has a transform of its own. Compiled once for each kind of processor.
#include "analysis/fftPasses.h"
#include "analysis/smallTransforms.h"

namespace analysis {
namespace {

using Vector [[gnu::vector_size(VECTOR_BYTES)]] = f64;

template <int R, class V>
struct Columns {
  using Value = V;
  static constexpr i64 radix = R;
  V re[R], im[R];
  void transform() {
    if constexpr (R > 10)
      transformApart();
    else
      ::analysis::transform<R>(re, im);
  }
  [[gnu::noinline]] void transformApart() { ::analysis::transform<R>(re, im); }
};

template <int R>
struct CodeletPasses {
  static void realLeaf(const FftStage&, const f64* in, f64* out, i64 inStride, i64 outStride, i64 count) {
    Columns<R, Vector> wide;
    Columns<R, f64> single;
    if (count >= lanes<Vector>)
      realNoTwiddle(wide, in, out, inStride, outStride, count);
    else
      realNoTwiddle(single, in, out, inStride, outStride, count);
  }
  static void complexLeaf(const FftStage&, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i64 inStride,
                          i64 outStride, i64 count) {
    Columns<R, Vector> wide;
    Columns<R, f64> single;
    if (count >= lanes<Vector>)
      complexNoTwiddle(wide, inRe, inIm, outRe, outIm, inStride, outStride, count);
    else
      complexNoTwiddle(single, inRe, inIm, outRe, outIm, inStride, outStride, count);
  }
  static void realStep(const FftStage& stage, f64* data, i64 stride) {
    Columns<R, Vector> wide;
    Columns<R, f64> single;
    const i64 j = stride == 1 ? realTwiddlePairs(wide, stage, data, 1, 1) : 1;
    realTwiddlePairs(single, stage, data, stride, j);
    realTwiddleEdges(single, stage, data, stride);
  }
  static void complexStep(const FftStage& stage, f64* dataRe, f64* dataIm, i64 stride) {
    Columns<R, Vector> wide;
    Columns<R, f64> single;
    const i64 j = stride == 1 ? complexTwiddle(wide, stage, dataRe, dataIm, 1, 0) : 0;
    complexTwiddle(single, stage, dataRe, dataIm, stride, j);
  }
};

template <int... radices>
constexpr CodeletTable makeCodelets() {
  CodeletTable table;
  ((table[radices] = {CodeletPasses<radices>::realLeaf, CodeletPasses<radices>::complexLeaf,
                      CodeletPasses<radices>::realStep, CodeletPasses<radices>::complexStep}),
   ...);
  return table;
}

constexpr CodeletTable codelets =
    makeCodelets<2, 3, 4, 5, 7, 8, 9, 10, 11, 13, 14, 16, 17, 18, 19, 23, 29, 31, 32, 37, 41, 43, 47>();

}  // namespace
}  // namespace analysis
