/*
 * Scans once, keeping the index after the last sample below the level.
 */
#include "analysis/thresholdRuns.h"

#include "platform/names.h"

namespace analysis {

i32 detectThresholdRuns(const f64* x, i32 n, f64 level, i32 minWidth, u32* starts, u32& count) {
  count = 0;
  if (n < 1) return code::analysisLengthTooSmall;
  if (minWidth < 1 || minWidth >= n) return code::runWidthOutOfRange;
  // The extra step at i = n closes a run that reaches the end.
  for (i64 i = 0, start = 0; i <= n; i++) {
    if (i < n && !(level > x[i])) continue;
    if (i - start >= minWidth) starts[count++] = static_cast<u32>(start);
    start = i + 1;
  }
  return 0;
}

}  // namespace analysis
