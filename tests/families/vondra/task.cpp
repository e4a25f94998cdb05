// Whole tasks on a simulated module.
#include <cmath>
#include <numbers>

#include "platform/qxmdbgu/create.h"
#include "tests/families/vondra/fixture.h"

static constexpr f64 kCode = 20 / 65534.0;  // volts, in the range of 10 V

TEST_F(tMeasurement, OnDemand) {
  module->bench.terminals[u"ai0"].dc = 16384 * kCode;
  module->bench.terminals[u"ai1"].dc = -3;
  create(u"ai0:1");
  setTiming(attribute::sampleTimingType, value::onDemand);
  const auto volts = read(1, 2);
  ASSERT_EQ(status.code, 0);
  EXPECT_DOUBLE_EQ(volts[0], 16384 * kCode);
  EXPECT_NEAR(volts[1], -3, kCode / 2);
  task->uncommit(status);
  EXPECT_EQ(takeTraffic(),
            "CI 1, DT 1, TC 1, TC 4100, CI 4100, CI 2, TC arm, DT 2, DT 3, CI 3, CI 4101, TC 4101, TC 4, DT 4, CI 4");
}

TEST_F(tMeasurement, CalibrationMendsTheFrontEnd) {
  constexpr f64 gainError = 0.02, offsetError = 0.03, weight = 20 / 65536.0;
  module->isSimulated = false;  // calibration data count
  modules::plugIn(module);
  module->bench.terminals[u"ai1"].dc = 7;
  module->bench.errors[{u"ai1", 10}] = {gainError, offsetError};

  std::vector<f32> blob(272);  // 34 words a channel: four polynomials, then gain and offset of each range
  for (u32 channel = 0; channel < 8; ++channel) {
    f32* const words = &blob[34 * channel];
    words[0] = std::bit_cast<f32>(3u);  // order
    words[2] = 1;
    words[32] = static_cast<f32>(weight / (1 + gainError));
    words[33] = static_cast<f32>(-offsetError / (1 + gainError));
  }
  nQXMHWCF100::tDeviceObjectRef object;
  std::shared_ptr<nQXMHWCF100::iCapability> capability;
  std::shared_ptr<nQXMHWCF100::iCalibrationData> data;
  nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), object);
  nQXMHWCF100::tMHWConfiguration::getCapabilityByCLSID(*object, nQXMHWCF100::kCalibrationCapability, capability,
                                                       status);
  capability->getInterface(calibrationBlobInterface, data);
  data->write(static_cast<u32>(blob.size() * sizeof blob[0]), blob.data());

  create(u"ai1");
  setTiming(attribute::sampleTimingType, value::onDemand);
  EXPECT_NEAR(read(1)[0], 7, weight);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tMeasurement, FiniteAndContinuous) {
  module->bench.terminals[u"ai1"] = {.amplitude = 4, .frequency = 100};
  create(u"ai1");
  for (const i32 mode : {value::finite, value::continuous}) {
    setClock(10000, mode, 1000);
    for (const u32 first : {0u, 1000u}) {  // a finite task starts again for the second read
      const auto volts = read(1000);
      ASSERT_EQ(status.code, 0);
      const u32 origin = mode == value::continuous ? first : 0;
      for (u32 i = 0; i < 1000; ++i) {
        ASSERT_NEAR(volts[i], 4 * std::sin(2 * std::numbers::pi * 100 * (origin + i) / 10000), kCode / 2 + 1e-9) << i;
      }
    }
    task->stop(status);
  }
  ASSERT_EQ(status.code, 0);
}

TEST_F(tMeasurement, RateChangesWhileItRuns) {
  module->bench.terminals[u"ai1"] = {.amplitude = 4, .frequency = 100};
  create(u"ai1");
  setClock(10000, value::continuous, 1000);
  read(50);  // half a period
  f64 time = 0.005;
  for (const f64 rate : {20000.0, 5000.0}) {
    setTiming(attribute::sampleClockRate, rate);
    for (const f64 volts : read(100)) {
      ASSERT_NEAR(volts, 4 * std::sin(2 * std::numbers::pi * 100 * time), kCode / 2 + 1e-9);
      time += 1 / rate;
    }
  }
  setTiming(attribute::sampleClockRate, 300000.0);
  EXPECT_EQ(status.code, code::newRateTooHigh);
}

TEST_F(tMeasurement, SmallestRangeThatHoldsTheLimits) {
  module->bench.terminals[u"ai0"].dc = 0.5;
  create(u"ai0");
  setTiming(attribute::sampleTimingType, value::onDemand);
  struct {
    f64 low, high, code;  // volts a code; 0: refused
  } const cases[]{{0, 1, 2 / 65534.0}, {-1.5, 1.5, 4 / 65534.0}, {0, 5, 10 / 65534.0}, {-20, 20, 0}, {1, 0, 0}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.high);
    setChannels(attribute::inputMinimum, c.low);
    setChannels(attribute::inputMaximum, c.high);
    if (c.code == 0) {
      Status refused;
      task->verify(refused);
      EXPECT_LT(refused.code, 0);
      continue;
    }
    const f64 volts = read(1)[0];
    ASSERT_EQ(status.code, 0);
    EXPECT_NEAR(volts, 0.5, c.code / 2);
    EXPECT_NEAR(std::remainder(volts, c.code), 0, 1e-12);
  }
}

TEST_F(tMeasurement, SinglePointWaitsForTheSampleClock) {
  module->bench.terminals[u"ai0"].dc = 1;
  create(u"ai0");
  setClock(100, value::hardwareTimedSinglePoint, 1);
  task->start(status);
  ASSERT_EQ(status.code, 0);
  std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
  task->getDeviceExperts(devices, status);
  auto* clock = interfaceOf<nQXMEL200::iWaitForNextSampleClockExpert>(*devices.at(0), status);
  ASSERT_NE(clock, nullptr);
  for (int i = 0; i < 3; ++i) {
    u32 isLate = 1;
    clock->waitForNextSampleClock(1, isLate, status);
    EXPECT_EQ(isLate, 0u);
    EXPECT_NEAR(read(1)[0], 1, kCode / 2);
  }
  task->stop(status);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tMeasurement, ModuleLeavesWhileItsTaskRuns) {
  create(u"ai0:7");
  setClock(1000, value::continuous, 1000);
  task->start(status);
  ASSERT_EQ(status.code, 0);
  modules::unplug(module->getGUID());
  std::array<f64, 80> volts;
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), 10);
  u64 count = 0;
  task->getReader()->read(0, 10, strategy, count, 0, status);
  EXPECT_LT(status.code, 0);
  EXPECT_EQ(count, 0u);
}

TEST_F(tMeasurement, TasksShareTheModule) {
  module->bench.terminals[u"ai0"].dc = 1;
  module->bench.terminals[u"ai1"].dc = 2;
  create(u"ai0");
  setClock(1000, value::continuous, 100);
  EXPECT_NEAR(read(10)[9], 1, kCode / 2);
  tTask* const first = std::exchange(task, nullptr);
  create(u"ai1");
  setTiming(attribute::sampleTimingType, value::onDemand);
  EXPECT_NEAR(read(1)[0], 2, kCode / 2);
  destroy();
  task = first;
  EXPECT_NEAR(read(10)[9], 1, kCode / 2);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tMeasurement, DestroyedInEveryState) {
  const std::string up = "CI 1, TC 1, ", down = "TC 4, CI 4",
                    run = up + "TC 4100, CI 4100, CI 2, TC arm, CI 3, CI 4101, TC 4101, " + down;
  const struct {
    std::function<void()> step;
    std::string traffic;
  } cases[]{
      {[] {}, ""},
      {[&] { task->verify(status); }, ""},
      {[&] { task->commit(status); }, up + down},
      {[&] { read(10); }, run},
      {[&] { (task->start(status), task->stop(status)); }, run},
  };
  for (const auto& c : cases) {
    create(u"ai0");
    setClock(1000, value::continuous, 100);
    c.step();
    EXPECT_EQ(status.code, 0);
    destroy();
    EXPECT_EQ(takeTraffic(), c.traffic);
  }
  create(u"ai0");
  module->fail(action::start, code::notFound);
  task->start(status);
  EXPECT_EQ(status.code, code::notFound);
}
