/*
 * Derives the low-rate mode from the coerced rate, which must be settled first, and spares
 * single-point tasks the base class's check of the clock source.
 */
#include "qxmiox/ai/dsa/filteringTimingExpert.h"

namespace nOSTRAX100 {
constexpr f64 kLowRate = 25;  // samples a second; below it

u32 tFilteringDSATimingExpert::isLowRateMode(Status& status) {
  // Exactly 25 is not low.
  return !isHardwareTimedSinglePoint(status) && status.isNotFatal() && rate.coerced < kLowRate;
}

void tFilteringDSATimingExpert::validateSampleClockSource(Status& status) {
  if (!isHardwareTimedSinglePoint(status)) tResamplingDSA_AITimingExpert::validateSampleClockSource(status);
  clockSource.configureRouteWithPolarity(Wide(terminal::anyEngine::sampleClock), {}, status);
}
}  // namespace nOSTRAX100
