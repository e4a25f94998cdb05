// Which firmware the registry offers for a module.
#include "qxmior/firmware/catalogue.h"
#include "stage.h"

namespace {
using nOSTRA100::tFirmwareCatalogue;

struct tCatalogue : tFirmwareStage {
  tCatalogue() { os::registry::erase(kCatalogue.substr(0, kCatalogue.size() - 1)); }
  ~tCatalogue() override { listFirmware(u"1", modules::kInstalledVersion, u"firmware\\PXIe-R869.bin"); }
};

TEST_F(tCatalogue, ListsTheNewestFirstAndLeavesOutWhatItCannotUse) {
  listFirmware(u"a", 5, u"five.bin", 1);
  listFirmware(u"b", 7, u"a path of more than eight characters.bin");
  listFirmware(u"c", 5, u"five.bin", 2);
  listFirmware(u"d", 5, u"other.bin", 2);
  listFirmware(u"rooted", 4, u"/etc/passwd");  // still below the installation
  listFirmware(u"dots", 3, u"not..above..\\..x");
  listFirmware(u"above", 9, u"firmware/../../../etc/passwd");
  listFirmware(u"also above", 9, u"firmware\\..");
  listFirmware(u"text", 9, u"x");
  os::registry::set(Wide(kCatalogue) + u"text", u"SSVersion", u"9");
  os::registry::set(Wide(kCatalogue) + u"no path", u"SSVersion", 9u);

  const tFirmwareCatalogue catalogue(*caps, status);
  ASSERT_EQ(status.code, 0);
  const Wide root = readDriverInstallPath(status);
  const std::vector<nOSTRA100::tFirmwareVersionRecord> expected{
      {7, kInterface, kInterface, root + u"a path of more than eight characters.bin"},
      {5, 2, kInterface, root + u"other.bin"},
      {5, 2, kInterface, root + u"five.bin"},
      {5, 1, kInterface, root + u"five.bin"},
      {4, kInterface, kInterface, root + u"/etc/passwd"},
      {3, kInterface, kInterface, root + u"not..above..\\..x"}};
  EXPECT_EQ(catalogue.records, expected);
  EXPECT_EQ(catalogue.find(u"0.0.0.5", status), &catalogue.records[1]);
  EXPECT_EQ(catalogue.find(u"0.0.0.9", status), nullptr);
  EXPECT_EQ(status.code, code::versionNotFound);
}

TEST_F(tCatalogue, IsEmptyWithoutAKeyAndFailsWithAClosedOne) {
  EXPECT_TRUE(tFirmwareCatalogue(*caps, status).records.empty());
  EXPECT_EQ(status.code, 0);
  const std::u16string_view key = kCatalogue.substr(0, kCatalogue.size() - 1);
  os::registry::fail(key, os::accessDenied);
  EXPECT_TRUE(tFirmwareCatalogue(*caps, status).records.empty());
  EXPECT_EQ(status.code, code::registryReadFailed);
  os::registry::fail(key, 0);
}
}  // namespace
