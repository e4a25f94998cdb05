#pragma once
// Ranges of the Vondra family.
#include "qxmiorlp/frontEndCaps.h"
#include "ranges/table.h"

namespace nOSTRALP100 {
inline constexpr tCurrentCaps kVondraCurrent{.shunt = 50, .maximum = 0.02, .minimum = -0.02};  // of a terminal block
}

extern const tRangeTable initVondraDeviceAttributeRanges, initVondraTimingAttributeRanges,
    initVondraChannelAttributeRanges, initVondraTBR812CChanARIAttributeRanges;
