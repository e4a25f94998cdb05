#pragma once
// What the timing engines can count, and how tasks that don't fit are reported.
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
inline constexpr u32 kFewestSamples = 2, kMostSamples = 0xFFFFFFFF;  // before and after the reference trigger alike

struct tSampleCounts {  // of a finite acquisition, per channel
  u64 samples = 0;
  u32 pretrigger = 0;  // of these before the reference trigger
  u32 shift = 0;       // further ones that the hardware needs before it
  bool hasReferenceTrigger = false;
};
void checkSampleCounts(const tSampleCounts& counts, Status& status);
void checkPostTriggerSamples(const tSampleCounts& counts, Status& status);  // its last part: what remains after both

// A start trigger re-arms only when there is one and the acquisition ends.
void checkRetrigger(const tAttribute<i32>& startTriggerType, tAttribute<i32>& sampleMode, tAttribute<u32>& retrigger,
                    Status& status);
}  // namespace nOSTRAX100
