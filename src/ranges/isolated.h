#pragma once
// Ranges of inputs that are isolated from each other.
#include "qxmiorlp/record.h"
#include "ranges/limits.h"
#include "ranges/shared.h"

namespace ranges {
inline constexpr auto isolatedSources = namesOf<nOSTRALP100::kIsolatedTerminals>;
inline constexpr tRow isolatedInput[] = {
    {inputMeasurementType, voltage,
     oneOf<current, resistance, strainGauge, builtInThermometer, resistanceThermometer, thermistor, thermocouple,
           voltage, voltageWithExcitation>},
    {inputTerminalConfiguration, oneOf<differential>},
    {autoZeroMode, oneOf<none>},
    {inputResolution, oneOf<16.0>},
    {inputMaximum, 10.0, any},
    {inputMinimum, -10.0, any},
    {lowpassEnable, 0u, oneOf<1u, 0u>},
    {inputTransferCondition, oneOf<10241>},
    {rangeInitializerClass, u""},
    {inputSource, oneOfNames(isolatedSources)},
    {rawSampleWidth, oneOf<16u>},
    {12358, oneOf<0u>},
    {12692, oneOf<0u>},
};
inline constexpr auto isolatedChannel =
    join(sampleLevelChannel, isolatedInput, listedLimits<nOSTRALP100::kIsolatedRanges>);
}  // namespace ranges
