#pragma once
// Ranges of the Yurek family.
#include "ranges/table.h"

extern const tRangeTable initYurekDeviceAttributeRanges, initYurekTimingAttributeRanges,
    initYurekChannelAttributeRanges;
