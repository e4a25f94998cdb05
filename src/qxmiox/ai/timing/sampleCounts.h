#pragma once
// What the timing engines can count, and how tasks that don't fit are reported.
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
struct tSampleCounts {
  u64 samples = 0;     // of a finite acquisition, per channel
  u32 pretrigger = 0;  // of these before the reference trigger
  u32 shift = 0;       // further ones that the hardware needs before an analog trigger
  bool hasReferenceTrigger = false;
};
inline constexpr u32 kFewestSamples = 2, kMostSamples = 0xFFFFFFFF;  // before and after the trigger alike

void checkSampleCounts(const tSampleCounts& counts, Status& status);
void checkPostTriggerSamples(const tSampleCounts& counts, Status& status);  // the last part of it

// The start trigger can only re-arm when there is one and each acquisition ends.
void checkRetrigger(const tAttribute<i32>& startTriggerType, tAttribute<i32>& sampleMode, tAttribute<u32>& retrigger,
                    Status& status);
void reportTriggerWithOnDemandTiming(const tAttribute<i32>& triggerType, const tAttribute<i32>& sampleTimingType,
                                     Status& status);
}  // namespace nOSTRAX100
