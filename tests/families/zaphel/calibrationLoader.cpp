// Where the constants of the PXIe-R571 lie.
#include "families/zaphel/calibrationLoader.h"

#include "tests/families/loader.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
using tLoader = tZaphelCalibrationLoader;

TEST(ZaphelLoader, KeepsEachConstantInItsPlace) {
  tLoaded<tLoader> zaphel("PXIe-R571");
  auto& [device, status, storage, loader] = zaphel;
  EXPECT_EQ(loader.getExternalCalibrationInterval(status), 24u);
  EXPECT_EQ(loader.getVCXOCalDacValue(kSelf, status), 2264);
  EXPECT_EQ(loader.getTCXOFrequency(kExternal, status), 1e7);
  loader.setAOGainConstant(kExternal, 1, value::pseudoDifferential, 3, 0x412345, status);
  loader.setAOOffsetConstant(kExternal, 1, value::pseudoDifferential, 3, -7, status);
  loader.setPhaseOffsetConstant(kSelf, 0, value::differential, 2, 1.5e-4, status);
  zaphel.store();
  EXPECT_EQ(zaphel.stored<u32>(kExternal, 222), 0x412345u);
  EXPECT_EQ(zaphel.stored<i32>(kExternal, 226), -7);
  EXPECT_EQ(zaphel.stored<f64>(kSelf, 46), 1.5e-4);

  // An index outside the layout must not reach another constant.
  for (const auto& [area, channel, range] :
       {std::tuple{kExternal, 2, 1}, {kExternal, 0, 4}, {kExternal, 0, 0}, {14695, 0, 1}}) {
    SCOPED_TRACE(testing::Message() << area << ' ' << channel << ' ' << range);
    EXPECT_EQ(zaphel.refusal(&tLoader::setAOGainConstant, area, channel, value::differential, range, 1),
              code::selectorOutOfRange);
    EXPECT_EQ(zaphel.refusal(&tLoader::getPhaseOffsetConstant, area, channel, value::differential, range),
              code::selectorOutOfRange);
  }
  zaphel.store();
  EXPECT_EQ(zaphel.stored<u32>(kExternal, 222), 0x412345u);
}

TEST(ZaphelLoader, AnErasedAreaStaysErasedWithADueTime) {
  tLoaded<tLoader> zaphel("PXIe-R571");
  eraseConstants(*zaphel.device, {kExternal});
  writeCalBlob(zaphel.device->getGUID(), {}, {}, zaphel.status);
  for (i32 attempt = 0; attempt < 2; ++attempt) {
    Status own;
    zaphel.loader.loadFromEEPROM(zaphel.storage, false, own);
    EXPECT_EQ(own.code, code::coefficientReplaced) << attempt;
    zaphel.loader.setDueTime(1, zaphel.status);
    zaphel.store();
  }
}
}  // namespace
}  // namespace nOSTRA100
