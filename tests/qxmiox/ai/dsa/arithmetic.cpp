// The figures of delta-sigma engines: rates, filters and delays.
#include <gtest/gtest.h>

#include <limits>

#include "families/orlin/oversampling.h"
#include "platform/names.h"
#include "qxmiox/ai/dsa/resampling.h"
#include "qxmiox/ai/dsa/tapSpecifier.h"
#include "qxmiox/timing/engineTerminals.h"

using namespace nOSTRAX100;

TEST(Conversions, ReportWhatDoesNotFit) {
  constexpr f64 nan = std::numeric_limits<f64>::quiet_NaN();
  constexpr u32 minusOne = 0xFFFFFFFF, minusThree = 0xFFFFFFFD;
  struct {
    f64 value;
    u32 truncated, rounded;
    i32 truncatedCode, roundedCode;
  } const cases[] = {{2.5, 2, 3, 0, 0},
                     {-2.5, 0xFFFFFFFE, minusThree, 0, 0},
                     {-1.5, minusOne, 0xFFFFFFFE, 0, 0},
                     {4294967295.0, minusOne, minusOne, 0, 0},
                     {-2147483648.0, 0x80000000, 0, 0, code::internalInconsistency},
                     {4294967296.0, 0, 0, code::internalInconsistency, code::internalInconsistency},
                     {nan, 0, 0, code::internalInconsistency, code::internalInconsistency}};
  for (const auto& c : cases) {
    // Two statuses, so that a failure of one conversion cannot hide the result of the other.
    Status truncating, rounding;
    EXPECT_EQ(convertDoubleToU32(c.value, truncating), c.truncated) << c.value;
    EXPECT_EQ(roundDoubleToU32(c.value, rounding), c.rounded) << c.value;
    EXPECT_EQ(truncating.code, c.truncatedCode) << c.value;
    EXPECT_EQ(rounding.code, c.roundedCode) << c.value;
  }
}

// The name depends on the model as well as on the engine. Engine 2 does not exist on a model with
// te0 and te1, the pause trigger has a name for any engine but none for engine 0, and the output
// model has a start trigger but no reference trigger.
TEST(EngineTerminals, FollowTheEnginesOfTheModel) {
  Status status;
  const auto& twoEngines = *nOSTRALP100::tCapsList::findCapsByName("PXIe-R572", status);
  const auto& outputs = *nOSTRALP100::tCapsList::findCapsByName("PXIe-R571", status);
  ASSERT_EQ(status.code, 0);
  struct {
    // Empty where the lookup must fail; the expected code is derived from that.
    std::u16string_view name;
    // The lookup function itself, so that one loop serves the different terminals.
    tEngineTerminal terminal;
    u32 engine;
    const nOSTRALP100::tDeviceCaps& caps;
  } const cases[] = {{u"te1/SyncPulse", getSyncPulseTerminal, 1, twoEngines},
                     {u"te0/SampleClockTimebase", getSampleClockTimebaseTerminal, 0, twoEngines},
                     {u"", getSyncPulseTerminal, 2, twoEngines},
                     {u"", getPauseTriggerTerminal, 0, twoEngines},
                     {u"?/PauseTrigger", getPauseTriggerTerminal, kAnyEngine, twoEngines},
                     {u"te0/StartTrigger", getStartTriggerTerminal, 0, outputs},
                     {u"", getReferenceTriggerTerminal, 0, outputs}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    Status own;
    EXPECT_EQ(c.terminal(c.engine, c.caps, own), c.name);
    EXPECT_EQ(own.code, c.name.empty() ? code::internalInconsistency : 0);
  }
}

// The oversampling makes up for the rate: 100 * 262144 and 204800 * 128 both give 26214400 Hz, so
// the synthesizer stays at one frequency for both.
TEST(Resampling, SynthesizerRunsAtAMultipleOfTheRate) {
  Status status;
  const tEngineClock slow = computeTuningWord(100, status);
  EXPECT_EQ(slow.oversampling, 262144u);
  EXPECT_EQ(slow.tuningWord, 1125899907u);  // 26.2144 MHz, rounded up
  // The tolerance leaves room for the rounded tuning word, which puts the synthesizer about 0.004
  // Hz too high; at 100 samples per second that is some 1.4e-8.
  EXPECT_NEAR(slow.getRate(), 100, 1e-7);
  const tEngineClock fast = computeTuningWord(204800, status);
  EXPECT_EQ(fast.oversampling, 128u);
  EXPECT_NEAR(fast.getFrequency(), 26214400, 0.01);
}

// The factor is a power of two. With true it is the largest that keeps the base rate at or above
// the sample rate: 8000 / 8 is still 1000, but 7999 allows just 4. With false it is the next power
// above the ratio, 2 for a ratio of 1. A base rate below the sample rate is not decimated.
TEST(Resampling, DecimationBringsTheBaseRateNearTheSampleRate) {
  EXPECT_EQ(computeDecimation(1000, 1000, true).factor, 1u);
  EXPECT_EQ(computeDecimation(1000, 1000, false).factor, 2u);
  EXPECT_EQ(computeDecimation(1000, 8000, true).exponent, 3u);
  EXPECT_EQ(computeDecimation(1000, 7999, true).exponent, 2u);
  EXPECT_EQ(computeDecimation(1000, 900, true).exponent, 0u);
}

TEST(Resampling, RatioIsExact) {
  Status status;
  // Input of 208333 1/3 Hz, read at 50000: (rate of the samples behind the decimator) / (sample rate) in 2^-32.
  constexpr u32 word = 268435456, divisor = 30;
  const tEngineClock clock = computeTuningWord(50000, status);
  // The word stands for 6.25 MHz, divided by 30.
  const f64 baseRate = word / 42.94967296 / divisor;
  const tDecimation decimation = computeDecimation(clock.getRate(), baseRate, false);
  // The ratio is about 4.17, and without the flag the next power of two above it is taken.
  EXPECT_EQ(decimation.factor, 8u);
  const tResamplingRatio input = computeResamplingRatio(word, divisor, clock, decimation, false, status);
  // Behind the decimator 26041.67 Hz remain, so the ratio is about 0.52. It is compared with the
  // rate the clock really runs at, not with 50000.
  EXPECT_NEAR(input.get() / 0x1p32, baseRate / 8 / clock.getRate(), 1e-15);
  EXPECT_LT(input.denominator, 1ull << 32);
  // An output is the other way round.
  const tResamplingRatio output = computeResamplingRatio(16777216, 3, clock, tDecimation::byOctaves(1), true, status);
  // Here the doubled sample rate is divided by the converter's 130208.33 Hz, which gives about
  // 0.77.
  EXPECT_NEAR(output.get() / 0x1p32, clock.getRate() * 2 / (390625.0 / 3), 1e-9);
  EXPECT_EQ(status.code, 0);

  // 7/2^40 over 1: the fraction keeps as many bits as the hardware has, the whole part all.
  const u128 numerator = (u128(5) << 40) + 7, denominator = u128(1) << 40;
  // By default the denominator is cut to 2^31, 9 bits less than given, and 7 / 512 leaves a
  // numerator of 0.
  const tResamplingRatio narrow = toResamplingRatio(numerator, denominator, status);
  EXPECT_EQ(narrow.whole, 5u);
  EXPECT_EQ(narrow.numerator, 0u);
  EXPECT_EQ(narrow.denominator, 1ull << 31);
  // With 48 bits the fraction fits as it is and nothing is lost.
  const tResamplingRatio split = toResamplingRatio(numerator, denominator, status, 48);
  EXPECT_EQ(split.numerator, 7u);
  EXPECT_EQ(split.denominator, 1ull << 40);
  EXPECT_EQ(status.code, 0);
  // A whole part of 2^32 no longer fits into 32 bits and must be reported.
  toResamplingRatio(u128(1) << 32, 1, status);
  EXPECT_EQ(status.code, code::internalInconsistency);
}

TEST(Resampling, FilterDelayIsThatOfTheWholeChain) {
  struct : iFIRFilterTapSpecifier {
    // Stage 0 has its long filter first and the last stage has it at the end, so a chain walked in
    // the wrong direction gives another delay. The long filter delays by (195 - 1) / 2 = 97 of its
    // samples, a short one by 19.
    u32 getTapCount(u32 stage, f64, u32 index, u32 count, Status&) override {
      if (stage == 1) return 16;
      return (stage == 0 ? index == 0 : index + 1 == count) ? 195 : 39;
    }
  } taps;
  Status status;
  // 1024 kHz down to 128 kHz: 194/2 at 1024 kHz and so on. At a ratio of 1 the resampler gives what it gets.
  const tFilterDelay input = computeFilterDelay({128e3, 1024e3, {3, 8}, {}, false}, 1e-6, taps, status);
  const f64 interpolation = 194 * 0.25 / 1024e3 + 38 * 0.25 / 2048e3 + 16 * 0.5 / 4096e3;
  const f64 decimation = 19 / 1024e3 + 19 / 512e3 + 97 / 256e3;
  // Comes to 1 + 97 + 14 = 112 whole samples.
  const u32 word = (((19 % 2 + 19 + 19 / 2) % 2) + 97 + (1 + 19 + 9) / 2);
  EXPECT_EQ(input.samples, word);
  // The seconds are what is left beside the whole samples, and they may be negative: the filters
  // take about 62.5 samples, so 112 is too many by some 49.5. The extra delay passed in is simply
  // added.
  EXPECT_NEAR(input.seconds, interpolation + decimation - word / 128e3 + 1e-6, 1e-15);
  // An output interpolates instead.
  const tFilterDelay output = computeFilterDelay({128e3, 1024e3, {3, 8}, {}, true}, 0, taps, status);
  f64 expected = 194 * 0.25 / 128e3 + 16 * 0.5 / (128e3 * 32);
  // The rate doubles from filter to filter, so the later ones add less and less time.
  for (u32 i = 1; i < 5; ++i) expected += 38 * 0.25 / (128e3 * (1 << i));
  EXPECT_NEAR(output.seconds, expected, 1e-15);
  // For an output the whole delay is given in seconds.
  EXPECT_EQ(output.samples, 0u);
  EXPECT_EQ(status.code, 0);
}

// The ratio is 256 * 2^averaging * divider * 2^doublings: for 1000 that is 256 * 32 * 1 * 2 =
// 16384, and for a rate of 1 it is 256 * 1024 * 26 * 2 = 13631488.
TEST(Oversampling, ProgramsTheSynthesizerAndItsDelays) {
  struct {
    f64 rate;
    u32 averaging, divider, doublings, ratio, settling, alignment, fixed, filter;
  } const cases[] = {{1000, 5, 1, 1, 16384, 30, 620543, 445, 504517},
                     {25600, 1, 1, 1, 1024, 35, 98303, 153, 36037},
                     {51200, 0, 1, 1, 512, 39, 48127, 83, 20421},
                     {102400, 0, 1, 0, 256, 39, 24063, 83, 10210},
                     {1, 10, 26, 1, 13631488, 1, 17889279, 810, 15995589}};
  for (const auto& c : cases) {
    Status status;
    const auto clock = tOversampledClock::of(c.rate, status);
    const auto delay = tConverterDelay::of(clock);
    EXPECT_EQ(clock.averaging, c.averaging) << c.rate;
    EXPECT_EQ(clock.divider, c.divider) << c.rate;
    EXPECT_EQ(clock.clockDoublings, c.doublings) << c.rate;
    EXPECT_EQ(clock.getRatio(), c.ratio) << c.rate;
    // A relative check, since the rates differ by a factor of about 100000.
    EXPECT_NEAR(clock.getRate() / c.rate, 1, 1e-8) << c.rate;
    EXPECT_EQ(delay.settling, c.settling) << c.rate;
    EXPECT_EQ(delay.alignment, c.alignment) << c.rate;
    EXPECT_EQ(delay.fixed, c.fixed) << c.rate;
    EXPECT_EQ(delay.filter, c.filter) << c.rate;
    EXPECT_EQ(status.code, 0) << c.rate;
  }
  Status status;
  // 1000 * 16384 is 16.384 MHz. At 25600 the ratio 1024 gives 26.2144 MHz, the same word as in the
  // resampling test.
  EXPECT_EQ(tOversampledClock::of(1000, status).tuningWord, 703687442u);
  EXPECT_EQ(tOversampledClock::of(25600, status).tuningWord, 1125899907u);
}

// The divider stops at 255, so the clock cannot go lower. The result is still usable, and the code
// tells that the rate is not the requested one.
TEST(Oversampling, RateBelowTheLowestIsCoercedWithAWarning) {
  Status status;
  const auto clock = tOversampledClock::of(0.05, status);
  EXPECT_EQ(clock.divider, 255u);
  EXPECT_NEAR(clock.getRate(), 0.098, 1e-4);
  EXPECT_EQ(status.code, code::rateCoerced);
}

// From 100 upwards the examples go up to the next hundred, while 50 stays. An excess of 0.00005 is
// taken as rounding noise, one of 0.0002 already costs a whole step.
TEST(Oversampling, RequestedRatesAreRoundedUp) {
  for (const auto& [requested, rounded] : std::initializer_list<std::pair<f64, f64>>{
           {1234.5, 1300}, {99.5, 100}, {1200.00005, 1200}, {1200.0002, 1300}, {50, 50}})
    EXPECT_NEAR(roundRequestedRate(requested), rounded, 1e-9) << requested;
}
