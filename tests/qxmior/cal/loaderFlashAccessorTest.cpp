// Tools that write constants through a loader.
#include <functional>

#include "families/orlin/calConstantAccessor.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/calibrationBlob.h"
#include "qxmior/cal/loaderFlashAccessor.h"
#include "qxmior/cal/storeBackedLoader.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
// Moves calibration constants between a module, the configuration store and the memory of an
// accessor, and checks that bad or missing data goes nowhere. An accessor has to be initialized
// with a channel first; after that, transferConstants() with 1 loads the constants into its memory
// and with 0 stores them from there. Some tests use a loader directly, others the accessor that
// the device's capabilities name, wrapped in tTool. Failures are provoked in the driver, the
// module or the store, and the module's bytes or the stored blob are compared afterwards.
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
  // Puts a date into the loader's memory, transfers, and returns the date found there afterwards.
  // With direction 1 the date is overwritten by the saved one; with 0 it is saved and stays.
  const auto change = [&](u64 seconds, u32 direction) {
    accessor.loader.setCalibrationDate(seconds, value::externalCalibrationArea, status);
    device->traffic.clear();
    accessor.transferConstants(direction, status);
    return accessor.loader.getCalibrationDate(value::externalCalibrationArea, status);
  };
  EXPECT_EQ(change(7, 1), before);
  // Reloading sends no commands to the module exactly when the store is the backup.
  EXPECT_EQ(device->traffic.empty(), backup == eBackup::store);
  EXPECT_EQ(change(8, 0), 8u);
  // 9 was only in memory, so the reload brings back the 8 that the transfer before had saved.
  EXPECT_EQ(change(9, 1), 8u);
  EXPECT_EQ(status.code, 0);
  accessor.writeDefaultConstants(status);
  EXPECT_EQ(status.code, code::notSupported);
}
TEST(LoaderFlashAccessor, ReloadsFromTheDevice) { testAccessor<eBackup::device>(); }
TEST(LoaderFlashAccessor, ReloadsFromTheStore) { testAccessor<eBackup::store>(); }

struct tTool {  // with the accessor that the host hands out
  explicit tTool(std::string_view model) : device(model) {}
  ~tTool() { EXPECT_EQ(status.code, 0); }
  std::unique_ptr<iPXIe_QVFlashAccessor> createAccessor() {
    return createAs<iPXIe_QVFlashAccessor>(caps.flashAccessor, status);
  }
  i32 bind(bool isSimulated = false) {
    Status own;
    accessor->initialize(device.channel, caps, isSimulated, own);
    return own.code;
  }
  iCalConstantAccessor* getConstants() const { return dynamic_cast<iCalConstantAccessor*>(accessor.get()); }
  // Only for tools whose getConstants() isn't null, as there is no check here; forEachTool()
  // leaves out the others.
  i32 transfer(u32 direction) {
    Status own;
    getConstants()->transferConstants(direction, own);
    return own.code;
  }
  // The order of these members matters: caps is looked up with the device's model and the status,
  // and the accessor is created from caps.
  tDevice device;
  Status status;
  const nOSTRALP100::tDeviceCaps& caps = *nOSTRALP100::tCapsList::findCapsByName(device->model.name, status);
  std::unique_ptr<iPXIe_QVFlashAccessor> accessor = createAccessor();
};

void forEachTool(const std::function<void(tTool&)>& use) {  // of the models with constants for tools
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    tTool tool(caps->model);
    SCOPED_TRACE(caps->model);
    if (tool.getConstants()) use(tool);
  }
}
TEST(FlashAccessor, RefusesEverythingWithoutAModule) {
  forEachTool([](tTool& tool) {
    EXPECT_EQ(tool.transfer(0), code::notFound);
    EXPECT_EQ(tool.transfer(1), code::notFound);
    std::array<std::byte, 4> bytes{};
    const std::function<void(Status&)> uses[] = {[&](Status& own) { tool.accessor->readRaw(bytes, 0, own); },
                                                 [&](Status& own) { tool.accessor->writeRaw(bytes, 0, own); },
                                                 [&](Status& own) { tool.accessor->getRegion1Size(own); }};
    for (const auto& use : uses) {
      Status own;
      use(own);
      // The pointer difference is the index of the use that failed.
      EXPECT_EQ(own.code, code::notFound) << &use - uses;
    }
    Status own;
    // Its result isn't checked, because some accessors can set defaults in memory without a
    // module. Storing them still has to be refused.
    tool.getConstants()->writeDefaultConstants(own);  // some go into memory
    EXPECT_EQ(tool.transfer(0), code::notFound);
    EXPECT_TRUE(tool.device->traffic.empty());
  });
}

TEST(FlashAccessor, OneRefusedQuestionIsNoObstacle) {
  for (const u32 question : {kDriverCmdGetSimulated, kDriverCmdGetProductID, action::commit}) {
    forEachTool([=](tTool& tool) {
      SCOPED_TRACE(question);
      ASSERT_EQ(tool.bind(), 0);  // now the store has the constants
      const auto before = tool.device->memory.bytes;
      // A new accessor knows nothing of the first bind and has to ask the driver again, this time
      // with one question refused.
      tool.accessor = tool.createAccessor();
      tool.device->fail(question, -123);
      EXPECT_EQ(tool.bind(), -123);
      // May fail or not, as nothing has been loaded yet; what counts is that the module's bytes
      // are the same at the end.
      tool.transfer(0);  // what it doesn't have
      EXPECT_EQ(tool.transfer(1), 0);
      EXPECT_EQ(tool.transfer(0), 0);
      EXPECT_TRUE(tool.device->memory.bytes == before);
    });
  }
}

TEST(LoaderFlashAccessor, AShortCopyNeverReachesTheModule) {
  for (const char* model : {"PXIe-R571", "PXIe-R572", "PXIe-R573", "PXIe-R594", "PXIe-R595"}) {
    SCOPED_TRACE(model);
    tTool tool(model);
    ASSERT_EQ(tool.bind(), 0);
    const auto before = tool.device->memory.bytes;
    // Two areas, each with 4 bytes for its length and 100 bytes of data, 208 in all. The length
    // fits into the first byte.
    std::vector<std::byte> areas(2 * (4 + 100));  // of 100 bytes each
    areas[0] = areas[4 + 100] = std::byte{100};
    writeCalBlob(tool.device->getGUID(), {}, areas, tool.status);
    EXPECT_EQ(tool.transfer(1), code::dataFormatInvalid);
    // The refused load left nothing that could be stored, so this direction has to fail, too,
    // before it writes to the module.
    EXPECT_EQ(tool.transfer(0), code::internalInconsistency);
    EXPECT_TRUE(tool.device->memory.bytes == before);
  }
}

// A program that stores one constant must not lose all others with it.
TEST(LoaderFlashAccessor, AnErasedModuleKeepsItsCopy) {
  tTool tool("PXIe-R573");
  ASSERT_EQ(tool.bind(), 0);
  const auto copy = storedBlob(tool.device);
  eraseConstants(*tool.device.module);
  // The first fault is in the store, the second in the module's answer to the end of an access.
  // Either makes the bind fail, and the erased bytes must not replace the good copy.
  const std::function<void()> faults[] = {[] { zcs::tStore::open().untilFailure = 0; },
                                          [&] { tool.device->fail(kRuntimeMsgEndAccess, -123); }};
  for (const auto& fail : faults) {
    fail();
    EXPECT_NE(tool.bind(), 0);
    EXPECT_EQ(tool.transfer(0), code::internalInconsistency);
    EXPECT_TRUE(storedBlob(tool.device) == copy);
  }
}

TEST(LoaderFlashAccessor, ASimulatedModuleTakesConstants) {
  tTool tool("PXIe-R845");
  ASSERT_EQ(tool.bind(true), 0);
  // A cast to a reference throws if the accessor has no such interface, where a pointer would be
  // null. The status is checked when the tool is destroyed.
  dynamic_cast<iOrlinCalConstantAccessor&>(*tool.accessor).orlinSetShuntCalAConstant(0, 0, 0.5f, tool.status);
}
}  // namespace
}  // namespace nOSTRA100
