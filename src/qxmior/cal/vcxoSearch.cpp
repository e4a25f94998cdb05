/*
 * Halves its way through the DAC codes and returns the one measured closest to the target, which
 * need not be the last one tried.
 */
#include "qxmior/cal/vcxoSearch.h"

#include <cmath>

#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
tVCXOResult searchVCXODacCode(const tVCXOSearch& search, const tVCXOMeasurement& measure, Status& status) {
  constexpr f64 farOff = 0.05;
  tVCXOResult best;
  f64 bestError = HUGE_VAL;
  for (tVCXOCodes codes; !codes.isEmpty() && status.isNotFatal();) {
    const u16 code = codes.getProbe();
    const f64 ratio = measure(code, status) / search.target, error = std::abs(1 - ratio);
    // A ratio that is no number fails this test as well.
    if (!(error < farOff)) raise(status, {search.tooFar});
    if (status.isFatal()) return {};
    if (error < bestError) {
      bestError = error;
      best = {code, ratio};
    }
    if (ratio == 1) break;
    (ratio < 1) == search.risesWithCode ? codes.continueAbove() : codes.continueBelow();
  }
  if (bestError > search.tolerance) raise(status, {search.notReached});
  return best;
}
}  // namespace nOSTRA100
