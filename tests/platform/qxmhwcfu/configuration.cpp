// Modules as the hardware configuration shows them.
#include "platform/qxmhwcfu/configuration.h"

#include <gtest/gtest.h>

#include "platform/names.h"
#include "platform/qxvdxfu/storageSession.h"
#include "platform/zcs/store.h"

using namespace nQXMHWCF100;

namespace {
const Guid kModule{{7, 7}}, kModelClass{{8, 8}}, kAccessoryClass{{9, 9}}, kUnknown{{1, 2, 3}};

struct tStored : testing::Test {  // one module of one model, and a class of accessories
  tStored() {
    store.write(kModelClass, {.name = u"PXIe-X1", .attributes = {{attribute::busFamily, u32{value::pxie}}}});
    store.write(kAccessoryClass, {.name = u"TB-X1", .attributes = {{attribute::accessoryClassProductID, u32{77}}}});
    store.write(kModule, {.classID = kModelClass,
                          .name = u"Dev1",
                          .attributes = {{static_cast<i32>(deviceProperty::productID), u32{0x7A01}}}});
    store.save();
  }
  ~tStored() override {
    for (const Guid& id : {kModule, kModelClass, kAccessoryClass}) store.remove(id);
    store.save();
  }
  zcs::tStore& store = zcs::tStore::open();
  Status status;
};
}  // namespace

TEST_F(tStored, DeviceObject) {
  auto storage = openStorage();
  tDeviceObjectRef device;
  EXPECT_EQ(storage->getDeviceObject(kUnknown, device), resultUnavailable);
  ASSERT_EQ(storage->getDeviceObject(kModule, device), 0);
  u32 number = 5;
  u64 wide = 5;
  EXPECT_EQ(device->getProperty(deviceProperty::simulated, number), 0);
  EXPECT_EQ(number, 5u);  // a missing property leaves the output alone
  EXPECT_EQ(device->getPropertyU64(deviceProperty::productID, wide), 0);
  EXPECT_EQ(wide, 0x7A01u);

  tMHWConfiguration* configuration = tMHWConfiguration::initialize2(storage, status);
  ASSERT_NE(configuration, nullptr);
  Wide name;
  configuration->getDeviceConfiguration().getDeviceIdentifier(kModule, name, status);
  EXPECT_EQ(name, u"Dev1");
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(configuration->getDeviceConfiguration().getProductNumber(kUnknown, status), 0u);
  EXPECT_EQ(status.code, code::configurationUnavailable);
  configuration->finalize(status);
}

TEST_F(tStored, CalibrationBlob) {
  auto storage = openStorage();
  tDeviceObjectRef device;
  storage->getDeviceObject(kModule, device);
  std::shared_ptr<iCapability> capability;
  EXPECT_FALSE(tMHWConfiguration::getCapabilityByCLSID(*device, kUnknown, capability, status));
  ASSERT_TRUE(tMHWConfiguration::getCapabilityByCLSID(*device, kCalibrationCapability, capability, status));
  std::shared_ptr<iCalibrationData> data;
  EXPECT_EQ(capability->getInterface(1, data), 0);
  EXPECT_EQ(data, nullptr);
  ASSERT_EQ(capability->getInterface(calibrationBlobInterface, data), 0);

  u32 size = 99;
  EXPECT_EQ(data->read(0, nullptr, size), 0);
  EXPECT_EQ(size, 0u);
  EXPECT_EQ(data->write(5, "abcde"), 0);
  storage->save();
  EXPECT_EQ(data->write(2, "xy"), 0);
  storage->discard();
  char text[8] = {};
  EXPECT_EQ(data->read(0, nullptr, size), 0);
  EXPECT_EQ(size, 5u);
  EXPECT_EQ(data->read(3, text, size), 0);
  EXPECT_EQ(size, 3u);
  EXPECT_STREQ(text, "abc");
  store.remove(kModule);
  EXPECT_EQ(data->write(5, "abcde"), resultUnavailable);
}

TEST_F(tStored, AccessoryComesAndGoes) {
  using namespace nQXMS100;
  auto* session = tStorageSessionBuilderAndBroker::getSession(tURL(), status);
  tStorageSessionWriterWithLock writer(session);
  EXPECT_TRUE(nStorageSessionAccessory::getConnectedAccessory(writer, kModule, 0, status).isZero());
  const Guid accessory = nStorageSessionAccessory::createAccessory(writer, kAccessoryClass, kModule, 0, status);
  EXPECT_EQ(writer.getStringAttribute(accessory, attribute::accessoryStoreName, status), u"TB-X1");
  EXPECT_EQ(writer.getU32Attribute(accessory, attribute::accessoryProductID, status), 77u);
  EXPECT_EQ(writer.getClassIDForObject(accessory, status), kAccessoryClass);
  writer.setBoolAttribute(accessory, attribute::accessoryDisconnected, true, status);
  EXPECT_EQ(nStorageSessionAccessory::getConnectedAccessory(writer, kModule, 0, status), accessory);
  std::vector<Guid> classes;
  tCapabilitiesAccessor::getClassIDsFromProductType(tURL(), u"tb-x1", classes, status);
  EXPECT_EQ(classes, std::vector{kAccessoryClass});  // and not the accessory of the same name
  EXPECT_EQ(tCapabilitiesAccessor::getClassI32Attribute(tURL(), kModelClass, attribute::busFamily, status),
            value::pxie);
  writer.deleteObject(accessory, 0, status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(writer.getName(accessory, status), u"");
  EXPECT_EQ(status.code, code::notFound);
  tStorageSessionBuilderAndBroker::releaseSession(session, status);

  Status fresh;
  tStorageSessionReaderWithLock none(nullptr);
  none.getName(kModule, fresh);
  EXPECT_EQ(fresh.code, code::notFound);
}

TEST(StoreAddress, NamesThisComputerByItsAddress) {
  Status status;
  const struct { Wide host, address; } cases[]{{u"", u"127.0.0.1"}, {u"LocalHost", u"127.0.0.1"}, {u"other", u"other"}};
  for (const auto& [host, address] : cases) {
    Wide found;
    nQXMS100::tURL(host).getIPv4NetworkAddressPortion(found, status);
    EXPECT_EQ(found, address) << testing::PrintToString(host);
  }
}
