// What a device answers when it is asked for an attribute.
#include "qxmiorlp/attributeReflector.h"

#include <gtest/gtest.h>

#include "platform/qxmdbgu/description.h"
#include "qxmiorlp/frontEndRanges.h"

namespace nOSTRALP100 {
namespace {
using nQXAVL100::tAnyValue;
using nQXAVL100::tValueData;
using Codes = std::vector<i32>;
using Numbers = std::vector<f64>;

constexpr Guid kDevice{1, 2};

struct tOneAccessory : nOSTRA100::iAccessoryRetriever {
  const tAccessory* accessory = nullptr;
  const tAccessory* retrieveAccessory(Status&) override { return accessory; }
};

struct DeviceAttributes : testing::Test {
  tOneAccessory connected;
  Status status, dropped;

  tValueData get(const tDeviceCaps* caps, u32 id, std::u16string_view channel = {}) {
    nOSTRA100::tAttributeReflector reflector;
    reflector.initialize(caps, kDevice, &connected);
    tAnyValue value;
    status.clear();
    reflector.getAttribute(id, channel, value, status);
    return value.getData();
  }
  tValueData get(text model, u32 id, std::u16string_view channel = {}) {
    Status found;
    return get(tCapsList::findCapsByName(model, found), id, channel);
  }
  void expectNotSupported(text what) {
    EXPECT_EQ(status.code, code::attributeNotSupported) << what;
    ASSERT_NE(status.getDescription(), nullptr) << what;
    const auto& items = dynamic_cast<const nQXMDBG100::tStatus2Description&>(*status.getDescription()).getEntries();
    ASSERT_EQ(items.size(), 2u) << what;
    EXPECT_EQ(items[0].number, report::device);
    EXPECT_TRUE(items[0].value->isEqual(nQXMDBG100::tGUIDReportable(kDevice, dropped), dropped));
    EXPECT_EQ(items[1].number, report::attribute);
  }
};

// Whatever a host asks, it gets a value or the one error for attributes that the device does not have.
TEST_F(DeviceAttributes, AreAnsweredOrRefusedByEachModel) {
  constexpr i32 ranges[][2] = {{9016, 9047}, {10628, 10774}, {12240, 12561}};
  for (const tDeviceCaps* caps : tCapsList::all()) {
    const wtext channel =
        caps->connector.inputs.empty() ? caps->connector.outputs[0].name : caps->connector.inputs[0].name;
    for (const auto& [first, last] : ranges) {
      for (i32 id = first; id <= last; ++id) {
        const tValueData value = get(caps, id, channel);
        if (status.code == 0) {
          EXPECT_NE(value.index(), 0u) << caps->model << ' ' << id;
        } else if (status.getDescription()) {
          expectNotSupported(caps->model);
        } else {  // an output's attribute, asked with the name of an input
          EXPECT_TRUE(caps->input && caps->output) << caps->model << ' ' << id;
        }
      }
    }
    get(caps, attribute::deviceTimebaseRate);
    EXPECT_EQ(status.code, 0) << caps->model;
    get(caps, attribute::inputConverterResolution);
    EXPECT_EQ(status.isNotFatal(), caps->input.has_value()) << caps->model;
    get(caps, attribute::outputConverterResolution);
    EXPECT_EQ(status.isNotFatal(), caps->output.has_value()) << caps->model;
  }
  get(nullptr, 10629);
  expectNotSupported("without a record");
}

TEST_F(DeviceAttributes, HaveTheValuesOfTheRecord) {
  const struct {
    text model;
    u32 id;
    std::u16string_view channel;
    tValueData value;
  } cases[] = {
      {"PXIe-R812", attribute::maximumInputRate, u"", 250000.0},
      {"PXIe-R821", attribute::maximumInputRate, u"", 2000000.0},
      {"PXIe-R821", 10637, u"", 400000.0},
      {"PXIe-R815", attribute::maximumInputRate, u"", 51200.0},
      {"PXIe-R815", attribute::minimumInputRate, u"", 1.0},
      {"PXIe-R812", attribute::minimumInputRate, u"", 100e6 / 4294967295.0},
      {"PXIe-R815", attribute::inputTerminalConfigurations, u"AI3",
       Codes{value::nonReferencedSingleEnded, value::differential}},
      {"PXIe-R869", attribute::inputRangeHighEnds, u"ai0", Numbers{80 * 0.001}},
      {"PXIe-R869", attribute::inputRangeLowEnds, u"_CJTemp7", Numbers{0}},
      {"PXIe-R857", attribute::inputRangeHighEnds, u"ai0", Numbers{}},
      {"PXIe-R812", attribute::inputVoltageRanges, u"", Numbers{-1, 1, -2, 2, -5, 5, -10, 10}},
      {"PXIe-R872", attribute::inputResistanceRanges, u"", Numbers{0, 400}},
      {"PXIe-R853", attribute::inputExcitedVoltageRanges, u"",
       Numbers{-100 * 0.001, 100 * 0.001, -200 * 0.001, 200 * 0.001, -0.5, 0.5, -10, 10}},
      {"PXIe-R845", attribute::inputBridgeRanges, u"", Numbers{-100 * 0.001, 100 * 0.001}},
      {"PXIe-R594", attribute::inputChargeRanges, u"", Numbers{-1e-9, 1e-9, -2e-9, 2e-9, -10e-9, 10e-9, -20e-9, 20e-9}},
      {"PXIe-R845", attribute::inputCouplings, u"", Codes{value::dc, value::ground}},
      {"PXIe-R594", attribute::excitationVoltages, u"", Numbers{0, 10, 25}},
      {"PXIe-R872", attribute::excitationCurrents, u"", Numbers{900 * 1e-6}},
      {"PXIe-R814", attribute::digitalFilterCutoffFrequencies, u"", Numbers{2, 20, 100, 200, 500, 1000, 2000, 3000}},
      {"PXIe-R846", attribute::internalInputs, u"", std::vector<Wide>{u"_external_channel", u"_aignd_vs_aignd"}},
      {"PXIe-R571", attribute::inputSampleModes, u"", Codes{value::finite, value::continuous}},
      {"PXIe-R838", attribute::outputVoltageRanges, u"", Numbers{-16, 16}},
      {"PXIe-R838", attribute::outputCurrentRanges, u"", Numbers{-0.02, 0.02}},
      {"PXIe-R838", attribute::maximumOutputRate, u"", 250000.0},
      {"PXIe-R571", attribute::maximumOutputRate, u"", 51200.0},
      {"PXIe-R838", attribute::outputTerminalConfigurations, u"ao7", Codes{value::referencedSingleEnded}},
      {"PXIe-R838", attribute::outputSampleModes, u"",
       Codes{value::finite, value::continuous, value::hardwareTimedSinglePoint}},
      {"PXIe-R574", attribute::outputSampleModes, u"", Codes{value::finite, value::continuous}},
      {"PXIe-R574", attribute::outputTerminalConfigurations, u"ao1",
       Codes{value::differential, value::pseudoDifferential}},
      {"PXIe-R838", attribute::powerUpOutputBehaviors, u"ao0", Codes{value::voltage, value::current, value::off}},
  };
  for (const auto& [model, id, channel, value] : cases) {
    EXPECT_EQ(get(model, id, channel), value) << model << ' ' << id;
    EXPECT_EQ(status.code, 0) << model << ' ' << id;
  }

  const auto gains = std::get<Numbers>(get("PXIe-R573", attribute::inputGains));
  EXPECT_NEAR(gains.front(), 30.0, 0.01);
  EXPECT_EQ(gains[3], 0);
  EXPECT_NEAR(std::get<Numbers>(get("PXIe-R571", attribute::outputGains)).front(), -37.0, 0.02);
}

TEST_F(DeviceAttributes, OfPartsThatAModuleLacks) {
  const std::pair<text, i32> cases[] = {{"PXIe-R812", attribute::excitationVoltages},
                                        {"PXIe-R845", attribute::excitationCurrents},
                                        {"PXIe-R812", attribute::inputGains},
                                        {"PXIe-R838", attribute::outputGains},
                                        {"PXIe-R571", attribute::outputCurrentRanges}};
  for (const auto& [model, id] : cases) {
    SCOPED_TRACE(id);
    get(model, static_cast<u32>(id));
    expectNotSupported(model);
  }
}

TEST_F(DeviceAttributes, OfAChannelThatDoesNotExist) {
  get("PXIe-R812", attribute::inputRangeHighEnds, u"ai8");
  EXPECT_EQ(status.code, code::attributeNotSupported);
  EXPECT_EQ(status.getLine(), 1712u);
  get("PXIe-R838", attribute::powerUpOutputBehaviors, u"ao8");
  EXPECT_EQ(status.getLine(), 1736u);
}

TEST_F(DeviceAttributes, BridgeResistancesComeWithTheAccessory) {
  const struct {
    wtext accessory;
    Numbers values;
  } cases[] = {{u"TB-R853", {120}}, {u"TB-R853C", {1000}}, {u"RM-R853_B", {120, 350, 1000}}, {u"RM-R814", {}}};
  for (const auto& [accessory, values] : cases) {
    connected.accessory = &lookupAccessoryByProductType(accessory);
    EXPECT_EQ(get("PXIe-R853", attribute::accessoryBridgeResistances), tValueData(values));
  }
  connected.accessory = nullptr;
  EXPECT_EQ(get("PXIe-R853", attribute::accessoryBridgeResistances), tValueData(Numbers()));
  get("PXIe-R845", attribute::accessoryBridgeResistances);
  expectNotSupported("bridges of its own");
}

TEST(FrontEndRanges, AreSortedAndCutToTheLimits) {
  const auto range = [](i32 low, i32 high, i16 exponent, i16 unit) {
    return tRange{{{low, exponent, unit}, {high, exponent, unit}}};
  };
  const tRange ranges[] = {range(-10, 10, 0, unit::volts), range(0, 5, 0, unit::volts),
                           range(-100, 100, -3, unit::volts), range(-25, 25, 0, unit::amperes),
                           range(-1, 1, 0, unit::volts)};
  const tChannelCaps inputs[] = {{.name = u"ai0", .hardware = 0}, {.name = u"ai1", .hardware = 1}};
  const tConstraintRule rules[] = {
      {.kind = eRule::hardwareExcludes, .target = 4, .match = 0}};  // only ai1 has the last one
  const tDeviceCaps caps{.connector = {.inputs = inputs},
                         .input = {{.frontEnd = {.ranges = ranges, .rules = rules, .current = {{50, 0.02, -0.02}}}}}};
  Status status;
  EXPECT_EQ(listFrontEndRanges(caps, 0, unit::volts, status),
            (Numbers{0, 5, -100 * 0.001, 100 * 0.001, -1, 1, -10, 10}));
  EXPECT_EQ(listFrontEndRanges(caps, 0, unit::amperes, status), (Numbers{-0.02, 0.02}));
  EXPECT_EQ(status.code, 0);
  EXPECT_TRUE(listFrontEndRanges({.connector = {.inputs = inputs}}, 0, unit::volts, status).empty());
  EXPECT_EQ(status.code, code::noFrontEndRules);
}
}  // namespace
}  // namespace nOSTRALP100
