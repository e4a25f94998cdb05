#pragma once
// What the timing experts of both kinds of delta-sigma engine do alike.
#include "qxmiox/ai/timing/inputEngine.h"
#include "qxmiox/ai/timing/sampleCounts.h"

namespace nOSTRAX100 {
inline i32 getSyncPulseCode(i32 mode) {
  return mode == value::syncPulseDriver ? 2 : mode == value::syncPulseReceiver ? 1 : 0;
}

// As the record holds them: with 32 bits.
inline u32 getPostTriggerSamples(const tSampleCounts& counts, Status& status) {
  checkPostTriggerSamples(counts, status);
  return static_cast<u32>(counts.samples - counts.pretrigger - counts.shift);
}

// The delay that all devices of a task keep is never below that of this engine. A user's value is not changed.
inline void settleCommonEngineDelay(tAttribute<f64>& common, f64 delay, const tError& place, Status& status) {
  if (status.isFatal()) return;
  const bool isTooShort = common.desired < delay;
  if (isTooShort && isUserSet(common)) {
    return raise(status, place,
                 continuousRangeItems(common.id, common.desired, delay, std::numeric_limits<f64>::max()));
  }
  common.setValue(isTooShort || !isSet(common) ? delay : common.desired, status);
}
}  // namespace nOSTRAX100
