// Levels and waveforms from a PXIe-R571.
#include "tests/families/outputs.h"

#include "families/zaphel/calibrationLoader.h"
#include "families/zaphel/settings.h"
#include "qxmior/settings/input.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/families/frontEnd.h"
#include "tests/report.h"

namespace {
constexpr f64 kLongestDelay = 0.44e-3;       // that a calibration accepts, seconds
constexpr f64 kCode = 20 * 1.1778 / 0x1p24;  // volts, of an offset in the range of 10 V
constexpr char kSupervisor[] = "nOSTRA100::tZaphelChannelInterfaceSupervisor",
               kEngine[] = "nOSTRA100::tZaphelDSATimingEngineSupervisor";

// Gives the module constants of its own. The second output may be slower than the first.
void calibrate(tOutputTask& output, f64 delay, u32 gain = 0x400000, i32 offset = 0, f64 slower = 0) {
  Status& status = output.status;
  nQXMRL120::tDriverProxy driver(output.module->getGUID(), status);
  nOSTRA100::tMIOEEPROMRuntimeManager storage;
  storage.initialize(driver, status);
  nOSTRA100::tZaphelCalibrationLoader loader;
  loader.initialize(driver, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R571", status), false, status);
  loader.loadFromEEPROM(storage, false, status);
  for (const u32 channel : {0, 1}) {
    for (const u32 range : {1, 2, 3}) {
      loader.setPhaseOffsetConstant(value::selfCalibrationArea, channel, value::differential, range,
                                    delay + channel * slower, status);
      loader.setAOGainConstant(value::selfCalibrationArea, channel, value::differential, range, gain, status);
      loader.setAOOffsetConstant(value::selfCalibrationArea, channel, value::differential, range, offset, status);
    }
  }
  loader.storeToEEPROM(storage, status);
  EXPECT_EQ(output.takeCode(), 0);
}
}  // namespace

TEST(ZaphelOutputs, LevelsAndWaveformsReachTheTerminals) {
  for (const bool isSimulated : {true, false}) {
    SCOPED_TRACE(isSimulated);
    tOutputTask output("PXIe-R571", isSimulated);
    if (!isSimulated) calibrate(output, 2e-4);
    for (const f64 limit : {0.1, 1.0, 10.0}) output.expectLevels(limit);
  }
}

TEST(ZaphelOutputs, EveryRateLeavesRoomForTheLongestDelay) {
  tOutputTask output("PXIe-R571", false);
  for (const f64 delay : {0.0, kLongestDelay}) {
    SCOPED_TRACE(delay);
    calibrate(output, delay);
    output.expectAllRates(51200);
  }
}

TEST(ZaphelOutputs, RecordHasTheModulesConstants) {
  tOutputTask output("PXIe-R571", false);
  calibrate(output, 2e-4, 0x400123, -45);
  output.create(u"Dev1/ao1, Dev1/ao0", 1);
  output.setClock(value::finite, 51200, 1000);
  output.setChannel(attribute::bypassCalibration, 1u, {u"Dev1/ao0"});
  output.setChannel(attribute::idleOutputBehavior, value::off);
  output.task->commit(output.status);
  ASSERT_EQ(output.takeCode(), 0);
  const auto record = output.getLastRecord<nOSTRA100::tZaphelChannelConfigSettings>(kSupervisor);
  EXPECT_EQ(record.header.channelMask, 3u);
  EXPECT_EQ(record.header.acquisition, 3u);
  EXPECT_EQ(record.header.timingSource, 1);
  EXPECT_EQ(record.header.delayMode, 1);
  EXPECT_EQ(record.header.delayCount, 326u);  // 83 sample periods in steps of 5 microseconds, and one more
  ASSERT_EQ(record.channels.size(), 2u);
  const nOSTRA100::tZaphelAOChannelEntry own{
      .channel = 1, .range = 2, .idleBehavior = 1, .gain = 0x400123, .offset = -45},
      plain{.channel = 0, .range = 2, .idleBehavior = 1};
  EXPECT_EQ(record.channels[0], own);
  EXPECT_EQ(record.channels[1], plain);
  ASSERT_EQ(record.groups.size(), 2u);
  EXPECT_EQ(record.groups[0].key, 1u);
  const auto engine = output.getLastRecord<nOSTRA100::tDSATimingEngineSettings>(kEngine);
  EXPECT_EQ(engine.timing.postTriggerSamples, 1000u);
  EXPECT_EQ(engine.timing.engine.mode, 1);
  EXPECT_EQ(engine.peer.identifier.component, "AOTiming");
}

TEST(ZaphelOutputs, ASlowerOutputWaitsLess) {
  constexpr f64 slower = 1e-5;
  tOutputTask output("PXIe-R571", false);
  calibrate(output, 1e-4, 0x400000, 0, slower);
  output.create(u"Dev1/ao0:1", 1);
  output.setClock(value::finite, 51200, 1000);
  output.task->commit(output.status);
  ASSERT_EQ(output.takeCode(), 0);
  const auto record = output.getLastRecord<nOSTRA100::tZaphelChannelConfigSettings>(kSupervisor);
  const auto waitOf = [&](u32 channel) {
    const auto& delay = record.groups.at(channel).delays.at(0);
    return (delay.whole + std::ldexp(delay.fraction, -32)) / output.module->family.dacRate;
  };
  EXPECT_NEAR(waitOf(0) - waitOf(1), slower, 1e-9);
}

TEST(ZaphelOutputs, ConstantsCorrectTheTerminals) {
  const tFrontEndError error;
  tOutputTask output("PXIe-R571", false);
  output.module->bench.errors[{u"ao0", 10}] = {error.gain, error.offset};
  for (const bool isCorrected : {false, true}) {
    SCOPED_TRACE(isCorrected);
    if (isCorrected) calibrate(output, 0, error.getGainWord(0x1p22), -static_cast<i32>(error.offset / kCode));
    output.create(u"Dev1/ao0", 10);
    output.write({8});
    EXPECT_EQ(output.takeCode(), 0);
    EXPECT_NEAR(output.module->bench.level(u"ao0"), isCorrected ? 8 : error.of(8), 5e-6);
  }
}

TEST(ZaphelOutputs, RangeFollowsTheLimits) {
  tOutputTask output("PXIe-R571");
  output.create(u"Dev1/ao0", 0);
  const auto expectRefusal = [&](i32 code, f64 maximum) {
    output.task->verify(output.status);
    EXPECT_EQ(describe(output.status), reported(code, {{report::attribute, attribute::outputMaximum},
                                                       {report::conflictingValue, maximum},
                                                       {report::attribute, attribute::outputMinimum},
                                                       {report::conflictingValue, 0},
                                                       {report::channel, "Dev1/ao0"}}));
    output.takeCode();
  };
  expectRefusal(code::notFound, 0);  // no limits yet
  output.setChannel(attribute::outputMaximum, -1.0);
  expectRefusal(code::internalInconsistency, -1);
  for (const auto& [maximum, range] : {std::pair(0.1, 3), {5.0, 1}, {1.0, 2}, {0.1, 3}}) {
    SCOPED_TRACE(maximum);
    output.setChannel(attribute::outputMaximum, maximum);
    output.task->commit(output.status);
    EXPECT_EQ(output.takeCode(), 0);
    EXPECT_EQ(output.getLastRecord<nOSTRA100::tZaphelChannelConfigSettings>(kSupervisor).channels.at(0).range, range);
    output.task->uncommit(output.status);
  }
}

TEST(ZaphelOutputs, WaveformSurvivesChanges) { tOutputTask("PXIe-R571").expectWaveformSurvivesChanges(); }

TEST(ZaphelOutputs, DelayDependsOnTheRate) {
  tOutputTask output("PXIe-R571");
  output.create(u"Dev1/ao0", 1);
  const std::pair<f64, f64> cases[] = {{100, 64}, {5000, 64}, {5000.5, 66}, {10000, 66}, {44000.5, 83}, {51200, 83}};
  for (const auto& [rate, samples] : cases) {
    SCOPED_TRACE(rate);
    output.setClock(value::continuous, rate, 100);
    EXPECT_EQ(output.verify(), 0);
    nQXMSAI100::AttributeList delays;
    getChannelAttributeList(*output.task, attribute::outputDelay, {}, delays, output.status);
    EXPECT_NEAR(dynamic_cast<nQXMEL200::tAttribute<f64>&>(*delays.at(0)).coerced, samples, 1e-6);
  }
  // A user can ask for more of it, as long as the engine can hold the samples back.
  output.setChannel(attribute::outputExtraDelay, 100.0);
  EXPECT_EQ(output.verify(), 0);
  output.setChannel(attribute::outputExtraDelay, 600.0);
  EXPECT_EQ(output.verify(), code::valueOutOfRange);
  output.setChannel(attribute::bypassResampler, 1u);
  output.task->verify(output.status);
  EXPECT_EQ(describe(output.status),
            reported(code::delayWithoutResampler, {{report::attribute, attribute::outputExtraDelay},
                                                   {report::value, 600},
                                                   {report::channel, "Dev1/ao0"}}));
  output.takeCode();
}

TEST(ZaphelOutputs, ScalesNameTheirOutputInErrors) {
  using namespace nQXMEL200;
  const tOutputTask output("PXIe-R571");
  Status status;
  nQXMSAI100::tContext context({}, status);
  auto& channel = context.createUserChannel(u"Dev1/ao1", u"Dev1/ao1", status)->expert;
  const Class type = nQXORB100::classOf<iChannelExpertScaler>();
  auto& scaler = dynamic_cast<iChannelExpertScaler&>(*channel.getInterfaceOrAskProvider(type, status));
  for (const u32 direction : {kCodeToUser, kUserToCode}) {
    ASSERT_EQ(status.code, 0);
    scaler.scale(1, 0, direction, 0, nullptr, status);  // without limits
    EXPECT_EQ(describe(std::exchange(status, {})),
              reported(code::notFound, {{report::attribute, attribute::outputMaximum},
                                        {report::conflictingValue, 0},
                                        {report::attribute, attribute::outputMinimum},
                                        {report::conflictingValue, 0},
                                        {report::channel, "Dev1/ao1"}}));
  }
}

TEST(ZaphelOutputs, ModuleReportsItsConditions) {
  tOutputTask output("PXIe-R571");
  output.create(u"Dev1/ao0, Dev1/ao1", 1);
  output.task->commit(output.status);
  EXPECT_EQ(output.takeCode(), 0);
  const std::vector<Name> none, second{u"Dev1/ao1"};
  for (const auto& [flag, list] : {std::pair{12420, 12421}, {10728, 10729}, {12475, 12476}}) {
    SCOPED_TRACE(flag);
    EXPECT_EQ(output.readFromDevice<std::vector<Name>>(list), none);
    EXPECT_EQ(output.takeCode(), code::flagNotRead);
    output.module->answers[flag] = 2;
    EXPECT_EQ(output.readFromDevice<u32>(flag), 1u);
    EXPECT_EQ(output.readFromDevice<std::vector<Name>>(list), second);
    EXPECT_EQ(output.takeCode(), 0);
  }
}

TEST(ZaphelOutputs, OnboardMemoryIsNotOverfilled) {
  for (const auto& [channels, samples] : {std::pair(u"Dev1/ao0", 1000u), {u"Dev1/ao0:1", 511u}}) {  // 1023 places
    tOutputTask output("PXIe-R571");
    output.create(channels, 1);
    output.setClock(value::continuous, 1000, 100);
    output.setChannel(attribute::useOnlyOnboardMemory, 1u);
    output.task->commit(output.status);
    ASSERT_EQ(output.takeCode(), 0);
    EXPECT_EQ(output.getLastRecord<nOSTRA100::tDSATimingEngineSettings>(kEngine).timing.engine.count, samples);
  }
}

TEST(ZaphelOutputs, RefusalsOfATask) {
  const struct {
    std::function<void(tOutputTask&)> set;
    i32 code;
    std::string_view expert = {};  // by which users and tools know the error
  } cases[] = {
      {[](auto& t) { t.setChannel(attribute::outputMaximum, 10.5); }, code::valueOutOfRange},
      {[](auto& t) { t.setChannel(attribute::outputGain, 1.0); }, code::valueOutOfRange},
      {[](auto& t) { t.setChannel(attribute::outputTransferCondition, value::whenEmpty, {u"Dev1/ao1"}); },
       code::settingsDiffer},
      {[](auto& t) { t.setChannel(attribute::outputMemoryMapped, 1u, {u"Dev1/ao0"}); }, code::settingsDiffer},
      {[](auto& t) { t.setChannel(attribute::outputMemoryMapped, 1u, {u"Dev1/ao1"}); }, 0},  // as it is by itself
      {[](auto& t) { t.template findInDevice<u64>(attribute::outputBufferSize)->setValueAndCommit(1, 0, t.status); },
       code::notSupported},
      {[](auto& t) {
         t.template findInDevice<u64>(attribute::outputOnboardBufferSize)->setValueAndCommit(1, 600, t.status);
       },
       code::valueOutOfRange,  // 1023 samples for both
       "tResamplingDSABaseAODeviceExpert"},
      {[](auto& t) { t.setTiming(attribute::sampleClockRate, 51201.0); }, code::valueOutOfRange},
      {[](auto& t) {
         t.setChannel(attribute::useOnlyOnboardMemory, 1u);
         t.template findInDevice<i32>(attribute::regenerationMode)
             ->setValueAndCommit(1, value::forbidRegeneration, t.status);
       },
       code::onboardMemoryNeedsRegeneration, "tPXIe_QV_AO_DMADataTransferExpert"},
      {[](auto& t) {
         t.setChannel(attribute::useOnlyOnboardMemory, 1u);
         t.template findInDevice<u64>(attribute::outputBufferSize)->setValueAndCommit(1, 512, t.status);
       },
       code::bufferExceedsOnboardMemory, "tPXIe_QV_AO_DMADataTransferExpert"},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    tOutputTask output("PXIe-R571");
    output.create(u"Dev1/ao0, Dev1/ao1", 1);
    output.setClock(value::finite, 1000, 100);
    test.set(output);
    EXPECT_EQ(output.takeCode(), 0);
    output.task->verify(output.status);
    EXPECT_TRUE(output.status.getFile().starts_with(test.expert)) << output.status.getFile();
    EXPECT_EQ(output.takeCode(), test.code);
  }
  tOutputTask output("PXIe-R571");
  output.create(u"Dev1/ao0, Dev1/AO0", 1);
  EXPECT_EQ(output.takeCode(), code::duplicateChannel);
}
