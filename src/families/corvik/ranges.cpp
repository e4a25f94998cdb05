#include "families/corvik/ranges.h"

#include "ranges/limits.h"
#include "ranges/sensor.h"
#include "ranges/shared.h"

using namespace ranges;
using namespace nOSTRALP100;

constexpr tRow corvikDevice[] = {
    {8903, oneOf<0u>}, {inputOnboardBufferSize, 4095ul, between(0ul, 4095ul)},
    {8985, flag},      {10902, flag},
    {10903, names},    {10904, flag},
    {10905, names},
};
constexpr tRangeTable initCorvikDeviceAttributeRanges{{inputDevice, corvikDevice}};

constexpr tRow corvikTiming[] = {
    {sampleClockRate, 90.0, between(DBL_MIN, 90.000009000001)},
    {pauseTriggerType, none, oneOf<digitalLevel, none>},
    {referenceTriggerType, none, oneOf<digitalEdge, none>},
    {maximumSampleClockRate, 90.0, any},
};
constexpr tRangeTable initCorvikTimingAttributeRanges{{sampleLevelTiming, analogTriggerTiming, corvikTiming}};

constexpr tRow corvikChannel[] = {
    {inputResolution, oneOf<24.0>},
    {inputTransferCondition, oneOf<10241, 10237>},
    {inputSource, oneOfNames(noInternalInputs)},
    {rawSampleWidth, oneOf<32u>},
    {converterMode, automatic, oneOf<longestConversion, shortestConversion, automatic, custom>},
    {converterEntry, 1u, between(1u, 7u)},
    {autoZeroChannel, u""},
    {12358, flag},
};
constexpr tRow voltageChannel[] = {
    {inputMeasurementType, oneOf<voltage, thermocouple>},
    {inputTerminalConfiguration, oneOf<differential>},
    {inputMaximum, highest<kThermocoupleRange>, any},
    {inputMinimum, lowest<kThermocoupleRange>, any},
    {coldJunctionSensorType, oneOf<10442>},
    {rangeInitializerClass, u""},
};
constexpr auto thermocoupleChannel = join(voltageChannel, listedLimits<kThermocoupleRange>);
constexpr tRow ordinaryChannel[] = {
    {coldJunctionChannel, u"_cjtemp0"},
    {coldJunctionCapability, oneOf<11458>},
    {detectionEnable, 1u},
    {12692, oneOf<0u>},
    guarded({autoZeroMode, everySample, oneOf<none, once, everySample>}),
};
constexpr tRangeTable initCorvikChannelAttributeRanges{
    {sampleLevelChannel, corvikChannel, thermocoupleChannel, ordinaryChannel}};

constexpr tRow channel258[] = {
    {coldJunctionChannel, u""}, {coldJunctionCapability, oneOf<11456>}, {detectionEnable, oneOf<0u>},
    {autoZeroReference, u""},   guarded({autoZeroMode, oneOf<none>}),
};
constexpr tRangeTable initCorvikChannel258AttributeRanges{
    {sampleLevelChannel, corvikChannel, thermocoupleChannel, channel258}};

constexpr tRow temperatureChannel[] = {
    {inputMeasurementType, oneOf<voltage, builtInThermometer, thermistor>},
    {inputTerminalConfiguration, oneOf<referencedSingleEnded>},
    {inputMaximum, 1.0, any},
    {inputMinimum, 0.0, any},
    {coldJunctionSensorType, oneOf<10444>},
    {coldJunctionChannel, u""},
    {rangeInitializerClass, u"nOSTRAX100::nCorvikTempSensor::tSensorChannelARI"},
    {coldJunctionCapability, oneOf<11456>},
    {detectionEnable, oneOf<0u>},
    {autoZeroReference, u""},
    guarded({autoZeroMode, oneOf<none>}),
};
constexpr tRangeTable initCorvikTempSensorChannelAttributeRanges{
    {sampleLevelChannel, corvikChannel, listedLimits<kColdJunctionRange>, temperatureChannel}};

constexpr tRow temperatureSensor[] = {
    {4193, to12Digits<40000.0>},
    {inputMaximum, 100.0, any},
    {inputMinimum, 0.0, any},
    {excitationSource, oneOf<external>},
    {excitationValue, to12Digits<2.048>},
    {excitationKind, oneOf<voltage>},
    {resistanceConfiguration, oneOf<3>},
    {excitationActualValue, to12Digits<2.048>},
};
constexpr tRangeTable initCorvikTempSensorARIAttributeRanges{{temperatureSensor}};
static const auto temperatureSensorClass = registered<tSensorRanges<initCorvikTempSensorARIAttributeRanges>>(
    "nOSTRAX100::nCorvikTempSensor::tSensorChannelARI");
