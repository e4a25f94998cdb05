// The outputs of the PXIe-R573 and R574, from a task's settings to their terminals.
#include "tests/families/outputs.h"

#include "families/r573/calibrationLoader.h"
#include "families/r573/functionGenerator.h"
#include "families/r573/settings.h"
#include "qxmior/settings/input.h"
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/device/channelExpansion.h"
#include "qxmiox/interfaces.h"
#include "tests/families/frontEnd.h"
#include "tests/report.h"

namespace {
// The receiver under which the module's traffic lists the records of type tSettings.
constexpr char kSupervisor[] = "nOSTRA100::tPXIe_R573AOChannelInterfaceSupervisor";
using tSettings = nOSTRA100::tPXIe_R573AOChannelConfigSettings;

// Gives the module constants of its own. The second output is later than the first one by so many seconds.
void calibrate(tOutputTask& output, f64 delay, u32 gain = nOSTRA100::kUnityGain, i32 offset = 0, f64 later = 0) {
  Status& status = output.status;
  nQXMRL120::tDriverProxy driver(output.module->getGUID(), status);
  nOSTRA100::tMIOEEPROMRuntimeManager storage;
  storage.initialize(driver, status);
  nOSTRA100::tPXIe_R573CalibrationLoader loader;
  loader.initialize(driver, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R573", status), false, status);
  // The stored constants are loaded first, because storeToEEPROM() writes them back together with
  // the changed ones.
  loader.loadFromEEPROM(storage, false, status);
  for (const u32 channel : {0, 1}) {
    // With a delay of 150 us and 20 us more for the second output, they get 150 and 170 us.
    loader.setPhaseOffsetConstant(value::selfCalibrationArea, channel, delay + channel * later, status);
    // Gain and offset are set for range 0 only, that of 10 V. The other ranges keep what the
    // module had.
    loader.setAOGainConstant(value::selfCalibrationArea, channel, value::differential, 0, gain, status);
    loader.setAOOffsetConstant(value::selfCalibrationArea, channel, value::differential, 0, offset, status);
  }
  loader.storeToEEPROM(storage, status);
  EXPECT_EQ(output.takeCode(), 0);
}

// Passes each record on unchanged after copying it. Both ways have to be covered: a record is
// added once and updated by later commits, and the tests look at the state after the second
// commit.
struct tCommitted : nQXMSAI100::tContext {  // keeps the record of the outputs
  using tContext::tContext;
  tSettings settings;

  void keep(const Record& record) {
    // Records of other types also come through here and are skipped.
    if (const auto* known = dynamic_cast<const tSettings*>(&record)) settings = *known;
  }
  void addPrimitive(const Record& record, std::string_view supervisor, const Env& environment, Status& s) override {
    keep(record);
    tContext::addPrimitive(record, supervisor, environment, s);
  }
  void updatePrimitive(const Record& record, const Env& environment, u32 changed, Status& s) override {
    keep(record);
    tContext::updatePrimitive(record, environment, changed, s);
  }
};

// Works directly on the device's expert, which lets tests delete outputs and call single phases
// that a task would run by itself. The order of the members matters: the context is constructed
// with the status, so the status must come before it. The expert belongs to the context and is
// only borrowed.
struct tOutputDevice {  // without the task around it
  tOutputTask module{"PXIe-R574"};
  Status status;
  tCommitted context{{}, status};
  nQXMEL200::iDeviceExpert* expert = nullptr;

  explicit tOutputDevice(i32 type) {
    for (const char16_t* name : {u"Dev1/ao0", u"Dev1/ao1"}) {
      auto& channel = context.createUserChannel(name, name, status)->expert;
      set(channel, attribute::outputType, type);
      set(channel, attribute::outputMaximum, 10.0);
      set(channel, attribute::outputMinimum, -10.0);
    }
    expert = context.getDevices().at(0)->expert.get();
  }
  // T must be the attribute's exact type, or the cast throws. That is why the limits are written
  // as 10.0 and not 10.
  template <class T>
  void set(nQXMEL200::iChannelExpert& channel, i32 id, const T& value) {
    dynamic_cast<nQXMEL200::tAttribute<T>&>(*channel.getAttribute(id, status)).setValueAndCommit(1, value, status);
  }
  // Channel changes are taken in first, then the settings are prepared, then committed. The status
  // is cleared, so that each commit is judged by itself.
  i32 commit() {
    expert->updateChannelExperts(status);
    expert->prepare(status);
    expert->commit(status);
    return std::exchange(status, {}).code;
  }
  // Null if the device doesn't offer the interface.
  template <class T>
  T* find() {
    return dynamic_cast<T*>(expert->getInterface(nQXORB100::classOf<T>(), status));
  }
};
}  // namespace

TEST(R573OutputDevice, ADeletedOutputIsNotDriven) {
  for (const i32 type : {value::voltage, value::functionGenerator}) {
    SCOPED_TRACE(type);
    tOutputDevice device(type);
    EXPECT_EQ(device.commit(), 0);
    // The mask counts the two inputs first, so ao0 is bit 2 and ao1 is bit 3; together they are
    // 0xC.
    EXPECT_EQ(device.context.settings.header.channelMask, 0xCu);
    device.expert->deleteChannelExpert(u"Dev1/ao0", device.status);
    EXPECT_EQ(device.commit(), 0);
    const tSettings& settings = device.context.settings;
    EXPECT_EQ(settings.header.channelMask, 8u);
    EXPECT_EQ(settings.channels.size(), 1u);
    // The remaining output keeps its number, although it is now the first entry in the list.
    EXPECT_EQ(settings.channels[0].channel, 1u);
    // A voltage output appears in a group, a tone in the generators. The sum checks for one entry
    // whichever kind it is.
    EXPECT_EQ(settings.groups.size() + settings.generators.size(), 1u);
  }
}

// Its outputs are gone before it knew what they are for.
TEST(R573OutputDevice, DoesNothingWithoutOutputs) {
  using namespace nQXMEL200;
  tOutputDevice device(value::voltage);
  auto& [module, status, context, expert] = device;
  // Both are deleted before the first prepare(), which is when the device would learn the kind of
  // its outputs.
  for (const char16_t* name : {u"Dev1/ao0", u"Dev1/ao1"}) expert->deleteChannelExpert(name, status);
  expert->updateChannelExperts(status);
  expert->prepare(status);
  std::vector<std::byte> exported;
  nQXORB100::tArrayObjectWriter writer(exported);
  expert->exportUserDesiredValues(writer, status);
  EXPECT_TRUE(exported.empty());
  // The attributes and timing that depend on the kind are absent, but the capabilities are still
  // there.
  EXPECT_EQ(expert->getAttribute(attribute::outputBufferSize, status), nullptr);
  EXPECT_EQ(device.find<iTimingExpert>(), nullptr);
  EXPECT_NE(device.find<nOSTRAX100::iCapsProvider>(), nullptr);
  auto* expansion = device.find<nOSTRAX100::iDeviceCanMasterChannelExpansion>();
  i32 code = 0;
  ASSERT_NE(expansion, nullptr);
  EXPECT_FALSE(expansion->canMasterChannelExpansion(Class::forName("nOSTRAX100::tResamplingDSASyncStrategy", code)));
  auto* control = device.find<iControlProviderExpert>();
  ASSERT_NE(control, nullptr);
  std::vector<Op> operations;
  nQXMETL100::tVectorItemAdder<Op> list(operations);
  control->addCommitControlOperations(list, status);
  control->addStartControlOperations(list, status);
  control->addStopControlOperations(list, status);
  control->addUncommitControlOperations(list, status);
  // None of the four phases may ask anything of the module.
  EXPECT_TRUE(operations.empty());
  EXPECT_EQ(status.code, 0);
  // The steps above pass without an error; a commit with no outputs is refused.
  EXPECT_EQ(device.commit(), code::internalInconsistency);
}

TEST(R573Outputs, LevelsAndWaveformsReachTheTerminals) {
  for (const char* model : {"PXIe-R573", "PXIe-R574"}) {
    for (const bool isSimulated : {true, false}) {
      SCOPED_TRACE(std::string(model) + (isSimulated ? " simulated" : ""));
      tOutputTask output(model, isSimulated);
      // A delay of 100 us for both outputs; the levels must arrive all the same.
      if (!isSimulated) calibrate(output, 1e-4);
      // Each limit selects another range: 0.316, 1, 3.16 and 10 V.
      for (const f64 limit : {0.3, 1.0, 3.0, 10.0}) output.expectLevels(limit);
    }
  }
}

TEST(R573Outputs, ConstantsCorrectTheTerminals) {
  // The converter's full scale lies 1.1778 times above the nominal range, so a code is about 1.4
  // uV.
  constexpr f64 code = 20 * 1.1778 / 0x1p24;  // volts, of an offset in the range of 10 V
  const tFrontEndError error{.gain = -0.03, .offset = 0.05};
  tOutputTask output("PXIe-R573", false);
  output.module->bench.errors[{u"ao1", 10}] = {error.gain, error.offset};
  for (const bool isCorrected : {false, true}) {
    SCOPED_TRACE(isCorrected);
    // The offset word has the opposite sign of the error: 0.05 V are 35611 codes, stored as
    // -35611. Cutting off the fraction costs less than one code, well within the 5 uV allowed
    // below.
    if (isCorrected) calibrate(output, 0, error.getGainWord(), -static_cast<i32>(error.offset / code));
    output.create(u"Dev1/ao1", 10);
    output.write({-8});
    EXPECT_EQ(output.takeCode(), 0);
    // Without constants the bench's error must be visible, otherwise the corrected case would
    // prove nothing.
    EXPECT_NEAR(output.module->bench.level(u"ao1"), isCorrected ? -8 : error.of(-8), 5e-6);
  }
}

TEST(R573Outputs, WaveformSurvivesChanges) { tOutputTask("PXIe-R573").expectWaveformSurvivesChanges(); }

TEST(R573Outputs, EveryRateLeavesRoomForTheLongestDelay) {
  tOutputTask output("PXIe-R573", false);
  // 197 us are 49.25 samples at 250 kHz but only 0.02 at 100 Hz, so the room needed varies widely
  // over the rates.
  for (const f64 delay : {0.0, 197e-6}) {  // the longest that a calibration accepts
    SCOPED_TRACE(delay);
    calibrate(output, delay);
    output.expectAllRates(250000);
  }
}

TEST(R573Outputs, EnginesOfOutputsAreCountedApart) {
  tOutputTask output("PXIe-R573");
  output.create(u"Dev1/ao0", 1);
  output.setClock(value::finite, 1000, 2);
  output.setTiming(attribute::timingEngine, 3u);
  output.write({0.1, 0.2});
  EXPECT_EQ(output.takeCode(), 0);
  const auto engine =
      output.getLastRecord<nOSTRA100::tDSATimingEngineSettings>("nOSTRA100::tPXIe_R573DSATimingEngineSupervisor");
  // The user's engine 3 arrives at the module as instance 1.
  EXPECT_EQ(engine.peer.identifier.instance, 1u);
  const auto record = output.getLastRecord<tSettings>(kSupervisor);
  // Bit 2 stands for ao0, after the two inputs.
  EXPECT_EQ(record.header.channelMask, 4u);
  EXPECT_EQ(record.header.acquisition, 4u);
}

TEST(R573Outputs, CommonModeAndImpedanceReachTheModule) {
  tOutputTask output("PXIe-R573");
  // Commits what has been set so far and returns the first output from the latest record, so each
  // call shows the effect of the settings just before it.
  const auto commit = [&] {
    output.task->commit(output.status);
    EXPECT_EQ(output.takeCode(), 0);
    return output.getLastRecord<tSettings>(kSupervisor).channels.at(0);
  };
  output.create(u"Dev1/ao0", 1);
  output.setChannel(attribute::commonModeVoltage, 2.5);
  EXPECT_EQ(commit().commonMode, 32670u);
  output.setChannel(attribute::outputImpedance, 600.0);
  output.setChannel(attribute::commonModeOffset, -0.9);  // counts instead of the other one
  // A value below the range ends at 0 without an error.
  EXPECT_EQ(commit().commonMode, 0u);                    // the lowest there is
  EXPECT_EQ(commit().outputImpedance, 1);
  output.setChannel(attribute::outputTerminalConfiguration, value::pseudoDifferential);
  // The common mode and impedance set above are still in place, and they conflict with
  // pseudodifferential terminals.
  EXPECT_EQ(output.verify(), code::conflictingSettings);
}

TEST(R573Outputs, ModuleReportsItsConditions) {
  tOutputTask output("PXIe-R573");
  output.create(u"Dev1/ao0, Dev1/ao1", 1);
  output.task->commit(output.status);
  EXPECT_EQ(output.takeCode(), 0);
  const std::vector<Name> none, second{u"Dev1/ao1"};
  // Each pair is a flag and the list of channels it concerns. The list can be read only after its
  // flag, so the first attempt must fail.
  for (const auto& [flag, list] : {std::pair{12420, 12421}, {12475, 12476}, {10884, 12419}}) {
    SCOPED_TRACE(flag);
    output.readFromDevice<std::vector<Name>>(list);
    EXPECT_EQ(output.takeCode(), code::flagNotRead);
    // Bits 0 and 1 are inputs, bit 2 is ao0 and bit 3 is ao1. The inputs are set as well, but the
    // task must name only its own output, ao1.
    output.module->answers[flag] = 0b1011;  // the two inputs come first
    EXPECT_EQ(output.readFromDevice<u32>(flag), 1u);
    EXPECT_EQ(output.readFromDevice<std::vector<Name>>(list), second);
  }
  // These lists have no flag that must be read before them.
  for (const i32 list : {12741, 12744, 12746, 12747}) {
    output.module->answers[list] = 0b1000;
    EXPECT_EQ(output.readFromDevice<std::vector<Name>>(list), second) << list;
  }
  EXPECT_EQ(output.takeCode(), 0);
}

TEST(FunctionGenerator, ToneWords) {
  // Expected words for a middle, a low and a high tone. A tone of 0 means that the two phase steps
  // are not compared in that row.
  struct {
    f64 frequency;
    u32 decimation, order, noise, settling, mask;
    u64 tone, second;
  } const cases[] = {{1000, 0, 1012, 32, 5079, 0x7F, 27244422016555701, 2 * 72651792044148536},
                     {10, 7, 792, 4, 3968, 0x7F, 272444220456372, 2 * 92994293915774976},
                     {22000, 0, 92, 103, 231, 7, 0, 0}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.frequency);
    nOSTRA100::tPXIe_R573AOGeneratorEntry entry;
    Status status;
    fillGeneratorEntry(entry, {.frequency = c.frequency, .parameters = {}, .fullScale = 10}, status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(entry.decimation, c.decimation);
    EXPECT_EQ(entry.windowOrder, c.order);
    // Half of the window and its middle are enough, since the other half mirrors it: an order of
    // 1012 gives 507 values.
    EXPECT_EQ(entry.window.size(), c.order / 2 + 1);
    EXPECT_EQ(entry.noiseThreshold, c.noise);
    EXPECT_EQ(entry.settlingCount, c.settling);
    // Bit 0 is the second harmonic and bit 6 the eighth. At 22 kHz only the lowest three are
    // measured, up to 88 kHz.
    EXPECT_EQ(entry.harmonicMask, c.mask);
    // The list has its full length even when the mask leaves harmonics out.
    EXPECT_EQ(entry.harmonicPhases.size(), 7u);
    if (c.tone) {
      EXPECT_EQ(entry.tone, c.tone);
      EXPECT_EQ(entry.harmonicsAtOutputRate[0], c.second);
    }
  }
}

// As the module gets them: the output that is later by its calibration sets the pace, and the harmonics are measured
// behind filters of their own.
TEST(FunctionGenerator, PhasesMakeUpForTheDelays) {
  // Phases are in turns. The second output keeps the 90 degrees asked for, 0.25, and the first
  // waits for it: 20 us at 1 kHz are 0.02 turns, which leaves 0.23. At 22 kHz they are 0.44 turns,
  // and 0.25 - 0.44 wraps around to 0.81. Between the outputs, the harmonics differ by the same
  // time at their own frequency: 0.04 turns for the second and 0.16 for the eighth at 1 kHz.
  constexpr struct {
    f64 frequency;
    u64 tone;
    f64 turns[2], harmonics[2][2];  // of both outputs; the harmonics 2 and 8
  } cases[] = {
      {1000, 27244422016555701, {0.23, 0.25}, {{0.9884924535972, 0.9539698143889}, {0.9484924535972, 0.7939698143889}}},
      {10, 272444220456372, {0.2498, 0.25}, {{0.5961685885691, 0.3846743542765}, {0.5957685885691, 0.3830743542765}}},
      {22000,
       599377284364224200,
       {0.81, 0.25},
       {{0.7468339791392, 0.9873359165567}, {0.8668339791392, 0.4673359165567}}}};
  tOutputTask output("PXIe-R574", false);
  // The second output is later by 20 us; with equal delays both would get the same phases.
  calibrate(output, 1.5e-4, nOSTRA100::kUnityGain, 0, 2e-5);
  for (const auto& [frequency, tone, turns, harmonics] : cases) {
    SCOPED_TRACE(frequency);
    output.create(u"Dev1/ao0, Dev1/ao1", 0, value::functionGenerator);
    output.setChannel(attribute::functionFrequency, frequency);
    output.setChannel(attribute::functionPhase, 90.0);
    output.task->start(output.status);
    ASSERT_EQ(output.takeCode(), 0);
    const auto record = output.getLastRecord<tSettings>(kSupervisor);
    ASSERT_EQ(record.generators.size(), 2u);
    for (u32 i = 0; i < 2; ++i) {
      const auto& entry = record.generators[i];
      EXPECT_EQ(entry.tone, tone);
      // The phase word is a fraction of 2^64, so the scaling gives turns.
      EXPECT_NEAR(entry.phase * 0x1p-64, turns[i], 1e-12);
      ASSERT_EQ(entry.harmonicPhases.size(), 7u);
      EXPECT_NEAR(entry.harmonicPhases[0] * 0x1p-64, harmonics[i][0], 1e-11);
      EXPECT_NEAR(entry.harmonicPhases[6] * 0x1p-64, harmonics[i][1], 1e-11);
    }
  }
}

TEST(FunctionGenerator, TaskMakesTonesOnItsOwn) {
  tOutputTask output("PXIe-R574");
  output.create(u"Dev1/ao0, Dev1/ao1", 0, value::functionGenerator);
  output.setChannel(attribute::functionAmplitude, 2.0);
  output.setChannel(attribute::functionOffset, 0.5);
  output.setChannel(attribute::functionPhase, 90.0);
  output.task->start(output.status);
  EXPECT_EQ(output.takeCode(), 0);
  const auto record = output.getLastRecord<tSettings>(kSupervisor);
  EXPECT_EQ(record.header.channelMask, 0xCu);
  // A tone needs no samples, so no acquisition is named; a clocked waveform has one here.
  EXPECT_EQ(record.header.acquisition, 0u);
  ASSERT_EQ(record.channels.size(), 2u);
  EXPECT_EQ(record.channels[0].range, 1);  // 3.16 V
  EXPECT_EQ(record.channels[0].idleBehavior, 0);
  ASSERT_EQ(record.generators.size(), 2u);
  EXPECT_EQ(record.generators[1].channel, 1u);
  // 90 degrees are a quarter of 2^64. Both outputs have the same delay here, so nothing is taken
  // off.
  EXPECT_EQ(record.generators[1].phase, 1ull << 62);
  // Full scale is 3.16 * 1.1778 = 3.722 V, so 2 V are about 4507900. The factor 1.00003 makes up
  // 135 of that, more than the tolerance, so leaving it out would fail.
  EXPECT_NEAR(record.generators[0].amplitude, 2 * 1.00003 * 8388607 / (3.16 * 1.1778), 100);
  EXPECT_NEAR(record.generators[0].offset, 0.5 * 8388607 / (3.16 * 1.1778), 100);

  output.create(u"Dev1/ao0", 0, value::functionGenerator);
  output.setChannel(attribute::outputMaximum, 4.0);
  EXPECT_EQ(output.verify(), code::conflictingSettings);  // the default amplitude is 5 V
}

TEST(FunctionGenerator, TaskNamesTheOutputOfAnotherKind) {
  tOutputTask output("PXIe-R574");
  output.create(u"Dev1/ao0, Dev1/ao1", 1);
  // Only the second output changes its kind, and the report has to name that one and its value.
  output.setChannel(attribute::outputType, value::functionGenerator, {u"Dev1/ao1"});
  output.task->verify(output.status);
  EXPECT_EQ(describe(output.status), reported(code::settingsDiffer, {{report::attribute, attribute::outputType},
                                                                     {report::value, value::functionGenerator},
                                                                     {report::channel, "Dev1/ao1"}}));
}

TEST(FunctionGenerator, TaskKeepsTheKindOfItsOutputs) {
  for (const auto& [first, other] :
       {std::pair(value::voltage, value::functionGenerator), {value::functionGenerator, value::voltage}}) {
    tOutputTask output("PXIe-R574");
    // A limit is given only to the voltage output; the tone finds its range by itself.
    output.create(u"Dev1/ao0", first == value::voltage ? 1 : 0, first);
    // The first verify settles the kind. From then on the first value is the only one allowed.
    EXPECT_EQ(output.verify(), 0);
    output.setChannel(attribute::outputType, other);
    output.task->start(output.status);
    EXPECT_EQ(describe(output.status), reported(code::valueOutOfRange, {{report::attribute, attribute::outputType},
                                                                        {report::requestedValue, other},
                                                                        {report::allowedValues, first},
                                                                        {report::channel, "Dev1/ao0"}}));
    output.takeCode();
    // Going back to the first kind must make the task usable again, without creating it anew.
    output.setChannel(attribute::outputType, first);
    output.task->start(output.status);
    EXPECT_EQ(output.takeCode(), 0) << first;
  }
}

TEST(FunctionGenerator, RangeFollowsTheTone) {
  tOutputTask output("PXIe-R574");
  output.create(u"Dev1/ao0", 0, value::functionGenerator);
  // The range is chosen by magnitude: -9 V needs the 10 V of range 0, and 0.2 V fits into the
  // 0.316 V of range 3. The task is the same throughout, so the range has to follow both up and
  // down.
  for (const auto& [amplitude, range] : {std::pair(2.0, 1), {0.2, 3}, {-9.0, 0}, {0.9, 2}}) {
    output.setChannel(attribute::functionAmplitude, amplitude);
    output.task->start(output.status);
    output.task->stop(output.status);
    EXPECT_EQ(output.getLastRecord<tSettings>(kSupervisor).channels.at(0).range, range) << amplitude;
  }
  // The amplitude is still 0.9 V, so the peak of 10.4 V lies beyond the largest range.
  output.setChannel(attribute::functionOffset, 9.5);
  EXPECT_EQ(output.verify(), code::valueOutOfRange);
  output.setChannel(attribute::functionOffset, 0.0);
  output.setChannel(attribute::idleOutputBehavior, value::off);  // a tone can only end at 0 V
  EXPECT_EQ(output.verify(), code::valueOutOfRange);
}

// A tone beyond the range would be clipped.
TEST(FunctionGenerator, ToneStaysWithinTheRangeThatTheUserChose) {
  using namespace attribute;
  constexpr struct {
    // At most two limits per case. An unused place has the id 0 and is skipped below.
    f64 amplitude, offset;
    std::array<std::pair<i32, f64>, 2> limits;
    // 0 means that the tone is accepted. A gain of -10 selects 3.16 V, where 3 V at -0.2 V is
    // refused because its peak is 3.2 V.
    f64 refusedBy = 0;  // the upper end of the range
  } cases[] = {
      {5, 0, {{{outputGain, -10}}}, 3.16},
      {3, -0.2, {{{outputGain, -10}}}, 3.16},
      {5, 0, {{{dacRangeLow, -1}, {dacRangeHigh, 1}}}, 1},
      {0.281, 0.035, {{{dacRangeLow, -0.316}, {dacRangeHigh, 0.316}}}},  // their sum is rounded up, as the next one
      {2.2, 1.1, {{{outputMinimum, -3.3}, {outputMaximum, 3.3}}}},
      {5, 0, {{{dacRangeHigh, 6}}}},
  };
  tOutputTask output("PXIe-R574");
  for (const auto& [amplitude, offset, limits, refusedBy] : cases) {
    // A new task for each case, so that no limit of the previous one remains.
    output.create(u"Dev1/ao0", 0, value::functionGenerator);
    output.setChannel(functionAmplitude, amplitude);
    output.setChannel(functionOffset, offset);
    for (const auto& [id, limit] : limits) {
      if (id) output.setChannel(id, limit);
    }
    output.task->start(output.status);
    // The report names both ends of the range and both settings of the tone, since changing any of
    // them could resolve the conflict.
    EXPECT_EQ(describe(output.status),
              refusedBy ? reported(code::conflictingSettings, {{report::relatedAttribute, dacRangeHigh},
                                                               {report::value, refusedBy},
                                                               {report::relatedAttribute, dacRangeLow},
                                                               {report::value, -refusedBy},
                                                               {report::relatedAttribute, functionAmplitude},
                                                               {report::value, amplitude},
                                                               {report::relatedAttribute, functionOffset},
                                                               {report::value, offset},
                                                               {report::channel, "Dev1/ao0"}})
                        : "0")
        << amplitude << " V at " << offset << " V";
    output.takeCode();
  }
}

TEST(FunctionGenerator, EachKindOfOutputHidesTheSettingsOfTheOther) {
  tOutputTask output("PXIe-R574");
  output.create(u"Dev1/ao0", 1);
  output.setChannel(attribute::functionFrequency, 2000.0);
  // Taking the code also clears the status, so each refusal is checked by itself.
  EXPECT_EQ(output.takeCode(), code::attributeNotAvailable);
  output.create(u"Dev1/ao0", 0, value::functionGenerator);
  output.setChannel(attribute::useOnlyOnboardMemory, 1u);
  EXPECT_EQ(output.takeCode(), code::attributeNotAvailable);
  // A tone has no sample clock that a user could set.
  output.setTiming(attribute::sampleClockRate, 1000.0);
  EXPECT_EQ(output.takeCode(), code::attributeNotAvailable);
}
