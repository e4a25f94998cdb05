// Measurements with the six fast inputs.
#include <cmath>
#include <numbers>

#include "families/nessik/calibrationLoader.h"
#include "families/nessik/settings.h"
#include "qxmior/settings/input.h"
#include "tests/families/loader.h"
#include "tests/families/measurement.h"

namespace {
using tSettings = nOSTRA100::tNessikChannelConfigSettings;
constexpr f64 kCode = 20 / 0x1p31;  // volts, in the range of 10 V

struct tNessik : tMeasurement {
  explicit tNessik(std::string_view model = "PXIe-R594") : tMeasurement(model) {}
  // Hides the template of the base class, so other records have to be asked for as
  // tMeasurement::getRecord.
  auto getRecord() { return tMeasurement::getRecord<tSettings>("NessikChannelInterface"); }
  // Reaches for the attribute itself and gives it the list. The cast is to a reference: an
  // attribute of another type throws and is not passed over. Only the first one found is set,
  // which suits tasks with one channel.
  void setCoefficients(const std::vector<f64>& wanted) {
    nQXMSAI100::AttributeList found;
    getChannelAttributeList(*task, attribute::digitalFilterCoefficients, {}, found, status);
    dynamic_cast<nQXMEL200::tAttribute<std::vector<f64>>&>(*found.at(0)).setValueAndCommit(1, wanted, status);
  }
};
}  // namespace

TEST(Nessik, ReadsVoltagesAtAllRates) {
  for (const f64 rate : {100.0, 48000.0, 1.25e6, 2e6, 2e7}) {
    SCOPED_TRACE(rate);
    tNessik nessik;
    // Two periods in the 100 samples at each rate.
    const f64 frequency = rate / 50, turn = 2 * std::numbers::pi * frequency;
    nessik.module->bench.terminals[u"ai0"].dc = -2.5;
    nessik.module->bench.terminals[u"ai5"] = {.dc = 1, .amplitude = 4, .frequency = frequency};
    nessik.add(u"ai0:5");
    nessik.setClock(rate, 100);
    const auto volts = nessik.read(100);
    const f64 tick = 1e-8;  // the resolution of the module's start
    for (u32 i = 0; i < 100; ++i) {
      ASSERT_NEAR(volts[0][i], -2.5, 1e-6);
      // The first term is the steepest slope times one tick. It grows with the rate: at 20 MS/s
      // the tone has 400 kHz, and 10 ns are worth 0.1 V.
      ASSERT_NEAR(volts[5][i], 1 + 4 * std::sin(turn * i / rate), 4 * turn * tick + 1e-6) << i;
    }
  }
}

TEST(Nessik, ReadsSensorsInTheirUnits) {
  const struct {
    i32 sensor, excitation;
    f64 excitationValue;
    modules::tSignal signal;
    // What one volt at the terminals becomes in the result. Bridges are read relative to their
    // supply: 1 / 10 V = 0.1, so 0.03 V read as 0.003.
    f64 factor = 1;
  } cases[] = {
      {value::accelerometer, value::current, 0.004, {.dc = 10, .amplitude = 0.25}},  // on its supply
      {value::accelerometer, value::current, 0.02, {.dc = 10, .amplitude = 0.25}},
      {value::charge, value::current, 0, {.amplitude = 5e-9}},  // coulombs
      {value::voltageWithExcitation, value::voltage, 10, {.amplitude = 0.03}, 0.1},
      {value::voltageWithExcitation, value::voltage, 25, {.amplitude = 0.03}, 0.04},
  };
  for (const f64 rate : {100.0, 2e7}) {
    // Copied, not referenced, because the frequency of the signal is set anew for each rate.
    for (auto [sensor, excitation, excitationValue, signal, factor] : cases) {
      SCOPED_TRACE(testing::Message() << sensor << ' ' << excitationValue << ' ' << rate);
      tNessik nessik;
      signal.frequency = rate / 50;
      nessik.module->bench.terminals[u"ai4"] = signal;
      nessik.add(u"ai4", sensor);
      if (excitationValue > 0) {
        nessik.set(attribute::excitationSource, value::internal);
        nessik.set(attribute::excitationKind, excitation);
        nessik.set(attribute::excitationValue, excitationValue);
      }
      // Takes away the 10 V of the supply, which the expected sine does not contain.
      if (sensor == value::accelerometer) nessik.set(attribute::coupling, value::ac);
      if (factor != 1) nessik.set(attribute::excitedMeasurement, 1u);
      nessik.setClock(rate, 50);
      const auto samples = nessik.read(50)[0];
      // Here the tick is a phase, 0.025 rad at 20 MS/s, and the tolerance is relative to the peak.
      // Charges of nanocoulombs would pass any fixed tolerance in volts.
      const f64 peak = signal.amplitude * factor, tick = 1e-8 * 2 * std::numbers::pi * signal.frequency;
      for (u32 i = 0; i < 50; ++i)
        ASSERT_NEAR(samples[i], peak * std::sin(2 * std::numbers::pi * i / 50), peak * (tick + 1e-6)) << i;
    }
  }
}

// Samples past the resampling engine need their filter and a higher gain.
TEST(Nessik, FastTasksGoPastTheResampler) {
  tNessik nessik;
  nessik.add(u"ai0");
  nessik.add(u"ai2");
  nessik.setClock(2e6, 10);
  nessik.read(10);
  auto record = nessik.getRecord();
  // Bits 0 and 2 for ai0 and ai2. The key of the second filter below is the input's number, not
  // its position.
  EXPECT_EQ(record.header.channelMask, 5u);
  ASSERT_EQ(record.filters.size(), 2u);
  EXPECT_EQ(record.filters[1].key, 2u);
  EXPECT_EQ(record.filters[1].enable, 1u);
  EXPECT_EQ(record.filters[1].order, 34u);
  // The filter is symmetric, so half of it and the middle are enough: 34 / 2 + 1 = 18 words.
  EXPECT_EQ(record.filters[1].secondWords.size(), 18u);
  EXPECT_EQ(record.groups[1].highRate, 1u);
  // From 20 MHz to 2 MHz.
  EXPECT_EQ(record.groups[1].decimation, 10u);
  EXPECT_EQ(record.groups[1].ratio, 1ull << 31);
  const auto clock = nessik.tMeasurement::getRecord<nOSTRA100::tDSATimingEngineSettings>("NessikDSATimingEngine");
  EXPECT_EQ(clock.timing.resampling[0], 858993459u);
  EXPECT_EQ(clock.timing.resampling[1], 13108u);
  // The channels refer to their timing engine by its ID, so the two records have to agree.
  EXPECT_EQ(record.tail.timingEngine, clock.getRuntimePrimitiveID());
  // Kept to be compared with the gain of the slower task below.
  const u32 fast = record.channels[0].gain;

  nessik.task->stop(nessik.status);
  nessik.setTiming(attribute::sampleClockRate, 1e6);
  nessik.read(10);
  record = nessik.getRecord();
  EXPECT_EQ(record.filters[1].enable, 0u);
  // Close to 1.25 * 2^31, while the fast task had 2^31 itself.
  EXPECT_EQ(record.groups[1].ratio, 2684354557u);
  EXPECT_EQ(record.groups[1].numeratorLow, 858993464u);
  EXPECT_EQ(record.groups[1].denominatorLow, 1717986920u);
  // The same factor of 1.25 is in the gain of the fast task, rounded to the nearest whole number.
  EXPECT_EQ(fast, static_cast<u32>(record.channels[0].gain * 1.25 + 0.5));
}

TEST(Nessik, FastTriggerComesBeforeItsSamples) {
  tNessik nessik;
  nessik.add(u"ai0");
  nessik.setClock(2e6, 1000);
  nessik.setTiming(attribute::referenceTriggerType, value::analogEdge);
  nessik.setTiming(attribute::pretriggerSamples, 10u);
  nessik.setTriggerChannel(attribute::referenceTriggerAnalogSource, u"ai0");
  ASSERT_EQ(nessik.commit(), 0);
  // The 17 periods are half the filter's order of 34, the delay of a symmetric filter.
  EXPECT_EQ(nessik.getRecord().trigger.sampleOffset, 57u);  // the filter's 17 periods of 20 MHz, and the engine's 40
}

TEST(Nessik, TakesCoefficientsOfTheUser) {
  // A new task for each list, so that a refused one leaves nothing behind. After a refusal the
  // entry is an empty one and no record is asked for.
  const auto run = [](const std::vector<f64>& wanted) {
    tNessik nessik;
    nessik.add(u"ai0");
    nessik.setClock(2e6, 10);
    nessik.set(attribute::digitalFilterType, value::custom);
    nessik.setCoefficients(wanted);
    const i32 result = nessik.commit();
    return std::pair(result, result ? nOSTRA100::tWordListsEntry() : nessik.getRecord().filters.at(0));
  };
  const auto [result, filter] = run({0.5, 0.125, 0.5});
  EXPECT_EQ(result, 0);
  // The middle comes first, then the outer value, which stands for both ends. 2097151 is a quarter
  // of 8388607, rounded down, as 0.125 is a quarter of 0.5.
  EXPECT_EQ(filter.secondWords, (std::vector<u32>{2097151, 8388607}));
  EXPECT_EQ(filter.order, 2u);
  // In braces, {200, 200} is a list of two coefficients, while the parentheses make 37 equal ones.
  // Too many values and a NaN are refused like an empty list.
  const std::vector<f64> refused[] = {{}, std::vector<f64>(37, 0.1), {0.5, 0.125}, {std::nan("")}, {200, 200}};
  for (const auto& wanted : refused) EXPECT_EQ(run(wanted).first, code::valueOutOfRange) << &wanted - refused;
}

TEST(Nessik, NamesTheChannelWhoseFilterIsWrong) {
  tNessik nessik;
  nessik.add(u"ai0:1");
  nessik.setClock(2e6, 10);
  // Only ai1 gets the cutoff, so a report that just named the first channel would be noticed.
  nessik.set(attribute::digitalFilterCutoffFrequency, 1000.0, {nessik.module->getName() + u"/ai1"});
  const std::string report = nessik.verify();
  EXPECT_TRUE(report.starts_with(std::to_string(code::valueOutOfRange))) << report;
  EXPECT_TRUE(report.ends_with("/ai1")) << report;
}

TEST(Nessik, TrimsTheBridgeVoltage) {
  const struct {
    f64 wanted, given;
    // 0 is a real code, that of 9.4997 V. The voltages of 10 and 25 V come with all bits set
    // instead.
    u32 code;
  } cases[] = {{10.000004, 10, 0xFFFFFFFF}, {10.1, 10.094206, 61}, {9.4997, 9.4997, 0}, {25, 25, 0xFFFFFFFF}};
  for (const auto& [wanted, given, code] : cases) {
    SCOPED_TRACE(wanted);
    tNessik nessik;
    nessik.add(u"ai1", value::voltageWithExcitation);
    nessik.set(attribute::excitationKind, value::voltage);
    nessik.set(attribute::excitationSource, value::internal);
    nessik.set(attribute::excitedMeasurement, 1u);
    nessik.set(attribute::excitationValue, wanted);
    ASSERT_EQ(nessik.commit(), 0);
    // After the commit the attribute tells the voltage that is really given, not the one asked
    // for: 10.1 V become 10.094206 V.
    EXPECT_NEAR(nessik.get<f64>(attribute::excitationValue), given, 1e-9);
    EXPECT_EQ(nessik.getRecord().channels.at(0).excitationCode, code);
  }
}

TEST(Nessik, CurrentsNeedAReferenceAtTheInput) {
  tNessik nessik;
  nessik.add(u"ai1");
  ASSERT_EQ(nessik.commit(), 0);
  // No terminal configuration was set, so the module chooses one by the measurement: differential
  // for the voltage here, pseudodifferential for the current below.
  EXPECT_EQ(nessik.getRecord().channels.at(0).terminalConfiguration, terminalIndex::differential);
  nessik.set(attribute::inputMeasurementType, value::accelerometer);
  nessik.set(attribute::excitationSource, value::internal);
  nessik.set(attribute::excitationValue, 0.02);
  ASSERT_EQ(nessik.commit(), 0);
  EXPECT_EQ(nessik.getRecord().channels.at(0).terminalConfiguration, terminalIndex::pseudoDifferential);
  nessik.set(attribute::inputTerminalConfiguration, value::differential);
  // Choosing differential by hand is not quietly replaced but refused.
  EXPECT_EQ(nessik.commit(), code::valueOutOfRange);
}

TEST(Nessik, MeasuresChargesWithTheirOwnScaler) {
  tLoaded<nOSTRA100::tNessikCalibrationLoader> factory("PXIe-R594");
  factory.loader.setAIChargeGainScalerConstant(1, 0.5, factory.status);
  factory.store();
  tNessik nessik;
  nessik.module->memory = factory.device->memory;
  nessik.add(u"ai1", value::otherCharge);
  ASSERT_EQ(nessik.commit(), 0);
  const auto entry = nessik.getRecord().channels.at(0);
  EXPECT_EQ(entry.coupling, 1);
  EXPECT_EQ(entry.range.high.unit, unit::coulombs);
  // The scaler of 0.5 halves the gain of 10703864, and the added 1 rounds it: 5351932.
  EXPECT_EQ(entry.gain, (10703864u + 1) / 2);
  nessik.set(attribute::inputTerminalConfiguration, value::differential);
  // Charges take no differential input, as currents do not.
  EXPECT_EQ(nessik.commit(), code::valueOutOfRange);
}

// A voltage without excitation is differential. That choice must not outlive it.
TEST(Nessik, ChargesAreMeasuredAfterVoltages) {
  tNessik nessik;
  nessik.add(u"ai1");
  ASSERT_EQ(nessik.commit(), 0);
  nessik.set(attribute::inputMeasurementType, value::otherCharge);
  // Would be refused if the differential of the first commit counted as the user's wish.
  ASSERT_EQ(nessik.commit(), 0);
  EXPECT_EQ(nessik.getRecord().channels.at(0).terminalConfiguration, terminalIndex::pseudoDifferential);
}

TEST(Nessik, TellsNothingOfWhatItMeasuredBefore) {
  const struct {
    // The kind of excitation, the measurements before and after, and the attribute whose value has
    // to follow the change.
    i32 excitation, before, after, id, expected;
  } cases[] = {
      {value::current, value::charge, value::accelerometer, attribute::excitationSource, value::internal},
      {value::voltage, value::voltageWithExcitation, value::voltage, attribute::bridgeConfiguration, value::noBridge}};
  for (const auto& [excitation, before, after, id, expected] : cases) {
    SCOPED_TRACE(before);
    tNessik nessik;
    nessik.add(u"ai1", before);
    nessik.set(attribute::excitationKind, excitation);
    ASSERT_EQ(nessik.verify(), "0");
    // Without this, a value that had been there all along would pass for one that changed with the
    // measurement.
    EXPECT_NE(nessik.get<i32>(id), expected);
    nessik.set(attribute::inputMeasurementType, after);
    ASSERT_EQ(nessik.verify(), "0");
    // Nobody set this attribute, so its value has to come from the new measurement.
    EXPECT_EQ(nessik.get<i32>(id), expected);
  }
}

TEST(Nessik, ModuleHoldsSamplesOfItsOwn) {
  const struct {
    Wide channels;
    u32 packed;
    u64 samples;
  } cases[] = {{u"ai0:5", 0, 8362}, {u"ai0:5", 1, 8419}, {u"ai0", 0, 9215}};
  for (const auto& [channels, packed, samples] : cases) {
    SCOPED_TRACE(samples);
    tNessik nessik;
    nessik.add(channels);
    nessik.set(attribute::packedSamples, packed);
    nessik.setClock(1000, 12);
    ASSERT_EQ(nessik.commit(), 0);
    Status status;
    auto* size = nessik.getDeviceExpert().getAttribute(attribute::inputOnboardBufferSize, status);
    // The size belongs to the device and not to a channel, and nobody has set it. What the commit
    // made of it is in `coerced`.
    EXPECT_EQ(dynamic_cast<nQXMEL200::tAttribute<u64>&>(*size).coerced, samples);
  }
}

TEST(Nessik, PlainModelMeasuresVoltages) {
  tNessik nessik("PXIe-R595");
  nessik.module->bench.terminals[u"ai3"].dc = 0.25;
  nessik.add(u"ai3");
  // A single sample on demand, without any sample clock.
  nessik.setTiming(attribute::sampleTimingType, value::onDemand);
  EXPECT_NEAR(nessik.read(1)[0][0], 0.25, 1e-6);
}

TEST(Nessik, TellsWhichChannelsHaveACondition) {
  tNessik nessik;
  nessik.add(u"ai0:2");
  nessik.task->commit(nessik.status);
  // A list can be asked for only after its flag was read, and 0 is not the flag of this one.
  EXPECT_EQ(nessik.getFlagged(0, 8565), reported(code::flagNotRead));
  // The flag and the list that belongs to it.
  const std::pair<i32, i32> conditions[] = {
      {8564, 8565}, {10726, 10727}, {10761, 10762}, {12417, 12418}, {12424, 12425}};
  for (const auto& [flag, list] : conditions) {
    // Replaces all answers, so only the flag of this round is known. Its 5 is bits 0 and 2.
    nessik.module->answers = {{static_cast<u32>(flag), 5}};
    EXPECT_EQ(nessik.getFlagged(flag, list), "ai0 ai2") << flag;
  }
}
