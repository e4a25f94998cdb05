// A module's firmware is updated.
#include <future>
#include <set>
#include <thread>

#include "platform/qxmdbgu/create.h"
#include "qxmior/firmware/autoUpdate.h"
#include "stage.h"

namespace {
using namespace nOSTRA100;
using nQXAVL100::tValue;
constexpr i32 kFailure = -9;

struct tUpdate : tFirmwareStage {
  void expectClean() {  // the module serves again, and nobody was told of a failure
    EXPECT_FALSE(module->isInUpdateMode());
    EXPECT_EQ(countCommands(kDriverCmdReportUpdateFailure), 0u);
  }
};

TEST_F(tUpdate, WritesTheImageAndTellsOfIt) {
  const auto manager = makeManager();
  std::vector<u32> steps;
  module->before = [&](u32 command, Status&) {
    i32 state = 0;
    u32 progress = 0;
    Status result, own;
    manager->getStatus(state, progress, result, own);
    if (command == kDriverCmdLeaveUpdateMode) {
      EXPECT_EQ(state, firmwareState::begun);
      EXPECT_EQ(module->memory.get<u32>(4), 0u);
    }
    if (command == kDriverCmdGetSerialNumber) {
      EXPECT_EQ(state, firmwareState::settingUp);
    }
    for (int i = 0; command == kDriverCmdEraseFlash && i < 2; ++i) makeManager();  // come and go without a report
    if (steps.empty() || steps.back() != progress) steps.push_back(progress);
  };
  manager->performUpdateIfNeeded(status);
  module->before = nullptr;
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(steps, (std::vector<u32>{0xFFFFFFFF, 0, 50, 100}));
  EXPECT_TRUE(module->holdsNewImage());
  expectClean();
  Wide version;
  manager->getInstalledFirmwareVersion(version, status);
  EXPECT_EQ(version, u"2.0.0.0");
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_TRUE(log.lines[0].starts_with("dedoza 40 Successfully updated firmware on device with S/N 0x"));
  EXPECT_TRUE(log.lines[0].ends_with(" from version 0.9.0.0 to version 2.0.0.0.\n")) << log.lines[0];
  EXPECT_FALSE(manager->needsUpdate(version, status));
}

TEST_F(tUpdate, CountsProgressInBytes) {
  static constexpr u32 size = 5000;  // no multiple of a chunk
  writeImageFile(size);
  module->after = [](u32 command, std::byte* reply) {
    if (command == kDriverCmdGetFlashRegion && std::memcmp(reply, &kImageSize, 4) == 0) std::memcpy(reply, &size, 4);
  };
  const auto manager = makeManager();
  nQXMRL120::tDriverProxy proxy(module->getGUID(), status);
  send<>(proxy, kDriverCmdEnterUpdateMode, status);
  std::set<u32> steps;
  module->before = [&](u32, Status&) {
    i32 state = 0;
    u32 progress = 0;
    Status result, own;
    manager->getStatus(state, progress, result, own);
    steps.insert(progress);
  };
  manager->performUpdateIfNeeded(status);
  module->before = nullptr;
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(steps, (std::set<u32>{0, 81, 100, 0xFFFFFFFF}));
}

TEST_F(tUpdate, IsRefusedForAWrongImage) {
  const struct {
    const char* name;
    std::function<void()> prepare;
    i32 code;
  } cases[] = {
      {"missing", [&] { std::remove((directory + "firmware/new.bin").c_str()); }, code::firmwareImageInvalid},
      {"a directory", [&] { listFirmware(u"new", kNewVersion, u"firmware"); }, code::firmwareImageInvalid},
      {"empty", [&] { writeImageFile(0); }, code::firmwareImageInvalid},
      {"too short for its numbers", [&] { writeImageFile(7); }, code::firmwareImageInvalid},
      {"of another model", [&] { writeImageFile(kImageSize, 1); }, code::firmwareImageInvalid},
      {"a byte too short", [&] { writeImageFile(kImageSize - 1); }, code::imageSizeWrong},
      {"a byte too long", [&] { writeImageFile(kImageSize + 1); }, code::imageSizeWrong},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    listFirmware(u"new", kNewVersion, u"firmware\\new.bin");
    test.prepare();
    const auto manager = makeManager();
    Status own;
    const std::vector<std::byte> before = module->memory.bytes;
    nQXMRL120::tDriverProxy proxy(module->getGUID(), own);
    send<>(proxy, kDriverCmdEnterUpdateMode, own);  // as for a module that was just plugged in
    manager->performUpdateIfNeeded(own);
    EXPECT_EQ(own.code, test.code);
    EXPECT_EQ(module->memory.bytes, before);
    EXPECT_FALSE(module->isInUpdateMode());
    EXPECT_EQ(countCommands(kDriverCmdReportUpdateFailure), 1u);
    module->traffic.clear();
  }
}

// Lets each command of an update fail, one after the other, and then has the module unplugged at each of them.
TEST_F(tUpdate, NeverClaimsAVersionThatTheModuleDoesNotHold) {
  const std::vector<std::byte> fresh = module->memory.bytes;
  for (const bool isUnplugged : {false, true}) {
    bool isOver = false;
    for (u32 failing = 0; !isOver; ++failing) {
      SCOPED_TRACE((isUnplugged ? "unplugged at " : "failing at ") + std::to_string(failing));
      ASSERT_LT(failing, 1000u);
      module->memory.bytes = fresh;
      module->traffic.clear();
      log.lines.clear();
      u32 count = 0, failed = 0;
      bool hasBegun = false;  // before that, a failure may also mean that no update is due
      module->before = [&](u32 command, Status& own) {
        hasBegun = hasBegun || command == kDriverCmdEnterUpdateMode;
        if (count++ != failing) return;
        failed = command;
        if (isUnplugged) modules::unplug(module->getGUID());
        own.mergeCode(kFailure);
      };
      Status own;
      nQXMRL120::tDriverProxy proxy(module->getGUID(), own);
      auto manager = std::make_unique<tDeviceFirmwareManager>();
      manager->initialize(caps, false, proxy, own);
      manager->performUpdateIfNeeded(own);
      const bool isReported = countCommands(kDriverCmdReportUpdateFailure) > 0;
      manager.reset();
      module->before = nullptr;
      isOver = count <= failing;

      EXPECT_FALSE(module->claimsTooMuch());
      if (hasBegun && own.isFatal()) {
        EXPECT_EQ(log.lines.size(), 1u);
        EXPECT_TRUE(isReported || isUnplugged || failed == kDriverCmdReportUpdateFailure);
      }
      EXPECT_TRUE(!hasBegun || own.isFatal() || module->holdsNewImage());
      for (const std::string& line : log.lines) {
        const bool isSuccess = line.find("Successfully") != line.npos;
        const bool isComplete = module->installedVersion() == kNewVersion && module->memory.get<u32>(4) == 0;
        EXPECT_EQ(isSuccess, isComplete && failed != kDriverCmdLeaveUpdateMode) << line;
      }
      if (isUnplugged) {
        modules::plugIn(module);
        nQXMRL120::tDriverProxy again(module->getGUID(), status);
        send<>(again, kDriverCmdLeaveUpdateMode, status);  // a module starts in normal mode
      }
      EXPECT_FALSE(module->isInUpdateMode());
    }
  }
}

TEST_F(tUpdate, IsDueByTheVersionsOnBothSides) {
  constexpr u32 next = kInterface + 1, previous = kInterface - 1;
  const auto setRunning = [&](u32 newest, u32 oldest) {
    const u32 words[] = {newest, oldest};
    std::memcpy(&module->memory.bytes[0x8000], words, sizeof words);
  };
  const auto setInstalled = [&](u32 version) { std::memcpy(&module->memory.bytes[0x1A], &version, sizeof version); };
  const auto disableAll = [&](u32 isDisabled) {
    os::registry::set(u"SYSTEM\\CurrentControlSet\\Services\\ostrak\\Parameters", u"DisableAutoUpdate", isDisabled);
  };
  const struct {
    const char* name;
    std::function<void()> prepare;
    bool isDue;
    i32 code = 0;
  } cases[] = {
      {"older version", [] {}, true},
      {"same version", [&] { setInstalled(kNewVersion); }, false},
      {"newer version", [&] { setInstalled(kNewVersion + 1); }, false},
      {"too new for the driver", [&] { setInstalled(kNewVersion), setRunning(next, next); }, true},
      {"too old for the driver", [&] { setInstalled(kNewVersion), setRunning(previous, previous); }, true},
      {"newer than the catalogue", [&] { setRunning(next, kInterface); }, false},
      {"record unreadable", [&] { module->memory.bytes[0x16] = {}; }, true},
      {"switched off", [&] { setAutoUpdate(false); }, false},
      {"switched off for all modules", [&] { disableAll(1); }, false},
      {"no switch", [&] { module->memory.bytes[0x10] = {}; }, false, code::internalInconsistency},
      {"simulated", [&] { module->isSimulated = true; }, false},
      {"module does not answer", [&] { module->fail(kDriverCmdGetFirmwareVersionWords, kFailure); }, false, kFailure},
      {"module answers once",
       [&] {
         module->before = [&, count = 0](u32 command, Status& own) mutable {
           if (command == kDriverCmdGetFirmwareVersionWords && ++count == 2) own.mergeCode(kFailure);
         };
       },
       true},
      {"nothing compatible",
       [&] {
         listFirmware(u"new", kNewVersion, u"firmware\\new.bin", previous, previous);
         listFirmware(u"1", modules::kInstalledVersion, u"firmware\\PXIe-R869.bin", next, next);
       },
       false},
  };
  const std::vector<std::byte> fresh = module->memory.bytes;
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    module->memory.bytes = fresh;
    module->isSimulated = false;
    module->before = nullptr;
    disableAll(0);
    test.prepare();
    const auto manager = makeManager();
    Status own;
    Wide version;
    EXPECT_EQ(manager->needsUpdate(version, own), test.isDue);
    EXPECT_EQ(own.code, test.code);
    EXPECT_TRUE(!test.isDue || version == u"2.0.0.0");
  }
  listFirmware(u"1", modules::kInstalledVersion, u"firmware\\PXIe-R869.bin");
}

TEST_F(tUpdate, LeavesSimulatedModulesAlone) {
  module->isSimulated = true;
  const std::vector<std::byte> before = module->memory.bytes;
  const auto manager = makeManager();
  Wide version = u"any";
  manager->getInstalledFirmwareVersion(version, status);
  EXPECT_EQ(version, u"");
  manager->performUpdateIfNeeded(status);
  manager->resetAttribute(attribute::automaticFirmwareUpdate, status);
  EXPECT_EQ(status.code, 0);
  manager->createFirmwareAction(status)->startUpdate(1, u"2.0.0.0", status);
  EXPECT_EQ(status.code, code::automaticUpdateEnabled);
  EXPECT_EQ(module->memory.bytes, before);
}

TEST_F(tUpdate, JudgesVersions) {
  listFirmware(u"late", 0x03000000, u"x", kInterface + 2, kInterface + 1);
  listFirmware(u"early", 0x01010000, u"x", kInterface - 1, kInterface - 2);
  const auto manager = makeManager();
  auto* verifier = interfaceOf<iFirmwareCompatibilityVerifier>(*manager, status);
  ASSERT_TRUE(verifier);
  const struct {
    Wide version;
    i32 code;
  } cases[] = {{u"2.0.0.0", 0},
               {u"3.0.0.0", code::firmwareTooNew},
               {u"1.1.0.0", code::firmwareTooOld},
               {u"0.9.0.0", 0},  // no longer offered, but installed
               {u"0.8.0.0", code::versionNotFound}};
  for (const auto& test : cases) {
    SCOPED_TRACE(testing::PrintToString(test.version));
    Status compatibility;
    verifier->verifyCompatibility(test.version, compatibility, status);
    EXPECT_EQ(compatibility.code, test.code);
    EXPECT_EQ(status.code, 0);
  }
  const u32 future[] = {kInterface + 2, kInterface + 1};  // the module runs what this driver cannot use
  std::memcpy(&module->memory.bytes[0x8000], future, sizeof future);
  nQXMRL120::tDriverProxy proxy(module->getGUID(), status);
  for (const i32 code : {code::firmwareTooNew, code::updateRunning}) {
    Status compatibility;
    verifier->verifyCompatibility(u"0.9.0.0", compatibility, status);
    EXPECT_EQ(compatibility.code, code);
    send<>(proxy, kDriverCmdEnterUpdateMode, status);
  }
  std::vector<Wide> versions;
  Wide preferred;
  verifier->getAvailableVersions(versions, preferred, status);
  EXPECT_EQ(versions, (std::vector<Wide>{u"3.0.0.0", u"2.0.0.0", u"1.1.0.0", u"1.0.0.0"}));
  EXPECT_EQ(preferred, u"2.0.0.0");
  os::registry::erase(Wide(kCatalogue) + u"late");
  os::registry::erase(Wide(kCatalogue) + u"early");
}

struct tAction : tUpdate {
  std::unique_ptr<tDeviceFirmwareManager> manager;
  tAction() {
    setAutoUpdate(false);
    manager = makeManager();
  }
  i32 poll(Status& result) const {
    i32 state = 0;
    u32 progress = 0;
    Status own;
    manager->getStatus(state, progress, result, own);
    EXPECT_EQ(own.code, 0);
    return state;
  }
  i32 waitForEnd(Status& result) const {
    i32 state = firmwareState::begun;
    while (state != firmwareState::ready && state != firmwareState::failed) {
      std::this_thread::yield();
      state = poll(result);
    }
    return state;
  }
  i32 start(const Wide& version, u32 force = 0) const {
    Status own;
    if (auto* action = manager->createFirmwareAction(own)) action->startUpdate(force, version, own);
    return own.code;
  }
};

TEST_F(tAction, RunsInTheBackgroundOneAtATime) {
  std::atomic<bool> mayGoOn = false;
  module->before = [&](u32 command, Status&) {
    if (command == kDriverCmdEraseFlash) mayGoOn.wait(false);
  };
  auto* action = manager->createFirmwareAction(status);
  ASSERT_TRUE(action);
  action->startUpdate(0, u"2.0.0.0", status);
  EXPECT_EQ(status.code, 0);
  Status second;
  action->startUpdate(0, u"2.0.0.0", second);
  EXPECT_EQ(second.code, code::updateRunning);
  EXPECT_EQ(start(u"2.0.0.0"), code::updateRunning);
  mayGoOn = true;
  mayGoOn.notify_all();
  Status result;
  EXPECT_EQ(waitForEnd(result), firmwareState::ready);
  EXPECT_EQ(result.code, 0);
  EXPECT_TRUE(module->holdsNewImage());
  expectClean();
  EXPECT_EQ(start(u"2.0.0.0"), code::versionAlreadyInstalled);
  EXPECT_EQ(start(u"2.0.0.0", 1), 0);
  EXPECT_EQ(waitForEnd(result), firmwareState::ready);
}

TEST_F(tAction, MayEndWithANotice) {  // the module has left its update mode, but has something to say
  constexpr i32 notice = -201177;
  std::vector<i32> states;
  module->before = [&](u32 command, Status& own) {
    if (command == kDriverCmdLeaveUpdateMode) {
      module->tModule::control(command, nullptr, nullptr, own);
      own.mergeCode(notice);
    }
    Status meanwhile;
    if (module->holdsNewImage()) states.push_back(poll(meanwhile));
  };
  EXPECT_EQ(start(u"2.0.0.0"), 0);
  Status result;
  EXPECT_EQ(waitForEnd(result), firmwareState::ready);
  module->before = nullptr;
  EXPECT_EQ(result.code, notice);
  EXPECT_EQ(states.back(), firmwareState::settingUpWithNotice);
  EXPECT_EQ(module->installedVersion(), kNewVersion);
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_TRUE(log.lines[0].starts_with("dedoza 40 Successfully updated")) << log.lines[0];

  EXPECT_EQ(start(u"2.0.0.0", 1), 0);
  Status next;
  EXPECT_EQ(waitForEnd(next), firmwareState::ready);
  EXPECT_EQ(next.code, 0);
}

TEST_F(tAction, MakesWayForAnotherOnlyWhenItHasEnded) {
  std::atomic<bool> isErasing = false, mayGoOn = false;
  module->before = [&](u32 command, Status&) {
    if (command != kDriverCmdEraseFlash) return;
    isErasing = true;
    isErasing.notify_all();
    mayGoOn.wait(false);
  };
  auto* action = manager->createFirmwareAction(status);
  ASSERT_TRUE(action);
  action->startUpdate(0, u"2.0.0.0", status);
  EXPECT_EQ(status.code, 0);
  isErasing.wait(false);
  Status refused;
  action->unsupported2(refused);  // which admits another action
  EXPECT_EQ(refused.code, code::notSupported);
  auto next = std::async(std::launch::async, [&] { return manager->createFirmwareAction(status); });
  Status result;
  while (poll(result) != firmwareState::begun) std::this_thread::yield();
  EXPECT_EQ(next.wait_for(std::chrono::milliseconds(20)), std::future_status::timeout);
  mayGoOn = true;
  mayGoOn.notify_all();
  ASSERT_TRUE(next.get());
  EXPECT_EQ(status.code, 0);
  EXPECT_TRUE(module->holdsNewImage());
}

TEST_F(tAction, LeavesItsFailureInTheResult) {
  module->fail(kDriverCmdEraseFlash, kFailure);
  EXPECT_EQ(start(u"2.0.0.0"), 0);
  Status result;
  EXPECT_EQ(waitForEnd(result), firmwareState::failed);
  EXPECT_EQ(result.code, kFailure);
  EXPECT_EQ(start(u"2.0.0.0"), code::updateRunning);  // this manager admits no other
  EXPECT_TRUE(module->isInUpdateMode());
  manager.reset();
  EXPECT_FALSE(module->isInUpdateMode());
  const auto report = std::ranges::find(module->traffic, kDriverCmdReportUpdateFailure, &modules::tTraffic::number);
  ASSERT_NE(report, module->traffic.end());
  EXPECT_EQ(std::memcmp(report->input.data(), &code::updateInterrupted, 4), 0);
}

TEST_F(tAction, CanBeRepeatedAfterHalfAnImage) {  // though the module had that version before
  Status result;
  EXPECT_EQ(start(u"2.0.0.0"), 0);
  EXPECT_EQ(waitForEnd(result), firmwareState::ready);
  module->before = [&, writes = 0](u32 command, Status& own) mutable {
    if (command == kDriverCmdEraseFlash) writes = 1;
    if (command == kDriverCmdWriteFlash && writes > 0 && writes++ == 2) own.mergeCode(kFailure);
  };
  EXPECT_EQ(start(u"2.0.0.0", 1), 0);
  EXPECT_EQ(waitForEnd(result), firmwareState::failed);
  EXPECT_FALSE(module->claimsTooMuch());
  module->before = nullptr;
  manager = makeManager();
  EXPECT_EQ(start(u"2.0.0.0"), 0);
  EXPECT_EQ(waitForEnd(result), firmwareState::ready);
  EXPECT_TRUE(module->holdsNewImage());
  EXPECT_EQ(module->installedVersion(), kNewVersion);
}

TEST_F(tAction, ARefusedEraseLeavesTheOldVersionOnRecord) {  // the firmware runs on as before
  Status result;
  EXPECT_EQ(start(u"2.0.0.0"), 0);
  EXPECT_EQ(waitForEnd(result), firmwareState::ready);
  module->fail(kDriverCmdEraseFlash, kFailure);
  EXPECT_EQ(start(u"2.0.0.0", 1), 0);
  EXPECT_EQ(waitForEnd(result), firmwareState::failed);
  EXPECT_EQ(result.code, kFailure);
  EXPECT_TRUE(module->holdsNewImage());
  EXPECT_EQ(module->installedVersion(), kNewVersion);
}

TEST_F(tAction, WritesNothingWithoutTheAddressOfTheUpdateFlag) {
  for (const u32 address : {0u, 0xFFFFFFFFu}) {
    SCOPED_TRACE(address);
    std::memcpy(module->memory.bytes.data(), &address, sizeof address);
    const auto before = module->memory.bytes;
    Status result;
    EXPECT_EQ(start(u"2.0.0.0"), 0);
    EXPECT_EQ(waitForEnd(result), firmwareState::failed);
    EXPECT_EQ(result.code, code::internalInconsistency);
    EXPECT_EQ(module->memory.bytes, before);
    manager = makeManager();
  }
}

TEST_F(tAction, IsRefusedWhileUpdatesAreAutomatic) {
  setAutoUpdate(true);
  auto* action = manager->createFirmwareAction(status);
  for (int attempt = 0; attempt < 2; ++attempt) {  // a refused one has not begun
    action->startUpdate(0, u"2.0.0.0", status);
    EXPECT_EQ(std::exchange(status, {}).code, code::automaticUpdateEnabled);
  }
  Status result;
  EXPECT_EQ(poll(result), firmwareState::automatic);
  setAutoUpdate(false);
  const std::byte mark = std::exchange(module->memory.bytes[0x10], {});  // nobody can tell whether they are
  EXPECT_EQ(start(u"2.0.0.0"), code::internalInconsistency);
  module->memory.bytes[0x10] = mark;
  EXPECT_EQ(start(u"2.0.0.0"), 0);
  EXPECT_EQ(waitForEnd(result), firmwareState::ready);

  status.clear();
  const auto alone = createAs<nQXDCL100::iFirmwareAction>("nOSTRA100::tFirmwareAction", status);
  ASSERT_TRUE(alone);
  alone->startUpdate(1, u"2.0.0.0", status);
  EXPECT_EQ(status.code, code::internalInconsistency);
}

TEST_F(tAction, RefusedOnesMakeWayForOthers) {  // while their users may still be leaving them
  setAutoUpdate(true);
  std::vector<std::thread> users;
  for (int user = 0; user < 3; ++user) {
    users.emplace_back([&] {
      for (int round = 0; round < 200; ++round) {
        const i32 code = start(u"2.0.0.0");
        EXPECT_TRUE(code == code::automaticUpdateEnabled || code == code::updateRunning) << code;
      }
    });
  }
  for (std::thread& user : users) user.join();
}

TEST_F(tAction, EndsWithItsManager) {
  for (int round = 0; round < 20; ++round) {
    EXPECT_EQ(start(u"2.0.0.0", 1), 0);
    if (round % 2) std::this_thread::yield();
    manager.reset();
    expectClean();
    manager = makeManager();
  }
}

TEST_F(tAction, ReportsAFailureAfterItsManagerWasGivenUp) {
  std::atomic<bool> isErasing = false, mayGoOn = false;
  module->before = [&](u32 command, Status& own) {
    if (command != kDriverCmdEraseFlash) return;
    isErasing = true;
    isErasing.notify_all();
    mayGoOn.wait(false);
    own.mergeCode(kFailure);
  };
  EXPECT_EQ(start(u"2.0.0.0"), 0);
  isErasing.wait(false);
  auto end = std::async(std::launch::async, [&] { manager.reset(); });
  EXPECT_EQ(end.wait_for(std::chrono::milliseconds(20)), std::future_status::timeout);
  mayGoOn = true;
  mayGoOn.notify_all();
  end.get();
  EXPECT_FALSE(module->isInUpdateMode());
  EXPECT_EQ(countCommands(kDriverCmdReportUpdateFailure), 1u);
}

TEST_F(tAction, CanBeWatchedByManyThreads) {
  std::atomic<bool> isOver = false;
  std::vector<std::thread> watchers;
  for (int i = 0; i < 4; ++i) {
    watchers.emplace_back([&] {
      while (!isOver) {
        Status result;
        poll(result);
      }
    });
  }
  for (int round = 0; round < 30; ++round) {
    Status result;
    EXPECT_EQ(start(u"2.0.0.0", 1), 0);
    EXPECT_EQ(waitForEnd(result), firmwareState::ready);
    EXPECT_EQ(result.code, 0);
  }
  isOver = true;
  for (std::thread& watcher : watchers) watcher.join();
}

TEST_F(tAction, AttributesTellAndSwitch) {
  tValue<Wide> version;
  tValue<std::vector<Wide>> versions;
  tValue<u32> isAutomatic(7);
  manager->getAttribute(attribute::installedFirmwareVersion, version, status);
  manager->getAttribute(attribute::availableFirmwareVersions, versions, status);
  manager->getAttribute(attribute::automaticFirmwareUpdate, isAutomatic, status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(version.get(), u"0.9.0.0");
  EXPECT_EQ(versions.get(), (std::vector<Wide>{u"2.0.0.0", u"1.0.0.0"}));
  EXPECT_EQ(isAutomatic.get(), 0u);

  manager->setAttribute(attribute::automaticFirmwareUpdate, tValue<u32>(1), status);
  EXPECT_EQ(status.code, 0);
  while (countCommands(kDriverCmdEnterUpdateMode) == 0) std::this_thread::yield();
  manager->resetAttribute(attribute::automaticFirmwareUpdate, status);  // waits for the update
  EXPECT_EQ(status.code, 0);
  EXPECT_TRUE(module->holdsNewImage());
  EXPECT_TRUE(manager->isAutoUpdateDisabled(status));
  expectClean();

  Status refused, wrongType;
  manager->setAttribute(attribute::installedFirmwareVersion, version, refused);
  EXPECT_EQ(std::exchange(refused, {}).code, code::attributeNotSupported);
  manager->resetAttribute(attribute::installedFirmwareVersion, refused);
  EXPECT_EQ(refused.code, code::attributeNotSupported);
  manager->setAttribute(attribute::automaticFirmwareUpdate, version, wrongType);
  EXPECT_EQ(wrongType.code, code::wrongClass);
}

TEST_F(tUpdate, StartsOnlyWhenItIsSwitchedOn) {  // not when that is said once more
  auto manager = makeManager();
  manager->setAttribute(attribute::automaticFirmwareUpdate, tValue<u32>(1), status);
  manager.reset();
  EXPECT_EQ(countCommands(kDriverCmdEnterUpdateMode), 0u);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tAction, OnAndOffInQuickSuccession) {
  std::vector<std::thread> users;
  for (u32 user = 0; user < 3; ++user) {
    users.emplace_back([&, user] {
      for (u32 round = 0; round < 20; ++round) {
        Status own;
        manager->setAttribute(attribute::automaticFirmwareUpdate, tValue<u32>((round + user) % 2), own);
        EXPECT_EQ(own.code, 0);
        std::lock_guard lock(module->lock);
        if (round % 5 == 0 && !module->isInUpdateMode()) {
          std::memcpy(&module->memory.bytes[0x1A], &kOldVersion, sizeof kOldVersion);
        }
      }
    });
  }
  for (std::thread& user : users) user.join();
  manager.reset();
  expectClean();
}

TEST_F(tUpdate, OneManagerAtATime) {  // each module has several
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      Status own;
      nQXMRL120::tDriverProxy proxy(module->getGUID(), own);
      tDeviceFirmwareManager manager;
      manager.initialize(caps, false, proxy, own);
      manager.performUpdateIfNeeded(own);
      EXPECT_EQ(own.code, 0);
    });
  }
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(countCommands(kDriverCmdEnterUpdateMode), 1u);
  EXPECT_TRUE(module->holdsNewImage());
  expectClean();
}

TEST_F(tUpdate, KeepsWhatOthersChangeMeanwhile) {
  const auto manager = makeManager(), other = makeManager();
  std::future<void> change;
  std::atomic<bool> hasBegun = false;
  module->after = [&](u32 command, std::byte*) {  // the first reading after the image is that of the version's record
    if (command != kDriverCmdReadFlash || !module->holdsNewImage() || hasBegun.exchange(true)) return;
    change = std::async(std::launch::async, [&] {
      Status own;
      other->resetAttribute(attribute::automaticFirmwareUpdate, own);
      EXPECT_EQ(own.code, 0);
    });
    change.wait_for(std::chrono::milliseconds(50));
  };
  manager->performUpdateIfNeeded(status);
  ASSERT_TRUE(hasBegun);
  change.get();
  EXPECT_EQ(module->installedVersion(), kNewVersion);
  EXPECT_TRUE(manager->isAutoUpdateDisabled(status));
  EXPECT_EQ(status.code, 0);
}

TEST_F(tUpdate, TakesNoMemoryForAnImpossibleRegion) {  // a failing flash answers with all bits set
  nQXMRL120::tDriverProxy proxy(module->getGUID(), status);
  send<>(proxy, kDriverCmdEnterUpdateMode, status);
  module->after = [](u32 command, std::byte* reply) {
    if (command == kDriverCmdGetFlashRegion) std::memset(reply, 0xFF, sizeof(u32));
  };
  const auto manager = makeManager();
  Status own;
  manager->isAutoUpdateDisabled(own);
  EXPECT_EQ(own.code, code::outOfMemory);
}

TEST_F(tUpdate, UninitializedManagerRefusesEverything) {
  tDeviceFirmwareManager manager;
  nQXMRL120::tDriverProxy proxy(module->getGUID(), status);
  Status first;
  manager.initialize(nullptr, false, proxy, first);
  EXPECT_EQ(first.code, code::notFound);

  Wide text;
  std::vector<Wide> texts;
  tValue<u32> value;
  i32 state = 0;
  u32 progress = 0;
  Status dropped;
  const std::function<void(Status&)> operations[] = {
      [&](Status& own) { manager.createFirmwareAction(own); },
      [&](Status& own) { manager.getStatus(state, progress, dropped, own); },
      [&](Status& own) { manager.getAttribute(attribute::automaticFirmwareUpdate, value, own); },
      [&](Status& own) { manager.setAttribute(attribute::automaticFirmwareUpdate, value, own); },
      [&](Status& own) { manager.resetAttribute(attribute::automaticFirmwareUpdate, own); },
      [&](Status& own) { manager.getInstalledFirmwareVersion(text, own); },
      [&](Status& own) { manager.getAvailableVersions(texts, text, own); },
      [&](Status& own) { manager.needsUpdate(text, own); },
      [&](Status& own) { manager.performUpdateIfNeeded(own); },
  };
  for (const auto& operation : operations) {
    Status own;
    operation(own);
    EXPECT_EQ(own.code, code::internalInconsistency) << &operation - operations;
  }
  Status second;
  makeManager()->initialize(caps, false, proxy, second);
  EXPECT_EQ(second.code, code::internalInconsistency);
}

TEST_F(tUpdate, BackgroundThreadBelongsToItsDevice) {
  addAutoUpdateThread(*caps, module->getGUID(), status);
  EXPECT_EQ(status.code, 0);
  Status second;
  addAutoUpdateThread(*caps, module->getGUID(), second);
  EXPECT_EQ(second.code, code::internalInconsistency);
  removeAutoUpdateThread(module->getGUID());
  EXPECT_TRUE(module->holdsNewImage());
  removeAutoUpdateThread(module->getGUID());
}

TEST_F(tUpdate, UnloadingWaitsForIt) {  // when the host has not removed the module
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(
      {
        setLogSink({});
        std::atomic<bool> isErasing = false;
        module->before = [&](u32 command, Status&) {
          if (command != kDriverCmdEraseFlash) return;
          isErasing = true;
          isErasing.notify_all();
          std::this_thread::sleep_for(std::chrono::milliseconds(20));
        };
        addAutoUpdateThread(*caps, module->getGUID(), status);
        isErasing.wait(false);
        std::exit(0);
      },
      testing::ExitedWithCode(0), "Successfully updated");
}
}  // namespace
