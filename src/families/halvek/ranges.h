/*
 * Holds the voltage ranges that the range tables, the device record and the channels share.
 */
#pragma once
// Ranges of the Halvek family.
#include "qxmiorlp/frontEndCaps.h"
#include "ranges/table.h"

namespace nOSTRALP100 {
// The second number is a code, not the position: 10 V has code 3 but index 2. Keep the widest
// range last, because the device record reads its limits from index 3.
inline constexpr tRange kHalvekRanges[] = {{plusMinus(100, -3, unit::volts), 0},
                                           {plusMinus(1, 0, unit::volts), 1},
                                           {plusMinus(10, 0, unit::volts), 3},
                                           {plusMinus(15, 0, unit::volts), 2}};
}  // namespace nOSTRALP100

extern const tRangeTable initHalvekDeviceAttributeRanges, initHalvekTimingAttributeRanges,
    initHalvekChannelAttributeRanges, initHalvekChannelIndex0To31AttributeRanges,
    initHalvekChannelIndex32To39AttributeRanges, initHalvekChannelIndex40UpAttributeRanges;
