// Which input range a channel gets.
#include "families/grolt/ranges.h"

#include "families/orlin/ranges.h"
#include "families/vondra/ranges.h"
#include "tests/qxmiox/ai/channel/fixture.h"

namespace {
using namespace attribute;

// Holds f64 attributes; those of type i32, such as the measurement type, are set separately by the
// tests.
struct tSetting {
  i32 id;
  f64 value;
};
struct tModel {
  const char* name;
  const tRangeTable* table;
};
constexpr tModel kVoltage{"PXIe-R812", &initVondraChannelAttributeRanges}, kVibration{"PXIe-R573", nullptr},
    kBridge{"PXIe-R845", &initOrlinChannelAttributeRanges}, kStrain{"PXIe-R853", &initGroltChannelAttributeRanges};

// On bridges the two figures differ by the excitation, since the front end works in volts per
// volt: a range of 0.1 at 5 V is a limit of 0.5 V.
struct tChoice {
  const char* what;
  tModel model;
  std::vector<tSetting> settings;
  f64 range, limit;  // on both sides of 0: of the front end, and as the user sees it
};
// The range must cover both limits: 0 to 1 takes the one of 1 on both sides, and 7 lies above 5
// and so takes 10. On the strain model 0.05 V at 10 V is a ratio of 0.005 and gets 0.01, while at
// 2.5 V it is 0.02 and gets 0.04; both amount to 0.1 V. A gain of 9.6 is accepted although the
// gains listed in Refusals go in steps of 10.
const tChoice kChoices[] = {
    {"defaults", kVoltage, {}, 10, 10},
    {"closest fit", kVoltage, {{inputMinimum, 0}, {inputMaximum, 1}}, 1, 1},
    {"between two ranges", kVoltage, {{inputMinimum, -7}, {inputMaximum, 7}}, 10, 10},
    {"by range", kVoltage, {{inputRangeLow, -5}, {inputRangeHigh, 5}}, 5, 5},
    {"by gain", kVibration, {{inputMinimum, -1}, {inputMaximum, 1}, {inputGain, 9.6}}, 3.16, 3.16},
    {"more than the ranges show", kVibration, {{inputMinimum, -40}, {inputMaximum, 40}}, 100, 42.4},
    {"whole range of a bridge", kBridge, {{excitationValue, 5}}, 0.1, 0.5},
    {"high excitation", kStrain, {{excitationValue, 10}, {inputMinimum, -0.05}, {inputMaximum, 0.05}}, 0.01, 0.1},
    {"low excitation", kStrain, {{excitationValue, 2.5}, {inputMinimum, -0.05}, {inputMaximum, 0.05}}, 0.04, 0.1},
};
}  // namespace

TEST(InputRange, Choice) {
  for (const tChoice& choice : kChoices) {
    SCOPED_TRACE(choice.what);
    tTestDevice device(choice.model.name, choice.model.table);
    tTestChannel& channel = device.add(u"ai0");
    if (device.caps->input->frontEnd.bridge) channel.set<i32>(inputMeasurementType, value::bridge);
    for (const tSetting& setting : choice.settings) EXPECT_EQ(channel.set(setting.id, setting.value), 0) << setting.id;
    Status status;
    if (device.caps->input->frontEnd.bridge) {
      channel.commitWithExcitation(status);
    } else {
      channel.commit(status);
    }
    // Has to stop the test, as getRange returns null after a refused commit and is dereferenced
    // below.
    ASSERT_EQ(status.code, 0);
    const auto* range = channel.getRange(status);
    EXPECT_DOUBLE_EQ(range->interval.low.toDouble(), -choice.range);
    EXPECT_DOUBLE_EQ(range->interval.high.toDouble(), choice.range);
    EXPECT_DOUBLE_EQ(channel.at<f64>(inputRangeLow).coerced, -choice.range);
    EXPECT_DOUBLE_EQ(channel.at<f64>(inputRangeHigh).coerced, choice.range);
    // The limits are written back as what the range really covers, so a request of 0.05 reads 0.1
    // afterwards.
    EXPECT_DOUBLE_EQ(channel.at<f64>(inputMinimum).coerced, -choice.limit);
    EXPECT_DOUBLE_EQ(channel.at<f64>(inputMaximum).coerced, choice.limit);
  }
}

TEST(InputRange, WorthOfACode) {
  for (const u32 simulated : {0, 1}) {
    SCOPED_TRACE(simulated);
    tTestDevice device("PXIe-R812", &initVondraChannelAttributeRanges);
    // Set before the commit, which fixes the weight of a code.
    device.simulated = simulated;
    tTestChannel& channel = device.add(u"ai0");
    Status status;
    channel.commit(status);
    // The default range spans 20 V, divided by 2^16 on a real device and by two steps less on a
    // simulated one. Code 16384 is therefore 5 V on the real one and slightly more when simulated.
    EXPECT_DOUBLE_EQ(channel.interval->getCodeWeight(), simulated ? 20.0 / 65534 : 20.0 / 65536);
    EXPECT_DOUBLE_EQ(channel.scale(16384, 0, kCodeToUser, 0, nullptr, status),
                     16384 * channel.interval->getCodeWeight());
    // Code 99 must survive the way to volts and back, about 0.03 V in between.
    EXPECT_DOUBLE_EQ(
        channel.scale(channel.scale(99, 0, kCodeToUser, 0, nullptr, status), 0, kUserToCode, 0, nullptr, status), 99);
    EXPECT_EQ(status.code, 0);
  }
}

// A negative scale turns the interval round. The limits must still come out in order, the minimum
// at -10 and the maximum at 10, while a positive code gives a negative value and the call reports
// the inversion.
TEST(InputRange, ReversingScale) {
  tTestDevice device("PXIe-R812", &initVondraChannelAttributeRanges);
  tTestChannel& channel = device.add(u"ai0");
  channel.interval->getScalingFlag() = 1;
  // The getters return references, so this writes both scales into the interval before the commit
  // reads them.
  channel.interval->getRequestScale() = channel.interval->getResultScale() = -2;
  Status status;
  channel.commit(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(channel.interval->isInverted(), 1u);
  EXPECT_EQ(channel.at<f64>(inputMinimum).coerced, -10);
  EXPECT_EQ(channel.at<f64>(inputMaximum).coerced, 10);
  u32 inverted = 0;
  EXPECT_LT(channel.scale(1, 0, kCodeToUser, 0, &inverted, status), 0);
  EXPECT_EQ(inverted, 1u);
}

// The second commit must choose again although the limits were not touched. A range of 0.01 is
// enough for 0.05 V at 10 V, but at 2 V it covers 0.02 V, so keeping it would cut the signal off.
TEST(InputRange, FollowsTheExcitation) {
  tTestDevice device("PXIe-R853", &initGroltChannelAttributeRanges);
  tTestChannel& channel = device.add(u"ai0");
  channel.set<i32>(inputMeasurementType, value::bridge);
  channel.set(inputMinimum, -0.05);
  channel.set(inputMaximum, 0.05);
  for (const f64 volts : {10.0, 2.0}) {  // nothing else changes, but the same volts are another ratio
    SCOPED_TRACE(volts);
    channel.set(excitationValue, volts);
    Status status;
    channel.commitWithExcitation(status);
    ASSERT_EQ(status.code, 0);
    EXPECT_GE(channel.getRange(status)->interval.high.toDouble() * volts, 0.05);
  }
}

// Equal limits count as reversed, and so does NaN, which no comparison finds above the minimum. A
// gain of 25 lies midway between two steps and is refused with the list of gains. With the
// terminal block as accessory, 1 is the one upper range end allowed, so 5 is refused.
TEST(InputRange, Refusals) {
  const struct {
    const char* model;
    u32 accessory;
    std::vector<tSetting> settings;
    i32 code;
    // Which item of the error must name the attributes: the one at fault itself, or a related one.
    i32 key;  // of the attribute
    std::vector<i32> attributes;
    // Empty where the error must not carry a list of values.
    std::vector<f64> allowed;
  } cases[] = {
      {"PXIe-R812",
       0,
       {{inputMinimum, 3}, {inputMaximum, 3}},
       code::limitsReversed,
       report::attribute,
       {inputMinimum, inputMaximum},
       {}},
      {"PXIe-R812",
       0,
       {{inputMinimum, 0}, {inputMaximum, NAN}},
       code::limitsReversed,
       report::attribute,
       {inputMinimum, inputMaximum},
       {}},
      {"PXIe-R812",
       0,
       {{inputMinimum, 0}, {inputMaximum, 20}},
       code::valueOutOfRange,
       report::relatedAttribute,
       {inputMaximum},
       {}},
      {"PXIe-R812",
       accessory::tbR812C,
       {{inputMinimum, -1}, {inputMaximum, 1}, {inputRangeHigh, 5}},
       code::valueOutOfRange,
       report::attribute,
       {inputRangeHigh},
       {1}},
      {"PXIe-R573",
       0,
       {{inputMinimum, -10}, {inputMaximum, 10}, {inputGain, 25}},
       code::valueOutOfRange,
       report::attribute,
       {inputGain},
       {-20, -10, 0, 10, 20, 30}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.settings.back().value);
    tTestDevice device(test.model);  // without ranges, which would refuse some of the values earlier
    tTestChannel& channel = device.add(u"ai0");
    channel.accessory = test.accessory;
    // The returned codes are ignored on purpose, since the refusal under test has to come from the
    // commit.
    for (const tSetting& setting : test.settings) channel.set(setting.id, setting.value);
    channel.set<i32>(inputTerminalConfiguration, value::differential);
    channel.set<i32>(inputMeasurementType, value::voltage);
    Status status;
    channel.commit(status);
    EXPECT_EQ(status.code, test.code);
    EXPECT_EQ(attributesOf(status, test.key), test.attributes);
    EXPECT_EQ(itemsOf<f64>(status, report::allowedValues), test.allowed);
    // A refused commit must leave no range behind that later code could use.
    EXPECT_EQ(channel.getRange(status), nullptr);
  }
}
