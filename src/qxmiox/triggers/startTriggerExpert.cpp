#include "qxmiox/triggers/startTriggerExpert.h"

#include <algorithm>

#include "foundation/reportItems.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tStartTriggerExpert";
constexpr tTriggerTraits kTraits{.type = attribute::startTriggerType,
                                 .outputTerminals = attribute::startTriggerOutputTerminals,
                                 .terminal = attribute::startTriggerTerminal,
                                 .source = attribute::startTriggerSource,
                                 .polarity = attribute::startTriggerEdge,
                                 .filter = attribute::startTriggerFilter,
                                 .digitalType = value::digitalEdge,
                                 .noneSource = ::terminal::software,
                                 .emptySource = {code::triggerSourceEmpty, "tEdgeTriggerExpert", 110}};
}  // namespace

tStartTriggerExpert::tStartTriggerExpert() : tTriggerExpert(kTraits) {}

void tStartTriggerExpert::initialize(const tRouteContext& given, const Wide& terminalName, Status& status) {
  tTriggerExpert::initialize(given, terminalName, status);
  if (status.isNotFatal()) context.attributes->registerAttributes(status, delay, delayUnits);
}

f64k tStartTriggerExpert::computeDelayRate(const f64k& sampleClockRate, Status& status) {
  const i32 units = read(delayUnits, status);
  if (status.isFatal()) return {};
  if (units == value::seconds) return 1 / delay.desired;
  if (units == value::sampleClockPeriods && sampleClockRate) return *sampleClockRate / delay.desired;
  return {};
}

u32 tStartTriggerExpert::validate(tAttribute<i32>& sampleTimingType, const tStartDelayLimits& limits,
                                  const Wide& engineTerminal, Status& status) {
  checkType({value::analogLevel, value::digitalEdge, value::none}, {code::internalInconsistency, kSource}, status);
  validateTrigger(sampleTimingType, engineTerminal, status);
  if (limits.obstacle && (isUserSet(delay) || isUserSet(delayUnits))) {
    const auto addIfSet = [](const auto& a) {
      return [&a](Description& d, Status& s) {
        if (isUserSet(a)) valueOf(a)(d, s);
      };
    };
    raise(status, {code::startDelayNotAllowed, kSource}, valueOf(*limits.obstacle), addIfSet(delay),
          addIfSet(delayUnits));
  }
  return status.isFatal() ? limits.minimum : settleDelay(limits, status);
}

u32 tStartTriggerExpert::settleDelay(const tStartDelayLimits& limits, Status& status) {
  const i32 units = read(delayUnits, status);
  f64 ticksPerUnit = 1;
  if (units == value::seconds || units == value::sampleClockPeriods) {
    if (!limits.timebaseRate) raise(status, {code::delayNeedsTimebase, kSource});
    ticksPerUnit = getValue(limits.timebaseRate, status);
    if (units == value::sampleClockPeriods) ticksPerUnit /= getValue(limits.sampleClockRate, status);
  } else if (units != value::ticks) {
    raise(status, {code::selectorOutOfRange, kSource});
  }
  if (status.isFatal()) return limits.minimum;

  f64 exact = delay.desired * ticksPerUnit;
  if (exact < limits.minimum) {
    if (isUserSet(delay)) {
      raise(status, {code::startDelayTooSmall, kSource}, attributeItems(delay.id, delay.desired),
            item(report::lowerBound, limits.minimum / ticksPerUnit));
    }
    exact = limits.minimum;
  } else if (exact > limits.maximum) {
    raise(status, {code::startDelayTooLarge, kSource}, attributeItems(delay.id, delay.desired),
          item(report::upperBound, limits.maximum / ticksPerUnit));
    exact = limits.maximum;
  }
  // Time is rounded up to whole ticks. What floating-point numbers add to a whole one is no time.
  const f64 noise = std::max(1e-9, exact * 0x1p-51);
  const u32 count = saturate(units == value::seconds ? std::ceil(exact - noise) : exact + 1e-7);
  delay.setValue(count / ticksPerUnit, status);
  return count;
}
}  // namespace nOSTRAX100
