// Measurements with the eight bridge inputs.
#include <cmath>
#include <numbers>

#include "families/orlin/calibrationLoader.h"
#include "families/orlin/settings.h"
#include "qxmiox/interfaces.h"
#include "tests/families/loader.h"
#include "tests/families/measurement.h"

namespace {
// Runs whole measurement tasks on both models and compares the ratios they return with what the
// bench puts on the terminals. Most tests build a tOrlin, set attributes, read or commit, and then
// look at the settings record that the driver produced for the module. Those that need constants
// write them through a loader into a factory device and give its memory to the module before the
// task is committed. A task that has been read may still be running, so it is stopped before its
// timing or attributes change for another run.
constexpr f64 kCode = 0.2 / 0x1p24;  // volts a volt
constexpr std::string_view kModels[] = {"PXIe-R845", "PXIe-R846"};

struct tOrlin : tMeasurement {
  explicit tOrlin(std::string_view model = "PXIe-R846", bool isSimulated = false) : tMeasurement(model, isSimulated) {}
  void addBridge(const Wide& channels, i32 configuration = value::fullBridge) {
    add(channels, value::bridge);
    set(attribute::bridgeConfiguration, configuration);
  }
  // Gives the settings as the module would get them, so a test has to commit or read first.
  auto getSettings() { return getRecord<nOSTRA100::tOrlinChannelInterfaceSettings>("OrlinChannelInterfaceSettings"); }
};
}  // namespace

TEST(Orlin, EveryModelReadsBridges) {
  for (const auto model : kModels) {
    // The slower model is tested up to its own limit of 25600 samples a second, the faster one up
    // to 102400.
    const f64 fastest = model == "PXIe-R845" ? 25600 : 102400;
    for (const bool isSimulated : {false, true}) {
      SCOPED_TRACE(std::string(model) + (isSimulated ? " simulated" : ""));
      tOrlin orlin(model, isSimulated);
      orlin.module->bench.terminals[u"ai0"].dc = -0.0025;
      orlin.module->bench.terminals[u"ai7"] = {.dc = 0.01, .amplitude = 0.05, .frequency = 10};
      orlin.addBridge(u"ai0:7");
      orlin.setTiming(attribute::sampleTimingType, value::onDemand);
      EXPECT_NEAR(orlin.read(1)[0][0], -0.0025, kCode);
      for (const i32 mode : {value::finite, value::continuous}) {
        for (const f64 rate : {1.0, 1000.0, fastest}) {
          SCOPED_TRACE(rate);
          orlin.task->stop(orlin.status);
          orlin.setClock(rate, 60, mode);
          const auto ratios = orlin.read(60);
          // The phase step of the 10 Hz sine per sample: at 1000 samples a second 0.0628 radians,
          // so 60 samples cover 0.6 of a period. At 1 a second each step is ten whole turns and
          // ai7 stays at 0.01.
          const f64 turn = 2 * std::numbers::pi * 10 / rate;
          for (u32 i = 0; i < 60; ++i) {
            ASSERT_NEAR(ratios[0][i], -0.0025, kCode);
            // The sine gets a wider tolerance than the steady input, 1e-6 against about 1.2e-8.
            ASSERT_NEAR(ratios[7][i], 0.01 + 0.05 * std::sin(turn * i), 1e-6) << i;
          }
        }
      }
    }
  }
}

// The ratio must not change with the excitation; only the trim code in the settings does. The
// codes are those of a module whose constants were left alone.
TEST(Orlin, ReadsEachSensorAtEachExcitation) {
  const struct {
    f64 volts;
    u8 code;
  } excitations[] = {{0.625, 14}, {1, 23},   {1.5, 35}, {2, 46},    {2.5, 57},
                     {2.75, 63},  {3.3, 76}, {5, 115},  {7.5, 172}, {10, 229}};
  for (const i32 measured : {value::voltageWithExcitation, value::strainGauge, 15899, 15902, 15905, value::bridge}) {
    for (const auto& [volts, code] : excitations) {
      SCOPED_TRACE(std::to_string(measured) + " " + std::to_string(volts));
      tOrlin orlin;
      orlin.module->bench.terminals[u"ai5"].dc = 0.09;
      orlin.add(u"ai5", measured);
      orlin.set(attribute::excitationValue, volts);
      EXPECT_NEAR(orlin.read(1)[0][0], 0.09, kCode);
      EXPECT_EQ(orlin.getSettings().bridges.at(0).excitationTrim, code);
    }
  }
}

// Gain and offset belong to an excitation and to a rate of the converter, which runs faster than slow tasks.
TEST(Orlin, ConstantsOfTheModuleTakeItsErrorsAway) {
  // Excitation index 7 stands for 5 V, which is why the task below sets 5.0.
  constexpr u32 channel = 3, fiveVolts = 7;
  constexpr f64 gains[] = {1.002, 1.004, 0.996};
  constexpr i32 offsets[] = {-800, -1000, 600};  // codes
  // The factory device only serves to produce a memory image; each case below puts it into a new
  // module.
  tLoaded<nOSTRA100::tOrlinCalibrationLoader> factory("PXIe-R846");
  for (u32 k = 0; k < 3; ++k) {
    factory.loader.setAIGainConstant(static_cast<f32>(gains[k]), channel, fiveVolts, k, factory.status);
    factory.loader.setAIOffsetConstant(offsets[k], channel, fiveVolts, k, factory.status);
  }
  factory.store();
  // The expected values fit points at 25700, 51200 and 102400 with straight lines between them. A
  // task at 25600 takes the middle point, as its converter runs at twice that rate. At 30800 a
  // fifth of the way is covered: 1.002 + 0.2 * 0.002 = 1.0024 and -800 - 0.2 * 200 = -840. 76800
  // lies halfway between the upper two.
  const struct {
    f64 rate, gain, offset;
  } cases[] = {{25700, gains[0], -800},
               {25600, gains[1], -1000},
               {30800, 1.0024, -840},
               {76800, 1, -200},
               {102400, gains[2], 600}};
  for (const auto& [rate, gain, offset] : cases) {
    SCOPED_TRACE(rate);
    tOrlin orlin;
    orlin.module->memory = factory.device->memory;
    orlin.module->bench.terminals[u"ai3"].dc = 0.08;
    // The bench gets the inverse of the constants. It reads 0.08 / gain - offset * kCode, so
    // adding the offset first and then multiplying by the gain gives 0.08 again; the other order
    // would not.
    orlin.module->bench.errors[{u"ai3", 0.1}] = {.gain = 1 / gain - 1, .offset = -offset * kCode};
    orlin.addBridge(u"ai3");
    orlin.set(attribute::excitationValue, 5.0);
    orlin.setClock(rate, 10);
    EXPECT_NEAR(orlin.read(10)[0][9], 0.08, 3 * kCode);
    const auto words = orlin.getSettings().calibration.at(0);
    EXPECT_EQ(words.channel, channel);
    // The gain is sent as a fixed-point number with 23 fractional bits, so 1 becomes 8388608. The
    // tolerance covers the rounding of the stored f32.
    EXPECT_NEAR(words.gain, gain * 0x1p23, 2);
    EXPECT_EQ(words.offset, offset);

    orlin.task->stop(orlin.status);
    orlin.set(attribute::bypassCalibration, 1u);
    // With the correction bypassed the bench's error must come through in full, which shows that
    // the good reading above was not an accident.
    EXPECT_NEAR(orlin.read(10)[0][9], 0.08 / gain - offset * kCode, 3 * kCode);
  }
}

TEST(Orlin, PackedSamplesReadTheSame) {
  for (const bool isSimulated : {false, true}) {
    SCOPED_TRACE(isSimulated);
    tOrlin orlin("PXIe-R845", isSimulated);
    orlin.module->bench.terminals[u"ai1"].dc = -0.07;
    orlin.addBridge(u"ai0:1");
    orlin.set(attribute::packedSamples, 1u);
    orlin.setClock(1000, 8);
    EXPECT_NEAR(orlin.read(8)[1][7], -0.07, kCode);
    // Packing drops the fourth byte on the real module only; a simulated one keeps 32 bits, and
    // the ratios have to match either way.
    EXPECT_EQ(orlin.get<u32>(attribute::rawSampleWidth), isSimulated ? 32u : 24u);
    orlin.add(u"ai2", value::bridge);  // follows
    orlin.task->stop(orlin.status);
    EXPECT_NEAR(orlin.read(8)[1][7], -0.07, kCode);
    orlin.task->stop(orlin.status);
    // Packing applies to the task as a whole, so one channel that differs makes the commit fail.
    orlin.set(attribute::packedSamples, 0u, {orlin.module->getName() + u"/ai2"});
    EXPECT_EQ(orlin.commit(), code::settingsDiffer);
  }
}

TEST(Orlin, StartsWithoutDelay) {
  for (const auto model : kModels) {
    SCOPED_TRACE(model);
    tOrlin orlin(model);
    orlin.addBridge(u"ai0");
    orlin.setClock(1000, 10);
    EXPECT_EQ(orlin.verify(), "0");
    EXPECT_EQ(orlin.getTiming<f64>(attribute::startTriggerDelay), 0);
    // Setting the delay to 0 explicitly must be accepted just like leaving it alone.
    orlin.setTiming(attribute::startTriggerDelay, 0.0);
    EXPECT_EQ(orlin.verify(), "0");
  }
}

// Only a quarter bridge depends on the resistance, since the module completes it with one of three
// resistors. Full and half bridges take 500 ohms and send 0, while a quarter bridge refuses it.
TEST(Orlin, CompletesBridges) {
  constexpr i32 refused = code::valueOutOfRange;
  const struct {
    i32 configuration;
    f64 resistance;
    i32 result, code, resistanceCode;
  } cases[] = {{value::fullBridge, 500, 0, 0, 0},     {value::halfBridge, 500, 0, 1, 0},
               {value::quarterBridge, 120, 0, 2, 1},  {value::quarterBridge, 350, 0, 2, 2},
               {value::quarterBridge, 1000, 0, 2, 3}, {value::quarterBridge, 500, refused, 0, 0}};
  for (const auto& [configuration, resistance, result, code, resistanceCode] : cases) {
    SCOPED_TRACE(std::to_string(configuration) + " " + std::to_string(resistance));
    tOrlin orlin;
    orlin.addBridge(u"ai0", configuration);
    orlin.set(attribute::bridgeNominalResistance, resistance);
    ASSERT_EQ(orlin.commit(), result);
    // A refused commit leaves no settings to compare.
    if (result != 0) continue;
    const auto bridge = orlin.getSettings().bridges.at(0);
    EXPECT_EQ(bridge.bridgeConfiguration, code);
    EXPECT_EQ(bridge.nominalResistance, resistanceCode);
  }
}

TEST(Orlin, ShuntsAreChosenByResistance) {
  tLoaded<nOSTRA100::tOrlinCalibrationLoader> factory("PXIe-R846");
  // The constants scale the nominal values: 1.01 makes 50500 ohms of the 50 kilohms, and 0.98
  // makes 98000 of the 100.
  factory.loader.setShuntCalAConstant(2, 0, 1.01F, factory.status);  // 50 kilohms
  factory.loader.setShuntCalAConstant(2, 1, 0.98F, factory.status);  // 100 kilohms
  factory.store();
  constexpr f64 small = 50500, large = 98000;
  // The resistors field is 3 for 100 kilohms, 2 for 50, 1 for both in parallel and 0 for none; the
  // second shunt has a switch of its own. In parallel they give 98000 * 50500 / 148500, about
  // 33326.6 ohms, for the nominal 33333.3. The first case shows that the actual resistance is
  // reported even while the shunt is disabled.
  const struct {
    u32 isEnabled;
    i32 select;
    f64 wanted;
    u32 resistors, isSwitched;
    f64 actual;
  } cases[] = {{0, value::bothShunts, 100000, 0, 0, large},
               {1, value::firstShunt, 100000, 3, 0, large},
               {1, value::secondShunt, 50000, 0, 1, small},
               {1, value::bothShunts, 50000, 2, 1, small},
               {1, value::firstShunt, 33333.3, 1, 0, large * small / (large + small)}};
  for (const auto& [isEnabled, select, wanted, resistors, isSwitched, actual] : cases) {
    SCOPED_TRACE(std::to_string(select) + " " + std::to_string(wanted));
    tOrlin orlin;
    orlin.module->memory = factory.device->memory;
    orlin.addBridge(u"ai2");
    orlin.set(attribute::shuntCalibrationEnable, isEnabled);
    orlin.set(attribute::shuntCalibrationSelect, select);
    orlin.set(attribute::firstShuntResistance, wanted);
    orlin.read(1);
    const auto bridge = orlin.getSettings().bridges.at(0);
    EXPECT_EQ(bridge.shunt, resistors);
    EXPECT_EQ(bridge.shuntSwitch, isSwitched);
    EXPECT_NEAR(orlin.get<f64>(attribute::firstShuntActualResistance), actual, 0.01);
  }
}

TEST(Orlin, RefusesShuntsThatItDoesNotHave) {
  tOrlin orlin;
  orlin.addBridge(u"ai2");
  // 33333.3 is accepted in the test above, so even 0.7 ohms more is too far from the nearest
  // choice.
  orlin.set(attribute::firstShuntResistance, 33334.0);
  EXPECT_EQ(orlin.commit(), code::valueOutOfRange);
  orlin.set(attribute::firstShuntResistance, 50000.0);
  EXPECT_EQ(orlin.commit(), 0);
  Status own;
  setChannelAttribute(*orlin.task, attribute::firstShuntResistance, 33334.0, own);  // the module has the others by now
  EXPECT_EQ(own.code, code::valueOutOfRange);
  // The refused value must not replace the one in force.
  EXPECT_EQ(orlin.get<f64>(attribute::firstShuntResistance), 50000);
}

// A change is first staged and then applied, as two separate actions. The driver has to remember
// how far it got, so that a retry sends what is still missing and no more.
TEST(Orlin, ShuntsAreSwitchedWhileTheTaskRuns) {
  constexpr u32 stage = kRuntimeMsgStageShuntState, apply = kRuntimeMsgApplyShuntStates;
  tOrlin orlin;
  orlin.addBridge(u"ai0:2");
  orlin.setClock(1000, 10, value::continuous);
  orlin.read(10);
  const auto enable = [&](u32 isEnabled) {
    Status own;
    setChannelAttribute(*orlin.task, attribute::shuntCalibrationEnable, isEnabled, own,
                        {orlin.module->getName() + u"/ai2"});
    return own.code;
  };
  using tActions = std::vector<u32>;
  const auto take = [&] { return orlin.takeActions("OrlinChannelInterfaceSettings"); };
  // Removes the actions of the start, so that the next take sees only what enable causes.
  take();
  EXPECT_EQ(enable(1), 0);
  ASSERT_FALSE(orlin.module->traffic.empty());
  // ai2 is the third channel of the task, hence position 2 as a little-endian u32. The 3 is the
  // code for 100 kilohms.
  EXPECT_EQ(orlin.module->traffic[0].input, bytesOf({2, 0, 0, 0, 3, 0}));  // position, resistors, switch
  EXPECT_EQ(take(), (tActions{stage, apply}));
  // The state is already in the module, so nothing is sent.
  EXPECT_EQ(enable(1), 0);
  EXPECT_EQ(take(), tActions());

  // What the module did not take is sent again.
  orlin.module->fail(stage, code::notSupported);
  EXPECT_EQ(enable(0), code::notSupported);
  // Apply must not follow a failed stage, or the module would switch to a state it never took.
  EXPECT_EQ(take(), tActions{stage});
  EXPECT_EQ(enable(0), 0);
  EXPECT_EQ(take(), (tActions{stage, apply}));
  orlin.module->fail(apply, code::notSupported);
  EXPECT_EQ(enable(1), code::notSupported);
  EXPECT_EQ(take(), (tActions{stage, apply}));
  EXPECT_EQ(enable(1), 0);
  // The stage succeeded last time and only apply failed, so only apply is repeated.
  EXPECT_EQ(take(), tActions{apply});
  orlin.read(10);  // the task runs on

  // The next run begins with what was switched during this one.
  orlin.task->stop(orlin.status);
  orlin.task->uncommit(orlin.status);
  orlin.read(10);
  // Uncommitting makes the driver build its settings again, and the shunt enabled during the run
  // has to be in them.
  EXPECT_EQ(orlin.getSettings().bridges.at(2).shunt, 3);
}

TEST(Orlin, FailedCommitLeavesTheShuntsToSwitch) {
  tLoaded<nOSTRA100::tOrlinCalibrationLoader> factory("PXIe-R846");
  // Scaled by 2^23, a gain of 1000 would be 8388608000, more than 32 bits hold. All three rate
  // points are damaged, so the commit at 5 V fails whatever the rate.
  for (u32 k = 0; k < 3; ++k) factory.loader.setAIGainConstant(1000, 0, 7, k, factory.status);  // damaged, at 5 V
  factory.store();
  tOrlin orlin;
  orlin.module->memory = factory.device->memory;
  orlin.addBridge(u"ai0");
  ASSERT_EQ(orlin.commit(), 0);
  auto& device = dynamic_cast<nOSTRAX100::iPXIe_QV_AIBaseDeviceExpertAccessor&>(orlin.getDeviceExpert());
  const auto apply = [&] {
    Status own;
    device.applyPendingShuntState(own);
    return own.code;
  };
  // Marks the shunts as pending without a real change, to see which commits clear the mark.
  device.markShuntStateChanged(orlin.status);
  orlin.set(attribute::excitationValue, 5.0);
  EXPECT_EQ(orlin.commit(), code::internalInconsistency);
  EXPECT_EQ(apply(), code::notFound);  // it tries, but nothing is committed
  orlin.set(attribute::excitationValue, 2.5);
  EXPECT_EQ(orlin.commit(), 0);
  // The commit's own messages are taken out first, so any left at the end would come from apply.
  // There must be none, as the successful commit has already carried the shunts.
  orlin.takeActions("");
  EXPECT_EQ(apply(), 0);
  EXPECT_TRUE(orlin.module->traffic.empty());
}

TEST(Orlin, SinglePointsFollowTheirClock) {
  for (const auto model : kModels) {
    SCOPED_TRACE(model);
    tOrlin orlin(model);
    orlin.module->bench.terminals[u"ai3"].dc = 0.03;
    orlin.addBridge(u"ai3");
    orlin.setClock(100, 10, value::hardwareTimedSinglePoint);
    EXPECT_NEAR(orlin.read(1)[0][0], 0.03, kCode);
  }
}

TEST(Orlin, OutsideClocksAddUpToASample) {
  for (const auto model : kModels) {
    SCOPED_TRACE(model);
    tOrlin orlin(model);
    orlin.module->bench.terminals[u"ai3"].dc = 0.03;
    orlin.addBridge(u"ai3");
    orlin.setClock(100, 10, value::hardwareTimedSinglePoint);
    orlin.setTiming(attribute::sampleClockSource, Name(u"PFI0"));
    for (const u32 clocks : {4, 1}) {
      // The first pass leaves the task running, and the number of clocks is changed only once it
      // has stopped.
      orlin.task->stop(orlin.status);
      orlin.set(attribute::clocksPerSample, clocks);
      EXPECT_NEAR(orlin.read(1)[0][0], 0.03, kCode) << clocks;
    }
  }
}

TEST(Orlin, TriggerNamesItsChannelAndTheChannelsCommitLast) {
  tOrlin orlin;
  orlin.addBridge(u"ai4:7");
  orlin.setClock(1000, 100);
  // Marks the attributes as unverified before committing, so that the new trigger channel is
  // checked again.
  const auto watch = [&](const Wide& channel) {
    orlin.setTriggerChannel(attribute::referenceTriggerAnalogSource, channel);
    setAttributeStateNotVerified(*orlin.task, orlin.status);
    return orlin.commit();
  };
  orlin.setTiming(attribute::pretriggerSamples, 10u);
  orlin.setTiming(attribute::referenceTriggerType, value::analogEdge);
  orlin.setTiming(attribute::referenceTriggerLevel, 0.1);  // volts, of 2.5
  ASSERT_EQ(watch(u"ai6"), 0);
  const auto trigger = orlin.getSettings().trigger;
  // The position counts within the task, not on the module: ai6 is the third of ai4 to ai7.
  EXPECT_EQ(trigger.position, 2);
  // The level is turned into a ratio before it becomes a code: 0.1 V / 2.5 V = 0.04, about 3355443
  // codes.
  EXPECT_NEAR(trigger.firstCode, 0.04 / kCode, 1);
  EXPECT_NE(orlin.module->traffic.back().receiver.find("OrlinChannelInterfaceSettings"), std::string::npos);
  EXPECT_EQ(orlin.module->traffic.back().number, action::commit);
  EXPECT_EQ(watch(u"ai0"), code::triggerSourceNotInTask);
}

TEST(Orlin, CouplingAndSourceGoTogether) {
  tOrlin orlin;
  orlin.module->bench.terminals[u"ai0"].dc = 0.05;
  orlin.addBridge(u"ai0");
  orlin.set(attribute::coupling, value::ground);
  // Grounding disconnects the input, so the 0.05 on the terminal must not show.
  EXPECT_NEAR(orlin.read(1)[0][0], 0, kCode);
  EXPECT_EQ(orlin.getSettings().bridges.at(0).groundCoupling, 1u);
  // Ground coupling is still set, and it contradicts an external source named explicitly.
  orlin.set(attribute::inputSource, Name(u"_external_channel"));
  EXPECT_EQ(orlin.commit(), code::couplingAndSourceConflict);
}
