// Which excitation a channel gets.
#include "families/grolt/ranges.h"
#include "families/mezzik/ranges.h"
#include "families/orlin/ranges.h"
#include "tests/qxmiox/ai/channel/fixture.h"

using namespace attribute;
namespace excitation = nOSTRALP100::excitation;

TEST(Excitation, Choice) {
  struct tInput {
    const char* model;
    const tRangeTable& table;
    i32 measurement, terminals, kind;
  };
  const tInput bridge{"PXIe-R845", initOrlinChannelAttributeRanges, value::bridge, value::differential, value::voltage};
  const tInput vibration{"PXIe-R573", initMezzikChannelAttributeRanges, value::voltage, value::pseudoDifferential,
                         value::current};
  tInput differential = vibration;
  differential.terminals = value::differential;
  const struct {
    const tInput& input;
    i32 source;
    f64 requested;
    const tTaggedPhysicalValue* chosen;  // null: refused
    f64 inForce;
    std::vector<f64> allowed;
  } cases[] = {
      {bridge, value::internal, 3, &excitation::volts2_75, 2.75, {}},
      {bridge, value::internal, 12, &excitation::volts10, 10, {}},
      {bridge, value::internal, 0.5, nullptr, 0, {0.625, 1, 1.5, 2, 2.5, 2.75, 3.3, 5, 7.5, 10}},
      {vibration, value::internal, 0.005, &excitation::milliamperes10, 0.01, {}},  // currents round up
      {vibration, value::internal, 4, &excitation::milliamperes20, 0.02, {}},
      {vibration, value::internal, 0, &excitation::none, 0, {}},
      {vibration, value::none, 0.004, &excitation::none, 0, {}},
      {differential, value::internal, 0.005, nullptr, 0, {0}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(std::string(test.input.model) + " " + std::to_string(test.requested));
    tTestDevice device(test.input.model, &test.input.table);
    tTestChannel& channel = device.add(u"ai0");
    channel.set(inputMeasurementType, test.input.measurement);
    channel.set(inputTerminalConfiguration, test.input.terminals);
    channel.set(excitationSource, test.source);
    channel.set(excitationKind, test.input.kind);
    channel.set(excitationValue, test.requested);
    Status status;
    const auto* chosen =
        channel.excitation.validateExcitation(*channel.interval, channel.terminal.getUsage(status), status);
    EXPECT_EQ(status.code, test.chosen ? 0 : code::valueOutOfRange);
    const auto allowed = itemsOf<f64>(status, report::allowedValues);
    ASSERT_EQ(allowed.size(), test.allowed.size());
    for (size_t i = 0; i < allowed.size(); ++i) EXPECT_DOUBLE_EQ(allowed[i], test.allowed[i]);
    if (!test.chosen) continue;
    EXPECT_EQ(chosen, test.chosen);
    EXPECT_EQ(channel.at<f64>(excitationValue).coerced, test.inForce);
    EXPECT_EQ(channel.at<f64>(excitationActualValue).coerced, test.inForce);
    EXPECT_EQ(channel.interval->getResultScale(), test.input.measurement == value::bridge ? test.inForce : 1);
  }
}

TEST(Excitation, ExternalSourceIsReportedWithTheOthers) {
  tTestDevice device("PXIe-R573");
  tTestChannel& channel = device.add(u"ai0");
  channel.set<i32>(inputTerminalConfiguration, value::pseudoDifferential);
  channel.set<i32>(excitationKind, value::current);
  channel.set<i32>(excitationSource, value::external);
  Status status;
  channel.excitation.validateExcitation(*channel.interval, usage::voltage, status);
  EXPECT_EQ(status.code, code::valueOutOfRange);
  const auto allowed = itemsOf<nQXMDBG100::tPropertyValue>(status, report::allowedValues);
  EXPECT_EQ(allowed, (std::vector<nQXMDBG100::tPropertyValue>{{excitationSource, value::internal},
                                                              {excitationSource, value::none}}));
}

TEST(Excitation, OfNoVoltsLeavesNoRange) {
  tTestDevice device("PXIe-R853", &initGroltChannelAttributeRanges);
  tTestChannel& channel = device.add(u"ai0");
  channel.accessory = 1;  // takes an external one
  channel.set<i32>(inputMeasurementType, value::bridge);
  channel.set<i32>(excitationSource, value::external);
  Status status;
  channel.commitWithExcitation(status);
  EXPECT_EQ(status.code, code::scaledRangeEmpty);
  EXPECT_EQ(itemsOf<Wide>(status, report::channel), std::vector<Wide>{u"ai0"});
  channel.set(excitationValue, 5.0);
  status.clear();
  channel.commitWithExcitation(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_DOUBLE_EQ(channel.at<f64>(inputMaximum).coerced, 0.5);
}

TEST(Excitation, MeasuredByTheUser) {
  tTestDevice device("PXIe-R845", &initOrlinChannelAttributeRanges);
  tTestChannel& channel = device.add(u"ai0");
  channel.set<i32>(inputMeasurementType, value::bridge);
  channel.set(excitationActualValue, 2.48);
  Status status;
  channel.commitWithExcitation(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(channel.interval->getResultScale(), 2.48);
  EXPECT_DOUBLE_EQ(channel.at<f64>(inputMaximum).coerced, 0.248);
}
