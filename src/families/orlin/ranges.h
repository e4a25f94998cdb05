#pragma once
// Ranges of the Orlin family.
#include "ranges/table.h"

inline constexpr f64 kR845Rate = 25600, kR846Rate = 102400;  // highest, samples a second

extern const tRangeTable initOrlinDeviceAttributeRanges, initDSATimingAttributeRanges, initR845DSATimingAttributeRanges,
    initR846DSATimingAttributeRanges, initOrlinChannelAttributeRanges;
