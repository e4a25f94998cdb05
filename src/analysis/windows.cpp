/*
 * Weights a record in place by a sum of cosines. A window type selects a row of coefficients,
 * which then takes the same path as coefficients that the caller supplies.
 */
#include "analysis/windows.h"

#include "analysis/roots.h"
#include "platform/names.h"

namespace analysis {
namespace {

struct Window {
  i32 count = 0;
  std::array<f64, 7> coefficients{};
};

// The rows stand in the order of WindowType, whose value is the index. Row 10 has no enumerator
// and the count 0, so it is refused like an index past the end.
constexpr Window windows[] = {
    {1, {1.0}},
    {2, {0.5, 0.5}},
    {2, {0.54, 0.46}},
    {3, {0.42323, 0.49755, 0.07922}},
    {3, {7938.0 / 18608, 9240.0 / 18608, 1430.0 / 18608}},
    {3, {0.42, 0.5, 0.08}},
    {5, {0.215578948, 0.41663158, 0.277263158, 0.083578947, 0.006947368}},
    {4, {0.35875, 0.48829, 0.14128, 0.01168}},
    {7,
     {0.27105140069342415, 0.43329793923448606, 0.21812299954311062, 0.0659254463880309, 0.010811742098372268,
      0.0007765848252250934, 1.3887217350903198e-05}},
    {5, {0.323215218, 0.471492057, 0.17553428, 0.028497078, 0.001261367}},
    {},
    {4, {0.3635819, 0.4891775, 0.1365995, 0.0106411}},
};

}  // namespace

std::span<const f64> getWindowCoefficients(WindowType type) {
  const auto index = static_cast<u32>(type);
  if (index >= std::size(windows)) return {};
  return std::span(windows[index].coefficients).first(windows[index].count);
}

i32 applyWindowByType(f64* x, i32 n, WindowType type, bool normalise) {
  if (n < 1) return code::analysisLengthTooSmall;
  const auto coefficients = getWindowCoefficients(type);
  if (coefficients.empty()) return code::analysisSelectorOutOfRange;
  return applyCosineSumWindow(x, n, coefficients, normalise);
}

i32 applyCosineSumWindow(f64* x, i32 n, std::span<const f64> coefficients, bool normalise) {
  if (n < 1 || coefficients.empty()) return code::analysisLengthTooSmall;
  if (n == 1) return 0;
  // The cosine terms average to 0 if n exceeds their number, which leaves coefficients[0] as the
  // mean.
  const f64 scale = normalise ? 1 / coefficients[0] : 1;
  try {
    const Roots roots(n);
    // The window is symmetric. With n = 8, k runs from 0 to 4: samples 1, 2 and 3 share their
    // weights with 7, 6 and 5, while 0 and 4 have no partner.
    for (i64 k = 0; 2 * k <= n; k++) {
      // Clenshaw's sum of the multiples of one angle; the alternating signs are those of its negative cosine.
      const f64 cosine = -roots(k).real();
      f64 sum = 0, previous = 0;
      // Hanning at k = 0 has the cosine -1: sum becomes 0.5, previous stays 0, and the weight is
      // 0.5 - 0.5 = 0.
      for (size_t j = coefficients.size() - 1; j > 0; j--)
        previous = std::exchange(sum, coefficients[j] + 2 * cosine * sum - previous);
      const f64 weight = scale * (coefficients[0] + cosine * sum - previous);
      x[k] *= weight;
      if (k > 0 && 2 * k < n) x[n - k] *= weight;
    }
    return 0;
  } catch (const std::bad_alloc&) {
    return code::analysisOutOfMemory;
  }
}

}  // namespace analysis
