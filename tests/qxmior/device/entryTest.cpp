// A module is plugged in, served and taken out again.
#include <algorithm>

#include "platform/module/accessories.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/calibration.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/zcs/store.h"
#include "qxmior/cal/calSourceRuntimeManager.h"
#include "qxmior/cal/calibrationAccessors.h"
#include "tests/qxmior/accessories/images.h"
#include "tests/qxmior/firmware/stage.h"
#include "tests/qxmior/threads.h"

namespace {
using nQXAVL100::tAnyValue, nQXAVL100::tValue;
using nQXMRL120::tDeviceHost;
constexpr i32 kFailure = -9;
constexpr std::string_view kThermocouples = "PXIe QV 32-chan thermocouple";

std::vector<zcs::tObject> accessoriesOf(const tModule& module) {
  std::vector<zcs::tObject> found;
  for (const auto& [id, object] : zcs::tStore::open().read()) {
    if (object.parent == module.getGUID()) found.push_back(object);
  }
  return found;
}

struct tEntry : tFirmwareStage {
  std::vector<u32> initialize(Status& own) {  // the driver commands of the initializer alone
    module->traffic.clear();
    nQXMRL120::tDriverProxy proxy(module->getGUID(), own);
    createAs<nQXMRL100::iDriverInitializer>("nOSTRA100::tDriverInitializer", own)->initializeDevice(proxy, own);
    std::vector<u32> commands;
    std::lock_guard lock(module->lock);
    for (const auto& entry : module->traffic) {
      if (entry.receiver == "driver") commands.push_back(entry.number);
    }
    return commands;
  }
  void finalize() {
    Status own;
    nQXMRL120::tDriverProxy proxy(module->getGUID(), own);
    createAs<nQXMRL120::iDriverFinalizer>("nOSTRA100::tDriverFinalizer", own)->finalizeDevice(proxy, own);
    EXPECT_EQ(own.code, 0);
  }
};

TEST_F(tEntry, UpdatesInTheBackground) {
  tDeviceHost host(module->getGUID(), status);
  ASSERT_EQ(status.code, 0);
  while (countCommands(kDriverCmdGetSerialNumber) == 0) std::this_thread::yield();
  auto* attributes = interfaceOf<nQXDCL100::iReadableDeviceAttributes>(*host.getClient(), status);
  ASSERT_TRUE(attributes);
  tValue<Wide> version;
  attributes->getAttribute(attribute::installedFirmwareVersion, u"", version, status);
  EXPECT_EQ(version.get(), u"2.0.0.0");
  host.remove(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_TRUE(module->holdsNewImage());
  EXPECT_FALSE(module->isInUpdateMode());
  EXPECT_EQ(countCommands(kDriverCmdReportUpdateFailure), 0u);
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_TRUE(log.lines[0].starts_with("dedoza 40 Successfully updated"));
}

TEST_F(tEntry, RemovingWaitsForTheUpdate) {
  for (const bool isUnplugged : {false, true}) {
    SCOPED_TRACE(isUnplugged);
    std::memcpy(&module->memory.bytes[0x1A], &kOldVersion, sizeof kOldVersion);
    std::atomic<bool> isErasing = false;
    module->before = [&](u32 command, Status&) {
      if (command != kDriverCmdEraseFlash) return;
      isErasing = true;
      isErasing.notify_all();
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      while (isUnplugged && modules::find(module->getGUID())) std::this_thread::yield();
    };
    const std::size_t threads = countThreads();
    {
      tDeviceHost host(module->getGUID(), status);
      isErasing.wait(false);
      if (isUnplugged) modules::unplug(module->getGUID());
    }
    EXPECT_EQ(countThreads(), threads);
    EXPECT_EQ(module->installedVersion(), isUnplugged ? kOldVersion : kNewVersion);
    module->before = nullptr;
  }
  EXPECT_FALSE(module->claimsTooMuch());
}

TEST_F(tEntry, CopiesTheConstantsWithOrWithoutAnUpdate) {
  for (const u32 version : {kOldVersion, modules::kInstalledVersion}) {
    SCOPED_TRACE(version);
    const auto other = std::make_shared<tModule>("PXIe-R812", u"Dev2");
    std::memcpy(&other->memory.bytes[0x1A], &version, sizeof version);
    modules::plugIn(other);
    { const tDeviceHost host(other->getGUID(), status); }
    modules::unplug(other->getGUID());
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(other->memory.get<u32>(0x1A), modules::kInstalledVersion);
    EXPECT_FALSE(zcs::tStore::open().find(other->getGUID())->calibrationBlob.empty());
  }
}

TEST_F(tEntry, SendsNoMoreThanTheDeviceNeeds) {
  module->isSimulated = true;
  EXPECT_EQ(initialize(status), (std::vector<u32>{kDriverCmdGetProductID, kDriverCmdSetDeviceEnabled,
                                                  kDriverCmdGetSimulated, kDriverCmdControl16}));
  EXPECT_EQ(status.code, 0);
  finalize();
}

TEST_F(tEntry, ChecksTheStorageOnceTheFirmwareIsRight) {
  const struct {
    const char* name;
    std::function<void()> prepare;
    bool isUpdated;
  } cases[] = {
      {"older firmware", [] {}, true},
      {"right firmware", [&] { std::memcpy(&module->memory.bytes[0x1A], &kNewVersion, sizeof kNewVersion); }, false},
      {"no record of the version", [&] { module->memory.bytes[0x16] = {}; }, false}};
  const auto fresh = module->memory.bytes;
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    module->memory.bytes = fresh;
    test.prepare();
    const std::vector<u32> commands = initialize(status);
    EXPECT_EQ(std::ranges::count(commands, kDriverCmdControl16), !test.isUpdated);
    finalize();
    EXPECT_EQ(countCommands(kDriverCmdEnterUpdateMode) > 0, test.isUpdated);
    EXPECT_EQ(countCommands(kDriverCmdReportUpdateFailure), 0u);
    EXPECT_FALSE(module->isInUpdateMode());
  }
  EXPECT_EQ(status.code, 0);
}

TEST_F(tEntry, StopsAtItsFirstError) {
  for (const u32 command :
       {kDriverCmdGetProductID, kDriverCmdSetDeviceEnabled, kDriverCmdGetSimulated, kDriverCmdEnterUpdateMode}) {
    SCOPED_TRACE(command);
    Status own;
    module->fail(command, kFailure);
    const std::vector<u32> commands = initialize(own);
    EXPECT_EQ(own.code, kFailure);
    EXPECT_EQ(commands.back(), command);
    finalize();
    EXPECT_FALSE(module->isInUpdateMode());
  }
  Status own;
  module->isSimulated = true;
  module->fail(kDriverCmdControl16, kFailure);  // this one may fail
  initialize(own);
  EXPECT_EQ(own.code, 0);
}

TEST_F(tEntry, NeverLeavesAModuleInUpdateMode) {  // when there is no thread to update it
  pthread_attr_t usual, impossible;
  pthread_getattr_default_np(&usual);
  pthread_getattr_default_np(&impossible);
  pthread_attr_setstacksize(&impossible, std::size_t{1} << 47);
  module->before = [&](u32 command, Status&) {
    if (command == kDriverCmdEnterUpdateMode) pthread_setattr_default_np(&impossible);
  };
  initialize(status);
  pthread_setattr_default_np(&usual);
  EXPECT_EQ(status.code, code::threadCallFailed);
  EXPECT_EQ(countCommands(kDriverCmdReportUpdateFailure), 1u);
  EXPECT_FALSE(module->isInUpdateMode());
  finalize();
}

TEST_F(tEntry, RecordsTheAccessory) {
  tDeviceHost host(module->getGUID(), status);
  module->setAccessory(modules::accessoryImage(1, accessory::tbR869, 7, "TB-R869", kThermocouples));
  while (accessoriesOf(*module).empty()) std::this_thread::yield();
  host.remove(status);
  EXPECT_EQ(status.code, 0);
  const zcs::tObject accessory = accessoriesOf(*module).at(0);
  EXPECT_FALSE(std::get<bool>(accessory.attributes.at(attribute::accessoryDisconnected)));
  const auto type = zcs::tStore::open().find(accessory.classID);
  ASSERT_TRUE(type);
  EXPECT_EQ(type->name, u"TB-R869");
}

TEST_F(tEntry, FindsTheAccessoryThatWasThereBefore) {
  const Bytes image = modules::accessoryImage(1, accessory::tbR869, 7, "TB-R869", kThermocouples);
  modules::unplug(module->getGUID());
  module->setAccessory(image);  // nobody is told
  std::memcpy(&module->memory.bytes[0x1A], &kNewVersion, sizeof kNewVersion);
  modules::plugIn(module);
  initialize(status);
  while (accessoriesOf(*module).empty()) std::this_thread::yield();
  finalize();
  EXPECT_EQ(status.code, 0);
}

TEST_F(tEntry, ASimulatedModuleKeepsTheTerminalBlockOfItsConfiguration) {
  const modules::tPlugged simulated(
      "PXIe-R869", [](tModule& plugged) { plugged.isSimulated = true; }, u"Dev2");
  Guid block = simulated->getGUID();
  block.bytes.back() = 1;
  zcs::tStore::open().write(block, {.parent = simulated->getGUID(), .name = u"TB-R869"});
  { const tDeviceHost host(simulated->getGUID(), status); }
  EXPECT_FALSE(accessoriesOf(*simulated).at(0).attributes.contains(attribute::accessoryDisconnected));
  EXPECT_EQ(status.code, 0);
}

TEST_F(tEntry, ManyDevicesLeaveNothingBehind) {
  constexpr std::string_view models[] = {"PXIe-R812", "PXIe-R869", "PXIe-R826", "PXIe-R838", "PXIe-R904", "PXIe-R821"};
  const std::size_t threads = countThreads();
  std::vector<std::thread> users;
  std::atomic<u32> updates = 0;
  for (u32 user = 0; user < 6; ++user) {
    users.emplace_back([&, user] {
      std::vector<std::shared_ptr<tModule>> mine;
      for (u32 i = 0; i < 3; ++i) {
        const Wide name{static_cast<char16_t>(u'A' + user), static_cast<char16_t>(u'0' + i)};
        mine.push_back(std::make_shared<tModule>(models[(user + i) % 6], name));
      }
      for (int round = 0; round < 4; ++round) {
        std::vector<std::unique_ptr<tDeviceHost>> hosts;
        for (const auto& one : mine) {
          if (one->memory.region(flashRegion::userInformation).size) {
            std::memcpy(&one->memory.bytes[0x1A], &kOldVersion, sizeof kOldVersion);
          }
          if (one->model.name == "PXIe-R869") {  // whose terminal block is another one in each round
            one->setAccessory(
                modules::accessoryImage(1, round % 2 ? accessory::tcR869 : accessory::tbR869, 7, "", kThermocouples));
          }
          modules::plugIn(one);
          Status own;
          hosts.push_back(std::make_unique<tDeviceHost>(one->getGUID(), own));
          EXPECT_EQ(own.code, 0) << one->model.name;
        }
        if (round % 2) {
          for (const auto& one : mine) modules::unplug(one->getGUID());
        }
        hosts.clear();
        for (const auto& one : mine) {
          modules::unplug(one->getGUID());
          updates += one->memory.get<u32>(0x1A) > kOldVersion;
          nQXMRL100::tFixedSizeControlParameterBlock code(4);
          Status own;
          if (round % 2) one->control(kDriverCmdReportUpdateFailure, &code, nullptr, own);  // as if switched off and on
          EXPECT_FALSE(one->isInUpdateMode());
          EXPECT_LE(accessoriesOf(*one).size(), 1u);
        }
      }
    });
  }
  for (std::thread& user : users) user.join();
  EXPECT_GT(updates, 0u);
  EXPECT_EQ(countThreads(), threads);
}

struct tClient : testing::Test {
  Status status;
  std::shared_ptr<tModule> module;
  std::unique_ptr<tDeviceHost> host;
  nQXMRL120::iDriverClient* client = nullptr;
  void plugIn(std::string_view model, std::string hostname = {}, bool isSimulated = false) {
    if (module) unplug();
    module = std::make_shared<tModule>(model, u"Dev1", std::move(hostname));
    module->isSimulated = isSimulated;
    modules::plugIn(module);
    host = std::make_unique<tDeviceHost>(module->getGUID(), status);
    client = host->getClient();
  }
  void unplug() {
    host.reset();
    modules::unplug(module->getGUID());
  }
  ~tClient() override { unplug(); }

  i32 read(u32 id, std::u16string_view context = {}) {
    Status own;
    tAnyValue value;
    interfaceOf<nQXDCL100::iDeviceAttributes>(*client, own)->getAttribute(id, context, value, own);
    return own.code;
  }
  i32 write(u32 id, u32 word) {
    Status own;
    interfaceOf<nQXDCL100::iWriteableDeviceAttributes>(*client, own)->setAttribute(id, u"ch1", tValue(word), own);
    return own.code;
  }
};

TEST_F(tClient, HandsOutWhatTheModelHas) {
  using namespace nQXORB100;
  const struct {
    const char* name;
    Class type;
    bool r869, r904;
  } services[] = {
      {"adapter", classOf<nQXMRL100::iDriverClientCompatibilityAdapter>(), true, true},
      {"network version", classOf<nQXMXRPCServer100::iNetworkVersion>(), true, true},
      {"attributes", classOf<nQXDCL100::iWriteableDeviceAttributes>(), true, true},
      {"TEDS", classOf<nQXDCL100::iTEDSCommunicator>(), false, false},
      {"calibration", classOf<nQXCAL100::iCalibrationManagerBroker>(), true, true},
      {"temperature", classOf<nQXCAL100::iCalibrationTemperature>(), true, false},
      {"firmware", classOf<nQXDCL100::iDeviceFirmwareManager2>(), true, false},
      {"firmware version", classOf<nQXDCL100::iDeviceFirmwareVersionProvider>(), true, false},
      {"nothing that it knows", classOf<nQXDCL100::iLEDController>(), false, false},
  };
  for (const std::string_view model : {"PXIe-R869", "PXIe-R904"}) {
    plugIn(model);
    for (const auto& service : services) {
      SCOPED_TRACE(std::string(model) + " " + service.name);
      Status own;
      Object* found = client->getInterface(service.type, own);
      EXPECT_EQ(found != nullptr, model == "PXIe-R869" ? service.r869 : service.r904);
      EXPECT_EQ(client->getInterface(service.type, own), found);
      EXPECT_EQ(own.code, found || service.type != classOf<nQXCAL100::iCalibrationTemperature>()
                              ? 0
                              : code::internalInconsistency);
    }
  }
  plugIn("PXIe-R838");
  auto* flash = interfaceOf<nOSTRA100::iPXIe_QVFlashAccessor>(*client, status);
  ASSERT_TRUE(flash);
  EXPECT_EQ(flash->getRegion0Size(status), 8192u);
  plugIn("PXIe-R853");
  auto* sensors = interfaceOf<nQXDCL100::iTEDSCommunicator>(*client, status);
  ASSERT_TRUE(sensors);
  module->bench.sensors[2] = {std::byte{7}};
  u8 byte = 0;
  sensors->readMemory(2, 1, 0, &byte, status);
  EXPECT_EQ(byte, 7);
  auto* version = interfaceOf<nQXMXRPCServer100::iNetworkVersion>(*client, status);
  u32 word = 0;
  std::string product;
  version->queryVersion2(word, status.code);
  version->getProductString(product, status.code);
  EXPECT_EQ(word, 0x1530C0A3u);
  EXPECT_EQ(product, "QX-Vand");
}

TEST_F(tClient, AnswersAttributes) {
  const struct {
    u32 id;
    i32 r869, r812, r904, simulatedR812;
  } cases[] = {{attribute::installedFirmwareVersion, 0, 0, code::attributeNotSupported, 0},
               {attribute::automaticFirmwareUpdate, 0, 0, code::attributeNotSupported, 0},
               {attribute::calibrationChecksum, code::attributeNotSupported, code::notFound,
                code::attributeNotSupported, code::attributeNotSupported},
               {12388, code::attributeNotSupported, code::attributeNotSupported, 0, code::attributeNotSupported},
               {12391, code::attributeNotSupported, code::attributeNotSupported, code::attributeNotSupported,
                code::attributeNotSupported}};
  const auto check = [&](i32 std::remove_cvref_t<decltype(cases[0])>::*expected) {
    for (const auto& test : cases) EXPECT_EQ(read(test.id, u"CH1"), test.*expected) << module->model.name << test.id;
  };
  using tCase = std::remove_cvref_t<decltype(cases[0])>;
  plugIn("PXIe-R869");
  check(&tCase::r869);
  EXPECT_EQ(write(attribute::automaticFirmwareUpdate, 0), 0);
  EXPECT_EQ(module->memory.get<u16>(0x14), 0);
  EXPECT_EQ(write(attribute::installedFirmwareVersion, 0), code::attributeNotSupported);
  EXPECT_EQ(write(12386, 0), code::attributeNotSupported);
  plugIn("PXIe-R904");
  check(&tCase::r904);
  plugIn("PXIe-R812", {}, true);
  check(&tCase::simulatedR812);
}

TEST_F(tClient, AsksTheStoreForTheAccessory) {
  plugIn("PXIe-R853");
  const auto& block = nOSTRALP100::lookupAccessoryByProductType(u"TB-R853C");
  module->setAccessory(modules::accessoryImage(1, static_cast<u16>(block.productID), 1, "", block.description));
  while (accessoriesOf(*module).empty()) std::this_thread::yield();
  nQXAVL100::tValue<std::vector<f64>> values;
  interfaceOf<nQXDCL100::iDeviceAttributes>(*client, status)
      ->getAttribute(attribute::accessoryBridgeResistances, u"", values, status);
  EXPECT_EQ(values.get(), std::vector<f64>(block.bridgeResistances.begin(), block.bridgeResistances.end()));
  EXPECT_FALSE(values.get().empty());
  EXPECT_EQ(status.code, 0);
}

TEST_F(tClient, ReadsThePowerAmplifiersConstantsUntilItHasThem) {
  plugIn("PXIe-R904");
  module->fail(kRuntimeMsgReadBlock, kFailure, 3);
  for (const u32 id : {attribute::powerAmplifierGain, attribute::powerAmplifierScaling}) {
    EXPECT_EQ(read(id, u"ch0"), kFailure) << id;
  }
  EXPECT_EQ(read(attribute::powerAmplifierOffset, u"ch0"), kFailure);
  tValue<std::vector<f64>> scaling;
  interfaceOf<nQXDCL100::iDeviceAttributes>(*client, status)
      ->getAttribute(attribute::powerAmplifierScaling, u"ch0", scaling, status);
  EXPECT_EQ(scaling.get(), (std::vector<f64>{0, 0.1}));
  EXPECT_EQ(status.code, 0);
}

TEST_F(tClient, KeepsThePowerAmplifierWords) {
  plugIn("PXIe-R904");
  auto* attributes = interfaceOf<nQXDCL100::iWriteableDeviceAttributes>(*client, status);
  const u32 id = 12386;
  tValue<u32> word;
  attributes->setAttribute(id, u"ch0", tValue<u32>(5), status);
  attributes->setAttribute(id, u"Ch1", tValue<u32>(6), status);
  for (const auto& [channel, expected] : {std::pair{u"ch0", 5u}, {u"ch1", 6u}}) {
    attributes->getAttribute(id, channel, word, status);
    EXPECT_EQ(word.get(), expected);
  }
  attributes->resetAttribute(id, u"ch1", status);
  module->traffic.clear();
  for (int i = 0; i < 2; ++i) attributes->getAttribute(id, u"ch1", word, status);
  EXPECT_EQ(word.get(), 0u);
  EXPECT_EQ(module->traffic.size(), 2u);  // the supervisor stays
  modules::unplug(module->getGUID());
  modules::plugIn(module);
  attributes->getAttribute(id, u"ch0", word, status);  // it gets a new one
  EXPECT_EQ(word.get(), 5u);
  modules::unplug(module->getGUID());
  modules::plugIn(module);
  attributes->getAttribute(id, u"ch0", word, status);
  EXPECT_EQ(status.code, 0);
  attributes->getAttribute(id, u"ch2", word, status);
  EXPECT_EQ(std::exchange(status, {}).code, code::attributeNotSupported);
  attributes->setAttribute(id, u"ch2", tValue<u32>(5), status);
  EXPECT_EQ(std::exchange(status, {}).code, code::attributeNotSupported);
  EXPECT_EQ(write(12388, 5), code::attributeNotSupported);  // can only be read

  plugIn("PXIe-R904", {}, true);
  module->traffic.clear();
  EXPECT_EQ(write(id, 5), 0);
  EXPECT_EQ(read(id, u"ch1"), 0);
  EXPECT_TRUE(module->traffic.empty());
}

TEST_F(tClient, MakesTheRightCalibrationManager) {
  const auto nameOf = [&](Status& own) {
    auto* broker = interfaceOf<nQXCAL100::iCalibrationManagerBroker>(*client, own);
    auto* manager = broker->getCalibrationManager(own);
    EXPECT_EQ(broker->getCalibrationManager(own), manager);
    if (!manager) return std::string();
    Status refused;
    manager->changeExternalCalPassword(u"", u"123456", refused);
    return std::to_string(refused.code);
  };
  for (const char* here : {"", "localhost"}) {
    plugIn("PXIe-R869", here, true);
    EXPECT_EQ(nameOf(status), std::to_string(code::passwordTooLong)) << here;  // the simulated one
    EXPECT_EQ(status.code, 0);
  }
  plugIn("PXIe-R869", "elsewhere", true);
  EXPECT_EQ(nameOf(status), std::to_string(code::notSupported));  // the one that forwards
  EXPECT_EQ(status.code, 0);
}

TEST_F(tClient, KeepsACalibrationManagerThatKnowsItsModule) {
  for (const bool isSimulated : {true, false}) {
    SCOPED_TRACE(isSimulated);
    plugIn("PXIe-R869", {}, isSimulated);
    auto* broker = interfaceOf<nQXCAL100::iCalibrationManagerBroker>(*client, status);
    module->fail(kDriverCmdGetProductID, kFailure);
    Status failed;
    EXPECT_EQ(broker->getCalibrationManager(failed), nullptr);
    EXPECT_EQ(failed.code, kFailure);
    auto* manager = broker->getCalibrationManager(status);
    ASSERT_TRUE(manager);
    EXPECT_EQ(manager->getExternalCalibrationInterval(status), 12u);
    EXPECT_EQ(broker->getCalibrationManager(status), manager);
    broker->releaseCalibrationManager(status);
    EXPECT_TRUE(broker->getCalibrationManager(status));
    EXPECT_EQ(status.code, 0);
  }
}

TEST_F(tClient, OwnsTheCalibrationSources) {
  plugIn("PXIe-R812");
  auto* broker = dynamic_cast<nOSTRA100::iCalSourceManagerBroker*>(client);
  ASSERT_TRUE(broker);
  auto* source = broker->createCalSourceManager(status);
  ASSERT_TRUE(source);
  broker->createCalSourceManager(status);
  broker->destroyCalSourceManager(source, status);
  EXPECT_EQ(status.code, 0);
  broker->destroyCalSourceManager(source, status);
  EXPECT_EQ(status.code, code::notFound);
}

TEST(UnattachedClient, RefusesToWork) {
  Status status;
  const auto client = createAs<nQXMRL120::iDriverClient>("nOSTRA100::tDriverClient", status);
  client->startDevice(status);
  EXPECT_EQ(status.code, code::notFound);
}
}  // namespace
