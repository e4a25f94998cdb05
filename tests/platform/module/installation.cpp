// What an installed driver leaves on a computer: catalogue, images and store.
#include <algorithm>

#include "fixture.h"
#include "platform/os/registry.h"
#include "platform/os/system.h"
#include "platform/zcs/store.h"

namespace {
// The size goes in as bytes, 600 for 300 units. The zeroed buffer ends the text even when the
// stored value has no terminator, as long as it is shorter than the buffer.
Wide text(const os::tRegistryKey& key, std::u16string_view name) {
  char16_t units[300] = {};
  u32 type = 0, size = sizeof units;
  EXPECT_EQ(key.query(name, type, units, size), 0);
  EXPECT_EQ(type, os::regSZ);
  return units;
}

TEST(Installation, cataloguedImageFitsItsModels) {
  const tPlugged module("PXIe-R815");  // shares the firmware of the R814
  os::tRegistryKey version, catalogue;
  // The first key spells out the 32-bit view in its path, the second asks for it by flag.
  ASSERT_EQ(version.open(u"SOFTWARE\\Wow6432Node\\Korvalen\\QX-Vandex\\CurrentVersion", os::keyRead), 0);
  ASSERT_EQ(
      catalogue.open(u"SOFTWARE\\Korvalen\\QX-Vandex\\Qorvex Firmware\\PXIe-R814\\1", os::keyRead | os::wow64_32Key),
      0);
  std::FILE* file = os::openForReading(text(version, u"Path") + text(catalogue, u"FirmwarePath"));
  ASSERT_TRUE(file);
  // One byte more than expected, so a file longer than 8192 bytes shows in the count.
  std::vector<std::byte> image(8193);
  EXPECT_EQ(std::fread(image.data(), 1, image.size(), file), 8192u);
  std::fclose(file);
  EXPECT_EQ(std::memcmp(image.data(), &module->memory.bytes[0x8000], 8), 0);
  u32 type = 0, value = 0, size = sizeof value;
  EXPECT_EQ(catalogue.query(u"SSVersion", type, &value, size), 0);
  EXPECT_EQ(value, module->memory.get<u32>(0x1A));  // nothing to update
}

TEST(Installation, storeKnowsModulesAndClasses) {
  const tPlugged module("PXIe-R573", [](tModule& m) { m.isSimulated = true; });
  const auto objects = zcs::tStore::open().read();
  const zcs::tObject& device = objects.at(module->getGUID());
  EXPECT_EQ(device.name, u"Dev1");
  EXPECT_EQ(std::get<u32>(device.attributes.at(static_cast<i32>(deviceProperty::productID))), 0x7920C4C4u);
  EXPECT_EQ(std::get<u32>(device.attributes.at(static_cast<i32>(deviceProperty::simulated))), 1u);
  // The device's class is an object of the same store, found by its id; at throws if it is
  // missing, which fails the test.
  const zcs::tObject& type = objects.at(device.classID);
  EXPECT_EQ(type.name, u"PXIe-R573");
  EXPECT_EQ(std::get<u32>(type.attributes.at(attribute::busFamily)), static_cast<u32>(value::pxie));
  // Accessory classes are told apart by carrying this attribute, whatever its value.
  const auto accessories = std::ranges::count_if(
      objects, [](const auto& o) { return o.second.attributes.contains(attribute::accessoryClassProductID); });
  EXPECT_EQ(accessories, 32);
}
}  // namespace
