/*
 * Holds the default and the permitted values of each attribute for the inputs, the outputs and the
 * internal stream. Each table joins row groups shared with other families to rows of its own, and
 * the experts apply it to their attribute maps when they register attributes. Limits that depend
 * on several attributes at once, such as the height of a tone, are left open here and checked by
 * the channel expert.
 */
#include "families/r573/ranges.h"

#include "ranges/vibration.h"

using namespace ranges;

constexpr tRow r573Device[] = {
    {8903, oneOf<1u>}, {inputOnboardBufferSize, 1023ul, between(0ul, 1023ul)},
    {12741, names},    {12742, names},
    {12743, names},    {12744, names},
    {12745, names},    {12746, names},
    {12747, names},
};
constexpr tRangeTable initR573AIDeviceAttributeRanges{{inputDevice, flaggedInputs, moreFlaggedInputs, r573Device}};

constexpr tRow r573Timing[] = {
    {sampleMode, oneOf<value::finite, continuous>},
    {referenceClockSource, oneOfNames(clockTerminals)},
    {sampleClockSource, u"OnboardClock"},
    {timingSource, oneOf<inputTimingSource>},
    {maximumSampleClockRate, 250000.0, any},
    {timingEngine, UINT32_MAX, flag},
    {additionalEngineDelay, 0.0, between(0.0, DBL_MAX)},
};
constexpr tRangeTable initR573AITimingAttributeRanges{{resampledInputTiming, resampledInputClock, r573Timing}};

// The first two names return at the end, so the position of a name is not unique.
constexpr const char16_t* r573Inputs[] = {
    u"_external_channel", u"_aignd_vs_aignd",     u"_5Vref_vs_aignd",     u"_pos10V_vs_aignd", u"_neg10V_vs_aignd",
    u"_pos1V_vs_aignd",   u"_pos316mV_vs_aignd",  u"_aignd_vs_pos10V",    u"_aignd_vs_neg10V", u"_ao0_vs_aognd",
    u"_ao1_vs_aognd",     u"_diff_ao0_vs_ao0neg", u"_diff_ao1_vs_ao1neg", u"_ao0neg_vs_aognd", u"_ao1neg_vs_aognd",
    u"_calref_vs_aignd",  u"_aognd_vs_aognd",     u"_external_channel",   u"_aignd_vs_aignd"};
constexpr tRow r573Channel[] = {
    {inputResolution, oneOf<27.0>},
    {inputSource, oneOfNames(r573Inputs)},
};
constexpr tRangeTable initR573AIChannelAttributeRanges{{resampledChannel, vibrationChannel, r573Channel}};

// These are the ids of the conditions in tR573Outputs: flags start at 0, lists hold names. A
// condition added there needs a row here.
constexpr tRow r573OutputDevice[] = {
    {10884, 0u},    {12419, names}, {12420, 0u},    {12421, names}, {12475, 0u},
    {12476, names}, {12741, names}, {12744, names}, {12746, names}, {12747, names},
};
constexpr tRangeTable initR573AODeviceAttributeRanges{{r573OutputDevice}};

constexpr tRangeTable initR573AOResamplingDeviceAttributeRanges{{resampledOutputDevice}};

// The default engine, UINT32_MAX, is not one of the permitted values, so it can only mean that
// none was chosen. Engines 2 and 3 are the ones from firstOutputEngine of the device record on.
constexpr tRow r573OutputTiming[] = {
    {referenceClockSource, oneOfNames(clockTerminals)},
    {maximumSampleClockRate, 250000.0, any},
    {timingEngine, UINT32_MAX, oneOf<2u, 3u>},
};
constexpr tRangeTable initR573AOTimingAttributeRanges{{resampledOutputTiming, r573OutputTiming}};

// The offset may go beyond the voltage by 1 V at either end. The channel expert prefers it when
// both are set.
constexpr tRow r573OutputChannel[] = {
    {outputImpedance, oneOf<40.0, 600.0>},
    {commonModeVoltage, 0.0, between(0.0, 5.0)},
    {commonModeOffset, 0.0, between(-1.0, 6.0)},
};
// With voltage as the only type, the channel expert never takes its path for tones on such a
// model.
constexpr tRow plainOutput[] = {
    {outputType, oneOf<voltage>},
};
constexpr tRangeTable initR573AOChannelAttributeRanges{{resampledOutputChannel, r573OutputChannel, plainOutput}};

// Amplitude and offset accept any number because only their sum matters. The defaults of 5 V and 0
// V span -5 to 5 V, which fits the 10 V range but not the one of 3.16 V.
constexpr tRow functionOutput[] = {
    {outputType, oneOf<voltage, functionGenerator>},
    {functionType, oneOf<14751>},
    {functionFrequency, 1000.0, between(10.0, 22000.0)},
    {functionAmplitude, 5.0, any},
    {functionOffset, 0.0, any},
    {functionPhase, 0.0, any},
};
constexpr tRangeTable initR573AOFuncGenChannelAttributeRanges{
    {resampledOutputChannel, r573OutputChannel, functionOutput}};

constexpr tRangeTable initR573InternalDeviceAttributeRanges{{inputDevice}};

constexpr tRow internalTiming[] = {
    {referenceClockSource, oneOfNames(clockTerminals)},
    {sampleClockRate, oneOf<253906.25, 1e6>},
};
constexpr tRangeTable initR573InternalTimingAttributeRanges{{streamTiming, internalTiming}};

// Limits are single values and not intervals: 3.16 is accepted, 3 is not.
constexpr tRow internalChannel[] = {
    {inputMaximum, oneOf<10.0, 3.16, 1.0, 0.316>},
    {inputMinimum, oneOf<-10.0, -3.16, -1.0, -0.316>},
    {inputSource, oneOfNames(externalInput)},
    {12753, 0u},
};
constexpr tRangeTable initR573InternalChannelAttributeRanges{{streamChannel, internalChannel}};
