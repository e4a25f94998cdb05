/*
 * Settles the reference of an output channel and the range that follows from it. A voltage output
 * gets the smallest listed reference that fits, while a current output takes the fixed limits of
 * the device record. initialize has to run first, because resolve reads the capabilities through
 * the pointer kept there; they must outlive this object.
 */
#include "families/sarnix/referenceSubExpert.h"

#include <algorithm>

#include "foundation/reportItems.h"
#include "qxmiox/numbers.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tAORefactorReferenceSubExpert";
constexpr f64 kTolerance = 1e-7;

namespace {
bool covers(const tOutputSpan& range, const tOutputSpan& wanted) {
  return (wanted.low >= range.low || near(wanted.low, range.low, kTolerance)) &&
         (wanted.high <= range.high || near(wanted.high, range.high, kTolerance));
}
}  // namespace

void tAORefactorReferenceSubExpert::initialize(tMIOAttributeMap& map, const nOSTRALP100::tAOCaps& output,
                                               Status& status) {
  caps = &output;
  map.registerAttributes(status, ground, source, value, rangeLow, rangeHigh);
}

void tAORefactorReferenceSubExpert::resolve(i32 outputType, const tOutputSpan& limits, Status& status) {
  if (status.isFatal()) return;
  const bool isRangeSet = isUserSet(rangeLow) || isUserSet(rangeHigh);
  // An end that the user left open counts as 0. With a high end of 10 alone, the wanted span is 0
  // to 10, which a reference of 16 covers.
  const tOutputSpan wanted{isUserSet(rangeLow) ? rangeLow.desired : 0, isUserSet(rangeHigh) ? rangeHigh.desired : 0};
  // Name lookup before :: skips data members, so value:: does not mean the attribute called value.
  const bool isCurrent = outputType == value::current;
  tOutputSpan range{caps->currentMinimum, caps->currentMaximum};
  if (!isCurrent) {
    const f64 reference = chooseReference(isRangeSet ? wanted : limits, status);
    range = {-reference, reference};
  }
  if (isRangeSet && !covers(range, wanted)) {
    raise(status, {code::valueOutOfRange, kSource},
          discreteRangeItems(rangeHigh.id, rangeHigh.desired, std::vector{range.high}));
  }
  value.setValue(range.high, status);
  rangeLow.setValue(range.low, status);
  rangeHigh.setValue(range.high, status);
  // Gives 0 for current and 1 for voltage.
  index = !isCurrent;
}

f64 tAORefactorReferenceSubExpert::chooseReference(const tOutputSpan& wanted, Status& status) const {
  std::vector<f64> all(caps->references.begin(), caps->references.end()), fitting;
  std::ranges::copy_if(all, std::back_inserter(fitting), [&](f64 reference) {
    // A reference that the user asked for is matched by its value alone; resolve still checks the
    // outcome against a requested range.
    return isUserSet(value) ? near(reference, value.desired, kTolerance) : covers({-reference, reference}, wanted);
  });
  if (!fitting.empty()) return *std::ranges::min_element(fitting);
  raise(status, {code::valueOutOfRange, kSource}, discreteRangeItems(value.id, value.desired, all));
  return 0;
}
}  // namespace nOSTRAX100
