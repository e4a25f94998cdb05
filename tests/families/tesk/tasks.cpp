// Measurements with the module for resistance thermometers.
#include "families/tesk/settings.h"
#include "qxmior/settings/input.h"
#include "tests/families/measurement.h"

namespace {
using tSettings = nOSTRA100::tTeskChannelInterfaceSettings;
constexpr f64 kCode = 825 / 0x1p24;  // ohms

struct tTesk : tMeasurement {
  explicit tTesk(std::same_as<bool> auto isSimulated) : tMeasurement("PXIe-R872", isSimulated) {}
  explicit tTesk(const Wide& channels = u"ai0", i32 measured = value::resistance) : tTesk(false) {
    add(channels, measured);
  }
  auto getSettings() { return getRecord<tSettings>("TeskChannelInterface"); }
  u32 getSpeed() {  // in force, from 1
    EXPECT_EQ(verify(), "0");
    return get<u32>(attribute::converterEntry);
  }
};
}  // namespace

TEST(Tesk, ReadsResistances) {
  for (const i32 measured : {value::resistance, value::resistanceThermometer}) {
    SCOPED_TRACE(measured);
    tTesk tesk(u"ai0:19", measured);
    tesk.module->bench.terminals[u"ai3"].dc = 250;
    tesk.module->bench.terminals[u"ai19"].dc = 399;
    const auto check = [&](const auto& ohms) {
      EXPECT_NEAR(ohms[3].back(), 250, kCode);
      EXPECT_NEAR(ohms[19].back(), 399, kCode);
      EXPECT_NEAR(ohms[0].back(), 0, kCode);
    };
    check(tesk.read(1));
    for (const i32 mode : {value::finite, value::continuous}) {
      SCOPED_TRACE(mode);
      tesk.task->stop(tesk.status);
      tesk.setClock(2, 4, mode);
      check(tesk.read(4));
    }
  }
}

TEST(Tesk, SlowestSpeedThatReachesTheRate) {
  struct tCase {
    const char16_t* channels;  // five converters take turns
    f64 rate;
    u32 speed, scanDelay;
  };
  for (const auto& [channels, rate, speed, scanDelay] : {tCase{u"ai0", 1, 1, 89822428},
                                                         {u"ai0:4", 1, 1, 89822428},
                                                         {u"ai0:5", 1, 3, 85154032},
                                                         {u"ai0:19", 100, 9, 999900},
                                                         {u"ai0", 100, 8, 999900}}) {
    SCOPED_TRACE(rate);
    tTesk tesk(channels);
    tesk.setClock(rate, 2);
    EXPECT_EQ(tesk.getSpeed(), speed);
    tesk.read(2);
    EXPECT_EQ(tesk.getSettings().timingMode, static_cast<i32>(speed + 11));
    EXPECT_EQ(tesk.getSettings().scanDelay, scanDelay);
  }
}

TEST(Tesk, ChannelsOfAConverterFollowEachOther) {
  tTesk tesk;
  tesk.add(u"ai5", value::resistance);
  tesk.add(u"ai1", value::resistance);
  tesk.setClock(1, 2);
  tesk.read(2);
  nQXMSAI100::AttributeList delays;
  getChannelAttributeList(*tesk.task, attribute::sampleDelay, {}, delays, tesk.status);
  const auto getDelay = [&](u32 i) { return dynamic_cast<nQXMEL200::tAttribute<f64>&>(*delays.at(i)).coerced; };
  EXPECT_DOUBLE_EQ(getDelay(0), 0.20860359);
  EXPECT_DOUBLE_EQ(getDelay(1), 0.20860359 + 0.41675718);
  EXPECT_DOUBLE_EQ(getDelay(2), 0.20860359);
}

TEST(Tesk, RateAboveTheChosenSpeedIsRefused) {
  tTesk tesk;
  tesk.set(attribute::converterMode, value::longestConversion);
  tesk.setClock(1, 2);
  EXPECT_EQ(tesk.verify(), "0");
  tesk.setClock(2, 2);
  EXPECT_EQ(tesk.verify(),
            reported(code::rateTooHighForConverter, {tReported::header(report::header304),
                                                     {report::relatedAttribute, attribute::converterMode},
                                                     {report::value, value::longestConversion},
                                                     tReported::newLine(),
                                                     tReported::header(report::header304),
                                                     {report::relatedAttribute, attribute::sampleClockRate},
                                                     {report::value, 2}}));
  tesk.set(attribute::converterEntry, 2u);
  tesk.set(attribute::converterMode, value::custom);
  tesk.setTiming(attribute::sampleClockDivisor, 50'000'000u);
  EXPECT_EQ(tesk.verify(),
            reported(code::rateTooHighForConverter, {tReported::header(report::header304),
                                                     {report::relatedAttribute, attribute::converterMode},
                                                     {report::value, value::custom},
                                                     {report::relatedAttribute, attribute::converterEntry},
                                                     {report::value, 2},
                                                     tReported::newLine(),
                                                     tReported::header(report::header304),
                                                     {report::relatedAttribute, attribute::sampleClockRate},
                                                     {report::value, 2},
                                                     {report::relatedAttribute, attribute::timebaseRate},
                                                     {report::value, 1e8},
                                                     {report::relatedAttribute, attribute::sampleClockDivisor},
                                                     {report::value, 50000000}}));
  tesk.set(attribute::converterEntry, 9u);
  tesk.set(attribute::converterMode, value::custom);
  EXPECT_EQ(tesk.getSpeed(), 9u);

  tTesk slow;
  slow.setClock(0.02, 2);  // more ticks than the module counts
  EXPECT_EQ(slow.verify().substr(0, 6), reported(code::internalInconsistency));
}

TEST(Tesk, RunningTaskKeepsToItsSpeed) {
  tTesk tesk(u"ai0:19");
  tesk.setClock(1, 10, value::continuous);
  tesk.read(1);
  Status own;
  setTimingAttribute(*tesk.task, attribute::sampleClockRate, 50.0, own);
  EXPECT_EQ(own.code, code::newRateTooHigh);
  tesk.task->stop(tesk.status);  // and chooses another one for its next run
  tesk.setTiming(attribute::sampleClockRate, 50.0);
  EXPECT_EQ(tesk.getSpeed(), 9u);
}

TEST(Tesk, ChannelsShareTheSpeed) {
  tTesk tesk;
  tesk.set(attribute::converterMode, value::shortestConversion);
  tesk.add(u"ai1", value::resistance);
  EXPECT_EQ(tesk.getSpeed(), 9u);
  tesk.set(attribute::converterMode, value::longestConversion, {tesk.module->getName() + u"/ai1"});
  EXPECT_EQ(tesk.verify().substr(0, 7), reported(code::settingsDiffer));
  tesk.set(attribute::converterMode, value::automatic, {tesk.module->getName() + u"/ai0"});
  EXPECT_EQ(tesk.getSpeed(), 1u);  // on demand the automatic choice is the slowest one, too
}

TEST(Tesk, SoftwareWaitsForAScanOnDemand) {
  tTesk tesk;
  const auto getPeriod = [&] {  // microseconds
    tesk.read(1);
    return tesk.getRecord<nOSTRA100::tInputImmediateTransferSettings>("ImmediateTransfer").transfer.onDemandPeriod;
  };
  EXPECT_EQ(getPeriod(), 10000u);  // that of the highest rate, unless the user has chosen a speed
  tesk.set(attribute::converterMode, value::longestConversion);
  EXPECT_EQ(getPeriod(), 909091u);
}

TEST(Tesk, WishForASpeedOutlivesTheAutomaticChoice) {
  tTesk tesk;
  tesk.set(attribute::converterEntry, 5u);
  EXPECT_EQ(tesk.getSpeed(), 1u);
  tesk.set(attribute::converterMode, value::custom);
  EXPECT_EQ(tesk.getSpeed(), 5u);
}

TEST(Tesk, RecordHoldsTheConstantsOfTheModule) {
  const auto getConstants = [](tTesk& tesk) {
    tesk.read(1);
    const auto constants = tesk.getSettings().calibration.at(1);
    EXPECT_EQ(constants.channel, 7u);
    return std::pair(constants.gain, constants.offset);
  };
  for (const bool isSimulated : {false, true}) {
    SCOPED_TRACE(isSimulated);
    tTesk tesk(isSimulated);
    auto& memory = tesk.module->memory;
    const u32 address = memory.area(value::externalCalibrationArea).address;
    const std::array<u32, 2> words{5600000, 8388000};
    std::ranges::copy(std::as_bytes(std::span(words)), memory.bytes.begin() + address + 16 + 8 * 7);
    tesk.add(u"ai2", value::resistance);
    tesk.add(u"ai7", value::resistance);
    EXPECT_EQ(getConstants(tesk), (isSimulated ? std::pair(5592405u, 8388608) : std::pair(5600000u, 8388000)));
    tesk.set(attribute::bypassCalibration, 1u);
    EXPECT_EQ(getConstants(tesk), std::pair(5592405u, 8388608));
  }
}

TEST(Tesk, RecordTellsTheWiring) {
  tTesk tesk(u"ai0:1");
  tesk.set(attribute::resistanceConfiguration, 4, {tesk.module->getName() + u"/ai1"});
  tesk.read(1);
  EXPECT_EQ(tesk.getSettings().resistances, (std::vector{2, 4}));
}
