#pragma once
// Ranges of the Mezzik family.
#include "ranges/table.h"

extern const tRangeTable initMezzikDeviceAttributeRanges, initMezzikTimingAttributeRanges,
    initMezzikChannelAttributeRanges;
