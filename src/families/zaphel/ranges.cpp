#include "families/zaphel/ranges.h"

#include "ranges/shared.h"

using namespace ranges;

constexpr tRow zaphelDevice[] = {
    {10728, 0u}, {10729, names}, {12420, 0u}, {12421, names}, {12475, 0u}, {12476, names},
};
constexpr tRangeTable initZaphelAODeviceAttributeRanges{{resampledOutputDevice, zaphelDevice}};

constexpr tRow zaphelTiming[] = {
    {referenceClockSource, u"None"},
    {maximumSampleClockRate, 51200.0, any},
    {timingEngine, UINT32_MAX, flag},
};
constexpr tRangeTable initZaphelAOTimingAttributeRanges{{resampledOutputTiming, zaphelTiming}};

constexpr tRow zaphelChannel[] = {
    {outputType, oneOf<voltage>},
};
constexpr tRangeTable initZaphelAOChannelAttributeRanges{{resampledOutputChannel, zaphelChannel}};

constexpr tRow calibrationDevice[] = {
    {inputOnboardBufferSize, 1023ul, between(0ul, 1023ul)},
};
constexpr tRangeTable initZaphelCalAIDeviceAttributeRanges{{inputDevice, calibrationDevice}};

constexpr const char16_t* outputs[] = {u"ao0", u"ao1"};
constexpr tRow calibrationTiming[] = {
    {sampleMode, oneOf<value::finite, continuous>},
    {sampleClockEdge, oneOf<rising, falling>},
    {samplesPerChannel, 1024ul},
    {sampleClockRate, 45500.0, between(45500.0, 657800.0)},
    {sampleTimingType, oneOf<sampleClock>},
    {startTriggerType, none, oneOf<digitalEdge, none>},
    {startTriggerEdge, oneOf<rising>},
    {startTriggerSource, u"", oneOfNames(outputs)},
    {sampleClockSource, u"OnboardClock"},
    {sampleClockDivisor, 100000u, atLeast(2u)},
    {retrigger, flag},
    {maximumSampleClockRate, oneOf<657800.0>},
    {inputSecondSize, 0ul},
    {9554, 0u},
    {9555, 0u},
    {timingEngine, oneOf<1u>},
    {12067, oneOf<1u>},
};
constexpr tRangeTable initZaphelCalAITimingAttributeRanges{{calibrationTiming}};

constexpr const char16_t* calibrationInputs[] = {u"_ao0_vs_ao0neg", u"_ao1_vs_ao1neg",  u"_ao0neg_vs_ao0",
                                                 u"_ao1neg_vs_ao1", u"_5Vref_vs_aognd", u"_aognd_vs_5Vref",
                                                 u"_aognd_vs_aognd"};
constexpr tRow calibrationChannel[] = {
    {inputMeasurementType, oneOf<voltage, 10354, accelerometer, 14835, 15895, 15966>},
    {inputVoltageUnits, oneOf<volts>},
    {inputTerminalConfiguration, pseudoDifferential, oneOf<differential, pseudoDifferential>},
    {inputResolution, oneOf<24.0>},
    {inputMaximum, 10.0, any},
    {inputMinimum, -10.0, any},
    {inputRangeHigh, 10.0, between(-10.0, 10.0, 0, 1)},
    {inputRangeLow, -10.0, between(-10.0, 10.0)},
    {inputTransferCondition, oneOf<10241>},
    {inputSource, oneOfNames(calibrationInputs)},
    {deviceRangeLow, oneOf<-42.4>},
    {deviceRangeHigh, oneOf<42.4>},
    {rawSampleWidth, oneOf<32u>},
    {9048, 1u},
    {12692, oneOf<0u>},
};
constexpr tRangeTable initZaphelCalAIChannelAttributeRanges{{inputChannel, calibrationChannel}};
