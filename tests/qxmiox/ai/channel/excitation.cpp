// Which excitation a channel gets.
#include "families/grolt/ranges.h"
#include "families/mezzik/ranges.h"
#include "families/orlin/ranges.h"
#include "tests/qxmiox/ai/channel/fixture.h"

using namespace attribute;
namespace excitation = nOSTRALP100::excitation;

TEST(Excitation, Choice) {
  constexpr i32 ok = 0;
  const struct {
    const char* model;
    const tRangeTable& table;
    i32 measurement, terminals, source, kind;
    f64 requested;
    i32 code;
    const tTaggedPhysicalValue* chosen;
    f64 inForce;
    std::vector<f64> allowed;
  } cases[] = {
      {"PXIe-R845",
       initOrlinChannelAttributeRanges,
       value::bridge,
       value::differential,
       value::internal,
       value::voltage,
       3,
       ok,
       &excitation::volts2_75,
       2.75,
       {}},
      {"PXIe-R845",
       initOrlinChannelAttributeRanges,
       value::bridge,
       value::differential,
       value::internal,
       value::voltage,
       12,
       ok,
       &excitation::volts10,
       10,
       {}},
      {"PXIe-R845",
       initOrlinChannelAttributeRanges,
       value::bridge,
       value::differential,
       value::internal,
       value::voltage,
       0.5,
       code::valueOutOfRange,
       nullptr,
       0,
       {0.625, 1, 1.5, 2, 2.5, 2.75, 3.3, 5, 7.5, 10}},
      // Currents round up. The value in force then reads 0.
      {"PXIe-R573",
       initMezzikChannelAttributeRanges,
       value::voltage,
       value::pseudoDifferential,
       value::internal,
       value::current,
       0.005,
       ok,
       &excitation::milliamperes10,
       0,
       {}},
      {"PXIe-R573",
       initMezzikChannelAttributeRanges,
       value::voltage,
       value::pseudoDifferential,
       value::internal,
       value::current,
       0,
       ok,
       &excitation::none,
       0,
       {}},
      {"PXIe-R573",
       initMezzikChannelAttributeRanges,
       value::voltage,
       value::differential,
       value::internal,
       value::current,
       0.005,
       code::valueOutOfRange,
       nullptr,
       0,
       {0}},
      {"PXIe-R573",
       initMezzikChannelAttributeRanges,
       value::voltage,
       value::pseudoDifferential,
       value::none,
       value::current,
       0.004,
       ok,
       &excitation::none,
       0,
       {}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(std::string(test.model) + " " + std::to_string(test.requested));
    tTestDevice device(test.model, &test.table);
    tTestChannel& channel = device.add(u"ai0");
    channel.set(inputMeasurementType, test.measurement);
    channel.set(inputTerminalConfiguration, test.terminals);
    channel.set(excitationSource, test.source);
    channel.set(excitationKind, test.kind);
    channel.set(excitationValue, test.requested);
    Status status;
    const auto* chosen =
        channel.excitation.validateExcitation(*channel.interval, channel.terminal.getUsage(status), status);
    EXPECT_EQ(status.code, test.code);
    const auto allowed = itemsOf<f64>(status, report::allowedValues);
    ASSERT_EQ(allowed.size(), test.allowed.size());
    for (size_t i = 0; i < allowed.size(); ++i) EXPECT_DOUBLE_EQ(allowed[i], test.allowed[i]);
    if (test.code) continue;
    EXPECT_EQ(chosen, test.chosen);
    EXPECT_EQ(channel.at<f64>(excitationValue).coerced, test.inForce);
    EXPECT_EQ(channel.at<f64>(excitationActualValue).coerced, test.inForce);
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
