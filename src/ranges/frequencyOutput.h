#pragma once
// Ranges of the frequency output of the timing chip.
#include "ranges/table.h"

extern const tRangeTable initTOLK3FREQOUTChannelAttributeRanges, initTOLK3FREQOUTShortTimingAttributeRanges,
    initTOLK3FREQOUTTimingAttributeRanges;
