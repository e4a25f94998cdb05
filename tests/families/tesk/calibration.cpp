// The resistance module is calibrated with known resistors.
#include "families/tesk/calibrationLoader.h"
#include "tests/families/session.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kRange = 412.5, kCode = 825 / 0x1p24;  // ohms

struct tTeskSession : tSessionTest {
  tTeskSession() : tSessionTest("PXIe-R872") {}

  void connect(const Wide& input, f64 ohms) { device->bench.terminals[input].dc = ohms; }
  i32 take(const Wide& channels, const std::vector<f64>& ohms) {
    return adjust({{calibrationKey::step, calibrationStep::adjustTesk},
                   {attribute::physicalChannelName, channels},
                   {calibrationKey::referenceValues, ohms}});
  }
  i32 calibrate(const Wide& input, std::array<f64, 2> ohms = {100, 300}) {
    for (const f64 known : ohms) {
      connect(input, known);
      if (const i32 code = take(u"Dev1/" + input, {known})) return code;
    }
    return 0;
  }
  f64 measure(const Wide& input, f64 ohms) {
    connect(input, ohms);
    tInternalTask task;
    task.create(device.channel,
                {.channels = u"Dev1/" + input, .measurement = value::resistance, .rate = 1, .samples = 2}, status);
    const auto samples = task.read(2, 5, status);
    EXPECT_EQ(status.code, 0);
    return samples.empty() ? 0 : samples.back();
  }
  u32 getConstant(u32 input, u32 place) const {  // 0: gain, 4: offset
    return stored<u32>(16 + 8 * input + place);
  }
};

TEST_F(tTeskSession, ConstantsFollowFromTheReadings) {
  device->bench.errors = {{{u"ai1", kRange}, {0.004, 0.1}}, {{u"ai7", kRange}, {-0.005, -0.2}}};
  device->temperature = 27.5;
  EXPECT_NEAR(measure(u"ai1", 200), 200 * 1.004 + 0.1, 1e-4);
  EXPECT_EQ(open(), 0);
  for (const auto& [first, second] : {std::pair{100.0, 50.0}, {300.0, 350.0}}) {
    SCOPED_TRACE(first);
    connect(u"ai1", first);
    connect(u"ai7", second);
    EXPECT_EQ(take(u"Dev1/ai1, Dev1/ai7", {first, second}), 0);
  }
  EXPECT_EQ(close(), 0);
  for (const auto* input : {u"ai1", u"ai7"})
    EXPECT_NEAR(measure(input, 200), 200, 2e-3) << testing::PrintToString(Wide(input));
  for (const auto& [input, gain, offset] : {std::tuple{1u, 0.004, 0.1}, {7u, -0.005, -0.2}}) {
    SCOPED_TRACE(input);
    const f64 slope = 1 / (1 + gain), intercept = -offset / (1 + gain);  // from a reading to the resistor
    EXPECT_NEAR(getConstant(input, 0), slope * 5592405, 3);
    EXPECT_NEAR(getConstant(input, 4), 8388608 - intercept / (4 / 3.0 * slope * slope * kCode), 3);
  }
  EXPECT_EQ(getConstant(2, 0), 5592405u);
  EXPECT_EQ(manager->getCalibrationTemperature(1, status), 27.5);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
}

TEST_F(tTeskSession, PointsHaveRules) {
  const auto before = getStored();
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(take(u"", {}), code::noChannels);
  EXPECT_EQ(take(u"Dev1/ai0:1", {100}), code::referenceCountWrong);
  EXPECT_EQ(take(u"Dev1/ai0, Dev1/ai5", {100, 100}), code::channelsDoNotFit);  // one converter
  EXPECT_EQ(take(u"Dev2/ai0", {100}), code::channelsDoNotFit);
  EXPECT_EQ(adjust({{calibrationKey::step, calibrationStep::adjustCorvik}}), code::calibrationNotSupported);
  EXPECT_EQ(calibrate(u"ai3"), 0);
  EXPECT_EQ(take(u"Dev1/ai3", {100}), code::pointsMissing);  // a third one
  connect(u"ai4", 100);
  EXPECT_EQ(take(u"Dev1/ai4", {100}), 0);
  EXPECT_EQ(close(), code::pointsMissing);
  EXPECT_EQ(getStored(), before);
  EXPECT_EQ(open(), 0);  // and nothing is left of the points
  EXPECT_EQ(calibrate(u"ai3"), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(getStored(), before);
}

TEST_F(tTeskSession, StepsThatWereCutOffCanBeTakenAgain) {
  for (u32 place = 0; place < 60; place += 3) {
    connect(u"ai0", 100);
    EXPECT_EQ(open(), 0);
    device->failAfter(place, -123);
    const i32 first = take(u"Dev1/ai0", {100});
    device->failAfter(0, 0);
    EXPECT_TRUE(first == 0 || take(u"Dev1/ai0", {100}) == 0) << place;
    connect(u"ai0", 300);
    EXPECT_EQ(take(u"Dev1/ai0", {300}), 0) << place;
    EXPECT_EQ(close(), 0) << place;
  }
}

TEST_F(tTeskSession, ResultsOutsideTheLimitsAreNotStored) {
  const auto before = getStored();
  const modules::tBench::tError errors[] = {{0.011, 0}, {-0.011, 0}, {0, 0.31}, {-1, 0}};
  for (const auto& error : errors) {
    SCOPED_TRACE(error.gain);
    device->bench.errors[{u"ai0", kRange}] = error;
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(calibrate(u"ai1"), 0);
    EXPECT_EQ(calibrate(u"ai0"), code::calibrationFailed);
    EXPECT_EQ(close(), code::calibrationFailed);
    EXPECT_EQ(getStored(), before);
  }
}
}  // namespace
}  // namespace nOSTRA100
