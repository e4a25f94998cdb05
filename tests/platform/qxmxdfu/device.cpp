// The driver channel of a device, which comes and goes.
#include <gtest/gtest.h>

#include "platform/os/library.h"
#include "platform/os/registry.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/qxmxdfu/exchange.h"
#include "platform/zcs/store.h"

namespace {
std::vector<std::string> journal;
i32 initializerCode = 0;

struct tEchoModule : modules::iModule {
  Guid id = Guid::parse("33");
  Wide name = u"Dev3";
  std::string hostname = "bench";
  const Guid& getGUID() const override { return id; }
  const Wide& getName() const override { return name; }
  const std::string& getHostname() const override { return hostname; }
  void control(u32 command, Block*, Block* output, Status& s) override { output->writeU32(command, s.code); }
  void describe(zcs::tObject& object) const override { object.attributes[1] = 7u; }
};

struct tInitializer : nQXMRL100::iDriverInitializer {
  void initializeDevice(nQXMRL120::tDriverProxy& device, Status& s) override {
    journal.push_back("initialize on " + device.getHostname(s));
    s.mergeCode(initializerCode);
  }
};
struct tFinalizer : nQXMRL120::iDriverFinalizer {
  void finalizeDevice(nQXMRL120::tDriverProxy& device, Status& s) override {
    journal.push_back(device.getDeviceGUID(s) == Guid::parse("33") ? "finalize" : "finalize another");
  }
};
struct tClient : nQXMRL120::iDriverClient {
  ~tClient() override { journal.push_back("client gone"); }
  void attach(nQXMRL120::tDriverProxy&, Status&) override { journal.push_back("attach"); }
  void sendControl16(Status&) override {}
  void startDevice(Status&) override { journal.push_back("start"); }
  Object* getInterface(const Class&, Status&) override { return nullptr; }
};

TEST(Device, AnswersWhilePluggedIn) {
  const auto module = std::make_shared<tEchoModule>();
  Status status;
  nQXMRL120::tDriverProxy tooEarly(module->id, status);
  EXPECT_EQ(std::exchange(status, {}).code, code::notFound);

  modules::plugIn(module);
  nQXMRL120::tDriverProxy proxy(module->id, "bench", status);
  const auto [answer] = send<u32>(*proxy.clone(status), 11, status);
  EXPECT_EQ(answer, 11u);
  nQXMRL120::tDeviceIdentifier identifier(module->id);
  nQXMRL120::tDeviceIdentifierManager::queryDeviceIdentifierByDeviceGUID(identifier, status);
  EXPECT_EQ(identifier.getDeviceName(), u"Dev3");
  EXPECT_EQ(status.code, 0);

  modules::unplug(module->id);
  EXPECT_EQ(proxy.getDeviceGUID(status), module->id);
  proxy.control(11, nullptr, nullptr, status);
  EXPECT_EQ(status.code, code::notFound);
}

TEST(Device, TakesNoNameThatIsInUse) {
  const auto near = std::make_shared<tEchoModule>(), far = std::make_shared<tEchoModule>();
  far->id = Guid::parse("34"), far->name = u"DEV3", far->hostname = "elsewhere";
  modules::plugIn(near);
  EXPECT_THROW(modules::plugIn(far), std::invalid_argument);
  EXPECT_FALSE(modules::find(far->id) || zcs::tStore::open().find(far->id));
  modules::unplug(near->id);
  modules::plugIn(far);
  EXPECT_EQ(modules::find(far->id), far);
  modules::unplug(far->id);
}

TEST(Device, IsAddedAndRemovedThroughTheComponent) {
  const nQXORB100::tClassImplementation classes[] = {registered<tInitializer>("nOSTRA100::tDriverInitializer"),
                                                     registered<tFinalizer>("nOSTRA100::tDriverFinalizer"),
                                                     registered<tClient>("nOSTRA100::tDriverClient")};
  const auto module = std::make_shared<tEchoModule>();
  modules::plugIn(module);
  for (const i32 code : {0, -1}) {
    SCOPED_TRACE(code);
    journal.clear();
    initializerCode = code;
    Status status;
    nQXMRL120::tDeviceHost host(module->id, status);
    EXPECT_EQ(status.code, code);
    EXPECT_NE(host.getClient(), nullptr);
    modules::unplug(module->id);
    status.clear();
    host.remove(status);
    host.remove(status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(journal, (std::vector<std::string>{"initialize on bench", "attach", "start", "finalize", "client gone"}));
    modules::plugIn(module);
  }
  modules::unplug(module->id);
}

TEST(Store, ReturnsToTheSavedState) {
  const auto module = std::make_shared<tEchoModule>();
  modules::plugIn(module);
  zcs::tStore& store = zcs::tStore::open();
  zcs::tObject object = store.find(module->id).value();
  EXPECT_EQ(object.name, u"Dev3");
  EXPECT_EQ(std::get<u32>(object.attributes.at(1)), 7u);

  const Guid accessory = Guid::parse("44");
  object.calibrationBlob.resize(3);
  store.write(module->id, object);
  store.save();
  store.write(accessory, {.parent = module->id});
  store.remove(module->id);
  EXPECT_FALSE(store.find(module->id) || store.find(accessory));
  store.discard();
  EXPECT_FALSE(store.find(accessory));

  modules::unplug(module->id);
  modules::plugIn(module);  // keeps the calibration of a module that was here before
  EXPECT_EQ(store.read().at(module->id).calibrationBlob.size(), 3u);
  modules::unplug(module->id);
}

TEST(Store, IsFoundThroughTheRegistry) {
  os::tRegistryKey key;
  ASSERT_EQ(key.open(u"Software\\Korvalen\\Halcyra", os::keyQueryValue), 0);
  u32 type = 0, size = 64;
  std::array<char16_t, 32> text{};
  ASSERT_EQ(key.query(u"CurrentZcsPath", type, text.data(), size), 0);
  const Wide directory = text.data();
  os::tLibrary* library = os::loadLibrary(directory + u"zcs.dll");
  ASSERT_NE(library, nullptr);
  EXPECT_NE(os::loadLibrary(directory + u"zcsutils.dll"), nullptr);
  const auto initialize = reinterpret_cast<i32 (*)(u32)>(os::findSymbol(library, "zcsInitialize"));
  ASSERT_NE(initialize, nullptr);
  EXPECT_EQ(initialize(0), 0);
  const auto getConfiguration =
      reinterpret_cast<decltype(&zcs::zcsGetConfiguration)>(os::findSymbol(library, "zcsGetConfiguration"));
  ASSERT_NE(getConfiguration, nullptr);
  std::shared_ptr<nQXMHWCF100::IzcsStorage> storage;
  EXPECT_EQ(getConfiguration(nullptr, 64, storage), 0);
  EXPECT_NE(storage, nullptr);
}
}  // namespace
