// The records of all models, and the queries on them.
#include "qxmiorlp/deviceCaps.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "platform/module/families.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/record.h"

namespace nOSTRALP100 {
namespace {
constexpr tInterval interval(i32 low, i32 high, i16 exponent = 0, i16 unit = unit::volts) {
  return {{low, exponent, unit}, {high, exponent, unit}};
}

const tDeviceCaps& capsOf(text model) {
  Status status;
  const tDeviceCaps* caps = tCapsList::findCapsByName(model, status);
  EXPECT_EQ(status.code, 0) << model;
  return *caps;
}

TEST(Capabilities, FindEachModuleByNameAndProductId) {
  const auto resolver = [] {
    Status status;
    return createAs<nQXTOLK3R100::iTOLK3CapsResolver>("nOSTRA100::tTOLK3CapsResolver", status);
  }();
  ASSERT_NE(resolver, nullptr);
  for (const modules::tFamily* family : modules::families()) {
    for (const modules::tModel& module : family->models) {
      SCOPED_TRACE(module.name);
      Status status;
      const tDeviceCaps* caps = tCapsList::findCapsByName(module.name, status);
      ASSERT_NE(caps, nullptr);
      EXPECT_EQ(caps->model, module.name);
      EXPECT_EQ(tCapsList::findCapsByProductID(module.productID, status), caps);
      EXPECT_EQ(resolver->findChipCapsByProductID(module.productID, status), caps->chip);
      EXPECT_EQ(resolver->findChipCapsByName(std::string(module.name), status), caps->chip);
      EXPECT_EQ(status.code, 0);
      EXPECT_EQ(caps->firmware.interfaceNumber, module.interfaceNumber);
      EXPECT_EQ(caps->connector.inputs.size(), module.inputs);
      EXPECT_EQ(caps->connector.outputs.size(), module.outputs);
      EXPECT_EQ(caps->input ? caps->input->resolution : 0, module.resolution);
      EXPECT_EQ(caps->input ? caps->input->packedBits : 0, module.packedBits);
    }
  }
  Status status;
  EXPECT_EQ(tCapsList::findCapsByName("pxie-r812", status), nullptr);
  EXPECT_EQ(status.code, code::unknownModel);
  EXPECT_EQ(tCapsList::findCapsByName("PXIe-R812", status), nullptr) << "after an error";
  status.clear();
  EXPECT_EQ(resolver->findChipCapsByProductID(0, status), nullptr);
  EXPECT_EQ(status.code, code::unknownModel);
}

// A new range that nobody calibrates doesn't compile.
TEST(Capabilities, RangesNeedTheirCalibration) {
  tDeviceCaps caps = capsOf("PXIe-R826");
  EXPECT_EQ(findUncalibratedRange(caps), nullptr);
  std::vector<tCalRange> ranges(caps.calibration.ranges.begin(), caps.calibration.ranges.end());
  caps.calibration.ranges = ranges;
  ranges[0].source = {};  // of the widest
  EXPECT_EQ(findUncalibratedRange(caps), nullptr);
  ranges[2].source = {};
  EXPECT_STREQ(findUncalibratedRange(caps), "an input range without duty cycles");
  ranges.pop_back();
  caps.calibration.ranges = std::span(ranges).subspan(1);
  EXPECT_STREQ(findUncalibratedRange(caps), "an input range without calibration limits");
}

// A slip in a record that no single test of a family would notice.
TEST(Capabilities, RecordsAreConsistent) {
  for (const tDeviceCaps* caps : tCapsList::all()) {
    SCOPED_TRACE(std::string(caps->model));
    EXPECT_EQ(caps->timebase.divisors.size(), caps->timebase.names.size());
    EXPECT_TRUE(caps->input || caps->connector.inputs.empty());

    std::set<wtext> names;
    Status status;
    for (const auto& channels :
         {caps->connector.inputs, caps->connector.internals, caps->connector.outputs, caps->connector.counters}) {
      for (const tChannelCaps& channel : channels) {
        EXPECT_TRUE(names.insert(channel.name).second) << testing::PrintToString(Wide(channel.name));
        EXPECT_FALSE(channel.expert.empty()) << testing::PrintToString(Wide(channel.name));
        for (const u8 usage : channel.usages) tConnectorCaps::getUsageType(usage, status);
        for (const u8 terminal : channel.terminals) tConnectorCaps::getTerminalConfiguration(terminal, status);
      }
    }
    EXPECT_EQ(status.code, 0);
    EXPECT_TRUE(std::ranges::is_sorted(caps->connector.pins, std::less(), &tPin::terminal));

    if (!caps->input) continue;
    const tFrontEndCaps& frontEnd = caps->input->frontEnd;
    for (const tConstraintRule& rule : frontEnd.rules) EXPECT_LT(rule.target, frontEnd.ranges.size());
    for (const tRange& range : frontEnd.ranges)
      EXPECT_EQ(findIntervalCodes(frontEnd.ranges, range.interval, status), &range) << &range - frontEnd.ranges.data();
    if (frontEnd.excitation) {
      const auto isAllowed = [&](const tTaggedPhysicalValue* value) {
        return value == &excitation::unset || std::ranges::count(frontEnd.excitation->allowed, value) == 1;
      };
      EXPECT_TRUE(isAllowed(frontEnd.excitation->defaultCurrent));
      EXPECT_TRUE(isAllowed(frontEnd.excitation->defaultVoltage));
      for (const tExcitationRule& rule : frontEnd.excitation->rules)
        EXPECT_TRUE(isAllowed(rule.removes)) << &rule - frontEnd.excitation->rules.data();
    }
  }
}

TEST(Capabilities, ConverterModesByTicksAndNumber) {
  const tAICaps& input = *capsOf("PXIe-R869").input;
  const struct { u32 ticks, code; } cases[] = {{6000000, 5}, {5882352, 5}, {5882351, 6}, {65359, 11}, {65358, 0}};
  for (const auto& [ticks, code] : cases) {
    Status status;
    const tADCMode* mode = input.findEntryAtOrBelow(ticks, status);
    EXPECT_EQ(mode ? mode->code : 0, code) << ticks;
    EXPECT_EQ(status.code, mode ? 0 : code::noConverterEntry) << ticks;
  }

  Status status;
  EXPECT_EQ(input.findLargestEntry(status)->code, 5u);
  EXPECT_EQ(input.findSmallestEntry(status)->code, 11u);
  EXPECT_EQ(input.getEntryByNumber(7, status)->code, 11u);
  EXPECT_EQ(input.getEntryNumber(&input.modes.back(), status), 7u);
  EXPECT_EQ(input.getEntryNumber(nullptr, status), 8u);
  EXPECT_EQ(status.code, 0);
  for (const u32 number : {0u, 8u}) {
    SCOPED_TRACE(number);
    Status beyond;
    EXPECT_EQ(input.getEntryByNumber(number, beyond), nullptr);
    EXPECT_EQ(beyond.code, code::noConverterEntry);
  }
}

TEST(Capabilities, RangeCodesOfEqualIntervals) {
  const list<tRange> ranges = capsOf("PXIe-R812").input->frontEnd.ranges;
  Status status;
  EXPECT_EQ(findIntervalCodes(ranges, interval(-5, 5), status)->code, 1);
  EXPECT_EQ(findIntervalCodes(ranges, interval(-5000, 5000, -3), status)->code, 1);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(findIntervalCodes(ranges, interval(-5, 5, 0, unit::amperes), status), nullptr);
  EXPECT_EQ(status.code, code::internalInconsistency);

  status.clear();
  const list<tCalRange> calibration = capsOf("PXIe-R812").calibration.ranges;
  EXPECT_EQ(tCalRanges::findRange(calibration, interval(-10, 10), status), &calibration[0]);
  EXPECT_EQ(tCalRanges::findRange(calibration, interval(-3, 3), status), nullptr);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(tCalRanges::findRange({}, interval(-10, 10), status), nullptr);
  EXPECT_EQ(status.code, code::notFound);
}

// The upper ends of what a channel may use, in units of the range.
std::vector<double> allowedEnds(const tFrontEndCaps& frontEnd, const tConstraintState& state) {
  Status status;
  std::vector<double> ends;
  for (const tRange* range : constrain(frontEnd.ranges, frontEnd.rules, state, status))
    ends.push_back(range->interval.high.toDouble());
  EXPECT_EQ(status.code, 0);
  return ends;
}

TEST(Constraints, OfEachFamily) {
  const struct {
    text model;
    tConstraintState state;
    std::vector<double> ends;
  } cases[] = {
      {"PXIe-R812", {.accessory = accessory::tbR812C}, {1}},
      {"PXIe-R812", {}, {10, 5, 2, 1}},
      {"PXIe-R826", {.accessory = accessory::tbR812C}, {10, 5, 2, 1}},
      {"PXIe-R869", {.hardware = 55}, {0.08}},
      {"PXIe-R869", {.hardware = 274}, {1.024}},
      {"PXIe-R846", {.excitation = 0}, {0.1, 0.1}},
      {"PXIe-R846", {.excitation = 10}, {0.1}},
      {"PXIe-R853", {.excitation = 5}, {0.1, 0.2, 0.5, 10, 0.04, 0.08, 0.2, 4}},
      {"PXIe-R853", {.excitation = 6}, {0.1, 0.2, 0.5, 10, 0.01, 0.02, 0.05, 1}},
  };
  for (const auto& [model, state, ends] : cases)
    EXPECT_EQ(allowedEnds(capsOf(model).input->frontEnd, state), ends) << model;
}

TEST(Constraints, EachKindOfRule) {
  constexpr tRange ranges[] = {{interval(-1, 1)}, {interval(-2, 2)}, {interval(-3, 3)}};
  constexpr tConstraintState state{.flag = 7,
                                   .selector = 11,
                                   .hardware = 12,
                                   .paired = 13,
                                   .terminal = 14,
                                   .usage = 15,
                                   .excitation = 1ull << 40,
                                   .name = u"_Path",
                                   .accessory = 16};
  const std::vector<double> excluded{1, 3}, required{2}, all{1, 2, 3};
  const struct {
    tConstraintRule rule;
    const std::vector<double>& ends;
  } cases[] = {
      {{.kind = eRule::hardwareExcludes, .match = 12}, excluded},
      {{.kind = eRule::hardwareExcludes, .match = 13}, all},
      {{.kind = eRule::pairedExcludes, .match = 13}, excluded},
      {{.kind = eRule::terminalExcludes, .match = 14}, excluded},
      {{.kind = eRule::hardwareAndTerminalExcludes, .match = 12, .matchB = 14}, excluded},
      {{.kind = eRule::hardwareAndTerminalExcludes, .match = 12, .matchB = 0}, all},
      {{.kind = eRule::pairedAndTerminalExcludes, .match = 13, .matchB = 14}, excluded},
      {{.kind = eRule::hardwareRequires, .match = 12}, required},
      {{.kind = eRule::pairedRequires, .match = 13}, required},
      {{.kind = eRule::terminalRequires, .match = 14}, required},
      {{.kind = eRule::hardwareAndTerminalRequires, .match = 12, .matchB = 14}, required},
      {{.kind = eRule::pairedAndTerminalRequires, .match = 13, .matchB = 14}, required},
      {{.kind = eRule::usageExcludes, .match = 15}, excluded},
      {{.kind = eRule::selectorExcludes, .match = 11}, excluded},
      {{.kind = eRule::excitationExcludes, .match = 1ull << 40}, excluded},
      {{.kind = eRule::flagExcludes, .match = 1}, excluded},
      {{.kind = eRule::hardwareAndNameRequires, .match = 12, .name = u"_PATH"}, required},
      {{.kind = eRule::hardwareAndNameRequires, .match = 12, .name = u"_other"}, all},
      {{.kind = eRule::accessoryExcludes, .match = 16}, excluded},
  };
  for (auto [rule, ends] : cases) {
    rule.target = 1;
    EXPECT_EQ(allowedEnds({.ranges = ranges, .rules = {&rule, 1}}, state), ends) << static_cast<int>(rule.kind);
  }

  // Rules act one after the other, and one that makes no sense does not stop the next.
  constexpr tConstraintRule mixed[] = {{.kind = eRule::hardwareAndNameRequires, .target = 0},
                                       {.kind = eRule::hardwareExcludes, .target = 1, .match = 12}};
  Status status;
  EXPECT_EQ(constrain(ranges, mixed, state, status).size(), 2u);
  EXPECT_EQ(status.code, code::internalInconsistency);
  constexpr tConstraintRule contradiction[] = {{.kind = eRule::hardwareExcludes, .target = 1, .match = 12},
                                               {.kind = eRule::hardwareRequires, .target = 1, .match = 12}};
  EXPECT_TRUE(allowedEnds({.ranges = ranges, .rules = contradiction}, state).empty());
}

TEST(Connector, HostValuesAndIndices) {
  Status status;
  EXPECT_EQ(tConnectorCaps::getTerminalConfigurationIndex(value::pseudoDifferential, status),
            terminalIndex::pseudoDifferential);
  EXPECT_EQ(tConnectorCaps::getTerminalConfiguration(terminalIndex::nonReferencedSingleEnded, status),
            value::nonReferencedSingleEnded);
  EXPECT_EQ(tConnectorCaps::getAIMeasurementTypeIndex(value::resistance, status), usage::resistance);
  EXPECT_EQ(tConnectorCaps::getAIMeasurementTypeIndex(16028, status), 47u);
  EXPECT_EQ(status.code, 0);

  Status notAnInput;
  EXPECT_EQ(tConnectorCaps::getAIMeasurementTypeIndex(value::functionGenerator, notAnInput), 52u);
  EXPECT_EQ(notAnInput.code, code::codeNotInTable);
  EXPECT_EQ(tConnectorCaps::getTerminalConfigurationIndex(value::differential, notAnInput), 5u) << "after an error";

  const tConnectorCaps& connector = capsOf("PXIe-R814").connector;
  EXPECT_EQ(connector.findAIPhysicalChannel(u"_CJTEMP"), connector.internals.data());
  EXPECT_EQ(connector.findAIPhysicalChannel(u"ai32"), nullptr);
}

TEST(FrontEnd, WiresOfResistanceMeasurements) {
  const tResistanceCaps& resistance = *capsOf("PXIe-R872").input->frontEnd.resistance;
  Status status;
  EXPECT_FALSE(resistance.isSupported(1, usage::resistance, status));
  for (const u32 wires : {2, 3, 4}) EXPECT_TRUE(resistance.isSupported(wires, usage::resistance, status)) << wires;
  EXPECT_EQ(status.code, 0);
  EXPECT_FALSE(resistance.isSupported(2, usage::voltage, status));
  EXPECT_EQ(status.code, code::selectorOutOfRange);
  status.clear();
  EXPECT_FALSE(resistance.isSupported(5, usage::resistance, status));
  EXPECT_EQ(status.code, code::selectorOutOfRange);
}
}  // namespace
}  // namespace nOSTRALP100
