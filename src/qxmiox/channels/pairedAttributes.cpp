/*
 * Keeps two settings in step through two parallel tables, in which values at the same index belong
 * together. Two set values are compared, a single one decides the other, and with none set both
 * are written.
 */
#include "qxmiox/channels/pairedAttributes.h"

#include "foundation/reportItems.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "expertToolbox";
constexpr i32 kUnderflow[] = {14615, 14616}, kOverflow[] = {15862, 15863};

void follow(tAttribute<i32>& leader, const i32 (&from)[2], tAttribute<i32>& follower, const i32 (&to)[2], u32 line,
            Status& status) {
  const i32 given = read(leader, status);
  // The comparison supplies the index: an overflow of 15863 equals from[1], which gives 1, so
  // underflow becomes 14616.
  if (given == from[0] || given == from[1]) return void(follower.setValue(to[given == from[1]], status));
  raise(status, {code::internalInconsistency, kSource, line});
}
}  // namespace

void reportConflictingAttributes(bool preferFirst, tAttribute<i32>& underflow, tAttribute<i32>& overflow,
                                 Status& status) {
  if (status.isFatal()) return;
  if (isSet(underflow) && isSet(overflow)) {
    const i32 first = read(underflow, status), second = read(overflow, status);
    const bool isKnown = first == kUnderflow[0] || first == kUnderflow[1];
    // Underflow 14615 has index 0 and calls for 15862, so an overflow of 15863 is a conflict. An
    // underflow outside the table returns without an error.
    if (!isKnown || second == kOverflow[first == kUnderflow[1]]) return;
    return raise(status, {code::underflowOverflowConflict, kSource, 39}, conflictItems(overflow.id, second),
                 conflictItems(underflow.id, first));
  }
  if (isSet(underflow)) return follow(underflow, kUnderflow, overflow, kOverflow, 54, status);
  if (isSet(overflow)) return follow(overflow, kOverflow, underflow, kUnderflow, 69, status);
  // The negation is the index: true gives 0 and thus 14615 with 15862.
  underflow.setValue(kUnderflow[!preferFirst], status);
  overflow.setValue(kOverflow[!preferFirst], status);
}
}  // namespace nOSTRAX100
