// The tunable oscillator is measured and set by a reference.
#include "qxmior/cal/vcxoCalibrator.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
struct tCounting : tResamplingDSA_VCXOCalibrator {
  using tResamplingDSA_VCXOCalibrator::computeCrystalFrequency,
      tResamplingDSA_VCXOCalibrator::tResamplingDSA_VCXOCalibrator;
};

TEST(VCXOCalibrator, MeasuresTheCrystalByTheClock) {
  tDevice device("PXIe-R572");
  Status status;
  const auto* caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R572", status);
  ASSERT_TRUE(caps);
  tCounting calibrator(device.channel, *caps, status);
  const f64 crystal = calibrator.computeCrystalFrequency(106.25e6, status);
  EXPECT_NEAR(crystal, 10e6, 1);
  EXPECT_EQ(status.code, 0);

  device->signals.clockCode = -1 / 5e-8 + modules::vcxoMiddle;  // so slow that the clock stands still
  EXPECT_EQ(calibrator.computeCrystalFrequency(106.25e6, status), 0);
  EXPECT_EQ(status.code, code::calibrationFailed);
}
}  // namespace
}  // namespace nOSTRA100
