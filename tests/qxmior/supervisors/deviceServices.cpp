// Small services of a device: its steady oscillator, and the user's information in its memory.
#include "foundation/configurationProperty.h"
#include "qxmior/supervisors/customUserInformationSection.h"
#include "qxmior/supervisors/tcxoRuntimeManager.h"
#include "stage.h"

TEST(TCXORuntimeManager, ComparesClockAndCrystal) {
  tHost host("PXIe-R572");
  nOSTRA100::tResamplingDSA_TCXORuntimeManager manager;
  Status status;
  // Before initialization there is nothing to read: the result is zero and the status says so. It
  // has to be cleared before the next calls can succeed.
  EXPECT_EQ(manager.readScaledCount(status), 0);
  EXPECT_EQ(status.code, code::notFound);
  status.clear();

  nQXMRL120::tDriverProxy channel(host.module->getGUID(), status);
  manager.initialize(channel, status);
  manager.createRuntime(status);
  // A second call does no harm, and the readings below stay the same.
  manager.createRuntime(status);
  EXPECT_NEAR(manager.readScaledCount(status), 10.6, 0.1);
  EXPECT_NEAR(manager.readScaledCount(status), 10.6, 0.1);
  EXPECT_EQ(status.code, 0);
  // Finalizing must work even on a status that already carries an error. The reading after it
  // fails as it did before initialization, which shows that the runtime is gone.
  status.code = -1;
  manager.finalize(status);
  status.clear();
  manager.readScaledCount(status);
  EXPECT_EQ(status.code, code::notFound);
}

namespace {
// Owns the bytes that a view works on. The setters write through to them, so the tests can compare
// the whole section afterwards.
struct tSection {
  std::vector<std::byte> bytes;
  Status status;
  explicit tSection(std::vector<int> values) {
    for (const int value : values) bytes.push_back(static_cast<std::byte>(value));
  }
  auto view(std::endian order = std::endian::little) { return tCustomUserInformationSection(bytes, order); }
};
}  // namespace

TEST(CustomUserInformationSection, FindsAndChangesItsRecords) {
  // Each record is a two-byte tag, a two-byte length and its data. The first has 3 bytes of data
  // at offsets 4 to 6 that look like the start of the wanted tag, so a plain byte search would
  // stop at 4. Stepping over 4 + 3 bytes leads to the real one at 7.
  tSection section({9, 9, 3, 0, 0x41, 0x55, 2, 0x41, 0x55, 2, 0, 1, 0, 0x56, 0x53, 4, 0, 4, 3, 2, 1});
  auto view = section.view();
  EXPECT_EQ(view.findTag(userInformation::autoUpdate, section.status), 7u);  // not inside the first record
  EXPECT_EQ(view.getAutoUpdate(section.status), 1);
  EXPECT_EQ(view.getSSVersion(section.status), 0x01020304u);
  view.setAutoUpdate(0, section.status);
  view.setSSVersion(0x0A0B0C0D, section.status);
  // Only the data changes, tags and lengths stay. 0x0A0B0C0D is stored lowest byte first, as 13,
  // 12, 11, 10.
  EXPECT_EQ(section.bytes,
            tSection({9, 9, 3, 0, 0x41, 0x55, 2, 0x41, 0x55, 2, 0, 0, 0, 0x56, 0x53, 4, 0, 13, 12, 11, 10}).bytes);
  EXPECT_EQ(section.status.code, 0);

  // In big-endian order the bytes of the tag and the length are swapped as well, not just those of
  // the value.
  tSection reversed({0x53, 0x56, 0, 4, 1, 2, 3, 4});
  EXPECT_EQ(reversed.view(std::endian::big).getSSVersion(reversed.status), 0x01020304u);
}

TEST(CustomUserInformationSection, RefusesDamagedSections) {
  // In turn: nothing at all, half a tag, half a length, no length, a length of 4 for a two-byte
  // value, data cut short, and a first record whose length runs past the end and so hides the good
  // one behind it.
  for (const std::vector<int>& bytes : {std::vector<int>{},
                                        {0x41},
                                        {9, 9, 0},
                                        {0x41, 0x55},
                                        {0x41, 0x55, 4, 0, 1, 0, 0, 0},
                                        {0x41, 0x55, 2, 0, 1},
                                        {9, 9, 0xFF, 0xFF, 0x41, 0x55, 2, 0, 1, 0}}) {
    SCOPED_TRACE(testing::PrintToString(bytes));
    tSection section(bytes), before(bytes);
    // The value returned on failure has all bits set, so it can't be taken for the 0 or 1 of a
    // good record.
    EXPECT_EQ(section.view().getAutoUpdate(section.status), 0xFFFF);
    EXPECT_EQ(section.status.code, code::internalInconsistency);
    section.status.clear();
    section.view().setAutoUpdate(7, section.status);
    EXPECT_EQ(section.status.code, code::internalInconsistency);
    // A refused change must not have written anything, not even in part.
    EXPECT_EQ(section.bytes, before.bytes);
  }
}

TEST(ConfigurationProperty, ReportsTheResultsOfTheConfiguration) {
  struct tDevice : nQXMHWCF100::iDeviceObject {
    i32 result = 0;
    i32 getProperty(u32, u32&) override { return 0; }
    i32 getPropertyU64(u32 id, u64& value) override {
      // Leaves the value alone on failure, so the zero expected below has to come from the
      // function under test.
      if (result >= 0) value = u64{id} << 32;
      return result;
    }
    i32 getGUID(Guid&) override { return 0; }
    i32 getStorage(std::shared_ptr<nQXMHWCF100::IzcsStorage>&) override { return 0; }
  };
  const auto device = std::make_shared<tDevice>();
  Status status;
  // The value lies wholly in the upper 32 bits, so a result cut to 32 bits would be 0.
  EXPECT_EQ(getConfigurationPropertyU64(device, 5, status), 5ull << 32);
  EXPECT_EQ(status.code, 0);
  // One result is translated to a code of its own, the other reaches the status unchanged.
  for (const auto& [result, expected] :
       {std::pair{resultUnavailable, code::configurationUnavailable}, {resultFailed, resultFailed}}) {
    SCOPED_TRACE(result);
    device->result = result;
    EXPECT_EQ(getConfigurationPropertyU64(device, 5, status), 0u);
    EXPECT_EQ(std::exchange(status, {}).code, expected);
  }
  getConfigurationPropertyU64(nullptr, 5, status);
  EXPECT_EQ(status.code, code::notFound);
}
