// A PXIe-R821 with errors of its own calibrates itself and is calibrated from outside.
#include "families/halvek/flashAccessor.h"
#include "tests/families/twoAreas.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kSelf = value::selfCalibrationArea, kExternal = value::externalCalibrationArea;

struct tRange {
  f64 limit = 0;
  u32 index = 0;  // among the constants
  modules::tBench::tError error = {};
};
// Of one converter, which has the four inputs of these tests; far from those of a new module
constexpr tRange kRanges[] = {{0.1, 0, {1 / 1.03 - 1, 0.0009}},
                              {1, 1, {1 / 1.02 - 1, 0.008}},
                              {15, 2, {1 / 1.0225 - 1, 0.02}},
                              {10, 3, {1 / 1.0265 - 1, 0.09}}};
constexpr u32 kConverter = 5;
constexpr f64 kTolerance = 2e-6;  // of a range

struct tHalvekSession : tSelfCalibrating {
  tHalvekSession() : tSelfCalibrating("PXIe-R821") {}

  void drift() {  // what the other inputs of the converter read is wrong by the same amount
    for (const auto& [limit, index, error] : kRanges) {
      for (const Wide channel : {u"ai5", u"ai13", u"ai21", u"ai29"}) device->bench.errors[{channel, limit}] = error;
    }
  }
  f64 getLargestError(f64 scale = 1) {  // of all inputs and ranges, as a part of the range
    f64 largest = 0;
    for (const Wide channel : {u"ai5", u"ai21", u"ai4"}) {
      for (const tRange& range : kRanges) {
        for (const f64 volts : {-0.9 * range.limit, 0.0, 0.7 * range.limit}) {
          largest = std::max(largest,
                             std::abs(measure(u"Dev1/" + channel, volts, range.limit) - scale * volts) / range.limit);
        }
      }
    }
    return largest;
  }
  i32 tell(f64 reference, i32 procedure = calibrationProcedure::adjust) {
    return adjust({{calibrationKey::step, calibrationStep::adjustHalvek},
                   {calibrationKey::procedure, procedure},
                   {calibrationKey::referenceValue, reference}});
  }
};

TEST_F(tHalvekSession, SelfCalibrationRemovesTheErrorsOfEachRangeAndConverter) {
  EXPECT_LT(getLargestError(), kTolerance);
  drift();
  EXPECT_GT(getLargestError(), 0.004);
  const std::vector<std::byte> external(getArea(kExternal).begin(), getArea(kExternal).end());
  device->temperature = 31.5;
  EXPECT_EQ(selfCalibrate(), 0);
  EXPECT_LT(getLargestError(), kTolerance);
  expectStamps(kSelf, true);
  EXPECT_TRUE(std::ranges::equal(getArea(kExternal), external));
}

// An instrument has found more volts at the reference than the module believed.
TEST_F(tHalvekSession, AdjustmentFollowsTheMeasuredReference) {
  drift();
  constexpr f64 reference = 7.007, scale = reference / 7;
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(tell(reference), 0);
  EXPECT_GT(getLargestError(scale), 0.004);  // not yet
  EXPECT_EQ(close(), 0);
  EXPECT_LT(getLargestError(scale), kTolerance);

  EXPECT_EQ(stored<f32>(kExternal, 12), static_cast<f32>(reference));
  for (const auto& [limit, index, error] : kRanges) {
    const u32 place = 16 * kConverter + 4 * index;
    EXPECT_NEAR(stored<f32>(kExternal, 25 + place), -error.offset, 1e-7);
    EXPECT_NEAR(stored<f32>(kExternal, 153 + place), scale / (1 + error.gain), 1e-5);
  }
  EXPECT_TRUE(std::ranges::equal(getArea(kExternal), getArea(kSelf)));
  expectStamps(kExternal, true);

  device->bench.errors.clear();  // the next self-calibration keeps its own constants, and the reference
  EXPECT_EQ(selfCalibrate(), 0);
  EXPECT_LT(getLargestError(scale), kTolerance);
}

TEST_F(tHalvekSession, ACancelledSessionChangesNothing) {
  const auto before = getStored();
  drift();
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(tell(7), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(getStored(), before);
  EXPECT_EQ(open(u"wrong"), code::passwordWrong);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(tell(7, calibrationProcedure::recordTemperature), code::calibrationNotSupported);
  EXPECT_EQ(close(), 0);  // a new date, and nothing of the discarded adjustment
  EXPECT_EQ(stored<f32>(kExternal, 153), 1.025f);
  EXPECT_GT(getLargestError(), 0.004);
}

TEST_F(tHalvekSession, RejectedConstantsAreNotStored) {
  const auto before = getStored();
  const auto end = [&](f64 reference, i32 adjusted, i32 closed) {
    EXPECT_EQ(tell(reference), adjusted);
    EXPECT_EQ(close(), closed);
    EXPECT_EQ(getStored() == before, closed != 0);
  };
  EXPECT_EQ(open(), 0);
  end(7.51, code::referenceOutOfRange, code::calibrationIncomplete);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(tell(7), 0);
  end(7.03, code::adjustmentFailed, code::calibrationIncomplete);

  device->bench.errors[{u"_7VRef_vs_aignd2", 10}] = {.gain = 0.01};
  EXPECT_EQ(selfCalibrate(), code::selfCalibrationOutside);
  EXPECT_EQ(getStored(), before);
  device->bench.errors.clear();
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(tell(6.49), code::referenceOutOfRange);
  end(7, 0, 0);

  store(kSelf, 12, ~u32{0});  // the voltage of the reference was erased
  EXPECT_EQ(selfCalibrate(), code::selfCalibrationOutside);
}

// Its tasks use the stored constants, whatever a calibration has tried.
TEST_F(tHalvekSession, TheConvertersHaveTheStoredTrims) {
  const auto expectStored = [&](const char* after) {
    constexpr u32 firstSource = 8;
    std::vector<u32> trims, expected;
    for (u32 i = 0; i < 9; ++i) {
      trims.push_back(device->word(kRuntimeMsgWriteSourceOutput, firstSource + i));
      expected.push_back(stored<u8>(kSelf, 16 + i));
    }
    EXPECT_EQ(trims, expected) << after;
  };
  const auto adjustAndClose = [&](f64 reference, i32 action) {
    EXPECT_EQ(open(), 0);
    tell(reference);
    expectStored("an adjustment");
    return close(action);
  };
  const u8 before = stored<u8>(kSelf, 16);
  EXPECT_EQ(adjustAndClose(7, discard), 0);
  expectStored("a cancelled session");
  EXPECT_EQ(adjustAndClose(7.03, closeAction::store), code::calibrationIncomplete);
  expectStored("a refused session");
  device->bench.errors[{u"_7VRef_vs_aignd2", 10}] = {.gain = 0.01};
  EXPECT_EQ(selfCalibrate(), code::selfCalibrationOutside);
  expectStored("a refused self-calibration");
  device->bench.errors.clear();
  EXPECT_EQ(stored<u8>(kSelf, 16), before);
  EXPECT_EQ(adjustAndClose(7, closeAction::store), 0);
  expectStored("a calibration");
  EXPECT_NE(stored<u8>(kSelf, 16), before);
}

TEST(HalvekFlashAccessor, KeepsEachConstantAndRefusesOthers) {
  tDevice device("PXIe-R821");
  Status status;
  const auto& caps = *nOSTRALP100::tCapsList::findCapsByName("PXIe-R821", status);
  tHalvekFlashAccessor accessor;
  accessor.initialize(device.channel, caps, false, status);
  for (const i32 area : {kSelf, kExternal}) {
    const f32 first = static_cast<f32>(area);
    accessor.setCalReferenceVoltage(area, 0, first, status);
    accessor.setTrimCapValue(area, 8, static_cast<u8>(area), status);
    accessor.setAIOffsetCalConstant(area, 7, 3, first + 1, status);
    accessor.setAIGainCalConstant(area, 7, 3, first + 2, status);
    accessor.setAILinearityPolynomial(area, 7, 3, {1, 2, 3, first}, status);
  }
  accessor.transferConstants(0, status);
  tHalvekFlashAccessor other;
  other.initialize(device.channel, caps, false, status);
  for (const i32 area : {kSelf, kExternal}) {
    const f32 first = static_cast<f32>(area);
    EXPECT_EQ(other.getCalReferenceVoltage(area, 0, status), first);
    EXPECT_EQ(other.getTrimCapValue(area, 8, status), static_cast<u8>(area));
    EXPECT_EQ(other.getAIOffsetCalConstant(area, 7, 3, status), first + 1);
    EXPECT_EQ(other.getAIGainCalConstant(area, 7, 3, status), first + 2);
    std::vector<f32> terms;
    other.getAILinearityPolynomial(area, 7, 3, terms, status);
    EXPECT_EQ(terms, (std::vector<f32>{1, 2, 3, first}));
  }
  EXPECT_EQ(status.code, 0);

  const std::function<void(Status&)> refused[] = {
      [&](Status& own) { accessor.getCalReferenceVoltage(kSelf, 1, own); },
      [&](Status& own) { accessor.setTrimCapValue(kSelf, 9, 1, own); },
      [&](Status& own) { accessor.getAIOffsetCalConstant(kSelf, 8, 0, own); },
      [&](Status& own) { accessor.setAIGainCalConstant(kSelf, 0, 4, 1, own); },
      [&](Status& own) { accessor.getAIGainCalConstant(14695, 0, 0, own); }};
  for (const auto& step : refused) {
    Status own;
    step(own);
    EXPECT_EQ(own.code, code::selectorOutOfRange) << &step - refused;
  }
}
}  // namespace
}  // namespace nOSTRA100
