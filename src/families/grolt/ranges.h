#pragma once
// Ranges of the Grolt family.
#include "ranges/table.h"

extern const tRangeTable initGroltDeviceAttributeRanges, initGroltTimingAttributeRanges,
    initGroltChannelAttributeRanges, initGroltSensorChanARIAttributeRanges;
