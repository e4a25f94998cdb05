#pragma once
// Rows that several module families have in common.
#include "ranges/rows.h"

namespace ranges {
inline constexpr const char16_t* noInternalInputs[] = {u""};
inline constexpr const char16_t* externalInput[] = {u"_external_channel"};
inline constexpr const char16_t* clockTerminals[] = {u"PXIe_Clk100", u"None", u"OnboardClock"};

// Digital filters
inline constexpr tFilterDefaults openFilter{flag}, closedFilter{oneOf<0u>};

// Devices
inline constexpr tRow inputDevice[] = {
    {overwriteMode, oneOf<overwriteUnread, keepUnread>},
    {inputBufferSize, 1000ul},
    {inputWaitMode, oneOf<chipWait, poll, yield, bufferWait>},
    {inputSleepTime, 0.001, between(0.0, 4294967.295)},
};
inline constexpr tRow inputBuffer[] = {
    {8903, oneOf<1u>},
    {inputOnboardBufferSize, 4095ul, between(0ul, 4095ul)},
    {8985, flag},
};
inline constexpr tRow flaggedInputs[] = {
    {8564, 0u},
    {8565, names},
};
inline constexpr tRow moreFlaggedInputs[] = {
    {10726, 0u}, {10727, names}, {10761, 0u}, {10762, names}, {12417, 0u}, {12418, names},
};
inline constexpr tRow resampledOutputDevice[] = {
    {regenerationMode, oneOf<allowRegeneration, forbidRegeneration>},
    {outputBufferSize, 0ul},
    {outputWaitMode, bufferWait, oneOf<chipWait, poll, yield, bufferWait>},
    {outputSleepTime, 0.001, between(0.0, 4294967.295)},
    {outputOnboardBufferSize, 1023ul, between(1ul, 1023ul)},
};

// Timing
inline constexpr tRow timing[] = {
    {startTriggerOutputTerminals, names},
    {sampleClockEdge, oneOf<rising, falling>},
    {startTriggerType, none, oneOf<digitalEdge, none>},
    {startTriggerEdge, oneOf<rising, falling>},
    {startTriggerSource, u"PFI0"},
    {sampleClockOutputTerminals, names},
    {startTriggerDelayUnits, ticks, oneOf<sampleClockPeriods, seconds, ticks>},
    {sampleClockDivisor, 100000u, atLeast(2u)},
    {timingSourceParameter, UINT32_MAX},
    {8941, 100u},
    {8942, 0u},
    {sampleClockWaitMode, oneOf<chipWait, poll, yield>},
    {9554, 0u},
    {9555, 0u},
    {syncPulseMode, none, oneOf<syncPulseDriver, syncPulseReceiver, none>},
};
inline constexpr tRow inputTiming[] = {
    {referenceTriggerOutputTerminals, names},
    {samplesPerChannel, 1000ul},
    {referenceTriggerHysteresis, 0.0, any},
    {referenceTriggerLevel, 0.0, any},
    {referenceTriggerSlope, oneOf<rising, falling>},
    {referenceTriggerWindowCondition, oneOf<windowAsIs, windowInverted>},
    {referenceTriggerWindowBottom, 0.0, any},
    {referenceTriggerWindowTop, 0.0, any},
    {referenceTriggerEdge, oneOf<rising, falling>},
    {pretriggerSamples, 2u, atLeast(2u)},
    {6251, oneOf<10265>},
    {inputSecondSize, 0ul},
    {9556, 0.0, between(0.0, 1e6)},
};
inline constexpr tRow pauseTrigger[] = {
    {pauseTriggerHysteresis, 0.0, any},
    {pauseTriggerLevel, 0.0, any},
    {pauseTriggerAnalogActiveLevel, oneOf<above, below>},
    {pauseTriggerWindowCondition, oneOf<windowLevelInverted, windowLevelAsIs>},
    {pauseTriggerWindowBottom, 0.0, any},
    {pauseTriggerWindowTop, 0.0, any},
    {pauseTriggerSource, u"PFI1"},
    {pauseTriggerDigitalActiveLevel, oneOf<levelInverted, levelAsIs>},
    {pauseTriggerOutputTerminals, names},
    {pauseTriggerCoupling, oneOf<dc>},
    {pauseTriggerWindowCoupling, oneOf<dc>},
};
inline constexpr tRow dividedTimebase[] = {
    {sampleMode, oneOf<value::finite, hardwareTimedSinglePoint, continuous>},
    {timebaseRate, 100e6, between(DBL_MIN, 100e6)},
    {timebaseSource, u"100MHzTimebase"},
    {startTriggerDelay, 4.0, any},
    {timebaseEdge, oneOf<rising, falling>},
    {referenceClock10MHzOutputTerminals, names},
};
inline constexpr tRow deltaSigmaTiming[] = {
    {timebaseSource, u""},
    {startTriggerDelay, oneOf<0.0>},
    {syncPulseOutputTerminals, names},
    {syncPulseSource, u"Software"},
    {engineDelay, 0.0, any},
    {commonEngineDelay, 0.0, any},
    {fixedEngineDelay, 0.0, any},
    {engineClockDivisor, 1u, atLeast(1u)},
    {pretriggerShift, 0u},
};
inline constexpr tRow resampledTiming[] = {
    {referenceClockRate, oneOf<100e6>},
    {sampleClockRate, 1000.0, any},
    {timebaseEdge, oneOf<rising, falling>},
    {12067, UINT32_MAX},
};

// Timing of inputs that convert sample by sample
inline constexpr tRow sampleLevelClock[] = {
    {referenceClockSource, u"None"},
    {referenceTriggerSource, u"PFI1"},
    {sampleClockSource, u"ai/SampleClockTimebase"},
    {referenceTriggerWindowCoupling, oneOf<dc>},
    {referenceTriggerCoupling, oneOf<dc>},
    {timingSource, oneOf<inputTimingSource, outputTimingSource>},
};
inline constexpr auto sampleLevelTiming =
    join(timing, inputTiming, pauseTrigger, dividedTimebase, sampleLevelClock,
         filterLines(openFilter, {sampleClockFilter, startTriggerFilter, pauseTriggerFilter, referenceTriggerFilter}));
inline constexpr tRow analogTriggerSources[] = {
    {referenceClockRate, oneOf<10e6, 20e6, 100e6>},
    {sampleTimingType, oneOf<onDemand, sampleClock, 10451>},
    {pauseTriggerAnalogSource, tChannelName{u"APFI0"}},
    {pauseTriggerWindowSource, tChannelName{u"APFI0"}},
    {referenceTriggerAnalogSource, tChannelName{u"APFI0"}},
    {referenceTriggerWindowSource, tChannelName{u"APFI0"}},
    {retrigger, flag},
};
inline constexpr auto analogTriggerTiming =
    join(analogTriggerSources, filterLines(openFilter, {referenceTriggerAnalogFilter, referenceTriggerWindowFilter,
                                                        pauseTriggerAnalogFilter, pauseTriggerWindowFilter}));

// Timing of resampling delta-sigma inputs
inline constexpr tRow resampledTrigger[] = {
    {sampleTimingType, oneOf<onDemand, sampleClock>},
    {referenceTriggerType, none, oneOf<analogEdge, analogWindow, digitalEdge, none>},
    {referenceTriggerAnalogSource, tChannelName{u""}},
    {referenceTriggerWindowSource, tChannelName{u""}},
};
inline constexpr auto resampledInputTiming =
    join(timing, inputTiming, deltaSigmaTiming, resampledTiming, resampledTrigger,
         filterLines(closedFilter, {startTriggerFilter, referenceTriggerFilter, referenceTriggerAnalogFilter,
                                    referenceTriggerWindowFilter}));
inline constexpr tRow resampledInputClock[] = {
    {timebaseRate, 0.0, between(DBL_MIN, 100e6)},
    {referenceTriggerSource, u"PFI1"},
    {referenceTriggerWindowCoupling, oneOf<dc>},
    {retrigger, flag},
    {vcxoDacCode, 2264u},
    {referenceTriggerCoupling, oneOf<dc>},
};

// Timing of resampling delta-sigma outputs
inline constexpr tRow resampledOutputClock[] = {
    {sampleMode, oneOf<value::finite, continuous>},
    {timebaseRate, 0.0, between(DBL_MIN, 100e6)},
    {samplesPerChannel, 1000ul, between(2ul, 4294967296ul)},
    {sampleTimingType, onDemand, oneOf<sampleClock>},
    {sampleClockSource, u"OnboardClock"},
    {6251, oneOf<10265>},
    {retrigger, flag},
    {vcxoDacCode, 2264u},
    {timingSource, oneOf<outputTimingSource>},
    {outputSecondSize, 0ul},
    {9556, 0.0, between(0.0, 1e6)},
    {additionalEngineDelay, 0.0, between(0.0, DBL_MAX)},
    {12540, 0u},
};
inline constexpr auto resampledOutputTiming = join(timing, deltaSigmaTiming, resampledTiming, resampledOutputClock,
                                                   filterLines(closedFilter, {startTriggerFilter}));

// Channels
inline constexpr tRow inputChannel[] = {
    {80, oneOf<10279>},
    {inputResolutionUnits, oneOf<bits>},
    {inputTransferMechanism, oneOf<onDemandTransfer, dma>},
    {channelType, oneOf<analogInput>},
    {inputMemoryMapped, flag},
    {6438, u""},
    {sampleDelay, 0.0, any},
    {scanlistFlag, 1u},
    {bypassCalibration, 0u},
};
inline constexpr tRow sampleLevelInput[] = {
    {coupling, oneOf<dc>},
    {inputVoltageUnits, oneOf<volts>},
    {6392, 0u},
    {9048, 1u},
};
inline constexpr auto sampleLevelChannel = join(inputChannel, sampleLevelInput);
inline constexpr tRow resampledInput[] = {
    {inputTransferCondition, oneOf<10241>},
    {rawSampleWidth, oneOf<32u>},
    {9048, 1u},
    {delayCompensation, 1u},
    {inputFilterDelay, 0.0, any},
    {inputDelayUnits, oneOf<seconds, sampleClockPeriods>},
    {inputExtraDelay, 0.0, any},
};
inline constexpr auto resampledChannel = join(inputChannel, resampledInput);
inline constexpr tRow bridgeChannel[] = {
    {coupling, oneOf<dc, ground>},
    {shuntCalibrationEnable, flag},
    {strainGageBridgeType, 10183},
    {inputVoltageUnits, oneOf<volts>},
    {inputTerminalConfiguration, oneOf<differential>},
    {autoZeroMode, oneOf<none>},
    {inputResolution, oneOf<24.0>},
    {inputMaximum, 10.0, any},
    {inputMinimum, -10.0, any},
    {bridgeNominalResistance, 350.0, atLeast(1e-07)},
    {excitationSource, oneOf<internal, external, none>},
    {excitationKind, oneOf<voltage>},
    {excitationCoupling, oneOf<dc>},
    {excitedMeasurement, oneOf<1u, 0u>},
    {inputTransferCondition, oneOf<10241>},
    {6392, 0u},
    {shuntCalibrationSelect, oneOf<firstShunt, secondShunt, bothShunts>},
    {rawDataCompressionType, oneOf<none, 12555, 12556>},
    {rawSampleWidth, oneOf<32u>},
    {9048, 1u},
    {inputFilterDelay, 0.0, any},
    {12358, flag},
    {inputDelayUnits, oneOf<seconds, sampleClockPeriods>},
    {12692, oneOf<0u>},
};
inline constexpr tRow resampledOutputChannel[] = {
    {outputGain, 0.0, any},
    {outputTransferMechanism, oneOf<dma>},
    {outputVoltageUnits, oneOf<volts>},
    {outputMaximum, 0.0, any},
    {outputMinimum, 0.0, any},
    {outputResolutionUnits, oneOf<bits>},
    {outputResolution, oneOf<24.0>},
    {dacRangeLow, -10.0, between(-10.0, 10.0)},
    {dacRangeHigh, 10.0, between(-10.0, 10.0)},
    {outputGainUnits, oneOf<decibels, ratio>},
    {useOnlyOnboardMemory, 0u},
    {outputTransferCondition, oneOf<whileNotFull, whenEmpty, whenHalfEmpty, 10240>},
    {channelType, oneOf<analogOutput>},
    {outputTerminalConfiguration, oneOf<differential, pseudoDifferential>},
    {outputMemoryMapped, 0u},
    {6438, u""},
    {idleOutputBehavior, idleAtLastLevel, oneOf<idleAtZero, off, idleAtLastLevel>},
    {bypassCalibration, 0u},
    {bypassResampler, 0u},
    {calibrationArea, oneOf<selfCalibrationArea, externalCalibrationArea>},
    {outputExtraDelay, 0.0, any},
    {outputDelay, 0.0, any},
    {outputDelayUnits, sampleClockPeriods, oneOf<seconds, sampleClockPeriods>},
};

// Internal diagnostic streams
inline constexpr tRow streamTiming[] = {
    {sampleMode, continuous, oneOf<value::finite, continuous>},
    {samplesPerChannel, 1000ul},
    {sampleTimingType, oneOf<sampleClock>},
    {referenceTriggerType, oneOf<none>},
    {pretriggerSamples, 2u, atLeast(2u)},
    {retrigger, oneOf<0u>},
    {inputSecondSize, oneOf<0ul>},
    {9554, 0u},
    {9555, 0u},
};
inline constexpr tRow streamChannel[] = {
    {inputMeasurementType, oneOf<voltage>},
    {inputVoltageUnits, oneOf<volts>},
    {inputTerminalConfiguration, oneOf<differential>},
    {inputTransferMechanism, onDemandTransfer, oneOf<dma>},
    {channelType, oneOf<analogInput>},
    {inputTransferCondition, oneOf<10241>},
    {inputMemoryMapped, oneOf<0u>},
    {rawSampleWidth, oneOf<32u>},
};
}  // namespace ranges
