/*
 * Builds the constant tables that give the attributes of device, timing and channels their
 * defaults and permitted values. Each table joins rows shared with other families to the rows of
 * this one. Timing takes two tables in turn, the common one and then the one with the rates of the
 * model. The header has to be included here, since its extern declarations give these constexpr
 * tables external linkage.
 */
#include "families/orlin/ranges.h"

#include "ranges/shared.h"

using namespace ranges;

constexpr tRangeTable initOrlinDeviceAttributeRanges{{inputDevice, inputBuffer}};

// Time shift can be zero or negative, and triggers default to none. Timebase rate and source have
// rows here, but the timing expert refuses values that a user sets for them.
constexpr tRow dsaClock[] = {
    {sampleMode, oneOf<value::finite, continuous, hardwareTimedSinglePoint>},
    {timebaseRate, 0.0, between(DBL_MIN, 100e6)},
    {4868, oneOf<seconds>},
    {referenceClockRate, oneOf<10e6, 20e6, 100e6>},
    {referenceClockSource, u"None"},
    {timeShift, 0.0, between(-infinity, 0.0)},
    {sampleTimingType, oneOf<onDemand, sampleClock>},
    {referenceTriggerType, none, oneOf<analogEdge, analogWindow, digitalEdge, none>},
    {referenceTriggerAnalogSource, tChannelName{u"APFI0"}},
    {referenceTriggerWindowSource, tChannelName{u"APFI0"}},
    {referenceTriggerSource, u"PFI1"},
    {sampleClockSource, u"ai/SampleClockTimebase"},
    {referenceTriggerWindowCoupling, oneOf<dc>},
    {timebaseEdge, oneOf<rising>},
    {retrigger, flag},
    {referenceTriggerCoupling, oneOf<dc>},
    {timingSource, oneOf<inputTimingSource>},
    {referenceClock10MHzOutputTerminals, names},
    {additionalEngineDelay, 0.0, any},
    {counterTaskDelay, 0.0, any},
    {canMasterSyncPulse, oneOf<1u>},
    {strategyDelay, 0.0, any},
};
// The analog trigger filters are closed, in keeping with the timing expert, which releases the
// filter line of an analog reference trigger.
constexpr auto dsaFilters =
    join(filterLines(openFilter, {sampleClockFilter, startTriggerFilter, referenceTriggerFilter}),
         filterLines(closedFilter, {referenceTriggerAnalogFilter, referenceTriggerWindowFilter}));
constexpr tRangeTable initDSATimingAttributeRanges{{timing, inputTiming, deltaSigmaTiming, dsaClock, dsaFilters}};

// The rows for the requested rates have only a lower bound; the ceiling stands in the two maximum
// rows.
template <f64 highest>
constexpr tRow rates[] = {
    {sampleClockRate, 1000.0, atLeast(0.0)},
    {engineRate, highest, atLeast(0.0)},
    {maximumSampleClockRate, highest, any},
    {maximumEngineRate, oneOf<highest>},
};
constexpr tRangeTable initR845DSATimingAttributeRanges{{rates<kR845Rate>}};
constexpr tRangeTable initR846DSATimingAttributeRanges{{rates<kR846Rate>}};

constexpr const char16_t* orlinInputs[] = {u"_external_channel", u"_aignd_vs_aignd"};
// The low limits mirror the high ones. The timing expert settles lowRateMode from the rate, and
// accepts clocksPerSample above 1 only for a single-point task on an external clock.
constexpr tRow orlinChannel[] = {
    {bridgeConfiguration, oneOf<quarterBridge, halfBridge, fullBridge>},
    {inputMeasurementType, oneOf<voltageWithExcitation, strainGauge, 15899, 15902, 15905, bridge>},
    {excitationValue, 2.5, any},
    {inputRangeHigh, 10.0, orNextAbove<1.0, 2.0, 5.0, 10.0>},
    {inputRangeLow, -10.0, orNextBelow<-1.0, -2.0, -5.0, -10.0>},
    {excitationActualValue, 0.0, any},
    {inputSource, oneOfNames(orlinInputs)},
    {lowRateMode, oneOf<1u, 0u>},
    {deviceRangeLow, oneOf<-10.0>},
    {deviceRangeHigh, oneOf<10.0>},
    {inputNativeUnits, oneOf<voltsPerVolt>},
    {packedSamples, 0u},
    {firstShuntResistance, 100000.0, any},
    {firstShuntActualResistance, 100000.0, between(10000.0, 120000.0)},
    {delayCompensation, oneOf<1u>},
    {clocksPerSample, 1u, between(1u, 256u)},
    {inputExtraDelay, oneOf<0.0>},
};
constexpr tRangeTable initOrlinChannelAttributeRanges{{inputChannel, bridgeChannel, orlinChannel}};
