// Plans of transforms: their factors, and how users share them.
#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

#include "analysis/convolution.h"
#include "analysis/fft.h"
#include "analysis/fftPlan.h"
#include "analysis/tone.h"
#include "analysis/windows.h"
#include "platform/names.h"

namespace {
// Counts down the allocations that may still succeed; at 0 the next one throws. Each thread has
// its own, so a limit does not reach other threads.
thread_local int allocationsLeft = -1;  // below 0: no limit
}

// Replaces the global operator for the whole test program, so allocations inside the transforms
// obey the limit too. It has to use malloc, and both forms of delete below must therefore use
// free.
void* operator new(size_t size) {
  if (allocationsLeft == 0) throw std::bad_alloc();
  if (allocationsLeft > 0) allocationsLeft--;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace analysis {
namespace {

// The factors multiply to the length and stand in ascending order, and 1 has none. For the last
// prime, a search that squares its trial divisors would overflow 32 bits beyond 46340.
TEST(FftPlan, Factors) {
  const std::pair<i32, std::vector<i32>> cases[] = {
      {1, {}},
      {12, {3, 4}},
      {20, {2, 10}},
      {27, {3, 9}},
      {46, {2, 23}},
      {53, {53}},
      {106, {2, 53}},
      {480, {3, 10, 16}},
      {529, {23, 23}},
      {1024, {32, 32}},
      {2048, {2, 32, 32}},
      {2809, {53, 53}},
      {44100, {7, 7, 9, 10, 10}},
      {2147483647, {2147483647}},
  };
  for (const auto& [n, factors] : cases) EXPECT_EQ(factors, factorFftSize(n)) << n;
}

// The argument has 64 bits so that lengths beyond i32 can be asked for; 0 means that no fast size
// fits. A fast size may have larger primes: 1023 is 3 * 11 * 31.
TEST(FftPlan, FindsNextFastSize) {
  const std::pair<i64, i32> cases[] = {{-5, 1},      {0, 1},          {1, 1},           {23, 24},     {46, 48},
                                       {53, 54},     {101, 102},      {529, 532},       {1001, 1001}, {1021, 1023},
                                       {4097, 4100}, {2147483647, 0}, {i64{1} << 32, 0}};
  for (const auto& [n, size] : cases) EXPECT_EQ(size, nextFastFftSize(n)) << n;
}

TEST(FftPlan, IsSharedByCount) {
  EXPECT_EQ(nullptr, acquireFftPlan(0));
  EXPECT_EQ(nullptr, acquireFftPlan(-1));
  FftPlan* plan = acquireFftPlan(53);
  EXPECT_EQ(plan, acquireFftPlan(53));
  EXPECT_EQ(2, plan->referenceCount);
  // A prime length 53 is computed through a convolution of length 52, whose plan the stage holds.
  // With the reference taken here that makes two.
  FftPlan* convolution = acquireFftPlan(52);
  EXPECT_EQ(convolution, plan->stages[0].raderPlan);
  EXPECT_EQ(2, convolution->referenceCount);
  releaseFftPlanLocked(plan);
  // This drops the last reference to the plan and with it the plan's share of the convolution. The
  // plan must not be touched afterwards.
  releaseFftPlanLocked(plan);
  EXPECT_EQ(1, convolution->referenceCount);
  releaseFftPlanLocked(convolution);
}

TEST(FftPlan, ServesManyThreads) {
  std::vector<std::jthread> threads;
  for (i32 id = 0; id < 8; id++)
    threads.emplace_back([id] {
      for (i32 i = 0; i < 60; i++) {
        // The offset by id lets threads ask for different lengths at the same step. Lengths 53 and
        // 106 both lean on the plan of 52, which is also asked for directly.
        const i32 n = std::array{52, 53, 104, 106, 107}[(i + id) % 5];
        const FftPlanHolder plan(acquireFftPlan(n));
        std::vector<f64> x(n), spectrum(n), back(n);
        x[id] = 1;
        ASSERT_EQ(0, forwardRealFft(*plan, x.data(), spectrum.data(), 1, 1, n));
        ASSERT_EQ(0, inverseRealFft(*plan, spectrum.data(), back.data(), 1, 1, n));
        for (i32 t = 0; t < n; t++) ASSERT_NEAR(x[t], back[t], 1e-14);
      }
    });
}

// Whatever allocation fails: the code says so, and nothing of the attempt stays in the cache.
TEST(FftPlan, ReportsExhaustedMemory) {
  // Stays held throughout, so its stage of 53 keeps the only lasting reference to the plan of 52.
  // A count above 1 after a call means that a failed attempt kept something.
  const FftPlanHolder plan(acquireFftPlan(2 * 53));
  const FftPlan& convolution = *plan->stages[1].raderPlan;
  std::vector<f64> x(106, 1.0), out(213);
  Tone tone;
  const std::pair<const char*, std::function<i32()>> calls[] = {
      {"plan", [&] { return FftPlanHolder(acquireFftPlan(3 * 53)) ? 0 : code::analysisOutOfMemory; }},
      {"real", [&] { return forwardRealFft(*plan, x.data(), out.data(), 1, 1, 106); }},
      {"inverse", [&] { return inverseRealFft(*plan, x.data(), out.data(), 1, 1, 106); }},
      {"complex", [&] { return complexFft(*plan, x.data(), x.data(), out.data(), out.data() + 106, 1, 1, 106); }},
      {"window", [&] { return applyWindowByType(x.data(), 106, WindowType::hamming, false); }},
      {"convolution",
       [&] { return convolveSequences(x.data(), 106, x.data(), 106, ConvolutionMethod::fft, out.data()); }},
      {"tone", [&] { return extractSingleTone(x.data(), 106, 1, nullptr, tone); }},
  };
  for (const auto& [name, call] : calls) {
    SCOPED_TRACE(name);
    i32 status = code::analysisOutOfMemory, failures = -1;
    for (; status == code::analysisOutOfMemory; failures++) {
      // Attempt by attempt 0, 1, 2 and more allocations are let through, until the call succeeds.
      // After three failed attempts and a success, failures is 3.
      allocationsLeft = failures + 1;
      status = call();
      // The limit must go before the assertions, which may allocate themselves.
      allocationsLeft = -1;
      ASSERT_EQ(1, convolution.referenceCount);
    }
    EXPECT_EQ(0, status);
    EXPECT_GT(failures, 0);
  }
}

}  // namespace
}  // namespace analysis
