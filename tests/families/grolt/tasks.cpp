// Measurements with the eight inputs for bridges.
#include <cmath>
#include <numbers>

#include "families/grolt/calibrationLoader.h"
#include "families/grolt/settings.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "tests/families/loader.h"
#include "tests/families/measurement.h"
#include "tests/qxmior/accessories/images.h"

namespace {
// Measures with the bridge module, with or without a terminal block. A block has to be connected
// before channels are added and committed, because the defaults for resistors and the accepted
// values follow from it.
struct tGrolt : tMeasurement {
  tGrolt() : tMeasurement("PXIe-R853") {}
  // The host was built with the status of the base class, so it goes while the base still exists.
  ~tGrolt() { host.reset(); }
  // The accessory is in place before the host is created for the module. A failed assertion leaves
  // this function but not the test that called it.
  void connect(u16 product) {
    module->setAccessory(modules::accessoryImage(1, product, 5, "TB", "PXIe QV 8-chan universal bridge", {}));
    host = std::make_unique<nQXMRL120::tDeviceHost>(module->getGUID(), status);
    ASSERT_EQ(describe(status), "0");
  }
  void addBridge(const Wide& channel, i32 configuration, f64 excitation = 2.5, i32 sensor = value::bridge) {
    add(channel, sensor);
    set(attribute::bridgeConfiguration, configuration);
    set(attribute::excitationSource, value::internal);
    set(attribute::excitationValue, excitation);
  }
  auto getEntry() {
    return getRecord<nOSTRA100::tGroltChannelConfigSettings>("GroltChannelConfig").config.channels.at(0);
  }
  std::unique_ptr<nQXMRL120::tDeviceHost> host;
};
}  // namespace

TEST(Grolt, ReadsVoltagesAtAllRates) {
  for (const f64 rate : {1.0, 1000.0, 25600.0}) {
    SCOPED_TRACE(rate);
    tGrolt grolt;
    grolt.module->bench.terminals[u"ai0"].dc = -2.5;
    // A period takes 50 samples at every rate, so the expected sine below needs no rate.
    grolt.module->bench.terminals[u"ai7"] = {.amplitude = 4, .frequency = rate / 50};
    grolt.add(u"ai0:7");
    grolt.setClock(rate, 60);
    const auto volts = grolt.read(60);
    for (u32 i = 0; i < 60; ++i) {
      ASSERT_NEAR(volts[0][i], -2.5, 1e-5);
      ASSERT_NEAR(volts[7][i], 4 * std::sin(2 * std::numbers::pi * i / 50), 2e-4) << i;
    }
  }
}

TEST(Grolt, ReadsBridges) {
  for (const f64 excitation : {0.625, 1.0, 1.5, 2.0, 2.5, 2.75, 3.3, 5.0, 7.5, 10.0}) {
    SCOPED_TRACE(excitation);
    tGrolt grolt;
    // The bench holds volts and the reading is volts per volt: at 10 V, 0.04 V has to read as
    // 0.004.
    grolt.module->bench.terminals[u"ai1"].dc = 0.004 * excitation;
    grolt.addBridge(u"ai1", value::fullBridge, excitation);
    grolt.setClock(1000, 10);
    EXPECT_NEAR(grolt.read(10)[0][9], 0.004, 1e-7);  // volts per volt
    const auto entry = grolt.getEntry();
    EXPECT_EQ(entry.isVoltage, 0);
    EXPECT_EQ(entry.bridgeMode, 0);
    EXPECT_GT(entry.excitation, 0u);
  }
}

// Through the smart terminal block, with the module's own excitation and the constants that belong to it.
TEST(Grolt, ReadsStrainGauges) {
  constexpr f64 ratio = 0.004, excitation = 5;  // volts
  // Setting 7 is the place of 5 V among the ten excitations, and range 3 is the 1 V range on which
  // the bench error below is put.
  constexpr u16 widest = 3, highExcitation = 0, setting = 7;
  using enum nOSTRA100::tGroltEEPROMCalArea;
  tLoaded<nOSTRA100::tGroltCalibrationLoader> factory("PXIe-R853");
  // The constant takes back a gain of 1.02: 2^23 / 1.02 is 8224125 once the fraction is cut off.
  // If the driver took the constant of another setting, the reading would be 2 percent off.
  factory.loader.setAIGainConstant(static_cast<u32>(0x1p23 / 1.02), bridge, 6, widest, highExcitation, setting,
                                   factory.status);
  factory.store();
  const struct {
    // A rate of 0 means that no clock is set and the task reads on demand.
    f64 rate;
    i32 mode = value::finite;
  } clocks[] = {{0}, {1}, {25600}, {100, value::hardwareTimedSinglePoint}};
  for (const i32 sensor : {value::strainGauge, value::voltageWithExcitation, value::bridge}) {
    for (const i32 configuration : {value::fullBridge, value::halfBridge, value::quarterBridge}) {
      for (const auto& [rate, mode] : clocks) {
        SCOPED_TRACE(testing::Message() << sensor << ' ' << configuration << ' ' << rate);
        tGrolt grolt;
        // Each task gets a copy of the prepared memory before its first commit, so the constants
        // are there when they are loaded.
        grolt.module->memory = factory.device->memory;
        grolt.module->bench.errors[{u"ai6", 1}] = {.gain = 0.02};
        grolt.module->bench.terminals[u"ai6"].dc = ratio * excitation;
        grolt.connect(accessory::rmR853B);
        grolt.addBridge(u"ai6", configuration, excitation, sensor);
        if (rate > 0) grolt.setClock(rate, 10, mode);
        EXPECT_NEAR(grolt.read(1)[0][0], ratio, 2e-7);
      }
    }
  }
}

TEST(Grolt, TellsWhichInputsAreOverloaded) {
  tGrolt grolt;
  grolt.add(u"ai0:2");
  ASSERT_EQ(grolt.commit(), 0);
  // One bit per input: 5 is 101 in binary, which names ai0 and ai2.
  grolt.module->answers[8564] = 5;
  EXPECT_EQ(grolt.getFlagged(8564, 8565), "ai0 ai2");
}

TEST(Grolt, SinglePointsHaveAFilter) {
  tGrolt grolt;
  grolt.module->bench.terminals[u"ai2"].dc = 3;
  grolt.add(u"ai2");
  grolt.setClock(100, 10, value::hardwareTimedSinglePoint);
  EXPECT_NEAR(grolt.read(1)[0][0], 3, 1e-5);
  const auto record = grolt.getRecord<nOSTRA100::tGroltChannelConfigSettings>("GroltChannelConfig");
  EXPECT_EQ(record.config.header.acquisition, 2u);
  EXPECT_EQ(record.config.groups.at(0).key, 1u);
  EXPECT_EQ(record.config.groups[0].singlePointDelay, 281432455066u);
  EXPECT_EQ(record.config.groups[0].highRate, 0u);
  EXPECT_EQ(record.filters.at(0).enable, 1u);
  EXPECT_EQ(record.filters[0].firstWords, (std::vector<u32>{0x809C5A1C, 0x3F6485A0}));

  grolt.task->stop(grolt.status);
  grolt.add(u"ai3");
  // The cutoff is set for ai2 alone, but both channels run through one filter, so ai3 reports 100
  // as well.
  grolt.set(attribute::digitalFilterCutoffFrequency, 100.0, {grolt.module->getName() + u"/ai2"});
  ASSERT_EQ(grolt.verify(), "0");
  EXPECT_EQ(grolt.get<f64>(attribute::digitalFilterCutoffFrequency, 1), 100);  // runs the same filter
  nQXMSAI100::AttributeList found;
  getChannelAttributeList(*grolt.task, attribute::digitalFilterCutoffFrequency, {}, found, grolt.status);
  // The cutoff must go back to its default before the clock leaves the single point mode, since an
  // explicit value is accepted in that mode alone. The task below shows the refusal.
  dynamic_cast<nQXMEL200::tAttribute<f64>&>(*found.at(0)).resetToDefault(grolt.status);
  grolt.setClock(100, 10);
  ASSERT_EQ(grolt.verify(), "0");
  EXPECT_EQ(grolt.get<f64>(attribute::digitalFilterCutoffFrequency, 1), 2000);

  tGrolt buffered;
  buffered.add(u"ai2");
  // The first commit succeeds, so the refusal after it comes from the cutoff and nothing else.
  ASSERT_EQ(buffered.commit(), 0);
  buffered.set(attribute::digitalFilterCutoffFrequency, 100.0);
  EXPECT_EQ(buffered.commit(), code::needsSinglePoint);
}

TEST(Grolt, TerminalBlocksHaveTheirResistors) {
  const struct {
    u32 block;
    f64 resistance, shunt;
  } cases[] = {{accessory::tbR853, 120, 60000}, {accessory::tbR853B, 350, 110000}, {accessory::tbR853C, 1000, 110000}};
  for (const auto& [block, resistance, shunt] : cases) {
    SCOPED_TRACE(block);
    tGrolt grolt;
    grolt.connect(static_cast<u16>(block));
    grolt.add(u"ai0");
    ASSERT_EQ(grolt.commit(), 0);
    EXPECT_EQ(grolt.get<f64>(attribute::bridgeNominalResistance), resistance);
    EXPECT_EQ(grolt.get<f64>(attribute::firstShuntResistance), shunt);
    // 6 percent above the nominal value is outside the tolerance for the measured resistor: for
    // 60000 ohms that is 63600.
    grolt.set(attribute::firstShuntActualResistance, shunt * 1.06);
    EXPECT_EQ(grolt.commit(), code::valueOutOfRange);

    tGrolt bridge;
    bridge.connect(static_cast<u16>(block));
    bridge.addBridge(u"ai0", value::quarterBridge);
    ASSERT_EQ(bridge.commit(), 0);
    EXPECT_EQ(bridge.get<f64>(attribute::bridgeNominalResistance), resistance);
    // A quarter bridge is completed by the resistor in the block, so a value the block doesn't
    // have is refused.
    bridge.set(attribute::bridgeNominalResistance, 240.0);
    EXPECT_EQ(bridge.commit(), code::valueOutOfRange);
    bridge.set(attribute::bridgeConfiguration, value::fullBridge);  // needs no other quarters
    ASSERT_EQ(bridge.commit(), 0);
    // The 240 ohms from the refused commit are still set and become valid with the full bridge.
    EXPECT_EQ(bridge.get<f64>(attribute::bridgeNominalResistance), 240);
  }
}

TEST(Grolt, SmartTerminalBlockIsToldWhichResistors) {
  tGrolt grolt;
  grolt.connect(accessory::rmR853B);
  grolt.addBridge(u"ai3", value::quarterBridge);
  grolt.set(attribute::bridgeNominalResistance, 120.0);
  grolt.set(attribute::shuntCalibrationEnable, 1u);
  ASSERT_EQ(grolt.commit(), 0);
  // The order is excitation source, first shunt, second shunt, nominal resistance and channel. The
  // record is fetched on each call, so it shows the latest commit.
  const auto told = [&] {
    const auto r = grolt.getRecord<nOSTRA100::tGroltAccessoryConfigurationSettings>("GroltAccessorySupervisor");
    return std::vector<u32>{r.excitationSource.value, r.firstShunt.value, r.secondShunt.value,
                            r.nominalResistance.value, r.channel};
  };
  EXPECT_EQ(told(), (std::vector<u32>{0, 0, 2, 1, 3}));  // a quarter bridge is shunted at its completion
  EXPECT_EQ(grolt.get<i32>(attribute::shuntCalibrationSelect), value::secondShunt);
  EXPECT_EQ(grolt.get<f64>(attribute::secondShuntResistance), 50000);
  EXPECT_EQ(grolt.getEntry().shuntEnable, 1);
  // With 120 ohms the resistance had code 1 and the second shunt 2; the two larger values move the
  // shunt to 3.
  for (const auto& [ohms, code] : {std::pair{350.0, 2u}, {1000.0, 3u}}) {
    grolt.set(attribute::bridgeNominalResistance, ohms);
    ASSERT_EQ(grolt.commit(), 0);
    EXPECT_EQ(told(), (std::vector<u32>{0, 0, 3, code, 3})) << ohms;
  }
  grolt.set(attribute::bridgeConfiguration, value::halfBridge);
  ASSERT_EQ(grolt.commit(), 0);
  // A half bridge needs no completion, so the resistance code falls to 0, and the shunt moves from
  // the second place to the first.
  EXPECT_EQ(told(), (std::vector<u32>{0, 2, 0, 0, 3}));
  EXPECT_EQ(grolt.get<i32>(attribute::shuntCalibrationSelect), value::firstShunt);
  EXPECT_EQ(grolt.get<f64>(attribute::secondShuntResistance), 100000);
  grolt.set(attribute::bridgeConfiguration, value::quarterBridge);
  grolt.set(attribute::bridgeNominalResistance, 240.0);
  // The smart block completes quarter bridges with 120, 350 or 1000 ohms, as set above; 240 is
  // refused.
  EXPECT_EQ(grolt.commit(), code::valueOutOfRange);
}

TEST(Grolt, CouplingAndSourceGoTogether) {
  tGrolt grolt;
  grolt.add(u"ai0");
  grolt.set(attribute::coupling, value::ground);
  ASSERT_EQ(grolt.commit(), 0);
  // Ground coupling alone already chooses the input's mode in the record. Naming an external
  // source as well contradicts it, and the next commit refuses the pair.
  EXPECT_EQ(grolt.getEntry().bridgeMode, 2);
  grolt.set(attribute::inputSource, Name(u"_external_channel"));
  EXPECT_EQ(grolt.commit(), code::couplingAndSourceConflict);
}
