/*
 * Decides which ranges of a front end remain under a channel's settings, finds the entry of an
 * interval with its codes, and checks wire counts. constrain starts with a pointer to every range
 * and lets the rules remove some, one after the other; the kind of a rule picks a test and an
 * action from kRuleKinds. The pointers lead into the caller's range list, which must outlive them.
 * A status that is fatal on entry yields an empty, null or false result.
 */
#include "qxmiorlp/frontEndCaps.h"

#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/strings.h"

namespace nOSTRALP100 {
namespace {
using Rule = const tConstraintRule&;
using State = const tConstraintState&;
bool hardware(Rule rule, State state) { return rule.match == state.hardware; }
bool paired(Rule rule, State state) { return rule.match == state.paired; }
bool terminal(Rule rule, State state) { return rule.match == state.terminal; }
bool hardwareAndTerminal(Rule rule, State state) { return hardware(rule, state) && rule.matchB == state.terminal; }
bool pairedAndTerminal(Rule rule, State state) { return paired(rule, state) && rule.matchB == state.terminal; }
bool usage(Rule rule, State state) { return rule.match == state.usage; }
bool selector(Rule rule, State state) { return rule.match == state.selector; }
bool excitation(Rule rule, State state) { return rule.match == state.excitation; }
// A nonzero flag counts as 1, so a rule can only ask for 0 or 1: flag 4 fits match 1, not match 4.
bool flag(Rule rule, State state) { return rule.match == (state.flag != 0); }
bool hardwareAndName(Rule rule, State state) {
  return hardware(rule, state) && nQXVDXS100::compareFolded(rule.name, state.name) == 0;
}
bool accessory(Rule rule, State state) { return rule.match == state.accessory; }

enum eAction { exclude, require };
// Indexed by the number of the eRule, so both lists must keep one order: hardwareExcludes is 0 and
// hardwareRequires 5, and both rows use the same test.
constexpr struct {
  bool (*matches)(Rule, State);
  eAction action;
} kRuleKinds[] = {
    // by eRule
    {hardware, exclude},
    {paired, exclude},
    {terminal, exclude},
    {hardwareAndTerminal, exclude},
    {pairedAndTerminal, exclude},
    {hardware, require},
    {paired, require},
    {terminal, require},
    {hardwareAndTerminal, require},
    {pairedAndTerminal, require},
    {usage, exclude},
    {selector, exclude},
    {excitation, exclude},
    {flag, exclude},
    {hardwareAndName, require},
    {accessory, exclude},
};
}  // namespace

std::vector<const tRange*> constrain(list<tRange> ranges, list<tConstraintRule> rules, const tConstraintState& state,
                                     Status& status) {
  std::vector<const tRange*> allowed;
  if (status.isFatal()) return allowed;
  for (const tRange& range : ranges) allowed.push_back(&range);
  for (const tConstraintRule& rule : rules) {
    const auto& [matches, action] = kRuleKinds[static_cast<size_t>(rule.kind)];
    // A rule's default name is a view without data; it is reported before the comparison, and the
    // remaining rules still apply.
    if (matches == hardwareAndName && (!rule.name.data() || !state.name.data())) {
      raise(status, {code::internalInconsistency, "tFrontEndIntervalConstraintAlgorithm", 274});
      continue;
    }
    if (!matches(rule, state)) continue;
    const tRange* target = &ranges[rule.target];
    // With target 1 of three ranges, exclude leaves 0 and 2, require leaves 1. Two matching
    // requirements with different targets leave nothing.
    std::erase_if(allowed, [=](const tRange* range) { return (range == target) == (action == exclude); });
  }
  return allowed;
}

const tRange* findIntervalCodes(list<tRange> ranges, const tInterval& interval, Status& status) {
  for (const tRange& range : ranges) {
    if (status.isFatal()) return nullptr;
    if (isEqual(range.interval, interval, status)) return &range;
  }
  raise(status, {code::internalInconsistency, "tFrontEndIntervalCaps"});
  return nullptr;
}

bool tResistanceCaps::isSupported(u32 wires, u32 usage, Status& status) const {
  if (status.isFatal()) return false;
  constexpr u32 resistanceThermometer = 7;
  // Bit n stands for n wires: mask 28 (binary 11100) accepts 2, 3 and 4. The test for less than 5
  // also keeps the shift in range.
  if (wires < 5 && usage == usage::resistance) return maskA >> wires & 1;
  if (wires < 5 && usage == resistanceThermometer) return maskB >> wires & 1;
  raise(status, {code::selectorOutOfRange, "tAIResistanceCaps"});
  return false;
}
}  // namespace nOSTRALP100
