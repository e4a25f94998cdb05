// Whole tasks on a simulated module.
#include <cmath>
#include <numbers>

#include "platform/qxmdbgu/create.h"
#include "tests/families/measurement.h"
#include "tests/qxmiox/transfer/operations.h"

namespace {
// About 305 microvolts. The range spans codes from -32767 to 32767, and 32767 * kCode is 10 V.
constexpr f64 kCode = 20 / 65534.0;  // volts, in the range of 10 V

struct tVondra : tMeasurement {
  explicit tVondra(const Wide& channels) : tMeasurement("PXIe-R812", true) { add(channels); }
};
// Empties the record as it reads it, so a later call tells only what came after this one. Entries
// with the number 0 are left out.
std::string takeTraffic(modules::tModule& module) {  // what its supervisors were told
  std::string text;
  for (const modules::tTraffic& one : std::exchange(module.traffic, {}))
    if (one.number) addOperation(text, one.receiver, one.number);
  return text;
}
}  // namespace

TEST(Vondra, OnDemand) {
  tVondra vondra(u"ai0:1");
  // A whole number of codes, about 5.00015 V, so the reading must match it exactly. The -3 V of
  // the other channel falls between two codes, at about -9830.1, and may be off by half a code.
  vondra.module->bench.terminals[u"ai0"].dc = 16384 * kCode;
  vondra.module->bench.terminals[u"ai1"].dc = -3;
  vondra.setTiming(attribute::sampleTimingType, value::onDemand);
  const auto volts = vondra.read(1);
  EXPECT_DOUBLE_EQ(volts[0][0], 16384 * kCode);
  EXPECT_NEAR(volts[1][0], -3, kCode / 2);
  // Undoes the commit while the test can still look at the traffic. The expected text ends with TC
  // 4, DT 4, CI 4, the reverse of the order in which the three receivers appear at its start.
  vondra.task->uncommit(vondra.status);
  EXPECT_EQ(takeTraffic(*vondra.module),
            "CI 1, DT 1, TC 1, TC 4100, CI 4100, CI 2, TC arm, DT 2, DT 3, CI 3, CI 4101, TC 4101, TC 4, DT 4, CI 4");
}

TEST(Vondra, CalibrationMendsTheFrontEnd) {
  constexpr f64 gainError = 0.02, offsetError = 0.03, weight = 20 / 65536.0;
  tMeasurement vondra("PXIe-R812");  // not simulated: calibration data count
  vondra.module->bench.terminals[u"ai1"].dc = 7;
  vondra.module->bench.errors[{u"ai1", 10}] = {gainError, offsetError};

  // 8 channels of 34 words make 272.
  std::vector<f32> blob(272);  // 34 words a channel: four polynomials, then gain and offset of each range
  for (u32 channel = 0; channel < 8; ++channel) {
    f32* const words = &blob[34 * channel];
    // The word holds the bits of the integer 3. Storing 3.0f would leave another bit pattern
    // there.
    words[0] = std::bit_cast<f32>(3u);  // order
    words[2] = 1;
    // The two constants undo the error of the front end. At 7 V it delivers 7 * 1.02 + 0.03 = 7.17
    // V; dividing by 1.02 gives 7.0294, and the offset of -0.03 / 1.02 = -0.0294 brings that back
    // to 7.
    words[32] = static_cast<f32>(weight / (1 + gainError));
    words[33] = static_cast<f32>(-offsetError / (1 + gainError));
  }
  nQXMHWCF100::tDeviceObjectRef object;
  std::shared_ptr<nQXMHWCF100::iCapability> capability;
  std::shared_ptr<nQXMHWCF100::iCalibrationData> data;
  nQXMHWCF100::openStorage()->getDeviceObject(vondra.module->getGUID(), object);
  nQXMHWCF100::tMHWConfiguration::getCapabilityByCLSID(*object, nQXMHWCF100::kCalibrationCapability, capability,
                                                       vondra.status);
  capability->getInterface(calibrationBlobInterface, data);
  // The size is in bytes, 272 * 4 = 1088. The blob is stored before the channel is added and the
  // first reading taken.
  data->write(static_cast<u32>(blob.size() * sizeof blob[0]), blob.data());

  vondra.add(u"ai1");
  vondra.setTiming(attribute::sampleTimingType, value::onDemand);
  EXPECT_NEAR(vondra.read(1)[0][0], 7, weight);
}

TEST(Vondra, FiniteAndContinuous) {
  tVondra vondra(u"ai1");
  vondra.module->bench.terminals[u"ai1"] = {.amplitude = 4, .frequency = 100};
  for (const i32 mode : {value::finite, value::continuous}) {
    SCOPED_TRACE(mode);
    vondra.setClock(10000, 1000, mode);
    for (const u32 first : {0u, 1000u}) {  // a finite task starts again for the second read
      const auto volts = vondra.read(1000)[0];
      const u32 origin = mode == value::continuous ? first : 0;
      for (u32 i = 0; i < 1000; ++i) {
        // 100 Hz at 10 kS/s gives 100 samples a period. The reading may miss the sine by half a
        // code; 1e-9 covers the rounding of the computation.
        ASSERT_NEAR(volts[i], 4 * std::sin(2 * std::numbers::pi * 100 * (origin + i) / 10000), kCode / 2 + 1e-9) << i;
      }
    }
    // Ends the run before the next pass sets the clock for the other mode.
    vondra.task->stop(vondra.status);
  }
  EXPECT_EQ(describe(vondra.status), "0");
}

TEST(Vondra, RateChangesWhileItRuns) {
  tVondra vondra(u"ai1");
  vondra.module->bench.terminals[u"ai1"] = {.amplitude = 4, .frequency = 100};
  vondra.setClock(10000, 1000, value::continuous);
  vondra.read(50);  // half a period
  // 50 samples at 10 kS/s last 5 ms. From here time runs on over both changes of the rate, so a
  // sample lost or repeated at a change would shift the sine and fail the comparison.
  f64 time = 0.005;
  for (const f64 rate : {20000.0, 5000.0}) {
    SCOPED_TRACE(rate);
    vondra.setTiming(attribute::sampleClockRate, rate);
    const auto volts = vondra.read(100);
    for (const f64 one : volts[0]) {
      ASSERT_NEAR(one, 4 * std::sin(2 * std::numbers::pi * 100 * time), kCode / 2 + 1e-9);
      time += 1 / rate;
    }
  }
  // The settings test finds a maximum of 250000 for this module.
  setTimingAttribute(*vondra.task, attribute::sampleClockRate, 300000.0, vondra.status);
  EXPECT_EQ(vondra.status.code, code::newRateTooHigh);
}

TEST(Vondra, SmallestRangeThatHoldsTheLimits) {
  tVondra vondra(u"ai0");
  vondra.module->bench.terminals[u"ai0"].dc = 0.5;
  vondra.setTiming(attribute::sampleTimingType, value::onDemand);
  // A range is known by its code, which is its full width divided by 65534. Limits of 0 and 5 V
  // need the range of 5 V, which is 10 V wide; 1.5 V does not fit into 1 V and takes 2 V. The last
  // two cases are refused: 20 V is too much, and the limits 1 and 0 are reversed.
  struct {
    f64 low, high, code;  // volts a code; 0: refused
  } const cases[]{{0, 1, 2 / 65534.0}, {-1.5, 1.5, 4 / 65534.0}, {0, 5, 10 / 65534.0}, {-20, 20, 0}, {1, 0, 0}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.high);
    vondra.set(attribute::inputMinimum, c.low);
    vondra.set(attribute::inputMaximum, c.high);
    if (c.code == 0) {
      EXPECT_NE(vondra.verify(), "0");
      continue;
    }
    const f64 volts = vondra.read(1)[0][0];
    EXPECT_NEAR(volts, 0.5, c.code / 2);
    // A reading is a whole number of codes, which shows the range in use: 0.5 V in the range of 5
    // V is read as 3277 codes of 10 / 65534 V.
    EXPECT_NEAR(std::remainder(volts, c.code), 0, 1e-12);
  }
}

TEST(Vondra, SinglePointWaitsForTheSampleClock) {
  tVondra vondra(u"ai0");
  vondra.module->bench.terminals[u"ai0"].dc = 1;
  vondra.setClock(100, 1, value::hardwareTimedSinglePoint);
  vondra.task->start(vondra.status);
  auto* clock = interfaceOf<nQXMEL200::iWaitForNextSampleClockExpert>(vondra.getDeviceExpert(), vondra.status);
  ASSERT_NE(clock, nullptr);
  for (int i = 0; i < 3; ++i) {
    // Starts at 1 so that the 0 expected below must have been written by the call.
    u32 isLate = 1;
    clock->waitForNextSampleClock(1, isLate, vondra.status);
    EXPECT_EQ(isLate, 0u);
    EXPECT_NEAR(vondra.read(1)[0][0], 1, kCode / 2);
  }
  vondra.task->stop(vondra.status);
  EXPECT_EQ(describe(vondra.status), "0");
}

TEST(Vondra, ModuleLeavesWhileItsTaskRuns) {
  tVondra vondra(u"ai0:7");
  vondra.setClock(1000, 1000, value::continuous);
  vondra.task->start(vondra.status);
  ASSERT_EQ(describe(vondra.status), "0");
  modules::unplug(vondra.module->getGUID());
  // 10 samples for each of the 8 channels.
  std::array<f64, 80> volts;
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), 10);
  u64 count = 0;
  vondra.task->getReader()->read(0, 10, strategy, count, 0, vondra.status);
  EXPECT_LT(vondra.status.code, 0);
  EXPECT_EQ(count, 0u);
}

TEST(Vondra, TasksShareTheModule) {
  tVondra first(u"ai0");
  first.module->bench.terminals[u"ai0"].dc = 1;
  first.module->bench.terminals[u"ai1"].dc = 2;
  first.setClock(1000, 100, value::continuous);
  EXPECT_NEAR(first.read(10)[0][9], 1, kCode / 2);
  {
    // The second task sits on the module of the first and takes an on-demand reading while the
    // first runs. It is gone at the end of this block, and the first must still deliver its own
    // channel.
    tMeasurement second(first.module);
    second.add(u"ai1");
    second.setTiming(attribute::sampleTimingType, value::onDemand);
    EXPECT_NEAR(second.read(1)[0][0], 2, kCode / 2);
  }
  EXPECT_NEAR(first.read(10)[0][9], 1, kCode / 2);
}

TEST(Vondra, DestroyedInEveryState) {
  // up is what a commit tells the supervisors and down what takes it back. A run puts its own
  // operations between them, and the text is the same whether the task is stopped first or
  // destroyed while running.
  const std::string up = "CI 1, TC 1, ", down = "TC 4, CI 4",
                    run = up + "TC 4100, CI 4100, CI 2, TC arm, CI 3, CI 4101, TC 4101, " + down;
  const struct {
    std::function<void(tVondra&)> step;
    std::string traffic;
  } cases[]{
      {[](tVondra&) {}, ""},
      {[](tVondra& one) { one.task->verify(one.status); }, ""},
      {[](tVondra& one) { one.task->commit(one.status); }, up + down},
      {[](tVondra& one) { one.read(10); }, run},
      {[](tVondra& one) { (one.task->start(one.status), one.task->stop(one.status)); }, run},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    // Keeps the module alive beyond the task, because the traffic of the destructor can be read
    // only after the inner block.
    std::shared_ptr<modules::tModule> module;
    {
      tVondra vondra(u"ai0");
      module = vondra.module;
      vondra.setClock(1000, 100, value::continuous);
      c.step(vondra);
      EXPECT_EQ(describe(vondra.status), "0");
    }
    EXPECT_EQ(takeTraffic(*module), c.traffic);
  }
  tVondra vondra(u"ai0");
  vondra.module->fail(action::start, code::notFound);
  vondra.task->start(vondra.status);
  EXPECT_EQ(vondra.status.code, code::notFound);
}

// The first channel decides for all of them.
TEST(Vondra, ChannelsTellTheSameOfTheirTransfer) {
  tVondra vondra(u"ai0:1");
  vondra.setClock(1000, 10);
  EXPECT_EQ(vondra.verify(), "0");
  EXPECT_EQ(vondra.get<u32>(attribute::inputMemoryMapped, 1), 1u);
  // Writes to ai0 alone; the value read at index 1 must follow it after verify.
  vondra.set(attribute::inputMemoryMapped, 0u, {vondra.module->getName() + u"/ai0"});
  EXPECT_EQ(vondra.verify(), "0");
  EXPECT_EQ(vondra.get<u32>(attribute::inputMemoryMapped, 1), 0u);
}
