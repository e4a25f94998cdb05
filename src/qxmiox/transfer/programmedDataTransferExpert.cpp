#include "qxmiox/transfer/programmedDataTransferExpert.h"

#include <cmath>

namespace nOSTRAX100 {
u32 getWaitModeIndex(i32 mode, const tError& place, Status& status) {
  constexpr i32 kModes[] = {value::chipWait, value::poll, value::yield, value::bufferWait};
  const auto found = std::find(std::begin(kModes), std::end(kModes), mode);
  if (found != std::end(kModes)) return static_cast<u32>(found - kModes);
  raise(status, place);
  return 0;
}

Time128 toTime128(f64 seconds) {
  if (!(seconds < 0x1p63)) return {~u64{0}, std::numeric_limits<i64>::max()};
  const f64 whole = std::floor(seconds);
  return {static_cast<u64>(std::ldexp(seconds - whole, 64)), static_cast<i64>(whole)};
}
}  // namespace nOSTRAX100
