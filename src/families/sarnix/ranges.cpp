/*
 * Holds the values and bounds that the device, timing and channel attributes may take. Rows are
 * gathered into arrays, which are wrapped in the three tables that the header declares; the timing
 * expert applies its table to its attribute map during initialize. The include matters: its extern
 * declarations give the tables external linkage, which a constexpr at namespace scope would
 * otherwise lack.
 */
#include "families/sarnix/ranges.h"

#include "ranges/shared.h"

using namespace ranges;

// The sleep time ends at 4294967.295 seconds, the largest u32 count of milliseconds. The onboard
// size ends at 8191 samples, the same figure as bufferSamples in the device record, so the two
// have to change together.
constexpr tRow r838Device[] = {
    {regenerationMode, oneOf<allowRegeneration, forbidRegeneration, keepRegeneration>},
    {outputBufferSize, 0ul},
    {outputWaitMode, bufferWait, oneOf<chipWait, poll, yield, bufferWait>},
    {outputSleepTime, 0.001, between(0.0, 4294967.295)},
    {outputOnboardBufferSize, 8191ul, between(1ul, 8191ul)},
};
constexpr tRangeTable initAORefactorDeviceAttributeRanges{{r838Device}};

// DBL_MIN is the smallest positive normal double, so as a lower bound it shuts out a rate of zero
// and negative rates.
constexpr tRow r838Timing[] = {
    {samplesPerChannel, 1000ul},
    {referenceClockRate, oneOf<10e6, 20e6, 100e6>},
    {referenceClockSource, u"None"},
    {sampleClockRate, 1000.0, between(DBL_MIN, 250000.0)},
    {sampleTimingType, oneOf<onDemand, sampleClock>},
    {pauseTriggerType, none, oneOf<digitalLevel, none>},
    {pauseTriggerAnalogSource, tChannelName{u"APFI0"}},
    {pauseTriggerWindowSource, tChannelName{u"APFI0"}},
    {sampleClockSource, u"ao/SampleClockTimebase"},
    {retrigger, flag},
    {hardwareTimedOnDemand, 0u},
    {timingSource, oneOf<outputTimingSource>},
    {maximumSampleClockRate, 250000.0, any},
    {outputSecondSize, 0ul},
    {underflowBehavior, oneOf<14615, 14616>},
    {overflowBehavior, oneOf<15862, 15863>},
    {12540, 0u},
};
constexpr auto r838Filters = filterLines(openFilter, {sampleClockFilter, startTriggerFilter, pauseTriggerFilter,
                                                      pauseTriggerAnalogFilter, pauseTriggerWindowFilter});
constexpr tRangeTable initAORefactorTimingAttributeRanges{
    {timing, pauseTrigger, dividedTimebase, r838Timing, r838Filters}};

// The bounds of the converter's range are meant for volts, but the reference sub-expert stores the
// amperes of a current output in the same attributes. Its 0.02 either way lies within them.
constexpr tRow r838Channel[] = {
    {groundReference, oneOf<0u>},
    {dacReferenceSource, oneOf<internal>},
    {307, oneOf<0u>},
    {outputTransferMechanism, onDemandTransfer, oneOf<dma, 10204, onDemandTransfer>},
    {outputType, oneOf<voltage, current>},
    {outputCurrentUnits, oneOf<amperes>},
    {outputVoltageUnits, oneOf<volts>},
    {outputMaximum, 0.0, any},
    {outputMinimum, 0.0, any},
    {outputResolutionUnits, oneOf<bits>},
    {outputResolution, oneOf<16.0>},
    {dacRangeLow, -kHighestVoltage, between(-kHighestVoltage, kHighestVoltage)},
    {dacRangeHigh, kHighestVoltage, between(-kHighestVoltage, kHighestVoltage)},
    {allowGroundReference, 0u},
    {dacReferenceValue, kHighestVoltage, any},
    {useOnlyOnboardMemory, 0u},
    {outputTransferCondition, oneOf<whileNotFull, whenEmpty, whenHalfEmpty, 10240>},
    {channelType, oneOf<analogOutput>},
    {outputTerminalConfiguration, oneOf<differential>},
    {outputMemoryMapped, 0u},
    {6438, u""},
    {idleOutputBehavior, idleAtLastLevel, oneOf<off, idleAtLastLevel>},
    {bypassCalibration, 0u},
};
constexpr tRangeTable initAORefactorChannelAttributeRanges{{r838Channel}};
