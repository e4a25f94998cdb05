// One command, one access to the store or one allocation fails, at every place of what users do: nothing crashes, hangs
// or works with wrong constants, and the next try succeeds.
#include "families/sarnix/calibrationLoader.h"
#include "host/calibratingTool.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/qxvdxfu/task/context.h"
#include "qxmior/cal/calibrationBlob.h"
#include "qxmior/firmware/deviceFirmwareManager.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/families/frontEnd.h"
#include "tests/outOfMemory.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/system/fixture.h"

namespace {
// The command fault looks for this very code in the module's traffic to learn whether it struck.
constexpr i32 kFailure = -123;

// Each entry arms one kind of failure and afterwards tells whether it struck, disarming it in the
// same call. The store and the allocator keep a countdown that starts at the place: a negative
// value means that it ran out, and -1 is put back.
struct tFault {
  const char* name;
  void (*prepare)(modules::tModule& module, u32 place);
  bool (*hasHappened)(modules::tModule& module);  // and nothing fails any more
} const kFaults[] = {
    {"command", [](modules::tModule& module, u32 place) { module.failAfter(place, kFailure); },
     [](modules::tModule& module) {
       module.failAfter(0, 0);
       std::lock_guard lock(module.lock);
       // Taking the traffic out, not just looking at it, keeps this round's failure from being
       // found again in the next one.
       const auto traffic = std::exchange(module.traffic, {});
       return std::ranges::find(traffic, kFailure, &modules::tTraffic::code) != traffic.end();
     }},
    {"access", [](modules::tModule&, u32 place) { zcs::tStore::open().untilFailure = place; },
     [](modules::tModule&) { return zcs::tStore::open().untilFailure.exchange(-1) < 0; }},
    {"allocation", [](modules::tModule&, u32 place) { untilOutOfMemory = place; },
     [](modules::tModule&) { return untilOutOfMemory.exchange(-1) < 0; }},
};

// The check learns whether the user was told of a failure.
void failEverywhere(modules::tModule& module, const std::function<void(Status&)>& use,
                    const std::function<void(bool hasWorked)>& check) {
  // For each kind of fault, use runs with the failure at place 0, then at later ones, until a run
  // gets through without meeting it. Each round then runs use a second time with nothing armed, so
  // use must bring along or reset whatever it needs.
  for (const tFault& fault : kFaults) {
    bool hasHappened = true;
    // Late places are many and much alike.
    for (u32 place = 0; hasHappened && !testing::Test::HasFailure(); place += 1 + place / 128) {
      SCOPED_TRACE(std::string(fault.name) + " " + std::to_string(place));
      Status status, again;
      fault.prepare(module, place);
      nQXORB100::guarded(status.code, [&] { use(status); });
      // The fault is disarmed before check runs, because check reads the store, the module and the
      // heap itself and must not meet it.
      hasHappened = fault.hasHappened(module);
      check(status.isNotFatal());
      // This try runs without guarded and has to end with code 0, so not even a warning may be
      // left over from the failure.
      use(again);
      EXPECT_EQ(again.code, 0) << describe(again);
      check(true);
    }
  }
}

struct tOutputModule : tPlugged {  // that puts out 1 % more and 0.1 V above what it is told, but for its constants
  nOSTRA100::tSarnixCalibrationLoader loader;
  Status status;
  tOutputModule() : tPlugged("PXIe-R838", u"Dev1", false) {
    nQXMRL120::tDriverProxy driver(module->getGUID(), status);
    loader.initialize(driver, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status), false, status);
    // The defaults fill in all constants first; the gain and offset of ao0 then replace two of
    // them before everything is stored.
    loader.writeDefaultConstants(status);
    loader.setAOGain(1.01F, 0, value::voltage, status);
    loader.setAOOffset(0.1F, 0, value::voltage, status);
    loader.storeToEEPROM(status);
    EXPECT_EQ(status.code, 0);
  }
};

struct tForgetfulTool : tCalibratingTool {  // runs out of memory during a step, and commits all the same
  using tCalibratingTool::tCalibratingTool;
  static constexpr i64 kPlenty = 1'000'000'000;
  i64 allocations = kPlenty;  // until then, and afterwards those that were left
  bool hasFailed = false;

 private:
  // The countdown is armed only while a step runs, so allocations between steps don't count, and
  // what is left carries over to the next step. Once it has run out, the negative rest leaves
  // later steps undisturbed.
  void run(tOperation operation, i32 step, tValues values) override {
    untilOutOfMemory = allocations;
    nQXORB100::guarded(status.code, [&] { tCalibratingTool::run(operation, step, values); });
    allocations = untilOutOfMemory.exchange(-1);
    hasFailed = status.isFatal();
    // With the failure wiped from the status and isAdjusted set, the tool goes on as if the step
    // had been completed. It is then up to the driver to keep the half-done constants out of the
    // module.
    status.clear();
    isAdjusted = true;
  }
};
}  // namespace

TEST(Faults, WhileAModuleIsPluggedIn) {
  tOutputModule module;
  const auto constants = module.loader.getCalibrationBlob();
  // The old copy has the size of the real constants, so only its content tells them apart, and a
  // mixture of both equals neither.
  const auto old = std::vector(constants.size(), std::byte{1});  // from before it was calibrated elsewhere
  const auto getCopy = [&] { return zcs::tStore::open().find(module->getGUID())->calibrationBlob; };
  Status status;
  nOSTRA100::writeCalBlob(module->getGUID(), {}, old, status);
  failEverywhere(
      *module.module,
      [&](Status& own) {
        nQXMRL120::tDeviceHost host(module->getGUID(), own);
        host.remove(own);
      },
      [&](bool) { EXPECT_TRUE(getCopy() == constants || getCopy() == old); });
}

TEST(Faults, DuringAFiniteMeasurement) {
  constexpr u32 place = 254 + 16 * 5 + 8;  // of the channel's constants for 10 V
  constexpr tFrontEndError error;
  const tPlugged module("PXIe-R815", u"Dev1", false);
  module->bench.errors[{u"ai5", 10}] = {error.gain, error.offset};
  module->bench.terminals[u"ai5"].dc = 8;
  // The second word is the negated offset in codes, of which 2^24 span 20 V. An offset of 0.001 V
  // gives -838.86, rounded to -839, and is stored as its two's complement.
  const u32 words[] = {error.getGainWord(), static_cast<u32>(std::lround(error.offset * -0x1p24 / 20))};
  const u32 address = module->memory.area(value::externalCalibrationArea).address + place;
  std::memcpy(&module->memory.bytes[address], words, sizeof words);
  std::vector<f64> volts;
  failEverywhere(
      *module.module,
      [&](Status& status) {
        tHostTask task(u"Dev1/ai5", value::analogInput, status);
        task.set(attribute::inputMinimum, -10.0, status);
        task.set(attribute::inputMaximum, 10.0, status);
        task.setSampleClock(value::finite, 10000, 4, status);
        volts = task.read(4, status);
      },
      [&](bool hasWorked) {
        // After a reported failure volts may still hold the samples of an earlier round, so they
        // prove nothing.
        if (!hasWorked) return;
        ASSERT_EQ(volts.size(), 4u);
        EXPECT_NEAR(volts[3], 8, 1e-5);
      });
}

TEST(Faults, DuringAClockedOutput) {
  const tOutputModule module;
  failEverywhere(
      *module.module,
      [&](Status& status) {
        // This clears the level that the previous try left, which would otherwise pass for the
        // result of this one.
        module->bench.terminals[u"ao0"] = {};
        tHostTask task(u"Dev1/ao0", value::analogOutput, status);
        task.set(attribute::outputMinimum, -10.0, status);
        task.set(attribute::outputMaximum, 10.0, status);
        task.setSampleClock(value::finite, 10000, 3, status);
        task.write({1, 2, 2.5}, status);
        task.waitUntilDone(status);
      },
      [&](bool hasWorked) {
        if (!hasWorked) return;
        // The last sample stays on the output: (2.5 + 0.1) * 1.01 = 2.626 V. A task that ignored
        // the stored constants would be off by far more than kStep.
        EXPECT_NEAR(module->bench.level(u"ao0"), (2.5 + 0.1) * 1.01, kStep);
      });
}

TEST(Faults, WhileAPowerUpStateIsStored) {
  using namespace nQXMEL200;
  tOutputModule module;
  f64 level = 0;
  failEverywhere(
      *module.module,
      [&](Status& status) {
        // The level alternates between 1 and 2, so a state stored by the try before can't be taken
        // for this one's success.
        level = level == 1 ? 2 : 1;
        nQXMSAI100::tContext context({}, status);
        nQXMHWCF100::tDeviceObjectRef object;
        nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), object);
        const auto expert = createAs<iDeviceExpert>("nOSTRAX100::tPXIe_QV_AOProgPowerUpDeviceExpert", status);
        if (!expert) return;
        expert->initialize(&context, object, status);
        const auto set = [&]<class T>(i32 id, T value) {
          auto* accessor = interfaceOf<iDeviceExpertMultiAttributeAccessor>(*expert, status);
          std::vector<iAttribute*> found;
          if (accessor) accessor->getAttributes(id, u"Dev1/ao3", found, status);
          // T comes from the value passed in and must be the attribute's own type, or the cast
          // throws; at(0) throws if ao3 has no such attribute.
          if (status.isNotFatal()) dynamic_cast<tAttribute<T>&>(*found.at(0)).setValueAndCommit(kUser, value, status);
        };
        set(attribute::powerUpOutputBehavior, value::voltage);
        set(attribute::powerUpVoltage, level);
        expert->commit(status);
      },
      [&](bool hasWorked) {
        Status status;
        const auto copy = nOSTRA100::readCalBlob(module->getGUID(), {}, status);
        module.loader.loadFromEEPROM(status);
        EXPECT_EQ(status.code, 0);
        // Whether or not the user was told of a failure, the host's copy and the module must
        // agree, and the gain of ao0 must survive a change that concerns only ao3.
        EXPECT_EQ(copy, module.loader.getCalibrationBlob());
        EXPECT_NEAR(module.loader.getAOGain(0, value::voltage, status), 1.01, 1e-6);
        if (!hasWorked) return;
        EXPECT_NEAR(module.loader.getPowerUpState(3, status).level, level, kStep);
      });
}

TEST(Faults, DuringAFirmwareUpdate) {
  constexpr u32 oldVersion = 0x00090000, versionAddress = 0x1A;
  const tPlugged module("PXIe-R812", u"Dev1", false);
  const auto region = module->memory.region(flashRegion::firmware);
  const std::span code = std::span(module->memory.bytes).subspan(region.address + 8, 8184);
  failEverywhere(
      *module.module,
      [&](Status& status) {
        // Each try starts from an outdated module again: an old version, and code bytes of 1 where
        // the update is expected to leave 0.
        std::memcpy(&module->memory.bytes[versionAddress], &oldVersion, sizeof oldVersion);
        std::ranges::fill(code, std::byte{1});
        nQXMRL120::tDriverProxy driver(module->getGUID(), status);
        nOSTRA100::tDeviceFirmwareManager manager;
        manager.initialize(nOSTRALP100::tCapsList::findCapsByName("PXIe-R812", status), false, driver, status);
        manager.performUpdateIfNeeded(status);
      },
      [&](bool hasWorked) {
        const bool isNew = module->memory.get<u32>(versionAddress) > oldVersion;
        EXPECT_TRUE(isNew || !hasWorked);
        // A new version number promises complete code, since a module that shows it would not be
        // updated again. With the old number the code may be in any state.
        EXPECT_TRUE(!isNew || std::ranges::count(code, std::byte{0}) == std::ssize(code));
        EXPECT_FALSE(module->isInUpdateMode());
      });
}

TEST(Faults, WhileNewConstantsAreComputed) {
  constexpr struct {
    const char* model;
    modules::tHardwareError error;  // of the first input
    void (*steps)(tCalibratingTool&);
    i32 closed;  // after a step that broke off
    i64 stride;  // between allocations that fail, from the last one on
  } cases[] = {{"PXIe-R821",
                {1 / 1.025 - 1, 0.05},
                [](tCalibratingTool& tool) {
                  tool.adjust(calibrationStep::adjustHalvek, {{calibrationKey::referenceValue, 7.0}});
                },
                code::calibrationIncomplete,
                60},
               {"PXIe-R573",  // has its levels by then
                {},
                [](tCalibratingTool& tool) {
                  tool.connect({.amplitude = 6.3 * std::numbers::sqrt2, .frequency = 1000});
                  tool.adjust(calibrationStep::adjustR573, {{calibrationKey::referenceValue, 6.3}});
                },
                0,
                300}};
  for (const auto& [model, error, steps, closed, stride] : cases) {
    SCOPED_TRACE(model);
    const tFastClock clock;
    const tPlugged module(model, u"Dev1", false);
    Status status;
    const nQXMRL120::tDeviceHost host(module->getGUID(), status);
    const auto getConstants = [&] {
      // These bytes change with the time and temperature of a commit, even if the constants stay
      // the same.
      constexpr u32 stamps = 12;  // bytes: date and temperature
      const auto area = module->memory.area(value::externalCalibrationArea);
      const auto all = std::span(module->memory.bytes).subspan(area.address + stamps, area.size - stamps);
      return std::vector(all.begin(), all.end());
    };
    i64 needed = 0;
    // The first round runs unlimited and counts the allocations needed. The next nine fail ever
    // earlier: if 1000 were needed and the stride is 60, at 940, 880 and so on down to 460.
    for (i64 missing = 0; missing < 10 * stride; missing += stride) {
      // The gain error grows a little each round, so a completed adjustment gives new constants
      // and can't be mistaken for one that stored nothing.
      module->bench.errors[{u"ai0", 10}] = {error.gain + 1e-6 * static_cast<f64>(missing), error.offset};
      const auto before = getConstants();
      Status own;
      tForgetfulTool tool(*module, host.getClient(), own);
      if (missing > 0) tool.allocations = needed - missing;
      tool.calibrate(steps);
      if (missing == 0) needed = tForgetfulTool::kPlenty - tool.allocations;
      EXPECT_EQ(own.code, tool.hasFailed ? closed : 0) << missing;
      // The constants must change exactly when no step failed. A round that happens to need fewer
      // allocations, and so gets through, is judged as a success.
      EXPECT_EQ(getConstants() == before, tool.hasFailed) << missing;
    }
    EXPECT_EQ(status.code, 0);
  }
}
