// Measurements with the four-channel module for vibration sensors.
#include <cmath>
#include <numbers>

#include "families/mezzik/calibrationLoader.h"
#include "families/mezzik/settings.h"
#include "qxmior/settings/input.h"
#include "tests/families/frontEnd.h"
#include "tests/families/loader.h"
#include "tests/families/measurement.h"

namespace {
using tEntry = nOSTRA100::tMezzikChannelEntry;
using tSettings = nOSTRA100::tMezzikChannelConfigSettings;
using tNames = std::vector<Name>;
// About 0.64 microvolts. Other ranges scale it by their size.
constexpr f64 kCode = 20 / 0x1p25 * 1.078;  // volts, in the range of 10 V

struct tMezzik : tMeasurement {
  tMezzik() : tMeasurement("PXIe-R572") {}
  // Sets the three attributes but commits nothing: the next read or commit passes them to the
  // module.
  void excite(f64 amperes, i32 wantedCoupling) {
    set(attribute::inputMeasurementType, value::accelerometer);
    set(attribute::excitationValue, amperes);
    set(attribute::coupling, wantedCoupling);
  }
  auto getConfig() { return getRecord<tSettings>("MezzikChannelConfig").config; }
};
}  // namespace

TEST(Mezzik, ReadsVoltagesAtAllRates) {
  // The 10 Hz tone has 10 samples a period at 100 S/s, while at 204800 S/s the 100 samples cover
  // only 0.5 % of one.
  for (const f64 rate : {100.0, 1000.0, 204800.0}) {
    SCOPED_TRACE(rate);
    tMezzik mezzik;
    mezzik.module->bench.terminals[u"ai0"].dc = -2.5;
    mezzik.module->bench.terminals[u"ai3"] = {.dc = 1, .amplitude = 4, .frequency = 10};
    mezzik.add(u"ai0:3");
    mezzik.setClock(rate, 100);
    const auto volts = mezzik.read(100);
    for (u32 i = 0; i < 100; ++i) {
      ASSERT_NEAR(volts[0][i], -2.5, kCode);
      // Nothing is connected to ai1, which must read zero and pick up nothing from its neighbours.
      ASSERT_NEAR(volts[1][i], 0, kCode);
      ASSERT_NEAR(volts[3][i], 1 + 4 * std::sin(2 * std::numbers::pi * 10 * i / rate), 1e-4);
    }
  }
}

// A module that does not wait for its filters shows them: by the delay that the channel reports.
TEST(Mezzik, MakesUpForItsFilters) {
  for (const f64 rate : {1000.0, 51200.0, 204800.0}) {
    SCOPED_TRACE(rate);
    // The 40 samples are exactly one period at each rate.
    const f64 frequency = rate / 40;
    tMezzik mezzik;
    mezzik.module->bench.terminals[u"ai0"] = {.amplitude = 4, .frequency = frequency};
    mezzik.add(u"ai0");
    mezzik.set(attribute::inputDelayUnits, value::seconds);
    mezzik.setClock(rate, 40);
    // A start that is off by one tick shifts the sine by at most its steepest slope times 10 ns.
    // At 204800 S/s the tone has 5120 Hz, which makes 4 * 32170 * 1e-8 = 1.3 mV.
    const f64 turn = 2 * std::numbers::pi * frequency, tick = 1e-8;  // the resolution of the module's start
    // A positive lag means that the samples show the signal as it was that much earlier.
    const auto expectLag = [&](f64 seconds) {
      const auto volts = mezzik.read(40)[0];
      for (u32 i = 0; i < 40; ++i)
        ASSERT_NEAR(volts[i], 4 * std::sin(turn * (i / rate - seconds)), 4 * turn * tick + kCode) << i;
      // Stopped so that the next attribute is set on an idle task and the next read starts afresh.
      mezzik.task->stop(mezzik.status);
    };
    expectLag(0);
    // The quarter of a sample matters: a module that only shifted by whole samples would fail. The
    // samples then run ahead of the signal, hence the negative lag.
    mezzik.set(attribute::inputExtraDelay, 3.25 / rate);
    expectLag(-3.25 / rate);
    mezzik.set(attribute::delayCompensation, 0u);
    // Without compensation the lag must be just what the channel reports, in the seconds chosen
    // above.
    expectLag(mezzik.get<f64>(attribute::inputFilterDelay));
  }
}

TEST(Mezzik, ReadsOnDemand) {
  tMezzik mezzik;
  mezzik.module->bench.terminals[u"ai2"].dc = 0.25;
  mezzik.add(u"ai2");
  mezzik.set(attribute::inputMaximum, 0.3);
  mezzik.set(attribute::inputMinimum, -0.3);
  mezzik.setTiming(attribute::sampleTimingType, value::onDemand);
  // The limits of 0.3 V select the range of 0.316 V, whose code is 0.0316 times that of 10 V,
  // about 0.02 microvolts.
  EXPECT_NEAR(mezzik.read(1)[0][0], 0.25, kCode * 0.0316);
}

TEST(Mezzik, ExcitesAccelerometers) {
  tMezzik mezzik;
  mezzik.module->bench.terminals[u"ai1"] = {.dc = 9, .amplitude = 0.5, .frequency = 1000};  // signal on its supply
  mezzik.add(u"ai1");
  // AC coupling takes away the 9 V of the supply, so that only the tone is expected below.
  mezzik.excite(0.004, value::ac);
  mezzik.setClock(51200, 512);
  const auto volts = mezzik.read(512)[0];
  for (u32 i = 0; i < 512; ++i)
    ASSERT_NEAR(volts[i], 0.5 * std::sin(2 * std::numbers::pi * 1000 * i / 51200), 1e-4) << i;

  // No current has a code of its own, 3 and not 0.
  for (const auto& [amperes, code] : {std::pair{0.01, 1}, {0.02, 2}, {0.0, 3}}) {
    mezzik.task->stop(mezzik.status);
    mezzik.excite(amperes, value::ac);
    // The samples do not matter here. Reading makes the task commit, and with that the record
    // carries the new current.
    mezzik.read(2);
    EXPECT_EQ(mezzik.getConfig().channels.at(0).excitation, code);
  }
}

TEST(Mezzik, RecordTellsHowToConvert) {
  tLoaded<nOSTRA100::tMezzikCalibrationLoader> factory("PXIe-R572");
  // Index 2 is the range of 10 V in these constants, as the record below confirms. It is not the
  // index that this range has in the kRanges of the calibration tests.
  factory.loader.setAIGainConstant(kSelf, 1, 2, 8400000, factory.status);
  factory.loader.setAIOffsetConstant(kSelf, 1, 2, -17, factory.status);
  factory.loader.setVCXOCalDacValue(kSelf, 2300, factory.status);
  factory.store();

  tMezzik mezzik;
  mezzik.module->memory = factory.device->memory;
  // Added in reverse on purpose: the entries of the record keep the order of adding, so ai3 is
  // entry 0 and ai1 entry 1.
  mezzik.add(u"ai3");
  mezzik.add(u"ai1");
  mezzik.set(attribute::inputTerminalConfiguration, value::differential);
  mezzik.set(attribute::coupling, value::ac);
  mezzik.setClock(1000, 10);
  mezzik.read(10);
  const auto config = mezzik.getConfig();
  // The mask goes by input number whatever the order: bits 1 and 3 make 2 + 8 = 10.
  EXPECT_EQ(config.header.channelMask, 10u);
  EXPECT_EQ(config.header.acquisition, 10u);
  ASSERT_EQ(config.channels.size(), 2u);
  const tInterval range{{-10, 0, unit::volts}, {10, 0, unit::volts}};
  EXPECT_EQ(config.channels[1], (tEntry{1, 3, 0, 1, 1, range, 8400000, -17}));
  // No constants were written for ai3, so it keeps the neutral gain of 2^23 and no offset. Against
  // that, the 8400000 of ai1 corrects by 0.14 %.
  EXPECT_EQ(config.channels[0], (tEntry{3, 3, 0, 1, 1, range, 8388608, 0}));
  EXPECT_EQ(config.groups.at(1).key, 1u);
  // The clock's code is no matter of the channels and travels in the record of the timing engine.
  EXPECT_EQ(mezzik.getRecord<nOSTRA100::tDSATimingEngineSettings>("MezzikDSATimingEngine").timing.resampling[8], 2300u);

  mezzik.task->stop(mezzik.status);
  mezzik.set(attribute::bypassCalibration, 1u);
  mezzik.read(10);
  // Bypassing puts the neutral gain in place of 8400000, although the constants are still in the
  // memory.
  EXPECT_EQ(mezzik.getConfig().channels.at(1).gain, 8388608u);
}

TEST(Mezzik, ConstantsCorrectTheFrontEnd) {
  const tFrontEndError error;
  tLoaded<nOSTRA100::tMezzikCalibrationLoader> factory("PXIe-R572");
  factory.loader.setAIGainConstant(kSelf, 1, 2, error.getGainWord(), factory.status);
  factory.loader.setAIOffsetConstant(kSelf, 1, 2, error.getOffsetWord(kCode), factory.status);
  factory.store();

  tMezzik mezzik;
  mezzik.module->memory = factory.device->memory;
  // Both inputs get the same error, but only ai1 has constants for it. So ai2 shows what comes out
  // uncorrected.
  for (const auto* input : {u"ai1", u"ai2"}) {
    mezzik.module->bench.errors[{input, 10}] = {error.gain, error.offset};
    mezzik.module->bench.terminals[input].dc = 8;
  }
  mezzik.add(u"ai1:2");
  const auto expect = [&](f64 first, f64 second) {
    const auto volts = mezzik.read(1);
    EXPECT_NEAR(volts[0][0], first, 2e-6);
    EXPECT_NEAR(volts[1][0], second, 2e-6);
    mezzik.task->stop(mezzik.status);
  };
  expect(8, error.of(8));
  // The constants were written to the self-calibration area only. With the external one, ai1 is as
  // wrong as ai2.
  mezzik.set(attribute::calibrationArea, kExternal);  // of before
  expect(error.of(8), error.of(8));
  mezzik.set(attribute::calibrationArea, kSelf);
  mezzik.set(attribute::bypassCalibration, 1u);
  expect(error.of(8), error.of(8));
}

TEST(Mezzik, TellsWhichSensorsAreOpen) {
  tMezzik mezzik;
  mezzik.add(u"ai0:2");
  mezzik.excite(0.004, value::ac);
  // Only ai1 loses its current. The other two keep the 4 mA of the line above.
  mezzik.set(attribute::excitationValue, 0.0, {mezzik.module->getName() + u"/ai1"});
  mezzik.task->commit(mezzik.status);
  // The answer is a mask of inputs: 6 is bits 1 and 2, so ai1 and ai2 have the condition.
  for (const u32 flag : {8564, 10726, 10761, 12417}) mezzik.module->answers[flag] = 6;
  EXPECT_EQ(mezzik.getFlagged(8564, 8565), "ai1 ai2");
  EXPECT_EQ(mezzik.getFlagged(12417, 12418), "ai1 ai2");
  EXPECT_EQ(mezzik.getFlagged(10726, 10727), "ai2");  // ai1 feeds no sensor
  EXPECT_EQ(mezzik.getFlagged(10761, 10762), "ai2");

  mezzik.set(attribute::coupling, value::dc, {mezzik.module->getName() + u"/ai0"});
  mezzik.task->commit(mezzik.status);
  // One channel with DC coupling makes this list unavailable for the whole task, even though the
  // bit of ai0 is not set. The list below does not depend on coupling.
  EXPECT_EQ(mezzik.getFlagged(10761, 10762), reported(code::attributeNotAvailable));
  EXPECT_EQ(mezzik.getFlagged(10726, 10727), "ai2");
}

TEST(Mezzik, ChannelsShareTheSignalsInside) {
  tMezzik mezzik;
  mezzik.add(u"ai0:2");
  const auto connect = [&](const Wide& channel, const Name& signal) {
    mezzik.set(attribute::inputSource, signal, {mezzik.module->getName() + u"/" + channel});
  };
  // The two names differ only in the case of one letter and must count as the same signal, or the
  // read below would be refused.
  connect(u"ai1", u"_5Vref_vs_aignd");
  connect(u"ai2", u"_5vref_vs_aignd");
  EXPECT_NEAR(mezzik.read(1)[2][0], 5, kCode);
  // ai1 is still on the 5 V, so the channels now ask for two different signals inside. ai0 stays
  // at its terminal and disturbs neither.
  connect(u"ai2", u"_aignd_vs_aignd");
  // Only the code at the start of the report is compared.
  EXPECT_EQ(mezzik.verify().substr(0, 7), reported(code::settingsDiffer));
}

TEST(Mezzik, HasNoSinglePoints) {
  tMezzik mezzik;
  mezzik.add(u"ai0");
  Status refused;
  // Refused at the moment of setting. The task need not be committed for it.
  setTimingAttribute(*mezzik.task, attribute::sampleMode, value::hardwareTimedSinglePoint, refused);
  EXPECT_EQ(refused.code, code::valueOutOfRange);
}
