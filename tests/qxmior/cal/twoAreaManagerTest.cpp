// What all modules share that calibrate themselves.
#include "platform/names.h"
#include "qxmior/cal/timebaseLoader.h"
#include "qxmior/cal/twoAreaCalibrationManager.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
// Lets a self-calibration run out of memory while an external session is open. The manager changes
// a value through its loader and then throws; selfCalibrate has to turn the exception into a code
// and drop the change, so that closing the session doesn't store it.
constexpr u32 kSelf = value::selfCalibrationArea;

struct tClockLoader : tTimebaseLoader {
  tClockLoader() : tTimebaseLoader(12, 226) {}  // as of a PXIe-R572
};
struct tForgetfulManager : tTwoAreaCalibrationManager<tClockLoader> {
  // The value is set before the throw, so that a pending change exists when the calibration fails.
  void calibrateItself(Status& status) override {
    loader.setVCXOCalDacValue(kSelf, 1, status);
    throw std::bad_alloc();
  }
};

TEST(SelfCalibration, ThatRunsOutOfMemoryLeavesNothingToASession) {
  tDevice device("PXIe-R572");
  Status status, own;
  tForgetfulManager manager;
  u32 session = 0;
  manager.initialize(device.channel, status);
  manager.openExternalCalSession(u"ext", session, status);
  manager.selfCalibrate(own);
  EXPECT_EQ(own.code, code::outOfMemory);
  // Storing is what would carry a leftover value into the memory. The u16 at offset 16 of the
  // self-calibration area must therefore not be the 1 set above.
  manager.closeExternalCalSession(closeAction::store, session, status);
  EXPECT_EQ(status.code, 0);
  EXPECT_NE(device->memory.get<u16>(device->memory.area(kSelf).address + 16), 1);
}
}  // namespace
}  // namespace nOSTRA100
