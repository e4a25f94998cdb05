/*
 * Lists default and permitted values for the attributes of device, timing and channel of the
 * resistance family, and for a sensor channel. Each table joins row lists, some of them shared
 * with other families. The experts hand the tables on or apply them to their attribute map. The
 * sensor table is reached by its registered class name instead.
 */
#include "families/tesk/ranges.h"

#include "ranges/limits.h"
#include "ranges/sensor.h"
#include "ranges/shared.h"

using namespace ranges;
using namespace nOSTRALP100;

constexpr tRow teskDevice[] = {
    {8903, oneOf<0u>},
    {inputOnboardBufferSize, 4095ul, between(0ul, 4095ul)},
    {8985, flag},
};
constexpr tRangeTable initTeskDeviceAttributeRanges{{inputDevice, teskDevice}};

// Pause and reference triggers are digital or none, which agrees with the channel expert's empty
// trigger description. DBL_MIN as lower bound keeps a rate of zero out.
constexpr tRow teskTiming[] = {
    {sampleClockRate, 100.0, between(DBL_MIN, 100.0)},
    {pauseTriggerType, none, oneOf<digitalLevel, none>},
    {referenceTriggerType, none, oneOf<digitalEdge, none>},
    {maximumSampleClockRate, 100.0, any},
};
constexpr tRangeTable initTeskTimingAttributeRanges{{sampleLevelTiming, analogTriggerTiming, teskTiming}};

// A row with a single permitted value leaves the user no choice: the current is 0.0009 A from the
// module itself. Only wiring, converter mode and a few others are open. The limit for
// converterEntry, 9, equals the number of modes in the device record.
constexpr tRow teskChannel[] = {
    {inputMeasurementType, resistanceThermometer, oneOf<resistance, resistanceThermometer>},
    {inputTerminalConfiguration, oneOf<differential>},
    {inputResolution, oneOf<24.0>},
    {inputMaximum, kHighestResistance, any},
    {inputMinimum, 0.0, any},
    {excitationSource, oneOf<internal>},
    {excitationValue, oneOf<0.0009>},
    {excitationKind, oneOf<current>},
    {excitationCoupling, oneOf<dc>},
    {excitedMeasurement, oneOf<0u>},
    {inputRangeHigh, kHighestResistance, orNextAboveIn(upperEnds<kResistanceRanges>)},
    {inputRangeLow, 0.0, orNextBelowIn(lowerEnds<kResistanceRanges>)},
    {resistanceConfiguration, oneOf<2, 3, 4>},
    {excitationActualValue, 0.0, any},
    {inputTransferCondition, oneOf<10241, 10237>},
    {rangeInitializerClass, u"nOSTRAX100::nTeskSensorChan::tSensorChannelARI"},
    {inputSource, oneOfNames(noInternalInputs)},
    {deviceRangeLow, oneOf<0.0>},
    {deviceRangeHigh, oneOf<kHighestResistance>},
    {rawSampleWidth, oneOf<32u>},
    {converterMode, automatic, oneOf<longestConversion, shortestConversion, automatic, custom>},
    {converterEntry, 1u, between(1u, 9u)},
    {12358, flag},
    {12692, oneOf<0u>},
};
constexpr tRangeTable initTeskChannelAttributeRanges{{sampleLevelChannel, teskChannel}};

// The current here must stay equal to the one in teskChannel, 0.0009 A.
constexpr tRow resistanceSensor[] = {
    {inputMinimum, 0.0, any},
    {excitationSource, oneOf<internal>},
    {excitationValue, to12Digits<0.0009>},
    {excitationActualValue, to12Digits<0.0009>},
};
constexpr tRangeTable initTeskSensorChanARIAttributeRanges{{resistanceSensor}};
// Registered under the very string that teskChannel gives as rangeInitializerClass. The two must
// match.
static const auto resistanceSensorClass =
    registered<tSensorRanges<initTeskSensorChanARIAttributeRanges>>("nOSTRAX100::nTeskSensorChan::tSensorChannelARI");
