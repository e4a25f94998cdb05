#pragma once
// Roots of unity of a run-time order, each the product of two that are exact to the last place.
#include <cmath>
#include <complex>

#include "platform/types.h"

namespace analysis {

class Roots {
 public:
  explicit Roots(i64 n) : shift(std::bit_width(static_cast<u64>(n)) / 2) {
    const auto root = [n](i64 k) {
      const long double angle = -6.283185307179586476925286766559L * static_cast<long double>(k) / n;
      return std::complex(static_cast<f64>(std::cos(angle)), static_cast<f64>(std::sin(angle)));
    };
    for (i64 k = 0; k < i64{1} << shift; k++) fine.push_back(root(k));
    for (i64 k = 0; k < n; k += i64{1} << shift) coarse.push_back(root(k));
  }
  // exp(-2 pi i k / n) for 0 <= k < n.
  std::complex<f64> operator()(i64 k) const {
    const auto a = coarse[k >> shift], b = fine[k & ((i64{1} << shift) - 1)];
    return {a.real() * b.real() - a.imag() * b.imag(), a.real() * b.imag() + a.imag() * b.real()};
  }

 private:
  i32 shift;
  std::vector<std::complex<f64>> fine, coarse;
};

}  // namespace analysis
