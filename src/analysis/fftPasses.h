#pragma once
// The passes of a stage over a whole array, written once for every radix. Columns transforms as many columns together
// as its Value has lanes. Included by sources that compile it for different processors, so everything here has internal
// linkage.
#include <algorithm>

#include "analysis/fftPlan.h"
#include "analysis/smallTransforms.h"

namespace analysis {
namespace {

template <class V>
constexpr i64 lanes = sizeof(V) / sizeof(f64);

template <class V>
inline V load(const f64* p) {
  V v;
  __builtin_memcpy(&v, p, sizeof(V));
  return v;
}

template <class V>
inline void store(f64* p, V v) {
  __builtin_memcpy(p, &v, sizeof(V));
}

// From pairs of real and imaginary part.
template <class V>
inline Complex<V> loadPairs(const f64* p) {
  const V a = load<V>(p), b = load<V>(p + lanes<V>);
  if constexpr (lanes<V> == 1)
    return {a, b};
  else if constexpr (lanes<V> == 2)
    return {__builtin_shufflevector(a, b, 0, 2), __builtin_shufflevector(a, b, 1, 3)};
  else
    return {__builtin_shufflevector(a, b, 0, 2, 4, 6), __builtin_shufflevector(a, b, 1, 3, 5, 7)};
}

template <class V>
inline V reverse(V v) {
  if constexpr (lanes<V> == 1)
    return v;
  else if constexpr (lanes<V> == 2)
    return __builtin_shufflevector(v, v, 1, 0);
  else
    return __builtin_shufflevector(v, v, 3, 2, 1, 0);
}

// Lane j of vector i changes places with lane i of vector j.
template <class V>
inline void transpose(V* v) {
  if constexpr (lanes<V> == 2) {
    const V a = v[0], b = v[1];
    v[0] = __builtin_shufflevector(a, b, 0, 2);
    v[1] = __builtin_shufflevector(a, b, 1, 3);
  } else if constexpr (lanes<V> == 4) {
    const V a = __builtin_shufflevector(v[0], v[1], 0, 4, 2, 6), b = __builtin_shufflevector(v[0], v[1], 1, 5, 3, 7);
    const V c = __builtin_shufflevector(v[2], v[3], 0, 4, 2, 6), d = __builtin_shufflevector(v[2], v[3], 1, 5, 3, 7);
    v[0] = __builtin_shufflevector(a, c, 0, 1, 4, 5);
    v[1] = __builtin_shufflevector(b, d, 0, 1, 4, 5);
    v[2] = __builtin_shufflevector(a, c, 2, 3, 6, 7);
    v[3] = __builtin_shufflevector(b, d, 2, 3, 6, 7);
  }
}

// Each lane holds a spectrum, which goes to its own place.
template <class V, size_t length>
inline void storeSpectra(V (&spectra)[length], f64* out, const i32* places, i64 placeStep) {
  constexpr i64 whole = length - length % lanes<V>;
  for (i64 k = 0; k < whole; k += lanes<V>) {
    transpose(spectra + k);
    for (i64 i = 0; i < lanes<V>; i++) store(out + places[i * placeStep] + k, spectra[k + i]);
  }
  for (size_t k = whole; k < length; k++)
    for (i64 i = 0; i < lanes<V>; i++) out[places[i * placeStep] + k] = spectra[k][i];
}

template <class Columns>
void transformLeaves(const FftStage& stage, const f64* in, i64 count, f64* outRe, f64* outIm, const i32* places,
                     i64 placeStep) {
  using V = typename Columns::Value;
  Columns columns(stage);
  for (i64 i = 0; i < count; i += lanes<V>) {
    const i64 j = std::min(i, count - lanes<V>);  // the last ones may repeat some
    const i32* to = places + j * placeStep;
    const auto element = [&](i64 t) { return loadPairs<V>(in + 2 * (j + t * count)); };
    if constexpr (lanes<V> == 1) {
      columns.transform(element, [&](i64 k, Complex<V> bin) {
        outRe[*to + k] = bin.re;
        outIm[*to + k] = bin.im;
      });
    } else {
      V re[Columns::radix], im[Columns::radix];
      columns.transform(element, [&](i64 k, Complex<V> bin) {
        re[k] = bin.re;
        im[k] = bin.im;
      });
      storeSpectra(re, outRe, to, placeStep);
      storeSpectra(im, outIm, to, placeStep);
    }
  }
}

// Columns from j on, as many as fill whole vectors. Returns the first one left.
template <class Columns>
i64 joinColumns(const FftStage& stage, f64* re, f64* im, i64 j) {
  using V = typename Columns::Value;
  Columns columns(stage);
  for (; j + lanes<V> <= stage.m; j += lanes<V>)
    columns.transform(
        [&](i64 t) {
          const i64 at = j + t * stage.m;
          const Complex<V> z{load<V>(re + at), load<V>(im + at)};
          if (t == 0) return z;
          return z.times(load<V>(&stage.twiddleRe[at - stage.m]), load<V>(&stage.twiddleIm[at - stage.m]));
        },
        [&](i64 k, Complex<V> bin) {
          store(re + j + k * stage.m, bin.re);
          store(im + j + k * stage.m, bin.im);
        });
  return j;
}

// Bins from k on with their mirror images, as many as fill whole vectors. Returns the first one left.
template <class V>
i64 joinMirrored(const FftStage& stage, f64* data, i64 k) {
  for (; 2 * (k + lanes<V> - 1) < stage.m; k += lanes<V>) {
    f64 *low = data + k, *high = data + stage.m - k - lanes<V> + 1;
    const Complex<V> z{load<V>(low), load<V>(low + stage.m)};
    const Complex<V> mirror{reverse(load<V>(high)), -reverse(load<V>(high + stage.m))};
    const Complex<V> even = (z + mirror) * 0.5, odd = (z - mirror).timesMinusI() * 0.5;
    const Complex<V> turned = odd.times(load<V>(&stage.twiddleRe[k]), load<V>(&stage.twiddleIm[k]));
    const Complex<V> bin = even + turned, opposite = even - turned;
    store(low, bin.re);
    store(high + stage.m, reverse(bin.im));
    store(high, reverse(opposite.re));
    store(low + stage.m, -opposite.im);
  }
  return k;
}

template <class V>
void joinEvenAndOdd(const FftStage& stage, f64* data) {
  const i64 m = stage.m;
  const f64 even = data[0], odd = data[m];
  data[0] = even + odd;
  data[m] = even - odd;
  if (m % 2 == 0) data[m + m / 2] *= -1;
  joinMirrored<f64>(stage, data, joinMirrored<V>(stage, data, 1));
}

// Wide takes as many columns as its vectors hold, Single what remains.
template <class Wide, class Single = Wide>
constexpr FftPasses makePasses() {
  return {
      .transformLeaves =
          [](const FftStage& stage, const f64* in, i64 count, f64* outRe, f64* outIm, const i32* places,
             i64 placeStep) {
            const auto pass = count < lanes<typename Wide::Value> ? transformLeaves<Single> : transformLeaves<Wide>;
            pass(stage, in, count, outRe, outIm, places, placeStep);
          },
      .join = [](const FftStage& stage, f64* re,
                 f64* im) { joinColumns<Single>(stage, re, im, joinColumns<Wide>(stage, re, im, 0)); },
      .joinEvenAndOdd = joinEvenAndOdd<typename Wide::Value>,
  };
}

}  // namespace
}  // namespace analysis
