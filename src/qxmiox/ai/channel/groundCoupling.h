#pragma once
// Bridge inputs can measure the module's ground. The user asks for it by the coupling of a channel or by its source;
// the other setting follows. Both at once must not contradict each other.
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
void settleGroundCoupling(tAttribute<i32>& coupling, tAttribute<Name>& source, Status& status);
}
