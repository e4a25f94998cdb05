// What the host uses beside tasks: lights of accessories, memories of sensors, the accessory of a device.
#include "platform/qxvdxfu/storageSession.h"
#include "platform/zcs/store.h"
#include "qxmior/accessories/accessoryRetriever.h"
#include "qxmior/accessories/accessoryScan.h"
#include "qxmior/accessories/tedsRuntimeManager.h"
#include "tests/platform/module/fixture.h"
#include "tests/qxmior/accessories/images.h"

namespace {
using namespace nOSTRA100;
using nQXDCL100::tLEDStateRequest;
constexpr i32 kFailure = -9;
constexpr u32 kNoKey = 0xFFFFFFFF;

Bytes imageOf(std::string_view productType) {
  const Wide wide(productType.begin(), productType.end());
  const auto& accessory = nOSTRALP100::lookupAccessoryByProductType(wide);
  return modules::accessoryImage(1, static_cast<u16>(accessory.productID), 1, "", accessory.description);
}

std::unique_ptr<nQXDCL100::iDeviceClient> createClient(const Guid& module, Status& status) {
  using namespace nQXMS100;
  iStorageSession* session = tStorageSessionBuilderAndBroker::getSession(tURL(), status);
  Guid accessory;
  {
    tStorageSessionReaderWithLock reader(session);
    accessory = nStorageSessionAccessory::getConnectedAccessory(reader, module, 0, status);
  }
  auto factory = createAs<nQXDCL100::iDeviceClientFactory>("nOSTRA100::tAccessoryDeviceClientFactory", status);
  auto client = factory->createDeviceClient(*session, accessory, status);
  tStorageSessionBuilderAndBroker::releaseSession(session, status);
  return client;
}

TEST(AccessoryLight, ObeysOnlySoundRequests) {
  const tPlugged module("PXIe-R853", [](tModule& m) { m.setAccessory(imageOf("RM-R853_A")); });
  Status status;
  runAccessoryScan(module->getGUID(), "", status);
  const auto client = createClient(module->getGUID(), status);
  ASSERT_TRUE(client);
  client->initialize(status);
  client->activate(status);
  auto* light = interfaceOf<nQXDCL100::iLEDController>(*client, status);
  std::vector<tLEDStateRequest> states(3);
  light->getLEDStates(states, status);
  ASSERT_EQ(states.size(), 1u);
  EXPECT_EQ(states[0].state, 1);
  EXPECT_EQ(status.code, 0);

  const struct {
    std::vector<tLEDStateRequest> requests;
    i32 expected, state;
  } cases[] = {{{{0, 5, 4}}, 0, 4},
               {{{3, kNoKey, 1}, {0, kNoKey, 4}}, 0, 1},  // the first one counts
               {{}, 0, 1},
               {{{3, 7, 4}}, code::internalInconsistency, 1},
               {{{0, kNoKey, 2}}, code::ledStateNotAllowed, 1},
               {{{0, kNoKey, 4}, {0, kNoKey, 3}}, code::ledStateNotAllowed, 1}};
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    Status own;
    light->setLEDStates(test.requests, own);
    EXPECT_EQ(own.code, test.expected);
    light->getLEDStates(states, status);
    EXPECT_EQ(states.at(0).state, test.state);
  }
  modules::unplug(module->getGUID());
  modules::plugIn(module.module);  // its supervisor is gone
  light->setLEDStates({{0, kNoKey, 4}}, status);
  EXPECT_EQ(status.code, 0);
}

TEST(AccessoryLight, IsThereForSomeAccessoriesOnly) {
  for (const auto& [type, hasClient] : {std::pair{"RM-R814", true}, {"TB-R814", false}, {"Unknown", false}}) {
    const tPlugged module("PXIe-R814", [&](tModule& m) { m.setAccessory(imageOf(type)); });
    Status status;
    runAccessoryScan(module->getGUID(), "", status);
    EXPECT_EQ(createClient(module->getGUID(), status) != nullptr, hasClient) << type;
    EXPECT_EQ(status.code, 0) << type;
  }
}

TEST(AccessoryLight, NeedsAClassWithAProduct) {
  const tPlugged module("PXIe-R814", [](tModule& m) { m.setAccessory(imageOf("RM-R814")); });
  Status status;
  runAccessoryScan(module->getGUID(), "", status);
  auto& store = zcs::tStore::open();
  for (const auto& [id, accessory] : store.read()) {
    if (accessory.parent != module->getGUID()) continue;
    const zcs::tObject type = *store.find(accessory.classID);
    zcs::tObject damaged = type;
    damaged.attributes.clear();
    store.write(accessory.classID, damaged);
    EXPECT_EQ(createClient(module->getGUID(), status), nullptr);
    store.write(accessory.classID, type);
  }
  EXPECT_EQ(status.code, code::notFound);
}

TEST(SensorMemory, IsReadAndWritten) {
  const struct {
    std::string_view model, component;
  } cases[] = {{"PXIe-R845", "ChannelInterface"}, {"PXIe-R853", "TEDSCommunicator"}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.model);
    const tPlugged module(test.model);
    module->bench.sensors[2].resize(64);
    Status status;
    const auto* caps = nOSTRALP100::tCapsList::findCapsByName(test.model, status);
    const auto manager = createAs<tTEDSRuntimeManager>(caps->teds.manager, status);
    ASSERT_TRUE(manager);
    manager->initialize(*caps, module->getGUID(), "", status);
    const std::array<u8, 5> written{1, 2, 3, 4, 5};
    std::array<u8, 5> found{};
    manager->writeMemory(2, 7, 5, written.data(), status);
    manager->readMemory(2, 5, 7, found.data(), status);
    EXPECT_EQ(found, written);
    manager->readMemory(2, 0, 7, nullptr, status);
    std::array<u8, 8> block{1, 2, 3, 4, 5, 6, 7, 8};
    manager->writeBlock414(2, block.data(), status);
    module->answers[kRuntimeMsgTEDSQuery5] = 12;
    module->traffic.clear();
    EXPECT_EQ(manager->readWord415(2, status), 12u);
    EXPECT_EQ(status.code, 0);
    constexpr u32 receivedRecord = 0;
    std::vector<u32> numbers;
    for (const modules::tTraffic& one : module->traffic) numbers.push_back(one.number);
    EXPECT_EQ(numbers, (std::vector<u32>{receivedRecord, action::start, kRuntimeMsgTEDSQuery5}));

    nQXORB100::tArrayObjectReader record(module->traffic.front().input);
    nQXMRL100::tGeneralIdentifier identifier;
    identifier.readExternal(record, status.code);
    EXPECT_EQ(identifier.component, test.component);

    module->fail(kRuntimeMsgTEDSQuery5, kFailure);
    EXPECT_EQ(manager->readWord415(2, status), 0u);
    EXPECT_EQ(std::exchange(status, {}).code, kFailure);
    EXPECT_EQ(manager->readWord415(2, status), 12u);  // a failure leaves nothing open
    EXPECT_EQ(status.code, 0);
  }
}

TEST(AccessoryOfDevice, ComesFromTheStore) {
  const tPlugged module("PXIe-R853", [](tModule& m) { m.setAccessory(imageOf("TB-R853C")); });
  Status status;
  runAccessoryScan(module->getGUID(), "", status);
  tAccessoryRetriever retriever("", module->getGUID(), status);
  const auto typeOf = [&] {
    const auto* accessory = retriever.retrieveAccessory(status);
    return accessory ? accessory->productType : "none";
  };
  EXPECT_EQ(typeOf(), "TB-R853C");
  module->setAccessory({});
  EXPECT_EQ(typeOf(), "none");
  modules::unplug(module->getGUID());
  module->isSimulated = true;
  modules::plugIn(module.module);
  module->traffic.clear();
  EXPECT_EQ(typeOf(), "TB-R853C");  // of a simulated device the driver knows nothing
  EXPECT_TRUE(module->traffic.empty());
  EXPECT_EQ(status.code, 0);
  tAccessoryRetriever stranger("", Guid::parse("{00112233-4455-6677-8899-aabbccddeeff}"), status);
  EXPECT_EQ(stranger.retrieveAccessory(status), nullptr);
  EXPECT_EQ(status.code, code::configurationUnavailable);
}
}  // namespace
