// The module for position sensors calibrates itself.
#include "families/fendra/flashAccessor.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/internalTask.h"
#include "tests/families/session.h"
#include "tests/outOfMemory.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
// Lets the module calibrate itself and checks the constants it keeps, the readings of tasks before
// and after, and that a failure leaves everything as it was. The bench errors are the faults that
// calibration has to find. Constants go through an accessor: transferConstants(1) loads them from
// the module before they are read, and transferConstants(0) writes them after they were set. The
// fixture shares one status, which must be zero at the end, so calls that are expected to fail use
// a status of their own.
struct tFendraSession : tSessionTest {
  tFendraSession() : tSessionTest("PXIe-R857") {
    const auto* caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R857", status);
    constants.initialize(device.channel, *caps, false, status);
  }
  ~tFendraSession() { EXPECT_EQ(status.code, 0); }
  // Runs in guarded() so that running out of memory comes back as a code. The failures that a test
  // has armed are switched off afterwards, otherwise they would hit the checks that follow.
  i32 calibrate() {
    Status own;
    nQXORB100::guarded(own.code, [&] { manager->selfCalibrate(own); });
    device->failAfter(0, 0);
    untilOutOfMemory = -1;
    return own.code;
  }
  tFendraFlashAccessor constants;
};

TEST_F(tFendraSession, PerfectModulesHaveIdealConstants) {
  device->temperature = 31.5;
  EXPECT_EQ(calibrate(), 0);
  constants.transferConstants(1, status);
  for (u8 i = 0; i < 4; ++i) {
    EXPECT_NEAR(constants.getExcitationGainConstant(i, status), 1, 1e-4);
    EXPECT_NEAR(constants.getExcitationOffsetConstant(i, status), 0, 1e-3);
    // 0x800000 = 2^23 is the word for a gain of exactly 1.
    EXPECT_EQ(constants.getSecondaryAIGainConstant(i, status), 0x800000u);
    EXPECT_EQ(constants.getAIOffsetConstant(i, status), 0);
  }
  EXPECT_EQ(manager->getCalibrationTemperature(0, status), 31.5);
  EXPECT_EQ(manager->getCalibrationDate(0, status).seconds, clock.getTime().seconds);
  // Index 0 holds the data of self-calibration and index 1 those of the calibration from outside,
  // which must stay untouched.
  EXPECT_NE(manager->getCalibrationTemperature(1, status), 31.5);  // of the calibration from outside
}

// What a task reads with 7 V at 10 kHz: the ratio of a sensor on ai2, and the excitation itself.
struct tReadings {
  f64 ratio = 0, excitation = 0, excitationZero = 0;
};
// Two tasks work together: the first drives the excitation and reads the sensor, the second looks
// at that excitation through a converter input. The first stays alive until the function returns.
tReadings readInputs(tDevice& device, Status& status) {
  constexpr u32 samples = 19531;
  tInternalTask sensor, converter;
  sensor.create(device.channel, {.channels = u"Dev1/ai2", .measurement = value::lvdt, .rate = 1000, .samples = 100},
                status);
  sensor.setChannel(attribute::excitationValue, 7.0, status);
  sensor.setChannel(attribute::excitationFrequency, 10000.0, status);
  tReadings readings;
  readings.ratio = sensor.read(100, 1, status).at(99);
  sensor->commit(status);
  converter.create(device.channel, {.channels = u"Dev1/_ai2pri", .timing = 0, .samples = samples}, status);
  converter.setTiming(attribute::sampleMode, value::finite, status);
  converter.setChannel(attribute::inputSource, Name(u"_exc"), status);
  const auto volts = converter.read(samples, 1, status);
  // The RMS value gives the amplitude of the excitation, and the mean gives its offset.
  readings.excitation = computeChannelAcRms(volts, 1, status).at(0);
  readings.excitationZero = computeChannelMeans(volts, 1, status).at(0);
  return readings;
}

TEST_F(tFendraSession, ErrorsVanish) {
  constexpr f64 range = 8.088 / 7, ratio = 0.4;
  device->bench.terminals[u"ai2"].dc = ratio;
  device->bench.errors[{u"ai2", range}] = {0.004, 0.0001};
  device->bench.errors[{u"ex2", 7}] = {-0.05, 0.2};
  const tReadings before = readInputs(device, status);
  // The ratio is 0.4 * 1.004 + 0.0001 = 0.4017. The excitation is 5 percent low as well, at 6.65
  // V, but that does not show in a ratio.
  EXPECT_NEAR(before.ratio, ratio * 1.004 + 0.0001, 1e-6);
  EXPECT_NEAR(before.excitation, 7 * 0.95, 1e-3);
  EXPECT_NEAR(before.excitationZero, 0.2, 1e-3);

  EXPECT_EQ(calibrate(), 0);
  constants.transferConstants(1, status);
  // The constant is the true gain that was found, 0.95, and not the factor that corrects it.
  EXPECT_NEAR(constants.getExcitationGainConstant(2, status), 0.95, 1e-4);
  const tReadings after = readInputs(device, status);
  EXPECT_NEAR(after.ratio, ratio, 1e-5);
  EXPECT_NEAR(after.excitation, 7, 1e-3);
  EXPECT_NEAR(after.excitationZero, 0, 1e-3);
}

// The module only takes away positive ones.
TEST_F(tFendraSession, AnErasedModuleIsWholeAfterwards) {
  eraseConstants(*device);
  writeCalBlob(device->getGUID(), {}, {}, status);
  // The first run reports that coefficients had to be replaced but finishes its work, as the clean
  // result of the second run shows.
  EXPECT_EQ(calibrate(), code::coefficientReplaced);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(calibrate(), 0);
}

TEST_F(tFendraSession, AnErasedModuleGetsNoConstantsThatWereOnlyTried) {
  device->bench.errors[{u"ex2", 7}] = {-0.05, 0.2};
  // Taken before the constants are erased, since the failed calibration must leave the store
  // exactly like this.
  const auto copy = storedBlob(device);
  eraseConstants(*device);
  device->fail(kRuntimeMsgWriteByte, -123, 2);
  Status own;
  manager->selfCalibrate(own);
  EXPECT_EQ(own.code, -123);
  EXPECT_TRUE(storedBlob(device) == copy);
}

TEST_F(tFendraSession, ANegativeInputOffsetStaysAsItIs) {
  constexpr f64 range = 8.088 / 7, offset = -0.0001;
  device->bench.terminals[u"ai2"].dc = 0.4;
  device->bench.errors[{u"ai2", range}] = {0, offset};
  EXPECT_EQ(calibrate(), 0);
  // The offset remains in the reading, 0.4 - 0.0001 = 0.3999, and calibration still succeeds.
  EXPECT_NEAR(readInputs(device, status).ratio, 0.4 + offset, 1e-5);
}

// The input paths are measured at an excitation that is already right.
TEST_F(tFendraSession, LaterStepsUseTheConstantsOfTheFirst) {
  constexpr u32 amplitude = 1;  // word of a channel
  device->bench.errors[{u"ex2", 7}] = {-0.05, 0};
  EXPECT_EQ(calibrate(), 0);
  // Channel 2 delivers 5 percent too little, so its word must be 1 / 0.95 = 1.0526 times that of
  // channel 1, which has no error. With the old constants the ratio would be 1.
  EXPECT_NEAR(f64(device->word(amplitude, 2)) / device->word(amplitude, 1), 1 / 0.95, 1e-4);
}

// Whatever breaks the calibration off, module and store keep the constants of before.
TEST_F(tFendraSession, BrokenOffItRestoresTheConstants) {
  // A constant that is neither ideal nor the 1.03 to be found, so that the old state can be told
  // from both.
  constants.setExcitationGainConstant(1.02, 1, status);
  constants.transferConstants(0, status);
  device->bench.errors[{u"ex1", 7}] = {0.03, 0};
  const auto before = getStored();
  u32 commands = 0;
  i32 code = -123;
  // Each round fails 19 commands later than the one before, until the calibration gets through.
  // After each failure the stored state must equal the one at the start.
  for (; code == -123; commands += 19) {
    device->failAfter(commands, -123);
    code = calibrate();
    ASSERT_TRUE(code == 0 || getStored() == before) << commands;
  }
  EXPECT_EQ(code, 0);
  // Makes sure that the failure struck at many places and the loop did not end at once.
  EXPECT_GT(commands, 100u);
  constants.transferConstants(1, status);
  EXPECT_NEAR(constants.getExcitationGainConstant(1, status), 1.03, 1e-4);
}

TEST_F(tFendraSession, OutOfMemoryItRestoresTheConstants) {
  device->bench.errors[{u"ex1", 7}] = {0.03, 0};
  const auto before = getStored();
  i32 code = code::outOfMemory;
  // The same search with memory that runs out, in steps of 197. Any code other than 0 goes on to
  // the next place.
  for (i64 place = 0; code != 0; place += 197) {
    untilOutOfMemory = place;
    code = calibrate();
    ASSERT_TRUE(code == 0 || getStored() == before) << place;
  }
}

TEST_F(tFendraSession, RefusesWhatNoModuleCanHave) {
  constexpr f64 range = 8.088 / 7;
  const struct {
    Wide name;
    f64 range;
    modules::tHardwareError error;
  } cases[] = {
      {u"ex3", 7, {0.11, 0}}, {u"ex0", 7, {0, 0.6}}, {u"ai2", range, {0.007, 0}}, {u"ai3", range, {0, 0.0002}}};
  const auto before = getStored();
  for (const auto& [name, high, error] : cases) {
    SCOPED_TRACE(testing::PrintToString(name));
    // The whole table is replaced, so the error of the case before is gone.
    device->bench.errors = {{{name, high}, error}};
    EXPECT_EQ(calibrate(), code::excitationConstantOutside);
    EXPECT_TRUE(getStored() == before);
  }
  device->bench.errors.clear();
  EXPECT_EQ(calibrate(), 0);
}

TEST_F(tFendraSession, SessionsTellThatTheModuleWasChecked) {
  // 0x800100 is 256 steps above a gain of 1, so a session that reset the constants would be
  // noticed.
  constants.setSecondaryAIGainConstant(0x800100, 2, status);  // by a tool, beside the manager
  constants.transferConstants(0, status);
  device->temperature = 28;
  // A session without adjustments records temperature and date for the calibration from outside
  // and leaves the constants and the data of self-calibration alone.
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(close(), 0);
  EXPECT_EQ(manager->getCalibrationTemperature(1, status), 28);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
  EXPECT_NE(manager->getCalibrationTemperature(0, status), 28);
  constants.transferConstants(1, status);
  EXPECT_EQ(constants.getSecondaryAIGainConstant(2, status), 0x800100u);

  const auto before = getStored();
  device->temperature = 29;
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_TRUE(getStored() == before);
}
}  // namespace
}  // namespace nOSTRA100
