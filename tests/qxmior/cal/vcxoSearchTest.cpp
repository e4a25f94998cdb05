// The search for the code of the tunable oscillator.
#include <gtest/gtest.h>

#include "qxmior/cal/vcxoSearch.h"

namespace nOSTRA100 {
namespace {
// Runs the search for an oscillator code against made-up frequencies instead of a measurement. A
// helper notes each code that the search tries, so the tests can check the path as well as the
// result, the ratio and the status.
constexpr f64 kTarget = 106.25e6;

struct tRun {
  std::vector<u16> probes;
  tVCXOResult result;
  i32 code = 0;
};
tRun run(const tVCXOSearch& search, const std::function<f64(u16)>& frequency) {
  tRun run;
  Status status;
  run.result = searchVCXODacCode(
      search,
      [&](u16 code, Status&) {
        run.probes.push_back(code);
        return frequency(code);
      },
      status);
  run.code = status.code;
  return run;
}

TEST(VCXOSearch, FindsTheCodeInBothDirections) {
  for (const bool rises : {true, false}) {
    SCOPED_TRACE(rises);
    // A straight line that meets the target at code 3000 and changes by 5e-8 of it with each code,
    // up or down.
    const auto frequency = [=](u16 code) { return kTarget * (1 + (rises ? 5e-8 : -5e-8) * (code - 3000)); };
    const tRun found = run({.target = kTarget, .risesWithCode = rises}, frequency);
    EXPECT_EQ(found.code, 0);
    EXPECT_EQ(found.result.code, 3000);
    EXPECT_NEAR(found.result.ratio, 1, 1e-12);
  }
}

TEST(VCXOSearch, AnswersTheBestCodeWhenNoneWillDo) {
  const tVCXOSearch search{.target = kTarget, .risesWithCode = true};
  // The frequency stays 1 % too high whatever the code, so the search walks down to 0. Its steps
  // shrink to three quarters each time: 512, 384, 288, 216. No code is better than another, and
  // the first one, 2047, remains the answer.
  const tRun above = run(search, [](u16) { return kTarget * 1.01; });
  EXPECT_EQ(above.code, code::timebaseNotAdjusted);
  EXPECT_EQ(above.result.code, 2047);
  EXPECT_EQ(above.probes.size(), 27u);
  EXPECT_EQ((std::vector(above.probes.begin(), above.probes.begin() + 5)),
            (std::vector<u16>{2047, 1535, 1151, 863, 647}));
  EXPECT_EQ(above.probes.back(), 0);
  const tRun below = run(search, [](u16) { return kTarget * 0.99; });
  EXPECT_EQ(below.probes.size(), 30u);
  EXPECT_EQ(below.probes.back(), 4095);
}

TEST(VCXOSearch, GivesUpFarFromTheTarget) {
  const tVCXOSearch search{.target = kTarget, .tooFar = code::selfCalibrationOutside};
  // 5.1 % above the target, a clock that stands still, and NaN. NaN compares as false with
  // everything, so a plain test for too large a deviation would let it pass.
  for (const f64 frequency : {kTarget * 1.051, 0.0, std::numeric_limits<f64>::quiet_NaN()}) {
    SCOPED_TRACE(frequency);
    const tRun found = run(search, [=](u16) { return frequency; });
    EXPECT_EQ(found.code, code::selfCalibrationOutside);
    // One probe is enough to give up, and the code is then 0 and not the one that was tried.
    EXPECT_EQ(found.probes.size(), 1u);
    EXPECT_EQ(found.result.code, 0);
  }
}
}  // namespace
}  // namespace nOSTRA100
