// Measurements with the module that shares eight converters among 32 inputs.
#include "families/halvek/settings.h"
#include "platform/module/terminals.h"
#include "platform/qxvdxfu/numbers.h"
#include "tests/families/measurement.h"

namespace {
using tConversions = std::vector<std::vector<nOSTRA100::tHalvekScanEntry>>;
constexpr f64 kTolerance = 1e-6;  // volts: constants of the module have 24 bits

struct tHalvek : tMeasurement {
  tHalvek() : tHalvek(false) {}
  explicit tHalvek(std::same_as<bool> auto isSimulated) : tMeasurement("PXIe-R821", isSimulated) {}
  explicit tHalvek(const std::vector<Wide>& channels) : tHalvek() {
    for (const Wide& channel : channels) add(channel);
  }
  auto getSettings() { return getRecord<nOSTRA100::tHalvekChannelConfigSettings>("HalvekChannelConfig"); }
  auto getTiming() { return getRecord<nOSTRA100::tHalvekTimingSettings>("HalvekInputTiming"); }
  Wide full(const Wide& channel) { return module->getName() + u"/" + channel; }
  void setLimits(f64 limit, const std::vector<Name>& channels = {}) {
    set(attribute::inputMaximum, limit, channels);
    set(attribute::inputMinimum, -limit, channels);
  }
  void store(u32 offset, f32 constant) {  // among those of the self-calibration; before the task has channels
    const auto bytes = std::as_bytes(std::span(&constant, 1));
    const u32 address = module->memory.area(value::selfCalibrationArea).address;
    std::ranges::copy(bytes, module->memory.bytes.begin() + address + offset);
  }
};

using modules::inputName;
}  // namespace

TEST(Halvek, ReadsAllInputsInEachRange) {
  for (const f64 limit : {0.1, 1.0, 10.0, 15.0}) {
    SCOPED_TRACE(limit);
    tHalvek halvek({u"ai0:31"});
    for (u32 i = 0; i < 32; ++i) halvek.module->bench.terminals[inputName(i)].dc = limit * (i / 16.0 - 1);
    halvek.setLimits(limit);
    const auto check = [&](const auto& volts) {
      for (u32 i = 0; i < 32; ++i) EXPECT_NEAR(volts[i].back(), limit * (i / 16.0 - 1), kTolerance) << i;
    };
    check(halvek.read(1));
    for (const i32 mode : {value::finite, value::continuous}) {
      for (const i32 autoZero : {value::none, value::once, value::everySample}) {
        SCOPED_TRACE(autoZero);
        halvek.task->stop(halvek.status);
        halvek.setClock(1000, 5, mode);
        halvek.set(attribute::autoZeroMode, autoZero);
        check(halvek.read(5));
      }
    }
  }
}

TEST(Halvek, CombinedInputsNeedNoOffset) {
  tHalvek halvek({u"ai0:15"});
  halvek.module->bench.terminals[u"ai11"].dc = 2.5;
  halvek.set(attribute::combinedInputs, 1u);
  const auto check = [](const auto& volts) {
    for (u32 i = 0; i < 16; ++i) EXPECT_NEAR(volts[i].back(), i == 11 ? 2.5 : 0, kTolerance) << i;
  };
  check(halvek.read(1));
  halvek.setClock(1000, 5);
  check(halvek.read(5));
}

TEST(Halvek, ReadsItsInnerSignals) {
  tHalvek halvek;
  for (const Wide signal : {u"_aignd", u"_calSrcHi", u"_calSrcLo", u"_7VRef"}) halvek.add(signal + u"_vs_aignd0:7");
  halvek.set(attribute::autoZeroMode, value::none);
  const auto check = [](const auto& volts) {
    for (u32 i = 0; i < 32; ++i) EXPECT_NEAR(volts[i].back(), i < 24 ? 0 : 7, kTolerance) << i;
  };
  check(halvek.read(1));
  halvek.setClock(1000, 5);
  check(halvek.read(5));
  const tConversions conversions = halvek.getSettings().conversions;
  ASSERT_EQ(conversions.size(), 8u);
  for (const auto& ofConverter : conversions) {
    std::vector<u32> slots;
    for (const auto& conversion : ofConverter) slots.push_back(conversion.multiplexerSlot);
    EXPECT_EQ(slots, (std::vector{4u, 7u, 6u, 5u}));
  }
}

TEST(Halvek, AppliesTheConstantsOfConverterAndRange) {
  for (const bool isZeroed : {false, true}) {
    SCOPED_TRACE(isZeroed);
    tHalvek halvek;
    constexpr u32 converter = 3, range = 1;  // that of 1 V
    halvek.store(25 + 16 * converter + 4 * range, 0.125f);
    halvek.store(153 + 16 * converter + 4 * range, 1.5f);
    for (u32 term = 0; term < 4; ++term) {
      halvek.store(281 + 64 * converter + 16 * range + 4 * term, 0.25f / static_cast<f32>(1 << term));
    }
    halvek.add(u"ai11");
    halvek.setLimits(1);
    halvek.module->bench.errors[{u"ai11", 1}] = {};
    halvek.module->bench.terminals[u"ai11"].dc = 0.5;
    halvek.setClock(1000, 2);
    if (isZeroed) halvek.set(attribute::autoZeroMode, value::once);
    const f64 volts = halvek.read(2)[0][0];
    const std::vector<f64> constants{0, 1.5, 0.25, 0.125, 0.0625, 0.03125};
    const f64 expected = nQXMSAI100::evaluatePolynomial(constants, isZeroed ? 0.5 : 0.625);
    EXPECT_NEAR(volts, expected, 1e-5);  // the converter bends

    const auto coefficients = halvek.get<std::vector<f64>>(attribute::inputScalingCoefficients);
    EXPECT_EQ(coefficients.size(), 6u);
    EXPECT_NEAR(nQXMSAI100::evaluatePolynomial(coefficients, 0.25 * 4294967295), expected, 1e-8);
  }
}

TEST(Halvek, SimulatedDeviceAndBypassedConstants) {
  for (const bool isSimulated : {false, true}) {
    SCOPED_TRACE(isSimulated);
    tHalvek halvek(isSimulated);
    halvek.add(u"ai0");
    halvek.set(attribute::bypassCalibration, 1u);
    halvek.module->bench.errors[{u"ai0", 10}] = {};
    halvek.module->bench.terminals[u"ai0"].dc = 5;
    EXPECT_NEAR(halvek.read(1)[0][0], 5, 20.0 / 262144);
    const f64 codes = isSimulated ? 262144 : 4294967295;
    EXPECT_EQ(halvek.get<std::vector<f64>>(attribute::inputScalingCoefficients), (std::vector{0, 20 / codes}));
  }
}

TEST(Halvek, ConvertersTakeTurns) {
  const auto describeTurns = [](i32 autoZero, u32 isCombined) {
    tHalvek halvek({u"ai3", u"ai11", u"ai0"});
    halvek.setClock(1000, 2);
    halvek.set(attribute::autoZeroMode, autoZero);
    halvek.set(attribute::combinedInputs, isCombined);
    halvek.read(2);
    const auto settings = halvek.getSettings();
    std::string text = std::to_string(settings.conversionMode);
    for (const u32 converter : {0, 1, 3}) {
      text += " |";
      for (const auto& [isSample, position, range, slot] : settings.conversions.at(converter)) {
        text +=
            ' ' + std::to_string(isSample) + std::to_string(position) + std::to_string(range) + std::to_string(slot);
      }
    }
    return text;
  };
  EXPECT_EQ(describeTurns(value::none, 0), "1 | 1230 | | 1030 1132");
  EXPECT_EQ(describeTurns(value::once, 0), "2 | 1230 | | 1030 1132");
  EXPECT_EQ(describeTurns(value::everySample, 0), "3 | 0034 1230 | | 0034 1030 1132");
  EXPECT_EQ(describeTurns(value::none, 1), "4 | 0231 1230 | | 0031 1030 0133 1132");
}

TEST(Halvek, OnDemandTasksConvertAsFastAsInputsSettle) {
  tHalvek halvek({u"ai0", u"ai8", u"ai16"});
  halvek.read(1);
  const auto getRate = [&] {
    return nQXMSAI100::getTimingAttribute<f64>(*halvek.task, attribute::sampleClockRate, halvek.status);
  };
  EXPECT_DOUBLE_EQ(getRate(), 1e8 / 3750);
  halvek.setTiming(attribute::sampleTimingType, value::sampleClock);
  EXPECT_EQ(halvek.verify(), "0");
  EXPECT_DOUBLE_EQ(getRate(), 1000);
}

TEST(Halvek, TimingOfTheConversions) {
  struct tCase {
    std::vector<Wide> channels;
    f64 rate;
    i32 autoZero;
    u32 accumulateEnd, oversampledEnd, settling, conversions, oversampling, averaging;
    u64 accumulated;
    u32 startDelay;
    u32 isCombined = 0;
  };
  for (const tCase& test :
       {tCase{{u"ai0"}, 2e6, value::none, 1, 1, 0, 1, 0, 0, 1, 4},
        {{u"ai0", u"ai8", u"ai16", u"ai24"}, 1000, value::none, 500, 500, 25, 4, 0, 0, 475, 4},
        {{u"ai0", u"ai8", u"ai16", u"ai24"}, 1000, value::once, 500, 500, 25, 4, 0, 0, 475, 26000},
        {{u"ai0", u"ai8", u"ai16", u"ai24"}, 1000, value::everySample, 356, 189, 22, 5, 0, 1, 334, 4},
        {{u"ai0:7"}, 50, value::none, 10000, 10000, 0, 4, 0, 0, 40000, 4},
        {{u"ai0", u"ai8"}, 1000, value::none, 500, 500, 25, 4, 0, 0, 950, 4, 1}}) {
    SCOPED_TRACE(test.rate);
    tHalvek halvek(test.channels);
    halvek.setClock(test.rate, 2);
    halvek.set(attribute::autoZeroMode, test.autoZero);
    halvek.set(attribute::combinedInputs, test.isCombined);
    halvek.read(2);
    const auto timing = halvek.getTiming();
    EXPECT_EQ(timing.accumulateEnd, test.accumulateEnd);
    EXPECT_EQ(timing.oversampledAccumulateEnd, test.oversampledEnd);
    EXPECT_EQ(timing.settleUnits, test.settling);
    EXPECT_EQ(timing.conversionsPerSample, test.conversions);
    EXPECT_EQ(timing.oversamplingExponent, test.oversampling);
    EXPECT_EQ(timing.averagingExponent, test.averaging);
    EXPECT_EQ((u64{timing.normalizationHigh} << 32) + timing.normalizationLow, (u64{1} << 62) / test.accumulated);
    EXPECT_EQ(timing.controller.startDelay, test.startDelay);
    EXPECT_EQ(timing.clock, static_cast<u32>(1e8 / test.rate) - 5);
    EXPECT_EQ(timing.startMode, timing.controller.timebaseDivisor);
  }
}

TEST(Halvek, RecordsFollowTheTask) {
  tHalvek halvek({u"ai0"});
  halvek.setClock(1000, 2);
  halvek.read(2);
  EXPECT_EQ(halvek.takeActions("HalvekChannelConfig"),
            (std::vector{0u, action::commit, action::timingStart, action::timingStop}));
}

TEST(Halvek, RefusesWhatTheConvertersCannotDo) {
  const struct {
    const char* name;
    std::vector<Wide> channels;
    std::function<void(tHalvek&)> prepare;
    std::string expected;
  } cases[] = {
      {"too many channels", {u"ai0:31", u"_aignd_vs_aignd0"}, [](tHalvek&) {}, reported(code::tooManyChannels)},
      {"two ranges on a converter",
       {u"ai0", u"ai8"},
       [](tHalvek& halvek) {
         halvek.setClock(100, 2);
         halvek.set(attribute::autoZeroMode, value::once);
         halvek.setLimits(1, {halvek.full(u"ai8")});
       },
       reported(code::rangesOnConverterDiffer, {{report::channel, "ai0"},
                                                {report::attribute, attribute::inputMaximum},
                                                {report::value, 10},
                                                {report::attribute, attribute::inputMinimum},
                                                {report::value, -10},
                                                tReported::newLine(),
                                                {report::secondChannel, "ai8"},
                                                {report::attribute, attribute::inputMaximum},
                                                {report::value, 1},
                                                {report::attribute, attribute::inputMinimum},
                                                {report::value, -1},
                                                tReported::newLine(),
                                                {report::header304, attribute::autoZeroMode},
                                                {report::conflictingValue, value::once},
                                                {report::allowedValues, value::none}})},
      {"zero on demand",
       {u"ai0"},
       [](tHalvek& halvek) { halvek.set(attribute::autoZeroMode, value::once); },
       reported(code::conflictingSettings, {{report::relatedAttribute, attribute::autoZeroMode},
                                            {report::requestedValue, value::once},
                                            {report::allowedValues, value::none},
                                            tReported::newLine(),
                                            {report::header304, attribute::sampleTimingType},
                                            {report::conflictingValue, value::onDemand}})},
      {"zero with a combined input",
       {u"ai0"},
       [](tHalvek& halvek) {
         halvek.setClock(100, 2);
         halvek.set(attribute::autoZeroMode, value::everySample);
         halvek.set(attribute::combinedInputs, 1u);
       },
       reported(code::conflictingSettings, {{report::relatedAttribute, attribute::autoZeroMode},
                                            {report::requestedValue, value::everySample},
                                            {report::allowedValues, value::none},
                                            tReported::newLine(),
                                            {report::header304, attribute::combinedInputs},
                                            {report::conflictingValue, 1}})},
      {"too fast for the zero",
       {u"ai0:8"},
       [](tHalvek& halvek) {
         halvek.setClock(5100, 2);
         halvek.set(attribute::autoZeroMode, value::everySample);
       },
       reported(code::conversionRateTooHigh, {{report::relatedAttribute, attribute::sampleClockRate},
                                              {report::requestedValue, 5100},
                                              {report::rateLimit, 5000},
                                              tReported::newLine(),
                                              {report::blockingAttribute, attribute::autoZeroMode},
                                              {report::conflictingValue, value::everySample},
                                              {report::alternatives, value::none, value::once}})},
      {"nothing to combine",
       {u"ai16"},
       [](tHalvek& halvek) {
         halvek.setClock(100, 2);
         halvek.set(attribute::combinedInputs, 1u);
       },
       reported(code::valueOutOfRange, {{report::channel, "ai16"},
                                        {report::attribute, attribute::combinedInputs},
                                        {report::requestedValue, 1},
                                        {report::allowedValues, 0}})},
      {"different zeros",
       {u"ai0:1"},
       [](tHalvek& halvek) {
         halvek.setClock(100, 2);
         halvek.set(attribute::autoZeroMode, value::once, {halvek.full(u"ai1")});
       },
       reported(
           code::settingsDiffer,
           {{report::attribute, attribute::autoZeroMode}, {report::value, value::once}, {report::channel, "ai1"}})},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    tHalvek halvek(test.channels);
    test.prepare(halvek);
    std::string report = halvek.verify();
    const Wide device = halvek.full(u"");
    const std::string prefix(device.begin(), device.end());
    for (size_t at; (at = report.find(prefix)) != report.npos;) report.erase(at, prefix.size());
    EXPECT_EQ(report, test.expected);
  }
}

TEST(Halvek, EachRangeIsFreeWithoutAutoZero) {
  tHalvek halvek({u"ai0", u"ai8"});
  halvek.setLimits(1, {halvek.full(u"ai8")});
  halvek.module->bench.terminals[u"ai0"].dc = 8;
  halvek.module->bench.terminals[u"ai8"].dc = 0.8;
  const auto volts = halvek.read(1);
  EXPECT_NEAR(volts[0][0], 8, kTolerance);
  EXPECT_NEAR(volts[1][0], 0.8, kTolerance);
}
