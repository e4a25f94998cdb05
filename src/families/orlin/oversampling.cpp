/*
 * Turns a requested sample rate into synthesizer settings, and those settings into converter
 * delays. Rates up to kLowRate are reached by averaging and, once averaging is at its limit, by a
 * divider; higher rates use the modulator clock directly. tConverterDelay::of() works from the
 * finished clock, so the rate must be settled first.
 */
#include "families/orlin/oversampling.h"

#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmiox/numbers.h"
#include "registration/dsaTimebase.h"

namespace nOSTRAX100 {
using dsaTimebase::halfFrequency;
constexpr u32 kModulatorClocks = 256;  // in a sample
constexpr u32 kMaximumAveraging = 10;
// At the limits a sample spans 256 * 255 * 2^(10 + 1) = 133693440 synthesizer periods, which still
// fits in 32 bits.
constexpr u32 kMaximumDivider = 255;

tOversampledClock tOversampledClock::of(f64 rate, Status& status) {
  tOversampledClock clock;
  if (status.isFatal()) return clock;
  // The tolerance keeps a rate that rounding has lifted just over 25600 in the low-rate mode.
  clock.isLowRate = rate < kLowRate || near(rate, kLowRate, 1e-7);
  f64 frequency = kModulatorClocks * rate;
  if (clock.isLowRate) {
    for (; 2 * frequency <= halfFrequency && clock.averaging < kMaximumAveraging; frequency *= 2) ++clock.averaging;
    if (clock.averaging == kMaximumAveraging) {
      // Adding 1 to the floor lifts the modulator clock above half of halfFrequency, and the
      // doubling below then lifts the synthesizer above halfFrequency.
      const f64 divider = std::floor(halfFrequency / (2 * frequency)) + 1;
      // Compared before the cast, because a rate of 0 makes the quotient infinite.
      if (divider > kMaximumDivider) {
        clock.divider = kMaximumDivider;
        frequency = halfFrequency * 0.5;
        if (status.code == 0) raise(status, {code::rateCoerced, "tPXIe_QV_DSATimingExpert", 1141});
      } else {
        clock.divider = static_cast<u32>(divider);
        frequency *= divider;
      }
    }
    clock.clockDoublings = 1;
  } else if (frequency <= halfFrequency) {
    clock.clockDoublings = 1;
  }
  frequency *= 1 << clock.clockDoublings;
  // Rounded up, so that the synthesizer does not run slower than asked.
  clock.tuningWord = convertDoubleToU32(std::ceil(frequency * dsaTimebase::wordsPerHertz), status);
  return clock;
}
f64 tOversampledClock::getFrequency() const { return tuningWord / dsaTimebase::wordsPerHertz; }

tConverterDelay tConverterDelay::of(const tOversampledClock& clock) {
  const u32 k = clock.averaging, m = clock.clockDoublings;
  const u32 pipeline = clock.isLowRate ? (65 << k) + 133 : 134;  // samples before averaging, as the next one
  const u32 group = clock.isLowRate ? 39 + (30 << k) - 30 : 39;
  const u32 averaged = (1 << k) - 1;
  // Above 25600 with no clock doubling: alignment (134 - 39 - 1) * 256 - 1 = 24063, filter 39 *
  // 256 + 227 - 1 = 10210, settling 39.
  return {.alignment = ((pipeline - group - (1 << k)) * kModulatorClocks << m) - 1,
          .filter = ((group * kModulatorClocks + 227) << m) - 1 + (averaged * kModulatorClocks / 2 << m),
          .fixed = clock.isLowRate ? 73 * k + 80 : 83,
          .settling = saturate(static_cast<f64>(group) / (1 << k) / clock.divider + 0.5)};
}

f64 roundRequestedRate(f64 rate) {
  const f64 step = rate < 100 ? 1 : 100;
  // 1050 gives 1000, which is not near, so the result is 1100; 99.5 becomes 100.
  const f64 rounded = std::floor(rate / step) * step;
  return near(rounded, rate, 1e-4) ? rounded : rounded + step;
}
}  // namespace nOSTRAX100
