// Levels that the outputs of a PXIe-R838 have after power-up.
#include "families/sarnix/calibrationLoader.h"
#include "fixture.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/deviceCaps.h"

namespace {
using namespace nQXMEL200;

// Starts each test with a module that is not simulated, whose memory holds default constants but
// for two marks: a gain of 1.01 and a power-up state of -4 V, both on ao3. Tests look for these
// marks to tell what a commit changed and what it left alone.
struct tPowerUp : testing::Test {
  tPluggedModule module{false};
  Status status;
  tContext context{{}, status};
  std::unique_ptr<iDeviceExpert> expert;
  nOSTRA100::tSarnixCalibrationLoader loader;  // what the module itself holds

  tPowerUp() {
    nQXMRL120::tDriverProxy driver(module->getGUID(), status);
    loader.initialize(driver, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status), false, status);
    loader.writeDefaultConstants(status);
    loader.setAOGain(1.01, 3, value::voltage, status);
    loader.setPowerUpState(3, -4, value::voltage, status);
    // Has to come before open(), since the expert reads its states when it is bound to the device.
    loader.storeToEEPROM(status);
    open();
  }
  // Replaces the expert by a fresh one, so that settings not committed are lost and what is read
  // afterwards comes from storage and not from the old object.
  void open() {
    nQXMHWCF100::tDeviceObjectRef object;
    nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), object);
    expert = createAs<iDeviceExpert>("nOSTRAX100::tPXIe_QV_AOProgPowerUpDeviceExpert", status);
    expert->initialize(&context, object, status);
  }
  // Replaces what the loader holds by what is in the module's memory now, so that later checks do
  // not just see values which the test itself put into the loader.
  void readModule() {
    nOSTRA100::tMIOEEPROMRuntimeManager storage;
    nQXMRL120::tDriverProxy driver(module->getGUID(), status);
    storage.initialize(driver, status);
    loader.loadFromEEPROM(storage, false, status);
  }
  template <class T>
  tAttribute<T>& get(i32 id, const Wide& channel) {
    auto& accessor = dynamic_cast<iDeviceExpertMultiAttributeAccessor&>(
        *expert->getInterface(nQXORB100::classOf<iDeviceExpertMultiAttributeAccessor>(), status));
    std::vector<iAttribute*> found;
    accessor.getAttributes(id, channel, found, status);
    // An unknown channel leaves the list empty, and at(0) then throws std::out_of_range. Tests
    // with wrong channels count on that exception as well as on the code in the status.
    return dynamic_cast<tAttribute<T>&>(*found.at(0));
  }
  void set(const Wide& channel, i32 behavior, i32 levelID = 0, f64 level = 0) {
    get<i32>(attribute::powerUpOutputBehavior, channel).setValueAndCommit(kUser, behavior, status);
    // Without a level ID just the behavior is set. That is right for an output that is off, and
    // gives half a setting for voltage or current.
    if (levelID) get<f64>(levelID, channel).setValueAndCommit(kUser, level, status);
  }
  i32 takeCode() { return std::exchange(status, {}).code; }
};
}  // namespace

TEST_F(tPowerUp, StatesSurviveAndLeaveTheConstantsAlone) {
  EXPECT_EQ(get<i32>(attribute::powerUpOutputBehavior, u"Dev1/ao3").coerced, value::voltage);
  EXPECT_EQ(get<f64>(attribute::powerUpVoltage, u"Dev1/ao3").coerced, -4);
  set(u"Dev1/ao0", value::current, attribute::powerUpCurrent, 0.005);
  set(u"Dev1/ao3", value::off);
  // Somebody calibrates the module in between.
  loader.setAOGain(1.02, 3, value::voltage, status);
  // The expert was opened while the gain was still 1.01. Its commit must therefore change the
  // states only and not put back the constants it saw when it was opened.
  loader.storeToEEPROM(status);
  expert->commit(status);
  EXPECT_EQ(takeCode(), 0);

  open();
  EXPECT_EQ(get<i32>(attribute::powerUpOutputBehavior, u"Dev1/ao0").coerced, value::current);
  EXPECT_EQ(get<f64>(attribute::powerUpCurrent, u"Dev1/ao0").coerced, 0.005);
  EXPECT_EQ(get<i32>(attribute::powerUpOutputBehavior, u"Dev1/ao3").coerced, value::off);
  // Looks past the expert at the module's own memory: the new state of ao0 and the gain of 1.02
  // must both be there.
  readModule();
  EXPECT_EQ(loader.getPowerUpState(0, status).level, 0.005);
  EXPECT_NEAR(loader.getAOGain(3, value::voltage, status), 1.02, 1e-9);
  EXPECT_EQ(takeCode(), 0);
}

TEST_F(tPowerUp, AnOldCopyInTheStoreDoesNotReachTheModule) {  // it was calibrated on another computer
  // Keeps the copy with the gain of 1.01 and puts it back after the module got 1.02, so that store
  // and module disagree. The commit has to add the state of ao0 to the module's constants, or 1.01
  // would return.
  const auto old = nOSTRA100::readCalBlob(module->getGUID(), {}, status);
  loader.setAOGain(1.02, 3, value::voltage, status);
  loader.storeToEEPROM(status);
  nOSTRA100::writeCalBlob(module->getGUID(), {}, old, status);
  set(u"Dev1/ao0", value::voltage, attribute::powerUpVoltage, 1);
  expert->commit(status);
  readModule();
  EXPECT_EQ(loader.getPowerUpState(0, status).level, 1);
  EXPECT_NEAR(loader.getAOGain(3, value::voltage, status), 1.02, 1e-9);
  EXPECT_EQ(takeCode(), 0);
}

TEST_F(tPowerUp, AMisreadCopyIsReadAnew) {
  // Comes to 228: 144 bytes of constants, five states of 16 bytes for ao0 to ao4, and 4 bytes into
  // the state of ao5.
  constexpr std::size_t kind = 144 + 16 * 5 + 4;  // of ao5, behind the constants
  auto nonsense = nOSTRA100::readCalBlob(module->getGUID(), {}, status);
  nonsense[kind] = std::byte{2};
  // One copy has the right length but a kind that does not exist, the other is too short, as its
  // 100 bytes end even before the constants do.
  for (const auto& copy : {nonsense, std::vector<std::byte>(100)}) {
    nOSTRA100::writeCalBlob(module->getGUID(), {}, copy, status);
    open();
    EXPECT_EQ(takeCode(), 0) << copy.size();
    EXPECT_EQ(get<f64>(attribute::powerUpVoltage, u"Dev1/ao3").coerced, -4);
    // Opening must also have mended the store: its copy is again equal to what the loader wrote to
    // the module.
    EXPECT_EQ(nOSTRA100::readCalBlob(module->getGUID(), {}, status), loader.getCalibrationBlob());
  }
  module->answers[kRuntimeMsgQueryRegion] = 100;  // bytes
  // Keeps the expected error out of the shared status, which has to stay at zero for the steps
  // below.
  Status own;
  loader.loadFromEEPROM(own);
  EXPECT_EQ(own.code, code::dataFormatInvalid);
  // The short region would otherwise spoil the reads that follow.
  module->answers.clear();

  // The same wrong kind for ao5, now in the module: 16 * 5 + 4 is 84 bytes into the region of the
  // states. There is no better source to read anew, so the error has to reach the caller.
  module->memory.bytes[module->memory.region(flashRegion::powerUpStates).address + 16 * 5 + 4] = std::byte{2};
  readModule();
  open();
  EXPECT_EQ(takeCode(), code::selectorOutOfRange);  // it is the module's own
}

TEST_F(tPowerUp, ErasedStatesAreOffAndCanBeSet) {
  const auto states = module->memory.region(flashRegion::powerUpStates);
  std::fill_n(module->memory.bytes.begin() + states.address, states.size, std::byte{0xFF});
  // Empties the copy in the store, which still holds good states, so that opening has to turn to
  // the erased memory.
  nOSTRA100::writeCalBlob(module->getGUID(), {}, {}, status);
  open();
  EXPECT_EQ(takeCode(), code::coefficientReplaced);
  EXPECT_EQ(get<i32>(attribute::powerUpOutputBehavior, u"Dev1/ao3").coerced, value::off);
  set(u"Dev1/ao0", value::voltage, attribute::powerUpVoltage, 1);
  expert->commit(status);
  // The commit meets the erased states once more and says so again. After it they are valid, which
  // is why the next open() reports nothing.
  EXPECT_EQ(takeCode(), code::coefficientReplaced);
  open();
  EXPECT_EQ(takeCode(), 0);
  EXPECT_EQ(get<f64>(attribute::powerUpVoltage, u"Dev1/ao0").coerced, 1);
}

TEST_F(tPowerUp, ASimulatedModuleTakesStates) {
  module->isSimulated = true;
  // The module is taken out and plugged in again after the flag has changed. The -4 V in its
  // memory then no longer counts, and ao3 reads as off.
  modules::unplug(module->getGUID());
  modules::plugIn(module.module);
  open();
  EXPECT_EQ(get<i32>(attribute::powerUpOutputBehavior, u"Dev1/ao3").coerced, value::off);
  set(u"Dev1/ao0", value::voltage, attribute::powerUpVoltage, 1);
  expert->commit(status);
  EXPECT_EQ(takeCode(), 0);
}

TEST_F(tPowerUp, NothingIsWrittenWhenTheConstantsCannotBeRead) {
  set(u"Dev1/ao0", value::voltage, attribute::powerUpVoltage, 1);
  module->fail(kRuntimeMsgReadBlock, -123);
  expert->commit(status);
  EXPECT_EQ(takeCode(), -123);
  readModule();
  // ao0 is still off, as the constructor left it: a commit that cannot read the constants must not
  // write states next to unknown ones.
  EXPECT_EQ(loader.getPowerUpState(0, status).outputType, value::off);
  EXPECT_NEAR(loader.getAOGain(3, value::voltage, status), 1.01, 1e-9);
}

TEST_F(tPowerUp, WithoutADeviceThereAreNoOutputs) {
  // Created but not initialized, so it knows no channels: looking one up throws, and a commit has
  // nothing to write to.
  expert = createAs<iDeviceExpert>("nOSTRAX100::tPXIe_QV_AOProgPowerUpDeviceExpert", status);
  EXPECT_THROW(get<i32>(attribute::powerUpOutputBehavior, u"Dev1/ao0"), std::out_of_range);
  EXPECT_EQ(takeCode(), code::unknownPhysicalChannel);
  expert->commit(status);
  EXPECT_EQ(takeCode(), code::internalInconsistency);
}

TEST_F(tPowerUp, HalfASettingIsRefusedAndChangesNothing) {
  // Commits, expects the given code, and opens anew. That drops the refused settings before the
  // next case and shows that ao3 still has its stored -4 V.
  const auto refuse = [&](i32 expected) {
    expert->commit(status);
    EXPECT_EQ(takeCode(), expected);
    open();
    EXPECT_EQ(get<f64>(attribute::powerUpVoltage, u"Dev1/ao3").coerced, -4);
  };
  set(u"Dev1/ao3", value::voltage);
  // A new behavior without a level is incomplete, even though ao3 has a stored level of -4 V.
  refuse(code::internalInconsistency);
  // The other half: a level for ao5, whose output is off.
  get<f64>(attribute::powerUpVoltage, u"Dev1/ao5").setValueAndCommit(kUser, 1.0, status);
  refuse(code::internalInconsistency);
  set(u"Dev1/ao3", value::voltage, attribute::powerUpVoltage, 17);
  refuse(code::valueOutOfRange);
  set(u"Dev1/ao3", value::voltage, attribute::powerUpVoltage, 1);
  set(u"Dev1/ao4", value::functionGenerator);
  // The setting of ao3 is valid by itself, but the wrong one of ao4 stops the whole commit, so ao3
  // keeps -4 V and not 1 V.
  refuse(code::selectorOutOfRange);
  // The eight outputs are ao0 to ao7, so ao8 is the first name past the end.
  EXPECT_THROW(get<i32>(attribute::powerUpOutputBehavior, u"Dev1/ao8"), std::out_of_range);
  EXPECT_EQ(takeCode(), code::unknownPhysicalChannel);
}
