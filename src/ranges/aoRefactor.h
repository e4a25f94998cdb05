#pragma once
// Ranges of the R838 outputs.
#include "ranges/table.h"

extern const tRangeTable initAORefactorDeviceAttributeRanges, initAORefactorTimingAttributeRanges,
    initAORefactorChannelAttributeRanges;
