// Decimal numbers with units, and intervals of them.
#include <gtest/gtest.h>

#include "foundation/physicalValue.h"

namespace {
// Checks decimal values held as mantissa, exponent and unit: bringing two of them to a common
// exponent, comparing them as quantities, and using them as interval bounds. Expected failures are
// told apart by the line number left in the status, since several share one code.
constexpr i16 V = 1, A = 2;
constexpr tInterval tenVolts{{-10, 0, V}, {10, 0, V}};
}  // namespace

TEST(PhysicalValue, AlignsToTheSmallerExponent) {
  const struct {
    tPhysicalValue a, b;
    // Each step down in exponent multiplies the mantissa by ten, so 5 at -3 becomes 5000 at -6.
    // Refused are unequal units (88), an exponent difference of 1 (121), and mantissas that would
    // leave 32 bits upwards (129) or downwards (137). Zero can be scaled any distance.
    u32 line;  // 0: aligned
    i32 mantissaA, mantissaB;
    i16 exponent;
  } cases[]{
      {{5, -3, V}, {5000, -6, V}, 0, 5000, 5000, -6},
      {{5000, -6, V}, {5, -3, V}, 0, 5000, 5000, -6},
      {{-2, 6, V}, {7, 0, V}, 0, -2000000, 7, 0},
      {{0, 6, V}, {1, -15, V}, 0, 0, 1, -15},
      {{1, 0, V}, {1, 0, A}, 88, 0, 0, 0},
      {{1, 0, V}, {1, -1, V}, 121, 0, 0, 0},
      {{3000000, 0, V}, {1, -6, V}, 129, 0, 0, 0},
      {{1, -6, V}, {-3000000, 0, V}, 137, 0, 0, 0},
      {{2147483647, 32766, V}, {1, -32766, V}, 129, 0, 0, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    tPhysicalValue a = c.a, b = c.b;
    Status status;
    tPhysicalValue::alignExponents(a, b, status);
    EXPECT_EQ(status.getLine(), c.line);
    EXPECT_EQ(status.code, c.line ? code::internalInconsistency : 0);
    // A refused alignment must leave both values as they were.
    EXPECT_EQ(a.mantissa, c.line ? c.a.mantissa : c.mantissaA);
    EXPECT_EQ(b.mantissa, c.line ? c.b.mantissa : c.mantissaB);
    EXPECT_EQ(a.exponent, c.line ? c.a.exponent : c.exponent);
  }
}

TEST(PhysicalValue, EqualQuantities) {
  Status status;
  EXPECT_TRUE(isEqual(tenVolts, tInterval{{-10000, -3, V}, {10, 0, V}}, status));
  EXPECT_FALSE(isEqual(tenVolts, tInterval{{-10, 0, V}, {10, -3, V}}, status));
  // Unlike alignment, comparing different units is no error: the answer is false and the status
  // stays 0.
  EXPECT_FALSE(isEqual(tenVolts, tInterval{{-10, 0, A}, {10, 0, A}}, status));
  EXPECT_TRUE(isEqual(tTaggedPhysicalValue{1, {10, -3, A}}, tTaggedPhysicalValue{1, {10000, -6, A}}, status));
  EXPECT_FALSE(isEqual(tTaggedPhysicalValue{1, {0, 0, A}}, tTaggedPhysicalValue{3, {0, 0, A}}, status));
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ((tPhysicalValue{80, -3, V}.toDouble()), 80 * 0.001);
}

TEST(Interval, ContainsWithTolerance) {
  EXPECT_TRUE(tenVolts.contains(10, 0));
  // The value lies 5e-8 above the bound, less than the tolerance of 1e-7.
  EXPECT_TRUE(tenVolts.contains(10.00000005, 1e-7));
  EXPECT_FALSE(tenVolts.contains(10.5, 0.5));  // the tolerance itself is outside
  EXPECT_FALSE(tenVolts.contains(-11, 0.5));
  EXPECT_FALSE(tenVolts.contains(std::numeric_limits<double>::quiet_NaN(), 1));
}

TEST(Interval, Coverage) {
  const tInterval point{{1, 0, V}, {1, 0, V}}, reversed{{1, 0, V}, {-1, 0, V}};
  const struct {
    tInterval interval;
    double from, to, tolerance;
    i32 unit;
    // The share of the interval that the range takes up: 0 to 5 of a width of 20 is 0.25. Another
    // unit, a range reaching outside, or an interval without width gives 0 without an error,
    // whereas a reversed range or interval is reported.
    double coverage;
    u32 line;
  } cases[]{
      {tenVolts, 0, 5, 0, V, 0.25, 0}, {tenVolts, 0, 5, 0, A, 0, 0}, {tenVolts, 5, 0, 0, V, 0, 205},
      {tenVolts, 0, 12, 0, V, 0, 0},   {point, 1, 1, 0, V, 0, 0},    {reversed, 0, 0, 5, V, 0, 133},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    tStatus status;
    EXPECT_EQ(c.interval.getCoverage(c.from, c.to, c.unit, c.tolerance, status), c.coverage);
    EXPECT_EQ(status.line, c.line);
  }
}
