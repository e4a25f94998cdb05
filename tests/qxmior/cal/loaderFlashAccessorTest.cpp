// Tools that write constants through a loader.
#include "qxmior/cal/loaderFlashAccessor.h"
#include "qxmior/cal/storeBackedLoader.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
struct tLoader : tPXIe_QV_ZCSBackedCalibrationLoader {
  tLoader() : tPXIe_QV_ZCSBackedCalibrationLoader(32) {}
};
template <eBackup backup>
struct tAccessor : tLoaderFlashAccessor<tLoader, backup> {
  using tLoaderFlashAccessor<tLoader, backup>::loader;
};

template <eBackup backup>
void testAccessor() {
  tDevice device("PXIe-R904");
  Status status;
  tAccessor<backup> accessor;
  accessor.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R904", status), false, status);
  const u64 before = accessor.loader.getCalibrationDate(value::externalCalibrationArea, status);
  const auto change = [&](u64 seconds, u32 direction) {
    accessor.loader.setCalibrationDate(seconds, value::externalCalibrationArea, status);
    device->traffic.clear();
    accessor.transferConstants(direction, status);
    return accessor.loader.getCalibrationDate(value::externalCalibrationArea, status);
  };
  EXPECT_EQ(change(7, 1), before);
  EXPECT_EQ(device->traffic.empty(), backup == eBackup::store);
  EXPECT_EQ(change(8, 0), 8u);
  EXPECT_EQ(change(9, 1), 8u);
  EXPECT_EQ(status.code, 0);
  accessor.writeDefaultConstants(status);
  EXPECT_EQ(status.code, code::notSupported);
}
TEST(LoaderFlashAccessor, ReloadsFromTheDevice) { testAccessor<eBackup::device>(); }
TEST(LoaderFlashAccessor, ReloadsFromTheStore) { testAccessor<eBackup::store>(); }
}  // namespace
}  // namespace nOSTRA100
