/*
 * Builds three constexpr tables of attribute rows, for device, timing and channel. Each table
 * joins row sets shared with other code and puts the rows written here last.
 */
#include "families/mezzik/ranges.h"

#include "ranges/vibration.h"

using namespace ranges;

constexpr tRow mezzikDevice[] = {
    {8903, oneOf<1u>},
    {inputOnboardBufferSize, 1023ul, between(0ul, 1023ul)},
};
// The header declares this table extern. Without that earlier declaration, a constexpr variable at
// namespace scope would have internal linkage, and other source files could not link to it. The
// same holds for the two tables below.
constexpr tRangeTable initMezzikDeviceAttributeRanges{{inputDevice, flaggedInputs, moreFlaggedInputs, mezzikDevice}};

constexpr tRow mezzikTiming[] = {
    {sampleMode, oneOf<value::finite, continuous>},
    {referenceClockSource, u"None"},
    {sampleClockSource, u"OnboardClock"},
    {timingSource, oneOf<inputTimingSource>},
    {maximumSampleClockRate, 204800.0, any},
    {timingEngine, UINT32_MAX, flag},
    {additionalEngineDelay, 0.0, between(0.0, DBL_MAX)},
};
constexpr tRangeTable initMezzikTimingAttributeRanges{{resampledInputTiming, resampledInputClock, mezzikTiming}};

constexpr const char16_t* mezzikInputs[] = {u"_external_channel",  u"_aignd_vs_aignd",  u"_5Vref_vs_aignd",
                                            u"_pos10V_vs_aignd",   u"_neg10V_vs_aignd", u"_pos1V_vs_aignd",
                                            u"_pos316mV_vs_aignd", u"_aignd_vs_pos10V", u"_aignd_vs_neg10V"};
// The source is matched against the nine names above.
constexpr tRow mezzikChannel[] = {
    {inputResolution, oneOf<25.0>},
    {inputSource, oneOfNames(mezzikInputs)},
};
constexpr tRangeTable initMezzikChannelAttributeRanges{{resampledChannel, vibrationChannel, mezzikChannel}};
