// Modules in their host, from the moment they are plugged in.
#include <algorithm>
#include <future>
#include <thread>

#include "families/sarnix/calibrationLoader.h"
#include "host/module.h"
#include "platform/module/accessories.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/zcs/store.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/system/fixture.h"

using nQXMRL120::tDeviceHost;

namespace {
// Plugs simulated modules in and checks what the host, the store and tasks make of them. One test
// lets a module stay twice and waits for its calibration and accessory to turn up in the store,
// one carries constants over in the module itself, and one lets two threads plug in at once. The
// module object outlives its stays, so its memory and recorded traffic carry over from one plugIn
// to the next, while hosts and tasks are made anew.
constexpr u32 kOldVersion = 0x00090000, kVersionAddress = 0x1A;

// Asks up to 5000 times with a pause of at least a millisecond, so it waits five seconds or more.
// The last question is put inside EXPECT_TRUE, which reports a failure but lets the test go on.
void waitUntil(const std::function<bool()>& isTrue) {
  for (int i = 0; i < 5000 && !isTrue(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_TRUE(isTrue());
}

// Makes a task of its own for one sample, so no setting stays for the next call. A result of 0 may
// also mean that nothing was read; the status tells which.
f64 read(i32 measurementType, f64 limit, Status& status) {
  tHostTask task(u"Dev1/ai1", value::analogInput, status);
  task.set(attribute::inputMeasurementType, measurementType, status);
  task.set(attribute::inputMinimum, -limit, status);
  task.set(attribute::inputMaximum, limit, status);
  const auto samples = task.read(1, status);
  return samples.empty() ? 0 : samples[0];
}
}  // namespace

TEST(Modules, LiveWithTheirHost) {
  auto module = std::make_shared<modules::tModule>("PXIe-R812", u"Dev1");
  // Has to be in memory before plugIn, so that the host finds an old version at the first stay.
  std::memcpy(&module->memory.bytes[kVersionAddress], &kOldVersion, sizeof kOldVersion);
  module->setAccessory(modules::accessoryImage(accessory::tbR812C));
  module->bench.terminals[u"ai1"].dc = 0.01;
  const auto hasAccessory = [&] {
    return std::ranges::any_of(zcs::tStore::open().read(), [&](const auto& entry) {
      const auto found = entry.second.attributes.find(attribute::accessoryDisconnected);
      // The find result is checked before it is used, as an entry may lack this attribute.
      return entry.second.parent == module->getGUID() && found != entry.second.attributes.end() &&
             !std::get<bool>(found->second);
    });
  };
  const auto countErasures = [&] {
    // Holds the traffic still while it is counted. The count covers both stays, so 1 after the
    // second one means that nothing was erased again.
    std::lock_guard lock(module->lock);
    return std::ranges::count(module->traffic, kDriverCmdEraseFlash, &modules::tTraffic::number);
  };

  Status status;
  for (int stay = 0; stay < 2; ++stay) {
    modules::plugIn(module);
    tDeviceHost host(module->getGUID(), status);
    waitUntil([&] { return !zcs::tStore::open().find(module->getGUID())->calibrationBlob.empty(); });
    waitUntil(hasAccessory);
    EXPECT_GT(module->memory.get<u32>(kVersionAddress), kOldVersion);
    EXPECT_EQ(countErasures(), 1);  // the second time it is up to date
    EXPECT_NEAR(read(value::current, 0.02, status), 0.01, 1e-6);
    // A status of its own keeps the expected refusal out of the one that must still be 0 after
    // unplugging.
    Status refused;
    read(value::voltage, 0.02, refused);
    EXPECT_EQ(describe(refused),
              reported(code::notSupportedByAccessory, {{report::attribute, attribute::inputMeasurementType},
                                                       {report::requestedValue, value::voltage},
                                                       {report::allowedValues, value::current},
                                                       {report::channel, "Dev1/ai1"},
                                                       {report::accessory, "TB-R812C"}}));

    host.remove(status);
    modules::unplug(module->getGUID());
    EXPECT_EQ(status.code, 0) << describe(status);
    Status gone;
    read(value::current, 0.02, gone);
    EXPECT_EQ(gone.code, code::notFound);
  }
}

TEST(Modules, TakeTheirConstantsAlong) {
  const tPlugged module("PXIe-R838", u"Dev1", false);
  Status status;
  {
    const tDeviceHost host(module->getGUID(), status);
    nQXMRL120::tDriverProxy driver(module->getGUID(), status);
    nOSTRA100::tSarnixCalibrationLoader loader;
    loader.initialize(driver, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status), false, status);
    // Defaults first, then the two changes, so that gain and offset of channel 0 are not
    // overwritten before they are stored.
    loader.writeDefaultConstants(status);
    loader.setAOGain(1.01F, 0, value::voltage, status);
    loader.setAOOffset(0.1F, 0, value::voltage, status);
    loader.storeToEEPROM(status);
  }
  modules::unplug(module->getGUID());
  zcs::tStore::open().remove(module->getGUID());  // into another computer
  modules::plugIn(module.module);
  const tDeviceHost host(module->getGUID(), status);
  tHostTask task(u"Dev1/ao0", value::analogOutput, status);
  task.set(attribute::outputMinimum, -10.0, status);
  task.set(attribute::outputMaximum, 10.0, status);
  task.write({2.5}, status);
  EXPECT_EQ(status.code, 0) << describe(status);
  // The offset is added before the gain is applied: (2.5 + 0.1) * 1.01 = 2.626. With the store's
  // entry removed, these constants can come from the module alone.
  EXPECT_NEAR(module->bench.level(u"ao0"), (2.5 + 0.1) * 1.01, kStep);
}

TEST(Modules, ShareNoNameWhoeverPlugsThemIn) {
  Status first, second;
  const auto plugIn = [](Status& status) { return tHostModule("PXIe-R812", status); };
  std::unique_lock writer(zcs::tStore::open().writerLock);  // a session that stores constants holds them up
  // The future keeps the returned tHostModule until the test ends, so the first module is still
  // there when the other thread tries.
  const auto one = std::async(std::launch::async, plugIn, std::ref(first));
  const auto other = std::async(std::launch::async, plugIn, std::ref(second));
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  // Has to come before the waits, or threads held up by this lock would keep the test waiting
  // forever.
  writer.unlock();
  one.wait();
  other.wait();
  // Which thread wins is open, so the codes are added: the winner gives 0.
  EXPECT_EQ(first.code + second.code, code::valueOutOfRange);  // one of them is there
}
