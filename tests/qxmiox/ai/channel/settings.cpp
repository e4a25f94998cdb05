// Terminals, filters, wiring, shared settings and auto-zero.
#include "families/corvik/ranges.h"
#include "families/vondra/ranges.h"
#include "qxmiox/ai/channel/lowpassFilterSubExpert.h"
#include "qxmiox/ai/channel/resistanceSubExpert.h"
#include "tests/qxmiox/ai/channel/fixture.h"

using namespace attribute;

// One terminal goes through the whole list, so the order counts: after a name that gives mode 1,
// the known signal must give 2 again, which fails if an earlier lookup leaves something behind.
// Letter case does not matter.
TEST(InputTerminal, InternalSignals) {
  tTestDevice device("PXIe-R853");
  auto& terminal = device.add(u"ai0").terminal;
  const struct {
    const char16_t* name;
    // With an error the mode is still 1, the same as for an external channel, so the code has to
    // be checked as well.
    u32 mode;
    i32 code;
  } steps[] = {{u"_AIGND_vs_aignd", 2, 0},
               {u"_external_channel", 1, 0},
               {u"_aignd_vs_aignd", 2, 0},  // known again after a name without a signal
               {u"", 1, 0},
               {u"_aignd_vs_aignd", 2, 0},
               {u"_unknown", 1, code::internalInconsistency},
               {u"_aignd_vs_aignd", 2, 0},
               {u"_paired_channel_excitation", 1, code::internalInconsistency}};  // a signal without a mode
  for (const auto& step : steps) {
    SCOPED_TRACE(&step - steps);
    Status status;
    terminal.inputSource.setValue(step.name, status);
    EXPECT_EQ(terminal.getTerminalModeCode(status), step.mode) << status.code;
    EXPECT_EQ(status.code, step.code);
  }
}

// The measurement class follows from the physical name, and the device name is put in front of it.
// An unknown channel is reported as the caller wrote it, without the device.
TEST(InputTerminal, PhysicalChannel) {
  tTestDevice device("PXIe-R814");
  tTestChannel& sensor = device.add(u"_CJTemp");
  EXPECT_EQ(sensor.getMeasurementClass(), measurementClass::coldJunction);
  EXPECT_EQ(sensor.at<Name>(physicalChannelName).coerced, u"Dev1/_CJTemp");
  Status status;
  // Uses the overload with a status, since the other one throws when no channel results.
  EXPECT_EQ(device.add(u"x", u"ai77", status), nullptr);
  EXPECT_EQ(status.code, code::unknownPhysicalChannel);
  EXPECT_EQ(itemsOf<Wide>(status, report::physicalChannel), std::vector<Wide>{u"ai77"});
}

// The sub-expert needs no channel, just a map holding its two attributes. It takes the lowest
// supported cutoff that is not below the wanted one: 5000 gives 10000 and 50000 gives 100000. The
// tiny excess over 10000 is tolerated; without that, rounding noise would move the cutoff up to
// 100000.
TEST(Lowpass, Choice) {
  tTestDevice device("PXIe-R812");
  tMIOAttributeMap map;
  constexpr i32 ids[] = {lowpassEnable, lowpassCutoffFrequency};
  map.initialize(nullptr, ids);
  tPXIe_QV_AILowpassFilterSubExpert filter;
  Status status;
  filter.initialize(map, *device.caps, status);
  const struct {
    u32 enable;
    f64 wanted;
    // Runs against the cutoff: 2 is 10000, 1 is 100000, and 0 means no filter, either because it
    // is disabled or because the request was refused.
    u32 setting;
    f64 cutoff;
    i32 code;
  } cases[] = {{0, 5e6, 0, 5e6, 0},
               {1, 5000, 2, 10000, 0},
               {1, 10000.00000005, 2, 10000, 0},
               {1, 50000, 1, 100000, 0},
               {1, 200000, 0, 200000, code::cutoffNotSupported}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.wanted);
    // A fresh status for each case, while the filter is kept: the last case must bring the setting
    // back from 1 to 0.
    Status status;
    dynamic_cast<tAttribute<u32>*>(map.getAttribute(lowpassEnable, status))->setValue(test.enable, status);
    auto* cutoff = dynamic_cast<tAttribute<f64>*>(map.getAttribute(lowpassCutoffFrequency, status));
    cutoff->setValue(test.wanted, status);
    filter.commit(status);
    EXPECT_EQ(filter.getSetting(), test.setting);
    EXPECT_EQ(cutoff->coerced, test.cutoff);
    EXPECT_EQ(status.code, test.code);
    const auto supported = itemsOf<f64>(status, report::supportedValues);
    // The error for 200000 lists both cutoffs; the cases that succeed must carry no list.
    EXPECT_EQ(supported, test.code ? (std::vector<f64>{10000, 100000}) : std::vector<f64>());
  }
}

// A refused wire count must not reach the output argument: wires still holds 4 after the request
// for 5, and the error offers three permitted values.
TEST(Resistance, Wires) {
  tTestDevice device("PXIe-R872");
  tMIOAttributeMap map;
  constexpr i32 ids[] = {resistanceConfiguration};
  map.initialize(nullptr, ids);
  tAIResistanceSubExpert resistance;
  Status status;
  resistance.initialize(map, *device.caps, status);
  auto* configuration = dynamic_cast<tAttribute<i32>*>(map.getAttribute(resistanceConfiguration, status));
  i32 wires = 0;
  configuration->setValue(kUser, 4, status);
  resistance.validateResistanceConfiguration(wires, status);
  EXPECT_EQ(wires, 4);
  configuration->setValue(kUser, 5, status);
  resistance.validateResistanceConfiguration(wires, status);
  EXPECT_EQ(wires, 4);
  EXPECT_EQ(status.code, code::valueOutOfRange);
  EXPECT_EQ(itemsOf<nQXMDBG100::tPropertyValue>(status, report::allowedValues).size(), 3u);
}

TEST(SharedSettings, CopiedAndCompared) {
  tTestDevice device("PXIe-R812", &initVondraChannelAttributeRanges);
  tTestChannel& lead = device.add(u"ai0");
  // Set before the second channel is added, because the shared settings are copied when a channel
  // is created.
  lead.set<i32>(inputTransferMechanism, value::onDemandTransfer);
  tTestChannel& other = device.add(u"ai1");
  EXPECT_EQ(other.at<i32>(inputTransferMechanism).coerced, value::onDemandTransfer);
  Status status;
  other.checkSharedAttribute(lead, status);
  EXPECT_EQ(status.code, 0);

  // Writing coerced directly leaves the attribute without a wish of the user, and such a
  // difference is not reported. Once the same 1 is set as the user, it is.
  lead.at<u32>(inputMemoryMapped).coerced = 1;  // derived by a run
  other.checkSharedAttribute(lead, status);
  EXPECT_EQ(status.code, 0);
  lead.set(inputMemoryMapped, 1u);
  other.checkSharedAttribute(lead, status);
  EXPECT_EQ(status.code, code::settingsDiffer);
  EXPECT_EQ(status.getLine(), 353u);
  EXPECT_EQ(attributesOf(status), std::vector<i32>{inputMemoryMapped});
  // The error carries the value and the name of the channel that was asked, not those of the lead.
  EXPECT_EQ(itemsOf<u32>(status, report::value), std::vector<u32>{0});
  EXPECT_EQ(itemsOf<Wide>(status, report::channel), std::vector<Wide>{u"ai1"});

  // The memory mapping still differs, but a channel whose flag is cleared is left out of the
  // comparison.
  other.at<u32>(scanlistFlag).coerced = 0;  // shares no settings
  // Needed because the status still holds the error from above.
  status.clear();
  other.checkSharedAttribute(lead, status);
  EXPECT_EQ(status.code, 0);
}

// The base class has to stay constructible, so its version of this method reports an error instead
// of being pure virtual.
TEST(InputChannel, LeavesStreamsToItsFamily) {
  tPXIe_QV_AIBaseChannelExpert channel;  // the host can make one by its class name
  Status status;
  u32 offset = 0;
  channel.buildInputExpressions(1, offset, status);
  EXPECT_EQ(status.code, code::notSupported);
}

struct tAutoZero : testing::Test {
  tTestDevice device{"PXIe-R869", &initCorvikChannelAttributeRanges};
  // Composed of an underscore, the device name and the name of the reference.
  const Wide hidden = u"_Dev1/_aignd_vs_aignd1";
  Status status;

  // Hides the table from the inherited registration, names the reference, and then applies the
  // table itself. The table makes auto-zero the default, and that mode is refused as long as no
  // reference is named. The device must have a table here, since it is called without a check.
  tTestChannel& addMeasuring() {  // the family names the reference before it applies the ranges
    struct tNamed : tTestChannel {
      void registerAttributes(Status& s) override {
        const tRangeTable* const ranges = std::exchange(table, nullptr);
        tTestChannel::registerAttributes(s);
        at<Name>(autoZeroReference).initializeValues(u"_aignd_vs_aignd1", s);
        (*ranges)(map, s);
      }
    };
    auto channel = std::make_unique<tNamed>();
    channel->table = device.table;
    // Without a lead channel, no shared settings are copied.
    channel->create(u"ch", {{u"ai1"}, u"Dev1", {}, true}, &device, device, nullptr, status);
    return *device.scanlist.appendChannel(std::move(channel), status);
  }
};

TEST_F(tAutoZero, TakesTheReferenceFromEverySample) {
  tTestChannel& channel = addMeasuring();  // the default is every sample
  ASSERT_EQ(status.code, 0);
  tTestChannel* reference = device.find(hidden);
  ASSERT_NE(reference, nullptr);
  EXPECT_EQ(channel.at<Name>(autoZeroChannel).coerced, hidden);
  EXPECT_EQ(device.hiddenUsers[hidden], 1u);
  // Asking again for the mode already in force must not count a second user.
  channel.set<i32>(autoZeroMode, value::everySample);
  EXPECT_EQ(device.hiddenUsers[hidden], 1u);

  u32 offset = 0, count = 0;
  // Both share one offset, so the order fixes the layout: the channel reads code 100 at byte 0,
  // the reference code 30 at byte 4.
  for (tTestChannel* each : {&channel, reference}) {
    // Written by hand, as no commit has chosen a range that would give a weight.
    each->interval->getCodeWeight() = 0.5;
    each->buildInputExpressions(7, offset, status);
  }
  i32 codes[] = {100, 30};
  const nQXMSEL200::tRawScan scan{{{7, std::as_writable_bytes(std::span(codes))}}};
  const auto* expression = channel.getInputExpressions(count, status);
  EXPECT_EQ(status.code, 0);
  f64 volts = 0;
  expression->evaluate(scan, {&volts, 1});
  // 100 * 0.5 - 30 * 0.5: both codes are scaled before they are subtracted.
  EXPECT_EQ(volts, 35);
  EXPECT_EQ(count, 1u);

  // Switching off gives the reference back and clears its name.
  channel.set<i32>(autoZeroMode, value::none);
  EXPECT_EQ(device.hiddenUsers[hidden], 0u);
  EXPECT_EQ(channel.at<Name>(autoZeroChannel).coerced, u"");
}

// The mode stays as it is while the reference is away, so fetching the expressions has to fail
// rather than return values without the subtraction. Restoring counts the user again.
TEST_F(tAutoZero, WithoutItsReference) {
  tTestChannel& channel = addMeasuring();
  channel.autoZero.removeZeroReferenceChannel(status);
  EXPECT_EQ(status.code, 0);
  u32 count = 0;
  channel.getInputExpressions(count, status);
  EXPECT_EQ(status.code, code::internalInconsistency);

  status.clear();
  channel.autoZero.restoreZeroReferenceChannel(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(device.hiddenUsers[hidden], 1u);
}

// This device has no range table and its channel names no reference, so the mode starts at 0. A
// valid mode without a reference and an unknown mode are refused with the same code.
TEST_F(tAutoZero, NeedsAName) {
  tTestDevice unnamed("PXIe-R869");
  tTestChannel& channel = unnamed.add(u"ai0");
  EXPECT_EQ(channel.set<i32>(autoZeroMode, value::everySample), code::notSupported);
  EXPECT_EQ(channel.set<i32>(autoZeroMode, 5), code::notSupported);
  EXPECT_EQ(channel.at<i32>(autoZeroMode).coerced, 0);  // back to what it was
}
