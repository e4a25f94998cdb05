#pragma once
// Ranges of the Zaphel family: outputs and the calibration path.
#include "ranges/table.h"

extern const tRangeTable initZaphelAODeviceAttributeRanges, initZaphelAOTimingAttributeRanges,
    initZaphelAOChannelAttributeRanges, initZaphelCalAIDeviceAttributeRanges, initZaphelCalAITimingAttributeRanges,
    initZaphelCalAIChannelAttributeRanges;
