#pragma once
// Ranges of the Sarnix family.
#include "ranges/table.h"

extern const tRangeTable initAORefactorDeviceAttributeRanges, initAORefactorTimingAttributeRanges,
    initAORefactorChannelAttributeRanges;
