#pragma once
// Discrete Fourier transforms of a fixed length. They take their elements from in(t), all of them before they give the
// first bin to out(k, bin). V is a double or a vector of doubles that belong to different transforms. Included by
// sources that compile it for different processors, so everything here has internal linkage. All is made inline: values
// that pass a call go through memory, which costs more than the arithmetic.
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

template <class V>
struct Complex {
  V re, im;
  Complex operator+(Complex b) const { return {re + b.re, im + b.im}; }
  Complex operator-(Complex b) const { return {re - b.re, im - b.im}; }
  Complex operator*(f64 x) const { return {re * x, im * x}; }
  Complex timesMinusI() const { return {im, -re}; }
  template <class Factor>
  Complex times(Factor x, Factor y) const {
    return {re * x - im * y, re * y + im * x};
  }
};

// An odd prime length: sums and differences of the elements t and P - t halve the work.
template <int P, class V, class In, class Out>
[[gnu::always_inline]] inline void oddPrimeTransform(const In& in, const Out& out) {
  constexpr int half = P / 2;
  Complex<V> sum[half + 1], difference[half + 1];
  const Complex<V> first = in(0);
  Complex<V> total = first;
  for (int t = 1; t <= half; t++) {
    const Complex<V> a = in(t), b = in(P - t);
    sum[t] = a + b;
    difference[t] = a - b;
    total = total + sum[t];
  }
  out(0, total);
  for (int k = 1; k <= half; k++) {
    Complex<V> even = first, odd = {};
    for (int t = 1; t <= half; t++) {
      const f64 cosine = fixedRoots<P>.re[k][t], sine = fixedRoots<P>.im[k][t];
      even.re += cosine * sum[t].re;
      even.im += cosine * sum[t].im;
      odd.re -= sine * difference[t].im;
      odd.im += sine * difference[t].re;
    }
    out(k, even + odd);
    out(P - k, even - odd);
  }
}

// A product N = a * b: a transforms of length b, of every a-th element, then b transforms of length a across them.
template <int N, class V, class In, class Out>
[[gnu::always_inline]] inline void smallTransform(const In& in, const Out& out) {
  constexpr int a = N % 4 == 0 && N > 4 ? 4 : N % 2 == 0 ? 2 : N == 9 ? 3 : N;
  constexpr int b = N / a;
  if constexpr (N == 2) {
    const Complex<V> first = in(0), second = in(1);
    out(0, first + second);
    out(1, first - second);
  } else if constexpr (b == 1) {
    oddPrimeTransform<N, V>(in, out);
  } else {
    Complex<V> inner[a][b];
    for (int i = 0; i < a; i++)
      smallTransform<b, V>([&](int j) { return in(i + a * j); }, [&](int k, Complex<V> z) { inner[i][k] = z; });
    for (int j = 0; j < b; j++)
      smallTransform<a, V>(
          [&](int i) {
            const Complex<V> z = inner[i][j];
            if (i * j == 0) return z;
            if (4 * i * j == N) return z.timesMinusI();
            return z.times(fixedRoots<N>.re[i][j], fixedRoots<N>.im[i][j]);
          },
          [&](int i, Complex<V> z) { out(j + b * i, z); });
  }
}

}  // namespace
}  // namespace analysis
