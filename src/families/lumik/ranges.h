#pragma once
// Ranges of the Lumik family.
#include "ranges/table.h"

extern const tRangeTable initLumikDeviceAttributeRanges, initLumikTimingAttributeRanges,
    initLumikChannelAttributeRanges, initLumikR814ChannelAttributeRanges, initLumikR815ChannelAttributeRanges,
    initLumikR816ChannelAttributeRanges, initLumikR817ChannelAttributeRanges, initLumikTempSensorChannelAttributeRanges,
    initLumikICTempSensorARIAttributeRanges, initLumikTBR814CChanARIAttributeRanges, initLumikR814TimingAttributeRanges,
    initLumikR815TimingAttributeRanges, initLumikR816TimingAttributeRanges, initLumikR817TimingAttributeRanges;
