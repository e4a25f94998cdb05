#include "platform/module/isolatedInputs.h"

#include <algorithm>

#include "platform/module/storage.h"

namespace modules {
namespace {
// Position of a range +-1, 2 or 5 times a power of ten, counted from +-0.1
u32 rangeIndex(tConstant::tLimit low, tConstant::tLimit high) {
  for (tConstant::tLimit* limit : {&low, &high}) {
    for (; limit->mantissa != 0 && limit->mantissa % 10 == 0; limit->mantissa /= 10) ++limit->exponent;
  }
  constexpr i32 digits[] = {1, 2, 5};
  const auto digit = std::ranges::find(digits, high.mantissa);
  if (digit == std::end(digits) || low.mantissa != -*digit || low.exponent != high.exponent || high.exponent < -1) {
    return ~0u;
  }
  return static_cast<u32>(3 * (high.exponent + 1) + (digit - digits));
}
}  // namespace

u32 isolated::placeOf(const tConstant& constant) {
  const auto [kind, selector, channel, mode] =
      std::tuple(constant.kind, constant.selector, constant.channel, constant.mode);
  struct tLayout {  // of one subsystem: polynomials by mode, then a pair for each range
    u32 start, channels, stride, polynomials, firstRange, ranges;
  };
  constexpr tLayout layouts[] = {{64, 8, 136, 4, 0, 7}, {1152, 4, 52, 1, 3, 4}};
  if (selector < 1 || selector > std::size(layouts)) return noPlace;
  const tLayout& layout = layouts[selector - 1];
  if (channel >= layout.channels || mode > layout.polynomials) return noPlace;
  const u32 start = layout.start + layout.stride * channel;
  constexpr u32 polynomialSize = 20;
  if (mode > 0) {
    if (kind < storage::linearityC3 || kind > storage::linearityOrder) return noPlace;
    return start + polynomialSize * (mode - 1) + 4 * (storage::linearityOrder - kind);
  }
  const u32 range = rangeIndex(constant.low, constant.high) - layout.firstRange;
  if (range >= layout.ranges) return noPlace;
  const u32 place = placeInPair(kind);
  if (place == noPlace) return noPlace;
  return start + polynomialSize * layout.polynomials + 8 * range + place;
}
}  // namespace modules
