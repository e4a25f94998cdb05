#pragma once
// Ranges of the Tesk family.
#include "ranges/table.h"

extern const tRangeTable initTeskDeviceAttributeRanges, initTeskTimingAttributeRanges, initTeskChannelAttributeRanges,
    initTeskSensorChanARIAttributeRanges;
