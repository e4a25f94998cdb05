#pragma once
// Discrete Fourier transforms of a fixed length on local arrays, in place and in natural order. V is a double or a
// vector of doubles that belong to different transforms. Included by sources that compile it for different
// processors, so everything here has internal linkage.
#include "platform/types.h"

namespace analysis {
namespace {

// exp(-2 pi i k / n), rounded once.
struct Root {
  f64 re, im;
  constexpr Root(long k, long n)
      : re(static_cast<f64>(__builtin_cosl(6.283185307179586476925286766559L * k / n))),
        im(static_cast<f64>(-__builtin_sinl(6.283185307179586476925286766559L * k / n))) {}
};

template <int N, class F>
[[gnu::always_inline]] inline void repeat(const F& f) {
  [&]<int... i>(std::integer_sequence<int, i...>) __attribute__((always_inline)) {
    (f(std::integral_constant<int, i>{}), ...);
  }
  (std::make_integer_sequence<int, N>{});
}

template <int P>
struct OddRoots {
  f64 re[P / 2][P / 2], im[P / 2][P / 2];
  constexpr OddRoots() : re(), im() {
    for (int k = 1; k <= P / 2; k++) {
      for (int t = 1; t <= P / 2; t++) {
        const Root root(k * t % P, P);
        re[k - 1][t - 1] = root.re;
        im[k - 1][t - 1] = root.im;
      }
    }
  }
};

// An odd prime length: sums and differences of the elements t and P - t halve the work.
template <int P, class V>
inline void oddTransform(V* re, V* im) {
  constexpr int half = P / 2;
  static constexpr OddRoots<P> roots;
  V sumRe[half], sumIm[half], differenceRe[half], differenceIm[half];
  const V firstRe = re[0], firstIm = im[0];
#pragma GCC unroll 8
  for (int t = 0; t < half; t++) {
    sumRe[t] = re[t + 1] + re[P - 1 - t];
    sumIm[t] = im[t + 1] + im[P - 1 - t];
    differenceRe[t] = re[t + 1] - re[P - 1 - t];
    differenceIm[t] = im[t + 1] - im[P - 1 - t];
    re[0] += sumRe[t];
    im[0] += sumIm[t];
  }
#pragma GCC unroll 8
  for (int k = 0; k < half; k++) {
    V evenRe = firstRe, evenIm = firstIm, oddRe = {}, oddIm = {};
#pragma GCC unroll 32
    for (int t = 0; t < half; t++) {
      evenRe += roots.re[k][t] * sumRe[t];
      evenIm += roots.re[k][t] * sumIm[t];
      oddRe -= roots.im[k][t] * differenceIm[t];
      oddIm += roots.im[k][t] * differenceRe[t];
    }
    re[k + 1] = evenRe + oddRe;
    im[k + 1] = evenIm + oddIm;
    re[P - 1 - k] = evenRe - oddRe;
    im[P - 1 - k] = evenIm - oddIm;
  }
}

template <int K, int N, class V>
[[gnu::always_inline]] inline void rotate(V& re, V& im) {
  constexpr Root root(K, N);
  const V oldRe = re;
  if constexpr (K == 0)
    return;
  else if constexpr (4 * K == N) {
    re = im;
    im = -oldRe;
  } else {
    re = oldRe * root.re - im * root.im;
    im = oldRe * root.im + im * root.re;
  }
}

template <int N, class V>
inline void transform(V* re, V* im) {
  constexpr int a = N % 4 == 0 && N > 4 ? 4 : N % 2 == 0 ? 2 : N == 9 ? 3 : N;
  constexpr int b = N / a;
  if constexpr (N == 2) {
    const V secondRe = re[1], secondIm = im[1];
    re[1] = re[0] - secondRe;
    im[1] = im[0] - secondIm;
    re[0] += secondRe;
    im[0] += secondIm;
  } else if constexpr (b == 1) {
    oddTransform<N>(re, im);
  } else {
    V innerRe[N], innerIm[N];  // a transforms of length b, of every a-th element
    repeat<a>([&](auto i) __attribute__((always_inline)) {
      repeat<b>([&](auto j) __attribute__((always_inline)) {
        innerRe[i * b + j] = re[i + a * j];
        innerIm[i * b + j] = im[i + a * j];
      });
      transform<b>(innerRe + i * b, innerIm + i * b);
    });
    repeat<b>([&](auto j) __attribute__((always_inline)) {
      V outerRe[a], outerIm[a];
      repeat<a>([&](auto i) __attribute__((always_inline)) {
        outerRe[i] = innerRe[i * b + j];
        outerIm[i] = innerIm[i * b + j];
        rotate<i * j, N>(outerRe[i], outerIm[i]);
      });
      transform<a>(outerRe, outerIm);
      repeat<a>([&](auto i) __attribute__((always_inline)) {
        re[j + b * i] = outerRe[i];
        im[j + b * i] = outerIm[i];
      });
    });
  }
}

}  // namespace
}  // namespace analysis
