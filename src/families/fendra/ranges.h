#pragma once
// Ranges of the Fendra family and its raw internal stream.
#include "ranges/table.h"

extern const tRangeTable initFendraDeviceAttributeRanges, initFendraTimingAttributeRanges,
    initFendraChannelAttributeRanges, initFendraRawInternalDeviceAttributeRanges,
    initFendraRawInternalTimingAttributeRanges, initFendraRawInternalChannelAttributeRanges;
