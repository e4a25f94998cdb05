// Measurements with the module for thermocouples.
#include "families/corvik/settings.h"
#include "tests/families/measurement.h"

namespace {
// Runs measurement tasks on the module and compares the volts, the reported errors and the record
// of settings with what the bench and the memory were given. A test sets up terminals, errors or
// constants first, then adds channels and attributes, and reads or verifies. Even inputs share one
// converter and odd inputs the other, and each converter has a ground that auto zero measures
// along with the inputs. That sharing is why channels must agree on some settings and why the
// number of channels decides the speed.
constexpr f64 kCode = 0.16 / 0x1p24;  // volts

struct tCorvik : tMeasurement {
  // Starts without channels, for tests that must change the memory or choose channels after the
  // module exists.
  tCorvik() : tMeasurement("PXIe-R869") {}
  explicit tCorvik(const Wide& channels, bool isSimulated = false) : tMeasurement("PXIe-R869", isSimulated) {
    add(channels);
  }
  auto getSettings() { return getRecord<nOSTRA100::tCorvikChannelInterfaceSettings>("CorvikChannelInterface"); }
};
}  // namespace

TEST(Corvik, ReadsThermocouplesAndColdJunctions) {
  tCorvik corvik(u"ai0:31");
  corvik.add(u"_cjtemp0");
  corvik.module->bench.terminals[u"ai0"].dc = 0.0125;
  corvik.module->bench.terminals[u"ai31"].dc = -0.05;
  // Looks at the last sample of each channel, so it serves a single reading as well as four
  // clocked ones. The cold junction was added after 32 inputs and therefore has index 32.
  const auto check = [&](const auto& volts) {
    EXPECT_NEAR(volts[0].back(), 0.0125, kCode);
    EXPECT_NEAR(volts[31].back(), -0.05, kCode);
    EXPECT_NEAR(volts[1].back(), 0, kCode);
    EXPECT_NEAR(volts[32].back(), 2.048 / 5, 1e-6);  // 10 of 50 kilohms
  };
  check(corvik.read(1));
  for (const i32 mode : {value::finite, value::continuous}) {
    SCOPED_TRACE(mode);
    // The task of the reading before is stopped before its clock is changed.
    corvik.task->stop(corvik.status);
    corvik.setClock(1, 4, mode);
    check(corvik.read(4));
  }
}

TEST(Corvik, ReadsItsGroundBesideThermocouples) {
  // A simulated module has to give the same numbers as a real one, with the ground in the list.
  for (const bool isSimulated : {false, true}) {
    SCOPED_TRACE(isSimulated);
    tCorvik corvik(u"ai0", isSimulated);
    corvik.module->bench.terminals[u"ai0"].dc = 0.0125;
    corvik.add(u"_aignd_vs_aignd0");
    const auto volts = corvik.read(1);
    EXPECT_NEAR(volts[0][0], 0.0125, kCode);
    EXPECT_NEAR(volts[1][0], 0, kCode);
  }
}

// The offset of the front end is the same for the inputs of a converter and for its ground.
TEST(Corvik, AutoZeroRemovesTheOffsetOfEachConverter) {
  for (const i32 mode : {value::everySample, value::once, value::none}) {
    SCOPED_TRACE(mode);
    tCorvik corvik(u"ai0");
    for (const auto& [channel, offset] : {std::pair{u"ai0", 0.001}, {u"ai1", -0.002}}) {
      corvik.module->bench.errors[{channel, 0.08}].offset = offset;
    }
    corvik.module->bench.terminals[u"ai0"].dc = corvik.module->bench.terminals[u"ai1"].dc = 0.01;
    corvik.set(attribute::autoZeroMode, mode);
    // Becomes 1 without auto zero and 0 with it, as a factor for the offset that remains. For ai0
    // that means 0.011 or 0.01, for ai1 0.008 or 0.01.
    const f64 kept = mode == value::none;
    EXPECT_NEAR(corvik.read(1)[0][0], 0.01 + kept * 0.001, 2 * kCode);

    corvik.add(u"ai1");  // on the other converter
    // Set once more so that it covers the new channel too and both converters work in the same
    // mode.
    corvik.set(attribute::autoZeroMode, mode);
    corvik.setClock(2, 3);
    const auto volts = corvik.read(3);
    // The last of the three samples is checked, so a zero that was taken once must hold to the
    // end.
    EXPECT_NEAR(volts[0][2], 0.01 + kept * 0.001, 2 * kCode);
    EXPECT_NEAR(volts[1][2], 0.01 - kept * 0.002, 2 * kCode);
  }
}

TEST(Corvik, AutoZeroFollowsTheSpeed) {
  tCorvik corvik;
  constexpr u32 speeds = 7, firstOffset = 20, stride = 8;  // of the constants
  const u32 constants = corvik.module->memory.area(value::externalCalibrationArea).address;
  for (u32 speed = 0; speed < speeds; ++speed) {  // each misses zero by another amount
    // The offset follows the gain at 16, hence 20 for the first speed and 8 more for each further
    // one. Speed 3 gets 3000 at 44.
    const u32 offset = 1000 * speed;
    std::memcpy(&corvik.module->memory.bytes[constants + firstOffset + stride * speed], &offset, sizeof offset);
  }
  corvik.module->bench.terminals[u"ai0"].dc = 0.01;
  corvik.add(u"ai0");
  corvik.set(attribute::autoZeroMode, value::once);
  // The ground was read once at the first speed. After the change that reading no longer fits,
  // since neighbouring speeds are 1000 apart, and it has to be taken again.
  for (const i32 mode : {value::longestConversion, value::shortestConversion}) {
    corvik.set(attribute::converterMode, mode);
    EXPECT_NEAR(corvik.read(1)[0][0], 0.01, 2 * kCode) << mode;
  }
}

TEST(Corvik, AutoZeroLeavesChannelsAloneThatDoWithoutIt) {
  tCorvik corvik(u"ai0");
  corvik.add(u"ai2");
  for (const Wide channel : {u"ai0", u"ai2"}) corvik.module->bench.errors[{channel, 0.08}].offset = 0.001;
  corvik.set(attribute::autoZeroMode, value::once);
  // The order matters, because the call before covers ai2 as well and would overwrite this
  // exception.
  corvik.set(attribute::autoZeroMode, value::none, {corvik.module->getName() + u"/ai2"});
  const auto volts = corvik.read(1);
  // Nothing is connected, so a channel reads its bare offset: zero where auto zero takes it away
  // and 0.001 where it does not.
  EXPECT_NEAR(volts[0][0], 0, 2 * kCode);
  EXPECT_NEAR(volts[1][0], 0.001, 2 * kCode);
}

// The task has measured it on its own before, which must not stand in the user's way.
TEST(Corvik, UserMeasuresTheGroundOfAutoZero) {
  for (const i32 mode : {value::none, value::everySample}) {  // while it is no longer used, and while it is
    SCOPED_TRACE(mode);
    tCorvik corvik(u"ai0");
    corvik.module->bench.terminals[u"ai0"].dc = 0.01;
    corvik.module->bench.errors[{u"ai0", 0.08}].offset = 0.001;
    corvik.set(attribute::autoZeroMode, value::everySample);
    // This reading makes the task measure the ground by itself before the user asks for the same
    // channel.
    EXPECT_NEAR(corvik.read(1)[0][0], 0.01, 2 * kCode);
    corvik.set(attribute::autoZeroMode, mode);
    corvik.add(u"_aignd_vs_aignd0");
    const auto volts = corvik.read(1);
    // Without auto zero ai0 shows its offset again, 0.01 + 0.001.
    EXPECT_NEAR(volts[0][0], mode == value::none ? 0.011 : 0.01, 2 * kCode);
    // The ground of the user keeps its offset in both modes. If it were corrected by itself it
    // would read 0.
    EXPECT_NEAR(volts[1][0], 0.001, 2 * kCode);
  }
}

// It is refused when the channels have let go of their reference.
TEST(Corvik, SecondChannelOnTheGroundLeavesAutoZeroAlone) {
  tCorvik corvik(u"ai0");
  corvik.module->bench.terminals[u"ai0"].dc = 0.01;
  corvik.module->bench.errors[{u"ai0", 0.08}].offset = 0.001;
  corvik.add(u"_aignd_vs_aignd0");
  EXPECT_NEAR(corvik.read(1)[0][0], 0.01, 2 * kCode);
  std::vector<Wide> created;
  // The expected error gets a status of its own, apart from the one the fixture holds.
  Status own;
  nQXMSAI100::MAPICreateChannel(*corvik.task, u"Ground", corvik.module->getName() + u"/_aignd_vs_aignd0",
                                value::voltage, value::analogInput, 0, u"", created, own);
  EXPECT_EQ(own.code, code::duplicateChannel);
  // A task that had lost its reference in the refused call would read 0.011 here.
  EXPECT_NEAR(corvik.read(1)[0][0], 0.01, 2 * kCode);
}

TEST(Corvik, SharedSettingsThatDisagree) {
  tCorvik corvik(u"ai0:1");
  const std::vector<Name> second{corvik.module->getName() + u"/ai1"};
  // The first channel still has the default, everySample. Two modes that both use auto zero may
  // not differ, while none goes with either, as the next step shows.
  corvik.set(attribute::autoZeroMode, value::once, second);
  EXPECT_EQ(corvik.verify(), reported(code::autoZeroModesDiffer, {tReported::header(report::header86),
                                                                  {report::relatedAttribute, attribute::autoZeroMode},
                                                                  {report::value, value::everySample},
                                                                  tReported::newLine(),
                                                                  {report::relatedAttribute, attribute::autoZeroMode},
                                                                  {report::value, value::once}}));
  corvik.set(attribute::autoZeroMode, value::none, second);
  EXPECT_EQ(corvik.verify(), "0");
  // The report holds narrow text, so the name is copied character by character, which works for
  // plain ASCII names.
  const std::string place(second[0].begin(), second[0].end());
  corvik.set(attribute::detectionEnable, 0u, second);
  EXPECT_EQ(corvik.verify(),
            reported(code::settingsDiffer,
                     {{report::attribute, attribute::detectionEnable}, {report::value, 0}, {report::channel, place}}));
  corvik.set(attribute::detectionEnable, 0u);
  EXPECT_EQ(corvik.verify(), "0");

  corvik.set(attribute::converterMode, value::custom);
  // Only the code at the front of the report is compared, not the details after it.
  EXPECT_EQ(corvik.verify().substr(0, 7), reported(code::converterEntryMissing));
  corvik.set(attribute::converterEntry, 1u);
  // What must agree is the speed that results, not the mode. Entry 1 and the longest conversion
  // are the same speed, so the task is accepted although the modes differ.
  corvik.set(attribute::converterMode, value::longestConversion, second);  // the same speed
  EXPECT_EQ(corvik.verify(), "0");
  EXPECT_EQ(corvik.get<i32>(attribute::converterMode, 0), value::custom);  // each keeps its own wish
  EXPECT_EQ(corvik.get<i32>(attribute::converterMode, 1), value::longestConversion);
  // Both channels get entry 2, but ai1 asks for the longest conversion and does not look at it, so
  // the speeds now part.
  corvik.set(attribute::converterEntry, 2u);
  EXPECT_EQ(corvik.verify(), reported(code::settingsDiffer, {tReported::header(report::header304),
                                                             {report::relatedAttribute, attribute::converterMode},
                                                             {report::value, value::longestConversion},
                                                             {report::channel, place}}));
  corvik.set(attribute::converterMode, value::custom);
  // Both modes are custom again, so the entry itself is what differs and what the report names.
  corvik.set(attribute::converterEntry, 3u, second);
  EXPECT_EQ(corvik.verify(),
            reported(code::settingsDiffer,
                     {{report::attribute, attribute::converterEntry}, {report::value, 3}, {report::channel, place}}));
}

TEST(Corvik, SpeedOfTheConverters) {
  struct tCase {
    const char16_t* channels;  // two converters take turns
    f64 rate;
    u32 speed;
  };
  // Each converter has 16 inputs to scan in the first two cases and one in the last. At 50 samples
  // per second that makes 800 conversions per second against 50, hence speed 7 against 3.
  for (const auto& [channels, rate, speed] : {tCase{u"ai0:31", 1, 1}, {u"ai0:31", 50, 7}, {u"ai0:1", 50, 3}}) {
    SCOPED_TRACE(rate);
    tCorvik corvik(channels);
    // With auto zero the ground would take a turn as well and change the speed that is needed.
    corvik.set(attribute::autoZeroMode, value::none);
    corvik.setClock(rate, 10, value::continuous);
    corvik.read(1);
    EXPECT_EQ(corvik.get<u32>(attribute::converterEntry), speed);
    EXPECT_EQ(corvik.getSettings().timingMode, static_cast<i32>(speed + 4));
    // Only the slowest case has a speed that cannot follow when the rate rises to 50.
    if (speed != 1) continue;
    Status own;  // while it runs the speed stays
    setTimingAttribute(*corvik.task, attribute::sampleClockRate, 50.0, own);
    EXPECT_EQ(own.code, code::newRateTooHigh);
  }
  tCorvik corvik(u"ai0");
  corvik.set(attribute::converterMode, value::shortestConversion);
  corvik.add(u"ai1");  // wants what the others want
  EXPECT_EQ(corvik.verify(), "0");
  // At 100 MHz this rate would need a divisor of 5e9, more than 32 bits hold.
  corvik.setClock(0.02, 2);
  EXPECT_EQ(corvik.verify().substr(0, 6), reported(code::internalInconsistency));
}

TEST(Corvik, ForgetsARefusedDivisor) {
  tCorvik corvik(u"ai0");
  corvik.setClock(10, 2);
  // Asks for 100 MHz / 500 = 200000 samples per second, far above what the converter can do.
  corvik.setTiming(attribute::sampleClockDivisor, 500u);
  EXPECT_NE(corvik.verify(), "0");
  nQXMSAI100::AttributeList found;
  getTimingAttributePtrList(*corvik.task, {}, attribute::sampleClockDivisor, found, corvik.status);
  // The attribute is reset directly, beside the usual setters, so the task must be told afterwards
  // that its verified state no longer holds. Then the rate of 10 counts again.
  dynamic_cast<nQXMEL200::tAttribute<u32>&>(*found.at(0)).resetToDefault(corvik.status);
  setAttributeStateNotVerified(*corvik.task, corvik.status);
  EXPECT_EQ(corvik.verify(), "0");
}

TEST(Corvik, SpeedFollowsTheUsersDivisor) {
  tCorvik corvik(u"ai0");
  corvik.setClock(10, 2);
  // The divisors mean 1, 50 and 10 samples per second and override the rate of 10. The last one is
  // slower than the one before, so the speed must also be able to come down.
  for (const auto& [divisor, speed] : {std::pair(100000000u, 1u), {2000000u, 4u}, {10000000u, 2u}}) {
    corvik.setTiming(attribute::sampleClockDivisor, divisor);
    EXPECT_EQ(corvik.verify(), "0") << divisor;
    EXPECT_EQ(corvik.get<u32>(attribute::converterEntry), speed) << divisor;
  }
  // Gives 50 MHz. The bound in the report is the rate of the smallest divisor allowed here, 100e6
  // / 1111111, or about 90 samples per second.
  corvik.setTiming(attribute::sampleClockDivisor, 2u);
  EXPECT_EQ(corvik.verify(), reported(code::rateTooHighForTimebase, {{report::attribute, attribute::sampleClockRate},
                                                                     {report::value, 50e6},
                                                                     {report::upperBound, 100e6 / 1111111}}));
}

TEST(Corvik, RecordHoldsTheConstantsOfTheModule) {
  for (const bool isBypassed : {false, true}) {
    SCOPED_TRACE(isBypassed);
    tCorvik corvik;
    auto& memory = corvik.module->memory;
    const u32 area = memory.area(value::externalCalibrationArea).address;
    const std::array<u32, 2> words{5400000, 77};
    // Skips the 16 bytes at the front and the seven pairs of converter 0, so the gain lies at 72
    // and the offset at 76.
    std::ranges::copy(std::as_bytes(std::span(words)), memory.bytes.begin() + area + 16 + 8 * 7);  // converter 1
    corvik.add(u"ai3");
    corvik.set(attribute::bypassCalibration, u32{isBypassed});
    corvik.read(1);
    const auto settings = corvik.getSettings();
    // The order is converter 0, converter 1, cold junctions. Only the middle entry was changed in
    // memory, and the bypass brings back the ideal value there.
    EXPECT_EQ(settings.gains, (std::vector{5368709u, isBypassed ? 5368709u : 5400000u, 1u << 22}));
    EXPECT_EQ(settings.offsets, (std::vector{0u, isBypassed ? 0u : 77u, 0u}));
    // One channel was added, but auto zero is on by default and puts the ground in the scan.
    ASSERT_EQ(settings.channels.size(), 2u);
    EXPECT_EQ(settings.channels[1].channel, 33);  // its ground comes last
  }
}

TEST(Corvik, ListsOpenThermocouples) {
  tCorvik corvik(u"ai0:2");
  corvik.add(u"_cjtemp0");
  corvik.read(1);
  auto& answers = corvik.module->answers;
  // Bits 0 and 2 are set, which stand for ai0 and ai2.
  answers[kRuntimeMsgQueryFlaggedChannelsA] = answers[kRuntimeMsgQueryFlaggedChannelsB] = 0b101;
  EXPECT_EQ(corvik.getFlagged(10902, 10903), "ai0 ai2");
  // The list can be fetched once after its flag was read. A second fetch without a new question is
  // an error.
  EXPECT_EQ(corvik.getFlagged(0, 10903), reported(code::flagNotRead));  // once for each question
  EXPECT_EQ(corvik.getFlagged(10904, 10905), "ai0 ai2");
  corvik.task->stop(corvik.status);
  // Names the three thermocouples and leaves the cold junction out.
  corvik.set(
      attribute::detectionEnable, 0u,
      {corvik.module->getName() + u"/ai0", corvik.module->getName() + u"/ai1", corvik.module->getName() + u"/ai2"});
  corvik.read(1);
  // The module still answers 0b101, but with detection off the list is empty, and fetching it
  // without the flag is no error either.
  EXPECT_EQ(corvik.getFlagged(10902, 10903), "");
  EXPECT_EQ(corvik.getFlagged(0, 10903), "");
}
