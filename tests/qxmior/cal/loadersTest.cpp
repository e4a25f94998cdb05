// Calibration areas on their way between module, store and loader.
#include <functional>

#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/twoAreaLoader.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
constexpr i32 kExternal = value::externalCalibrationArea, kSelf = value::selfCalibrationArea;
constexpr Field<u32, 1> kConstant{.base = 12, .axes = {{{4, 40}}}, .nominal = same<5u>};

struct tOneArea : tPXIe_QVBaseCalibrationLoader {
  tOneArea() : tPXIe_QVBaseCalibrationLoader(176) {}
  u32 get(Status& status) { return kConstant.get(external, {0}, status); }
  void fillDefaultConstants(Status& status) override { kConstant.reset(external, status); }
};
struct tTwoAreas : tR57xBaseCalibrationLoader {
  explicit tTwoAreas(u32 layoutSize = 12) : tR57xBaseCalibrationLoader(layoutSize) {}
  std::function<void()> halfway = [] {};  // of a store
  u32 get(i32 area, u32 index, Status& status) {
    return kConstant.get(getCalAreaBuffer(area, status), {index}, status);
  }
  void set(i32 area, u32 index, u32 value, Status& status) {
    kConstant.set(getCalAreaBuffer(area, status), {index}, value, status);
  }
  void afterStore(tMIOEEPROMRuntimeManager& storage, Status& status) override {
    halfway();
    tR57xBaseCalibrationLoader::afterStore(storage, status);
  }
};

template <class Loader>
struct tBound {
  explicit tBound(std::string_view model, const Wide& name = u"Dev1") : device(model, name) {
    storage.initialize(device.channel, status);
    bind(loader);
    device->traffic.clear();
  }
  ~tBound() { EXPECT_EQ(status.code, 0); }
  void bind(Loader& given, bool isSimulated = false) {
    if constexpr (std::is_same_v<Loader, tTwoAreas>) given.initialize(device.channel, caps, isSimulated, status);
  }
  i32 load(bool isSimulated = false) {
    Status own;
    loader.loadFromEEPROM(storage, isSimulated, own);
    return own.code;
  }
  i32 store() {
    Status own;
    loader.storeToEEPROM(storage, own);
    return own.code;
  }
  tDevice device;
  Status status;
  const nOSTRALP100::tDeviceCaps& caps = *nOSTRALP100::tCapsList::findCapsByName(device->model.name, status);
  tMIOEEPROMRuntimeManager storage;
  Loader loader;
};

TEST(OneAreaLoader, SpeaksToTheStorageInItsOrder) {
  tBound<tOneArea> tesk("PXIe-R872");
  EXPECT_EQ(tesk.load(true), 0);
  EXPECT_TRUE(tesk.device->traffic.empty());
  EXPECT_EQ(tesk.load(), 0);
  EXPECT_EQ(tesk.device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgBeginRead, kRuntimeMsgOpenAccess, kRuntimeMsgDropPending,
                       kRuntimeMsgSelectArea, kRuntimeMsgQueryAreaLayout, kRuntimeMsgDropPending, kRuntimeMsgReadBlock,
                       kRuntimeMsgEndAccess, action::uncommit}));
  EXPECT_EQ(tesk.store(), 0);
  EXPECT_EQ(tesk.device.count(kRuntimeMsgWriteByte), 176u);
  EXPECT_EQ(tesk.device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgOpenAccess, kRuntimeMsgBeginWrite, kRuntimeMsgSelectArea,
                       kRuntimeMsgQueryAreaLayout, kRuntimeMsgWriteByte, kRuntimeMsgCommitArea, kRuntimeMsgEndAccess,
                       action::uncommit}));

  tesk.device->fail(kRuntimeMsgSelectArea, -123);
  EXPECT_EQ(tesk.load(), -123);  // the next load closes what this one has left open
  EXPECT_EQ(tesk.device.takeMessages(), (tMessages{action::commit, kRuntimeMsgBeginRead, kRuntimeMsgOpenAccess,
                                                   kRuntimeMsgDropPending, kRuntimeMsgSelectArea}));
  EXPECT_EQ(tesk.load(), 0);
  EXPECT_EQ(tesk.device.takeMessages(),
            (tMessages{action::uncommit, action::commit, kRuntimeMsgBeginRead, kRuntimeMsgOpenAccess,
                       kRuntimeMsgDropPending, kRuntimeMsgSelectArea, kRuntimeMsgQueryAreaLayout,
                       kRuntimeMsgDropPending, kRuntimeMsgReadBlock, kRuntimeMsgEndAccess, action::uncommit}));
}

template <class Loader>
void testWithoutConstants(const std::function<u32(Loader& loader, Status& status)>& get) {
  tBound<Loader> module("PXIe-R821");
  auto& loader = module.loader;
  const std::pair<const char*, std::function<i32(Status&)>> uses[] = {
      {"get", [&](Status& own) { return get(loader, own); }},
      {"date", [&](Status& own) { return loader.getCalibrationDate(kExternal, own); }},
      {"set", [&](Status& own) { return loader.setCalibrationDate(7, kExternal, own), 0; }},
      {"store", [&](Status& own) { return loader.storeToEEPROM(module.storage, own), 0; }}};
  const auto refuses = [&](const char* reason) {
    SCOPED_TRACE(reason);
    for (const auto& [name, use] : uses) {
      Status own;
      EXPECT_EQ(use(own), 0) << name;
      EXPECT_EQ(own.code, code::internalInconsistency) << name;
    }
  };
  const auto before = module.device->memory.bytes;
  refuses("never loaded");
  for (const u32 message : {kRuntimeMsgSelectArea, kRuntimeMsgReadBlock}) {
    SCOPED_TRACE(message);
    ASSERT_EQ(module.load(), 0);
    EXPECT_NE(loader.getCalibrationDate(kExternal, module.status), 0u);
    module.device->fail(message, -123);
    EXPECT_EQ(module.load(), -123);
    refuses("load failed");
  }
  EXPECT_TRUE(module.device->memory.bytes == before);
}
TEST(OneAreaLoader, HasNoConstantsBeforeTheyAreRead) {
  testWithoutConstants<tOneArea>([](tOneArea& loader, Status& status) { return loader.get(status); });
}
TEST(TwoAreaLoader, HasNoConstantsBeforeTheyAreRead) {
  testWithoutConstants<tTwoAreas>([](tTwoAreas& loader, Status& status) { return loader.get(kSelf, 0, status); });
}

TEST(OneAreaLoader, AFailedLoadIsNeverStored) {
  for (const u32 message : {action::commit, kRuntimeMsgBeginRead, kRuntimeMsgOpenAccess, kRuntimeMsgDropPending,
                            kRuntimeMsgSelectArea, kRuntimeMsgQueryAreaLayout, kRuntimeMsgReadBlock}) {
    SCOPED_TRACE(message);
    tBound<tOneArea> tesk("PXIe-R872");
    const auto before = tesk.device->memory.bytes;
    tesk.device->fail(message, -123);
    EXPECT_EQ(tesk.load(), -123);
    tesk.device->traffic.clear();
    EXPECT_EQ(tesk.store(), code::internalInconsistency);
    EXPECT_TRUE(tesk.device->traffic.empty());
    EXPECT_EQ(tesk.device->memory.bytes, before);

    if (message % 2) {
      EXPECT_EQ(tesk.load(), 0);
    } else {
      tesk.loader.writeDefaultConstants(tesk.status);
    }
    EXPECT_EQ(tesk.store(), 0);
  }
  tBound<tOneArea> tesk("PXIe-R872");
  tesk.device->fail(kRuntimeMsgEndAccess, -123);  // all bytes had come by then
  EXPECT_EQ(tesk.load(), -123);
  EXPECT_EQ(tesk.store(), 0);
}

TEST(TwoAreaLoader, ConstantsOutliveTheModulesStay) {
  tBound<tTwoAreas> halvek("PXIe-R821");
  EXPECT_EQ(halvek.load(), 0);
  EXPECT_EQ(halvek.device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgBeginRead, kRuntimeMsgOpenAccess, kRuntimeMsgDropPending,
                       kRuntimeMsgSelectArea, kRuntimeMsgQueryAreaLayout, kRuntimeMsgDropPending, kRuntimeMsgReadBlock,
                       kRuntimeMsgQueryAreaLayout, kRuntimeMsgDropPending, kRuntimeMsgReadBlock, kRuntimeMsgEndAccess,
                       action::uncommit}));
  halvek.loader.set(kExternal, 3, 33, halvek.status);
  halvek.loader.set(kSelf, 4, 44, halvek.status);
  halvek.loader.setCalibrationDate(0x0000000100000002, kSelf, halvek.status);
  halvek.loader.setCalibrationTemperature(31.5f, kSelf, halvek.status);
  EXPECT_EQ(halvek.store(), 0);
  EXPECT_EQ(halvek.device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgOpenAccess, kRuntimeMsgBeginWrite, kRuntimeMsgSelectArea,
                       kRuntimeMsgQueryAreaLayout, kRuntimeMsgWriteByte, kRuntimeMsgQueryAreaLayout,
                       kRuntimeMsgWriteByte, kRuntimeMsgCommitArea, kRuntimeMsgEndAccess, action::uncommit}));

  modules::unplug(halvek.device->getGUID());
  EXPECT_NE(halvek.load(), 0);
  modules::plugIn(halvek.device.module);
  tTwoAreas fromDevice, fromStore;
  halvek.bind(fromDevice);
  halvek.bind(fromStore);
  fromDevice.loadFromEEPROM(halvek.storage, false, halvek.status);
  halvek.device->traffic.clear();
  fromStore.restoreFromStore(halvek.status);
  EXPECT_TRUE(halvek.device->traffic.empty());
  for (tTwoAreas* reader : {&fromDevice, &fromStore}) {
    SCOPED_TRACE(reader == &fromStore);
    EXPECT_EQ(reader->get(kExternal, 3, halvek.status), 33u);
    EXPECT_EQ(reader->get(kSelf, 4, halvek.status), 44u);
    EXPECT_EQ(reader->getCalibrationDate(kSelf, halvek.status), 0x0000000100000002u);
    EXPECT_EQ(reader->getCalibrationTemperature(kSelf, halvek.status), 31.5f);
  }
}

// A store that breaks off leaves the old constants, and the new ones once they are committed: never a mixture.
TEST(TwoAreaLoader, AStoreIsAllOrNothing) {
  struct tCut {
    u32 message;
    bool isHalfway = false, isCommitted = false;
  };
  for (const auto& [message, isHalfway, isCommitted] :
       {tCut{action::commit}, tCut{kRuntimeMsgOpenAccess}, tCut{kRuntimeMsgBeginWrite}, tCut{kRuntimeMsgSelectArea},
        tCut{kRuntimeMsgQueryAreaLayout}, tCut{kRuntimeMsgWriteByte}, tCut{kRuntimeMsgQueryAreaLayout, true},
        tCut{kRuntimeMsgWriteByte, true}, tCut{kRuntimeMsgCommitArea}, tCut{kRuntimeMsgEndAccess, false, true},
        tCut{action::uncommit, false, true}}) {
    SCOPED_TRACE(testing::Message() << message << (isHalfway ? " halfway" : ""));
    tBound<tTwoAreas> halvek("PXIe-R821");
    ASSERT_EQ(halvek.load(), 0);
    const auto old = halvek.device->memory.bytes, oldBlob = storedBlob(halvek.device);
    for (const i32 area : {kExternal, kSelf})
      for (u32 i = 0; i < 40; ++i) halvek.loader.set(area, i, 0x01010101 * (i + 1), halvek.status);
    const auto cut = [&, number = message] { halvek.device->fail(number, -123); };
    if (isHalfway) {
      halvek.loader.halfway = cut;
    } else {
      cut();
    }
    EXPECT_EQ(halvek.store(), -123);
    const auto left = halvek.device->memory.bytes;
    EXPECT_EQ(storedBlob(halvek.device), isCommitted ? halvek.loader.getCalibrationBlob() : oldBlob);

    halvek.loader.halfway = [] {};
    EXPECT_EQ(halvek.store(), 0);  // the images still hold the new constants
    EXPECT_EQ(left, isCommitted ? halvek.device->memory.bytes : old);
    EXPECT_NE(halvek.device->memory.bytes, old);
  }
}

TEST(TwoAreaLoader, RefusesAnAreaThatIsTooShort) {
  struct tLarger : tTwoAreas {
    tLarger() : tTwoAreas(794) {}
    void fillDefaultConstants(Status&) override {}
  };
  tBound<tTwoAreas> halvek("PXIe-R821");
  ASSERT_EQ(halvek.load(), 0);
  const auto before = halvek.device->memory.bytes;
  tLarger other;
  halvek.bind(other);
  other.writeDefaultConstants(halvek.status);
  for (i32 attempt = 0; attempt < 2; ++attempt) {  // the next use asks the module again
    Status status;
    halvek.device->traffic.clear();
    other.storeToEEPROM(halvek.storage, status);
    EXPECT_EQ(status.code, code::dataFormatInvalid);
    EXPECT_GT(halvek.device.count(kRuntimeMsgQueryAreaLayout), 0u);
    EXPECT_EQ(halvek.device.count(kRuntimeMsgWriteByte), 0u);
  }
  EXPECT_EQ(halvek.device->memory.bytes, before);
}

TEST(TwoAreaLoader, AWrongSizeIsForgotten) {
  tBound<tTwoAreas> halvek("PXIe-R821");
  for (const u32 size : {3u, 0x9000u, 0xFFFFFFFFu}) {
    halvek.device->answers[kRuntimeMsgQueryAreaLayout] = size;
    EXPECT_NE(halvek.load(), 0) << size;
    halvek.device->answers.clear();
    EXPECT_EQ(halvek.load(), 0) << size;
    EXPECT_EQ(storedBlob(halvek.device).size(), 2 * (4 + 793u)) << size;
  }
}

TEST(TwoAreaLoader, ABrokenPreparationDoesNotEmptyTheImages) {
  tBound<tTwoAreas> halvek("PXIe-R821");
  ASSERT_EQ(halvek.load(), 0);
  const auto before = halvek.device->memory.bytes;
  tTwoAreas other;
  halvek.bind(other);
  other.restoreFromStore(halvek.status);
  Status status;
  halvek.device->fail(kRuntimeMsgQueryAreaLayout, -123);
  other.storeToEEPROM(halvek.storage, status);
  EXPECT_EQ(status.code, -123);
  other.storeToEEPROM(halvek.storage, halvek.status);
  EXPECT_EQ(halvek.device->memory.bytes, before);
}

TEST(TwoAreaLoader, TakesABlobWholeOrNotAtAll) {
  tBound<tTwoAreas> halvek("PXIe-R821");
  ASSERT_EQ(halvek.load(), 0);
  const auto good = halvek.loader.getCalibrationBlob();
  ASSERT_EQ(good.size(), 2 * (4 + 793u));
  auto changed = good;
  changed[4 + 12] ^= std::byte{1};
  for (const std::size_t size : {0u, 3u, 4u, 4 + 792u, 4 + 793u, 8 + 793u, 8 + 2 * 793u - 1}) {
    Status status;
    halvek.loader.setCalibrationBlob(std::span(changed).first(size), status);
    EXPECT_EQ(status.code, code::dataFormatInvalid) << size;
  }
  auto empty = changed;
  std::fill_n(empty.begin() + 4 + 793, 4, std::byte{});  // a second image of no bytes
  Status status;
  halvek.loader.setCalibrationBlob(empty, status);
  EXPECT_EQ(status.code, code::dataFormatInvalid);
  EXPECT_EQ(halvek.loader.getCalibrationBlob(), good);
  halvek.loader.setCalibrationBlob(changed, halvek.status);
  EXPECT_EQ(halvek.loader.getCalibrationBlob(), changed);

  tBound<tTwoAreas> lumik("PXIe-R814", u"Dev2");  // has no second area
  ASSERT_EQ(lumik.load(), 0);
  EXPECT_EQ(lumik.loader.getCalibrationBlob().size(), 4 + 766u);
  lumik.loader.setCalibrationBlob(good, lumik.status);  // the rest is of no interest
  EXPECT_EQ(lumik.loader.getCalibrationBlob().size(), 4 + 793u);
  EXPECT_EQ(lumik.loader.getCalibrationDate(kSelf, status = Status()), 0u);
  EXPECT_EQ(status.code, code::selectorOutOfRange);
}

TEST(TwoAreaLoader, DoesNotFillAnAreaByHalf) {
  tBound<tTwoAreas> halvek("PXIe-R821");
  ASSERT_EQ(halvek.load(), 0);
  const auto before = halvek.device->memory.bytes;
  auto blob = halvek.loader.getCalibrationBlob();
  blob[4 + 12] ^= std::byte{1};
  blob[4 + 793 + 1] = std::byte{};
  for (const auto& [size, parsed, stored] :
       {std::tuple(10, code::dataFormatInvalid, 0), {100, 0, code::outsideTable}}) {
    SCOPED_TRACE(size);
    blob[4 + 793] = static_cast<std::byte>(size);  // of the second image
    Status status;
    halvek.loader.setCalibrationBlob(blob, status);
    EXPECT_EQ(status.code, parsed);
    EXPECT_EQ(halvek.store(), stored);
    EXPECT_EQ(halvek.device->memory.bytes, before);
  }
}

TEST(TwoAreaLoader, AFailedRestoreIsNeverStored) {
  tBound<tTwoAreas> halvek("PXIe-R821");  // its store is empty
  Status status;
  halvek.loader.restoreFromStore(status);
  EXPECT_EQ(status.code, code::dataFormatInvalid);
  EXPECT_EQ(halvek.store(), code::internalInconsistency);
  EXPECT_TRUE(halvek.device->traffic.empty());
  EXPECT_EQ(halvek.load(), 0);
  EXPECT_EQ(halvek.store(), 0);
}

// A calibration that goes wrong puts back the constants from before it, which may never have come.
TEST(TwoAreaLoader, AFailedLoadIsNoBackup) {
  tBound<tTwoAreas> halvek("PXIe-R821");
  ASSERT_EQ(halvek.load(), 0);
  const auto good = storedBlob(halvek.device);
  tTwoAreas other;
  halvek.bind(other);
  Status status;
  halvek.device->fail(kRuntimeMsgReadBlock, -123);
  other.loadFromEEPROM(halvek.storage, false, status);
  const auto backup = other.getCalibrationBlob();
  other.mirrorToStore(status = Status());
  EXPECT_EQ(status.code, code::internalInconsistency);
  other.setCalibrationBlob(backup, status = Status());
  EXPECT_EQ(status.code, code::dataFormatInvalid);
  EXPECT_EQ(storedBlob(halvek.device), good);
  other.restoreFromStore(halvek.status);
  EXPECT_EQ(other.getCalibrationBlob(), good);
}

TEST(TwoAreaLoader, SkipsWhatItIsToldToSkip) {
  tBound<tTwoAreas> halvek("PXIe-R821");
  ASSERT_EQ(halvek.load(), 0);
  const auto blob = storedBlob(halvek.device);
  halvek.device->traffic.clear();
  tTwoAreas fresh;  // holds nothing that the store could use
  halvek.bind(fresh);
  fresh.loadFromEEPROM(halvek.storage, true, halvek.status);
  EXPECT_TRUE(halvek.device->traffic.empty());
  EXPECT_EQ(storedBlob(halvek.device), blob);
}

TEST(TwoAreaLoader, LeavesASimulatedDeviceAlone) {
  tBound<tTwoAreas> halvek("PXIe-R821");
  ASSERT_EQ(halvek.load(), 0);
  const auto blob = storedBlob(halvek.device);
  halvek.device->traffic.clear();
  tTwoAreas simulated;
  halvek.bind(simulated, true);
  simulated.loadFromEEPROM(halvek.storage, true, halvek.status);
  simulated.storeToEEPROM(halvek.storage, halvek.status);
  simulated.restoreFromStore(halvek.status);
  EXPECT_TRUE(halvek.device->traffic.empty());
  EXPECT_EQ(storedBlob(halvek.device), blob);
}

// An erased area must not replace the last copy of its constants.
TEST(StoreBackedLoader, TheStoreKeepsWhatTheModuleLost) {
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    SCOPED_TRACE(caps->model);
    Status status;
    const auto updater =
        caps->calibration.loader.empty() ? nullptr : createAs<iZCSCalBlobUpdater>(caps->calibration.loader, status);
    if (!dynamic_cast<tPXIe_QV_ZCSBackedCalibrationLoader*>(updater.get())) continue;
    tBound<tTwoAreas> module(caps->model);
    const auto plugIn = [&] {
      Status own;
      updater->updateCalibrationBlob(module.device->getGUID(), {}, module.storage, *caps, own);
      return own.code;
    };
    EXPECT_EQ(plugIn(), 0);
    const auto good = module.device->memory.bytes, copy = storedBlob(module.device);
    for (const i32 area : {kExternal, kSelf}) {
      if (module.device->memory.area(area).size == 0) continue;
      module.device->memory.bytes = good;
      eraseConstants(*module.device, {area});
      for (const u32 access : {0, 1, 2, 3, 4}) {  // to the store, at which it doesn't answer
        zcs::tStore::open().untilFailure = access;
        plugIn();
        zcs::tStore::open().untilFailure = -1;
        EXPECT_TRUE(storedBlob(module.device) == copy) << area << " " << access;
      }
      const bool hasConstants = caps->model != "PXIe-R857" || area == kSelf;  // else a date and a temperature
      EXPECT_EQ(plugIn(), hasConstants ? code::coefficientReplaced : 0) << area;
      EXPECT_TRUE(storedBlob(module.device) == copy) << area;
    }
    eraseConstants(*module.device);
    writeCalBlob(module.device->getGUID(), {}, {}, status);
    for (i32 attempt = 0; attempt < 2; ++attempt) {  // the second time the copy is erased, too
      EXPECT_EQ(plugIn(), code::coefficientReplaced) << attempt;
      EXPECT_EQ(storedBlob(module.device).size(), copy.size()) << attempt;
    }
    EXPECT_EQ(status.code, 0);
  }
}

TEST(StoreBackedLoader, UpdatesTheStoreByClassName) {
  tBound<tTwoAreas> sarnix("PXIe-R838");
  const auto updater = createAs<iZCSCalBlobUpdater>(sarnix.caps.calibration.loader, sarnix.status);
  ASSERT_TRUE(updater);
  updater->updateCalibrationBlob(sarnix.device->getGUID(), "localhost", sarnix.storage, sarnix.caps, sarnix.status);
  const auto area = sarnix.device->memory.area(kExternal);
  const auto blob = storedBlob(sarnix.device);
  ASSERT_EQ(blob.size(), 272u);
  EXPECT_TRUE(std::equal(blob.begin(), blob.begin() + 144, sarnix.device->memory.bytes.begin() + area.address));

  Status status;
  updater->updateCalibrationBlob({}, "", sarnix.storage, sarnix.caps, status);
  EXPECT_EQ(status.code, code::configurationUnavailable);  // no such device in the store
}
}  // namespace
}  // namespace nOSTRA100
