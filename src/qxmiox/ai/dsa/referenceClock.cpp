#include "qxmiox/ai/dsa/referenceClock.h"

#include "foundation/driverParameters.h"
#include "qxmiox/timing/rounding.h"
#include "qxmiox/timing/sourceChoice.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
constexpr f64 kLoopRate = 100e6;  // Hz

void tPXIe_QV_DSARefClkSubExpert::commitReferenceClock(Status& status) {
  if (status.isFatal()) return;
  // An administrator may want the clock of the backplane wherever a task does not say otherwise.
  if (!isUserSet(input.source) && getGlobalDriverParameter(driverParameter::initPLLSourceToPXIeClk100, status, true)) {
    input.source.setValueAndCommit(kExpert, Name(terminal::pxieClk100), status);
  }
  route(settleSource(status), status);
}

// False: there is nothing to lock to. Any other terminal is a reference at the rate that the user gives.
bool tPXIe_QV_DSARefClkSubExpert::settleSource(Status& status) {
  if (isSource(terminal::none, status)) return false;
  if (isOnboardClock()) {
    settleFullRate(106, status);
    replaceSource(input, terminal::none, status);
    return false;
  }
  if (isSource(terminal::pxieClk100, status)) settleFullRate(116, status);
  return true;
}

void tPXIe_QV_DSARefClkSubExpert::settleFullRate(u32 line, Status& status) {
  if (isUserSet(rate) && !near(rate.desired, kLoopRate, kRateTolerance)) {
    reportConflict({code::referenceClockRateWrong, "tPXIe_QV_DSARefClkSubExpert", line}, status);
  }
  if (status.isNotFatal()) rate.setValue(kLoopRate, status);
}
}  // namespace nOSTRAX100
