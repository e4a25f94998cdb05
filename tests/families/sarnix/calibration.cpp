// The PXIe-R838 is calibrated with an outside instrument.
#include <cmath>

#include "families/sarnix/calibrationLoader.h"
#include "qxmior/cal/internalTask.h"
#include "tests/families/session.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kVoltageStep = 5.2e-4, kCurrentStep = 6.5e-7;  // a code

struct tSarnixSession : tSessionTest {
  tSarnixSession() : tSessionTest("PXIe-R838") {}

  std::vector<f64> getLevels(i32 type) {
    nQXCAL110::tCalibrationContext context;
    fill(context, {{attribute::outputType, type}});
    std::unique_ptr<nQXAVL100::iValue> levels;
    dynamic_cast<nQXCAL110::iCalibrationDataPointStrategy&>(*manager).getCalibrationDataPoints(context, levels, status);
    EXPECT_EQ(status.code, 0);
    return levels ? nQXAVL100::tValue<std::vector<f64>>(*levels, status).get() : std::vector<f64>();
  }
  i32 output(const Wide& channels, i32 type, f64 level) {
    return adjust({{calibrationKey::step, calibrationStep::outputLevel},
                   {attribute::outputType, type},
                   {calibrationKey::referenceValue, level},
                   {attribute::physicalChannelName, channels}});
  }
  i32 tell(const Wide& channel, f64 measured) {
    return adjust({{calibrationKey::step, calibrationStep::adjustWithMeasuredLevel},
                   {calibrationKey::referenceValue, measured},
                   {attribute::physicalChannelName, channel}});
  }
  // What leaves the terminals: the electronics behind the converter are not ideal.
  f64 measure(const Wide& channel) const {
    const f64 level = device->bench.level(channel.substr(5));
    const auto found = errors.find(channel);
    return found == errors.end() ? level : level * (1 + found->second.gain) + found->second.offset;
  }
  i32 calibrate(const std::vector<Wide>& channels, i32 type) {
    Wide list;
    for (const Wide& channel : channels) list += (list.empty() ? u"" : u", ") + channel;
    for (const f64 level : getLevels(type)) {
      if (const i32 code = output(list, type, level)) return code;
      for (const Wide& channel : channels)
        if (const i32 code = tell(channel, measure(channel))) return code;
    }
    return 0;
  }
  f64 play(const Wide& channel, i32 type, f64 level) {  // as any user's task does
    tInternalTask task;
    task.create(device.channel,
                {.channels = channel,
                 .channelType = value::analogOutput,
                 .measurement = type,
                 .timing = value::onDemand,
                 .samples = 1},
                status);
    task.setOutputRange(type == value::voltage ? 16 : 0.02, 0, status);
    task.write(std::array{level}, status);
    EXPECT_EQ(status.code, 0);
    return measure(channel);
  }
  std::map<Wide, modules::tBench::tError> errors;
};

TEST_F(tSarnixSession, OutputsAreRightAfterwards) {
  errors = {{u"Dev1/ao0", {0.004, 0.006}}, {u"Dev1/ao5", {-0.007, -0.003}}};
  device->temperature = 31.5;
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate({u"Dev1/ao0", u"Dev1/ao5"}, value::voltage), 0);
  errors[u"Dev1/ao5"] = {0.008, 4e-6};  // the current leaves through other parts
  EXPECT_EQ(calibrate({u"Dev1/ao5"}, value::current), 0);
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(play(u"Dev1/ao5", value::current, 0.0125), 0.0125, kCurrentStep);
  errors[u"Dev1/ao5"] = {-0.007, -0.003};
  for (const f64 level : {-15.0, 0.0, 10.0}) {
    EXPECT_NEAR(play(u"Dev1/ao0", value::voltage, level), level, kVoltageStep);
    EXPECT_NEAR(play(u"Dev1/ao5", value::voltage, level), level, kVoltageStep);
    EXPECT_NEAR(play(u"Dev1/ao1", value::voltage, level), level, kVoltageStep);
  }
  EXPECT_EQ(manager->getCalibrationTemperature(1, status), 31.5);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tSarnixSession, PowerUpLevelsFollowTheConstants) {
  tSarnixCalibrationLoader states;
  states.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status), false, status);
  tMIOEEPROMRuntimeManager storage;
  storage.initialize(device.channel, status);
  states.loadFromEEPROM(storage, false, status);
  states.setPowerUpState(2, 10, value::voltage, status);
  states.storeToEEPROM(status);
  const auto code = [&] { return device->memory.get<i32>(0x80 + 16 * 2); };
  const i32 before = code();
  errors[u"Dev1/ao2"] = {.gain = 0.005};
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate({u"Dev1/ao2"}, value::voltage), 0);
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(code(), before / 1.005, 1);
}

TEST_F(tSarnixSession, PowerUpLevelsOfTheMeantimeStay) {
  tSarnixCalibrationLoader states;  // of another program
  states.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status), false, status);
  const auto setLevel = [&](f64 volts) {
    states.loadFromEEPROM(status);
    states.setPowerUpState(2, volts, value::voltage, status);
    states.storeToEEPROM(status);
  };
  const auto closeAndExpect = [&](f64 volts) {
    EXPECT_EQ(close(), 0);
    states.loadFromEEPROM(status);
    EXPECT_EQ(states.getPowerUpState(2, status).level, volts);
  };
  getLevels(value::voltage);  // a tool may ask long before it opens a session
  setLevel(10);
  EXPECT_EQ(open(), 0);
  closeAndExpect(10);
  EXPECT_EQ(open(), 0);
  getLevels(value::voltage);
  setLevel(5);
  closeAndExpect(5);

  errors[u"Dev1/ao2"] = {.gain = 0.005};
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate({u"Dev1/ao2"}, value::voltage), 0);
  setLevel(6);
  closeAndExpect(6);
  EXPECT_NEAR(states.getAOGain(2, value::voltage, status), 1 / 1.005, 1e-4);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tSarnixSession, PowerUpLevelsThatTheFlashLostComeBack) {
  tSarnixCalibrationLoader states;
  states.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status), false, status);
  states.loadFromEEPROM(status);
  states.setPowerUpState(2, 10, value::voltage, status);
  states.storeToEEPROM(status);
  const auto lost = device->memory.region(flashRegion::powerUpStates);
  std::fill_n(device->memory.bytes.begin() + lost.address, lost.size, std::byte{0xFF});
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(close(), code::coefficientReplaced);
  states.loadFromEEPROM(status);
  EXPECT_EQ(states.getPowerUpState(2, status).level, 10);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tSarnixSession, ACancelledSessionChangesNothing) {
  EXPECT_EQ(getLevels(value::voltage)[5], 6279 / (65536 / 32.0 / 1.0437956204379566));  // what the codes give
  const auto before = getStored();
  errors[u"Dev1/ao0"] = {.gain = 0.005};
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate({u"Dev1/ao0"}, value::voltage), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(getStored(), before);
  EXPECT_NEAR(play(u"Dev1/ao0", value::voltage, 10), 10.05, kVoltageStep);
}

TEST_F(tSarnixSession, AWrongPasswordOpensNothing) {
  const auto before = getStored();
  EXPECT_EQ(open(u"wrong"), code::passwordWrong);
  EXPECT_EQ(handle, 0u);
  EXPECT_EQ(close(), code::wrongSession);
  EXPECT_EQ(getStored(), before);
}

TEST_F(tSarnixSession, ResultsOutsideTheLimitsAreNotStored) {
  getLevels(value::voltage);
  const auto before = getStored();
  const struct {
    i32 type;
    modules::tBench::tError error;
    i32 code;
  } cases[] = {{value::voltage, {0, 0.011}, code::calibrationFailed},
               {value::voltage, {0.011, 0}, code::calibrationFailed},
               {value::voltage, {-1, 0}, code::calibrationFailed},  // nothing is connected
               {value::current, {0, 1.1e-5}, code::calibrationFailed},
               {value::current, {0, 9e-6}, 0},
               {value::voltage, {0.009, 0.009}, 0}};
  for (const auto& [type, error, code] : cases) {
    SCOPED_TRACE(testing::Message() << type << ' ' << error.gain << ' ' << error.offset);
    errors[u"Dev1/ao3"] = error;
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(calibrate({u"Dev1/ao1"}, type), 0);  // goes with the other one
    EXPECT_EQ(calibrate({u"Dev1/ao3"}, type), code);
    EXPECT_EQ(close(), code);
    EXPECT_EQ(getStored() == before, code != 0);
  }
}

TEST_F(tSarnixSession, SessionsFollowOneAnotherOnOneManager) {
  for (const auto& [gain, action] : {std::pair{0.005, discard}, {0.005, closeAction::store}, {-0.003, 0}}) {
    SCOPED_TRACE(action);
    errors[u"Dev1/ao0"] = {.gain = gain};
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(calibrate({u"Dev1/ao0"}, value::voltage), 0);
    EXPECT_EQ(close(action), 0);
    EXPECT_NEAR(play(u"Dev1/ao0", value::voltage, 10), action ? 10.05 : 10, kVoltageStep);
  }
}

// Wherever the commit is cut off, the outputs are as they were or right, and the next session works.
TEST_F(tSarnixSession, SurvivesAFailureAtAnyCommandOfTheCommit) {
  errors[u"Dev1/ao0"] = {.gain = 0.005};
  i32 code = -123;
  for (u32 place = 0; code == -123; place += place < 8 ? 1 : 97) {
    device->failAfter(0, 0);
    tSarnixCalibrationLoader ideal;
    ideal.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status), false, status);
    ideal.writeDefaultConstants(status);
    ideal.storeToEEPROM(status);
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(calibrate({u"Dev1/ao0"}, value::voltage), 0);
    device->failAfter(place, -123);
    code = close();
    device->failAfter(0, 0);
    const f64 volts = play(u"Dev1/ao0", value::voltage, 10);
    EXPECT_NEAR(volts, code != 0 && volts > 10.02 ? 10.05 : 10, kVoltageStep) << place;
  }
  EXPECT_EQ(code, 0);
}

TEST_F(tSarnixSession, PointsHaveAnOrder) {
  const auto volts = getLevels(value::voltage), amperes = getLevels(value::current);
  const auto before = getStored();
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(tell(u"Dev1/ao0", 1), code::stepNotPrepared);
  EXPECT_EQ(output(u"Dev1/ao0", value::voltage, 3.2), code::levelNotInTable);
  EXPECT_EQ(output(u"Dev1/ao0", value::none, amperes[0]), code::selectorOutOfRange);
  EXPECT_EQ(output(u"", value::voltage, volts[0]), code::noChannels);
  EXPECT_EQ(output(u"Dev1/ao0:1", value::voltage, volts[0]), 0);
  EXPECT_EQ(output(u"Dev1/ao1", value::current, amperes[1]), code::calibrationFailed);  // was not measured
  EXPECT_NEAR(device->bench.level(u"ao1"), volts[0], 1e-9);
  EXPECT_EQ(tell(u"Dev1/ao0:1", volts[0]), code::oneChannelOnly);
  EXPECT_EQ(tell(u"Dev1/ao1", volts[0]), 0);
  EXPECT_EQ(output(u"Dev1/ao1", value::voltage, volts[0]), code::calibrationFailed);  // was measured
  EXPECT_EQ(adjust({{calibrationKey::step, calibrationStep::adjustHaddix}}), code::calibrationNotSupported);
  EXPECT_EQ(close(), code::pointsMissing);
  EXPECT_EQ(getStored(), before);
}

TEST_F(tSarnixSession, ALevelThatWasNotDrivenCanBeRepeated) {
  errors[u"Dev1/ao0"] = {.gain = 0.005};
  EXPECT_EQ(open(), 0);
  const f64 first = getLevels(value::voltage)[0];
  for (const u32 place : {0, 5}) {
    device->failAfter(place, -123);
    EXPECT_EQ(output(u"Dev1/ao0", value::voltage, first), -123) << place;
  }
  EXPECT_EQ(calibrate({u"Dev1/ao0"}, value::voltage), 0);
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(play(u"Dev1/ao0", value::voltage, 10), 10, kVoltageStep);
}

TEST_F(tSarnixSession, WithoutPointsOnlyTheDateIsNew) {
  const auto before = device->memory.bytes;
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(close(), 0);
  const u32 date = device->memory.area(value::externalCalibrationArea).address;
  auto after = device->memory.bytes;
  EXPECT_EQ(device->memory.get<u64>(date), static_cast<u64>(clock.getTime().seconds));
  std::copy_n(before.begin() + date, 8, after.begin() + date);
  EXPECT_EQ(after, before);
}
}  // namespace
}  // namespace nOSTRA100
