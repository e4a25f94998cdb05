// Windows, convolution, waveforms and runs above a threshold.
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>

#include "analysis/convolution.h"
#include "analysis/thresholdRuns.h"
#include "analysis/waveforms.h"
#include "analysis/windows.h"
#include "platform/names.h"

namespace analysis {
namespace {

using Values = std::vector<f64>;

void expectNear(const Values& expected, const Values& values, f64 tolerance) {
  // The assertion leaves this helper when the sizes differ, so the loop cannot read past the
  // shorter one.
  ASSERT_EQ(expected.size(), values.size());
  for (size_t i = 0; i < values.size(); i++) EXPECT_NEAR(expected[i], values[i], tolerance) << i;
}

// The windows are periodic: type 1 at length 4 gives 0, 0.5, 1, 0.5 and does not return to 0 at
// the end. Normalising divides by the mean weight, here 0.5. A single sample keeps its weight 1.
TEST(Window, WeighsSamples) {
  struct {
    u32 type;
    bool normalise;
    i32 status;
    Values weights;
  } const cases[] = {
      {0, false, 0, {1, 1, 1, 1}},
      {1, false, 0, {0, 0.5, 1, 0.5}},
      {1, true, 0, {0, 1, 2, 1}},
      {1, false, 0, {0, 0.3454915028125263, 0.9045084971874737, 0.9045084971874737, 0.3454915028125263}},
      {1, false, 0, {1}},
      {2, false, 0, {0.08, 0.54, 1, 0.54}},
      {3, false, 0, {0.0049, 0.34401, 1, 0.34401}},
      {6, false, 0, {-0.000421053, -0.054736842, 1.000000001, -0.054736842}},
      {8, false, 0, {5.9448e-8, 0.0637262560, 1, 0.0637262560}},
      {10, false, code::analysisSelectorOutOfRange, {1, 1}},
      {12, false, code::analysisSelectorOutOfRange, {1, 1}},
      {10, false, code::analysisLengthTooSmall, {}},
  };
  for (const auto& [type, normalise, status, weights] : cases) {
    SCOPED_TRACE(type);
    Values x(weights.size(), 1.0);
    // The samples are ones, so the result shows the weights themselves. Refused types leave the
    // ones in place, and an empty record reports its length even when the type is wrong too.
    EXPECT_EQ(status, applyWindowByType(x.data(), static_cast<i32>(x.size()), WindowType{type}, normalise));
    expectNear(weights, x, 1e-7);
  }
}

TEST(Convolution, AgreesInBothMethods) {
  for (const auto& [nx, nh] : {std::pair{1, 1}, {3, 2}, {99, 119}, {200, 7}}) {
    SCOPED_TRACE(nx);
    // A full convolution has nx + nh - 1 values, and the caller must provide room for them.
    Values x(nx), h(nh), direct(nx + nh - 1), fast(nx + nh - 1);
    for (i32 i = 0; i < nx; i++) x[i] = i + 1;
    for (i32 i = 0; i < nh; i++) h[i] = i % 3 - 1.5;
    ASSERT_EQ(0, convolveSequences(x.data(), nx, h.data(), nh, ConvolutionMethod::direct, direct.data()));
    ASSERT_EQ(0, convolveSequences(x.data(), nx, h.data(), nh, ConvolutionMethod::fft, fast.data()));
    // Only one product contributes to the first value and one to the last, so both are exact with
    // the direct method.
    EXPECT_EQ(x[0] * h[0], direct[0]);
    EXPECT_EQ(x[nx - 1] * h[nh - 1], direct.back());
    expectNear(direct, fast, 1e-10);
  }
  const Values x{1, 2, 3}, h{1, 1};
  Values y(4);
  ASSERT_EQ(0, convolveSequences(x.data(), 3, h.data(), 2, ConvolutionMethod::direct, y.data()));
  // The inner values are the sums of neighbours, 1 + 2 and 2 + 3.
  EXPECT_EQ(Values({1, 3, 5, 3}), y);
}

TEST(Convolution, LeavesOutputWhenItDoesNothing) {
  constexpr i32 huge = std::numeric_limits<i32>::max();
  const f64 x = 2;
  f64 y = 77;
  EXPECT_EQ(code::analysisLengthTooSmall, convolveSequences(&x, 0, &x, 1, ConvolutionMethod::fft, &y));
  EXPECT_EQ(code::analysisLengthTooSmall, convolveSequences(&x, 1, &x, 0, ConvolutionMethod::direct, &y));
  // x is a single value, so these huge lengths must be refused before the input is read. The
  // second is refused although its result length still fits an i32.
  EXPECT_EQ(code::analysisOutOfMemory, convolveSequences(&x, huge, &x, huge, ConvolutionMethod::fft, &y));
  EXPECT_EQ(code::analysisOutOfMemory, convolveSequences(&x, huge, &x, 1, ConvolutionMethod::fft, &y));
  // A method outside the two used above returns 0 and still writes nothing, so a status of 0 alone
  // does not prove that y was filled.
  EXPECT_EQ(0, convolveSequences(&x, 1, &x, 1, ConvolutionMethod{2}, &y));
  EXPECT_EQ(77, y);
}

// A sample equal to the threshold belongs to a run, and so does one that is not a number. The
// minimum width must be at least 1 and less than the length: 3 of 3 samples is refused.
TEST(ThresholdRuns, FindsMaximalRuns) {
  const f64 nan = std::numeric_limits<f64>::quiet_NaN();
  struct {
    Values x;
    i32 minWidth, status;
    std::vector<u32> starts;
  } const cases[] = {
      {{0, 5, 5, 0, 5, 5, 5}, 2, 0, {1, 4}},        {{0, 5, 5, 0, 5, 5, 5}, 3, 0, {4}},
      {{9, 0, 9, 0, nan}, 1, 0, {0, 2, 4}},         {{5, 5, 5}, 2, 0, {0}},
      {{5, 5, 5}, 3, code::runWidthOutOfRange, {}}, {{5, 5, 5}, 0, code::runWidthOutOfRange, {}},
      {{}, 1, code::analysisLengthTooSmall, {}},
  };
  for (const auto& [x, minWidth, status, expected] : cases) {
    SCOPED_TRACE(testing::Message() << testing::PrintToString(x) << ' ' << minWidth);
    std::vector<u32> starts(x.size());
    // The count is set to 0 on failure too; a 99 left there would make the resized list differ
    // from the empty one expected.
    u32 count = 99;
    EXPECT_EQ(status, detectThresholdRuns(x.data(), static_cast<i32>(x.size()), 5, minWidth, starts.data(), count));
    starts.resize(count);
    EXPECT_EQ(expected, starts);
  }
}

TEST(SineWave, ContinuesWithoutSeam) {
  Values whole(2500), blocks(2500);
  f64 phase = 30;
  ASSERT_EQ(0, generateSineWave(2500, -2, 0.0041, phase, whole.data()));
  // 2500 samples of 0.0041 turns are 10.25 turns, so the phase moves on by a quarter, 90 degrees.
  EXPECT_NEAR(30 + 90, phase, 1e-9);
  phase = 30;
  // Each call leaves in phase the start of the next block, which is what joins the two halves.
  for (i32 i = 0; i < 2500; i += 1250) ASSERT_EQ(0, generateSineWave(1250, -2, 0.0041, phase, blocks.data() + i));
  expectNear(whole, blocks, 1e-11);
  for (i32 i = 0; i < 2500; i++)
    ASSERT_NEAR(-2 * std::sin(2 * std::numbers::pi * (0.0041 * i + 30 / 360.0)), whole[i], 1e-11);

  phase = -90;
  EXPECT_EQ(code::analysisLengthTooSmall, generateSineWave(0, 1, 0.25, phase, whole.data()));
  EXPECT_EQ(-90, phase);
  EXPECT_EQ(0, generateSineWave(4, 1, 0.25, phase, whole.data()));
  // One full turn from -90 ends at 270: the phase comes back without its negative sign. The
  // refused call before left it alone.
  EXPECT_EQ(270, phase);
}

// With the end excluded the step is the span divided by n, 1 / 4; with it included, by n - 1, 1 /
// 3. The logarithmic scale multiplies instead, here by 10. One point can include both ends only
// when they are equal.
TEST(Ramp, CoversBothScales) {
  struct {
    i32 n;
    f64 start, end;
    EndPoint endPoint;
    i32 scale, status;
    Values y;
  } const cases[] = {
      {4, 0, 1, EndPoint::excluded, 0, 0, {0, 0.25, 0.5, 0.75}},
      {4, 0, 1, EndPoint::included, 0, 0, {0, 1 / 3.0, 2 / 3.0, 1}},
      {4, 1, 1000, EndPoint::included, 1, 0, {1, 10, 100, 1000}},
      {1, 3, 3, EndPoint::included, 0, 0, {3}},
      {1, 3, 4, EndPoint::included, 0, code::rampTooShortClosed, {77}},
      {0, 3, 3, EndPoint::included, 0, code::rampTooShortClosed, {}},
      {0, 3, 3, EndPoint::excluded, 0, code::rampTooShortOpen, {}},
      {2, 3, 4, EndPoint::included, 2, code::analysisSelectorOutOfRange, {77, 77}},
      {2, 0, 4, EndPoint::included, 1, code::logarithmicRampNotPositive, {77, 77}},
  };
  for (const auto& test : cases) {
    // The difference of addresses is the index of the case, which needs test to be a reference
    // into the array.
    SCOPED_TRACE(&test - cases);
    const auto& [n, start, end, endPoint, scale, status, expected] = test;
    Values y(n, 77.0);
    EXPECT_EQ(status, generateRamp(n, start, end, endPoint, y.data(), RampScale{scale}));
    expectNear(expected, y, 1e-12);
  }
}

}  // namespace
}  // namespace analysis
