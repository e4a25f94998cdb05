// Waiting for a sample clock, and the names of an engine's terminals.
#include <limits>

#include "qxmiox/timing/engineTerminalStrategy.h"
#include "qxmiox/timing/waitForSampleClock.h"
#include "tests/qxmiox/timing/fixture.h"

// Half a millisecond becomes 1 rather than 0, so a short wait does not turn into none. Both -1 and
// infinity give 0xFFFFFFFF, the wait without end. That is why 4294967.295 s is refused: it would
// come to exactly 4294967295 ms, the same number.
TEST(WaitForSampleClock, CountsMilliseconds) {
  const struct {
    f64 seconds;
    u32 milliseconds;
    std::string result;
  } cases[] = {{0.0005, 1, "0"},
               {0, 0, "0"},
               {10, 10000, "0"},
               {-1, 0xFFFFFFFF, "0"},
               {std::numeric_limits<f64>::infinity(), 0xFFFFFFFF, "0"},
               {-0.5, 0, reported(code::timeoutInvalid, {{report::timeout, -0.5}})},
               {4294967.295, 0, reported(code::timeoutInvalid, {{report::timeout, 4294967.295}})},
               {std::numeric_limits<f64>::quiet_NaN(), 0, reported(code::timeoutInvalid, {{report::timeout, "nan"}})}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.seconds);
    Status status;
    EXPECT_EQ(convertTimeout(test.seconds, status), test.milliseconds);
    EXPECT_EQ(describe(status), test.result);
  }
}

// The steps share one expert and depend on their order. An invalid timeout sends nothing. One
// answered with notFound does not count as told, so 0.5 s goes out again as 500. A wait that timed
// out does count: the second wait of 2 s sends only the plain wait operation.
TEST(WaitForSampleClock, TellsTheTimeoutOnlyWhenItIsNew) {
  constexpr u32 wait = kRuntimeMsgWaitForSampleClock, set = kRuntimeMsgSetTimeoutAndWait;
  using tSent = std::vector<std::pair<u32, u32>>;
  const struct {
    f64 seconds;
    i32 answer, result;
    tSent sent;
    u32 isLate;
  } steps[] = {
      {-10, 0, code::timeoutInvalid, {}, 0},
      {-10, 0, code::timeoutInvalid, {}, 0},
      {0.5, code::notFound, code::notFound, {{set, 500}}, 0},  // not taken
      {0.5, 0, 0, {{set, 500}}, 0},
      {0.5, 209800, 209800, {{wait, 0}}, 1},
      {0.5, -209800, -209800, {{wait, 0}}, 1},
      {2, code::runtimeWaitTimedOut, code::waitTimedOut, {{set, 2000}}, 0},
      {2, code::runtimeWaitTimedOut, code::waitTimedOut, {{wait, 0}}, 0},
      {2, 0, 0, {{wait, 0}}, 0},
  };
  tTask task;
  tWaitForNextSampleClockExpert expert;
  expert.bind(&task, 5);
  for (const auto& step : steps) {
    SCOPED_TRACE(&step - steps);
    Status status;
    u32 isLate = 0;
    // The log is emptied for each step, so sent holds just what this one wait caused.
    task.sent.clear();
    task.result = step.answer;
    expert.waitForNextSampleClock(step.seconds, isLate, status);
    EXPECT_EQ(status.code, step.result);
    EXPECT_EQ(task.sent, step.sent);
    EXPECT_EQ(isLate, step.isLate);
  }
  task.sent.clear();
  // Binding drops the remembered timeout; otherwise 2 s, the same as in the last step, would go
  // out as a plain wait.
  expert.bind(&task, 6);  // another stream knows no timeout
  Status status;
  u32 isLate = 0;
  task.result = 0;
  expert.waitForNextSampleClock(2, isLate, status);
  EXPECT_EQ(task.sent, (tSent{{set, 2000}}));
}

TEST(EngineTerminals, AreNamedWhenTheRuntimeHasChosen) {
  struct tBench : tClockBench {
    using tClockBench::tClockBench;
    // There is no attribute map here, so at(), set() and reset() must not be used on this bench.
    iAttribute* find(i32) override { return nullptr; }
  } t("PXIe-R572");
  tUnknownTimingEngineDeferredRoutingRetrievalStrategy strategy(t.task, 3, *t.terminals, t.module->getGUID(), t.caps);
  // The last two are for the failures below: other has an id the strategy does not serve, and
  // wrong holds a number under the id of a terminal.
  tAttribute<Name> start{attribute::startTriggerTerminal}, source{attribute::sampleClockSource}, other{1};
  tAttribute<u32> engine{attribute::timingEngine}, wrong{attribute::syncPulseTerminal};
  // From here on, reading either attribute asks the strategy, which gets the engine number from
  // the task's answer.
  start.retrieval = engine.retrieval = &strategy;
  t.task.answer = 1;

  t.task.isReady = 0;
  EXPECT_EQ(read(engine, t.status), 0u);
  EXPECT_EQ(t.status.code, code::timingEngineNotKnown);
  // The same status is expected to be 0 further down, so the error just provoked has to go first.
  t.status.clear();
  t.task.isReady = 1;
  EXPECT_EQ(read(engine, t.status), 1u);
  EXPECT_EQ(read(start, t.status), u"/Dev1/te1/StartTrigger");
  // A value set by the user wins over retrieval: the task still answers 1, yet 0 is read.
  engine.setValue(kUser, 0, t.status);
  EXPECT_EQ(read(engine, t.status), 0u);  // that of the next run
  // fill() is handed the engine directly, so the name has te0 although the task's answer is 1.
  strategy.fill(source, 0, t.status);
  EXPECT_EQ(source.coerced, u"/Dev1/te0/SampleClockTimebase");
  EXPECT_EQ(t.status.code, 0);

  for (auto [a, expected] :
       {std::pair<iAttribute*, i32>{&other, code::internalInconsistency}, {&wrong, code::wrongClass}}) {
    Status status;
    strategy.fill(*a, 0, status);
    EXPECT_EQ(status.code, expected);
  }
}
