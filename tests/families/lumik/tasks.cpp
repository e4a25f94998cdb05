// Measurements with the 32 filtered inputs.
#include <cmath>
#include <numbers>

#include "families/lumik/calibrationLoader.h"
#include "families/lumik/settings.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "qxmior/settings/input.h"
#include "tests/families/loader.h"
#include "tests/families/measurement.h"
#include "tests/qxmior/accessories/images.h"

namespace {
// A measurement on one of these modules, with a terminal block if connect() is called. Tests look
// at both ends: the samples the host returns and the settings record the module received.
struct tLumik : tMeasurement {
  explicit tLumik(std::string_view model = "PXIe-R815") : tMeasurement(model) {}
  // The host goes first; the base destructor then destroys the task and unplugs the module.
  ~tLumik() { host.reset(); }
  // Call it before the task is verified or read, since the cold junction is refused without the
  // block. The accessory is set before the host is made, and the host is kept for the life of the
  // fixture.
  void connect(u16 product, std::string_view family) {
    const std::array blocks{scalingList(32, Bytes(32 * 3))};  // an entry for each input, without a scale
    module->setAccessory(modules::accessoryImage(1, product, 5, "TB", family, blocks));
    host = std::make_unique<nQXMRL120::tDeviceHost>(module->getGUID(), status);
    ASSERT_EQ(describe(status), "0");
  }
  auto getSettings() { return getRecord<nOSTRA100::tLumikChannelConfigSettings>("LumikChannelInterface"); }
  std::unique_ptr<nQXMRL120::tDeviceHost> host;
};
}  // namespace

TEST(Lumik, EveryModelReadsVoltagesAtItsRates) {
  const struct {
    std::string_view model;
    f64 lowest, highest, volts;
  } cases[] = {
      {"PXIe-R814", 1, 5000, 8}, {"PXIe-R815", 1, 51200, 8}, {"PXIe-R816", 1, 5000, 40}, {"PXIe-R817", 1, 51200, 40}};
  for (const auto& [model, lowest, highest, amplitude] : cases) {
    for (const f64 rate : {lowest, highest}) {
      SCOPED_TRACE(std::string(model) + " " + std::to_string(rate));
      tLumik lumik(model);
      // One period is 50 samples at any rate, so 60 samples show a full period and the start of
      // the next. At 51200 samples a second this is 1024 Hz.
      const f64 frequency = rate / 50;
      lumik.module->bench.terminals[u"ai0"].dc = -2.5;
      lumik.module->bench.terminals[u"ai31"] = {.amplitude = amplitude, .frequency = frequency};
      lumik.add(u"ai0:31");
      lumik.setClock(rate, 60);
      const auto volts = lumik.read(60);
      for (u32 i = 0; i < 60; ++i) {
        ASSERT_NEAR(volts[0][i], -2.5, 1e-4);
        // The sine starts at phase 0 with sample 0, so a delay left in by the filters would show
        // as a shift.
        ASSERT_NEAR(volts[31][i], amplitude * std::sin(2 * std::numbers::pi * i / 50), 1e-4 * amplitude) << i;
      }
    }
  }
}

TEST(Lumik, ReadsSinglePointsAndCurrents) {
  tLumik lumik;
  lumik.module->bench.terminals[u"ai2"].dc = 0.05;  // on the shunt, whose voltage the host converts
  lumik.add(u"ai2", value::current);
  lumik.setTiming(attribute::sampleTimingType, value::onDemand);
  EXPECT_NEAR(lumik.read(1)[0][0], 0.05, 1e-6);

  tLumik timed;
  timed.module->bench.terminals[u"ai2"].dc = 4;
  timed.add(u"ai2");
  timed.add(u"ai9");
  timed.setClock(100, 10, value::hardwareTimedSinglePoint);
  EXPECT_NEAR(timed.read(1)[0][0], 4, 1e-4);
  const auto record = timed.getSettings();
  EXPECT_EQ(record.config.header.acquisition, 241u);
  ASSERT_EQ(record.config.groups.size(), 1u);
  EXPECT_EQ(record.config.groups[0].key, 9u);
  EXPECT_EQ(record.config.groups[0].highRate, 0u);
  EXPECT_EQ(record.config.groups[0].singlePointDelay, 281442325837u);  // of the filter for 2 kHz
  // Both inputs share one group and one filter entry, but each has a pair of its own.
  EXPECT_EQ(record.groupFilters.at(0).filters.size(), 1u);
  EXPECT_EQ(record.groupPairs.size(), 2u);
  EXPECT_EQ(record.config.channels[0].gain, 8388608u);
}

TEST(Lumik, FiltersTakeWhatTheGainGivesBack) {
  // The delay is what the record carries as the filter's design, and the factor is what the
  // channel's gain is multiplied by. The first case sets no cutoff: no filter, and the gain as it
  // was.
  const struct {
    f64 cutoff;
    u32 delay;
    f64 factor;
  } cases[] = {{0, 0, 1},
               {2, 1318050, 1.029338310317},
               {20, 159270, 1.023259535824},
               {200, 13010, 1.023293987108},
               {1000, 2930, 1.023292988487},
               {2000, 1410, 1.023292988487}};
  for (const auto& [cutoff, delay, factor] : cases) {
    SCOPED_TRACE(cutoff);
    tLumik lumik;
    // Eight inputs fill the first group, so ai8 is alone in a second one, which is marked as high
    // rate.
    lumik.add(u"ai0:8");
    lumik.module->bench.terminals[u"ai8"].dc = 4;
    if (cutoff > 0) lumik.set(attribute::digitalFilterCutoffFrequency, cutoff);
    ASSERT_EQ(lumik.commit(), 0);
    const auto record = lumik.getSettings();
    ASSERT_EQ(record.groupFilters.size(), 2u);  // nine channels
    EXPECT_EQ(record.config.groups.at(1).highRate, 1u);
    EXPECT_EQ(record.groupChannels[1].channels, std::vector<u32>{8});
    EXPECT_EQ(record.groupFilters[0].filters.at(7).design, delay);
    // The product is cut, not rounded: for 2 Hz it is about 8634715.58, and 8634715 is expected.
    EXPECT_EQ(record.config.channels[0].gain, static_cast<u32>(8388608 * factor));
    // The same for each cutoff: it equals the delay of the 2 Hz filter, the longest in the table,
    // and not that of the filter in use.
    EXPECT_EQ(record.maximumFilterDelay, 1318050u);
    // Switching off clears the design, and switching on must bring back the same one without a new
    // cutoff. The loop ends with the filter on, which the reading below needs.
    for (const u32 isOn : {0u, 1u}) {  // the cutoff is still known
      lumik.set(attribute::digitalFilterEnable, isOn);
      ASSERT_EQ(lumik.commit(), 0);
      EXPECT_EQ(lumik.getSettings().groupFilters[0].filters.at(7).design, isOn ? delay : 0u);
    }
    // The raised gain and the filter have to cancel out. With the factor for 20 Hz alone, 4 V
    // would read as about 4.09.
    EXPECT_NEAR(lumik.read(1)[8][0], 4, 2e-4);
  }
}

TEST(Lumik, GainsKeepTheirLowWord) {
  tLoaded<nOSTRA100::tLumikCalibrationLoader> factory("PXIe-R815");
  // Sets both ranges, so the test does not depend on which one the task chooses.
  for (const u16 range : {0, 1}) factory.loader.setAIGainConstant(0xFFFFFFFE, 3, range, factory.status);
  factory.store();
  tLumik lumik;
  // The prepared constants replace the module's memory before the task is committed.
  lumik.module->memory = factory.device->memory;
  lumik.add(u"ai3");
  lumik.set(attribute::digitalFilterCutoffFrequency, 2.0);
  ASSERT_EQ(lumik.commit(), 0);
  // The product, about 4.42e9, is over 2^32, and only its low word, about 126 million, remains.
  // The step through u64 is needed because C++ does not define converting a floating-point value
  // that is too large for u32.
  EXPECT_EQ(lumik.getSettings().config.channels.at(0).gain, u32(u64(0xFFFFFFFE * 1.029338310317)));
}

TEST(Lumik, ColdJunctionNeedsItsTerminalBlock) {
  tLumik bare;
  bare.add(u"_cjtemp", value::builtInThermometer, u"sensor");
  EXPECT_EQ(bare.verify(), reported(code::terminalBlockMismatch, {{report::channel, "sensor"}}));

  tLumik lumik;
  lumik.connect(accessory::tbR814, "PXIe QV 32-chan filtered AI");
  lumik.module->temperature = 31.5;
  lumik.add(u"_cjtemp", value::builtInThermometer, u"sensor");
  lumik.setTiming(attribute::sampleTimingType, value::onDemand);
  EXPECT_EQ(lumik.read(1)[0][0], 31.5 * 16);  // codes of the sensor
  // The timing is changed only after the task is stopped.
  lumik.task->stop(lumik.status);
  lumik.setClock(10, 10);
  // The sensor is the only channel here. Together with other inputs it may be part of a clocked
  // task.
  EXPECT_EQ(lumik.verify(), reported(code::internalChannelNeedsOnDemand, {{report::channel, "sensor"}}));

  tLumik mixed;
  mixed.connect(accessory::tbR814, "PXIe QV 32-chan filtered AI");
  mixed.add(u"ai3");
  mixed.add(u"_cjtemp", value::builtInThermometer);
  mixed.add(u"ai1");
  ASSERT_EQ(mixed.commit(), 0);
  const auto record = mixed.getSettings();
  EXPECT_EQ(record.hasInternalChannel, 1u);
  // The sensor is not in the group but marked by hasInternalChannel. The inputs keep the order in
  // which they were added, not that of their numbers.
  EXPECT_EQ(record.groupChannels.at(0).channels, (std::vector<u32>{3, 1}));
  mixed.module->answers[8564] = 1;  // of ai0, which has the place of the cold junction modulo 32
  // The 0 means that the list is asked for without its flag having been read first, which is
  // refused.
  EXPECT_EQ(mixed.getFlagged(0, 8565), reported(code::flagNotRead));
  mixed.module->answers[8564] = 8;
  // The bits stand for input numbers, not places in the task: 8 is bit 3, so it is ai3, although
  // that was added first.
  EXPECT_EQ(mixed.getFlagged(8564, 8565), "ai3");
}

TEST(Lumik, ColdJunctionIsWaitedForAsTheUserWants) {
  for (const auto& [mode, code] : {std::pair{value::poll, 1}, {value::yield, 2}}) {
    tLumik lumik;
    lumik.connect(accessory::tbR814, "PXIe QV 32-chan filtered AI");
    lumik.add(u"_cjtemp", value::builtInThermometer);
    auto* waitMode = lumik.getDeviceExpert().getAttribute(attribute::inputWaitMode, lumik.status);
    // Has to be set before the read, which sends the record checked below.
    dynamic_cast<nQXMEL200::tAttribute<i32>&>(*waitMode).setValueAndCommit(nQXMEL200::kUser, mode, lumik.status);
    lumik.read(1);
    EXPECT_EQ(lumik.getRecord<nOSTRA100::tInputImmediateTransferSettings>("LumikCJC").transfer.waitMode, code);
  }
}

TEST(Lumik, ThermocouplesComeWithTheirColdJunction) {
  for (const std::string_view model : {"PXIe-R814", "PXIe-R815"}) {
    for (const f64 rate : {0, 1, 5000}) {  // 0: on demand
      SCOPED_TRACE(rate);
      tLumik lumik(model);
      lumik.connect(accessory::tbR814, "PXIe QV 32-chan filtered AI");
      lumik.module->temperature = 31.5;
      // The whole map is replaced, so only these two inputs have a signal.
      lumik.module->bench.terminals = {{u"ai3", {.dc = 0.0123}}, {u"ai30", {.dc = -0.0045}}};
      lumik.add(u"ai3", value::thermocouple);
      lumik.add(u"_cjtemp", value::builtInThermometer);
      lumik.add(u"ai30", value::thermocouple);
      // Only ai3 gets this limit, so the two thermocouples do not share their settings.
      lumik.set(attribute::inputMaximum, 0.08, {lumik.module->getName() + u"/ai3"});
      if (rate > 0) lumik.setClock(rate, 10);
      const auto samples = lumik.read(1);
      // The samples are the voltages on the terminals, not temperatures, and stay in the order of
      // adding, with the sensor between the two inputs.
      EXPECT_NEAR(samples[0][0], 0.0123, 1e-6);
      EXPECT_EQ(samples[1][0], 31.5 * 16);  // codes of the sensor
      EXPECT_NEAR(samples[2][0], -0.0045, 1e-6);
    }
  }
}
