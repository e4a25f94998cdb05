// Timebase, divisor and rate of the sample clock.
#include "tests/qxmiox/ai/timing/fixture.h"

using namespace attribute;

// The expected text is compared whole with describe(status), so the entries have to stand in the
// order in which they are reported. The rate is the one worked out: a wanted divisor of 250 on 100
// MHz is reported as 4e5.
static std::string tooFast(f64 rate, f64 highest) {
  return reported(code::rateTooHighForTimebase,
                  {{report::attribute, sampleClockRate}, {report::value, rate}, {report::upperBound, highest}});
}
// Takes the source as the user wrote it, so "OnboardClock" is expected under that name and not as
// the 20 MHz terminal behind it.
static std::string timebaseConflict(const char* source, f64 rate) {
  return reported(code::timebaseRateConflict, {{report::attribute, timebaseSource},
                                               {report::conflictingValue, source},
                                               {report::attribute, timebaseRate},
                                               {report::conflictingValue, rate}});
}

// A zero or null input means that the user leaves the attribute unset. Rows with a fatal result
// give no divisor, rate or actual source, as the loop stops before it compares them.
struct tClockCase {
  const char16_t* source = nullptr;  // of the timebase, as the next ones when set by the user
  f64 timebase = 0, wanted = 0;
  u32 wantedDivisor = 0;
  // "0" is what describe gives for a commit with nothing to report.
  std::string result = "0";
  u32 divisor = 0;
  f64 rate = 0;
  // The full terminal name with the device in front, even where the user gave the short one.
  const char16_t* actualSource = nullptr;
};

// With neither source nor timebase rate given, the fastest timebase whose divisor fits 32 bits
// wins. 0.001 S/s needs 1e11 from 100 MHz and 2e10 from 20 MHz, both above 4294967295, but 1e8
// from 100 kHz. 0.02 S/s needs 5e9 from 100 MHz, yet 1e9 from 20 MHz. At 1e-6 S/s even 100 kHz
// needs 1e11, so the divisor stops at 0xFFFFFFFF and the coercion is reported.
TEST(SampleClock, IsDividedFromTheRightTimebase) {
  // Divisors are rounded down: 100e6 / 70000 = 1428.57 becomes 1428, which runs slightly faster
  // than wanted. A timebase rate given for an onboard source has to agree with it: 5e-8 Hz off 20
  // MHz passes, 21 MHz conflicts. An external source without a rate fails in two ways, depending
  // on whether a rate or a divisor is wanted. On 100 kHz the limit is 50000, half the timebase,
  // and not the 250000 of the converter.
  const tClockCase cases[] = {
      {.wanted = 1000, .divisor = 100000, .rate = 1000, .actualSource = u"/Dev1/100MHzTimebase"},
      {.wanted = 70000, .divisor = 1428, .rate = 100e6 / 1428, .actualSource = u"/Dev1/100MHzTimebase"},
      {.wanted = 0.001, .divisor = 100'000'000, .rate = 0.001, .actualSource = u"/Dev1/100kHzTimebase"},
      {.wanted = 0.02, .divisor = 1'000'000'000, .rate = 0.02, .actualSource = u"/Dev1/20MHzTimebase"},
      {.wanted = 1e-6,
       .result = reported(code::divisorCoerced),
       .divisor = 0xFFFFFFFF,
       .rate = 1e5 / 0xFFFFFFFF,
       .actualSource = u"/Dev1/100kHzTimebase"},
      {.wantedDivisor = 500, .divisor = 500, .rate = 2e5, .actualSource = u"/Dev1/100MHzTimebase"},
      {.wanted = 250001, .result = tooFast(250001, 250000)},  // of the converter
      {.wantedDivisor = 250, .result = tooFast(4e5, 250000)},
      {.source = u"20MHzTimebase",
       .wanted = 1000,
       .divisor = 20000,
       .rate = 1000,
       .actualSource = u"/Dev1/20MHzTimebase"},
      {.source = u"20MHzTimebase",
       .timebase = 20e6 + 5e-8,
       .wanted = 1000,
       .divisor = 20000,
       .rate = 1000,
       .actualSource = u"/Dev1/20MHzTimebase"},
      {.source = u"20MHzTimebase", .timebase = 21e6, .wanted = 1000, .result = timebaseConflict("20MHzTimebase", 21e6)},
      {.source = u"OnboardClock",
       .timebase = 20e6,
       .wanted = 1000,
       .divisor = 20000,
       .rate = 1000,
       .actualSource = u"/Dev1/20MHzTimebase"},
      {.source = u"OnboardClock", .timebase = 30e6, .wanted = 1000, .result = timebaseConflict("OnboardClock", 30e6)},
      {.source = u"PFI5",
       .timebase = 5e6,
       .wanted = 1000,
       .divisor = 5000,
       .rate = 1000,
       .actualSource = u"/Dev1/PFI5"},
      {.source = u"PFI5",
       .wanted = 1000,
       .result = reported(code::rateNotDerivable, {{report::attribute, timebaseRate},
                                                   {report::conflictingValue, 100e6},
                                                   {report::attribute, sampleClockRate},
                                                   {report::conflictingValue, 1000},
                                                   {report::attribute, sampleClockDivisor},
                                                   {report::conflictingValue, "-"}})},
      {.source = u"PFI5", .wantedDivisor = 500, .result = reported(code::noValue, {{report::attribute, timebaseRate}})},
      {.source = u"100kHzTimebase", .wanted = 1e5, .result = tooFast(1e5, 50000)},
  };
  for (const tClockCase& test : cases) {
    SCOPED_TRACE(&test - cases);
    // A new bench for each row, so that no coerced value or route of an earlier commit can
    // influence the choice.
    tSampleLevelBench t;
    if (test.source) t.setName(timebaseSource, test.source);
    if (test.timebase) t.set(timebaseRate, test.timebase);
    if (test.wanted) t.set(sampleClockRate, test.wanted);
    if (test.wantedDivisor) t.set(sampleClockDivisor, test.wantedDivisor);
    Status status = t.commit();
    // Compared before the fatal check, so that refused rows are tested too.
    EXPECT_EQ(describe(status), test.result) << test.wanted;
    if (status.isFatal()) continue;
    EXPECT_EQ(t.getRecord().controller.timebaseDivisor, test.divisor) << test.wanted;
    EXPECT_DOUBLE_EQ(t.at<f64>(sampleClockRate).coerced, test.rate);
    EXPECT_EQ(t.at<Name>(timebaseSource).coerced, test.actualSource);
  }
}

// One bench goes through all commits, so each step depends on the settings before it. A commit has
// to start from what the user wants and not from the timebase chosen last time.
TEST(SampleClock, FollowsTheUserFromCommitToCommit) {
  tSampleLevelBench t;
  // The parameter hides the namespace code within the lambda. The source is returned even when the
  // expectation on the status fails.
  const auto commitWith = [&t](i32 code = 0) {
    Status status = t.commit();
    EXPECT_EQ(describe(status), std::to_string(code));
    return t.task.getSourceOf(u"ai/SampleClockTimebase");
  };
  t.set(sampleClockRate, 0.001);
  EXPECT_EQ(commitWith(), u"100kHzTimebase");
  t.set(sampleClockRate, 2e5);  // out of reach for the timebase of the last commit
  EXPECT_EQ(commitWith(), u"100MHzTimebase");
  // 100e6 / 2e5 = 500, whereas 100 kHz ends at 50000 S/s.
  EXPECT_EQ(t.getRecord().controller.timebaseDivisor, 500u);
  EXPECT_EQ(t.task.getSourceOf(u"ai/SampleClock"), u"ai/SampleClockTimebase");

  // The new timebase is set together with an external sample clock, so it has no effect until the
  // onboard clock is chosen again.
  t.setName(timebaseSource, u"PFI4");
  t.set(timebaseRate, 9e6);
  t.setName(sampleClockSource, u"PFI2");
  t.set(sampleClockEdge, value::falling);
  EXPECT_EQ(commitWith(), u"100MHzTimebase");  // an external sample clock leaves nothing to divide
  // The exclamation mark stands for the falling edge set above.
  EXPECT_EQ(t.task.getSourceOf(u"ai/SampleClock"), u"!PFI2");
  EXPECT_EQ(t.at<f64>(sampleClockRate).coerced, 2e5);
  t.setName(sampleClockSource, u"OnboardClock");
  // PFI4 and its 9 MHz were not set again, so the commit must have kept them: 9e6 / 2e5 = 45.
  EXPECT_EQ(commitWith(), u"PFI4");
  EXPECT_EQ(t.getRecord().controller.timebaseDivisor, 45u);
}

// The task is committed with a sample clock first, so that the switch to on demand has a divided
// rate and a delay to get rid of.
TEST(SampleClock, OnDemandTasksRunOnSoftware) {
  tSampleLevelBench t;
  t.set(sampleClockRate, 70000.0);  // gives 70028 S/s
  t.set(startTriggerDelay, 1000.0);
  // In ticks the delay reaches the controller as the number given.
  t.set(startTriggerDelayUnits, value::ticks);
  EXPECT_EQ(t.commit().code, 0);
  EXPECT_EQ(t.getRecord().controller.startDelay, 1000u);
  t.set(sampleTimingType, value::onDemand);
  EXPECT_EQ(t.commit().code, 0);
  EXPECT_EQ(t.task.getSourceOf(u"ai/SampleClock"), u"Software");
  EXPECT_EQ(t.getRecord().controller.onDemand, 1u);
  EXPECT_EQ(t.getRecord().controller.startDelay, 0u);
  // Without a division the rate is again the wanted one, no longer the 70028 of the first commit.
  EXPECT_EQ(t.at<f64>(sampleClockRate).coerced, 70000);
}

// The maximum is a rate that the timebase can really be divided to. For the PXIe-R869 the divisors
// are 1111111 for 100 MHz, 222223 for 20 MHz and 1112 for 100 kHz, which gives about 90.000009,
// 89.999685 and 89.928 S/s.
TEST(SampleClock, IsLimitedByTheConverter) {
  const struct {
    const char* model;
    const char16_t* timebase;
    f64 maximum;
  } cases[] = {{"PXIe-R812", u"100MHzTimebase", 250000},
               {"PXIe-R812", u"20MHzTimebase", 250000},
               {"PXIe-R812", u"100kHzTimebase", 50000},
               {"PXIe-R869", u"100MHzTimebase", 90.0000090000009},
               {"PXIe-R869", u"20MHzTimebase", 89.99968500110249},
               {"PXIe-R869", u"100kHzTimebase", 89.92805755395683}};
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    tSampleLevelBench t(test.model);
    // Lower than each maximum in the table, so that the commit succeeds whatever the timebase.
    t.set(sampleClockRate, 10.0);
    t.setName(timebaseSource, test.timebase);
    EXPECT_EQ(t.commit().code, 0);
    EXPECT_DOUBLE_EQ(t.expert->getMaximumSampleClockRate(t.status), test.maximum) << test.model;
  }
  // The missing timebase rate does no harm here, since the sample clock comes from PFI6 and
  // nothing is divided. The limit is then that of the converter alone.
  tSampleLevelBench external;  // at an unknown rate
  external.setName(timebaseSource, u"PFI5");
  external.setName(sampleClockSource, u"PFI6");
  external.set(sampleClockRate, 10.0);
  EXPECT_EQ(external.commit().code, 0);
  EXPECT_EQ(external.expert->getMaximumSampleClockRate(external.status), 250000);
}

// A new rate on a running task goes out as a message with the new divisor, on the timebase already
// in use. So 0.01 S/s is coerced to 100e6 / 0xFFFFFFFF, about 0.023 S/s, although 20 MHz could be
// divided to it.
TEST(SampleClock, ChangesWhileTheTaskRuns) {
  tSampleLevelBench t;
  t.set(sampleClockRate, 1000.0);
  ASSERT_EQ(t.commit().code, 0);
  // Set by hand after the commit, as the bench starts nothing.
  t.task.isRunning = 1;
  // The rows share one bench and build on each other: the second repeats the first, and the last
  // expects the divisor left by the one before.
  const struct {
    f64 wanted;
    // What the task answers to the message. With 0 the rate is taken over but the divisor in force
    // stays: 33333 is sent for 3000 S/s while 50000 remains.
    u32 answer;
    std::string result;
    // isChanged is the return value of setValueAndCommit, and a sent of 0 means that no message
    // may go out.
    u32 isChanged, sent, divisor;
    f64 rate;
  } cases[] = {
      {2000, 1, "0", 1, 50000, 50000, 2000},
      {2000, 1, "0", 0, 0, 50000, 2000},      // nothing new
      {3000, 0, "0", 1, 33333, 50000, 3000},  // the next commit brings it in force
      {4000, 1, "0", 1, 25000, 25000, 4000},
      {0.01, 1, reported(code::rateCoerced), 1, 0xFFFFFFFF, 0xFFFFFFFF, 100e6 / 0xFFFFFFFF},
      {250001, 1,
       reported(code::newRateTooHigh, {{report::attribute, timebaseRate},
                                       {report::value, 100e6},
                                       {report::rate, 250001},
                                       {report::windowLow, 100e6 / 0xFFFFFFFF},
                                       {report::windowHigh, 250000}}),
       0, 0, 0xFFFFFFFF, 100e6 / 0xFFFFFFFF},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    Status status;
    // Cleared for each row, or the messages of earlier rows would be compared again.
    t.task.sent.clear();
    t.task.answer = test.answer;
    EXPECT_EQ(t.at<f64>(sampleClockRate).setValueAndCommit(kUser, test.wanted, status), test.isChanged);
    EXPECT_EQ(describe(status), test.result);
    std::vector<std::pair<u32, u32>> expected;
    if (test.sent) expected.push_back({kRuntimeMsgChangeInputDivisor, test.sent});
    EXPECT_EQ(t.task.sent, expected) << test.wanted;
    EXPECT_EQ(t.at<u32>(sampleClockDivisor).coerced, test.divisor) << test.wanted;
    EXPECT_DOUBLE_EQ(t.at<f64>(sampleClockRate).coerced, test.rate);
  }
  t.task.isRunning = 0;
  t.setName(sampleClockSource, u"PFI2");  // leaves nothing to divide
  t.set(sampleClockRate, 1000.0);
  ASSERT_EQ(t.commit().code, 0);
  t.task.sent.clear();
  // The change counts as made, but a stopped task with an external clock has no divisor to send.
  EXPECT_TRUE(t.at<f64>(sampleClockRate).setValueAndCommit(kUser, 2000, t.status)) << "for the next commit";
  EXPECT_EQ(t.status.code, 0);
  EXPECT_TRUE(t.task.sent.empty());
}
