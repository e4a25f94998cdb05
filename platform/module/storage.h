#pragma once
// Calibration constants that a message asks for by name.
#include "platform/names.h"

namespace modules {
struct tConstant {
  u32 kind = 0, selector = 0, channel = 0;
  struct tLimit {
    i32 mantissa = 0;
    i16 exponent = 0;
    u16 unit = 0;
  } low, high;  // of the range
  u32 mode = 0, size = 0;
};
static_assert(sizeof(tConstant) == 36);
inline constexpr u32 noPlace = ~0u;
constexpr u32 placeInPair(u32 kind) {  // of gain and offset
  return kind == storage::linearityC1OrGain ? 0 : kind == storage::linearityC0OrOffset ? 4 : noPlace;
}
}  // namespace modules
