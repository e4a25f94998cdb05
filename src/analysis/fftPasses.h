#pragma once
// The passes of a stage over a whole array, written once for every radix. Columns holds those that are transformed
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

template <class Columns>
void complexNoTwiddle(const FftStage& stage, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i64 inStride,
                      i64 outStride, i64 count) {
  using V = typename Columns::Value;
  Columns z(stage);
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
template <class Columns>
void realNoTwiddle(const FftStage& stage, const f64* in, f64* out, i64 inStride, i64 outStride, i64 count) {
  using V = typename Columns::Value;
  Columns z(stage);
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

// Element t of the columns from j on, turned by its twiddle factors.
template <class Columns, class V>
inline void put(Columns& z, const FftStage& stage, i64 t, i64 j, V re, V im) {
  if (t == 0) {
    z.re[0] = re;
    z.im[0] = im;
    return;
  }
  const i64 at = (t - 1) * stage.m + j;
  const V twiddleRe = load<V>(&stage.twiddleRe[at]), twiddleIm = load<V>(&stage.twiddleIm[at]);
  z.re[t] = re * twiddleRe - im * twiddleIm;
  z.im[t] = re * twiddleIm + im * twiddleRe;
}

// Columns from j on, as many as fill whole vectors. Returns the first one left.
template <class Columns>
i64 complexTwiddleColumns(const FftStage& stage, f64* dataRe, f64* dataIm, i64 stride, i64 j) {
  using V = typename Columns::Value;
  Columns z(stage);
  const i64 step = stage.m * stride;
  for (; j + lanes<V> <= stage.m; j += lanes<V>) {
    f64 *re = dataRe + j * stride, *im = dataIm + j * stride;
    for (i64 t = 0; t < z.radix; t++) put(z, stage, t, j, load<V>(re + t * step), load<V>(im + t * step));
    z.transform();
    for (i64 q = 0; q < z.radix; q++) {
      store(re + q * step, z.re[q]);
      store(im + q * step, z.im[q]);
    }
  }
  return j;
}

// The same for halfcomplex spectra: column m - j holds the imaginary parts of column j. Columns 0 and m / 2 are left
// out.
template <class Columns>
i64 realTwiddlePairs(const FftStage& stage, f64* data, i64 stride, i64 j) {
  using V = typename Columns::Value;
  Columns z(stage);
  const i64 step = stage.m * stride;
  for (; 2 * (j + lanes<V> - 1) < stage.m; j += lanes<V>) {
    f64 *low = data + j * stride, *high = data + (stage.m - j - lanes<V> + 1) * stride;
    for (i64 t = 0; t < z.radix; t++) put(z, stage, t, j, load<V>(low + t * step), reverse(load<V>(high + t * step)));
    z.transform();
    for (i64 q = 0; q < z.radix; q++) {
      const bool upper = 2 * q >= z.radix;  // stored as the conjugate of its mirror image
      store(low + q * step, upper ? -z.im[q] : z.re[q]);
      store(high + (z.radix - 1 - q) * step, reverse(upper ? z.re[q] : z.im[q]));
    }
  }
  return j;
}

// Columns 0 and m / 2 hold real values only.
template <class Columns>
void realTwiddleEdges(const FftStage& stage, f64* data, i64 stride) {
  Columns z(stage);
  const i64 m = stage.m, n = m * z.radix;
  for (i64 j = 0; j < m; j += m % 2 ? m : m / 2) {
    for (i64 t = 0; t < z.radix; t++) put(z, stage, t, j, data[(t * m + j) * stride], 0.0);
    z.transform();
    for (i64 q = 0, bin = j; 2 * bin <= n; q++, bin += m) {
      data[bin * stride] = z.re[q];
      if (bin > 0 && 2 * bin < n) data[(n - bin) * stride] = z.im[q];
    }
  }
}

// Wide takes as many columns as its vectors hold, Single what remains.
template <class Wide, class Single = Wide>
constexpr FftPasses makePasses() {
  constexpr i64 width = lanes<typename Wide::Value>;
  return {
      .realNoTwiddle =
          [](const FftStage& stage, const f64* in, f64* out, i64 inStride, i64 outStride, i64 count) {
            const auto pass = count < width ? realNoTwiddle<Single> : realNoTwiddle<Wide>;
            pass(stage, in, out, inStride, outStride, count);
          },
      .complexNoTwiddle =
          [](const FftStage& stage, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i64 inStride,
             i64 outStride, i64 count) {
            const auto pass = count < width ? complexNoTwiddle<Single> : complexNoTwiddle<Wide>;
            pass(stage, inRe, inIm, outRe, outIm, inStride, outStride, count);
          },
      .realTwiddle =
          [](const FftStage& stage, f64* data, i64 stride) {
            const i64 j = stride == 1 ? realTwiddlePairs<Wide>(stage, data, stride, 1) : 1;
            realTwiddlePairs<Single>(stage, data, stride, j);
            realTwiddleEdges<Single>(stage, data, stride);
          },
      .complexTwiddle =
          [](const FftStage& stage, f64* dataRe, f64* dataIm, i64 stride) {
            const i64 j = stride == 1 ? complexTwiddleColumns<Wide>(stage, dataRe, dataIm, stride, 0) : 0;
            complexTwiddleColumns<Single>(stage, dataRe, dataIm, stride, j);
          },
  };
}

}  // namespace
}  // namespace analysis
