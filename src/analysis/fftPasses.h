#pragma once
// The passes of a stage over a whole array, written once for every radix. Z holds the columns that are transformed
// together: re[] and im[] with radix elements of the type Value, and transform(). Included by sources that compile it
// for different processors, so everything here has internal linkage.
#include "analysis/fftPlan.h"

namespace analysis {
namespace {

template <class V>
constexpr i64 lanes = sizeof(V) / sizeof(f64);

// Lane i stands at p[i * stride].
template <class V>
inline V gather(const f64* p, i64 stride) {
  if constexpr (lanes<V> == 1)
    return *p;
  else if constexpr (lanes<V> == 2)
    return V{p[0], p[stride]};
  else
    return V{p[0], p[stride], p[2 * stride], p[3 * stride]};
}

template <class V>
inline void scatter(f64* p, i64 stride, V v) {
  if constexpr (lanes<V> == 1)
    *p = v;
  else
    for (i64 i = 0; i < lanes<V>; i++) p[i * stride] = v[i];
}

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

template <class V>
inline V reverse(V v) {
  if constexpr (lanes<V> == 1)
    return v;
  else if constexpr (lanes<V> == 2)
    return __builtin_shufflevector(v, v, 1, 0);
  else
    return __builtin_shufflevector(v, v, 3, 2, 1, 0);
}

template <class Z, class V>
inline void put(Z& z, i64 t, V re, V im, V twiddleRe, V twiddleIm) {
  z.re[t] = re * twiddleRe - im * twiddleIm;
  z.im[t] = re * twiddleIm + im * twiddleRe;
}

template <class Z>
inline void complexNoTwiddle(Z& z, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i64 inStride,
                             i64 outStride, i64 count) {
  using V = typename Z::Value;
  for (i64 i = 0; i < count; i += lanes<V>) {
    const i64 j = i + lanes<V> > count ? count - lanes<V> : i;  // the last columns may repeat some
    for (i64 t = 0; t < z.radix; t++) {
      z.re[t] = gather<V>(inRe + (j + t * count) * inStride, inStride);
      z.im[t] = gather<V>(inIm + (j + t * count) * inStride, inStride);
    }
    z.transform();
    for (i64 k = 0; k < z.radix; k++) {
      scatter(outRe + (j * z.radix + k) * outStride, z.radix * outStride, z.re[k]);
      scatter(outIm + (j * z.radix + k) * outStride, z.radix * outStride, z.im[k]);
    }
  }
}

// Two real transforms make one complex transform: their spectra are its even and its odd part.
template <class Z>
inline void realNoTwiddle(Z& z, const f64* in, f64* out, i64 inStride, i64 outStride, i64 count) {
  using V = typename Z::Value;
  const i64 last = count - lanes<V>;
  for (i64 i = 0; i < count; i += 2 * lanes<V>) {
    const i64 a = i > last ? last : i, b = i + lanes<V> > last ? last : i + lanes<V>;
    for (i64 t = 0; t < z.radix; t++) {
      z.re[t] = gather<V>(in + (a + t * count) * inStride, inStride);
      z.im[t] = gather<V>(in + (b + t * count) * inStride, inStride);
    }
    z.transform();
    f64 *outA = out + a * z.radix * outStride, *outB = out + b * z.radix * outStride;
    const i64 step = z.radix * outStride;
    scatter(outA, step, z.re[0]);
    scatter(outB, step, z.im[0]);
    for (i64 k = 1; 2 * k <= z.radix; k++) {
      const i64 mirror = z.radix - k;
      scatter(outA + k * outStride, step, 0.5 * (z.re[k] + z.re[mirror]));
      scatter(outB + k * outStride, step, 0.5 * (z.im[k] + z.im[mirror]));
      if (k == mirror) break;
      scatter(outA + mirror * outStride, step, 0.5 * (z.im[k] - z.im[mirror]));
      scatter(outB + mirror * outStride, step, 0.5 * (z.re[mirror] - z.re[k]));
    }
  }
}

// Columns from j on, as many as fill whole vectors. Returns the first one left.
template <class Z>
inline i64 complexTwiddle(Z& z, const FftStage& stage, f64* dataRe, f64* dataIm, i64 stride, i64 j) {
  using V = typename Z::Value;
  const i64 m = stage.m;
  const f64 *twiddleRe = stage.twiddleRe.data() - m, *twiddleIm = stage.twiddleIm.data() - m;
  for (; j + lanes<V> <= m; j += lanes<V>) {
    z.re[0] = load<V>(dataRe + j * stride);
    z.im[0] = load<V>(dataIm + j * stride);
    for (i64 t = 1; t < z.radix; t++) {
      const i64 at = t * m + j;
      put(z, t, load<V>(dataRe + at * stride), load<V>(dataIm + at * stride), load<V>(twiddleRe + at),
          load<V>(twiddleIm + at));
    }
    z.transform();
    for (i64 q = 0; q < z.radix; q++) {
      store(dataRe + (q * m + j) * stride, z.re[q]);
      store(dataIm + (q * m + j) * stride, z.im[q]);
    }
  }
  return j;
}

// Column j of halfcomplex spectra: its imaginary parts stand in column m - j. Columns 0 and m / 2 are left out.
template <class Z>
inline i64 realTwiddlePairs(Z& z, const FftStage& stage, f64* data, i64 stride, i64 j) {
  using V = typename Z::Value;
  const i64 m = stage.m;
  const f64 *twiddleRe = stage.twiddleRe.data() - m, *twiddleIm = stage.twiddleIm.data() - m;
  for (; 2 * (j + lanes<V> - 1) < m; j += lanes<V>) {
    f64 *low = data + j * stride, *high = data + (m - j - lanes<V> + 1) * stride;
    z.re[0] = load<V>(low);
    z.im[0] = reverse(load<V>(high));
    for (i64 t = 1; t < z.radix; t++)
      put(z, t, load<V>(low + t * m * stride), reverse(load<V>(high + t * m * stride)), load<V>(twiddleRe + t * m + j),
          load<V>(twiddleIm + t * m + j));
    z.transform();
    for (i64 q = 0; q < z.radix; q++) {
      f64 *bin = low + q * m * stride, *mirror = high + (z.radix - 1 - q) * m * stride;
      const bool upper = 2 * q >= z.radix;  // stored as the conjugate of its mirror image
      store(bin, upper ? -z.im[q] : z.re[q]);
      store(mirror, reverse(upper ? z.re[q] : z.im[q]));
    }
  }
  return j;
}

// Columns 0 and m / 2 hold real values only.
template <class Z>
inline void realTwiddleEdges(Z& z, const FftStage& stage, f64* data, i64 stride) {
  const i64 m = stage.m, n = m * z.radix;
  const f64 *twiddleRe = stage.twiddleRe.data() - m, *twiddleIm = stage.twiddleIm.data() - m;
  for (i64 j = 0; j < m; j += m % 2 ? m : m / 2) {
    z.re[0] = data[j * stride];
    z.im[0] = 0;
    for (i64 t = 1; t < z.radix; t++) {
      z.re[t] = data[(t * m + j) * stride] * twiddleRe[t * m + j];
      z.im[t] = data[(t * m + j) * stride] * twiddleIm[t * m + j];
    }
    z.transform();
    data[j * stride] = z.re[0];
    if (j) data[(n - j) * stride] = z.im[0];
    for (i64 q = 1; 2 * q <= z.radix; q++) {
      const i64 bin = q * m + j;
      if (2 * bin > n) break;
      data[bin * stride] = z.re[q];
      if (2 * bin < n) data[(n - bin) * stride] = z.im[q];
    }
  }
}

}  // namespace
}  // namespace analysis
