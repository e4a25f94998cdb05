/*
 * Chooses one of the output's ranges from what the user has asked for. resolve orders the ranges
 * for the unit of the output type, then searches them by gain if the user has set one, otherwise
 * by limits. The range found gives the size of a code step and is written back to the gain, range
 * and limit attributes. initialize must come first, as it supplies the capabilities and the output
 * type that resolve reads.
 */
#include "qxmiox/ao/dsa/intervalSubExpert.h"

#include <algorithm>
#include <cmath>

#include "qxmiorlp/frontEndRanges.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tPXIe_QV_AOIntervalSubExpert";
constexpr f64 kTolerance = 1e-7;  // volts

using nOSTRALP100::tRange;

void tPXIe_QV_AOIntervalSubExpert::initialize(tMIOAttributeMap& map, const nOSTRALP100::tAOCaps& output,
                                              tAttribute<i32>& type, Status& status) {
  caps = &output;
  outputType = &type;
  map.registerAttribute(voltageUnits, status);
  // Without caps->gain these two stay out of the map, though resolve still computes the gain.
  if (caps->gain) map.registerAttributes(status, gain, gainUnits);
  map.registerAttributes(status, rangeLow, rangeHigh, minimum, maximum);
}

static i32 getUnit(i32 outputType, Status& status) {
  if (outputType == value::current) return unit::amperes;
  // A function generator is measured in volts too. Any other type raises the error, and the volts
  // returned after it are only a filler.
  if (outputType != value::voltage && outputType != value::functionGenerator) {
    raise(status, {code::selectorOutOfRange, kSource});
  }
  return unit::volts;
}

tPXIe_QV_AOIntervalSubExpert::tRanges tPXIe_QV_AOIntervalSubExpert::listRanges(i32 unit, Status& status) const {
  tRanges ranges = constrain(caps->ranges, {}, {}, status);
  const nOSTRALP100::tSpan span{.low = 0, .high = 0x1p-52, .unit = unit, .tolerance = kTolerance};
  // The sort is stable, so ranges that compare equal keep their listed order, which in turn
  // settles ties in findByLimits.
  std::ranges::stable_sort(ranges, [&](const tRange* a, const tRange* b) {
    return compareIntervalCoverage(span, a->interval, b->interval);
  });
  return ranges;
}

f64 tPXIe_QV_AOIntervalSubExpert::getGain(const tRange& of) const {
  // A range up to 1 V under a maximum of 10 V has the ratio 0.1, or -20 dB.
  const f64 ratio = of.interval.high.toDouble() / caps->voltageMaximum;
  return gainUnits.coerced == value::ratio ? ratio : 20 * std::log10(ratio);
}

const tRange* tPXIe_QV_AOIntervalSubExpert::findByGain(const tRanges& ranges, Status& status) const {
  // A wish need only come close: with -20 dB as the closest gain, -20.4 dB is accepted, as 0.4 is
  // below 0.5, and -20.6 dB is refused.
  const f64 tolerance = gainUnits.coerced == value::ratio ? 0.06 : 0.5;
  const auto distance = [&](const tRange* one) { return std::abs(getGain(*one) - gain.desired); };
  const auto closest = std::ranges::min_element(ranges, {}, distance);
  if (closest != ranges.end() && distance(*closest) < tolerance) return *closest;
  std::vector<f64> allowed;
  for (const tRange* one : ranges) allowed.push_back(std::round(getGain(*one) * 100) / 100);
  raise(status, {code::valueOutOfRange, kSource}, discreteRangeItems(gain.id, gain.desired, allowed));
  return nullptr;
}

const tRange* tPXIe_QV_AOIntervalSubExpert::findByLimits(const tRanges& ranges, i32 unit, Status& status) const {
  // Only wishes count: what an earlier choice left in force must not decide this one.
  const tAttribute<f64>&high = isUserSet(rangeHigh) ? rangeHigh : maximum,
        &low = isUserSet(rangeLow) ? rangeLow : minimum;
  const tRange* best = nullptr;
  f64 bestCoverage = 0x1p-52;
  for (const tRange* one : ranges) {
    Status reversed;  // told below
    const f64 coverage = one->interval.getCoverage(low.desired, high.desired, unit, kTolerance, reversed);
    // On a tie the earlier range stays, and a coverage of 2^-52 or less counts as none.
    if (coverage <= bestCoverage) continue;
    best = one;
    bestCoverage = coverage;
  }
  if (best || status.isFatal()) return best;

  // With neither limit set by the user, both are still held against the widest range; with just
  // one set, only that one is.
  const bool isNoneSet = !isUserSet(low) && !isUserSet(high);
  const auto refuse = [&](const tAttribute<f64>& limit, auto end) {
    std::vector<f64> allowed;
    for (const tRange* one : ranges) allowed.push_back((one->interval.*end).toDouble());
    raise(status, {code::valueOutOfRange, kSource}, discreteRangeItems(limit.id, limit.desired, allowed));
  };
  const tInterval& widest = ranges.front()->interval;
  if ((isUserSet(high) || isNoneSet) && widest.high.toDouble() < high.desired) refuse(high, &tInterval::high);
  if ((isUserSet(low) || isNoneSet) && widest.low.toDouble() > low.desired) refuse(low, &tInterval::low);
  const bool isReversed = high.desired < low.desired;  // or both are equal, as without any limits
  raise(status, {isReversed ? code::internalInconsistency : code::notFound, kSource},
        conflictItems(high.id, high.desired), conflictItems(low.id, low.desired));
  return nullptr;
}

void tPXIe_QV_AOIntervalSubExpert::resolve(Status& status) {
  if (status.isFatal()) return;
  const i32 unit = getUnit(read(*outputType, status), status);
  const tRanges ranges = listRanges(unit, status);
  const tRange* found = isUserSet(gain) ? findByGain(ranges, status) : findByLimits(ranges, unit, status);
  if (!found) status.mergeCode(code::notFound);
  // Leaving here keeps the range and the code step of the last success.
  if (status.isFatal()) return;
  range = found;
  const f64 low = range->interval.low.toDouble(), high = range->interval.high.toDouble();
  // From -10 to 10 V at 24 bits, a step is 20 / 2^24 V, about 1.19 microvolts.
  codeStep = std::ldexp(high - low, -static_cast<int>(caps->resolution));
  gain.setValue(getGain(*range), status);
  // The limits take the ends of the chosen range, even where the user asked for less.
  for (tAttribute<f64>* one : {&rangeLow, &minimum}) one->setValue(low, status);
  for (tAttribute<f64>* one : {&rangeHigh, &maximum}) one->setValue(high, status);
  for (tAttributeBase* one : std::initializer_list<tAttributeBase*>{&voltageUnits, &gain, &gainUnits, &rangeLow,
                                                                    &rangeHigh, &minimum, &maximum}) {
    one->verified = 1;
  }
}
}  // namespace nOSTRAX100
