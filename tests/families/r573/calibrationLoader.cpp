// Where the constants of the PXIe-R573 and R574 lie.
#include "families/r573/calibrationLoader.h"

#include "tests/families/loader.h"

namespace nOSTRA100 {
namespace {
using tLoader = tPXIe_R573CalibrationLoader;
// The loader takes the terminals of outputs as attribute values, but those of inputs as an index,
// where 1 is pseudodifferential.
constexpr i32 kPseudo = value::pseudoDifferential;

// Writes with the loader's setters and reads raw bytes at fixed offsets. Modules in use hold their
// constants at these places, so an offset that moves would make them unreadable.
TEST(R573Loader, KeepsEachConstantInItsPlace) {
  tLoaded<tLoader> r573("PXIe-R573");
  auto& [device, status, storage, loader] = r573;
  EXPECT_EQ(loader.getExternalCalibrationInterval(status), 24u);
  loader.setReferenceVoltage(kExternal, 5.0625f, status);
  loader.setVCXOCalDacValue(kSelf, 2300, status);
  loader.setAIGainConstant(kSelf, 1, 5, 1, 11, status);
  loader.setAIOffsetConstant(kExternal, 1, 5, 1, value::dc, -12, status);
  loader.setAIOffsetConstant(kExternal, 1, 5, 1, value::ac, -13, status);
  loader.setAOGainConstant(kExternal, 1, kPseudo, 3, 14, status);
  loader.setAOOffsetConstant(kExternal, 0, value::differential, 1, -15, status);
  loader.setAOCommonModeLSBWeight(kSelf, 1, 0.5f, status);
  loader.setAOCommonModeOffset(kSelf, 1, -0.25f, status);
  loader.setPhaseOffsetConstant(kSelf, 1, 1.5e-4, status);
  r573.store();
  EXPECT_EQ(r573.stored<f32>(kExternal, 24), 5.0625f);
  EXPECT_EQ(r573.stored<u16>(kSelf, 28), 2300);
  // The inputs' entries begin at 38 with 12 bytes each: 38 + 12 * (12 + 6 + 5) = 314. The offsets
  // for DC and AC coupling follow at 318 and 322.
  EXPECT_EQ(r573.stored<u32>(kSelf, 314), 11u);
  EXPECT_EQ(r573.stored<i32>(kExternal, 318), -12);
  EXPECT_EQ(r573.stored<i32>(kExternal, 322), -13);
  // The outputs begin at 326: 112 for the second one, 48 for pseudodifferential and 36 for range 3
  // lead to 522.
  EXPECT_EQ(r573.stored<u32>(kExternal, 522), 14u);
  EXPECT_EQ(r573.stored<i32>(kExternal, 342), -15);
  EXPECT_EQ(r573.stored<f32>(kSelf, 534), 0.5f);
  EXPECT_EQ(r573.stored<f32>(kSelf, 538), -0.25f);
  EXPECT_EQ(r573.stored<f64>(kSelf, 542), 1.5e-4);
}

TEST(R573Loader, RefusesWhatItDoesNotHave) {
  tLoaded<tLoader> r573("PXIe-R573");
  // Each call leaves the valid values with a single selector, such as channel 2 of 0 and 1, or
  // range 6 of 0 to 5.
  const i32 refused[] = {
      r573.refusal(&tLoader::getAIGainConstant, kSelf, 0, 0, 2),
      r573.refusal(&tLoader::setAIGainConstant, kSelf, 2, 0, 0, 1),
      r573.refusal(&tLoader::setAIGainConstant, kSelf, 0, 6, 0, 1),
      r573.refusal(&tLoader::getAIOffsetConstant, kSelf, 0, 0, 0, value::ground),
      r573.refusal(&tLoader::setAOGainConstant, kSelf, 0, value::differential, 4, 1),
      r573.refusal(&tLoader::getAOOffsetConstant, kSelf, 0, value::referencedSingleEnded, 0),
      r573.refusal(&tLoader::setPhaseOffsetConstant, kSelf, 2, 1.0),
  };
  // The loop variable is a reference so that its address gives the index of the case that failed.
  for (const i32& one : refused) EXPECT_EQ(one, code::selectorOutOfRange) << &one - refused;
}
}  // namespace
}  // namespace nOSTRA100
