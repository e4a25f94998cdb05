/*
 * Declares which values the attributes of the Lumik modules accept. Short lists of rows are joined
 * with shared lists into one table for each kind of object: device, timing, ordinary channel,
 * temperature channel and terminal block. Rows that depend on the model, such as rates and voltage
 * limits, sit in tables of their own. Two tables are also registered as classes, so that they can
 * be found by name.
 */
#include "families/lumik/ranges.h"

#include "ranges/limits.h"
#include "ranges/sensor.h"
#include "ranges/shared.h"

using namespace ranges;
using namespace nOSTRALP100;

constexpr tRangeTable initLumikDeviceAttributeRanges{{inputDevice, inputBuffer, flaggedInputs}};

// UINT32_MAX is not among the engines 0 to 3, so it cannot be mistaken for a chosen one.
constexpr tRow lumikTiming[] = {
    {sampleMode, oneOf<value::finite, continuous, hardwareTimedSinglePoint>},
    {referenceClockSource, u"None"},
    {sampleClockSource, u"InternalSampleClock"},
    {timingSource, oneOf<inputTimingSource, outputTimingSource>},
    {timingEngine, UINT32_MAX, oneOf<0u, 1u, 2u, 3u>},
    {additionalEngineDelay, 0.0, any},
};
constexpr tRangeTable initLumikTimingAttributeRanges{{resampledInputTiming, resampledInputClock, lumikTiming}};

// The largest rate differs by model.
constexpr tRow slowTiming[] = {
    {maximumSampleClockRate, 5000.0, any},
};
// Must agree with maximumRate in the device records: 5000 for the R814 and R816, 51200 for the
// R815 and R817.
constexpr tRow fastTiming[] = {
    {maximumSampleClockRate, 51200.0, any},
};
constexpr tRangeTable initLumikSlowTimingAttributeRanges{{slowTiming}};
constexpr tRangeTable initLumikFastTimingAttributeRanges{{fastTiming}};

constexpr tRow lumikChannel[] = {
    {coupling, oneOf<dc>},
    {inputVoltageUnits, oneOf<volts>},
    {autoZeroMode, oneOf<none>},
    {6392, 0u},
    {inputSource, oneOfNames(externalInput)},
    {rawDataCompressionType, oneOf<none, 12555, 12556>},
    {inputNativeUnits, oneOf<volts>},
    {excitationDacCode, 0},
    {12358, flag},
};
// The cutoff of 2000 Hz appears in both filter tables, buffered and single-point, so it suits
// either timing mode. The cold junction name must match the internal channel in the device record.
constexpr tRow ordinaryChannel[] = {
    {inputResolution, oneOf<24.0>},
    {coldJunctionSensorType, oneOf<10442>},
    {coldJunctionChannel, u"_cjtemp"},
    {rangeInitializerClass, u""},
    {coldJunctionCapability, oneOf<11458>},
    {digitalFilterEnable, oneOf<1u, 0u>},
    {digitalFilterType, oneOf<designedFilter>},
    {digitalFilterResponse, oneOf<lowpass>},
    {digitalFilterOrder, oneOf<4u>},
    {digitalFilterCutoffFrequency, 2000.0, oneOfNumbers(kLumikCutoffs)},
    {12692, oneOf<0u>},
};
constexpr tRangeTable initLumikChannelAttributeRanges{{resampledChannel, lumikChannel, ordinaryChannel}};

// The limits come from the widest range, so they are 10 V and -10 V. Currents are measured as the
// voltage over the shunt.
constexpr tRow voltageOrCurrent[] = {
    {inputMeasurementType, oneOf<voltage, current, thermocouple>},
    {inputTerminalConfiguration, oneOf<differential, nonReferencedSingleEnded>},
    {inputMaximum, highest<kVoltageRanges>, any},
    {inputMinimum, lowest<kVoltageRanges>, any},
    {currentShuntLocation, oneOf<internal, external>},
    {currentShuntResistance, 5.0, any},
};
constexpr tRangeTable initLumikVoltageOrCurrentAttributeRanges{{voltageOrCurrent, freeLimits<kVoltageRanges>}};

// No current, thermocouple or shunt here, which matches the R816 and R817 records.
constexpr tRow highVoltage[] = {
    {inputMeasurementType, oneOf<voltage>},
    {inputTerminalConfiguration, oneOf<differential>},
    {inputMaximum, highest<kHighVoltageRanges>, any},
    {inputMinimum, lowest<kHighVoltageRanges>, any},
};
constexpr tRangeTable initLumikHighVoltageAttributeRanges{{highVoltage, freeLimits<kHighVoltageRanges>}};

// A signed 12-bit code in steps of 0.0625 runs from -2048 * 0.0625 = -128 to 2047 * 0.0625 =
// 127.9375, which gives the device limits. The lower input limit is tighter, at -55.
constexpr tRow temperatureChannel[] = {
    {inputMeasurementType, voltage, oneOf<builtInThermometer, thermistor>},
    {inputTerminalConfiguration, oneOf<nonReferencedSingleEnded>},
    {inputResolution, oneOf<12.0>},
    {inputMaximum, 127.0, any},
    {inputMinimum, -55.0, any},
    {currentShuntLocation, oneOf<external>},
    {currentShuntResistance, 5.0, any},
    {inputRangeHigh, orNextAbove<127.9375>},
    {inputRangeLow, orNextBelow<-55.0>},
    {coldJunctionSensorType, oneOf<10445>},
    {coldJunctionChannel, u""},
    {rangeInitializerClass, u"nOSTRAX100::nLumikICTempSensor::tSensorChannelARI"},
    {coldJunctionCapability, oneOf<11456>},
    {deviceRangeLow, oneOf<-128.0>},
    {deviceRangeHigh, oneOf<127.9375>},
};
constexpr tRangeTable initLumikTempSensorChannelAttributeRanges{{resampledChannel, lumikChannel, temperatureChannel}};

constexpr tRow temperatureSensor[] = {
    {inputMaximum, 100.0, any},
    {inputMinimum, 0.0, any},
    {6383, oneOf<0.0625>},
    {6384, oneOf<0.0>},
};
constexpr tRangeTable initLumikICTempSensorARIAttributeRanges{{temperatureSensor}};
// This name must stay equal to the rangeInitializerClass text in temperatureChannel.
static const auto temperatureSensorClass = registered<tSensorRanges<initLumikICTempSensorARIAttributeRanges>>(
    "nOSTRAX100::nLumikICTempSensor::tSensorChannelARI");

// Built from the same constant as the device record, so both give the same limits. At 0.02 A the
// shunt of 5 ohms drops 0.1 V, which just fills the smaller voltage range.
constexpr tRow terminalBlock[] = {
    {inputMaximum, kLumikCurrent.maximum, any},
    {inputMinimum, kLumikCurrent.minimum, any},
    {currentShuntLocation, oneOf<internal>},
    {currentShuntResistance, to12Digits<kLumikCurrent.shunt>},
};
constexpr tRangeTable initLumikTBR814CChanARIAttributeRanges{{terminalBlock}};
static const auto terminalBlockClass = registered<tSensorRanges<initLumikTBR814CChanARIAttributeRanges>>(
    "nOSTRAX100::nLumikTBR814CChan::tSensorChannelARI");
