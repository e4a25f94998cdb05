// Where the constants of the PXIe-R845 and R846 lie.
#include "families/orlin/calibrationLoader.h"

#include <gtest/gtest.h>

#include "qxmiorlp/frontEndCaps.h"

namespace nOSTRA100 {
namespace {
// Checks the layout of the constants and the lookup of excitations on the loader alone, without a
// device. The derived type makes the loader's image public, so the tests can write through the
// setters and compare raw offsets, or fill the bytes directly. Setters take an excitation's index,
// while getExcitationConstant takes volts.
struct tImage : tOrlinCalibrationLoader {
  using tOrlinCalibrationLoader::external;
};

// The highest indices are used, so a wrong stride shows: the last gain lies at 16 + 8 * (2 + 3 *
// 79) = 1928 and the last excitation code at 1936 + 79 = 2015.
TEST(OrlinLoader, KeepsEachConstantInItsPlace) {
  Status status;
  tImage loader;
  loader.writeDefaultConstants(status);
  loader.setAIGainConstant(1.5f, 7, 9, 2, status);
  loader.setAIOffsetConstant(-3, 7, 9, 2, status);
  loader.setExcitationConstant(7, 9, 230, status);
  loader.setQuarterBridgeConstant(7, 2, 0.5f, status);
  loader.setShuntCalAConstant(7, 1, 0.25f, status);
  EXPECT_EQ(loader.external.read<f32>(1928, status), 1.5f);
  EXPECT_EQ(loader.external.read<i32>(1932, status), -3);
  EXPECT_EQ(loader.external.read<u8>(2015, status), 230);
  EXPECT_EQ(loader.external.read<f32>(2108, status), 0.5f);
  EXPECT_EQ(loader.external.read<f32>(2172, status), 0.25f);
  EXPECT_EQ(loader.getExcitationConstant(7, 10, status), 230);

  loader.writeDefaultConstants(status);
  EXPECT_EQ(loader.external.read<u8>(1936 + 10 * 3 + 9, status), 229);
  EXPECT_EQ(loader.getAIGainConstant(7, 9, 2, status), 1);
  EXPECT_EQ(loader.getShuntCalAConstant(7, 1, status), 1);
  EXPECT_EQ(status.code, 0);
}

// Erased codes are nominal. One of 10 V can look like them and still be right.
TEST(OrlinLoader, TellsTheHighestExcitationCodeFromAnErasedOne) {
  Status status;
  tImage loader;
  loader.writeDefaultConstants(status);
  std::ranges::fill(loader.external.bytes, std::byte{0xFF});
  loader.setExcitationConstant(7, 8, 173, status);  // a tool has adjusted 7.5 V alone
  EXPECT_EQ(loader.getExcitationConstant(7, 7.5, status), 173);
  // The byte for 10 V is 255 both here and below. Here the bytes around it are erased too, so the
  // nominal 229 is returned; below the others hold defaults and 255 counts as a real code.
  EXPECT_EQ(loader.getExcitationConstant(7, 10, status), 229);

  loader.writeDefaultConstants(status);
  loader.setExcitationConstant(7, 9, 255, status);
  EXPECT_EQ(loader.getExcitationConstant(7, 10, status), 255);
  EXPECT_EQ(status.code, 0);
}

TEST(OrlinLoader, FindsExcitationsAndRefusesOthers) {
  Status status;
  EXPECT_EQ(tOrlinCalibrationLoader::getExcitationIndex(2.75000005, status), 5u);
  EXPECT_EQ(tOrlinCalibrationLoader::getExcitationIndex(3.3, status), 6u);
  EXPECT_EQ(status.code, 0);
  // The 0 returned for an unknown voltage is also a valid index, so callers have to look at the
  // status.
  EXPECT_EQ(tOrlinCalibrationLoader::getExcitationIndex(4, status), 0u);
  EXPECT_EQ(status.code, code::selectorOutOfRange);
  EXPECT_EQ(status.getLine(), 111u);
  Status own;
  // A refused gain reads as 0, not as the default of 1.
  EXPECT_EQ(tImage().getAIGainConstant(8, 0, 0, own), 0);
  EXPECT_EQ(own.code, code::outsideTable);
  EXPECT_EQ(own.getLine(), 125u);
}
}  // namespace
}  // namespace nOSTRA100
