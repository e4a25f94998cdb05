#include "platform/qxvdxfu/numbers.h"

#include <algorithm>
#include <numeric>

#include "platform/names.h"

namespace nQXMSAI100 {
namespace {
using tVector = std::vector<f64>;

f64 dot(const tVector& a, const tVector& b) { return std::inner_product(a.begin(), a.end(), b.begin(), 0.0); }

// (t - shift) x polynomial - factor x previous
tVector recur(const tVector& polynomial, f64 shift, const tVector& previous, f64 factor) {
  tVector next(polynomial.size() + 1);
  for (size_t k = 0; k < polynomial.size(); ++k) {
    next[k + 1] += polynomial[k];
    next[k] -= shift * polynomial[k];
  }
  for (size_t k = 0; k < previous.size(); ++k) next[k] -= factor * previous[k];
  return next;
}

// Least squares through polynomials that are orthogonal on the given points: well conditioned at any order.
tVector fit(const tVector& t, const tVector& x, u32 order) {
  tVector result(order + 1), previous, current{1};
  tVector before(t.size()), values(t.size(), 1.0);  // of the two polynomials on the points
  f64 lastNorm = 1;
  for (u32 k = 0; k <= order && k < t.size(); ++k) {
    const f64 norm = dot(values, values), weight = dot(x, values) / norm;
    for (size_t i = 0; i < current.size(); ++i) result[i] += weight * current[i];
    tVector shifted(t.size());
    std::transform(t.begin(), t.end(), values.begin(), shifted.begin(), std::multiplies<>());
    const f64 shift = dot(shifted, values) / norm, factor = k ? norm / lastNorm : 0;
    for (size_t i = 0; i < t.size(); ++i)
      before[i] = std::exchange(values[i], shifted[i] - shift * values[i] - factor * before[i]);
    previous = std::exchange(current, recur(current, shift, previous, factor));
    lastNorm = norm;
  }
  return result;
}
}  // namespace

void calculateReversePolyCoeff(const std::vector<f64>& forward, u32 count, f64 upper, f64 lower, u32 points, u32 order,
                               std::vector<f64>& out, Status& status) {
  if (status.isFatal()) return;
  tVector x(points), t(points);
  for (u32 i = 0; i < points; ++i) {
    x[i] = points == 1 ? lower : lower + (upper - lower) * i / (points - 1);
    t[i] = evaluatePolynomial(std::span(forward).first(std::min<size_t>(count, forward.size())), x[i]);
  }
  // The fit runs in a variable between -1 and 1: codes to the third power would leave no digits for the rest.
  const auto [low, high] = std::minmax_element(t.begin(), t.end());
  if (points == 0 || !(*high > *low)) return void(status.mergeCode(code::internalInconsistency));
  const f64 middle = (*low + *high) / 2, half = (*high - *low) / 2;
  for (f64& value : t) value = (value - middle) / half;

  const tVector normalized = fit(t, x, order);
  tVector result;
  for (auto c = normalized.rbegin(); c != normalized.rend(); ++c) {  // Horner with (y - middle) / half in place of t
    result = recur(result, middle, {}, 0);
    for (f64& value : result) value /= half;
    result[0] += *c;
  }
  result.resize(order + 1);
  out = std::move(result);
}

u64 f64_convertToU64(f64 value) {
  if (!(value > 0)) return 0;
  return value >= 0x1p64 ? UINT64_MAX : static_cast<u64>(value);
}
}  // namespace nQXMSAI100
