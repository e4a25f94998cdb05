#pragma once
// A front end that measures wrongly, and the constants that take its error away.
#include <cmath>

#include "platform/types.h"

struct tFrontEndError {
  f64 gain = 0.02, offset = 0.015;  // volts
  u32 getGainWord(f64 unity = 0x1p23) const { return static_cast<u32>(std::lround(unity / (1 + gain))); }
  i32 getOffsetWord(f64 voltsPerCode) const {
    return static_cast<i32>(std::lround(-offset / (1 + gain) / voltsPerCode));
  }
  f64 of(f64 volts) const { return volts * (1 + gain) + offset; }
};
