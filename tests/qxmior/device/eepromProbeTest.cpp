// What a module gets from its stored constants when it is plugged in.
#include <algorithm>

#include "platform/zcs/store.h"
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/twoAreaLoader.h"
#include "qxmior/device/eepromProbe.h"
#include "tests/platform/module/fixture.h"

namespace {
using namespace nOSTRA100;
constexpr i32 kFailure = -9;

struct tClockLoader : tR57xBaseCalibrationLoader, virtual iVCXOCalibrationDataRetriever {
  u16 getVCXOCalDacValue(u32 area, Status& status) override {
    return getCalAreaBuffer(area, status).read<u16>(16, status);
  }
};
const auto registration = nQXORB100::registered<tClockLoader>("tClockLoader");

std::vector<modules::tTraffic> probe(tPlugged& module, const nOSTRALP100::tDeviceCaps& caps, Status& status) {
  module->traffic.clear();
  nQXMRL120::tDriverProxy driver(module->getGUID(), status);
  runEEPROMProbe(caps, driver, module->isSimulated, status);
  std::vector<modules::tTraffic> commands;
  for (const auto& entry : module->traffic) {
    if (entry.number == kDriverCmdSetVCXOCalDac || entry.number == kDriverCmdSetTrimCapacitors)
      commands.push_back(entry);
  }
  return commands;
}

TEST(EEPROMProbe, TrimsTheClock) {
  Status status;
  nOSTRALP100::tDeviceCaps caps = *nOSTRALP100::tCapsList::findCapsByName("PXIe-R571", status);
  caps.calibration.loader = "tClockLoader";
  tPlugged module("PXIe-R571", [](tModule& fresh) {
    const u16 code = 0xF234;
    std::memcpy(&fresh.memory.bytes[fresh.memory.area(value::selfCalibrationArea).address + 16], &code, sizeof code);
  });
  const auto commands = probe(module, caps, status);
  ASSERT_EQ(status.code, 0);
  ASSERT_EQ(commands.size(), 1u);
  EXPECT_EQ(module->signals.clockCode, 0xF234u);

  caps.calibration.loader = "nOSTRA100::tPXIe_QV_ZCSBackedCalibrationLoader";  // keeps no code for the clock
  EXPECT_TRUE(probe(module, caps, status).empty());
  EXPECT_EQ(status.code, 0);
}

TEST(EEPROMProbe, TrimsTheCapacitors) {
  Status status;
  const auto& caps = *nOSTRALP100::tCapsList::findCapsByName("PXIe-R821", status);
  std::vector<std::byte> expected;
  for (u8 i = 0; i < 9; ++i) expected.push_back(std::byte(100 + i));
  tPlugged module("PXIe-R821", [&](tModule& fresh) {
    const u32 address = fresh.memory.area(value::selfCalibrationArea).address + 16;
    std::ranges::copy(expected, fresh.memory.bytes.begin() + address);
  });
  const auto commands = probe(module, caps, status);
  ASSERT_EQ(commands.size(), 1u);
  EXPECT_EQ(commands[0].number, kDriverCmdSetTrimCapacitors);
  EXPECT_EQ(commands[0].input, expected);
  EXPECT_EQ(status.code, 0);

  module->fail(kRuntimeMsgReadBlock, kFailure);
  EXPECT_TRUE(probe(module, caps, status).empty());
  EXPECT_EQ(status.code, kFailure);
  status.clear();
  module->isSimulated = true;
  EXPECT_TRUE(probe(module, caps, status).empty());
  EXPECT_TRUE(module->traffic.empty());
}
}  // namespace
