// The 32-channel modules are calibrated with seven voltages a range.
#include "families/lumik/flashAccessor.h"
#include "tests/families/session.h"

namespace nOSTRA100 {
namespace {
// Drives an adjustment session on one module. After open(), prepare() names the inputs and the
// range, getPoints() tells which voltages are wanted, take() measures one of them, and close()
// stores the result or refuses it. calibrate() runs the middle part for one range. The default
// arguments let TEST_F build the fixture for the PXIe-R815; another model needs a derived type
// that passes its own.
struct tLumikSession : tSessionTest {
  explicit tLumikSession(std::string_view model = "PXIe-R815", i32 code = calibrationStep::adjustR815)
      : tSessionTest(model), adjustCode(code) {}

  // The step that prepares a range has the number after the one that takes a point, hence
  // adjustCode + 1.
  i32 prepare(const Wide& channels, f64 maximum, f64 minimum) {
    return setUp({{calibrationKey::step, adjustCode + 1},
                  {attribute::physicalChannelName, channels},
                  {attribute::inputMaximum, maximum},
                  {attribute::inputMinimum, minimum}});
  }
  // Uses a status of its own, so that an expected refusal does not stay in the fixture's status.
  // Without an answer the list is empty, and a loop over it does nothing.
  std::vector<f64> getPoints(i32 expected = 0) {
    nQXCAL110::tCalibrationContext context;
    std::unique_ptr<nQXAVL100::iValue> points;
    Status own;
    interfaceOf<nQXCAL110::iCalibrationDataPointStrategy>(*manager, own)
        ->getCalibrationDataPoints(context, points, own);
    EXPECT_EQ(own.code, expected);
    return points ? nQXAVL100::tValue<std::vector<f64>>(*points, own).get() : std::vector<f64>();
  }
  i32 take(f64 volts) {
    return adjust({{calibrationKey::step, adjustCode},
                   {calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::referenceVoltage, volts}});
  }
  // A refused preparation ends the call at once, but a refused point does not: the others are
  // still taken, and the last error is returned. That way a failure at the seventh point, where
  // the results are judged, comes through.
  i32 calibrate(const std::vector<Wide>& inputs, f64 range) {
    Wide list;
    for (const Wide& input : inputs) list += (list.empty() ? u"Dev1/" : u", Dev1/") + input;
    if (const i32 code = prepare(list, range, -range)) return code;
    i32 result = 0;
    for (const f64 volts : getPoints()) {
      // The bench knows inputs without the device name, while the list for prepare() needs "Dev1/"
      // before each one. The voltage has to be on the terminals before take() measures it.
      for (const Wide& input : inputs) device->bench.terminals[input].dc = volts;
      if (const i32 code = take(volts)) result = code;
    }
    return result;
  }
  const i32 adjustCode;
};

TEST_F(tLumikSession, ConstantsFollowFromTheReadings) {
  const struct {
    Wide input;
    u32 number;
    f64 gain, offset;
  } cases[] = {{u"ai0", 0, 0.02, 0.005}, {u"ai31", 31, -0.03, -0.001}};
  const f64 ranges[] = {0.1, 10};
  // The offset error grows with the range: 0.005 V at 10 V becomes 0.00005 V at 0.1 V. As a part
  // of the range it is the same, so one expected offset constant serves both ranges.
  for (const auto& [input, number, gain, offset] : cases)
    for (const f64 range : ranges) device->bench.errors[{input, range}] = {gain, offset * range / 10};
  device->temperature = 33.25;
  EXPECT_EQ(open(), 0);
  // Both ranges belong to one session, since close() refuses a session in which one is missing.
  for (const f64 range : ranges) EXPECT_EQ(calibrate({u"ai0", u"ai31"}, range), 0) << range;
  EXPECT_EQ(close(), 0);

  tLumikFlashAccessor constants;
  constants.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R815", status), false, status);
  for (const auto& [input, number, gain, offset] : cases) {
    SCOPED_TRACE(testing::PrintToString(input));
    for (u16 range = 0; range < 2; ++range) {
      SCOPED_TRACE(ranges[range]);
      // 0x1p23 stands for a gain of 1. An input that reads 2 % too much needs 8388608 / 1.02,
      // about 8224125.
      EXPECT_NEAR(constants.lumikGetAIGainConstant(number, range, status), 0x1p23 / (1 + gain), 2);
      // The offset is counted in parts of the whole span, 20 V for the 10 V range, with 2^24
      // steps: 0.005 V gives -0.005 / 20 * 16777216, about -4194.
      EXPECT_NEAR(constants.lumikGetAIOffsetConstant(number, range, status), -offset / 20 * 0x1p24, 2);
      // The errors are still on the bench, so the reading is right only if the stored constants
      // make up for them.
      EXPECT_NEAR(measure(u"Dev1/" + input, 0.8 * ranges[range], ranges[range]), 0.8 * ranges[range], 1e-5);
    }
  }
  // ai1 took no part in the session and keeps a gain of exactly 1.
  EXPECT_EQ(constants.lumikGetAIGainConstant(1, 0, status), 0x800000u);
  EXPECT_EQ(manager->getCalibrationTemperature(1, status), 33.25);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tLumikSession, StepsHaveAnOrder) {
  EXPECT_EQ(open(), 0);
  getPoints(code::stepNotPrepared);
  const auto before = getStored();
  EXPECT_EQ(take(0), code::stepNotPrepared);
  EXPECT_EQ(prepare(u"", 10, -10), code::noChannels);
  EXPECT_EQ(prepare(u"Dev2/ai0", 10, -10), code::channelsDoNotFit);
  // Both limits have to fit the range: -10 to 5 is refused just like -5 to 10.
  EXPECT_EQ(prepare(u"Dev1/ai0", 5, -10), code::valueOutOfRange);
  EXPECT_EQ(prepare(u"Dev1/ai0", 10, -5), code::valueOutOfRange);
  EXPECT_EQ(prepare(u"Dev1/ai0", 10, -10), 0);
  EXPECT_EQ(prepare(u"Dev1/ai0", 10, -10), code::calibrationFailed);  // goes on
  const auto points = getPoints();
  // The points lie 3 V apart from -9 to 9, so the one at index 4 is 3 V.
  ASSERT_EQ(points.size(), 7u);
  EXPECT_NEAR(points[0], -9, 1e-9);
  EXPECT_NEAR(points[4], 3, 1e-9);
  EXPECT_EQ(take(1.5), code::selectorOutOfRange);  // between two points
  device->bench.terminals[u"ai0"].dc = -10.1;
  EXPECT_EQ(take(-10.1), code::calibrationFailed);  // would read as -10
  device->bench.terminals[u"ai0"].dc = -9;
  EXPECT_EQ(take(-9), 0);
  // A reference near a point counts as that point, here 3. The terminal still carries -9 V, yet
  // the step succeeds: while points are missing, the readings are not yet judged.
  EXPECT_EQ(take(3.1), 0);
  EXPECT_EQ(take(3), code::calibrationFailed);  // was taken
  // Two of seven points were taken. The refused close() still ends the session, as the next open()
  // succeeds.
  EXPECT_EQ(close(), code::pointsMissing);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate({u"ai0"}, 10), 0);
  EXPECT_EQ(close(), code::pointsMissing);  // the other range
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate({u"ai0"}, 10), 0);
  EXPECT_EQ(close(discard), 0);
  // Covers the two refused closes as well as the discarded session: none of them changed the
  // memory.
  EXPECT_EQ(getStored(), before);
}

// The last point of one input is a second one of another.
TEST_F(tLumikSession, APointThatIsRefusedForOneInputCountsForTheOther) {
  // Only ai0 has an error. Its correction at the end shows that it got all seven points.
  device->bench.errors[{u"ai0", 10}] = {.gain = 0.02};
  const auto apply = [&](f64 volts) {
    for (const auto* input : {u"ai0", u"ai1"}) device->bench.terminals[input].dc = volts;
    return take(volts);
  };
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate({u"ai0", u"ai1"}, 0.1), 0);
  EXPECT_EQ(prepare(u"Dev1/ai0", 10, -10), 0);
  for (const f64 volts : {-9, -6, -3, 0, 3, 6}) EXPECT_EQ(apply(volts), 0) << volts;
  EXPECT_EQ(prepare(u"Dev1/ai1", 10, -10), 0);
  EXPECT_EQ(apply(9), 0);
  // Both inputs were prepared for this range before, which is reported, but the selection still
  // takes effect.
  EXPECT_EQ(prepare(u"Dev1/ai0:1", 10, -10), code::calibrationFailed);
  // This is the seventh point of ai0 and a repeated one of ai1. The call reports the repetition,
  // yet the point has to count for ai0, or close() would find it missing.
  EXPECT_EQ(apply(9), code::calibrationFailed);
  EXPECT_EQ(prepare(u"Dev1/ai1", 10, -10), code::calibrationFailed);
  for (const f64 volts : {-9, -6, -3, 0, 3, 6}) EXPECT_EQ(apply(volts), 0) << volts;
  EXPECT_EQ(close(), 0);
  // Without constants of its own ai0 would read 5.1 V here.
  EXPECT_NEAR(measure(u"Dev1/ai0", 5, 10), 5, 1e-5);
}

// A rejected range can be measured again; without that nothing is stored.
TEST_F(tLumikSession, ResultsOutsideTheLimitsAreNotStored) {
  getPoints(code::stepNotPrepared);
  const auto before = getStored();
  // The failing round comes first, so that the memory is still as it was in "before" when the
  // second round starts.
  for (const bool isRepeated : {false, true}) {
    SCOPED_TRACE(isRepeated);
    // 0.3 % of the range is too much, while the 0.00005 V used in the first test is accepted.
    device->bench.errors[{u"ai3", 0.1}] = {.offset = 0.0003};
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(calibrate({u"ai3", u"ai4"}, 10), 0);
    EXPECT_EQ(calibrate({u"ai3", u"ai4"}, 0.1), code::calibrationFailed);
    device->bench.errors.clear();
    if (isRepeated) {
      // A rejected range starts anew: its preparation answers 0 here, not calibrationFailed as for
      // a range still in progress.
      EXPECT_EQ(calibrate({u"ai3", u"ai4"}, 0.1), 0);
    }
    EXPECT_EQ(close(), isRepeated ? 0 : code::calibrationFailed);
    EXPECT_EQ(getStored() == before, !isRepeated);
  }
}

TEST(LumikHighVoltageSession, HasOneRange) {
  // TEST_F would build the fixture with its default model. A local type with a TestBody can pass
  // another one, but the test framework does not call SetUp or TearDown for it.
  struct : tLumikSession {
    void TestBody() override {
      EXPECT_EQ(open(), 0);
      EXPECT_EQ(calibrate({u"ai0"}, 42), 0);
      // One range is enough here, where the PXIe-R815 would report missing points.
      EXPECT_EQ(close(), 0);
    }
    using tLumikSession::tLumikSession;
  } session("PXIe-R817", calibrationStep::adjustR817);
  session.TestBody();
}

TEST(LumikFlashAccessor, ChangesWaitForTheirTransfer) {
  tDevice device("PXIe-R814");
  Status status;
  tLumikFlashAccessor accessor;
  accessor.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R814", status), false, status);
  accessor.lumikSetAIGainConstant(0x812345, 5, 1, status);
  accessor.lumikSetAIOffsetConstant(-77, 5, 1, status);
  // With 1 the pending changes are dropped, as the unchanged gain below shows; with 0 they are
  // written. Both constants therefore have to be set again before the second transfer.
  accessor.transferConstants(1, status);
  EXPECT_EQ(accessor.lumikGetAIGainConstant(5, 1, status), 0x800000u);
  accessor.lumikSetAIGainConstant(0x812345, 5, 1, status);
  accessor.lumikSetAIOffsetConstant(-77, 5, 1, status);
  accessor.lumikSetCalTemp(23.5, status);
  accessor.transferConstants(0, status);
  const u32 area = device->memory.area(value::externalCalibrationArea).address;
  // Each input has 16 bytes, 8 for each range, with the gain first and the offset 4 bytes later.
  // Input 5 in range 1 is at 254 + 80 + 8 = 342.
  EXPECT_EQ(device->memory.get<u32>(area + 254 + 16 * 5 + 8), 0x812345u);
  EXPECT_EQ(device->memory.get<i32>(area + 258 + 16 * 5 + 8), -77);
  EXPECT_EQ(device->memory.get<f32>(area + 8), 23.5f);
  EXPECT_EQ(status.code, 0);
  accessor.lumikSetAIGainConstant(1, 5, 2, status);
  EXPECT_EQ(status.code, code::selectorOutOfRange);
}
}  // namespace
}  // namespace nOSTRA100
