/*
 * Holds the limits that both the attribute tables and the device records read, so the two stay in
 * step.
 */
#pragma once
// Ranges of the Lumik family.
#include "qxmiorlp/frontEndCaps.h"
#include "ranges/table.h"

namespace nOSTRALP100 {
inline constexpr tRange kVoltageRanges[] = {{plusMinus(100, -3, unit::volts), 0}, {plusMinus(10, 0, unit::volts), 1}},
                        kHighVoltageRanges[] = {{plusMinus(42, 0, unit::volts), 0}};
inline constexpr tCurrentCaps kLumikCurrent{.shunt = 5, .maximum = 0.02, .minimum = -0.02};  // of a terminal block
// The union of the buffered and single-point designs, without the pass-through 0.
inline constexpr double kLumikCutoffs[] = {2, 20, 100, 200, 500, 1000, 2000, 3000};  // of the digital filters, Hz
}  // namespace nOSTRALP100

extern const tRangeTable initLumikDeviceAttributeRanges, initLumikTimingAttributeRanges,
    initLumikSlowTimingAttributeRanges, initLumikFastTimingAttributeRanges, initLumikChannelAttributeRanges,
    initLumikVoltageOrCurrentAttributeRanges, initLumikHighVoltageAttributeRanges,
    initLumikTempSensorChannelAttributeRanges, initLumikICTempSensorARIAttributeRanges,
    initLumikTBR814CChanARIAttributeRanges;
