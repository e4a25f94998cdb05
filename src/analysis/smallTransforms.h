#pragma once
// Discrete Fourier transforms of a fixed length on local arrays, in place and in natural order. V is a double or a
// vector of doubles that belong to different transforms. Included by sources that compile it for different
// processors, so everything here has internal linkage.
#include "platform/types.h"

namespace analysis {
namespace {

// exp(-2 pi i j k / N) at [j][k], rounded once.
template <int N>
struct FixedRoots {
  static constexpr int size = N / 2 + 1;
  f64 re[size][size], im[size][size];
  constexpr FixedRoots() : re(), im() {
    for (int j = 0; j < size; j++) {
      for (int k = 0; k < size; k++) {
        const long double angle = 6.283185307179586476925286766559L * (j * k % N) / N;
        re[j][k] = static_cast<f64>(__builtin_cosl(angle));
        im[j][k] = static_cast<f64>(-__builtin_sinl(angle));
      }
    }
  }
};

template <int N>
constexpr FixedRoots<N> fixedRoots;

// An odd prime length: sums and differences of the elements t and P - t halve the work.
template <int P, class V>
inline void oddPrimeTransform(V* re, V* im) {
  constexpr int half = P / 2;
  V sumRe[half + 1], sumIm[half + 1], differenceRe[half + 1], differenceIm[half + 1];
  const V firstRe = re[0], firstIm = im[0];
  for (int t = 1; t <= half; t++) {
    sumRe[t] = re[t] + re[P - t];
    sumIm[t] = im[t] + im[P - t];
    differenceRe[t] = re[t] - re[P - t];
    differenceIm[t] = im[t] - im[P - t];
    re[0] += sumRe[t];
    im[0] += sumIm[t];
  }
  for (int k = 1; k <= half; k++) {
    V evenRe = firstRe, evenIm = firstIm, oddRe = {}, oddIm = {};
    for (int t = 1; t <= half; t++) {
      const f64 cosine = fixedRoots<P>.re[k][t], sine = fixedRoots<P>.im[k][t];
      evenRe += cosine * sumRe[t];
      evenIm += cosine * sumIm[t];
      oddRe -= sine * differenceIm[t];
      oddIm += sine * differenceRe[t];
    }
    re[k] = evenRe + oddRe;
    im[k] = evenIm + oddIm;
    re[P - k] = evenRe - oddRe;
    im[P - k] = evenIm - oddIm;
  }
}

// A product N = a * b: a transforms of length b, of every a-th element, then b transforms of length a across them.
template <int N, class V>
inline void smallTransform(V* re, V* im) {
  constexpr int a = N % 4 == 0 && N > 4 ? 4 : N % 2 == 0 ? 2 : N == 9 ? 3 : N;
  constexpr int b = N / a;
  if constexpr (N == 2) {
    const V secondRe = re[1], secondIm = im[1];
    re[1] = re[0] - secondRe;
    im[1] = im[0] - secondIm;
    re[0] += secondRe;
    im[0] += secondIm;
  } else if constexpr (b == 1) {
    oddPrimeTransform<N>(re, im);
  } else {
    V innerRe[N], innerIm[N];
    for (int i = 0; i < a; i++) {
      for (int j = 0; j < b; j++) {
        innerRe[i * b + j] = re[i + a * j];
        innerIm[i * b + j] = im[i + a * j];
      }
      smallTransform<b>(innerRe + i * b, innerIm + i * b);
    }
    for (int j = 0; j < b; j++) {
      V outerRe[a], outerIm[a];
      for (int i = 0; i < a; i++) {
        const V x = innerRe[i * b + j], y = innerIm[i * b + j];
        const f64 cosine = fixedRoots<N>.re[i][j], sine = fixedRoots<N>.im[i][j];
        outerRe[i] = i * j == 0 ? x : 4 * i * j == N ? y : x * cosine - y * sine;
        outerIm[i] = i * j == 0 ? y : 4 * i * j == N ? -x : x * sine + y * cosine;
      }
      smallTransform<a>(outerRe, outerIm);
      for (int i = 0; i < a; i++) {
        re[j + b * i] = outerRe[i];
        im[j + b * i] = outerIm[i];
      }
    }
  }
}

}  // namespace
}  // namespace analysis
