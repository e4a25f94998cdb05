#pragma once
// Ranges of the Halvek family.
#include "ranges/table.h"

extern const tRangeTable initHalvekDeviceAttributeRanges, initHalvekTimingAttributeRanges,
    initHalvekChannelAttributeRanges, initHalvekChannelIndex0To31AttributeRanges,
    initHalvekChannelIndex32To39AttributeRanges, initHalvekChannelIndex40UpAttributeRanges;
