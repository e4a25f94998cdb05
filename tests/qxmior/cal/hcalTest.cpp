// Isolated inputs calibrate themselves with their own voltage source.
#include <cmath>
#include <map>
#include <set>

#include "platform/qxmdbgu/create.h"
#include "qxmior/accessories/accessoryScan.h"
#include "qxmior/cal/hcal/isolatedCalibrator.h"
#include "qxmior/cal/managers/checksummingCalibrationManager.h"
#include "qxmior/device/eepromProbe.h"
#include "tests/outOfMemory.h"
#include "tests/qxmior/accessories/images.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/qxmior/cal/device.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
// Calibrates isolated-input modules against a simulated device with known errors and checks the
// constants that end up in the module's memory and in the configuration store. The fixture
// prepares the manager and the store's copy first; tests then call selfCalibrate(), or open(),
// adjust() and close() in that order, since an adjustment needs an open session. The device
// records commands in its traffic, from which expectReleased() tells whether what was taken was
// given back. Many tests make a command, an allocation or a limit fail, and compare areas read
// before and after.
constexpr u32 kChannels = 8, kSelfArea = value::selfCalibrationArea, kExternalArea = value::externalCalibrationArea;

struct tHCalTest : testing::TestWithParam<std::string_view> {
  // The default argument is evaluated only when no model is passed. Thus tOneHCalTest can name a
  // fixed model and be used with TEST_F, where GetParam() has no value to give.
  explicit tHCalTest(std::string_view model = GetParam()) : device(model) {
    manager = createAs<nQXCAL110::iCalibrationManager>("nOSTRA100::tHCalCalibrationManager", status);
    manager->initialize(device.channel, status);
    storage.initialize(device.channel, status);
    storage.openRuntime(status);  // internal tasks take the constants from the configuration store
    const auto* caps = nOSTRALP100::tCapsList::findCapsByName(model, status);
    runCalBlobUpdater(storage, *caps, status);
    storage.closeRuntime(status);
    EXPECT_EQ(status.code, 0);
    // Tests count commands and look up positions in the traffic, so what the setup sent must not
    // be in it.
    device->traffic.clear();
  }

  // Takes a status of its own, as adjust(), close() and selfCalibrate() do. An expected error is
  // returned as a code and doesn't stay in the fixture's status, which tests compare with 0 later.
  i32 open() {
    Status own;
    manager->openExternalCalSession(u"ext", handle, own);
    return own.code;
  }
  // Passes the voltage that the user claims to have applied. It doesn't touch the terminals:
  // applyToTerminals() has to set them, and a test can let the two disagree.
  i32 adjust(f64 volts) {
    nQXCAL110::tCalibrationContext context;
    context.values[calibrationKey::step] =
        std::make_unique<nQXAVL100::tValue<i32>>(calibrationStep::adjustWithReference);
    context.values[calibrationKey::procedure] = std::make_unique<nQXAVL100::tValue<i32>>(calibrationProcedure::adjust);
    context.setF64(calibrationKey::referenceValue, volts, status);
    Status own;
    interfaceOf<nQXCAL110::iCalibrationDataCollector>(*manager, own)->adjustCalibrationStep(context, own);
    return own.code;
  }
  i32 close(i32 action) {
    Status own;
    manager->closeExternalCalSession(action, handle, own);
    return own.code;
  }
  i32 selfCalibrate() {
    Status own;
    manager->selfCalibrate(own);
    return own.code;
  }

  // Returns a copy, so that a result taken before a calibration can be compared with the memory
  // after it.
  std::vector<std::byte> readArea(i32 area) const {
    const auto [address, size] = device->memory.area(area);
    const auto first = device->memory.bytes.begin() + address;
    return {first, first + size};
  }
  // A module in the middle of nothing: no hold on the driver, no supervisor that was not told to end
  void expectReleased() {
    // Counts up for each begin and down for each end, so a balanced run leaves 0 under both names.
    // Only the balance over the whole traffic is checked, not the order. A name that never
    // occurred has no entry and passes.
    std::map<std::string, i32> open;
    for (const modules::tTraffic& one : device->traffic) {
      // A refused begin took nothing and has no end to match it. Counting it would leave 1 behind
      // after a failure that was handled well.
      if (one.code < 0) continue;
      if (one.receiver == "driver" && one.number == kDriverCmdBeginTEDSAccess) ++open["hold"];
      if (one.receiver == "driver" && one.number == kDriverCmdEndTEDSAccess) --open["hold"];
      if (one.receiver == "nOSTRA100::tEEPROMSupervisor" && one.number == 1) ++open["storage"];
      if (one.receiver == "nOSTRA100::tEEPROMSupervisor" && one.number == 4) --open["storage"];
    }
    for (const auto& [name, count] : open) EXPECT_EQ(count, 0) << name;
  }
  // Every channel and range corrects itself to within a code.
  void expectCorrected(i32 area) {
    // Reads the constants back from the given area and applies them to the code that a channel
    // with the bench's errors would deliver. Only channels and ranges with an entry in
    // bench.errors are checked, so addErrors() has to come first.
    storage.openRuntime(status);
    storage.selectArea(area, status);
    for (const auto& [place, error] : device->bench.errors) {
      // The channel is the last character of the name, "ai3" giving 3. This holds for one digit,
      // which is enough for kChannels.
      const u32 channel = place.first.back() - u'0';
      const i32 high = static_cast<i32>(place.second);
      const tInterval range{{-high, 0, unit::volts}, {high, 0, unit::volts}};
      const f64 gain = storage.readCalConstant<f32>(storage::linearityC1OrGain, 1, channel, range, 0, status);
      const f64 offset = storage.readCalConstant<f32>(storage::linearityC0OrOffset, 1, channel, range, 0, status);
      const f64 volts = 2 * place.second / 65534;  // a code
      for (const f64 level : {-0.9 * high, 0.0, 0.9 * high}) {
        // Channel 0 at 10 V has a gain error of -0.03 and an offset of -0.04 V. A level of 9 V is
        // seen as 9 * 0.97 - 0.04 = 8.69 V, and with 20 / 65534 V a code that rounds to 28475.
        // Gain and offset from the area must turn this code into 9 V again.
        const f64 code = std::round((level * (1 + error.gain) + error.offset) / volts);
        // The tolerance grows with the level: one code at 0 V, 1.9 codes at 0.9 of the range,
        // which is about 0.58 mV at 10 V.
        const f64 codes = 1 + std::abs(level) / high;  // source and inputs measure in whole steps
        EXPECT_NEAR(code * gain + offset, level, codes * volts) << channel << " at " << high << " V";
      }
    }
    storage.closeRuntime(status);
    EXPECT_EQ(status.code, 0);
  }
  // Each channel has one f32, beginning 16 bytes into the external area. Eight of them take bytes
  // 16 to 47, ahead of the constants that begin at 64.
  std::vector<f32> readReferences() const {
    const u32 first = device->memory.area(kExternalArea).address + 16;
    std::vector<f32> all;
    for (u32 i = 0; i < kChannels; ++i) all.push_back(device->memory.get<f32>(first + sizeof(f32) * i));
    return all;
  }
  // The tolerance of 0.3 mV is below the 1 mV between 5 V and the 5.001 V that tests set as
  // drifted, so one can't pass for the other.
  void expectReferences(f32 volts) {
    for (const f32 reference : readReferences()) EXPECT_NEAR(reference, volts, 3e-4);
  }
  void applyToTerminals(f64 volts) {
    for (u32 channel = 0; channel < kChannels; ++channel) {
      device->bench.terminals[u"ai" + Wide(1, static_cast<char16_t>(u'0' + channel))] = {.dc = volts};
    }
  }
  // Gives channels different errors, so that constants stored under the wrong channel are noticed.
  // Gain errors go from -0.03 for channel 0 to 0.04 for channel 7; offsets at 10 V go from -0.04 V
  // to 0.03 V. Subtracting a floating-point number keeps the unsigned channel from wrapping below
  // zero.
  void addErrors() {
    for (u32 channel = 0; channel < kChannels; ++channel) {
      const Wide name = u"ai" + Wide(1, static_cast<char16_t>(u'0' + channel));
      for (const f64 high : {1.0, 2.0, 5.0, 10.0}) {
        device->bench.errors[{name, high}] = {0.01 * (channel - 3.0), 0.002 * std::min(high, 5.0) * (channel - 4.0)};
      }
    }
  }

  // Members are constructed in this order and destroyed in reverse. The clock is there before the
  // device and the manager, and the manager goes first, while the device it was initialized with
  // still exists.
  tFastClock clock;
  tDevice device;
  Status status;
  tMIOEEPROMRuntimeManager storage;
  std::unique_ptr<nQXCAL110::iCalibrationManager> manager;
  u32 handle = 0;
};
// Test names may not contain a hyphen, so the first five characters are cut off: "PXIe-R812"
// becomes "R812".
INSTANTIATE_TEST_SUITE_P(Models, tHCalTest, testing::Values("PXIe-R812", "PXIe-R826"),
                         [](const auto& info) { return std::string(info.param.substr(5)); });

TEST_P(tHCalTest, ASelfCalibrationFindsTheErrorsOfEveryChannelAndRange) {
  addErrors();
  device->temperature = 31.5;
  // Both copies are taken before the calibration: the external area has to stay as it is, the
  // store's blob has to change.
  const auto external = readArea(kExternalArea), store = storedBlob(device);
  EXPECT_EQ(selfCalibrate(), 0);
  expectReleased();
  expectCorrected(kSelfArea);
  EXPECT_EQ(readArea(kExternalArea), external);
  EXPECT_EQ(manager->getCalibrationTemperature(0, status), 31.5);
  EXPECT_NEAR(manager->getCalibrationDate(0, status).seconds, clock.getTime().seconds, 1);
  // The store's copy begins where the module's constants do.
  const auto blob = storedBlob(device), area = readArea(kSelfArea);
  EXPECT_NE(blob, store);
  // 272 * 8 / 2 = 1088 bytes are compared, 136 for each channel. In the module they follow the
  // first 64 bytes of the area, in the blob they start at 0.
  EXPECT_TRUE(std::equal(blob.begin(), blob.begin() + 272 * kChannels / 2, area.begin() + 64));
}

TEST_P(tHCalTest, AnAdjustmentFollowsTheVoltageAtTheTerminals) {
  addErrors();
  constexpr f64 applied = 7.5, onBoard = 5.001;
  applyToTerminals(applied);
  device->reference = onBoard;  // has drifted since the last calibration
  // With both areas filled with 0xFF, correct constants can come only from this session and not
  // from an earlier calibration.
  eraseConstants(*device);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(adjust(applied), 0);
  // Read after the adjustment and before the close, so the difference found below is the work of
  // close().
  const auto before = readArea(kExternalArea);
  EXPECT_EQ(close(closeAction::store), 0);
  expectReleased();
  EXPECT_NE(readArea(kExternalArea), before);
  expectCorrected(kExternalArea);
  // Storing an external adjustment renews the self-calibration area as well.
  expectCorrected(kSelfArea);
  // What is kept is the voltage of the source on the board, measured with the help of the applied
  // 7.5 V, and not the applied voltage itself.
  expectReferences(onBoard);
}

// The source and its ground are inside the module, whatever is in front of the inputs.
TEST_P(tHCalTest, ATerminalBlockIsNotInTheWay) {
  addErrors();
  applyToTerminals(7.5);
  const auto& fitting = nOSTRALP100::tCapsList::findCapsByName(GetParam(), status)->connector.accessories;
  for (const u16 product :
       {accessory::tbR812, accessory::tbR812B, accessory::tbR812C, accessory::tbR826For10V, accessory::tbR826For600V}) {
    const auto& block = nOSTRALP100::lookupAccessoryByProductId(product);
    // Blocks that don't fit this model's connector are skipped, so the two models go through
    // different parts of the list.
    if (!std::ranges::count(fitting, block.description)) continue;
    SCOPED_TRACE(block.baseName);
    device->setAccessory(modules::accessoryImage(product));
    // The scan has to follow setAccessory(), and it must report the one block before the
    // calibrations say anything about it.
    EXPECT_EQ(runAccessoryScan(device->getGUID(), "", status), 1u);
    EXPECT_EQ(selfCalibrate(), 0);
    expectCorrected(kSelfArea);
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(adjust(7.5) == 0, !block.defaultEntry);  // one with a scale passes on something else
    // Closes without storing. The session has to end here in either case, since the open() for the
    // next block would be refused otherwise.
    EXPECT_EQ(close(1), 0);
  }
}

struct tOneHCalTest : tHCalTest {
  tOneHCalTest() : tHCalTest("PXIe-R812") {}
  static constexpr i32 discard = 1;
};
TEST_F(tOneHCalTest, ASessionWithoutAnAdjustmentStampsTheDateAlone) {
  const auto before = readArea(kExternalArea), store = storedBlob(device);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(close(closeAction::store), 0);
  const auto after = readArea(kExternalArea);
  EXPECT_NE(after, before);
  // Only the first 8 bytes of the area may differ. Temperature, references and constants behind
  // them stay as they were, and the store's blob isn't written at all.
  EXPECT_TRUE(std::equal(after.begin() + 8, after.end(), before.begin() + 8));
  EXPECT_EQ(storedBlob(device), store);
  EXPECT_EQ(device.count(kDriverCmdBeginTEDSAccess), 0u);
}

// Goes through sessions that must not change the external area. An attempt that failed is
// different from no attempt: a session without any adjustment closes with 0, one whose latest
// adjustment failed can't be stored.
TEST_F(tOneHCalTest, OnlyAGoodAdjustmentIsStored) {
  const auto before = readArea(kExternalArea);
  const auto expectUnchanged = [&] {
    expectReleased();
    EXPECT_EQ(readArea(kExternalArea), before);
  };
  EXPECT_EQ(adjust(5), code::notFound);  // no session
  applyToTerminals(7.5);
  EXPECT_EQ(open(), 0);
  // Two values lie just outside the limits. NaN compares false with everything, so a check that
  // only asks whether a value is too low or too high would let it pass.
  for (const f64 outside : {4.999, 8.501, std::nan("")})
    EXPECT_EQ(adjust(outside), code::referenceOutOfRange) << outside;
  // The range is checked before the driver is asked for its hold, so a refused voltage sends no
  // begin.
  EXPECT_EQ(device.count(kDriverCmdBeginTEDSAccess), 0u);
  EXPECT_EQ(close(closeAction::store), code::calibrationIncomplete);
  expectUnchanged();

  EXPECT_EQ(open(), 0);
  EXPECT_EQ(adjust(7.5), 0);
  EXPECT_EQ(close(discard), 0);
  expectUnchanged();

  EXPECT_EQ(open(), 0);
  EXPECT_EQ(adjust(7.5), 0);
  // A failure after a good adjustment takes back the good one, and the close below reports an
  // incomplete calibration.
  EXPECT_EQ(adjust(9), code::referenceOutOfRange);
  EXPECT_EQ(close(closeAction::store), code::calibrationIncomplete);
  expectUnchanged();

  EXPECT_EQ(open(), 0);
  applyToTerminals(0);
  EXPECT_EQ(adjust(7.5), code::adjustmentFailed);  // nothing is connected
  // Neither a good self calibration nor a refused second session may clear the failed adjustment;
  // the close below still has to refuse.
  EXPECT_EQ(selfCalibrate(), 0);
  u32 second = 0;
  Status refused;
  manager->openExternalCalSession(u"ext", second, refused);
  EXPECT_EQ(refused.code, code::sessionAlreadyOpen);
  EXPECT_EQ(close(closeAction::store), code::calibrationIncomplete);
  expectUnchanged();
}

TEST_F(tOneHCalTest, AManagerThatWasGivenAnotherModuleLeavesTheFirstAlone) {
  EXPECT_EQ(selfCalibrate(), 0);
  // The size must be the same at the end. One more entry would mean that a command still went to
  // the first module.
  const auto traffic = device->traffic.size();
  tDevice other("PXIe-R812", u"Dev2");
  manager->initialize(other.channel, status);
  manager->resetSelfCalibration(status);  // its copy in the store, too
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(selfCalibrate(), 0);
  EXPECT_EQ(device->traffic.size(), traffic);
}

// Takes the place of the source's supervisor and fails when it is programmed, before the source
// can deliver anything.
struct tRefusingSource : nQXMRL100::tPassiveSupervisor {
  void program(Status& status) override { status.mergeCode(-123); }
};
TEST_F(tOneHCalTest, ASourceThatFailedOnceWorksTheNextTime) {
  applyToTerminals(7.5);
  EXPECT_EQ(open(), 0);
  {
    // Lives only to the end of this block. The adjustment after it gets the usual supervisor
    // again, in the same session, and makes up for the failed one.
    const auto registration = nQXORB100::registered<tRefusingSource>("nOSTRA100::tCalSourceSupervisor");
    EXPECT_EQ(adjust(7.5), -123);
  }
  EXPECT_EQ(adjust(7.5), 0);
  EXPECT_EQ(close(closeAction::store), 0);
  expectReleased();
}

TEST_F(tOneHCalTest, ASelfCalibrationInASessionLeavesItsAdjustmentAlone) {
  addErrors();
  applyToTerminals(7.5);
  device->reference = 5.001;  // has drifted since the last calibration
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(adjust(7.5), 0);
  // The order to fail is used up by the first self calibration, so the second one succeeds.
  // Neither may disturb the adjustment that waits in the open session.
  device->fail(kRuntimeMsgReadProperty, -123);
  EXPECT_EQ(selfCalibrate(), -123);
  EXPECT_EQ(selfCalibrate(), 0);
  EXPECT_GT(manager->getCalibrationDate(1, status).seconds, 0);
  // Moves the time on after the self calibration, so the date compared at the end has to be the
  // one of the close.
  clock.now += 1'000'000'000;
  EXPECT_EQ(close(closeAction::store), 0);
  expectReleased();
  expectReferences(5.001f);
  expectCorrected(kExternalArea);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
}

// Wherever a command fails, all constants are old or all are new, and the next calibration works.
TEST_F(tOneHCalTest, SurvivesAFailureAtAnyCommand) {
  addErrors();
  const auto old = readArea(kSelfArea);
  ASSERT_EQ(selfCalibrate(), 0);
  // Leaves out the first 12 bytes, which hold date and temperature. The date differs from run to
  // run even when the constants are the same.
  const auto constantsOf = [](const std::vector<std::byte>& area) { return std::span(area).subspan(12); };
  const auto fresh = readArea(kSelfArea);
  std::set<u32> places{0, 2, 100};
  for (const u32 number : {274, 262, 269, 276}) {  // the last one of each kind
    const auto same = [=](const modules::tTraffic& one) { return one.number == number; };
    const auto found = std::find_if(device->traffic.rbegin(), device->traffic.rend(), same);
    // Turns a reverse position into an index from the front. With 10 entries and the match at
    // index 7, found is two steps from rbegin(), rend() - found is 8, and 8 - 1 = 7 commands come
    // before it.
    places.insert(static_cast<u32>(device->traffic.rend() - found) - 1);
  }

  const auto address = device->memory.area(kSelfArea).address;
  for (const u32 place : places) {
    // Each place starts from the old constants; otherwise those of the round before would count as
    // new ones.
    std::ranges::copy(old, device->memory.bytes.begin() + address);
    device->traffic.clear();
    device->failAfter(place, -123);
    const i32 code = selfCalibrate();
    const auto area = readArea(kSelfArea);
    const bool isOld = area == old, isNew = std::ranges::equal(constantsOf(area), constantsOf(fresh));
    EXPECT_TRUE(isOld || isNew) << place;
    // Success may be reported only with the new constants in place. With an error either set is
    // allowed, but never a mixture.
    EXPECT_TRUE(code != 0 || isNew) << place;
  }
  device->failAfter(0, 0);
  device->traffic.clear();
  EXPECT_EQ(selfCalibrate(), 0);
  expectReleased();
}

struct tQuickCalibrator : tHCalBoardCalibrator {  // measures nothing
  void adjust(f64 volts, Status& status) override {
    // The reference becomes the stored value directly, so readReferences() shows which adjustment
    // reached the module.
    references.assign(kChannels, volts);
    library->switchSourceOff(status);
  }
  f32 readBoardTemperature(Status&) override { return 25; }
};
// Wherever memory runs out, the device is free afterwards, the next try works, and later sessions find nothing of it.
TEST_F(tOneHCalTest, SurvivesAnyLackOfMemory) {
  const auto registration = nQXORB100::registered<tQuickCalibrator>("nOSTRA100::tVondraCalibrator");
  bool isEnough = false;
  f64 volts = 5;
  // Tries each of the first places, then takes steps of about 3 percent: 31 is followed by 32, 320
  // by 331. The loop ends with the first round in which none of the four starved calls ran out.
  for (i64 place = 0; !isEnough; place += 1 + place / 32) {
    SCOPED_TRACE(place);
    isEnough = true;
    // Lets the given number of allocations pass and then fail. A count that is still 0 or more
    // afterwards means that the call had enough; exchanging it for -1 ends the shortage before the
    // next, normal call.
    const auto starve = [&](auto&& use) {
      i32 code = 0;
      untilOutOfMemory = place;
      nQXORB100::guarded(code, use);
      isEnough &= untilOutOfMemory.exchange(-1) >= 0;
    };
    // A new voltage in each round tells the constants of this round from leftovers of the one
    // before.
    volts += 0.01;
    device->traffic.clear();
    starve([&] { selfCalibrate(); });
    EXPECT_EQ(device.count(kDriverCmdEndTEDSAccess), device.count(kDriverCmdBeginTEDSAccess));
    EXPECT_EQ(selfCalibrate(), 0);
    starve([&] { open(); });
    // The starved call may have opened the session before memory ran out. A handle other than 0
    // shows this, and a second open would be refused.
    EXPECT_EQ(handle ? 0 : open(), 0);
    starve([&] { adjust(volts); });
    EXPECT_EQ(adjust(volts), 0);
    starve([&] { close(closeAction::store); });
    EXPECT_EQ(device.count(kDriverCmdEndTEDSAccess), device.count(kDriverCmdBeginTEDSAccess));
    const auto stored = readReferences();
    // A session without an adjustment must store no references. If the starved close had left its
    // adjustment behind, it would show here.
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(close(closeAction::store), 0);
    EXPECT_EQ(readReferences(), stored);
  }
  expectReferences(static_cast<f32>(volts));
}

TEST_F(tOneHCalTest, ASelfCalibrationThatRanOutOfMemoryLeavesNothingToASession) {
  const auto before = readArea(kSelfArea);
  EXPECT_EQ(open(), 0);
  untilOutOfMemory = 80'000;  // when some constants are found
  EXPECT_EQ(selfCalibrate(), code::outOfMemory);
  // The session had no adjustment of its own, so its close succeeds. Constants that the failed
  // self calibration had already found must not be written with it.
  EXPECT_EQ(close(closeAction::store), 0);
  EXPECT_EQ(readArea(kSelfArea), before);
}

TEST_F(tOneHCalTest, IsReleasedWhenItsStorageFails) {
  ASSERT_EQ(selfCalibrate(), 0);
  device->traffic.clear();
  ASSERT_EQ(selfCalibrate(), 0);
  auto usual = device->traffic;
  // failAfter() doesn't count these entries. Without them, an index in usual equals the number of
  // commands that pass before the wanted one.
  std::erase_if(usual, [](const modules::tTraffic& one) { return one.number == 0; });            // records don't fail
  // A storage that can't be opened fails the calibration. When only closing it fails, the
  // constants are already written and the result is 0.
  for (const auto& [number, code] : {std::pair(action::commit, -123), {action::uncommit, 0}}) {  // opened, closed
    const auto isWanted = [&, wanted = number](const modules::tTraffic& one) {
      return one.receiver == "nOSTRA100::tEEPROMSupervisor" && one.number == wanted;
    };
    device->traffic.clear();
    device->failAfter(static_cast<u32>(std::ranges::find_if(usual, isWanted) - usual.begin()), -123);
    EXPECT_EQ(selfCalibrate(), code);
    // Makes sure that the failure hit the intended command; otherwise the checks around it would
    // prove nothing.
    EXPECT_EQ(std::ranges::find(device->traffic, -123, &modules::tTraffic::code)->number, number);
    EXPECT_EQ(device.count(kDriverCmdEndTEDSAccess), device.count(kDriverCmdBeginTEDSAccess)) << number;
  }
}

TEST_F(tOneHCalTest, TheStoreFollowsANewCalibration) {
  addErrors();
  const auto before = storedBlob(device);
  device->fail(kRuntimeMsgReadCalConstant, -123);  // when the module has them already
  // The failed read comes after the constants were written, so the calibration still counts as
  // good and the store still receives the new constants.
  EXPECT_EQ(selfCalibrate(), 0);
  const auto blob = storedBlob(device), area = readArea(kSelfArea);
  EXPECT_NE(blob, before);
  EXPECT_TRUE(std::equal(blob.begin(), blob.begin() + 272 * kChannels / 2, area.begin() + 64));
}

TEST_F(tOneHCalTest, NamesTheConstantThatIsOutsideItsLimits) {
  device->bench.errors[{u"ai2", 10}] = {.offset = 0.5};
  const auto before = readArea(kSelfArea);
  // Called directly, because the text is needed and the helper returns only the code.
  manager->selfCalibrate(status);
  EXPECT_EQ(status.code, code::constantOutsideLimits);
  std::array<char, 1000> text{};
  status.toString(text.data(), text.size());
  EXPECT_NE(std::string_view(text.data()).find("k10V_10V_offset"), std::string_view::npos) << text.data();
  EXPECT_EQ(readArea(kSelfArea), before);
  expectReleased();
}

TEST(VondraCalibrator, SamplesWholePeriodsOfTheSource) {
  // In these pairs the divisor is the smallest prime not below the given minimum: 24 gives 29,
  // since 25 to 28 can all be divided.
  for (const auto& [shortest, divisor] : {std::pair{4u, 5u}, {7u, 7u}, {3u, 3u}, {24u, 29u}, {400u, 401u}}) {
    EXPECT_EQ(tIsolatedInputCalibrator::findClockDivisor(shortest), divisor);
  }
  // The count covers whole periods of the source. 10 MHz divided by 5 takes a sample every 25
  // ticks of the 50 MHz clock, so 5882 samples span 25 periods of 5882 ticks, and 4000 samples
  // span 100 periods of 1000. With 100 MHz and 401 a sample takes 200.5 ticks, and 11764 samples
  // span 401 periods. A period of 0 gives no samples and an error.
  constexpr u32 pwm = 50'000'000;
  const struct {
    u32 period;
    f64 timebase;
    u32 divisor, count;
  } cases[] = {{5882, 10e6, 5, 5882}, {1000, 10e6, 5, 4000}, {5882, 100e6, 401, 11764}, {0, 10e6, 5, 0}};
  for (const auto& [period, timebase, divisor, count] : cases) {
    Status status;
    EXPECT_EQ(tIsolatedInputCalibrator::computeSampleCount(period, pwm, timebase, divisor, status), count);
    EXPECT_EQ(status.code, count ? 0 : code::internalInconsistency) << count;
  }
}

TEST_F(tOneHCalTest, TheChecksumFollowsTheConstants) {
  auto* checked = dynamic_cast<iChecksummingCalibrationManager*>(manager.get());
  const std::string first = checked->getCalibrationChecksum(status);
  EXPECT_EQ(first.size(), 43u);
  EXPECT_EQ(checked->getCalibrationChecksum(status), first);
  // Flips a single bit of the first constant's byte, right behind the 64 bytes at the start of the
  // area.
  device->memory.bytes[device->memory.area(kExternalArea).address + 64] ^= std::byte{1};
  EXPECT_NE(checked->getCalibrationChecksum(status), first);
  EXPECT_EQ(status.code, 0);
  device->fail(kRuntimeMsgReadBlock, -123);
  EXPECT_EQ(checked->getCalibrationChecksum(status), "");
  EXPECT_EQ(std::exchange(status, {}).code, -123);
  device->traffic.clear();
  device->fail(kRuntimeMsgBeginWrite, -123);  // somebody else is at the storage
  EXPECT_EQ(checked->getCalibrationChecksum(status), "");
  EXPECT_EQ(status.code, -123);
  // A begin that was refused must not be followed by an end, which would close the access of
  // somebody else.
  EXPECT_EQ(device.count(kRuntimeMsgEndAccess), 0u);
}

TEST_F(tOneHCalTest, ResetTakesTheExternalConstantsAgain) {
  ASSERT_EQ(selfCalibrate(), 0);
  // The areas have to differ first, or their equality after the reset would prove nothing.
  EXPECT_NE(readArea(kSelfArea), readArea(kExternalArea));
  device->traffic.clear();
  manager->resetSelfCalibration(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(readArea(kSelfArea), readArea(kExternalArea));
  expectReleased();
}

TEST_F(tOneHCalTest, TheDriverKnowsOfEveryText) {
  manager->setCalibrationInfoString(u"abc", status);
  EXPECT_EQ(status.code, 0);
  tMessages numbers;
  for (const modules::tTraffic& one : device->traffic)
    if (one.number != 0) numbers.push_back(one.number);
  // The order matters as much as the numbers: what is opened last is closed first, with the text
  // written in the innermost pair.
  EXPECT_EQ(numbers, (tMessages{action::commit, kDriverCmdBeginTEDSAccess, kDriverCmdBeginStorageWrite,
                                kRuntimeMsgBeginWrite, kRuntimeMsgWriteStringWithId, kRuntimeMsgEndAccess,
                                kDriverCmdEndStorageWrite, kDriverCmdEndTEDSAccess, action::uncommit}));
}

TEST_F(tOneHCalTest, AMissingSelfCalibrationHasErrorsOfItsOwn) {
  // Clears date and temperature only. The status is emptied between the two questions, so that
  // each error is seen by itself.
  std::fill_n(device->memory.bytes.begin() + device->memory.area(kSelfArea).address, 12, std::byte{});
  manager->getCalibrationDate(0, status);
  EXPECT_EQ(std::exchange(status, {}).code, code::noSelfCalibrationDate);
  manager->getCalibrationTemperature(0, status);
  EXPECT_EQ(status.code, code::noSelfCalibrationTemperature);
}

TEST(HCalLoader, CopiesAllConstantsIntoTheStore) {
  Status status;
  tPlugged module("PXIe-R812", [](tModule& fresh) {
    // Each word holds its own address, so a word copied to the wrong place can't go unnoticed.
    for (u32 at = 0x4000 + 64; at < 0x4000 + 64 + 1296; at += 4) std::memcpy(&fresh.memory.bytes[at], &at, 4);
    for (u32 channel = 0; channel < 8; ++channel) {  // a polynomial's order is one byte
      for (u32 mode = 0; mode < 4; ++mode) fresh.memory.bytes[0x4000 + 64 + 136 * channel + 20 * mode] = std::byte{3};
    }
  });
  const auto& caps = *nOSTRALP100::tCapsList::findCapsByName("PXIe-R812", status);
  nQXMRL120::tDriverProxy driver(module->getGUID(), status);
  runEEPROMProbe(caps, driver, false, status);
  ASSERT_EQ(status.code, 0);
  const auto blob = zcs::tStore::open().find(module->getGUID())->calibrationBlob;
  ASSERT_EQ(blob.size(), 1296u);
  for (u32 at = 0; at < blob.size(); at += 4) {
    u32 word = 0;
    std::memcpy(&word, &blob[at], 4);
    // Orders are at 0, 20, 40 and 60 in each channel's 136 bytes, and at the start of each 52-byte
    // block from 1088 on. Only their low byte is copied: the word at 1088 holds 0x4480 in the
    // module and 0x80 in the blob.
    const bool isOrder = at < 1088 ? at % 136 < 80 && at % 136 % 20 == 0 : (at - 1088) % 52 == 0;
    const u32 stored = module->memory.get<u32>(0x4000 + 64 + at);
    ASSERT_EQ(word, isOrder ? stored & 0xFF : stored) << at;
  }

  module->fail(kRuntimeMsgReadCalConstant, -9);
  module->traffic.clear();
  runEEPROMProbe(caps, driver, false, status);
  EXPECT_EQ(status.code, -9);
  // The loader stops at the first failed read, and the blob from the good run stays in the store.
  EXPECT_EQ(std::ranges::count(module->traffic, kRuntimeMsgReadCalConstant, &modules::tTraffic::number), 1);
  EXPECT_EQ(zcs::tStore::open().find(module->getGUID())->calibrationBlob, blob);
}
}  // namespace
}  // namespace nOSTRA100
