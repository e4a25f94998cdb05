/*
 * Lists the voltage and charge ranges as number, power of ten and unit, with 500 and -3 for half a
 * volt. The codes start again at 0 for charge, so a code alone does not identify a range.
 */
#pragma once
// Ranges of the Nessik family.
#include "qxmiorlp/frontEndCaps.h"
#include "ranges/table.h"

namespace nOSTRALP100 {
// The first four are those of voltages.
inline constexpr tRange kNessikRanges[] = {
    {plusMinus(500, -3, unit::volts), 0},   {plusMinus(1, 0, unit::volts), 1},
    {plusMinus(5, 0, unit::volts), 2},      {plusMinus(10, 0, unit::volts), 3},
    {plusMinus(1, -9, unit::coulombs), 0},  {plusMinus(2, -9, unit::coulombs), 1},
    {plusMinus(10, -9, unit::coulombs), 2}, {plusMinus(20, -9, unit::coulombs), 3}};
}  // namespace nOSTRALP100

// Declaring the tables extern first gives them external linkage, which constexpr alone would not.
extern const tRangeTable initNessikDeviceAttributeRanges, initNessikTimingAttributeRanges,
    initNessikChannelAttributeRanges, initNessikR594ChannelAttributeRanges, initNessikR595ChannelAttributeRanges,
    initR594SensorChanARIAttributeRanges;
