// Where the constants of the position-sensor module lie.
#include "families/fendra/calibrationLoader.h"

#include "tests/families/loader.h"

namespace nOSTRA100 {
namespace {
using tLoader = tFendraCalibrationLoader;
using tConstants = std::array<f64, 4>;

// Collects the constants in the order of excitation gain, excitation offset, input gain and input
// offset. The gain word has 24 bits, so it converts to f64 without loss and whole sets can be
// compared exactly.
tConstants constantsOf(tLoader& loader, u8 channel, Status& status) {
  return {loader.getExcitationGainConstant(channel, status), loader.getExcitationOffsetConstant(channel, status),
          static_cast<f64>(loader.getSecondaryAIGainConstant(channel, status)),
          loader.getAIOffsetConstant(channel, status)};
}
// Four values that differ from the ideal ones and are exact in binary. They are set in the loader
// and reach the memory with store().
void setUp(tLoader& loader, u8 channel, Status& status) {
  loader.setExcitationGainConstant(1.25, channel, status);
  loader.setExcitationOffsetConstant(0.5, channel, status);
  loader.setSecondaryAIGainConstant(8400000, channel, status);
  loader.setAIOffsetConstant(0.125, channel, status);
}

TEST(FendraLoader, KeepsEachConstantInItsPlace) {
  tLoaded<tLoader> fendra("PXIe-R857");
  setUp(fendra.loader, 3, fendra.status);
  fendra.store();
  // Read back from raw memory, so a swapped pair of places would show even if the getters and
  // setters agreed.
  EXPECT_EQ(fendra.stored<f64>(kSelf, 148), 1.25);
  EXPECT_EQ(fendra.stored<f64>(kSelf, 156), 0.5);
  EXPECT_EQ(fendra.stored<u32>(kSelf, 172), 8400000u);
  EXPECT_EQ(fendra.stored<f64>(kSelf, 180), 0.125);

  // Channels go from 0 to 3.
  EXPECT_EQ(fendra.refusal(&tLoader::setAIOffsetConstant, 1.0, 4), code::outsideTable);
  Status errored;
  errored.code = -1;
  // Getters still deliver under a status that already has an error, and they leave that error in
  // place.
  EXPECT_EQ(constantsOf(fendra.loader, 3, errored), (tConstants{1.25, 0.5, 8400000, 0.125}));
  EXPECT_EQ(errored.code, -1);
}

TEST(FendraLoader, ResetsWhatTheMaskNames) {
  constexpr tConstants ideal{1, 0, 8388608, 0};
  const struct {
    u32 mask;
    // Bit 2 resets both input constants, 4 the input offset alone and 8 both excitation constants,
    // while 1 changes nothing here. 14 = 8 + 4 + 2 resets the four of them.
    tConstants left;
  } cases[] = {{1, {1.25, 0.5, 8400000, 0.125}},
               {2, {1.25, 0.5, 8388608, 0}},
               {4, {1.25, 0.5, 8400000, 0}},
               {8, {1, 0, 8400000, 0.125}},
               {14, ideal}};
  tLoaded<tLoader> fendra("PXIe-R857");
  for (const auto& [mask, left] : cases) {
    // Set again for each case, since the reset before has left ideal values.
    setUp(fendra.loader, 2, fendra.status);
    fendra.loader.resetConstants(2, mask, fendra.status);
    EXPECT_EQ(constantsOf(fendra.loader, 2, fendra.status), left) << mask;
  }
  setUp(fendra.loader, 3, fendra.status);
  fendra.loader.writeDefaultConstants(fendra.status);
  EXPECT_EQ(constantsOf(fendra.loader, 3, fendra.status), ideal);
}
}  // namespace
}  // namespace nOSTRA100
