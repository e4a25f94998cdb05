// Tools that write constants through a loader.
#include "families/orlin/calConstantAccessor.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/calibrationBlob.h"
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

struct tTool {  // with the accessor that the host hands out
  explicit tTool(std::string_view model, bool isSimulated = false) : device(model) {
    accessor = createAs<iPXIe_QVFlashAccessor>(caps.flashAccessor, status);
    accessor->initialize(device.channel, caps, isSimulated, status);
  }
  ~tTool() { EXPECT_EQ(status.code, 0); }
  i32 transfer(u32 direction) {
    Status own;
    dynamic_cast<iCalConstantAccessor&>(*accessor).transferConstants(direction, own);
    return own.code;
  }
  tDevice device;
  Status status;
  const nOSTRALP100::tDeviceCaps& caps = *nOSTRALP100::tCapsList::findCapsByName(device->model.name, status);
  std::unique_ptr<iPXIe_QVFlashAccessor> accessor;
};

TEST(LoaderFlashAccessor, AShortCopyNeverReachesTheModule) {
  for (const char* model : {"PXIe-R571", "PXIe-R572", "PXIe-R573", "PXIe-R594", "PXIe-R595"}) {
    SCOPED_TRACE(model);
    tTool tool(model);
    const auto before = tool.device->memory.bytes;
    std::vector<std::byte> areas(2 * (4 + 100));  // of 100 bytes each
    areas[0] = areas[4 + 100] = std::byte{100};
    writeCalBlob(tool.device->getGUID(), {}, areas, tool.status);
    EXPECT_EQ(tool.transfer(1), code::dataFormatInvalid);
    EXPECT_EQ(tool.transfer(0), code::internalInconsistency);
    EXPECT_TRUE(tool.device->memory.bytes == before);
  }
}

TEST(LoaderFlashAccessor, ASimulatedModuleTakesConstants) {
  tTool tool("PXIe-R845", true);
  dynamic_cast<iOrlinCalConstantAccessor&>(*tool.accessor).orlinSetShuntCalAConstant(0, 0, 0.5f, tool.status);
}
}  // namespace
}  // namespace nOSTRA100
