// Where the constants of the PXIe-R572 lie.
#include "families/mezzik/calibrationLoader.h"

#include "tests/families/loader.h"

namespace nOSTRA100 {
namespace {
using tLoader = tMezzikCalibrationLoader;

// Writes through the loader and looks at the bytes themselves, so that a setter and a getter that
// agree on a wrong place are found out.
TEST(MezzikLoader, KeepsEachConstantInItsPlace) {
  tLoaded<tLoader> mezzik("PXIe-R572");
  auto& [device, status, storage, loader] = mezzik;
  loader.setReferenceVoltage(kExternal, 5.0625f, status);
  loader.setVCXOCalDacValue(kSelf, 2300, status);
  // The half needs an f64: near 1e7 an f32 has steps of 1 and would lose it.
  loader.setTCXOFrequency(kSelf, 10000001.5, status);
  loader.setAIGainConstant(kExternal, 1, 5, 8400000, status);
  loader.setAIOffsetConstant(kSelf, 3, 5, -17, status);
  mezzik.store();
  EXPECT_EQ(mezzik.stored<f32>(kExternal, 12), 5.0625f);
  EXPECT_EQ(mezzik.stored<u16>(kSelf, 16), 2300);
  EXPECT_EQ(mezzik.stored<f64>(kSelf, 18), 10000001.5);
  EXPECT_EQ(mezzik.stored<u32>(kExternal, 122), 8400000u);
  // Pair 3 * 6 + 5 = 23 starts at 34 + 8 * 23 = 218, and the offset follows the gain after 4
  // bytes.
  EXPECT_EQ(mezzik.stored<i32>(kSelf, 222), -17);
  EXPECT_EQ(loader.getTCXOFrequency(kSelf, status), 10000001.5);
  EXPECT_EQ(loader.getAIOffsetConstant(kSelf, 3, 5, status), -17);
}

TEST(MezzikLoader, RefusesWhatItDoesNotHave) {
  tLoaded<tLoader> mezzik("PXIe-R572");
  // Inputs end at 3 and ranges at 5, so 4 and 6 are the first values outside.
  EXPECT_EQ(mezzik.refusal(&tLoader::getAIGainConstant, kExternal, 4, 0), code::selectorOutOfRange);
  EXPECT_EQ(mezzik.refusal(&tLoader::setAIGainConstant, kExternal, 0, 6, 1), code::selectorOutOfRange);
  EXPECT_EQ(mezzik.refusal(&tLoader::setAIOffsetConstant, kExternal, 4, 0, 1), code::selectorOutOfRange);
  // The area is checked too, not only input and range.
  EXPECT_EQ(mezzik.refusal(&tLoader::getVCXOCalDacValue, 14695), code::selectorOutOfRange);
}
}  // namespace
}  // namespace nOSTRA100
