#pragma once
// Finds the runs of at least minWidth samples that are not below level. starts takes their first indices in ascending
// order; n entries always suffice.
#include "platform/types.h"

namespace analysis {

i32 detectThresholdRuns(const f64* x, i32 n, f64 level, i32 minWidth, u32* starts, u32& count);

}  // namespace analysis
