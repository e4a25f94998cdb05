// The constants of a PXIe-R872 that was never calibrated.
#include "families/tesk/calibrationLoader.h"

#include <gtest/gtest.h>

namespace nOSTRA100 {
namespace {
struct tImage : tTeskCalibrationLoader {
  using tTeskCalibrationLoader::external;
};

TEST(TeskLoader, NominalConstantsOfAllInputs) {
  Status status;
  tImage loader;
  loader.writeDefaultConstants(status);
  for (u32 channel = 0; channel < 20; ++channel) {
    EXPECT_EQ(loader.external.read<u32>(16 + 8 * channel, status), 5592405u);
    EXPECT_EQ(loader.external.read<u32>(20 + 8 * channel, status), 8388608u);
  }
  loader.setOffset(19, 7, status);
  EXPECT_EQ(loader.external.read<u32>(172, status), 7u);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(loader.getGain(20, status), 0u);
  EXPECT_EQ(status.code, code::outsideTable);
}
}  // namespace
}  // namespace nOSTRA100
