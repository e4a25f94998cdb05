#pragma once
// Ranges of the Corvik family.
#include "ranges/table.h"

extern const tRangeTable initCorvikDeviceAttributeRanges, initCorvikTimingAttributeRanges,
    initCorvikChannelAttributeRanges, initCorvikChannel258AttributeRanges, initCorvikTempSensorChannelAttributeRanges,
    initCorvikTempSensorARIAttributeRanges;
