// Where the constants of the PXIe-R571 lie.
#include "families/zaphel/calibrationLoader.h"

#include "qxmiorlp/deviceCaps.h"
#include "tests/families/outputs.h"

TEST(ZaphelLoader, ConstantsHaveTheirPlaceInTheModule) {
  tOutputTask device("PXIe-R571", false);
  Status& status = device.status;
  nQXMRL120::tDriverProxy driver(device.module->getGUID(), status);
  nOSTRA100::tMIOEEPROMRuntimeManager storage;
  storage.initialize(driver, status);
  nOSTRA100::tZaphelCalibrationLoader loader;
  loader.initialize(driver, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R571", status), false, status);
  loader.loadFromEEPROM(storage, false, status);
  EXPECT_EQ(loader.getExternalCalibrationInterval(status), 24u);
  EXPECT_EQ(loader.getVCXOCalDacValue(value::selfCalibrationArea, status), 2264);
  EXPECT_EQ(loader.getTCXOFrequency(value::externalCalibrationArea, status), 1e7);

  constexpr u32 self = value::selfCalibrationArea, external = value::externalCalibrationArea;
  loader.setAOGainConstant(external, 1, value::pseudoDifferential, 3, 0x412345, status);
  loader.setAOOffsetConstant(external, 1, value::pseudoDifferential, 3, -7, status);
  loader.setPhaseOffsetConstant(self, 0, value::differential, 2, 1.5e-4, status);
  loader.storeToEEPROM(storage, status);
  EXPECT_EQ(device.takeCode(), 0);
  const modules::tMemory& memory = device.module->memory;
  EXPECT_EQ(memory.get<u32>(memory.area(external).address + 222), 0x412345u);
  EXPECT_EQ(memory.get<i32>(memory.area(external).address + 226), -7);
  EXPECT_EQ(memory.get<f64>(memory.area(self).address + 46), 1.5e-4);

  // An index outside the layout must not reach another constant.
  for (const auto& [area, channel, range] :
       {std::tuple{external, 2u, 1u}, {external, 0u, 4u}, {external, 0u, 0u}, {14695u, 0u, 1u}}) {
    loader.setAOGainConstant(area, channel, value::differential, range, 1, status);
    EXPECT_EQ(device.takeCode(), code::selectorOutOfRange);
    EXPECT_EQ(loader.getPhaseOffsetConstant(area, channel, value::differential, range, status), 0);
    EXPECT_EQ(device.takeCode(), code::selectorOutOfRange);
  }
  loader.storeToEEPROM(storage, status);
  EXPECT_EQ(memory.get<u32>(memory.area(external).address + 222), 0x412345u);
}
