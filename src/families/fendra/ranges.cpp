/*
 * Holds the defaults and allowed values of the attributes for the position sensor module and for
 * its raw diagnostic stream. Each table joins shared row lists, with rows of its own where needed;
 * the experts apply the tables to their attribute maps or name them in their traits. Some of their
 * calculations rely on these limits, so widening a range means checking the code that reads the
 * attribute.
 */
#include "families/fendra/ranges.h"

#include "ranges/shared.h"

using namespace ranges;

// 12424 and 12425 are the flag and list of the first entry of kFaults in deviceExpert.cpp, the
// other three belong to the second; the identifiers have to agree.
constexpr tRow fendraDevice[] = {
    {12424, 0u}, {12425, names}, {wiringFault, 0u}, {wiringFaultChannels, names}, {wiringFaultTexts, names},
};
constexpr tRangeTable initFendraDeviceAttributeRanges{{inputDevice, inputBuffer, flaggedInputs, fendraDevice}};

// timingEngine starts at UINT32_MAX, outside the four allowed engines, so the default can be told
// apart from a chosen one.
constexpr tRow fendraTiming[] = {
    {sampleMode, oneOf<value::finite, continuous, hardwareTimedSinglePoint>},
    {timebaseRate, 0.0, between(DBL_MIN, 100e6)},
    {referenceClockSource, u"None"},
    {referenceTriggerSource, u"PFI0"},
    {sampleClockSource, u"InternalSampleClock"},
    {referenceTriggerWindowCoupling, oneOf<dc>},
    {retrigger, oneOf<0u>},
    {vcxoDacCode, 0u},
    {referenceTriggerCoupling, oneOf<dc>},
    {timingSource, oneOf<inputTimingSource, outputTimingSource>},
    {maximumSampleClockRate, 25600.0, any},
    {timingEngine, UINT32_MAX, oneOf<0u, 1u, 2u, 3u>},
    {additionalEngineDelay, 0.0, between(0.0, DBL_MAX)},
};
constexpr tRangeTable initFendraTimingAttributeRanges{{resampledInputTiming, fendraTiming}};

// An excitation of 1 to 7 V keeps the division for the input range away from zero, and 10000 Hz is
// the highest frequency that computeFrequencyClass accepts. With internal as the only source, each
// channel offers its own synthesizer for sharing. faultDetectionEnable starts at 0, so queries for
// wiring faults are refused until it is set.
constexpr tRow fendraChannel[] = {
    {excitationFrequency, 2500.0, steps(400.0, 10000.0, 10.0, 0, 1)},
    {inputMeasurementType, oneOf<lvdt, rvdt>},
    {angleUnits, oneOf<10146>},
    {rvdtSensitivity, 50.0, any},
    {lengthUnits, oneOf<10219>},
    {lvdtSensitivity, 50.0, any},
    {inputTerminalConfiguration, oneOf<differential>},
    {inputResolution, oneOf<24.0>},
    {inputMaximum, 0.1, any},
    {inputMinimum, -0.1, any},
    {excitationSource, oneOf<internal>},
    {excitationValue, 1.0, steps(1.0, 7.0, 0.5)},
    {excitationKind, oneOf<voltage>},
    {excitationCoupling, oneOf<ac>},
    {inputRangeHigh, 1.0, any},
    {inputRangeLow, -1.0, any},
    {acExcitationWireMode, oneOf<4, 5, 6>},
    {inputSource, oneOfNames(externalInput)},
    {lvdtSensitivityUnits, oneOf<12506>},
    {rvdtSensitivityUnits, oneOf<12507>},
    {12358, flag},
    {sense, oneOf<senseClear, senseSet>},
    {12542, oneOf<1u>},
    {faultDetectionEnable, 0u},
    {12549, flag},
    {constantResetMask, 0u},
    {12692, oneOf<0u>},
};
constexpr tRangeTable initFendraChannelAttributeRanges{{resampledChannel, fendraChannel}};

constexpr tRangeTable initFendraRawInternalDeviceAttributeRanges{{inputDevice}};

constexpr tRow rawTiming[] = {
    {referenceClockSource, u"None", oneOfNames(clockTerminals)},
    {sampleClockRate, oneOf<195312.5>},
};
constexpr tRangeTable initFendraRawInternalTimingAttributeRanges{{streamTiming, rawTiming}};

// The union of the three signal tables in internalStream.cpp: 4 names for the sensor sides and 24
// for the self test. A signal added there also needs its name here.
constexpr const char16_t* fendraInternalInputs[] = {u"_aignd_vs_aignd",       u"_exc",
                                                    u"_external_channel",     u"_gnd_vs_gnd",
                                                    u"_SelfTestPos15V",       u"_SelfTestPos3_75VWrtNeg15V",
                                                    u"_SelfTestPos8V",        u"_SelfTestPos3_75VWrtNeg8V",
                                                    u"_SelfTestRef5V",        u"_SelfTestPos5_3VA",
                                                    u"_SelfTestDac0_5VRef",   u"_SelfTestDac1_5VRef",
                                                    u"_SelfTestVcmBuf",       u"_SelfTestGnd",
                                                    u"_SelfTestPos3_3V_Clk",  u"_SelfTestPos3_3V_Io",
                                                    u"_SelfTestPos2_5V",      u"_SelfTestPos1_8V",
                                                    u"_SelfTestPos1_2V",      u"_SelfTestPos1_0V",
                                                    u"_CurrentSenseCh0ExPos", u"_CurrentSenseCh0ExNeg",
                                                    u"_CurrentSenseCh1ExPos", u"_CurrentSenseCh1ExNeg",
                                                    u"_CurrentSenseCh2ExPos", u"_CurrentSenseCh2ExNeg",
                                                    u"_CurrentSenseCh3ExPos", u"_CurrentSenseCh3ExNeg"};
// The default source exists on both sides of a sensor but not on the self test converter, where
// fillStreamEntry refuses it, so a channel there has to name another.
constexpr tRow rawChannel[] = {
    {inputMaximum, 5.0, any},
    {inputMinimum, -5.0, any},
    {inputSource, u"_external_channel", oneOfNames(fendraInternalInputs)},
    {sense, oneOf<senseClear, senseSet>},
    {specialChannel, flag},
};
constexpr tRangeTable initFendraRawInternalChannelAttributeRanges{{streamChannel, rawChannel}};
