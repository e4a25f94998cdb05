/*
 * Holds the resistance range and the highest resistance, which the range tables and the device
 * record share.
 */
#pragma once
// Ranges of the Tesk family.
#include "qxmiorlp/frontEndCaps.h"
#include "ranges/table.h"

namespace nOSTRALP100 {
// 412500 thousandths are 412.5 ohms to both sides, a span of 825, the figure in the calibrator's
// ohmsPerCode. The 400 ohms offered below stay inside it.
inline constexpr tRange kResistanceRanges[] = {{plusMinus(412500, -3, unit::ohms), 0}};
inline constexpr double kHighestResistance = 400;  // ohms
}  // namespace nOSTRALP100

extern const tRangeTable initTeskDeviceAttributeRanges, initTeskTimingAttributeRanges, initTeskChannelAttributeRanges,
    initTeskSensorChanARIAttributeRanges;
