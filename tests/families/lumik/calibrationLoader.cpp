// Where the constants of the PXIe-R814 to R817 lie.
#include "families/lumik/calibrationLoader.h"

#include <functional>

#include "tests/families/loader.h"

namespace nOSTRA100 {
namespace {
using tLoader = tLumikCalibrationLoader;

// Uses the last input and the last range, the end of the table: 254 + 16 * 31 + 8 = 758 for the
// gain, and 4 bytes more for the offset.
TEST(LumikLoader, KeepsEachConstantInItsPlace) {
  tLoaded<tLoader> lumik("PXIe-R814");
  lumik.loader.setAIGainConstant(8400000, 31, 1, lumik.status);
  lumik.loader.setAIOffsetConstant(-17, 31, 1, lumik.status);
  lumik.store();
  EXPECT_EQ(lumik.stored<u32>(kExternal, 758), 8400000u);
  EXPECT_EQ(lumik.stored<i32>(kExternal, 762), -17);
}

TEST(LumikLoader, ModulesOf42VHaveOneRange) {
  tLoaded<tLoader> lumik("PXIe-R816");
  EXPECT_EQ(lumik.refusal(&tLoader::getAIGainConstant, 0, 1), code::selectorOutOfRange);
  // Setters take the value first, then input and range: this is input 0 in range 1, and the next
  // call is input 32 in range 0. A wrong range and a wrong input have different codes.
  EXPECT_EQ(lumik.refusal(&tLoader::setAIGainConstant, 1, 0, 1), code::selectorOutOfRange);
  EXPECT_EQ(lumik.refusal(&tLoader::setAIOffsetConstant, 1, 32, 0), code::outsideTable);
  lumik.store();
  // Taken after a store, so that what storing itself changes does not count as a difference.
  const auto before = lumik.device->memory.bytes;
  lumik.loader.setAIGainConstant(5, 31, 0, lumik.status);
  // Has to replace the 5 set just before; otherwise the second store would change the bytes.
  lumik.loader.writeDefaultConstants(lumik.status);
  lumik.store();
  EXPECT_EQ(lumik.device->memory.bytes, before);
}

TEST(LumikLoader, RefusesConstantsOfNoModule) {
  // Without initialize() the loader has no capabilities to check a range against, and each call
  // must say so.
  tLoader loader;
  const std::function<void(Status&)> uses[] = {[&](Status& own) { loader.getAIGainConstant(0, 1, own); },
                                               [&](Status& own) { loader.setAIGainConstant(1, 0, 1, own); },
                                               [&](Status& own) { loader.getAIOffsetConstant(0, 1, own); },
                                               [&](Status& own) { loader.setAIOffsetConstant(1, 0, 1, own); }};
  for (const auto& use : uses) {
    Status own;
    use(own);
    EXPECT_EQ(own.code, code::internalInconsistency) << &use - uses;
  }
}

TEST(LumikLoader, SimulatedDevicesAreIdeal) {
  tLoaded<tLoader> lumik("PXIe-R816", true);
  // Neither input 40 nor range 7 exists on this model. A simulated device answers with a gain of 1
  // and no offset without checking them.
  EXPECT_EQ(lumik.loader.getAIGainConstant(40, 7, lumik.status), 0x800000u);
  EXPECT_EQ(lumik.loader.getAIOffsetConstant(40, 7, lumik.status), 0);
}
}  // namespace
}  // namespace nOSTRA100
