#pragma once
// Numbers as the experts treat them: optional doubles and saturating conversions.
#include <optional>

#include "foundation/numbers.h"

namespace nOSTRAX100 {
using f64k = std::optional<f64>;
struct tF64kInterval {
  f64k minimum, maximum;
};

inline f64 getValue(const f64k& number, Status& status) {
  if (status.isFatal()) return 0;
  if (!number) raise(status, {code::noValue, "f64k", 53});
  return number.value_or(0);
}

inline u32 saturate(f64 value) {  // toward zero
  if (!(value > 0)) return 0;
  return value >= 4294967295.0 ? 0xFFFFFFFF : static_cast<u32>(value);
}
}  // namespace nOSTRAX100
