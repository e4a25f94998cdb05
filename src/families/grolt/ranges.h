#pragma once
// Ranges of the Grolt family.
#include "ranges/table.h"

namespace nOSTRALP100 {
inline constexpr double kGroltCutoffs[] = {100, 200, 500, 1000, 2000};  // of the digital filters, Hz
}  // namespace nOSTRALP100

extern const tRangeTable initGroltDeviceAttributeRanges, initGroltTimingAttributeRanges,
    initGroltChannelAttributeRanges, initGroltSensorChanARIAttributeRanges;
