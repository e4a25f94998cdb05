// The thermocouple module is calibrated with known voltages and resistors.
#include <cmath>

#include "tests/families/session.h"
#include "tests/qxmior/accessories/images.h"

namespace nOSTRA100 {
namespace {
// Calibrates the module on a test bench and checks both the answers of the session and the
// constants that end up in the memory of the module. The usual path is to open a session, put a
// known value on the bench terminals, give the same value to the adjust step as its reference, and
// close to commit or discard. A converter needs a positive and a negative point before its
// constants can be computed. The bench errors stand for the faults of the hardware, so the
// expected constants can be worked out from them.
constexpr f64 kRange = 0.08, kCode = 2 * kRange / 0x1p24;  // volts
// One code is 0.16 / 2^24 V = 9.53674 nV, but the module counts it as 9537 pV. The ideal gain
// therefore drops by 27 parts in a million, from 5368709 to about 5368564.
constexpr f64 kUnity = 5368709 * kCode / 9537e-12;         // the module counts in picovolts
constexpr u32 kSettings = 7;

struct tCorvikSession : tSessionTest {
  tCorvikSession() : tSessionTest("PXIe-R869") {}

  // Sends the reference without touching the bench, so that refused channels and values can be
  // tried as well. For good points use connect(), which makes both agree.
  i32 take(const Wide& channels, f64 reference) {
    return adjust({{calibrationKey::step, calibrationStep::adjustCorvik},
                   {calibrationKey::procedure, calibrationProcedure::adjust},
                   {attribute::physicalChannelName, channels},
                   {calibrationKey::referenceValue, reference}});
  }
  i32 connect(const std::vector<Wide>& inputs, f64 reference) {
    Wide list;
    for (const Wide& input : inputs) {
      device->bench.terminals[input].dc = reference;
      list += (list.empty() ? u"Dev1/" : u", Dev1/") + input;
    }
    return take(list, reference);
  }
  // The constants lie path by path, with seven settings of 8 bytes each after the first 16 bytes.
  // Path 1 at setting 3 gives 16 + 8 * 10 = 96, so its gain is at 96 and its offset at 100. Paths
  // 0 and 1 are the converters, path 2 serves the cold junctions.
  std::pair<u32, i32> getConstants(u32 path, u32 setting) const {  // gain and offset
    const u32 place = 16 + 8 * (kSettings * path + setting);
    return {stored<u32>(place), stored<i32>(place + 4)};
  }
};

TEST_F(tCorvikSession, ConstantsFollowFromTheReadings) {
  const modules::tBench::tError even{0.004, 2e-6}, odd{-0.006, -5e-6};
  // The ground of each converter gets the same offset as its inputs, but no gain error.
  device->bench.errors = {{{u"ai2", kRange}, even},
                          {{u"_aignd_vs_aignd0", kRange}, {0, even.offset}},
                          {{u"ai5", kRange}, odd},
                          {{u"_aignd_vs_aignd1", kRange}, {0, odd.offset}}};
  device->temperature = 30.25;
  // The reading shows the gain error, 0.05 * 1.004 = 0.0502, but not the offset of 2e-6, which is
  // larger than the tolerance.
  EXPECT_NEAR(measure(u"Dev1/ai2", 0.05, kRange, 4), 0.05 * (1 + even.gain), 1e-7);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(connect({u"ai2", u"ai5"}, 0.07), 0);
  // The channels come in the other order here, so readings must be matched by channel and not by
  // position.
  EXPECT_EQ(connect({u"ai5", u"ai2"}, -0.065), 0);
  EXPECT_EQ(connect({u"_cjtemp3"}, 0), 0);
  EXPECT_EQ(connect({u"_cjtemp3"}, 30000), 0);
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(measure(u"Dev1/ai2", 0.05, kRange, 4), 0.05, 2e-6);
  EXPECT_NEAR(measure(u"Dev1/ai5", 0.05, kRange, 4), 0.05, 2e-6);
  for (u32 setting = 0; setting < kSettings; ++setting) {
    SCOPED_TRACE(setting);
    for (const auto& [path, error] : {std::pair{0u, even}, {1u, odd}}) {
      const auto [gain, offset] = getConstants(path, setting);
      // A module that reads too much needs a smaller gain: 5368564 / 1.004 is about 5347176.
      EXPECT_NEAR(gain, kUnity / (1 + error.gain), 3);
      // For the even path 2e-6 V are 209.7 codes, or 208.9 after the gain, and the scale of 2^22 /
      // 5368709 = 0.78125 makes that about 163. The odd path comes to about -412.
      EXPECT_NEAR(offset, error.offset / kCode / (1 + error.gain) * 0x1p22 / 5368709, 2);
    }
    EXPECT_NEAR(getConstants(2, setting).first, 0x1p22, 10);
    EXPECT_EQ(getConstants(2, setting).second, 0);
  }
  EXPECT_EQ(manager->getCalibrationTemperature(1, status), 30.25);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
}

TEST_F(tCorvikSession, PointsHaveRules) {
  const auto before = getStored();
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(take(u"", 0.07), code::noChannels);
  EXPECT_EQ(take(u"Dev1/ai0, Dev1/ai0", 0.07), code::duplicateChannel);
  EXPECT_EQ(take(u"Dev1/ai0, Dev1/ai2", 0.07), code::channelsDoNotFit);  // one converter
  // The limits themselves are refused. NaN is in the list because every ordered comparison with it
  // is false, so a check for too low or too high would let it pass.
  for (const f64 volts : {0.06, 0.08, -0.06, -0.08, 0.0, std::nan("")})
    EXPECT_EQ(take(u"Dev1/ai0", volts), code::referenceOutOfRange) << volts;
  for (const f64 ohms : {27400.0, 37400.0, 1.0})
    EXPECT_EQ(take(u"Dev1/_cjtemp0", ohms), code::referenceResistanceOutOfRange) << ohms;
  EXPECT_EQ(connect({u"ai0"}, 0.07), 0);
  EXPECT_EQ(connect({u"ai4"}, 0.07), code::adjustmentFailed);  // was taken
  // One point of one converter was accepted, which is not enough to compute constants, so closing
  // fails and nothing is stored.
  EXPECT_EQ(close(), code::pointsMissing);
  EXPECT_EQ(getStored(), before);
}

TEST_F(tCorvikSession, OnlyACommitKeepsConstants) {
  const auto before = getStored();
  const auto calibrate = [&] {
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(connect({u"ai0"}, 0.07), 0);
    return connect({u"ai0"}, -0.07);
  };
  device->bench.errors[{u"ai0", kRange}] = {.gain = 0.005};
  EXPECT_EQ(calibrate(), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(getStored(), before);
  constexpr std::pair<f64, i32> refused[] = {
      {0.011, code::adjustmentFailed}, {-1, code::adjustmentFailed}, {-0.9999, code::internalInconsistency}};
  for (const auto& [gain, code] : refused) {
    SCOPED_TRACE(gain);
    device->bench.errors[{u"ai0", kRange}] = {.gain = gain};
    EXPECT_EQ(calibrate(), code);
    EXPECT_EQ(close(), code::calibrationFailed);
    EXPECT_EQ(getStored(), before);
  }
  device->bench.errors[{u"ai0", kRange}] = {.gain = -0.005};
  EXPECT_EQ(calibrate(), 0);
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(getConstants(0, 6).first, kUnity / 0.995, 3);
}

TEST_F(tCorvikSession, StepsThatWereCutOffCanBeTakenAgain) {
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(connect({u"ai0"}, 0.07), 0);
  i32 result = -123;
  // Each round lets the step get 7 commands further before it fails, until it runs through. The
  // session stays open all the while, so a failed attempt must not count as a point taken.
  for (u32 place = 0; result == -123; place += 7) {
    device->failAfter(place, -123);
    result = connect({u"ai0"}, -0.07);
    device->failAfter(0, 0);
  }
  EXPECT_EQ(result, 0);
  EXPECT_EQ(close(), 0);
}

// It tells how often it was plugged in. That is no reason to lose a calibration.
TEST_F(tCorvikSession, AnAccessoryThatKeepsNoCountDoesNotSpoilTheCommit) {
  device->setAccessory(modules::accessoryImage(1, accessory::calR869, 7, "cal", "PXIe QV 32-chan thermocouple",
                                               std::array{counterBlock(500, {slot(41)})}));
  Object* found = manager->getInterface(nQXORB100::classOf<nQXCAL110::iCalibrationAccessoryManager>(), status);
  dynamic_cast<nQXCAL110::iCalibrationAccessoryManager&>(*found).setConnectionCount(42, status);
  EXPECT_EQ(status.code, 0);
  device->bench.errors[{u"ai0", kRange}] = {.gain = 0.005};
  EXPECT_EQ(open(), 0);
  for (const f64 volts : {0.07, -0.07}) EXPECT_EQ(connect({u"ai0"}, volts), 0);
  device->fail(kDriverCmdWriteAccessoryEEPROM, -123);
  // The error of the accessory is reported, yet the constants are already in the module.
  EXPECT_EQ(close(), -123);
  EXPECT_NEAR(getConstants(0, 6).first, kUnity / 1.005, 3);
  device->setAccessory({});
  // A session without a single point may be closed. The missing points matter once one has been
  // taken.
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(close(), 0);
}

TEST_F(tCorvikSession, ManagerGivesItsAccessory) {
  Object* first = manager->getInterface(nQXORB100::classOf<nQXCAL110::iCalibrationAccessoryManager>(), status);
  EXPECT_NE(dynamic_cast<nQXCAL110::iCalibrationAccessoryManager*>(first), nullptr);
  // Asking twice must give the same object, not a second one.
  EXPECT_EQ(manager->getInterface(nQXORB100::classOf<nQXCAL110::iCalibrationAccessoryManager>(), status), first);
}
}  // namespace
}  // namespace nOSTRA100
