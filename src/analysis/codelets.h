#pragma once
// The passes of every radix that has a transform of its own.
#include "analysis/fftPasses.h"

namespace analysis {
namespace {

template <int R, class V>
struct CodeletColumns {
  using Value = V;
  static constexpr i64 radix = R;
  explicit CodeletColumns(const FftStage&) {}
  template <class In, class Out>
  [[gnu::always_inline]] void transform(const In& in, const Out& out) {
    smallTransform<R, V>(in, out);
  }
};

template <class Vector, int... radices>
constexpr CodeletTable makeCodelets() {
  CodeletTable table;
  ((table[radices] = makePasses<CodeletColumns<radices, Vector>, CodeletColumns<radices, f64>>()), ...);
  return table;
}

template <class Vector>
constexpr CodeletTable codelets =
    makeCodelets<Vector, 2, 3, 4, 5, 7, 8, 9, 10, 11, 13, 14, 16, 17, 18, 19, 23, 29, 31, 32, 37, 41, 43, 47>();

}  // namespace
}  // namespace analysis
