#pragma once
// The route starts at this terminal in place of the one that the user named.
#include "qxmiox/routes/inputRouteExpert.h"

namespace nOSTRAX100 {
inline void replaceSource(tInputRouteExpert& route, std::u16string_view terminal, Status& status) {
  if (route.source.setValue(Name(terminal), status)) route.source.verified = 0;  // not routed yet
}
}  // namespace nOSTRAX100
