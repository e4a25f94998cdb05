#pragma once
// What a device does on underflow (14615, 14616) decides what it does on overflow (15862, 15863), and the other way
// round. The behaviour that the user left open follows the other one; both open: the first or the second pair.
#include "platform/qxvdxfu/attributes.h"

namespace nOSTRAX100 {
void reportConflictingAttributes(bool preferFirst, nQXMEL200::tAttribute<i32>& underflow,
                                 nQXMEL200::tAttribute<i32>& overflow, Status& status);
}  // namespace nOSTRAX100
