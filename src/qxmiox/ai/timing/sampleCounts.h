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
struct tSampleCountErrors {  // with the places that a timing expert gives them
  static constexpr char kSource[] = "tPXIe_QV_AITimingExpert";
  tError pretriggerTooLong{code::valueOutOfRange, kSource};
  tError outOfRange{code::valueOutOfRange, kSource};
  tError tooFewAfterTrigger{code::tooFewPostTriggerSamples, kSource};
};
void checkSampleCounts(const tSampleCounts& counts, Status& status, const tSampleCountErrors& errors = {});
// Its last part: what remains after the trigger.
void checkPostTriggerSamples(const tSampleCounts& counts, Status& status, const tSampleCountErrors& errors = {});

// A start trigger re-arms only when there is one and the acquisition ends.
void checkRetrigger(const tAttribute<i32>& startTriggerType, tAttribute<i32>& sampleMode, tAttribute<u32>& retrigger,
                    Status& status);
}  // namespace nOSTRAX100
