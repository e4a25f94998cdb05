#pragma once
// Ranges of the R573 and R574: inputs, outputs and the internal stream.
#include "ranges/table.h"

extern const tRangeTable initR573AIDeviceAttributeRanges, initR573AITimingAttributeRanges,
    initR573AIChannelAttributeRanges, initR573AODeviceAttributeRanges, initR573AOResamplingDeviceAttributeRanges,
    initR573AOTimingAttributeRanges, initR573AOChannelAttributeRanges, initR573AOFuncGenChannelAttributeRanges,
    initR573InternalDeviceAttributeRanges, initR573InternalTimingAttributeRanges,
    initR573InternalChannelAttributeRanges;
