/*
 * Holds the attribute tables of the family: which values an attribute may take and, where given,
 * the value it starts with. Rows particular to the family are grouped for device, timing and
 * channel, and joined with shared row lists into one table each. What differs between the R594 and
 * the R595 is kept in two further channel tables, and the sensor class gets its own through a
 * registered template.
 */
#include "families/nessik/ranges.h"

#include "ranges/limits.h"
#include "ranges/sensor.h"
#include "ranges/shared.h"

using namespace ranges;
using namespace nOSTRALP100;

// A row names the attribute, then a value, a rule for permitted values, or both.
constexpr tRow nessikDevice[] = {
    {8903, oneOf<1u>},
    {inputOnboardBufferSize, 4095ul, between(0ul, 4095ul)},
    {12424, 0u},
    {12425, names},
};
constexpr tRangeTable initNessikDeviceAttributeRanges{{inputDevice, flaggedInputs, moreFlaggedInputs, nessikDevice}};

// DBL_MIN is the smallest normal positive number, so a timebase rate of 0 lies outside its
// interval. UINT32_MAX as the engine is none of the permitted 0, 1 and 2 and so cannot be mistaken
// for a chosen one. The maximum of 20e6 has to agree with maximumRate in the device records.
constexpr tRow nessikTiming[] = {
    {sampleMode, oneOf<value::finite, continuous>},
    {timebaseRate, 20e6, between(DBL_MIN, 100e6)},
    {referenceClockSource, u"None"},
    {referenceTriggerSource, u"PFI1"},
    {sampleClockSource, u"InternalSampleClock"},
    {referenceTriggerWindowCoupling, oneOf<dc, ac>},
    {retrigger, flag},
    {vcxoDacCode, 2264u},
    {referenceTriggerCoupling, oneOf<dc, ac>},
    {timingSource, oneOf<inputTimingSource, outputTimingSource>},
    {maximumSampleClockRate, 20e6, any},
    {timingEngine, UINT32_MAX, oneOf<0u, 1u, 2u>},
    {additionalEngineDelay, 0.0, between(0.0, DBL_MAX)},
};
constexpr tRangeTable initNessikTimingAttributeRanges{{resampledInputTiming, nessikTiming}};

// The two filter types are those that chooseFilter tells apart; a third one would end there in
// internalInconsistency. The empty coefficient list is no usable filter either: custom without
// coefficients is refused. The limits of the input are computed from kNessikRanges and follow when
// that list changes.
constexpr tRow nessikChannel[] = {
    {coupling, dc, oneOf<ac, dc>},
    {inputVoltageUnits, oneOf<volts>},
    {inputTerminalConfiguration, pseudoDifferential, oneOf<differential, pseudoDifferential>},
    {inputResolution, oneOf<31.0>},
    {inputMaximum, highest<kNessikRanges>, any},
    {inputMinimum, lowest<kNessikRanges>, any},
    {rangeInitializerClass, u""},
    {inputSource, oneOfNames(externalInput)},
    {rawDataCompressionType, oneOf<none, 12555, 12556>},
    {inputNativeUnits, oneOf<volts>},
    {bypassResampler, oneOf<0u>},
    {calibrationArea, oneOf<externalCalibrationArea>},
    {packedSamples, flag},
    {digitalFilterEnable, oneOf<1u, 0u>},
    {digitalFilterType, oneOf<designedFilter, custom>},
    {digitalFilterResponse, oneOf<lowpass>},
    {digitalFilterOrder, 0u},
    {digitalFilterCutoffFrequency, 0.0, any},
    {digitalFilterCoefficients, tNumberList{}},
    {constantResetMask, 0u},
};
constexpr tRangeTable initNessikChannelAttributeRanges{{resampledChannel, nessikChannel, freeLimits<kNessikRanges>}};

// The cutoff of 30000 repeats the one in the R594 record, so the two have to be changed together.
constexpr tRow r594Channel[] = {
    {bridgeConfiguration, oneOf<noBridge, fullBridge>},
    {inputMeasurementType,
     oneOf<voltage, voltageWithExcitation, 10354, accelerometer, 14835, 15895, 15966, charge, otherCharge, 16106>},
    {excitationSource, oneOf<internal, none>},
    {excitationValue, 0.0, any},
    {excitationKind, oneOf<current, voltage>},
    {excitationCoupling, oneOf<dc>},
    {excitedMeasurement, oneOf<1u, 0u>},
    {lowpassEnable, 0u, oneOf<1u, 0u>},
    {lowpassCutoffFrequency, 30000.0, any},
    {excitationActualValue, 0.0, any},
    {12692, oneOf<1u>},
};
constexpr tRangeTable initNessikR594ChannelAttributeRanges{{r594Channel}};

// Has the same attributes as the R594 table, but mostly with a single permitted value: voltage
// alone, no bridge, no excitation, no lowpass. This mirrors what the R595 record takes away from
// its copy of the R594.
constexpr tRow r595Channel[] = {
    {bridgeConfiguration, oneOf<noBridge>},
    {inputMeasurementType, oneOf<voltage>},
    {excitationSource, oneOf<none>},
    {excitationValue, oneOf<0.0>},
    {excitationKind, oneOf<current, voltage>},
    {excitationCoupling, oneOf<dc>},
    {excitedMeasurement, oneOf<0u>},
    {lowpassEnable, oneOf<0u>},
    {lowpassCutoffFrequency, 0.0, any},
    {excitationActualValue, oneOf<0.0>},
    {12692, oneOf<0u>},
};
constexpr tRangeTable initNessikR595ChannelAttributeRanges{{r595Channel}};

constexpr tRow chargeSensor[] = {
    {excitationSource, oneOf<internal, none>},
    {excitationValue, 0.0, any},
    {excitationActualValue, 0.0, any},
};
constexpr tRangeTable initR594SensorChanARIAttributeRanges{{chargeSensor}};
// The table is a template argument here, so it has to be an object with static storage whose
// address is known at compile time.
static const auto chargeSensorClass = registered<tSensorRanges<initR594SensorChanARIAttributeRanges>>(
    "nOSTRAX100::nPXIeR594SensorChan::tSensorChannelARI");
