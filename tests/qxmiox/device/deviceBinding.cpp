// An expert finds out which module it serves.
#include "qxmiox/device/deviceBinding.h"

#include "platform/module/module.h"
#include "tests/qxmiox/transfer/fixture.h"

struct tLostObject : nQXMHWCF100::iDeviceObject {  // of a store that is gone
  i32 getProperty(u32, u32&) override { return resultUnavailable; }
  i32 getPropertyU64(u32, u64&) override { return resultUnavailable; }
  i32 getGUID(Guid&) override { return resultUnavailable; }
  i32 getStorage(std::shared_ptr<nQXMHWCF100::IzcsStorage>&) override { return resultUnavailable; }
};

TEST(DeviceBinding, KnowsTheModule) {
  const auto module = std::make_shared<modules::tModule>("PXIe-R826", u"Dev7");
  modules::plugIn(module);
  nQXMHWCF100::tDeviceObjectRef object;
  nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), object);

  tStore store;
  Status status;
  tDeviceBinding binding;
  binding.open(store, object, status);
  ASSERT_EQ(status.code, 0);
  EXPECT_EQ(binding.caps->model, "PXIe-R826");
  EXPECT_EQ(binding.name, u"Dev7");
  EXPECT_EQ(binding.device, module->getGUID());
  EXPECT_FALSE(binding.isSimulated);
  ASSERT_NE(binding.terminals, nullptr);

  modules::unplug(module->getGUID());

  tDeviceBinding{}.open(store, std::make_shared<tLostObject>(), status);
  EXPECT_EQ(status.code, code::configurationUnavailable);
  status.clear();
  tDeviceBinding{}.open(store, nullptr, status);
  EXPECT_EQ(status.code, code::notFound);
}
