// The words that program the excitation of position sensors.
#include "families/fendra/excitationCodes.h"

#include <gtest/gtest.h>

#include <numbers>

#include "platform/names.h"

namespace nFendraCalToPrim {
namespace {
// Checks the integer words that are computed from amplitude, gain, offset and frequency of the
// excitation, above all at the edges where they stop fitting. The checked function reports values
// outside the range, the plain one returns the words themselves.
constexpr f64 kAmplitude = 9.02404370849413;  // volts that fill the 23 bits

TEST(FendraExcitation, CodesHave24Bits) {
  const struct {
    f64 amplitude, gain, offset;  // the offset in amplitudes
    i32 code;
  } cases[] = {{kAmplitude, 1, 0, 0},
               {7, 0.5, 0, 0},
               {7, 0.3, 0, code::excitationConstantOutside},
               {1, 1, -1, 0},
               {1, 1, -1.0000002, code::excitationConstantOutside},
               {1, 1, 1, code::excitationConstantOutside},
               {7, 0, 0, code::excitationConstantOutside}};
  for (const auto& [amplitude, gain, offset, code] : cases) {
    Status status;
    computeExcitationCodesChecked(amplitude, gain, offset * std::numbers::sqrt2 * amplitude, status);
    EXPECT_EQ(status.code, code) << amplitude << " " << gain << " " << offset;
  }
  u32 corrected = 0, plain = 0;
  i32 offset = 0;
  computeExcitationCodes(kAmplitude, 0.5, kAmplitude * std::numbers::sqrt2 / 2, corrected, offset, plain);
  EXPECT_EQ(plain, 1u << 23);
  EXPECT_EQ(corrected, 1u << 24);
  EXPECT_EQ(offset, 1 << 22);
}

TEST(FendraExcitation, AmplitudeTimesFrequencyHas64Bits) {
  const auto word = [](f64 factor, f64 amplitude, f64 frequency) {
    u32 low = 0, high = 0;
    computeAmplitudeFrequencyWord(factor, amplitude, frequency, low, high);
    // Widened before the shift, because shifting 32 bits by 32 is undefined.
    return u64{high} << 32 | low;
  };
  EXPECT_NEAR(static_cast<f64>(word(1, 3, 2500)), 3 * std::numbers::sqrt2 / 1.4301496089220267e-06 * 1024, 1);
  // A negative product becomes 0 and one that is too large becomes all ones, so neither wraps
  // around.
  EXPECT_EQ(word(1, -3, 2500), 0u);
  EXPECT_EQ(word(1e300, 3, 2500), ~u64{0});
}
}  // namespace
}  // namespace nFendraCalToPrim
