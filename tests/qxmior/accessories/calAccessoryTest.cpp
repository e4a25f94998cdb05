// Calibration accessories: how often each was plugged in, and what they connect.
#include <algorithm>

#include "platform/qxmdbgu/errors.h"
#include "qxmior/accessories/calAccessoryManager.h"
#include "qxmior/accessories/troviAccessoryManager.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/platform/module/fixture.h"
#include "tests/qxmior/accessories/images.h"

namespace nOSTRA100 {
namespace {
constexpr i32 kFailure = -9;

Bytes shortText(std::string_view text) {
  const auto bytes = std::as_bytes(std::span(text));
  return bytesOf(static_cast<u8>(text.size())) + Bytes(bytes.begin(), bytes.end());
}
// The default counts each return to it; "source" is for ai1 and ai2 alone and counts, too; "all" is for no one channel.
const modules::tAccessoryBlock kConfigurations{
    accessoryBlock::calibrationConfigurations,
    bytesOf(u8{4}) + shortText("default") + bytesOf(u8{4}, u16{0}) + shortText("source") + bytesOf(u8{1 | 4}) +
        shortText("ai1:2") + bytesOf(u16{0}) + shortText("all") + bytesOf(u8{2}) + shortText("ai1") + bytesOf(u16{0}) +
        shortText("cold") + bytesOf(u8{1}) + shortText("_cjtemp3") + bytesOf(u16{0})};

template <class Manager>
struct tAccessoryManagerTest : testing::Test {
  explicit tAccessoryManagerTest(std::string_view model) : device(model), channel(device->getGUID(), status) {
    manager = std::make_unique<Manager>();
    manager->initialize(channel, *nOSTRALP100::tCapsList::findCapsByName(model, status), status);
  }
  void plugIn(const std::vector<modules::tAccessoryBlock>& blocks, u32 number = 7, u16 product = 30000) {
    device->setAccessory(modules::accessoryImage(1, product, number, "cal", "family", blocks));
  }
  Bytes memory() {
    const auto [image] = send<tAccessoryImage>(channel, kDriverCmdReadAccessoryEEPROM, status, u16{0}, u32{1024});
    const auto bytes = std::as_bytes(std::span(image));
    return {bytes.begin(), bytes.end()};
  }
  std::vector<u32> storedCounts() {  // of intact slots
    tAccEEPROMDataRetriever record;
    const Bytes image = memory();
    record.parseAccessoryEEPROM(image, status);
    std::vector<u32> counts;
    for (u32 i = 0; i < std::to_integer<u32>(image[*record.connectionCounter + 10]); ++i) {
      const u32 at = *record.connectionCounter + 13 + 6 * i;
      const Bytes count(image.begin() + at, image.begin() + at + 4);
      if (wordAt(image, at + 4) == modules::accessoryCRC(count)) counts.push_back(wordAt(count, 0));
    }
    return counts;
  }
  i32 codeOf(auto&& step) {
    Status own;
    step(own);
    return own.code;
  }
  std::vector<u32> takeMessages(std::string_view supervisor) {
    std::vector<u32> numbers;
    for (const modules::tTraffic& one : device->traffic)
      if (one.receiver == supervisor && one.number != 0) numbers.push_back(one.number);
    device->traffic.clear();
    return numbers;
  }

  Status status;
  tPlugged device;
  nQXMRL120::tDriverProxy channel;
  std::unique_ptr<Manager> manager;
};

struct tCounterTest : tAccessoryManagerTest<tCalAccessoryRuntimeManager> {
  tCounterTest() : tAccessoryManagerTest("PXIe-R869") {}
};

TEST_F(tCounterTest, TheHighestIntactSlotCounts) {
  const struct {
    std::vector<Bytes> slots;
    u32 count;
    i32 code;
  } cases[] = {{{slot(5), slot(7), slot(7)}, 7, 0},
               {{slot(9, 1), slot(4), slot(6)}, 6, 0},
               {{slot(0), slot(0)}, 0, 0},
               {{slot(9, 1)}, 0, code::noValidConnectionCount},
               {{}, 0, code::noValidConnectionCount},
               {{slot(101)}, 101, code::connectionLimitExceeded}};
  for (const auto& [slots, count, code] : cases) {
    SCOPED_TRACE(testing::Message() << slots.size() << " slots, " << count);
    plugIn({counterBlock(100, slots)});
    tCalAccessoryRuntimeManager fresh;
    fresh.initialize(channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R869", status), status);
    Status own;
    EXPECT_EQ(fresh.getConnectionCount(own), count);
    EXPECT_EQ(own.code, code);
    EXPECT_EQ(fresh.getConnectionCountLimit(status), 100u);
  }
  EXPECT_EQ(status.code, 0);
}

TEST_F(tCounterTest, AWriteThatIsCutShortLeavesAGoodSlot) {
  plugIn({counterBlock(100, {slot(5, 1), slot(6), slot(7)})});
  for (const u32 writes : {0u, 1u, 2u, 3u}) {
    SCOPED_TRACE(writes);
    Status own;
    EXPECT_EQ(manager->getConnectionCount(own), 7u);
    constexpr u32 comparison = 1;
    device->failAfter(comparison + writes, kFailure);
    manager->setConnectionCount(8, own);
    EXPECT_EQ(own.code, kFailure);
    const auto counts = storedCounts();
    EXPECT_GE(std::ranges::count(counts, 7u) + std::ranges::count(counts, 8u), 1);
    plugIn({counterBlock(100, {slot(5, 1), slot(6), slot(7)})});
    manager = std::make_unique<tCalAccessoryRuntimeManager>();
    manager->initialize(channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R869", status), status);
  }
  manager->setConnectionCount(8, status);
  EXPECT_EQ(storedCounts(), (std::vector<u32>{8, 8, 8}));
  EXPECT_EQ(status.code, 0);
}

TEST_F(tCounterTest, AnotherAccessoryIsNotWrittenByTheOldOnesMap) {
  plugIn({counterBlock(100, {slot(5)})});
  EXPECT_EQ(manager->getConnectionCount(status), 5u);
  plugIn({scalingList(1, linear(1, 2, -3, 4)), counterBlock(50, {slot(20)})}, 8);
  manager->setConnectionCount(21, status);
  EXPECT_EQ(manager->getConnectionCountLimit(status), 50u);
  EXPECT_EQ(storedCounts(), std::vector<u32>{21});
  const Bytes before = memory();
  plugIn({}, 9);
  const Bytes empty = memory();
  EXPECT_EQ(codeOf([&](Status& own) { manager->setConnectionCount(22, own); }), code::notSupportedByAccessory);
  EXPECT_EQ(memory(), empty);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tCounterTest, TellsTheCountOfTheAccessoryThatIsThere) {
  plugIn({counterBlock(100, {slot(5)})});
  EXPECT_EQ(manager->getConnectionCount(status), 5u);
  plugIn({counterBlock(50, {slot(20)})}, 8);
  EXPECT_EQ(manager->getConnectionCount(status), 20u);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tCounterTest, ReadsAgainAfterAFailure) {
  plugIn({counterBlock(100, {slot(5)})});
  device->fail(kDriverCmdReadAccessoryEEPROM, kFailure);
  EXPECT_EQ(codeOf([&](Status& own) { manager->getConnectionCount(own); }), kFailure);
  EXPECT_EQ(manager->getConnectionCount(status), 5u);
  device->traffic.clear();
  EXPECT_EQ(manager->getConnectionCount(status), 5u);
  EXPECT_EQ(device->traffic.size(), 1u);  // is it the same accessory?
  EXPECT_EQ(status.code, 0);
}

TEST_F(tCounterTest, SwitchesAndCountsConfigurations) {
  plugIn({counterBlock(100, {slot(5), slot(4)}), kConfigurations});
  std::vector<Wide> names{u"old"};
  manager->getChannelEntry(u"dev1/AI1", names, status);
  EXPECT_EQ(names, (std::vector<Wide>{u"source", u"all"}));
  device->traffic.clear();

  constexpr char supervisor[] = "nOSTRA100::tCalAccessoryConfigurationSupervisor";
  manager->configureChannel(u"Dev1/ai2", u"SOURCE", status);
  const auto sent =
      std::ranges::find(device->traffic, kRuntimeMsgConfigureAccessoryChannel, &modules::tTraffic::number);
  ASSERT_NE(sent, device->traffic.end());
  EXPECT_EQ(sent->input, bytesOf(u32{0}, u32{2}, u32{2}));  // no steps, the channel, the number of channels
  device->traffic.clear();
  manager->configureChannel(u"Dev1/_cjtemp3", u"cold", status);
  EXPECT_EQ(device->traffic.back().input, bytesOf(u32{0}, u32{3}, u32{1}));  // cold junctions count on their own
  manager->configureChannel(u"Dev1/ai1", u"all", status);
  EXPECT_EQ(takeMessages(supervisor), (std::vector<u32>(2, kRuntimeMsgConfigureAccessoryChannel)));
  EXPECT_EQ(manager->getConnectionCount(status), 6u);
  EXPECT_EQ(storedCounts(), (std::vector<u32>{5, 4}));
  manager->resetAccessory(status);
  EXPECT_EQ(storedCounts(), (std::vector<u32>{5, 7}));
  EXPECT_EQ(status.code, 0);

  const struct {
    Wide channel, configuration;
    i32 code;
  } refused[] = {{u"Dev2/ai1", u"source", code::accessoryChannelInvalid},
                 {u"Dev1/", u"source", code::accessoryChannelInvalid},
                 {u"Dev1/ai3", u"source", code::unknownAccessoryConfiguration},
                 {u"Dev1/ai1", u"none", code::unknownAccessoryConfiguration}};
  for (const auto& [name, configuration, code] : refused) {
    SCOPED_TRACE(testing::PrintToString(name));
    EXPECT_EQ(codeOf([&](Status& own) { manager->configureChannel(name, configuration, own); }), code);
  }
  manager->configureChannel(u"Dev1/ai3", u"source", status);
  const auto& items = dynamic_cast<Description&>(*status.getDescription()).getEntries();
  EXPECT_GT(items.size(), 8u);  // all that the accessory has
  device->setAccessory({});
  EXPECT_EQ(codeOf([&](Status& own) { manager->resetAccessory(own); }), code::noAccessory);
}

TEST_F(tCounterTest, TellsWhatAnAccessoryLacks) {
  const auto configure = [&] {
    return codeOf([&](Status& own) { manager->configureChannel(u"Dev1/ai1", u"source", own); });
  };
  plugIn({counterBlock(100, {slot(5)})});
  EXPECT_EQ(configure(), code::accessoryWithoutConfigurations);
  plugIn({kConfigurations}, 8);
  EXPECT_EQ(configure(), code::accessoryFormatInvalid);  // connections that nobody can count
}

TEST_F(tCounterTest, CountsTheNextAccessoryAsItDidTheLast) {
  plugIn({counterBlock(100, {slot(5)}), kConfigurations});
  manager->resetAccessory(status);
  plugIn({kConfigurations, counterBlock(100, {slot(20)})}, 8);
  manager->resetAccessory(status);
  EXPECT_EQ(storedCounts(), std::vector<u32>{21});
  EXPECT_EQ(status.code, 0);
}

struct tTroviTest : tAccessoryManagerTest<tTroviCalAccessoryRuntimeManager> {
  tTroviTest() : tAccessoryManagerTest("PXIe-R814") { plugIn({}, 7, accessory::rmR814); }
};
TEST_F(tTroviTest, TakesAllInputsOrNone) {
  device->traffic.clear();
  manager->configureChannel(u"Dev1/ai16:31, Dev1/ai0:15", u"_CAL_channel", status);
  manager->resetAccessory(status);
  EXPECT_EQ(takeMessages("nOSTRA100::tTroviAccessorySupervisor"),
            (std::vector<u32>{kRuntimeMsgSelectCalChannel, kRuntimeMsgReleaseAccessory}));
  std::vector<Wide> names{u"first"};
  manager->getChannelEntry(u"Dev1/ai0:31", names, status);
  EXPECT_EQ(names, (std::vector<Wide>{u"first", u"_cal_channel"}));
  EXPECT_EQ(status.code, 0);

  const struct {
    Wide channels, configuration;
    i32 code;
  } refused[] = {{u"Dev1/ai0:30", u"_cal_channel", code::unknownAccessoryConfiguration},
                 {u"Dev1/ai0:30, Dev1/ai5", u"_cal_channel", code::unknownAccessoryConfiguration},
                 {u"Dev1/ai0:30, Dev2/ai31", u"_cal_channel", code::unknownAccessoryConfiguration},
                 {u"", u"_cal_channel", code::noChannels},
                 {u"Dev1/ai0:31", u"other", code::unknownAccessoryConfiguration}};
  for (const auto& [channels, configuration, code] : refused) {
    SCOPED_TRACE(testing::PrintToString(channels));
    EXPECT_EQ(codeOf([&](Status& own) { manager->configureChannel(channels, configuration, own); }), code);
  }
}
}  // namespace
}  // namespace nOSTRA100
