// Measurements with the inputs of the R573 and R574.
#include <cmath>
#include <numbers>

#include "families/r573/calibrationLoader.h"
#include "families/r573/settings.h"
#include "tests/families/frontEnd.h"
#include "tests/families/loader.h"
#include "tests/families/measurement.h"

namespace {
using tEntry = nOSTRA100::tPXIe_R573AIChannelEntry;
constexpr f64 kCode = 20 / 0x1p27 * 1.25;  // volts, in the range of 10 V

auto getConfig(tMeasurement& r573) {
  return r573.getRecord<nOSTRA100::tPXIe_R573AIChannelConfigSettings>("R573AIChannelConfig").config;
}
}  // namespace

TEST(R573, ReadsVoltagesAndAccelerometers) {
  for (const auto& [model, rate] :
       {std::pair{"PXIe-R573", 100.0}, {"PXIe-R573", 250000.0}, {"PXIe-R574", 100.0}, {"PXIe-R574", 250000.0}}) {
    SCOPED_TRACE(rate);
    tMeasurement r573(model);
    r573.module->bench.terminals[u"ai0"].dc = -2.5;
    r573.module->bench.terminals[u"ai1"] = {.dc = 9, .amplitude = 0.5, .frequency = rate / 50};
    r573.add(u"ai0:1");
    const std::vector<Name> sensor{r573.module->getName() + u"/ai1"};
    r573.set(attribute::inputMeasurementType, value::accelerometer, sensor);
    r573.set(attribute::excitationValue, 0.004, sensor);
    r573.set(attribute::coupling, value::ac, sensor);
    r573.setClock(rate, 50);
    const auto volts = r573.read(50);
    for (u32 i = 0; i < 50; ++i) {
      ASSERT_NEAR(volts[0][i], -2.5, kCode);
      ASSERT_NEAR(volts[1][i], 0.5 * std::sin(2 * std::numbers::pi * i / 50), 1e-3);
    }
    EXPECT_EQ(getConfig(r573).channels.at(1).excitation, 1);
    EXPECT_EQ(getConfig(r573).channels.at(0).excitation, 0);
  }
}

TEST(R573, ReadsItsInnerSignals) {
  constexpr f64 divider = 1.0024;  // of one leg of an output
  const struct {
    Name signal;
    f64 volts;
  } cases[] = {{u"_aignd_vs_aignd", 0},
               {u"_5Vref_vs_aignd", 5},
               {u"_pos10V_vs_aignd", 10},
               {u"_neg10V_vs_aignd", -10},
               {u"_pos1V_vs_aignd", 1},
               {u"_pos316mV_vs_aignd", 0.316},
               {u"_aignd_vs_pos10V", -10},
               {u"_aignd_vs_neg10V", 10},
               {u"_diff_ao0_vs_ao0neg", 2},
               {u"_diff_ao1_vs_ao1neg", -3},
               {u"_ao0_vs_aognd", 1 / divider},
               {u"_ao1_vs_aognd", -1.5 / divider},
               {u"_ao0neg_vs_aognd", -1 / divider},
               {u"_ao1neg_vs_aognd", 1.5 / divider}};
  tMeasurement r573("PXIe-R573");
  r573.module->bench.levels = {{u"ao0", 2}, {u"ao1", -3}};
  r573.add(u"ai0");
  r573.set(attribute::inputMaximum, 30.0);
  for (const auto& [signal, volts] : cases) {
    r573.set(attribute::inputSource, signal);
    EXPECT_NEAR(r573.read(1)[0][0], volts, 1e-4) << std::string(signal.begin(), signal.end());
  }
}

TEST(R573, ConstantsDependOnTerminalsAndCoupling) {
  tLoaded<nOSTRA100::tPXIe_R573CalibrationLoader> factory("PXIe-R573");
  const auto [pseudo, differential] = std::pair(1, 0);
  factory.loader.setAIGainConstant(kSelf, 1, 2, pseudo, 8400000, factory.status);
  factory.loader.setAIOffsetConstant(kSelf, 1, 2, pseudo, value::ac, -17, factory.status);
  factory.loader.setAIOffsetConstant(kSelf, 1, 2, differential, value::dc, 18, factory.status);
  factory.store();

  tMeasurement r573("PXIe-R573");
  r573.module->memory = factory.device->memory;
  r573.add(u"ai1");
  r573.set(attribute::coupling, value::ac);
  r573.read(1);
  const tInterval range{{-10, 0, unit::volts}, {10, 0, unit::volts}};
  EXPECT_EQ(getConfig(r573).channels.at(0), (tEntry{1, 0, 1, 1, 1, range, 8400000, -17}));
  r573.task->stop(r573.status);
  r573.set(attribute::coupling, value::dc);
  r573.set(attribute::inputTerminalConfiguration, value::differential);
  r573.read(1);
  EXPECT_EQ(getConfig(r573).channels.at(0), (tEntry{1, 0, 0, 1, 0, range, 8388608, 18}));
}

TEST(R573, ConstantsCorrectTheFrontEnd) {
  const tFrontEndError error;
  tLoaded<nOSTRA100::tPXIe_R573CalibrationLoader> factory("PXIe-R573");
  factory.loader.setAIGainConstant(kExternal, 0, 2, 1, error.getGainWord(), factory.status);
  factory.loader.setAIOffsetConstant(kExternal, 0, 2, 1, value::dc, error.getOffsetWord(kCode), factory.status);
  factory.store();

  tMeasurement r573("PXIe-R573");
  r573.module->memory = factory.device->memory;
  r573.module->bench.errors[{u"ai0", 10}] = {error.gain, error.offset};
  r573.module->bench.terminals[u"ai0"].dc = -8;
  r573.add(u"ai0");
  EXPECT_NEAR(r573.read(1)[0][0], error.of(-8), 2e-6);
  r573.task->stop(r573.status);
  r573.set(attribute::calibrationArea, kExternal);
  EXPECT_NEAR(r573.read(1)[0][0], -8, 2e-6);
}

TEST(R573, ConditionsOfTheModule) {
  tMeasurement r573("PXIe-R573");
  r573.add(u"ai0:1");
  r573.task->commit(r573.status);
  for (i32 list = 12741; list <= 12747; ++list) {
    SCOPED_TRACE(list);
    EXPECT_EQ(r573.getFlagged(0, list), "");
    r573.module->answers[static_cast<u32>(list)] = 2;
    EXPECT_EQ(r573.getFlagged(0, list), "ai1");
  }
  r573.module->answers[8564] = 1;
  EXPECT_EQ(r573.getFlagged(8564, 8565), "ai0");
}

TEST(R573, InputsAreInsideOrOutsideTogether) {
  tMeasurement r573("PXIe-R573");
  r573.add(u"ai0:1");
  r573.set(attribute::inputSource, Name(u"_5Vref_vs_aignd"), {r573.module->getName() + u"/ai0"});
  EXPECT_EQ(r573.verify().substr(0, 7), reported(code::settingsDiffer));
  r573.set(attribute::inputSource, Name(u"_pos1V_vs_aignd"), {r573.module->getName() + u"/ai1"});
  const auto volts = r573.read(1);
  EXPECT_NEAR(volts[0][0], 5, kCode);
  EXPECT_NEAR(volts[1][0], 1, kCode);
}
