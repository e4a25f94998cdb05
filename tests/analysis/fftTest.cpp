// Fourier transforms against the sum that defines them.
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>

#include "analysis/fft.h"
#include "platform/names.h"

namespace analysis {
namespace {

// The length is the seed, so a length gets the same samples in each run and noise(n + 1) is not a
// continuation of noise(n).
std::vector<f64> noise(i32 n) {
  std::mt19937 random(n);
  std::uniform_real_distribution<f64> value(-1, 1);
  std::vector<f64> x(n);
  for (f64& sample : x) sample = value(random);
  return x;
}

std::complex<long double> directBin(const std::vector<f64>& re, const std::vector<f64>& im, i64 k) {
  const auto n = std::ssize(re);
  const long double turn = 2 * std::numbers::pi_v<long double>;
  std::complex<long double> sum;
  for (i64 t = 0; t < n; t++) {
    // Reducing k * t in integers keeps the angle below one turn, where the cosine and sine lose no
    // digits to a large argument. The product needs 64 bits: near 65537 both factors can reach
    // 65536.
    const long double angle = -turn * (k * t % n) / n;
    sum += std::complex<long double>(re[t], im[t]) * std::complex(std::cos(angle), std::sin(angle));
  }
  return sum;
}

// Bin k of a halfcomplex spectrum.
std::complex<f64> binOf(const std::vector<f64>& h, i64 k) {
  const auto n = std::ssize(h);
  // The spectrum of real samples mirrors with the opposite sign of the imaginary part, so only the
  // lower half is stored. For n = 4, bin 3 is the conjugate of bin 1.
  if (2 * k > n) return std::conj(binOf(h, n - k));
  // Real parts run up from the front and imaginary parts down from the back: n = 4 holds re0, re1,
  // re2, im1. Bin 0 and, for an even n, bin n / 2 are real and have no second slot.
  return {h[k], k == 0 || 2 * k == n ? 0 : h[n - k]};
}

// Compares some bins with a direct transform and all samples with their way there and back.
void expectExact(const FftPlan& plan) {
  const i32 n = plan.size;
  SCOPED_TRACE(n);
  // The imaginary part comes from another seed, so an exchange of the two parts cannot go
  // unnoticed.
  const auto x = noise(n), y = noise(n + 1), imaginary = std::vector<f64>(y.begin(), y.begin() + n);
  std::vector<f64> half(n), re(n), im(n), back(n);
  ASSERT_EQ(0, forwardRealFft(plan, x.data(), half.data(), 1, 1, n));
  ASSERT_EQ(0, complexFft(plan, x.data(), imaginary.data(), re.data(), im.data(), 1, 1, n));
  const f64 tolerance = 1e-15 * (1 + std::log2(n)) * std::sqrt(n);  // the bins have a magnitude of about sqrt(n)
  // The direct sum costs n steps for a bin, so from length 64 on only seven or eight bins spread
  // over the spectrum are compared.
  for (i64 k = 0; k < n; k += n < 64 ? 1 : n / 7) {
    EXPECT_LT(std::abs(std::complex<f64>(directBin(x, std::vector<f64>(n), k)) - binOf(half, k)), tolerance) << k;
    EXPECT_LT(std::abs(std::complex<f64>(directBin(x, imaginary, k)) - std::complex(re[k], im[k])), tolerance) << k;
  }
  // The samples return without a factor, so the inverse contains the division by n.
  ASSERT_EQ(0, inverseRealFft(plan, half.data(), back.data(), 1, 1, n));
  for (i32 t = 0; t < n; t++) ASSERT_NEAR(x[t], back[t], 1e-15 * (4 + std::log2(n))) << t;
}

// Odd radices beside powers of two whose stages are split, in the last stage and in one before it.
constexpr i32 kSplitLengths[] = {37 * 1024, 9 * 1024};

TEST(Fft, AgreesWithDirectTransform) {
  for (i32 n = 1; n <= 700; n++) expectExact(*FftPlanHolder(acquireFftPlan(n)));
  // Powers, mixed lengths, primes with short and with padded convolutions, primes as first stage.
  for (const i32 n : {1009, 1024, 1696, 2187, 2579, 2809, 3 * 1009, 4096, 5003, 6561, 23 * 47 * 3, 44100, 65536, 65537})
    expectExact(*FftPlanHolder(acquireFftPlan(n)));
  for (const i32 n : kSplitLengths) expectExact(*FftPlanHolder(acquireFftPlan(n)));
}

TEST(Fft, AgreesOnEveryKindOfProcessor) {
  const auto expectExactOnPlain = [](i32 n) {
    // A copy, because the cached plan is shared and new passes in it would reach its other users.
    FftPlan plan = *FftPlanHolder(acquireFftPlan(n));
    for (FftStage& stage : plan.stages) stage.passes = &plainCodelets[stage.radix];
    expectExact(plan);
  };
  for (i32 radix = 2; radix < std::ssize(plainCodelets); radix++) {
    // Radices without a join entry are skipped, as there is nothing to put into a stage.
    if (!plainCodelets[radix].join) continue;
    for (const i32 other : {1, 2, 3, 10, 32}) expectExactOnPlain(radix * other);
  }
  for (const i32 n : kSplitLengths) expectExactOnPlain(n);
}

TEST(Fft, KeepsToStrides) {
  for (const i32 n : {1, 7, 47, 53, 1000, 1009}) {
    SCOPED_TRACE(n);
    const FftPlanHolder plan(acquireFftPlan(n));
    const auto x = noise(3 * n);
    // The 77 marks the gaps between strided values. The samples lie between -1 and 1, so one read
    // from a gap by mistake would also show in the result.
    std::vector<f64> dense(n), expected(n), out(2 * n, 77.0), back(3 * n, 77.0);
    for (i32 t = 0; t < n; t++) dense[t] = x[3 * t];
    ASSERT_EQ(0, forwardRealFft(*plan, dense.data(), expected.data(), 1, 1, n));
    ASSERT_EQ(0, forwardRealFft(*plan, x.data(), out.data(), 3, 2, n));
    for (i32 k = 0; k < n; k++) {
      ASSERT_NEAR(expected[k], out[2 * k], 1e-12);
      ASSERT_EQ(77.0, out[2 * k + 1]);
    }
    ASSERT_EQ(0, inverseRealFft(*plan, out.data(), back.data(), 2, 3, n));
    for (i32 t = 0; t < n; t++) {
      ASSERT_NEAR(x[3 * t], back[3 * t], 1e-13);
      ASSERT_EQ(77.0, back[3 * t + 1]);
    }
  }
}

// Both a longer and a shorter length than the plan's are refused, with input and output left as
// they were.
TEST(Fft, RefusesAnotherLength) {
  const FftPlanHolder plan(acquireFftPlan(4));
  std::vector<f64> in{1, 2, 3, 4, 5}, out(5, 77.0);
  EXPECT_EQ(code::transformLengthMismatch, forwardRealFft(*plan, in.data(), out.data(), 1, 1, 5));
  EXPECT_EQ(code::transformLengthMismatch, inverseRealFft(*plan, in.data(), out.data(), 1, 1, 5));
  EXPECT_EQ(code::transformLengthMismatch, complexFft(*plan, in.data(), in.data(), out.data(), out.data(), 1, 1, 3));
  EXPECT_EQ(std::vector<f64>({1, 2, 3, 4, 5}), in);
  EXPECT_EQ(std::vector<f64>(5, 77.0), out);
}

TEST(Halfcomplex, UnpacksAndMultiplies) {
  using Spectrum = std::vector<std::complex<f64>>;
  struct {
    std::vector<f64> h;
    Spectrum plain, centred;
  } const cases[] = {
      {{5}, {5}, {5}},
      {{5, 6}, {5, 6}, {6, 5}},
      {{5, 6, 7}, {5, {6, 7}, {6, -7}}, {{6, -7}, 5, {6, 7}}},
      {{5, 6, 7, 8}, {5, {6, 8}, 7, {6, -8}}, {7, {6, -8}, 5, {6, 8}}},
  };
  for (const auto& [h, plain, centred] : cases) {
    const auto n = static_cast<i32>(h.size());
    for (const bool isCentred : {false, true}) {
      Spectrum spectrum;
      // The packed values sit in the real parts; the 99 in the imaginary parts has to be
      // overwritten, also for bins that are real.
      for (const f64 value : h) spectrum.emplace_back(value, 99);
      unpackHalfcomplex(spectrum.data(), n, isCentred);
      EXPECT_EQ(isCentred ? centred : plain, spectrum);
    }
    std::vector<f64> product(n);
    multiplyHalfcomplex(h.data(), h.data(), product.data(), n);
    // Small integers keep the products exact, so equality is enough: for {5, 6, 7, 8}, bin 1 is (6
    // + 8i)² = -28 + 96i.
    for (i32 k = 0; k < n; k++) EXPECT_EQ(plain[k] * plain[k], binOf(product, k));
  }
}

}  // namespace
}  // namespace analysis
