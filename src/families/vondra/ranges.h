#pragma once
// Ranges of the Vondra family.
#include "ranges/table.h"

extern const tRangeTable initVondraDeviceAttributeRanges, initVondraTimingAttributeRanges,
    initVondraChannelAttributeRanges, initVondraTBR812CChanARIAttributeRanges;
