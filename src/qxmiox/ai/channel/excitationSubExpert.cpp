/*
 * Settles which excitation a measurement uses and by what factors its range limits and results are
 * scaled. validateExcitation runs the whole process: it resets the scales, then settle collects
 * the values left by the device's rules, choose picks one by kind and source, and the outcome goes
 * into the attributes, the interval sub-expert and the terminal's range key. The pointer chosen is
 * shared by these steps; it starts at none, and a step that settles on no excitation just leaves
 * it there.
 */
#include "qxmiox/ai/channel/excitationSubExpert.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/reportItems.h"
#include "qxmiox/ai/channel/terminalSubExpert.h"

namespace nOSTRAX100 {
namespace {
using nOSTRALP100::tExcitationRule;
namespace excitation = nOSTRALP100::excitation;
using tExcitation = tAIExcitationSubExpert::tExcitation;

constexpr char kSource[] = "tAIExcitationSubExpert";
constexpr f64 kTolerance = 1e-9;
constexpr u32 kProduced = 1;  // kind of the values that the module itself produces

f64 valueOfExcitation(tExcitation e) { return e->value.toDouble(); }
// Excitations are held as pointers to constants, so a search for one compares addresses and not
// values.
bool holds(const auto& list, const auto& wanted) { return std::ranges::find(list, wanted) != std::end(list); }

void raiseNotAllowed(Status& status, u32 line, const auto& a, auto allowed) {
  std::ranges::sort(allowed);
  allowed.erase(std::unique(allowed.begin(), allowed.end()), allowed.end());
  raise(status, {code::valueOutOfRange, kSource, line}, discreteRangeItems(a.id, a.desired, allowed));
}
}  // namespace

void tAIExcitationSubExpert::initialize(tMIOAttributeMap& map, iPXIe_QV_AIChannelExpertAccessor& accessor,
                                        const nOSTRALP100::tDeviceCaps& caps, Status& status) {
  if (!caps.input) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  channel = &accessor;
  frontEnd = &caps.input->frontEnd;
  map.registerAttributes(status, source, requestedValue, actualValue, kind, coupling, isMeasuredExcited);
}

tExcitation tAIExcitationSubExpert::validateExcitation(iPXIe_QV_AIIntervalSubExpert& interval, u32 usage,
                                                       Status& status) {
  if (status.isFatal()) return chosen;
  interval.getScalingFlag() = 0;
  // Scales from an earlier validation must not survive a change to a measurement that needs none.
  interval.getRequestScale() = interval.getResultScale() = 1;
  chosen = &excitation::none;
  const u32 measured = channel->getMeasurementClass();
  if (measured == measurementClass::charge && frontEnd->charge) {
    settleWithout(status);
  } else if (!frontEnd->excitation || (measured == measurementClass::current && frontEnd->current)) {
    requestedValue.setValue(0, status);
  } else {
    settle(interval, usage, status);
  }
  if (status.isFatal()) return chosen;
  for (tAttributeBase* a : std::initializer_list<tAttributeBase*>{&source, &requestedValue, &actualValue, &kind,
                                                                  &coupling, &isMeasuredExcited}) {
    a->verified = 1;
  }
  return chosen;
}

void tAIExcitationSubExpert::settleWithout(Status& status) {
  if (isSet(source) && source.desired != value::none) {
    return raiseNotAllowed(status, 131, source, std::vector<i32>{value::none});
  }
  source.setValue(value::none, status);
  requestedValue.setValue(0, status);
  actualValue.setValue(0, status);
}

void tAIExcitationSubExpert::settle(iPXIe_QV_AIIntervalSubExpert& interval, u32 usage, Status& status) {
  const u32 measured = channel->getMeasurementClass();
  const tAllowed allowed = collectAllowed(usage, status);
  f64 asked = requestedValue.desired;
  if (allowed.size() == 1 && !isSet(requestedValue)) asked = valueOfExcitation(allowed.front());
  f64 value = choose(allowed, asked, status);
  if (status.isFatal()) return;
  requestedValue.setValue(value, status);
  if (measured == measurementClass::excited && isSet(isMeasuredExcited) && isMeasuredExcited.desired == 0) {
    return raise(status, {code::excitationNeeded, kSource, 342});
  }
  if (isSet(actualValue)) {  // the user has measured it
    // A measured value replaces both factors but not the choice: with 2.5 V requested and 2.497 V
    // measured, 2.5 V stays selected and 2.497 is used for scaling.
    asked = value = read(actualValue, status);
  } else {
    actualValue.setValue(value, status);
  }
  // Ranges are ohms or volts per volt on modules made for such sensors, and plain volts on the others.
  const bool isScaled = (measured == measurementClass::resistance && frontEnd->resistance) ||
                        (measured == measurementClass::excited && frontEnd->bridge);
  if (isScaled) {
    interval.getScalingFlag() = 1;
    // Without a measured value, limits are scaled by what was asked for and results by what is
    // applied: asking for 3 V where 2.5 V is chosen gives 3 and 2.5.
    interval.getRequestScale() = asked;
    interval.getResultScale() = value;
  }
  const auto position = std::ranges::find(frontEnd->excitation->allowed, chosen);
  // Counted from 1 in the device's full list, not in the reduced one, so that rules don't shift
  // the key: the third entry gives 3.
  channel->getTerminalSubExpert()->rangeKey = 1 + (position - frontEnd->excitation->allowed.begin());
}

tAIExcitationSubExpert::tAllowed tAIExcitationSubExpert::collectAllowed(u32 usage, Status& status) const {
  const auto& caps = *frontEnd->excitation;
  tAllowed allowed(caps.allowed.begin(), caps.allowed.end());
  if (caps.rules.empty()) return allowed;
  tPXIe_QV_AITerminalSubExpert& terminal = *channel->getTerminalSubExpert();
  // The kind of a rule is an index into this array; a rule whose key equals the entry there takes
  // one excitation off the list.
  const u32 keys[] = {terminal.getChannelRecord()->hardware, terminal.getChannelRecord()->paired, usage,
                      terminal.getTerminalConfigIndex(status), channel->getAccessoryId(status)};  // as eKind
  for (const tExcitationRule& rule : caps.rules)
    if (rule.key == keys[rule.kind]) std::erase(allowed, rule.removes);
  return allowed;
}

f64 tAIExcitationSubExpert::choose(const tAllowed& allowed, f64 wanted, Status& status) {
  // Any kind but voltage counts as amperes at first, and the next test lets only current through.
  const i32 unit = kind.desired == value::voltage ? unit::volts : unit::amperes;
  if (unit == unit::amperes && kind.desired != value::current) {
    raise(status, {code::internalInconsistency, kSource, 160});
    return 0;
  }
  if (source.desired == value::internal) return chooseInternal(allowed, wanted, unit, status);
  // An external value is taken as asked for, without a comparison to the module's limits.
  if (source.desired == value::external && holds(allowed, &excitation::external)) {
    chosen = &excitation::external;
    return wanted;
  }
  // A source of none passes only if the device allows it; chosen is at none already.
  if (source.desired != value::none || !holds(allowed, &excitation::none)) reportSource(allowed, status);
  return 0;
}

f64 tAIExcitationSubExpert::chooseInternal(const tAllowed& allowed, f64 wanted, i32 unit, Status& status) {
  const auto& caps = *frontEnd->excitation;
  const bool mayBeNone = holds(allowed, &excitation::none);
  tAllowed produced;  // ascending
  std::ranges::copy_if(allowed, std::back_inserter(produced),
                       [=](tExcitation e) { return e->kind == kProduced && e->value.unit == unit; });
  std::ranges::sort(produced, {}, valueOfExcitation);
  if (produced.empty() && !(mayBeNone && allowed.size() == 1)) {
    std::vector<i32> kinds;
    for (tExcitation e : allowed)
      if (e->kind == kProduced) kinds.push_back(e->value.unit == unit::volts ? value::voltage : value::current);
    raiseNotAllowed(status, 547, kind, kinds);
    return 0;
  }
  const auto refuse = [&] {
    std::vector<f64> values;
    if (mayBeNone) values.push_back(0);
    for (tExcitation e : produced) values.push_back(valueOfExcitation(e));
    raiseNotAllowed(status, 578, requestedValue, values);
    return 0.0;
  };

  if (std::abs(wanted) < kTolerance) return mayBeNone ? 0 : refuse();

  const tExcitation limit = unit == unit::volts ? caps.voltageLimit : caps.currentLimit;
  const f64 maximum = limit->kind ? valueOfExcitation(limit) : std::numeric_limits<f64>::infinity();
  // Written as a negation so that NaN is refused too.
  if (!(wanted >= 0 && wanted < maximum + kTolerance)) return refuse();

  // From here on, a kind of 0 in chosen means that nothing has been picked yet.
  chosen = &excitation::unset;
  const tExcitation roundUpFrom = caps.roundUpFrom;
  // In this step only currents round up: from zero on, from a given value on, or not at all if
  // unset. With 0.0002 and 0.001 A produced, 0.0005 A becomes 0.001 A.
  if (unit == unit::amperes && roundUpFrom != &excitation::unset &&
      (roundUpFrom == &excitation::zero || wanted > valueOfExcitation(roundUpFrom) - kTolerance)) {
    const auto next =
        std::ranges::find_if(produced, [=](tExcitation e) { return valueOfExcitation(e) > wanted - kTolerance; });
    if (next != produced.end()) chosen = *next;
  }
  f64 value = valueOfExcitation(chosen);
  chooseExcitationValue(value, requestedValue.desired, chosen, unit, status);
  if (chosen->kind != 0) return value;
  // Otherwise round down to the greatest value not above the request: of 2.5, 3.3 and 10 V, 5 V
  // gets 3.3 V. A request of 2 V lies below them all and is refused.
  const auto above =
      std::ranges::find_if(produced, [=](tExcitation e) { return valueOfExcitation(e) >= wanted + kTolerance; });
  if (above == produced.begin()) return refuse();
  chosen = *std::prev(above);
  return valueOfExcitation(chosen);
}

void tAIExcitationSubExpert::reportSource(const tAllowed& allowed, Status& status) const {
  std::vector<i32> sources;
  for (tExcitation e : allowed) {
    // The entry for no excitation counts as internal too, since chooseInternal accepts a request
    // of zero there. Duplicates are removed when the error is raised.
    sources.push_back(e == &excitation::external ? value::external : value::internal);
    if (e == &excitation::none) sources.push_back(value::none);
  }
  raiseNotAllowed(status, 507, source, sources);
}
}  // namespace nOSTRAX100
