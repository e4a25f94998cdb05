#include "qxmiox/timing/updateRateStrategy.h"

#include "foundation/reportItems.h"
#include "platform/qxmxdfu/exchange.h"
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tUpdateRateCommittalStrategy";

void tUpdateRateCommittalStrategy::initialize(iTaskFacade& givenRuntime, const Op& operation, iAttribute* givenTimebase,
                                              tAttribute<u32>& givenDivisor, u32 (*rounding)(f64), Status& status) {
  if (status.isFatal()) return;
  runtime = &givenRuntime;
  changeDivisor = operation;
  timebaseRate = castAttribute<tAttribute<f64>>(givenTimebase, status);
  divisor = &givenDivisor;
  round = rounding;
}

void tUpdateRateCommittalStrategy::allowChanges(tAttribute<f64>& rate, u32 smallestDivisor, Status& status) {
  if (status.isFatal()) return;
  const f64 timebase = read(*timebaseRate, status);
  lowest = timebase / nOSTRALP100::kMaximumDivisor;
  highest = timebase / smallestDivisor;
  committedRate = rate.coerced;
  rate.committal = this;
}

u32 tUpdateRateCommittalStrategy::commit(iAttribute& given, Status& status) {
  auto* rate = castAttribute<tAttribute<f64>>(&given, status);
  if (status.isFatal() || !runtime->isLocked(status)) return 1;  // the next commit settles what depends on the rate

  f64 wanted = read(*rate, status);
  const f64 timebase = read(*timebaseRate, status);
  if (wanted > highest) {
    raise(status, {code::newRateTooHigh, kSource, 130}, attributeItems(timebaseRate->id, timebase),
          item(report::rate, wanted), item(report::windowLow, lowest), item(report::windowHigh, highest));
  } else if (wanted < lowest) {
    raise(status, {code::rateCoerced, kSource, 137});
    wanted = lowest;
  }
  if (status.isFatal()) return 1;
  const bool isChanged = wanted != committedRate;
  if (isChanged) {
    const u32 count = round(timebase / wanted);
    const auto send = [this](Block* in, Block* out, Status& s) { runtime->control(changeDivisor, in, out, s); };
    const auto [isInForce] = exchange<u32>(send, status, count);
    if (status.isFatal() || !isInForce) return 1;
    divisor->setValue(count, status);
    committedRate = timebase / count;
  }
  rate->setValue(committedRate, status);
  return isChanged;  // the record still has the old divisor, with which the next run would begin
}
}  // namespace nOSTRAX100
