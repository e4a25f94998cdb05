/*
 * Lists the values that the attributes of a Halvek device, its sample clock and its channels may
 * take. Channel rows are split by number: one table for all channels, one for the inputs 0 to 31,
 * and two for the inner signals that follow, which share laterChannel. The tables are constants
 * without code of their own; the device expert refers to the first two through tHalvek.
 */
#include "families/halvek/ranges.h"

#include "ranges/limits.h"
#include "ranges/shared.h"

using namespace ranges;
using namespace nOSTRALP100;

constexpr tRow halvekDevice[] = {
    {8903, oneOf<0u>},
    {inputOnboardBufferSize, 1024ul, between(0ul, 1024ul)},
    {8985, flag},
};
constexpr tRangeTable initHalvekDeviceAttributeRanges{{inputDevice, halvekDevice}};

// DBL_MIN keeps the rate above zero, which the timing code divides by. The upper end of 2 MHz is
// one conversion of 50 ticks at 100 MHz; the timing expert lowers it for converters with several
// inputs.
constexpr tRow halvekTiming[] = {
    {referenceClockRate, oneOf<100e6>},
    {sampleClockRate, 1000.0, between(DBL_MIN, 2e6)},
    {sampleTimingType, oneOf<onDemand, sampleClock>},
    {pauseTriggerType, none, oneOf<digitalLevel, none>},
    {pauseTriggerAnalogSource, tChannelName{u""}},
    {pauseTriggerWindowSource, tChannelName{u""}},
    {referenceTriggerType, none, oneOf<digitalEdge, none>},
    {referenceTriggerAnalogSource, tChannelName{u""}},
    {referenceTriggerWindowSource, tChannelName{u""}},
    {retrigger, oneOf<0u>},
    {maximumSampleClockRate, oneOf<2e6>},
};
// The triggers here are digital or absent, so the filters of the analog and window triggers have
// nothing to act on.
constexpr auto analogFiltersClosed = filterLines(
    closedFilter,
    {referenceTriggerAnalogFilter, referenceTriggerWindowFilter, pauseTriggerAnalogFilter, pauseTriggerWindowFilter});
constexpr tRangeTable initHalvekTimingAttributeRanges{{sampleLevelTiming, analogFiltersClosed, halvekTiming}};

// The limits are taken from kHalvekRanges, so a new range there widens them by itself; at present
// they are -15 V and 15 V.
constexpr tRow halvekChannel[] = {
    {coupling, oneOf<dc>},
    {inputVoltageUnits, oneOf<volts>},
    {inputResolution, 31.0, any},
    {inputMaximum, 10.0, any},
    {inputMinimum, -10.0, any},
    {inputRangeHigh, 10.0, between(lowest<kHalvekRanges>, highest<kHalvekRanges>, 0, 1)},
    {inputRangeLow, -10.0, between(lowest<kHalvekRanges>, highest<kHalvekRanges>)},
    {inputTransferCondition, oneOf<10241, 10237>},
    {inputSource, oneOfNames(noInternalInputs)},
    {deviceRangeLow, oneOf<lowest<kHalvekRanges>>},
    {deviceRangeHigh, oneOf<highest<kHalvekRanges>>},
    {rawDataCompressionType, oneOf<none>},
    {rawSampleWidth, oneOf<32u>},
    {9048, oneOf<0u>},
    {inputNativeUnits, oneOf<volts>},
    {excitationDacCode, 0},
    {12358, oneOf<0u>},
    {12692, oneOf<0u>},
};
constexpr tRangeTable initHalvekChannelAttributeRanges{{inputChannel, halvekChannel}};

constexpr tRow channel0To31[] = {
    {inputMeasurementType, oneOf<voltage, current>},
    {inputTerminalConfiguration, oneOf<differential>},
    {currentShuntLocation, oneOf<external>},
    {currentShuntResistance, 5.0, any},
    {combinedInputs, 0u, oneOf<1u, 0u>},
    guarded({autoZeroMode, oneOf<none, once, everySample>}),
};
constexpr tRangeTable initHalvekChannelIndex0To31AttributeRanges{{channel0To31}};

// Inner signals measure voltage only and cannot be combined.
constexpr tRow laterChannel[] = {
    {inputMeasurementType, oneOf<voltage>},
    {inputVoltageUnits, oneOf<volts>},
    {inputTerminalConfiguration, oneOf<differential>},
    {combinedInputs, oneOf<0u>},
};
// The first eight inner signals allow no auto zero at all.
constexpr tRow channel32To39[] = {
    guarded({autoZeroMode, oneOf<none>}),
};
constexpr tRangeTable initHalvekChannelIndex32To39AttributeRanges{{laterChannel, channel32To39}};

// From channel 40 on, auto zero is open again, with once as the value listed first.
constexpr tRow channel40Up[] = {
    guarded({autoZeroMode, once, oneOf<none, once, everySample>}),
};
constexpr tRangeTable initHalvekChannelIndex40UpAttributeRanges{{laterChannel, channel40Up}};
