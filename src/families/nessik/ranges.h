#pragma once
// Ranges of the Nessik family.
#include "ranges/table.h"

extern const tRangeTable initNessikDeviceAttributeRanges, initNessikTimingAttributeRanges,
    initNessikChannelAttributeRanges, initNessikR594ChannelAttributeRanges, initNessikR595ChannelAttributeRanges,
    initR594SensorChanARIAttributeRanges;
