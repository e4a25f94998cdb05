#pragma once
// Ranges of the Orlin family.
#include "ranges/table.h"

extern const tRangeTable initOrlinDeviceAttributeRanges, initDSATimingAttributeRanges, initR845DSATimingAttributeRanges,
    initR846DSATimingAttributeRanges, initOrlinChannelAttributeRanges;
