#pragma once
// Ranges of the Corvik family.
#include "qxmiorlp/frontEndCaps.h"
#include "ranges/table.h"

namespace nOSTRALP100 {
inline constexpr tRange kThermocoupleRange[] = {{plusMinus(80, -3, unit::volts), 0}},
                        kColdJunctionRange[] = {{{{0, 0, unit::volts}, {1024, -3, unit::volts}}, 0}};
}  // namespace nOSTRALP100

extern const tRangeTable initCorvikDeviceAttributeRanges, initCorvikTimingAttributeRanges,
    initCorvikChannelAttributeRanges, initCorvikChannel258AttributeRanges, initCorvikTempSensorChannelAttributeRanges,
    initCorvikTempSensorARIAttributeRanges;
