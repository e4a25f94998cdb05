// The measurements that calibrators make.
#include "foundation/atExit.h"
#include "qxmior/cal/couplingSettling.h"
#include "qxmior/cal/internalTask.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
using nQXMSAI100::getTimingAttribute;

// Creates internal tasks on simulated modules and checks what reads return, which errors they
// report, how long inputs settle and what level outputs keep. A test creates a task for some
// channels, sets its attributes and then reads or writes, which can be repeated on the same task.
// Bench terminals supply the input voltages and show the output levels. Errors go through the
// status passed in, so tests that expect one clear it or use another before going on.
struct tInternalTaskTest : testing::Test {
  static void simulate(tModule& module) { module.isSimulated = true; }  // needs no constants
  tDevice device{"PXIe-R812", simulate};
  Status status;
  tInternalTask task;
};

TEST_F(tInternalTaskTest, ReadsChannelAfterChannelOrScanAfterScan) {
  device->bench.terminals[u"ai0"] = {.dc = 1};
  device->bench.terminals[u"ai1"] = {.dc = -2};
  task.create(device.channel, {.channels = u"Dev1/ai0:1", .rate = 1000, .samples = 3}, status);
  task.setChannel(attribute::inputRangeHigh, 10.0, status);
  task.setChannel(attribute::inputRangeLow, -10.0, status);
  bool hasSettled = false;
  // The function passed in runs after the task is committed and before it starts, which is where a
  // calibrator can wait for its inputs to settle.
  const auto volts = task.read(3, 1, status, [&](Status&) {
    u32 state = 0;
    nQXMSAI100::MAPIGetTaskState(*task.operator->(), state, status);
    hasSettled = state == 3;  // committed, not running
  });
  EXPECT_TRUE(hasSettled);
  ASSERT_EQ(volts.size(), 6u);
  // Voltages come channel after channel: 0 to 2 are ai0, 3 to 5 are ai1. The raw codes below come
  // scan after scan, so 0, 2 and 4 are ai0 and 1, 3 and 5 are ai1.
  EXPECT_NEAR(volts[2], 1, 1e-3);
  EXPECT_NEAR(volts[3], -2, 1e-3);
  const auto codes = task.read<i16>(3, 1, status);  // a task can run again
  ASSERT_EQ(codes.size(), 6u);
  EXPECT_EQ(codes[0], codes[4]);
  // Both channels have the same range, so -2 V gives about -2 times the code of 1 V; rounding can
  // add two codes.
  EXPECT_NEAR(codes[1], -2 * codes[0], 2);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tInternalTaskTest, TellsWhatWentWrongWithARead) {
  EXPECT_TRUE(task.read(3, 1, status).empty());
  EXPECT_EQ(status.code, code::notFound);
  status.clear();
  task.create(device.channel, {.channels = u"Dev1/ai0", .rate = 1000, .samples = 3}, status);
  // The task acquires 3 samples, so the fifth never comes and the short timeout ends the read.
  EXPECT_TRUE(task.read(5, 0.01, status).empty());
  EXPECT_EQ(status.code, code::calibrationReadFailed);  // not readTimedOutByTask: the user knows of no task
  status.clear();
  EXPECT_EQ(task.read(3, 1, status).size(), 3u);  // the task was given free
  // A create that fails leaves no task at all, neither a half-made one nor the one before it.
  task.create(device.channel, {.channels = u"Dev1/ai9"}, status);
  EXPECT_LT(status.code, 0);
  EXPECT_FALSE(task.exists());
}

TEST_F(tInternalTaskTest, ValuesOfSeveralChannelsMustAgree) {
  task.create(device.channel, {.channels = u"Dev1/ai0:2", .rate = 1000, .samples = 4}, status);
  task.setChannel(attribute::inputRangeHigh, 5.0, status);
  task.setChannel(attribute::inputRangeLow, -5.0, status);
  EXPECT_EQ(task.getChannel<f64>(attribute::inputRangeHigh, status), 5);
  EXPECT_EQ(getTimingAttribute<f64>(*task.operator->(), attribute::sampleClockRate, status), 1000);
  EXPECT_EQ(getTimingAttribute<u64>(*task.operator->(), attribute::samplesPerChannel, status), 4u);
  EXPECT_EQ(status.code, 0);
  // From here ai2 has another range than ai0 and ai1. Asking for the range of channels that
  // disagree gives an error and 0; no list of channels means all of the task's.
  nQXMSAI100::setChannelAttribute(*task.operator->(), attribute::inputRangeHigh, 10.0, status, {u"Dev1/ai2"});
  nQXMSAI100::setChannelAttribute(*task.operator->(), attribute::inputRangeLow, -10.0, status, {u"Dev1/ai2"});
  const struct {
    std::vector<Name> channels;
    i32 code;
  } cases[] = {{{}, code::valuesDifferOnAllChannels},
               {{u"Dev1/ai1", u"Dev1/ai2"}, code::valuesDifferOnChannels},
               {{u"Dev1/ai0", u"Dev1/ai1"}, 0}};
  for (const auto& [channels, code] : cases) {
    SCOPED_TRACE(code);
    Status own;
    EXPECT_EQ(task.getChannel<f64>(attribute::inputRangeHigh, own, channels), code ? 0 : 5);
    EXPECT_EQ(own.code, code);
  }
  Status own;
  // The attribute holds an f64. Asking for another type is an error and isn't converted.
  task.getChannel<u32>(attribute::inputRangeHigh, own);
  EXPECT_EQ(own.code, code::wrongClass);
}

TEST_F(tInternalTaskTest, InputsSettleAfterAChangeOfTheirCoupling) {
  const tFastClock clock;
  constexpr tSettlingTimes times{.toDC = 30, .toAC = 3500, .unchanged = 1};
  tCouplingSettling settling;
  task.create(device.channel, {.channels = u"Dev1/ai0"}, status);
  // Returns by how much the clock moved during the wait. The first wait and the one after forget()
  // don't know the coupling and take the full 30; the one between finds it unchanged and takes 1.
  const auto wait = [&] {
    const u64 before = clock.now;
    settling.wait(task, times, status);
    return clock.now - before;
  };
  EXPECT_EQ(wait(), 30'000u);
  EXPECT_EQ(wait(), 1'000u);
  settling.forget();
  EXPECT_EQ(wait(), 30'000u);
  EXPECT_EQ(status.code, 0);
}

TEST(InternalTask, DrivesOutputs) {
  tDevice device("PXIe-R838", tInternalTaskTest::simulate);
  Status status;
  {
    tInternalTask task;
    // Destroys the task when the block ends, before the levels are checked, and reports into the
    // outer status.
    AtExit end(status, [&](Status& own) { task.destroy(own); });
    task.create(device.channel,
                {.channels = u"Dev1/ao0:1", .channelType = value::analogOutput, .rate = 1000, .samples = 2}, status);
    task.setOutputRange(10, 0, status);
    // Values are given channel after channel: ao0 gets 1 and 2, ao1 gets 3 and 4. The last value
    // of each stays at the output, hence 2 V and 4 V below.
    task.write(std::vector<f64>{1, 2, 3, 4}, status);
    task.write(std::vector<f64>{1, 2, 3, 4}, status);
  }
  EXPECT_NEAR(device->bench.level(u"ao0"), 2, 1e-3);
  EXPECT_NEAR(device->bench.level(u"ao1"), 4, 1e-3);
  {
    tInternalTask task;
    task.create(device.channel,
                {.channels = u"Dev1/ao1", .channelType = value::analogOutput, .timing = value::onDemand, .samples = 1},
                status);
    // The code is written as it is, without the module's constants, so the level can be compared
    // to within 0.1 µV.
    task.setChannel(attribute::bypassCalibration, u32{1}, status);
    task.setOutputRange(16, 0, status);
    task.writeCodes(std::array<u16, 1>{6279}, status);
  }
  EXPECT_NEAR(device->bench.level(u"ao1"), 3.2001917, 1e-7);
  EXPECT_EQ(status.code, 0);
}

TEST(TaskAttributes, TriggersHaveAMasterOfTheirOwn) {
  for (const i32 id : {4960, 5635, 12583, 12618}) EXPECT_TRUE(nQXMSAI100::isTriggerMasterTimingAttribute(id)) << id;
  // 4961, 5634 and 12619 are direct neighbours of accepted numbers, so a limit that is off by one
  // is noticed.
  for (const i32 id : {-1, 4932, 4961, 5634, 6397, 12619})
    EXPECT_FALSE(nQXMSAI100::isTriggerMasterTimingAttribute(id)) << id;
}
}  // namespace
}  // namespace nOSTRA100
