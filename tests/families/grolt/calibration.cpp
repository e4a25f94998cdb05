// The bridge module is calibrated with known voltages: first its ranges, then, by itself, its excitations, and with
// them the bridges.
#include "families/grolt/flashAccessor.h"
#include "platform/module/terminals.h"
#include "tests/families/session.h"
#include "tests/qxmior/accessories/images.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
// The position of a voltage in this list is its range index in the constants: 10 V is range 3 and
// 0.2 V is range 1.
constexpr f64 kVoltages[] = {0.1, 0.2, 0.5, 10};
// The position is the excitation setting under which constants are stored, so the order matters:
// 10 V is setting 9.
constexpr f64 kExcitations[] = {0.625, 1, 1.5, 2, 2.5, 2.75, 3.3, 5, 7.5, 10};
// The first row belongs to the five excitations up to 2.5 V, the second to the five above.
constexpr std::array<f64, 4> kBridges[] = {{0.04, 0.08, 0.2, 4}, {0.01, 0.02, 0.05, 1}};

// Drives a calibration session as a user would: prepare() opens a step for some channels and one
// range, getPoints() asks which voltages it wants, and take() applies and adjusts them one by one.
// calibrate() chains the three. Between open() and close() the voltage ranges have to come before
// the bridges, because the excitations are found with the calibrated inputs.
struct tGroltSession : tSessionTest {
  tGroltSession() : tSessionTest("PXIe-R853") {}

  i32 prepare(const Wide& channels, i32 measurement, f64 range, f64 excitation) {
    return setUp({{calibrationKey::step, calibrationStep::setUpGrolt},
                  {attribute::physicalChannelName, channels},
                  {attribute::inputMeasurementType, measurement},
                  {attribute::inputMaximum, range},
                  {attribute::inputMinimum, -range},
                  {attribute::excitationValue, excitation}});
  }
  // Uses a status of its own, so an expected refusal doesn't stay behind in the fixture's status.
  // Without points the result is an empty list.
  std::vector<f64> getPoints(i32 expected = 0) {
    nQXCAL110::tCalibrationContext context;
    std::unique_ptr<nQXAVL100::iValue> points;
    Status own;
    interfaceOf<nQXCAL110::iCalibrationDataPointStrategy>(*manager, own)
        ->getCalibrationDataPoints(context, points, own);
    EXPECT_EQ(own.code, expected);
    return points ? nQXAVL100::tValue<std::vector<f64>>(*points, own).get() : std::vector<f64>();
  }
  void connect(f64 volts) {  // to all inputs
    for (u32 i = 0; i < 8; ++i) device->bench.terminals[modules::inputName(i)].dc = volts;
  }
  // The voltage is on the inputs before the adjustment is called, since that call measures them
  // against the reference it is given.
  i32 take(f64 volts) {
    connect(volts);
    return adjust({{calibrationKey::step, calibrationStep::adjustGrolt},
                   {calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::referenceVoltage, volts}});
  }
  // A refused preparation returns at once. Otherwise every point is taken even after a failure,
  // and the last failing code is returned.
  i32 calibrate(const Wide& channels, i32 measurement, f64 range, f64 excitation = 0) {
    if (const i32 code = prepare(channels, measurement, range, excitation)) return code;
    i32 result = 0;
    for (const f64 volts : getPoints())
      if (const i32 code = take(volts)) result = code;
    return result;
  }
  std::vector<f64> readBridges(f64 ratio, f64 excitation, f64 limit) {  // of all inputs, as any user's task does
    // Inputs see volts while the reading is a ratio: 0.01 at 5 V puts 0.05 V on the terminals. The
    // limits are scaled by the excitation in the same way.
    connect(ratio * excitation);
    tInternalTask task;
    task.create(device.channel, {.channels = u"Dev1/ai0:7", .measurement = value::bridge, .timing = value::onDemand},
                status);
    task.setChannel(attribute::bridgeConfiguration, value::fullBridge, status);
    task.setChannel(attribute::excitationValue, excitation, status);
    task.setChannel(attribute::inputMinimum, -limit * excitation, status);
    task.setChannel(attribute::inputMaximum, limit * excitation, status);
    return task.read(1, 1, status);
  }
  void calibrateVoltages() {
    for (const f64 range : kVoltages) EXPECT_EQ(calibrate(u"Dev1/ai0:7", value::voltage, range), 0) << range;
  }
  void calibrateBridges(const Wide& channels) {
    for (u32 i = 0; i < std::size(kExcitations); ++i) {
      // i / 5 is 0 for settings 0 to 4 and 1 for settings 5 to 9, which picks the row of ranges.
      for (const f64 range : kBridges[i / 5])
        EXPECT_EQ(calibrate(channels, value::bridge, range, kExcitations[i]), 0) << range << ' ' << kExcitations[i];
    }
  }
};

TEST_F(tGroltSession, AnErasedModuleStillFeedsItsBridges) {
  readBridges(0.01, 5, 0.02);  // leaves a copy of the excitations' codes in the store
  eraseConstants(*device);
  // Another excitation than before the erasure is asked for, so the constants for 2.5 V are needed
  // after they are gone.
  readBridges(0.01, 2.5, 0.02);
  tInternalTask neighbour;
  neighbour.create(device.channel, {.channels = u"Dev1/ai1", .timing = value::onDemand}, status);
  neighbour.setChannel(attribute::inputSource, Name(u"_paired_channel_excitation"), status);
  // The input measures the excitation of its pair, so this proves that about 2.5 V really reach
  // the bridge.
  EXPECT_NEAR(neighbour.read(1, 1, status).at(0), 2.5, 1e-3);
}

TEST_F(tGroltSession, ConstantsFollowFromTheReadings) {
  // The errors belong to one input and one range, so the checks below also show that neighbouring
  // inputs and ranges keep their own constants.
  device->bench.errors = {{{u"ai2", 10.0}, {0.01, 0.002}}, {{u"ai2", 0.2}, {-0.02, 0.0001}}, {{u"ai5", 0.05}, {0.015}}};
  device->temperature = 29.25;
  EXPECT_EQ(open(), 0);
  calibrateVoltages();
  calibrateBridges(u"Dev1/ai0:7");
  EXPECT_EQ(close(), 0);

  tGroltFlashAccessor constants;
  constants.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R853", status), false, status);
  using enum tGroltEEPROMCalArea;
  // The gain constant undoes the error: 2^23 / 1.01 is about 8305552.
  EXPECT_NEAR(constants.groltGetAIGainConstant(voltage, 2, 3, 0, 0, status), 0x1p23 / 1.01, 2);
  // The offset is counted in codes of the full span, 20 V over 2^24 codes, so 2 mV become about
  // -1678. It isn't divided by the gain; that would give -1661 and miss the tolerance.
  EXPECT_NEAR(constants.groltGetAIOffsetConstant(voltage, 2, 3, 0, 0, status), -0.002 / 20 * 0x1p24, 2);
  EXPECT_NEAR(constants.groltGetAIGainConstant(voltage, 2, 1, 0, 0, status), 0x1p23 / 0.98, 2);
  EXPECT_NEAR(constants.groltGetAIGainConstant(bridge, 5, 2, 0, 9, status), 0x1p23 / 1.015, 2);
  // ai4 has no error, so its word stays at 2^23, a gain of one.
  EXPECT_NEAR(constants.groltGetAIGainConstant(bridge, 4, 2, 0, 9, status), 0x1p23, 2);
  const u8 codes[] = {16, 26, 38, 51, 64, 70, 84, 128, 192, 253};
  for (u32 i = 0; i < std::size(codes); ++i) {
    EXPECT_EQ(constants.groltGetExcitationDACCode(7, i, status), codes[i]);
    // One code is worth about 0.039063 V: code 64 gives 2.5 V, while code 38 gives 1.484 V for a
    // nominal 1.5 V. Readings are divided by what is really there, which is why the actual value
    // is stored too.
    EXPECT_NEAR(constants.groltGetActualExcitation(7, i, status), codes[i] * 0.039063, 1e-4);
  }
  EXPECT_NEAR(measure(u"Dev1/ai2", 8, 10), 8, 1e-5);
  EXPECT_EQ(manager->getCalibrationTemperature(1, status), 29.25);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tGroltSession, BridgesReadRightAtEachExcitationAfterwards) {
  for (u32 i = 0; i < 8; ++i) {
    // Eleven ranges cover four voltage and eight bridge ranges, because 0.2 occurs in both sets.
    // Gain and offset grow with the input number, so constants swapped between inputs would show.
    for (const f64 range : {0.1, 0.2, 0.5, 10.0, 0.04, 0.08, 4.0, 0.01, 0.02, 0.05, 1.0})
      device->bench.errors[{modules::inputName(i), range}] = {.gain = 0.003 * i, .offset = 5e-6 * i};
  }
  EXPECT_EQ(open(), 0);
  calibrateVoltages();
  calibrateBridges(u"Dev1/ai0:7");
  EXPECT_EQ(close(), 0);
  for (const f64 excitation : kExcitations) {
    for (const f64 limit : {0.01, 0.02, 0.04, 0.05, 0.08, 0.1}) {
      SCOPED_TRACE(testing::Message() << excitation << " V, " << limit);
      // 70 percent of the limit lies well inside the range but is large enough for a wrong gain to
      // exceed the tolerance.
      const f64 ratio = 0.7 * limit;
      for (const f64 reading : readBridges(ratio, excitation, limit)) EXPECT_NEAR(reading, ratio, 3e-7);
    }
  }
  EXPECT_EQ(status.code, 0);
}

TEST_F(tGroltSession, StepsHaveAnOrder) {
  EXPECT_EQ(open(), 0);
  getPoints(code::dataPointsNotSetUp);
  const auto before = getStored();
  EXPECT_EQ(take(1), code::stepNotPrepared);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::bridge, 4, 2.5), code::voltageStepsFirst);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::voltage, 10, 2.5), code::excitationWithVoltageStep);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::current, 10, 0), code::selectorOutOfRange);
  // 5 V is not one of the ranges, and limits in between are refused instead of being rounded up to
  // 10 V.
  EXPECT_EQ(prepare(u"Dev1/ai0", value::voltage, 5, 0), code::valueOutOfRange);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::voltage, 10, 0), 0);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::voltage, 10, 0), code::calibrationFailed);  // goes on
  // The refused second preparation leaves the first one open, so its points can still be fetched
  // and taken.
  EXPECT_EQ(getPoints(), (std::vector<f64>{9, -9, 0}));
  // The third voltage is 1 V although 0 V was proposed: the points are suggestions, and the
  // reference voltage given with each one counts.
  for (const f64 volts : {9.0, -9.0, 1.0}) EXPECT_EQ(take(volts), 0) << volts;
  EXPECT_EQ(take(0), code::calibrationFailed);  // was taken
  // One input and one range are not a full calibration, so closing is refused and the stored
  // constants stay as they were.
  EXPECT_EQ(close(), code::pointsMissing);
  EXPECT_EQ(getStored(), before);
}

TEST_F(tGroltSession, ASinglePointIsNoCalibration) {
  const auto before = device->memory.bytes;
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::voltage, 10, 0), 0);
  EXPECT_EQ(take(9), 0);
  EXPECT_EQ(close(), code::pointsMissing);
  EXPECT_TRUE(device->memory.bytes == before);
}

// Inputs that were measured anew tell other excitations; those are found again before the bridges go on.
TEST_F(tGroltSession, AVoltageRangeCanBeRepeated) {
  EXPECT_EQ(open(), 0);
  device->bench.errors[{u"ai0", 10}] = {.gain = 0.03};
  for (const f64 range : {0.1, 0.2, 0.5}) EXPECT_EQ(calibrate(u"Dev1/ai0:7", value::voltage, range), 0) << range;
  // The last of the four voltage ranges completes the set and starts the search for the
  // excitations, whose failure comes back through the same call.
  EXPECT_EQ(calibrate(u"Dev1/ai0:7", value::voltage, 10), code::calibrationFailed);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::bridge, 4, 2.5), code::voltageStepsFirst);
  device->bench.errors.clear();
  // Repeating the range for ai0 alone is enough, since the other inputs keep their constants from
  // the first pass.
  EXPECT_EQ(calibrate(u"Dev1/ai0", value::voltage, 10), 0);
  EXPECT_EQ(calibrate(u"Dev1/ai0", value::bridge, 4, 2.5), 0);
  // Discarding succeeds although most bridge steps are missing; a normal close would demand them.
  EXPECT_EQ(close(discard), 0);
}

// The neighbour of an input measures its excitation.
TEST_F(tGroltSession, ARepeatedVoltageRangeChangesOnlyWhatFollowsFromIt) {
  const auto getConstants = [&] {
    std::vector<i32> words;
    // The first 26 bytes hold, among others, the calibration date and are left out. The rest is
    // compared as 32-bit words, and place + 4 keeps the last word inside the area.
    for (u32 place = 26; place + 4 <= device->memory.area(value::externalCalibrationArea).size; place += 4)
      words.push_back(stored<i32>(place));
    return words;
  };
  EXPECT_EQ(open(), 0);
  device->bench.errors[{u"ai0", 10}] = {.gain = 0.02};
  calibrateVoltages();
  calibrateBridges(u"Dev1/ai0:7");
  EXPECT_EQ(close(), 0);
  // This is the reference: a session in which ai0 had its error from the start.
  const auto expected = getConstants();

  for (const bool areBridgesRepeated : {false, true}) {
    SCOPED_TRACE(areBridgesRepeated);
    EXPECT_EQ(open(), 0);
    device->bench.errors.clear();
    calibrateVoltages();
    calibrateBridges(u"Dev1/ai0:7");
    // The error appears after a complete pass without it, so everything that depends on ai0 at 10
    // V is now out of date.
    device->bench.errors[{u"ai0", 10}] = {.gain = 0.02};
    EXPECT_EQ(calibrate(u"Dev1/ai0", value::voltage, 10), 0);
    // ai0 measures the excitation of ai1, so the bridges of ai1 lose their validity with the
    // repeated range. Without them closing reports missing points; with them the session is
    // complete again.
    if (areBridgesRepeated) calibrateBridges(u"Dev1/ai1");
    EXPECT_EQ(close(), areBridgesRepeated ? 0 : code::pointsMissing);
  }
  // Rounding may differ between the two ways, so a difference of one is accepted.
  const auto areSame = [](i32 a, i32 b) { return std::abs(a - b) <= 1; };  // but for the last bit
  EXPECT_TRUE(std::ranges::equal(getConstants(), expected, areSame));
}

TEST_F(tGroltSession, AnExcitationThatIsNeverReachedEndsTheSearch) {
  EXPECT_EQ(open(), 0);
  for (const f64 range : {10.0, 0.5, 0.2}) EXPECT_EQ(calibrate(u"Dev1/ai0:7", value::voltage, range), 0) << range;
  // With this gain ai0 shows a hundredth of what is there. Even 10 V read as about 0.1 V, below
  // the lowest excitation of 0.625 V, so no code can satisfy the search.
  device->bench.errors[{u"ai0", 10}] = {.gain = -0.99};  // which measures the excitation of ai1
  EXPECT_EQ(calibrate(u"Dev1/ai0:7", value::voltage, 0.1), code::calibrationFailed);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::bridge, 4, 2.5), code::voltageStepsFirst);
  device->bench.errors.clear();
  // Repeating the range that completed the set starts the search again, and the bridges are open
  // afterwards.
  EXPECT_EQ(calibrate(u"Dev1/ai0", value::voltage, 0.1), 0);
  EXPECT_EQ(prepare(u"Dev1/ai0", value::bridge, 4, 2.5), 0);
}

TEST_F(tGroltSession, AccessorySwitchesSingleChannels) {
  device->setAccessory(
      modules::accessoryImage(1, accessory::rmR853B, 7, "cal", "family", std::array{counterBlock(500, {slot(41)})}));
  Object* found = manager->getInterface(nQXORB100::classOf<nQXCAL110::iCalibrationAccessoryManager>(), status);
  auto& switches = dynamic_cast<nQXCAL110::iCalibrationAccessoryManager&>(*found);
  // Messages from plugging in the accessory are dropped, so that those of the switching remain.
  device->traffic.clear();
  // Two channels in one call give two messages with number 809; the next two calls give 813 and
  // 814.
  switches.configureChannel(u"Dev1/ai1, Dev1/ai3", u"_CAL_channel", status);
  switches.configureChannel(u"Dev1/ai0", u"_disconnect_excitation", status);
  switches.resetAccessory(status);
  EXPECT_EQ(status.code, 0);
  std::vector<u32> messages;
  for (const modules::tTraffic& one : device->traffic)
    if (one.receiver == "nOSTRA100::tGroltAccessorySupervisor" && one.number > 800) messages.push_back(one.number);
  EXPECT_EQ(messages, (std::vector<u32>{809, 809, 813, 814}));
  std::vector<Wide> names;
  switches.getChannelEntry(u"Dev1/ai0:7", names, status);
  EXPECT_EQ(names, (std::vector<Wide>{u"_remote_sense_floating", u"_cal_channel", u"_disconnect_excitation"}));
  EXPECT_EQ(switches.getConnectionCount(status), 41u);
  switches.setConnectionCount(42, status);
  EXPECT_EQ(switches.getConnectionCount(status), 42u);
  EXPECT_EQ(status.code, 0);
  // This comes last because the refusal stays in the shared status, which was checked just before.
  switches.configureChannel(u"Dev1/ai0", u"_cal", status);
  EXPECT_EQ(status.code, code::unknownAccessoryConfiguration);
}
}  // namespace
}  // namespace nOSTRA100
