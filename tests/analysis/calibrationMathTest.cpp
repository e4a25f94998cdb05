// What calibrations compute from records: levels, spectra, tones and fits.
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "analysis/fits.h"
#include "analysis/levels.h"
#include "analysis/phase.h"
#include "analysis/powerSpectrum.h"
#include "platform/names.h"

namespace analysis {
namespace {
using Values = std::vector<f64>;

// The cycles are counted over the whole record, not per second: sine(1000, 10) has a period of 100
// samples. The phase is in radians.
Values sine(i32 n, f64 cycles, f64 phase = 0) {
  Values x(n);
  for (i32 k = 0; k < n; k++) x[k] = std::sin(2 * std::numbers::pi * cycles * k / n + phase);
  return x;
}

TEST(Levels, ASteadyLevelHasNoAlternatingPart) {
  // The mean of the squares is (9 + 16) / 2 = 12.5. For {1, 3} below, the mean 2 is taken off
  // first, which leaves -1 and 1.
  EXPECT_DOUBLE_EQ(std::sqrt(12.5), computeRms(Values{3, 4}));
  EXPECT_EQ(0, computeRms({}));
  EXPECT_DOUBLE_EQ(1, computeAcRms(Values{1, 3}));
  for (f64 level = 0.1; level < 1; level += 0.01)
    EXPECT_LT(computeAcRms(Values(1000, level)), 1e-6);  // not a number fails
}

TEST(PowerSpectrum, HasTwoEqualHalves) {
  Values x = sine(64, 5, 0.4);
  ASSERT_EQ(0, computePowerSpectrum(x));
  // The amplitude 1 has a mean square of 0.5, shared equally by bins 5 and 59. The spectrum
  // replaces the samples in x.
  EXPECT_NEAR(0.25, x[5], 1e-12);
  for (i32 k = 1; k < 64; k++) EXPECT_EQ(x[k], x[64 - k]);
  Values one{3};
  ASSERT_EQ(0, computePowerSpectrum(one));
  EXPECT_EQ(Values{9}, one);
  Values odd{1, 2, 3};
  // A length of 3 is refused before anything in the buffer changes.
  EXPECT_EQ(code::transformLengthMismatch, computePowerSpectrum(odd));
  EXPECT_EQ((Values{1, 2, 3}), odd);
  EXPECT_NE(0, computePowerSpectrum({}));
}

// The expected values include the small bias of the estimate: 10.5 cycles give 10.50005. The
// tolerance is narrower than that bias, so another way of interpolating would fail.
TEST(PowerSpectrum, PlacesATone) {
  for (const auto& [cycles, expected] :
       {std::pair{10.5, 10.50005}, {10.3, 10.30004}, {20.25, 20.24998}, {10.0, 10.0}}) {
    SCOPED_TRACE(cycles);
    f64 frequency = 0;
    ASSERT_EQ(0, findStrongestTone(sine(64, cycles, 0.3), 64, frequency));
    EXPECT_NEAR(expected, frequency, 6e-6);
  }
  f64 frequency = 7;
  EXPECT_NE(0, findStrongestTone(Values(2), 64, frequency));
  EXPECT_NE(0, findStrongestTone(Values(63), 64, frequency));
  EXPECT_EQ(7, frequency);
}

TEST(Fits, GoThroughThePoints) {
  const Line line = fitLine(Values{0, 1, 2}, Values{0, 1, 1});
  EXPECT_DOUBLE_EQ(0.5, line.slope);
  EXPECT_DOUBLE_EQ(1.0 / 6, line.intercept);
  // The residuals are -1/6, 1/3 and -1/6; their squares add up to 1/6 and are divided by the 3
  // points.
  EXPECT_DOUBLE_EQ(1.0 / 18, line.meanSquaredError);

  Values x, cubic, odd;
  for (i32 i = 0; i < 29; i++) {
    const f64 v = (i - 14) / 7.0;
    x.push_back(v);
    cubic.push_back(1 - 2 * v + 0.5 * v * v * v);
    // The points lie symmetrically about 0, so the even term 0.01 v², which the fit leaves out,
    // shifts c[0] but not the odd coefficients.
    odd.push_back(0.1 + 2 * v - 0.3 * std::pow(v, 3) + 0.05 * std::pow(v, 5) + 0.01 * v * v);
  }
  Values c(4);
  ASSERT_EQ(0, fitPolynomial(x, cubic, c));
  for (i32 j = 0; j < 4; j++) EXPECT_NEAR((Values{1, -2, 0, 0.5})[j], c[j], 1e-12);
  c.assign(6, 7);
  // These are powers, and their coefficients are written as 0, over the 7 put there before.
  constexpr u32 leftOut[] = {2, 4};
  ASSERT_EQ(0, fitPolynomial(x, odd, c, leftOut));
  EXPECT_EQ(0, c[2]);
  EXPECT_EQ(0, c[4]);
  EXPECT_NEAR(2, c[1], 1e-12);

  c.assign(6, 7);
  // Five points cannot determine six coefficients.
  EXPECT_NE(0, fitPolynomial(std::span(x).first(5), std::span(odd).first(5), c));
  EXPECT_EQ(Values(6, 7), c);
}

TEST(Phase, FindsTheBeginningOfASine) {
  constexpr f64 rate = 100000, period = 0.001;
  Values x(300);
  const Values tone = sine(1000, 10);
  x.insert(x.end(), tone.begin(), tone.end());
  f64 delay = 0;
  ASSERT_EQ(0, measureSineDelay(x, 1, period, rate, delay));
  // The sine starts at index 300 with the value 0, so the first sample that differs from silence
  // is 301, at 301 / 100000 s.
  EXPECT_DOUBLE_EQ(0.00301, delay);
  delay = 7;
  EXPECT_NE(0, measureSineDelay(std::span(x).subspan(150), 1, period, rate, delay));  // too little silence before it
  EXPECT_NE(0, measureSineDelay(x, 1, 3 / rate, rate, delay));
  EXPECT_NE(0, measureSineDelay(std::span(x).first(50), 1, period, rate, delay));
  EXPECT_EQ(7, delay);

  EXPECT_NEAR(0, measureTonePhase(tone, 10), 1e-9);
  // The phase comes back in degrees, though sine takes radians.
  EXPECT_NEAR(90, measureTonePhase(sine(1000, 10, std::numbers::pi / 2), 10), 1e-9);
}

TEST(Phase, FiltersHaveASymmetricResponse) {
  Values response;
  ASSERT_EQ(0, computeFilterResponse(response));
  ASSERT_EQ(217u, response.size());
  EXPECT_NEAR(1, std::accumulate(response.begin(), response.end(), 0.0), 1e-12);
  EXPECT_NEAR(0.0120389, response[108], 5e-8);
  EXPECT_DOUBLE_EQ(1.0 / 9000000, response[0]);
  // The 217 coefficients mirror about index 108, so the indices of a pair add up to 216.
  EXPECT_NEAR(response[20], response[196], 1e-15);
}
}  // namespace
}  // namespace analysis
