// Where the constants of the PXIe-R853 lie.
#include "families/grolt/calibrationLoader.h"

#include "tests/families/loader.h"

namespace nOSTRA100 {
namespace {
using tLoader = tGroltCalibrationLoader;
using enum tGroltEEPROMCalArea;

TEST(GroltLoader, KeepsEachConstantInItsPlace) {
  tLoaded<tLoader> grolt("PXIe-R853");
  auto& [device, status, storage, loader] = grolt;
  loader.setExcitationDACCode(200, 7, 9, status);
  loader.setActualExcitation(9.75f, 7, 9, status);
  loader.setCalibrationDate(77, kSelf, status);

  const struct {
    tGroltEEPROMCalArea table;
    u32 channel;
    u16 range, mode;
    // Entries take 8 bytes, the gain first and the offset 4 bytes later. The voltage table starts
    // at 346: input 7, range 3 is entry 31, and 346 + 31 * 8 is 594. The bridge table starts at
    // 602 with 40 entries per input: two halves for the modes, four ranges, five excitations.
    // Excitation 9 counts as 4, so the case at 3154 is entry 7 * 40 + 20 + 3 * 5 + 4 = 319. Modes
    // 0 and 2 share the first half.
    u32 excitation, place;
  } cases[] = {{voltage, 7, 3, 0, 0, 594}, {bridge, 0, 0, 1, 2, 778},  {bridge, 0, 0, 0, 7, 618},
               {bridge, 0, 0, 2, 8, 626},  {bridge, 7, 3, 1, 9, 3154}, {further, 7, 3, 0, 0, 3410}};
  u32 constant = 100;
  for (const auto& [table, channel, range, mode, excitation, place] : cases) {
    // The constant changes with every case, so a value left over from the previous one can't pass.
    loader.setAIGainConstant(++constant, table, channel, range, mode, excitation, status);
    loader.setAIOffsetConstant(-17, table, channel, range, mode, excitation, status);
    grolt.store();
    EXPECT_EQ(grolt.stored<u32>(kExternal, place), constant) << place;
    EXPECT_EQ(grolt.stored<i32>(kExternal, place + 4), -17) << place;
    EXPECT_EQ(loader.getAIGainConstant(table, channel, range, mode, excitation, status), constant) << place;
  }
  EXPECT_EQ(grolt.stored<u64>(kExternal, 0), 77u);
  // Codes start at 26 with ten words per input: 26 + 79 * 4 is 342. They were set before the loop,
  // so this also shows that no table overlaps them.
  EXPECT_EQ(grolt.stored<u32>(kExternal, 342), 200u);
  EXPECT_EQ(grolt.stored<f32>(kExternal, 3734), 9.75f);
}

TEST(GroltLoader, RefusesWhatItDoesNotHave) {
  tLoaded<tLoader> grolt("PXIe-R853");
  const auto gain = &tLoader::getAIGainConstant;
  constexpr u16 zero = 0, four = 4;
  // There are eight inputs and ten excitations, so 8 and 10 are the first indices past the end.
  EXPECT_EQ(grolt.refusal(&tLoader::getExcitationDACCode, 8, 0), code::outsideTable);
  EXPECT_EQ(grolt.refusal(&tLoader::setActualExcitation, 1.0f, 0, 10), code::outsideTable);
  EXPECT_EQ(grolt.refusal(gain, bridge, 0, zero, zero, 10), code::outsideTable);
  EXPECT_EQ(grolt.refusal(gain, voltage, 8, zero, zero, 0), code::outsideTable);
  // A wrong range or table is reported as a bad selector, unlike an input or excitation beyond the
  // table.
  EXPECT_EQ(grolt.refusal(gain, voltage, 0, four, zero, 0), code::selectorOutOfRange);
  EXPECT_EQ(grolt.refusal(gain, tGroltEEPROMCalArea{3}, 0, zero, zero, 0), code::selectorOutOfRange);
}

TEST(GroltLoader, KnowsItsExcitations) {
  Status status;
  EXPECT_EQ(tLoader::findExcitationSetting(2.75, status), 5u);
  EXPECT_EQ(tLoader::findExcitationSetting(10, status), 9u);
  EXPECT_EQ(tLoader::getNominalExcitationDACCode(9, status), 255);
  EXPECT_EQ(status.code, 0);
  // The 0 returned for an unknown voltage is also the valid setting for 0.625 V, so callers have
  // to look at the status.
  EXPECT_EQ(tLoader::findExcitationSetting(3.0, status), 0u);
  EXPECT_EQ(status.code, code::selectorOutOfRange);
}
}  // namespace
}  // namespace nOSTRA100
