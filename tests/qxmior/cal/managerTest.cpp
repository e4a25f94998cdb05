// Sessions of external calibration: password, steps, commit and cancellation.
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/baseCalibrationManager.h"
#include "qxmior/cal/calibrationFacts.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
struct tFamilyManager : tPXIe_QVBaseCalibrationManager {
  using tPXIe_QVBaseCalibrationManager::tPXIe_QVBaseCalibrationManager;
  std::vector<std::string> done;
  bool isReady = true;
  i32 storeCode = 0;
  bool isReadyToCommit(u32, Status&) override { return isReady; }
  void storeConstants(u32 area, Status& status) override {
    done.push_back("store " + std::to_string(area));
    status.mergeCode(storeCode);
  }
  void revertConstants(Status& status) override { done.push_back(status.isFatal() ? "?" : "revert"); }
  void forgetCalibrators() override { done.push_back("forget"); }

  void prepare(tCalibrationContext&, Status&) { done.push_back("prepare"); }
  void adjust(tCalibrationContext&, Status&) { done.push_back("adjust"); }
  void adjustTimebase(tCalibrationContext&, Status&) { done.push_back("adjust timebase"); }
  void tell(tCalibrationContext&, Status&) { done.push_back("tell"); }
  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {
        {.operation = eOperation::setup, .step = calibrationStep::setUpNessik, .run = call<&tFamilyManager::prepare>},
        {eOperation::adjust, calibrationStep::adjustInput, calibrationProcedure::adjust, call<&tFamilyManager::adjust>},
        {eOperation::adjust, calibrationStep::adjustTimebase, calibrationProcedure::adjust,
         call<&tFamilyManager::adjustTimebase>},
        {.operation = eOperation::info, .run = call<&tFamilyManager::tell>}};
    return steps;
  }
  using tPXIe_QVBaseCalibrationManager::channels, tPXIe_QVBaseCalibrationManager::finishExternalCalibration,
      tPXIe_QVBaseCalibrationManager::resolveInputs, tPXIe_QVBaseCalibrationManager::storage;
};

using tDone = std::vector<std::string>;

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
  EXPECT_EQ(close(handle), code::wrongSession);
  EXPECT_EQ(open(u"EXT", handle), code::passwordWrong);
  EXPECT_EQ(open(u"alt", handle), 0);  // either will do
  EXPECT_EQ(device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgSelectArea, kRuntimeMsgReadString, kRuntimeMsgReadString,
                       action::uncommit, action::commit, kRuntimeMsgSelectArea, kRuntimeMsgReadString,
                       kRuntimeMsgReadString, action::uncommit}));
  EXPECT_NE(handle, 0u);
  u32 second = 0, wrong = handle + 1;
  EXPECT_EQ(open(u"ext", second), code::sessionAlreadyOpen);
  EXPECT_EQ(open(u"", second), code::passwordWrong);
  EXPECT_EQ(close(wrong), code::wrongSession);
  EXPECT_EQ(manager.done, tDone{"forget"});  // steps from before the session
  manager.done.clear();
  const u32 old = handle;
  EXPECT_EQ(close(handle, -1), -1);  // closes nevertheless
  EXPECT_EQ(handle, 0u);
  EXPECT_EQ(manager.done, (tDone{"revert", "forget"}));
  EXPECT_EQ(close(handle = old), code::wrongSession);
}

TEST_F(tManagerTest, ASessionStoresWhatIsReadyAndRevertsTheRest) {
  const struct {
    i32 action;
    bool isReady;
    i32 storeCode;
    tDone done;
  } cases[] = {{closeAction::store, true, 0, {"store 14694", "forget"}},
               {closeAction::store, false, 0, {"revert", "forget"}},
               {closeAction::store, true, -123, {"store 14694", "revert", "forget"}},
               {1, true, 0, {"revert", "forget"}}};
  for (const auto& [action, isReady, storeCode, done] : cases) {
    SCOPED_TRACE(testing::Message() << action << ' ' << isReady << ' ' << storeCode);
    u32 handle = 0;
    ASSERT_EQ(open(u"ext", handle), 0);
    manager.isReady = isReady;
    manager.storeCode = storeCode;
    manager.done.clear();
    EXPECT_EQ(codeOf([&](Status& own) { manager.closeExternalCalSession(action, handle, own); }), storeCode);
    EXPECT_EQ(manager.done, done);
  }
  manager.done.clear();
  manager.storeCode = 0;
  manager.finishExternalCalibration(closeAction::store, value::selfCalibrationArea, status);
  EXPECT_EQ(manager.done, tDone{"store 14693"});  // a session that is open keeps its points
}

TEST_F(tManagerTest, FindsAStepByWhatTheContextSays) {
  using tOperation = void (tPXIe_QVBaseCalibrationManager::*)(nQXCAL110::tCalibrationContext&, Status&);
  constexpr tOperation setup = &tPXIe_QVBaseCalibrationManager::setupCalibrationStep,
                       adjust = &tPXIe_QVBaseCalibrationManager::adjustCalibrationStep,
                       info = &tPXIe_QVBaseCalibrationManager::getCalibrationStepInfo;
  const struct {
    tOperation operation;
    i32 step, procedure, code;
    tDone done;
  } cases[] = {
      {setup, calibrationStep::setUpNessik, 0, 0, {"prepare"}},  // needs no procedure
      {adjust, calibrationStep::setUpNessik, calibrationProcedure::adjust, code::calibrationNotSupported, {}},
      {adjust, calibrationStep::adjustTimebase, calibrationProcedure::adjust, 0, {"adjust timebase"}},
      {adjust,
       calibrationStep::adjustTimebase,
       calibrationProcedure::recordTemperature,
       code::calibrationNotSupported,
       {}},
      {adjust, calibrationStep::adjustTimebase, 0, code::internalInconsistency, {}},
      {info, 0, 0, 0, {"tell"}},
  };
  u32 handle = 0;
  for (const bool isOpen : {false, true}) {
    EXPECT_EQ(isOpen ? open(u"ext", handle) : 0, 0);
    for (const auto& [operation, step, procedure, code, done] : cases) {
      SCOPED_TRACE(testing::Message() << step << " in a session: " << isOpen);
      const bool isRefused = code == 0 && !isOpen && operation != info;  // nobody would store what it finds
      nQXCAL110::tCalibrationContext context;
      context.values[calibrationKey::step] = std::make_unique<nQXAVL100::tValue<i32>>(step);
      if (procedure) context.values[calibrationKey::procedure] = std::make_unique<nQXAVL100::tValue<i32>>(procedure);
      manager.done.clear();
      EXPECT_EQ(codeOf([&](Status& own) { (manager.*operation)(context, own); }), isRefused ? code::notFound : code);
      EXPECT_EQ(manager.done, isRefused ? tDone{} : done);
    }
  }
}

TEST_F(tManagerTest, ResolvesTheInputsOfAContext) {
  std::vector<Wide> names;
  EXPECT_EQ(listInputs(u"Dev1", names, status), u"Dev1/ai0:31");
  EXPECT_EQ(names.size(), 32u);
  nQXCAL110::tCalibrationContext context;
  context.values[attribute::physicalChannelName] = std::make_unique<nQXAVL100::tValue<Wide>>(u"Dev1/ai7, Dev1/ai0:1");
  EXPECT_EQ(manager.resolveInputs(context, status), (std::vector<u32>{7, 0, 1}));
  EXPECT_EQ(status.code, 0);
  context.values[attribute::physicalChannelName] = std::make_unique<nQXAVL100::tValue<Wide>>(u"Dev2/ai0");
  EXPECT_TRUE(manager.resolveInputs(context, status).empty());
  EXPECT_EQ(status.code, code::channelsDoNotFit);
}

struct tHeldStorageTest : tManagerTest {
  tHeldStorageTest() : tManagerTest("PXIe-R812") {
    holding.initialize(device.channel, status);
    EXPECT_EQ(open(), 0);
    device->traffic.clear();
  }
  i32 open() {
    return codeOf([&](Status& own) { holding.openExternalCalSession(u"ext", handle, own); });
  }
  tFamilyManager holding{{.isStorageHeld = true}};
  u32 handle = 0;
};
TEST_F(tHeldStorageTest, KeepsNewConstantsUntilTheirCommit) {
  auto& storage = holding.storage;
  storage.writeCalibrationTemperature(31, status);
  EXPECT_GT(holding.getCalibrationDate(1, status).seconds, 0);
  holding.getCalibrationDate(0, status);
  holding.setCalibrationInfoString(u"abc", status);
  holding.changeExternalCalPassword(u"ext", u"new", status);
  const tMessages messages = device.takeMessages();
  EXPECT_EQ(std::ranges::count(messages, 1u) + std::ranges::count(messages, 4u), 0);
  EXPECT_EQ(storage.queryArea(status), u32{value::externalCalibrationArea});
  EXPECT_EQ(holding.getCalibrationTemperature(1, status), 31);
  storage.commitArea(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(manager.getCalibrationTemperature(1, status), 31);
  holding.closeExternalCalSession(closeAction::store, handle, status);
  EXPECT_FALSE(storage.isHeld());
  EXPECT_EQ(device.takeMessages().back(), 4u);
}
TEST_F(tHeldStorageTest, ASessionWithoutStorageDoesNotOpen) {
  holding.closeExternalCalSession(1, handle, status);
  constexpr u32 forThePassword = 4;  // messages
  for (const u32 answered : {0, 1}) {
    SCOPED_TRACE(answered);
    device->failAfter(forThePassword + answered, -123);
    handle = 7;
    EXPECT_EQ(open(), -123);
    EXPECT_EQ(handle, 0u);
    EXPECT_FALSE(holding.storage.isHeld());
  }
  EXPECT_EQ(open(), 0);
}

TEST_F(tManagerTest, ADeviceThatDoesNotAnswerAcceptsNoPassword) {
  device->memory.strings[storage::password] = u"";
  tMIOEEPROMRuntimeManager storage;
  storage.initialize(device.channel, status);
  u32 handle = 0;
  for (const u32 message : {action::commit, kRuntimeMsgSelectArea, kRuntimeMsgReadString}) {
    SCOPED_TRACE(message);
    device->fail(message, -123);
    EXPECT_EQ(open(u"", handle), -123);
    EXPECT_EQ(handle, 0u);
    device->fail(message, -123);
    Status own;
    EXPECT_FALSE(tCalibrationFacts(storage).acceptsPassword(u"", own));
  }
  EXPECT_EQ(open(u"", handle), 0);
}

TEST_F(tManagerTest, ChangesOnePassword) {
  const auto change = [&](const Wide& from, const Wide& to) {
    return codeOf([&](Status& own) { manager.changeExternalCalPassword(from, to, own); });
  };
  EXPECT_EQ(change(u"ext", u"12345"), code::passwordTooLong);
  EXPECT_EQ(change(u"wrong", u"1234"), code::passwordWrong);
  device->traffic.clear();
  EXPECT_EQ(change(u"ext", u"1234"), 0);
  EXPECT_EQ(device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgSelectArea, kRuntimeMsgReadString, action::uncommit, action::commit,
                       kRuntimeMsgSelectArea, kRuntimeMsgBeginWrite, kRuntimeMsgWriteStringWithId, kRuntimeMsgEndAccess,
                       action::uncommit}));
  u32 handle = 0;
  EXPECT_EQ(open(u"ext", handle), code::passwordWrong);
  EXPECT_EQ(open(u"1234", handle), 0);
  EXPECT_EQ(device->memory.strings[storage::fixedPassword], u"alt");
}

TEST_F(tManagerTest, KeepsFiveCharactersOfInformation) {
  manager.setCalibrationInfoString(u"1234567", status);
  EXPECT_EQ(status.code, code::textCut);
  status.clear();
  EXPECT_EQ(manager.getCalibrationInfoString(status), u"12345");
  EXPECT_EQ(device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgBeginWrite, kRuntimeMsgWriteStringWithId, kRuntimeMsgEndAccess,
                       action::uncommit, action::commit, kRuntimeMsgReadString, action::uncommit}));
  manager.setCalibrationInfoString(u"abcde", status);
  EXPECT_EQ(manager.getCalibrationInfoStringMaxLength(status), 5u);
  EXPECT_EQ(status.code, 0);
  device->fail(kRuntimeMsgWriteStringWithId, -123);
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
  EXPECT_EQ(device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgSelectArea, kRuntimeMsgReadProperty, action::uncommit, action::commit,
                       kRuntimeMsgSelectArea, kRuntimeMsgReadProperty, action::uncommit, action::commit,
                       kRuntimeMsgSelectArea, kRuntimeMsgReadProperty, action::uncommit}));

  const auto date = [&](u32 area) { return codeOf([&](Status& own) { manager.getCalibrationDate(area, own); }); };
  for (const std::byte none : {std::byte{}, std::byte{0xFF}}) {  // never written, erased
    std::fill_n(memory.bytes.begin() + memory.area(value::externalCalibrationArea).address, 12, none);
    EXPECT_EQ(date(external), code::noCalibrationDate);
    EXPECT_EQ(codeOf([&](Status& own) { manager.getCalibrationTemperature(external, own); }),
              code::noCalibrationTemperature);
  }
  EXPECT_EQ(date(2), code::selectorOutOfRange);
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
  EXPECT_EQ(codeOf([&](Status& own) { manager->getCalibrationDate(0, own); }), code::notFound);
  EXPECT_EQ(codeOf([&](Status& own) { manager->getCalibrationInfoString(own); }), code::notFound);
  EXPECT_EQ(codeOf([&](Status& own) { manager->openExternalCalSession(u"ext", handle, own); }),
            code::calibrationNotSupported);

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
  EXPECT_EQ(codeOf([&](Status& own) { collector->adjustCalibrationStep(context, own); }),
            code::calibrationNotSupported);
  EXPECT_EQ(codeOf([&](Status& own) { manager->selfCalibrate(own); }), code::calibrationNotSupported);
  manager->openExternalCalSession(u"ext", handle, status);
  EXPECT_EQ(codeOf([&](Status& own) { manager->closeExternalCalSession(0, handle, own); }),
            code::calibrationNotSupported);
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
  } cases[] = {{u"Dev1/ao5, Dev2/ao0", code::channelsDoNotFit, {5}},
               {u"Dev1/ao5, Dev1/ao0/1", code::channelNameInvalid, {5}},
               {u"ao1", code::channelNameInvalid, {}},
               {u"", code::noChannels, {}}};
  for (const auto& [name, code, numbers] : cases) {
    SCOPED_TRACE(testing::PrintToString(name));
    Status own;
    EXPECT_EQ(channels.parseOutputChannelNumbers(name, own), numbers);
    EXPECT_EQ(own.code, code);
  }
  EXPECT_EQ(channels.findAIChannelRecord(u"Dev1/ao1", status), nullptr);
  EXPECT_EQ(status.code, code::channelNameInvalid);
  const auto& items = dynamic_cast<Description&>(*status.getDescription()).getEntries();
  ASSERT_EQ(items.size(), 2u);
  EXPECT_EQ(items[0].number, report::device);
  EXPECT_EQ(items[1].number, report::physicalChannel);
  EXPECT_EQ(channels.findChannelRecordByIndex(0, status = Status()), nullptr);  // it has no inputs
  EXPECT_EQ(status.code, code::selectorOutOfRange);
}
TEST_F(tManagerTest, FindsInputsByTheirPosition) {
  EXPECT_EQ(manager.channels.findChannelRecordByIndex(7, status),
            manager.channels.findAIChannelRecord(u"Dev1/ai7", status));
  EXPECT_EQ(status.code, 0);
}
}  // namespace
}  // namespace nOSTRA100
