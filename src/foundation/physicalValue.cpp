#include "foundation/physicalValue.h"

#include <limits>

#include "foundation/numbers.h"

namespace nOSTRALP100 {
namespace {
constexpr i64 kSmallest = std::numeric_limits<i32>::min(), kLargest = std::numeric_limits<i32>::max();

// Stops as soon as the product has left the range, so it cannot overflow.
i64 scale(i64 mantissa, i32 thousands) {
  for (; thousands > 0 && mantissa >= kSmallest && mantissa <= kLargest; --thousands) mantissa *= 1000;
  return mantissa;
}

bool isSameQuantity(tPhysicalValue a, tPhysicalValue b, tStatusProxy status) {
  if (a.unit != b.unit) return false;
  tPhysicalValue::alignExponents(a, b, status);
  return a.mantissa == b.mantissa;
}
}  // namespace

void tPhysicalValue::alignExponents(tPhysicalValue& a, tPhysicalValue& b, tStatusProxy status) {
  if (status.isFatal()) return;
  const auto fail = [&](u32 line) { status.raise(code::internalInconsistency, "tPhysicalValue", line); };
  if (a.unit != b.unit) return fail(88);
  const i32 difference = a.exponent - b.exponent;
  if (difference % 3 != 0) return fail(121);
  tPhysicalValue& larger = difference > 0 ? a : b;
  const i64 mantissa = scale(larger.mantissa, std::abs(difference) / 3);
  if (mantissa > kLargest) return fail(129);
  if (mantissa < kSmallest) return fail(137);
  larger.mantissa = static_cast<i32>(mantissa);
  a.exponent = b.exponent = std::min(a.exponent, b.exponent);
}

bool tInterval::contains(double x, double tolerance) const {
  const double from = low.toDouble(), to = high.toDouble();
  return (x > from || near(x, from, tolerance)) && (x < to || near(x, to, tolerance));
}

double tInterval::getCoverage(double x0, double x1, i32 unit, double tolerance, tStatusProxy status) const {
  if (status.isFatal() || unit != low.unit || unit != high.unit) return 0;
  if (!contains(x0, tolerance) || !contains(x1, tolerance)) return 0;
  const double width = high.toDouble() - low.toDouble();
  if (x1 < x0 || width < 0) {
    status.raise(code::internalInconsistency, "tInterval", x1 < x0 ? 205 : 133);
    return 0;
  }
  return width > 0 ? (x1 - x0) / width : 0;
}

bool isEqual(const tInterval& a, const tInterval& b, tStatusProxy status) {
  return isSameQuantity(a.low, b.low, status) && isSameQuantity(a.high, b.high, status);
}

bool isEqual(const tTaggedPhysicalValue& a, const tTaggedPhysicalValue& b, tStatusProxy status) {
  return a.kind == b.kind && isSameQuantity(a.value, b.value, status);
}
}  // namespace nOSTRALP100
