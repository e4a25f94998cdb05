#pragma once
// Ranges of the Sarnix family.
#include "ranges/table.h"

inline constexpr f64 kHighestVoltage = 16;  // of the outputs, both ways

extern const tRangeTable initAORefactorDeviceAttributeRanges, initAORefactorTimingAttributeRanges,
    initAORefactorChannelAttributeRanges;
