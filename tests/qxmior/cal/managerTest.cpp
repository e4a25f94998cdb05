#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/baseCalibrationManager.h"
#include "qxmior/cal/calibrationFacts.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
struct tFamilyManager : tPXIe_QVBaseCalibrationManager {
  std::vector<std::pair<i32, u32>> finished;
  void finishExternalCalibration(i32 action, u32 area, Status&) override { finished.emplace_back(action, area); }
  using tPXIe_QVBaseCalibrationManager::channels;
};

struct tManagerTest : testing::Test {
  explicit tManagerTest(std::string_view model = "PXIe-R821") : device(model) {
    manager.initialize(device.channel, status);
    EXPECT_EQ(status.code, 0);
    device->traffic.clear();
  }
  i32 codeOf(auto&& step) {
    Status own;
    step(own);
    return own.code;
  }
  i32 open(const Wide& password, u32& handle) {
    return codeOf([&](Status& own) { manager.openExternalCalSession(password, handle, own); });
  }
  i32 close(u32& handle, i32 before = 0) {
    Status own;
    own.code = before;
    manager.closeExternalCalSession(closeAction::store, handle, own);
    return own.code;
  }
  tDevice device;
  Status status;
  tFamilyManager manager;
};

TEST_F(tManagerTest, ASessionNeedsAPasswordAndEndsOnce) {
  u32 handle = 0;
  EXPECT_EQ(close(handle), -200112);
  EXPECT_EQ(open(u"EXT", handle), -200110);
  EXPECT_EQ(open(u"alt", handle), 0);  // either will do
  EXPECT_EQ(device.takeMessages(), (tMessages{1, 255, 284, 284, 4, 1, 255, 284, 284, 4}));
  EXPECT_NE(handle, 0u);
  u32 second = 0, wrong = handle + 1;
  EXPECT_EQ(open(u"ext", second), -224628);
  EXPECT_EQ(open(u"", second), -200110);
  EXPECT_EQ(close(wrong), -200112);
  EXPECT_TRUE(manager.finished.empty());
  const u32 old = handle;
  EXPECT_EQ(close(handle, -1), -1);  // closes nevertheless
  EXPECT_EQ(handle, 0u);
  EXPECT_EQ(manager.finished, (std::vector<std::pair<i32, u32>>{{0, 14694u}}));
  EXPECT_EQ(close(handle = old), -200112);
}

TEST_F(tManagerTest, ADeviceThatDoesNotAnswerAcceptsNoPassword) {
  device->memory.strings[storage::password] = u"";
  tMIOEEPROMRuntimeManager storage;
  storage.initialize(device.channel, status);
  u32 handle = 0;
  for (const u32 message : {1, 255, 284}) {
    device->fail(message, -123);
    EXPECT_EQ(open(u"", handle), -123);
    EXPECT_EQ(handle, 0u);
    device->fail(message, -123);
    Status own;
    EXPECT_FALSE(tCalibrationFacts(storage).acceptsPassword(u"", own)) << message;
  }
  EXPECT_EQ(open(u"", handle), 0);
}

TEST_F(tManagerTest, ChangesOnePassword) {
  const auto change = [&](const Wide& from, const Wide& to) {
    return codeOf([&](Status& own) { manager.changeExternalCalPassword(from, to, own); });
  };
  EXPECT_EQ(change(u"ext", u"12345"), -200109);
  EXPECT_EQ(change(u"wrong", u"1234"), -200110);
  device->traffic.clear();
  EXPECT_EQ(change(u"ext", u"1234"), 0);
  EXPECT_EQ(device.takeMessages(), (tMessages{1, 255, 284, 4, 1, 255, 262, 281, 263, 4}));
  u32 handle = 0;
  EXPECT_EQ(open(u"ext", handle), -200110);
  EXPECT_EQ(open(u"1234", handle), 0);
  EXPECT_EQ(device->memory.strings[storage::fixedPassword], u"alt");
}

TEST_F(tManagerTest, KeepsFiveCharactersOfInformation) {
  manager.setCalibrationInfoString(u"1234567", status);
  EXPECT_EQ(status.code, 200013);
  status.clear();
  EXPECT_EQ(manager.getCalibrationInfoString(status), u"12345");
  EXPECT_EQ(device.takeMessages(), (tMessages{1, 262, 281, 263, 4, 1, 284, 4}));
  manager.setCalibrationInfoString(u"abcde", status);
  EXPECT_EQ(manager.getCalibrationInfoStringMaxLength(status), 5u);
  EXPECT_EQ(status.code, 0);
  device->fail(281, -123);
  EXPECT_EQ(codeOf([&](Status& own) { manager.setCalibrationInfoString(u"1234567", own); }), -123);
}

TEST_F(tManagerTest, ReadsDateAndTemperatureOfEachArea) {
  constexpr u32 self = 0, external = 1;
  auto& memory = device->memory;
  memory.bytes[memory.area(value::selfCalibrationArea).address] ^= std::byte{1};
  EXPECT_EQ(manager.getCalibrationDate(self, status).seconds, 1704067201);
  EXPECT_EQ(manager.getCalibrationDate(external, status).seconds, 1704067200);
  EXPECT_EQ(manager.getCalibrationTemperature(external, status), 25);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(device.takeMessages(), (tMessages{1, 255, 280, 4, 1, 255, 280, 4, 1, 255, 280, 4}));

  std::fill_n(memory.bytes.begin() + memory.area(value::externalCalibrationArea).address, 12, std::byte{});
  const auto date = [&](u32 area) { return codeOf([&](Status& own) { manager.getCalibrationDate(area, own); }); };
  EXPECT_EQ(date(external), -200543);
  EXPECT_EQ(codeOf([&](Status& own) { manager.getCalibrationTemperature(external, own); }), -200544);
  EXPECT_EQ(date(2), -50003);
}

TEST(BaseCalibrationManager, RefusesWhatAFamilyHasToAdd) {
  tDevice device("PXIe-R814");  // without self-calibration
  Status status;
  const auto manager = createAs<nQXCAL110::iCalibrationManager>("nOSTRA100::tPXIe_QVBaseCalibrationManager", status);
  ASSERT_TRUE(manager);
  const auto codeOf = [](auto&& step) {
    Status own;
    step(own);
    return own.code;
  };
  u32 handle = 0;
  EXPECT_EQ(codeOf([&](Status& own) { manager->getCalibrationDate(0, own); }), -50004);
  EXPECT_EQ(codeOf([&](Status& own) { manager->getCalibrationInfoString(own); }), -50004);
  EXPECT_EQ(codeOf([&](Status& own) { manager->openExternalCalSession(u"ext", handle, own); }), -200445);

  manager->initialize(device.channel, status);
  EXPECT_EQ(manager->getCalibrationDate(0, status), tPALTime());
  EXPECT_EQ(manager->getCalibrationTemperature(0, status), 0);
  EXPECT_FALSE(manager->isSelfCalibrationSupported(status));
  EXPECT_EQ(manager->getExternalCalibrationInterval(status), 12u);
  auto* collector = interfaceOf<nQXCAL110::iCalibrationDataCollector>(*manager, status);
  ASSERT_TRUE(collector);
  EXPECT_EQ(interfaceOf<nQXCAL110::iCalibrationManager>(*manager, status), nullptr);
  EXPECT_EQ(status.code, 0);
  nQXCAL110::tCalibrationContext context;
  EXPECT_EQ(codeOf([&](Status& own) { collector->adjustCalibrationStep(context, own); }), -200445);
  EXPECT_EQ(codeOf([&](Status& own) { manager->selfCalibrate(own); }), -200445);
  manager->openExternalCalSession(u"ext", handle, status);
  EXPECT_EQ(codeOf([&](Status& own) { manager->closeExternalCalSession(0, handle, own); }), -200445);
}

struct tChannelsTest : tManagerTest {
  tChannelsTest() : tManagerTest("PXIe-R838") {}
};
TEST_F(tChannelsTest, AreFoundByNameAndNumber) {
  const tDeviceChannels& channels = manager.channels;
  channels.checkChannelDevice(u"dEV1/ao0", status);
  EXPECT_EQ(channels.findOutputChannelRecord(u"Dev1/AO3", status)->hardware, 3u);
  EXPECT_EQ(channels.parseOutputChannelNumbers(u"Dev1/ao5, Dev1/ao0:1", status), (std::vector<u32>{5, 0, 1}));
  EXPECT_EQ(status.code, 0);

  const struct {
    Wide name;
    i32 code;
    std::vector<u32> numbers;
  } cases[] = {{u"Dev1/ao5, Dev2/ao0", -200444, {5}},
               {u"Dev1/ao5, Dev1/ao0/1", -200050, {5}},
               {u"ao1", -200050, {}},
               {u"", -200099, {}}};
  for (const auto& [name, code, numbers] : cases) {
    Status own;
    EXPECT_EQ(channels.parseOutputChannelNumbers(name, own), numbers);
    EXPECT_EQ(own.code, code);
  }
  EXPECT_EQ(channels.findAIChannelRecord(u"Dev1/ao1", status), nullptr);
  EXPECT_EQ(status.code, -200050);
  const auto& items = dynamic_cast<Description&>(*status.getDescription()).getEntries();
  ASSERT_EQ(items.size(), 2u);
  EXPECT_EQ(items[0].number, report::device);
  EXPECT_EQ(items[1].number, report::physicalChannel);
  EXPECT_EQ(channels.findChannelRecordByIndex(0, status = Status()), nullptr);  // it has no inputs
  EXPECT_EQ(status.code, -50003);
}
TEST_F(tManagerTest, FindsInputsByTheirPosition) {
  EXPECT_EQ(manager.channels.findChannelRecordByIndex(7, status),
            manager.channels.findAIChannelRecord(u"Dev1/ai7", status));
  EXPECT_EQ(status.code, 0);
}
}  // namespace
}  // namespace nOSTRA100
