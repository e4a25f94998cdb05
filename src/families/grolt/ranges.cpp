/*
 * Builds the tables that say which values the attributes of device, timing, channel and bridge
 * sensor may take. Each table joins lists of rows, and those written here add what is particular
 * to the family. The tables are constants, which the device expert and others reach through the
 * declarations in ranges.h.
 */
#include "families/grolt/ranges.h"

#include "ranges/sensor.h"
#include "ranges/shared.h"

using namespace ranges;
using namespace nOSTRALP100;

// Needs no rows of its own, in contrast to the timing and channel tables.
constexpr tRangeTable initGroltDeviceAttributeRanges{{inputDevice, inputBuffer, flaggedInputs}};

// The rate of 25600 appears again as maximumRate in record.cpp, so change both together.
constexpr tRow groltTiming[] = {
    {sampleMode, oneOf<value::finite, continuous, hardwareTimedSinglePoint>},
    {referenceClockSource, u"None"},
    {sampleClockSource, u"InternalSampleClock"},
    {timingSource, oneOf<inputTimingSource, outputTimingSource>},
    {maximumSampleClockRate, 25600.0, any},
    {timingEngine, UINT32_MAX, flag},
    {additionalEngineDelay, 0.0, between(0.0, DBL_MAX)},
};
constexpr tRangeTable initGroltTimingAttributeRanges{{resampledInputTiming, resampledInputClock, groltTiming}};

// kTerminals in record.cpp lists the same three names, and a name missing from either list would
// make them disagree.
constexpr const char16_t* groltInputs[] = {u"_external_channel", u"_paired_channel_excitation", u"_aignd_vs_aignd"};
// A row may hold a value beside the allowed ones, as the cutoff does with 2000.0 and
// kGroltCutoffs. Each of those cutoffs has a design in digitalFilter.cpp, so a new one needs a
// design there as well.
constexpr tRow groltChannel[] = {
    {bridgeConfiguration, oneOf<noBridge, quarterBridge, halfBridge, fullBridge>},
    {inputMeasurementType, oneOf<voltage, voltageWithExcitation, strainGauge, 15899, 15902, 15905, bridge>},
    {excitationValue, 0.0, any},
    {inputRangeHigh, 10.0, between(-100.0, 100.0, 0, 1)},
    {inputRangeLow, -10.0, between(-100.0, 100.0)},
    {excitationActualValue, 2.5, any},
    {rangeInitializerClass, u"nOSTRAX100::nGroltSensorChan::tSensorChannelARI"},
    {inputSource, oneOfNames(groltInputs)},
    {deviceRangeLow, oneOf<-42.4>},
    {deviceRangeHigh, oneOf<42.4>},
    {inputNativeUnits, voltsPerVolt, oneOf<volts, voltsPerVolt>},
    {excitationDacCode, 0},
    {firstShuntResistance, 110000.0, any},
    {firstShuntActualResistance, 110000.0, any},
    {secondShuntResistance, 100000.0, any},
    {secondShuntActualResistance, 100000.0, between(10000.0, 120000.0)},
    {delayCompensation, 1u},
    {inputExtraDelay, 0.0, any},
    {digitalFilterEnable, 0u, oneOf<1u, 0u>},
    {digitalFilterType, oneOf<designedFilter>},
    {digitalFilterResponse, oneOf<lowpass>},
    {digitalFilterOrder, oneOf<4u>},
    {digitalFilterCutoffFrequency, 2000.0, oneOfNumbers(kGroltCutoffs)},
    {shuntCalibrationSource, oneOf<internal, external>},
};
constexpr tRangeTable initGroltChannelAttributeRanges{{inputChannel, bridgeChannel, groltChannel}};

constexpr tRow bridgeSensor[] = {
    {excitationSource, oneOf<internal, external, none>},
    {excitationValue, 0.0, any},
    {excitationActualValue, 0.0, any},
};
constexpr tRangeTable initGroltSensorChanARIAttributeRanges{{bridgeSensor}};
// The name must match the string in the rangeInitializerClass row above; the compiler does not
// compare them.
static const auto bridgeSensorClass =
    registered<tSensorRanges<initGroltSensorChanARIAttributeRanges>>("nOSTRAX100::nGroltSensorChan::tSensorChannelARI");
