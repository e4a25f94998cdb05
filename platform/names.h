#pragma once
// The names of all numbers that host and component share.
#include "platform/types.h"

namespace attribute {
inline constexpr i32 coupling = 100;                          // coupling of an input
inline constexpr i32 bridgeConfiguration = 135;               // bridge configuration
inline constexpr i32 shuntCalibrationEnable = 148;            // shunt calibration, 1: on
inline constexpr i32 excitationFrequency = 257;               // frequency of the excitation, hertz
inline constexpr i32 outputGain = 280;                        // gain of an output's range, in outputGainUnits
inline constexpr i32 groundReference = 304;                   // 1: the reference of an output is ground
inline constexpr i32 dacReferenceSource = 306;                // source of an output's reference
inline constexpr i32 outputTransferMechanism = 308;           // how samples get to an output
inline constexpr i32 counterInitialDelayTicks = 664;          // ticks before the pulse of the internal counter
inline constexpr i32 counterTimebaseSource = 825;             // timebase of the internal counter
inline constexpr i32 startTriggerOutputTerminals = 1412;      // terminals that put out the start trigger
inline constexpr i32 referenceTriggerOutputTerminals = 1424;  // terminals that put out the reference trigger
inline constexpr i32 inputMeasurementType = 1685;             // what an input measures
inline constexpr i32 angleUnits = 2167;                       // unit of angles
inline constexpr i32 rvdtSensitivity = 2307;                  // sensitivity of an RVDT, in rvdtSensitivityUnits
inline constexpr i32 lengthUnits = 2320;                      // unit of lengths
inline constexpr i32 lvdtSensitivity = 2361;                  // sensitivity of an LVDT, in lvdtSensitivityUnits
inline constexpr i32 strainGageBridgeType = 2434;             // bridge type of a strain gauge
inline constexpr i32 inputVoltageUnits = 4244;                // unit of an input's voltages
inline constexpr i32 inputTerminalConfiguration = 4247;       // terminal configuration of an input
inline constexpr i32 outputType = 4360;                       // what an output gives
inline constexpr i32 outputCurrentUnits = 4361;               // unit of an output's currents
inline constexpr i32 counterPulseTicks = 4457;                // length of the internal counter's pulse, ticks
inline constexpr i32 outputVoltageUnits = 4484;               // unit of an output's voltages
inline constexpr i32 outputMaximum = 4486;                  // highest value that an output is to give, volts or amperes
inline constexpr i32 outputMinimum = 4487;                  // lowest value that an output is to give, volts or amperes
inline constexpr i32 outputScaleName = 4488;                // custom scale of an output
inline constexpr i32 overwriteMode = 4625;                  // what happens to samples that nobody has read
inline constexpr i32 readTimeout = 4644;                    // time-out for reading, seconds
inline constexpr i32 sampleMode = 4864;                     // how long samples are taken
inline constexpr i32 sampleClockEdge = 4865;                // edge at which the source of the sample clock counts
inline constexpr i32 timebaseRate = 4867;                   // rate of the timebase, hertz
inline constexpr i32 timebaseSource = 4872;                 // source of the timebase
inline constexpr i32 samplesPerChannel = 4880;              // samples of each channel
inline constexpr i32 referenceClockRate = 4885;             // rate of the reference clock, hertz
inline constexpr i32 referenceClockSource = 4886;           // source of the reference clock
inline constexpr i32 timeShift = 4887;                      // shift of single points, seconds, never above 0
inline constexpr i32 sampleClockRate = 4932;                // sample rate, samples a second
inline constexpr i32 sampleTimingType = 4935;               // what times the samples
inline constexpr i32 pauseTriggerType = 4966;               // kind of the pause trigger
inline constexpr i32 pauseTriggerHysteresis = 4968;         // hysteresis of the pause trigger (bridges: volts)
inline constexpr i32 pauseTriggerLevel = 4969;              // level of the pause trigger (bridges: volts)
inline constexpr i32 pauseTriggerAnalogSource = 4976;       // channel or terminal of the pause trigger's level
inline constexpr i32 pauseTriggerAnalogActiveLevel = 4977;  // side of the level on which the task pauses
inline constexpr i32 pauseTriggerWindowSource = 4979;       // channel or terminal of the pause trigger's window
inline constexpr i32 pauseTriggerWindowCondition = 4980;    // where the task pauses, inside or outside the window
inline constexpr i32 pauseTriggerWindowBottom = 4981;       // pause trigger's window, lower end (bridges: volts)
inline constexpr i32 pauseTriggerWindowTop = 4982;          // pause trigger's window, upper end (bridges: volts)
inline constexpr i32 pauseTriggerSource = 4985;             // terminal of the digital pause trigger
inline constexpr i32 pauseTriggerDigitalActiveLevel = 4992;   // digital level at which the task pauses
inline constexpr i32 startTriggerType = 5011;                 // kind of the start trigger
inline constexpr i32 startTriggerEdge = 5124;                 // edge of the start trigger
inline constexpr i32 startTriggerSource = 5127;               // terminal of the start trigger
inline constexpr i32 referenceTriggerType = 5145;             // kind of the reference trigger
inline constexpr i32 referenceTriggerHysteresis = 5153;       // hysteresis of the reference trigger (bridges: volts)
inline constexpr i32 referenceTriggerLevel = 5154;            // level of the reference trigger (bridges: volts)
inline constexpr i32 referenceTriggerSlope = 5155;            // slope at which the reference trigger's level counts
inline constexpr i32 referenceTriggerAnalogSource = 5156;     // channel or terminal of the reference trigger's level
inline constexpr i32 referenceTriggerWindowSource = 5158;     // channel or terminal of the reference trigger's window
inline constexpr i32 referenceTriggerWindowCondition = 5159;  // whether entering or leaving the window triggers
inline constexpr i32 referenceTriggerWindowBottom = 5160;     // reference trigger's window, lower end (bridges: volts)
inline constexpr i32 referenceTriggerWindowTop = 5161;        // reference trigger's window, upper end (bridges: volts)
inline constexpr i32 referenceTriggerEdge = 5168;             // edge of the digital reference trigger
inline constexpr i32 referenceTriggerSource = 5172;           // terminal of the digital reference trigger
inline constexpr i32 pretriggerSamples = 5189;                // samples before the reference trigger
inline constexpr i32 regenerationMode = 5203;                 // whether old output samples may be played again
inline constexpr i32 writeTimeout = 5217;                     // time-out for writing, seconds
inline constexpr i32 outputImpedance = 5264;                  // output impedance, 40 or 600
inline constexpr i32 pauseTriggerOutputTerminals = 5653;      // terminals that put out the pause trigger
inline constexpr i32 timebase20MHzOutputTerminals = 5719;     // terminals that put out "20MHzTimebase"
inline constexpr i32 sampleClockOutputTerminals = 5731;       // terminals that put out the sample clock
inline constexpr i32 autoZeroMode = 5984;                     // auto-zero mode
inline constexpr i32 inputResolutionUnits = 5988;             // unit of inputResolution
inline constexpr i32 inputResolution = 5989;                  // resolution of an input's converter
inline constexpr i32 inputMaximum = 6109;                     // highest value to measure (bridges, resistances: volts)
inline constexpr i32 inputMinimum = 6110;                     // lowest value to measure (bridges, resistances: volts)
inline constexpr i32 inputScaleName = 6112;                   // custom scale of an input
inline constexpr i32 bridgeNominalResistance = 6124;          // nominal resistance of a bridge, ohms
inline constexpr i32 currentShuntLocation = 6130;             // place of the current-shunt resistor
inline constexpr i32 currentShuntResistance = 6131;           // resistance of the current shunt, ohms
inline constexpr i32 excitationSource = 6132;                 // source of the excitation
inline constexpr i32 excitationValue = 6133;                  // excitation of a sensor, volts or amperes
inline constexpr i32 excitationKind = 6134;                   // excitation by voltage or by current
inline constexpr i32 excitationCoupling = 6139;               // excitation by direct or alternating voltage
inline constexpr i32 excitedMeasurement = 6140;               // 0: an input with excitation measures plain voltage
inline constexpr i32 lowpassEnable = 6146;                    // lowpass filter, 1: on
inline constexpr i32 lowpassCutoffFrequency = 6147;           // cutoff of the lowpass filter, hertz
inline constexpr i32 inputRangeHigh = 6165;                   // upper end of an input's range
inline constexpr i32 inputRangeLow = 6166;                    // lower end of an input's range
inline constexpr i32 inputGainUnits = 6167;                   // unit of inputGain
inline constexpr i32 inputGain = 6168;                        // gain of an input's range
inline constexpr i32 inputTransferMechanism = 6177;           // how samples come from an input
inline constexpr i32 outputResolutionUnits = 6187;            // unit of outputResolution
inline constexpr i32 outputResolution = 6188;                 // resolution of an output's converter
inline constexpr i32 dacRangeLow = 6189;                      // lower end of an output's range
inline constexpr i32 dacRangeHigh = 6190;                     // upper end of an output's range
inline constexpr i32 allowGroundReference = 6192;             // 1: groundReference may be 1
inline constexpr i32 dacReferenceValue = 6194;                // reference of an output
inline constexpr i32 outputGainUnits = 6196;                  // unit of outputGain
inline constexpr i32 useOnlyOnboardMemory = 6202;             // 1: output samples stay in the module's memory
inline constexpr i32 outputTransferCondition = 6204;          // when an output asks for samples
inline constexpr i32 engineRate = 6216;         // rate of the sampling engine, hertz; asked for by single points
inline constexpr i32 sampleClockSource = 6226;  // source of the sample clock
inline constexpr i32 startTriggerDelay = 6230;  // delay after the start trigger, in startTriggerDelayUnits
inline constexpr i32 referenceTriggerWindowCoupling = 6231;  // coupling of the source of the reference trigger's window
inline constexpr i32 inputBufferSize = 6252;          // input buffer, samples per channel; 0: each read asks the module
inline constexpr i32 outputBufferSize = 6253;         // output buffer, samples per channel; 0: none
inline constexpr i32 channelType = 6271;              // analog or counter, input or output
inline constexpr i32 resistanceConfiguration = 6273;  // wires of a resistance measurement, 2 to 4
inline constexpr i32 excitationActualValue = 6275;    // excitation in use, volts or amperes
inline constexpr i32 inputTransferCondition = 6283;   // when input samples leave the module
inline constexpr i32 inputMemoryMapped = 6284;        // 1: input samples come through mapped memory
inline constexpr i32 outputTerminalConfiguration = 6286;  // terminal configuration of an output
inline constexpr i32 outputMemoryMapped = 6287;           // 1: output samples go through mapped memory
inline constexpr i32 startTriggerDelayUnits = 6344;       // unit of startTriggerDelay
inline constexpr i32 accessoryCoefficient1 = 6345;        // second coefficient of a terminal block's scaling
inline constexpr i32 accessoryCoefficient3 = 6346;        // fourth coefficient of a terminal block's scaling
inline constexpr i32 accessoryCoefficient2 = 6347;        // third coefficient of a terminal block's scaling
inline constexpr i32 acExcitationWireMode = 6349;         // wires of an AC excitation
inline constexpr i32 sampleClockDivisor = 6379;           // divisor from timebase to sample clock
inline constexpr i32 timebaseEdge = 6380;                 // edge at which the source of the timebase counts
inline constexpr i32 coldJunctionSensorType = 6385;       // sensor type of the cold junction
inline constexpr i32 physicalChannelName = 6389;          // a channel, "Dev1/ai0"; in calibrations a list of them
inline constexpr i32 retrigger = 6415;                    // 1: each start trigger starts the task again
inline constexpr i32 coldJunctionChannel = 6432;          // channel that measures the cold junction
inline constexpr i32 rangeInitializerClass = 6436;        // class that sets the ranges of a sensor's channel
inline constexpr i32 inputScalingCoefficients = 6448;     // polynomial that scales an input's codes, c0 first
inline constexpr i32 outputScalingCoefficients = 6449;    // polynomial that scales an output's values, c0 first
inline constexpr i32 vcxoDacCode = 6512;                  // code that tunes the module's oscillator
inline constexpr i32 coldJunctionCapability = 7506;       // cold-junction capability
inline constexpr i32 sampleDelay = 8552;                  // delay of an input's sample behind the sample clock, seconds
inline constexpr i32 scanlistFlag = 8586;                 // 1: the channel shares the settings of its scan
inline constexpr i32 inputSource = 8600;                  // signal that the input is connected to
inline constexpr i32 lvdtSensitivityUnits = 8602;         // unit of lvdtSensitivity
inline constexpr i32 rvdtSensitivityUnits = 8603;         // unit of rvdtSensitivity
inline constexpr i32 hardwareTimedOnDemand = 8608;        // 1: the module times outputs that are written on demand
inline constexpr i32 accessoryName = 8650;                // name of the terminal block
inline constexpr i32 positiveInputTerminal = 8654;        // printed name of an input's positive terminal
inline constexpr i32 negativeInputTerminal = 8655;        // printed name of an input's negative terminal
inline constexpr i32 shuntCalibrationSelect = 8661;       // shunt resistors to switch on
inline constexpr i32 quarterBridgeTerminal = 8677;        // printed name of the quarter-bridge terminal
inline constexpr i32 inputWaitMode = 8754;                // how reading waits for samples
inline constexpr i32 referenceTriggerCoupling = 8757;     // coupling of the source of the reference trigger's level
inline constexpr i32 pauseTriggerCoupling = 8758;         // coupling of the source of the pause trigger's level
inline constexpr i32 pauseTriggerWindowCoupling = 8759;   // coupling of the source of the pause trigger's window
inline constexpr i32 syncPulseOutputTerminals = 8764;     // terminals that put out the sync pulse
inline constexpr i32 syncPulseSource = 8765;              // source of the sync pulse
inline constexpr i32 engineDelay = 8766;                  // whole delay of the sampling engine, seconds
inline constexpr i32 commonEngineDelay = 8767;            // delay that all modules of a task keep, seconds
inline constexpr i32 idleOutputBehavior = 8768;           // what an output does without a task
inline constexpr i32 timingSource = 8783;                 // where the timing of a task comes from
inline constexpr i32 timingSourceParameter = 8784;        // number that goes with timingSource
inline constexpr i32 referenceClock10MHzOutputTerminals = 8814;  // terminals that put out "10MHzRefClock"
inline constexpr i32 lowRateMode = 8852;                         // low-rate mode of the converter
inline constexpr i32 inputSleepTime = 8880;                      // sleep while reading waits, seconds
inline constexpr i32 outputWaitMode = 8881;                      // how writing waits for room
inline constexpr i32 outputSleepTime = 8882;                     // sleep while writing waits, seconds
inline constexpr i32 deviceRangeLow = 8901;                      // lowest value that a module can measure or give
inline constexpr i32 deviceRangeHigh = 8902;                     // highest value that a module can measure or give
inline constexpr i32 maximumSampleClockRate = 8904;              // highest rate of the sample clock, samples a second
inline constexpr i32 maximumEngineRate = 8905;                   // highest value of engineRate, hertz
inline constexpr i32 powerUpVoltage = 8919;                      // output voltage at power-up, volts
inline constexpr i32 rawDataCompressionType = 8920;              // compression of raw data
inline constexpr i32 rawSampleWidth = 8922;                      // size of a raw sample, bits
inline constexpr i32 sampleClockWaitMode = 8943;      // how a single-point task waits for the next sample clock
inline constexpr i32 inputOnboardBufferSize = 8970;   // memory of the module, samples per input channel
inline constexpr i32 outputOnboardBufferSize = 8971;  // memory of the module, samples per output channel
inline constexpr i32 powerUpCurrent = 8973;           // output current at power-up, amperes
inline constexpr i32 inputSecondSize = 8980;          // second size of an input's transfer, needs a sample clock
inline constexpr i32 outputSecondSize = 8981;         // second size of an output's transfer, needs a sample clock
inline constexpr i32 accessoryClassProductID =
    8989;                               // product id that an accessory class stands for (configuration store)
inline constexpr i32 busFamily = 8998;  // bus family of a device class (configuration store)
inline constexpr i32 maximumInputRateOrZero = 9021;    // highest input rate, samples a second; 0: it can't be computed
inline constexpr i32 inputRangeHighEnds = 9022;        // upper ends of an input's ranges
inline constexpr i32 inputRangeLowEnds = 9023;         // lower ends of an input's ranges
inline constexpr i32 inputConverterResolution = 9025;  // resolution of the inputs, bits
inline constexpr i32 inputTerminalConfigurations = 9026;    // terminal configurations of the inputs
inline constexpr i32 outputSampleTimingTypes = 9028;        // sample timing types of the outputs
inline constexpr i32 maximumOutputRateOrZero = 9029;        // highest output rate, samples a second; 0: none
inline constexpr i32 outputConverterResolution = 9030;      // resolution of the outputs, bits
inline constexpr i32 outputRangeMagnitudes = 9032;          // upper ends of the output ranges
inline constexpr i32 inputTransferMechanisms = 9043;        // transfer mechanisms of the inputs
inline constexpr i32 outputTransferMechanisms = 9044;       // transfer mechanisms of the outputs
inline constexpr i32 largestOutput = 9045;                  // highest value that an output can give; 0: unknown
inline constexpr i32 smallestOutput = 9046;                 // lowest value that an output can give; 0: unknown
inline constexpr i32 accessoryStoreName = 9537;             // name of a connected accessory (configuration store)
inline constexpr i32 accessoryProductID = 9538;             // product id of a connected accessory
inline constexpr i32 underflowBehavior = 10593;             // underflow behaviour
inline constexpr i32 maximumInputRate = 10636;              // highest input rate, samples a second
inline constexpr i32 minimumInputRate = 10638;              // lowest input rate, samples a second
inline constexpr i32 hasSeveralInputs = 10639;              // 1: the module has several inputs
inline constexpr i32 inputVoltageRanges = 10640;            // input ranges for voltage
inline constexpr i32 inputCurrentRanges = 10641;            // input ranges for current
inline constexpr i32 inputGains = 10643;                    // gains of the input ranges, decibels
inline constexpr i32 inputCouplings = 10644;                // couplings of the inputs
inline constexpr i32 hasOutputSampleClock = 10646;          // 1: outputs can use a sample clock
inline constexpr i32 maximumOutputRate = 10647;             // highest output rate, samples a second
inline constexpr i32 minimumOutputRate = 10648;             // lowest output rate, samples a second
inline constexpr i32 outputVoltageRanges = 10651;           // output ranges for voltage
inline constexpr i32 outputCurrentRanges = 10652;           // output ranges for current
inline constexpr i32 outputGains = 10653;                   // gains of the output ranges, decibels
inline constexpr i32 outputTerminalConfigurations = 10659;  // terminal configurations of the outputs
inline constexpr i32 accessoryCoefficient0 = 10675;         // first coefficient of a terminal block's scaling
inline constexpr i32 inputNativeUnits = 10681;              // unit in which an input measures
inline constexpr i32 modelName = 10690;                     // model name of a device class (configuration store)
inline constexpr i32 backplaneClock = 10696;             // which clocks a device class can take (configuration store)
inline constexpr i32 excitationVoltages = 10697;         // excitations that the module offers, volts
inline constexpr i32 excitationCurrents = 10699;         // excitations that the module offers, amperes
inline constexpr i32 masterTimebaseRate = 10740;         // rate of "MasterTimebase", hertz
inline constexpr i32 deviceTimebaseRate = 10742;         // rate of the module's own timebase, hertz
inline constexpr i32 converterMode = 10745;              // how the conversion time is chosen
inline constexpr i32 bypassCalibration = 10748;          // 1: calibration constants are not applied
inline constexpr i32 excitationDacCode = 10758;          // code that sets the excitation
inline constexpr i32 bypassResampler = 10766;            // 1: samples are not resampled
inline constexpr i32 inputResistanceRanges = 10773;      // input ranges for resistance
inline constexpr i32 inputExcitedVoltageRanges = 10774;  // input ranges for voltage with excitation
inline constexpr i32 calibrationArea = 10775;            // which calibration constants apply
inline constexpr i32 functionType = 10776;               // waveform that an output generates
inline constexpr i32 functionFrequency = 10777;          // frequency of the generated tone, hertz
inline constexpr i32 functionAmplitude = 10778;          // amplitude of the generated tone, volts
inline constexpr i32 functionOffset = 10779;             // offset of the generated tone, volts
inline constexpr i32 packedSamples = 10785;              // 1: samples of 24 bits travel in 3 bytes
inline constexpr i32 timingEngine = 10790;               // number of the timing engine; 4294967295: not chosen
inline constexpr i32 overflowBehavior = 12028;           // overflow behaviour
inline constexpr i32 sampleClockTerminal = 12059;        // terminal of the sample clock in use
inline constexpr i32 timebaseTerminal = 12060;           // terminal of the timebase in use
inline constexpr i32 startTriggerTerminal = 12062;       // terminal of the start trigger in use
inline constexpr i32 referenceTriggerTerminal = 12063;   // terminal of the reference trigger in use
inline constexpr i32 pauseTriggerTerminal = 12064;       // terminal of the pause trigger in use
inline constexpr i32 useUserTuningWord = 12069;     // 1: userTuningWord and userClockDivisor set the converter clock
inline constexpr i32 userTuningWord = 12070;        // tuning word of the converter clock
inline constexpr i32 userClockDivisor = 12079;      // divisor of the converter clock
inline constexpr i32 converterEntry = 12139;        // number of the conversion time, from 1
inline constexpr i32 accessoryState = 12144;        // state of the terminal blocks (inputs)
inline constexpr i32 connectedAccessories = 12145;  // modules with a terminal block (inputs)
inline constexpr i32 detectionEnable = 12146;       // what a PXIe-R869 detects
inline constexpr i32 firstShuntResistance = 12152;  // resistance of the first shunt, ohms
inline constexpr i32 firstShuntActualResistance = 12153;   // measured resistance of the first shunt, ohms
inline constexpr i32 secondShuntResistance = 12154;        // resistance of the second shunt, ohms
inline constexpr i32 secondShuntActualResistance = 12155;  // measured resistance of the second shunt, ohms
inline constexpr i32 fixedEngineDelay = 12156;             // delay of the sampling engine alone, seconds
inline constexpr i32 additionalEngineDelay = 12157;        // additional delay, seconds
inline constexpr i32 engineClockDivisor = 12158;  // divisor of the converter clock that all modules of a task share
inline constexpr i32 syncPulseMode = 12160;       // part of a module in sharing the sync pulse
inline constexpr i32 accessoryIdentificationNumber =
    12163;                                           // identification number of an accessory (configuration store)
inline constexpr i32 accessoryDisconnected = 12164;  // no accessory any more (configuration store)
inline constexpr i32 syncPulseTerminal = 12165;      // terminal of the sync pulse in use
inline constexpr i32 counterTaskDelay = 12182;       // delay of the internal counter, sample periods; 0: it is not used
inline constexpr i32 canMasterSyncPulse = 12183;     // 1: the module can give others its sync pulse
inline constexpr i32 pretriggerShift = 12188;        // samples by which synchronization shifts pretriggerSamples
inline constexpr i32 strategyDelay = 12194;          // delay that synchronization gives every module, seconds
inline constexpr i32 delayCompensation = 12221;      // 1: the delay of filters is taken away
inline constexpr i32 installedFirmwareVersion = 12224;    // version of the installed firmware
inline constexpr i32 automaticFirmwareUpdate = 12225;     // automatic update of the firmware, 1: on
inline constexpr i32 inputBridgeRanges = 12240;           // input ranges for bridges
inline constexpr i32 internalInputs = 12248;              // names of the inner signals that can be measured
inline constexpr i32 inputSampleModes = 12252;            // sample modes of the inputs
inline constexpr i32 outputSampleModes = 12253;           // sample modes of the outputs
inline constexpr i32 inputFilterDelay = 12269;            // delay of an input's filter, in inputDelayUnits
inline constexpr i32 clocksPerSample = 12270;             // clocks from outside for each sample
inline constexpr i32 autoZeroChannel = 12272;             // inner channel that measures the zero
inline constexpr i32 autoZeroReference = 12273;           // name for the inner channel that measures the zero
inline constexpr i32 powerUpOutputBehaviors = 12366;      // what an output can do at power-up
inline constexpr i32 powerUpOutputBehavior = 12370;       // what an output does at power-up
inline constexpr i32 outputAccessoryState = 12371;        // state of the terminal blocks (outputs)
inline constexpr i32 outputConnectedAccessories = 12372;  // modules with a terminal block (outputs)
inline constexpr i32 powerAmplifierScaling = 12387;       // scaling of a power amplifier, {0, 1 / gain}
inline constexpr i32 powerAmplifierGain = 12389;          // gain of a power amplifier
inline constexpr i32 powerAmplifierOffset = 12390;        // offset of a power amplifier, volts
inline constexpr i32 inputDelayUnits = 12401;             // unit of an input's delays
inline constexpr i32 outputExtraDelay = 12402;            // additional delay of an output, in outputDelayUnits
inline constexpr i32 inputExtraDelay = 12404;             // additional delay of an input, in inputDelayUnits
inline constexpr i32 outputDelay = 12405;                 // whole delay of an output, in outputDelayUnits
inline constexpr i32 outputDelayUnits = 12406;            // unit of an output's delays
inline constexpr i32 availableFirmwareVersions = 12427;  // versions of the firmware that can be installed, newest first
inline constexpr i32 digitalFilterEnable = 12477;        // digital filter, 1: on
inline constexpr i32 digitalFilterType = 12478;          // digital filter: designed, or coefficients of one's own
inline constexpr i32 digitalFilterResponse = 12479;      // response of the digital filter
inline constexpr i32 digitalFilterOrder = 12480;         // order of the digital filter
inline constexpr i32 digitalFilterCutoffFrequency = 12481;    // cutoff of the digital filter, hertz
inline constexpr i32 digitalFilterCoefficients = 12487;       // coefficients of the digital filter
inline constexpr i32 digitalFilterCutoffFrequencies = 12488;  // cutoffs that the digital filter offers, hertz
inline constexpr i32 shuntCalibrationSource = 12490;          // source of the shunt calibration
inline constexpr i32 accessoryBridgeResistances = 12500;      // bridges that the terminal block completes, ohms
inline constexpr i32 sense = 12541;                           // where the excitation is sensed
inline constexpr i32 faultDetectionEnable = 12543;            // detection of wiring faults, 0: off
inline constexpr i32 wiringFault = 12544;                     // 1: a channel has a wiring fault
inline constexpr i32 wiringFaultChannels = 12545;             // channels with a wiring fault
inline constexpr i32 wiringFaultTexts = 12546;                // what is wrong with each of these channels
inline constexpr i32 specialChannel = 12548;                  // marks the channel in the stream of samples
inline constexpr i32 constantResetMask = 12550;               // calibration constants to reset
inline constexpr i32 digitalFilterTypes = 12551;              // kinds of digital filters that the module has
inline constexpr i32 sensePositiveTerminal = 12556;           // printed name of a channel's positive sense terminal
inline constexpr i32 senseNegativeTerminal = 12557;           // printed name of a channel's negative sense terminal
inline constexpr i32 shuntCalibrationTerminals = 12558;  // printed names of a channel's terminals for shunt calibration
inline constexpr i32 inputChargeRanges = 12561;          // input ranges for charge
inline constexpr i32 calibrationChecksum = 12587;        // checksum of the calibration data
inline constexpr i32 combinedInputs = 12611;             // 1: each input is measured with the one sixteen further on
inline constexpr i32 positiveInputTerminals = 12612;     // printed names of the positive terminals
inline constexpr i32 negativeInputTerminals = 12613;     // printed names of the negative terminals
inline constexpr i32 syncStrategyName = 12695;           // how the modules of the task are synchronized
inline constexpr i32 harmonicParametersA = 12737;        // first parameter of harmonics 2 to 8
inline constexpr i32 harmonicParametersB = 12738;        // second parameter of harmonics 2 to 8
inline constexpr i32 harmonicParametersC = 12739;        // third parameter of harmonics 2 to 8
inline constexpr i32 functionPhase = 12740;              // phase of the generated tone, degrees
inline constexpr i32 commonModeVoltage = 12748;          // common-mode voltage, volts; commonModeOffset goes before it
inline constexpr i32 commonModeOffset = 12752;           // offset of the common mode, volts

// Digital filters, each by the first of its five ids: enable, three values, synchronized.
inline constexpr i32 sampleClockFilter = 8734;              // digital filter at the sample clock, 1: on
inline constexpr i32 startTriggerFilter = 8739;             // digital filter at the start trigger, 1: on
inline constexpr i32 pauseTriggerFilter = 8744;             // digital filter at the pause trigger, 1: on
inline constexpr i32 referenceTriggerFilter = 11991;        // digital filter at the reference trigger, 1: on
inline constexpr i32 referenceTriggerAnalogFilter = 12006;  // digital filter at the reference trigger's level, 1: on
inline constexpr i32 referenceTriggerWindowFilter = 12011;  // digital filter at the reference trigger's window, 1: on
inline constexpr i32 pauseTriggerAnalogFilter = 12016;      // digital filter at the pause trigger's level, 1: on
inline constexpr i32 pauseTriggerWindowFilter = 12021;      // digital filter at the pause trigger's window, 1: on
}  // namespace attribute

namespace value {
inline constexpr i32 ac = 10045;                        // AC coupling
inline constexpr i32 dc = 10050;                        // DC coupling
inline constexpr i32 dma = 10054;                       // DMA transfer
inline constexpr i32 ground = 10066;                    // ground coupling
inline constexpr i32 nonReferencedSingleEnded = 10078;  // terminal configuration
inline constexpr i32 referencedSingleEnded = 10083;     // terminal configuration
inline constexpr i32 above = 10093;                     // active above the level
inline constexpr i32 allowRegeneration = 10097;         // old output samples may be played again
inline constexpr i32 analogEdge = 10099;                // trigger type
inline constexpr i32 analogInput = 10100;               // channel type
inline constexpr i32 analogLevel = 10101;               // trigger type
inline constexpr i32 analogOutput = 10102;              // channel type
inline constexpr i32 analogWindow = 10103;              // trigger type
inline constexpr i32 differential = 10106;              // terminal configuration
inline constexpr i32 below = 10107;                     // active below the level
inline constexpr i32 bits = 10109;                      // resolution unit
inline constexpr i32 continuous = 10123;                // sample mode
inline constexpr i32 counterInput = 10131;              // channel type
inline constexpr i32 counterOutput = 10132;             // channel type
inline constexpr i32 current = 10134;                   // measurement, output, excitation or power-up by current
inline constexpr i32 custom = 10137;                    // converter entry or filter coefficients given by the user
inline constexpr i32 decibels = 10138;                  // gain unit
inline constexpr i32 digitalEdge = 10150;               // trigger type
inline constexpr i32 digitalLevel = 10152;              // trigger type
inline constexpr i32 forbidRegeneration = 10158;        // old output samples must not be played again
inline constexpr i32 overwriteUnread = 10159;      // overwrite mode: new samples replace those that nobody has read
inline constexpr i32 windowAsIs = 10163;           // window condition of an edge: route not inverted
inline constexpr i32 everySample = 10164;          // auto-zero at every sample
inline constexpr i32 external = 10167;             // source or place outside the device
inline constexpr i32 falling = 10171;              // falling edge or slope: route inverted
inline constexpr i32 finite = 10178;               // sample mode
inline constexpr i32 fullBridge = 10182;           // bridge configuration
inline constexpr i32 halfBridge = 10187;           // bridge configuration
inline constexpr i32 lowpass = 10191;              // filter response
inline constexpr i32 levelInverted = 10192;        // level: route inverted
inline constexpr i32 longestConversion = 10195;    // converter entry with the longest conversion
inline constexpr i32 windowLevelInverted = 10199;  // window condition of a level: route inverted
inline constexpr i32 internal = 10200;             // source or place inside the device
inline constexpr i32 windowInverted = 10208;       // window condition of an edge: route inverted
inline constexpr i32 levelAsIs = 10214;            // level: route not inverted
inline constexpr i32 noBridge = 10228;             // bridge configuration of plain voltage and charge channels
inline constexpr i32 none = 10230;                 // no trigger, no excitation, no auto-zero, no compression, mode off
inline constexpr i32 whenEmpty = 10235;         // output transfer: the device asks for samples when its memory is empty
inline constexpr i32 whenHalfEmpty = 10239;     // output transfer
inline constexpr i32 whileNotFull = 10242;      // output transfer
inline constexpr i32 once = 10244;              // auto-zero once, before the task runs
inline constexpr i32 windowLevelAsIs = 10251;   // window condition of a level: route not inverted
inline constexpr i32 keepUnread = 10252;        // overwrite mode
inline constexpr i32 onDemandTransfer = 10264;  // transfer by single reads and writes
inline constexpr i32 pulseTicks = 10268;        // counter measurement type: pulse given in ticks
inline constexpr i32 quarterBridge = 10270;     // bridge configuration
inline constexpr i32 resistance = 10278;        // measurement type
inline constexpr i32 rising = 10280;            // rising edge or slope: route not inverted
inline constexpr i32 sampleClockPeriods = 10286;        // unit
inline constexpr i32 strainGauge = 10300;               // measurement type
inline constexpr i32 resistanceThermometer = 10301;     // measurement type
inline constexpr i32 thermistor = 10302;                // measurement type
inline constexpr i32 thermocouple = 10303;              // measurement type
inline constexpr i32 ticks = 10304;                     // unit
inline constexpr i32 builtInThermometer = 10311;        // measurement type
inline constexpr i32 ratio = 10316;                     // gain unit
inline constexpr i32 voltage = 10322;                   // measurement, output, excitation or power-up by voltage
inline constexpr i32 voltageWithExcitation = 10323;     // measurement type
inline constexpr i32 amperes = 10342;                   // unit
inline constexpr i32 volts = 10348;                     // unit
inline constexpr i32 lvdt = 10352;                      // measurement type
inline constexpr i32 rvdt = 10353;                      // measurement type
inline constexpr i32 accelerometer = 10356;             // measurement type
inline constexpr i32 seconds = 10364;                   // unit
inline constexpr i32 keepRegeneration = 10381;          // leaves the previous choice
inline constexpr i32 sampleClock = 10388;               // sample timing type
inline constexpr i32 onDemand = 10390;                  // sample timing type
inline constexpr i32 outputTimingSource = 12487;        // timing source of outputs; some inputs can take it, too
inline constexpr i32 firstShunt = 12513;                // shunt selection
inline constexpr i32 secondShunt = 12514;               // shunt selection
inline constexpr i32 bothShunts = 12515;                // shunt selection
inline constexpr i32 hardwareTimedSinglePoint = 12522;  // sample mode
inline constexpr i32 chipWait = 12523;                  // wait mode: the timing chip tells, where it can
inline constexpr i32 poll = 12524;                      // wait mode: look again at once
inline constexpr i32 yield = 12525;                     // wait mode: give the thread away, then look again
inline constexpr i32 bufferWait = 12547;                // wait mode: of a transfer with a buffer, which tells
inline constexpr i32 idleAtZero = 12526;                // idle output
inline constexpr i32 off = 12527;                       // output off
inline constexpr i32 idleAtLastLevel = 12528;           // idle output
inline constexpr i32 pseudoDifferential = 12529;        // terminal configuration
inline constexpr i32 inputTimingSource = 12530;         // timing source of inputs
inline constexpr i32 dmaEquivalent = 12590;             // transfer mechanism, handled like dma
inline constexpr i32 voltsPerVolt = 14663;              // native unit of bridges
inline constexpr i32 selfCalibrationArea = 14693;       // calibration area
inline constexpr i32 externalCalibrationArea = 14694;   // calibration area
inline constexpr i32 pxie = 14706;                      // bus family PXI Express
inline constexpr i32 shortestConversion = 14712;        // converter entry with the shortest conversion
inline constexpr i32 functionGenerator = 14750;         // output type
inline constexpr i32 syncPulseDriver = 15888;           // the device drives the sync pulse
inline constexpr i32 syncPulseReceiver =
    15889;                            // the device takes the sync pulse; set by the user: the pulse comes from outside
inline constexpr i32 bridge = 15908;  // measurement type
inline constexpr i32 designedFilter = 16071;  // filter type
inline constexpr i32 senseClear = 16095;      // sense flag 0 in the record
inline constexpr i32 senseSet = 16096;        // sense flag 1 in the record
inline constexpr i32 automatic = 16097;       // converter entry chosen from rate and channel count
inline constexpr i32 otherCharge = 16104;     // measurement type
inline constexpr i32 charge = 16105;          // measurement type
}  // namespace value

// What the parts of an error are. Behind a setting stands its value.
namespace report {
inline constexpr i32 channel = 0;                     // channel
inline constexpr i32 device = 1;                      // module
inline constexpr i32 sourceText = 5;                  // source
inline constexpr i32 allowedValues = 19;              // allowed
inline constexpr i32 context = 23;                    // what more is known
inline constexpr i32 conflictingValue = 25;           // value
inline constexpr i32 physicalChannel = 30;            // channel
inline constexpr i32 requestedChannel = 31;           // channel
inline constexpr i32 requestedValue = 36;             // value
inline constexpr i32 allowedNames = 42;               // allowed
inline constexpr i32 attribute = 43;                  // setting
inline constexpr i32 channelCount = 45;               // channels
inline constexpr i32 triggerMaster = 53;              // module of the reference trigger
inline constexpr i32 taskChannel = 69;                // channel of the task
inline constexpr i32 rate = 81;                       // samples a second
inline constexpr i32 value = 83;                      // value
inline constexpr i32 neededSamples = 84;              // samples that the module's memory would have to hold
inline constexpr i32 minimumSamples = 85;             // fewest samples
inline constexpr i32 header86 = 86;                   // setting
inline constexpr i32 requestedPhysicalChannel = 108;  // channel
inline constexpr i32 channelList = 109;               // channels
inline constexpr i32 blockingAttribute = 111;         // setting in the way
inline constexpr i32 terminal = 112;                  // terminal
inline constexpr i32 upperBound = 115;                // highest allowed
inline constexpr i32 lowerBound = 116;                // lowest allowed
inline constexpr i32 maximumRate = 123;               // highest rate, samples a second
inline constexpr i32 rateLimit = 136;                 // highest rate, samples a second
inline constexpr i32 scaleName = 145;                 // custom scale
inline constexpr i32 secondChannel = 149;             // other channel
inline constexpr i32 minimum = 152;                   // lowest allowed
inline constexpr i32 maximum = 153;                   // highest allowed
inline constexpr i32 relatedAttribute = 166;          // setting
inline constexpr i32 allowedEnumValues = 171;         // allowed
inline constexpr i32 header174 = 174;                 // opens a group
inline constexpr i32 windowLow = 179;                 // lowest allowed
inline constexpr i32 windowHigh = 180;                // highest allowed
inline constexpr i32 suggestedLimit = 196;            // would be accepted
inline constexpr i32 supportedValues = 197;           // allowed
inline constexpr i32 timeout = 200;                   // time-out, seconds
inline constexpr i32 frequency = 204;                 // frequency, hertz
inline constexpr i32 maximumSamples = 205;            // most samples
inline constexpr i32 limit = 206;                     // highest allowed
inline constexpr i32 requiredValue = 207;             // needed
inline constexpr i32 expectedRms = 236;               // expected, RMS
inline constexpr i32 givenRms = 237;                  // found, RMS
inline constexpr i32 outputType = 254;                // output type
inline constexpr i32 availableSamples = 263;          // samples that the module's memory holds
inline constexpr i32 coefficientCount = 275;          // coefficients
inline constexpr i32 neededValue = 277;               // needed
inline constexpr i32 accessory = 295;                 // terminal block
inline constexpr i32 header304 = 304;                 // setting
inline constexpr i32 minimumRate = 363;               // lowest rate, samples a second
inline constexpr i32 neededTriggerType = 387;         // needed trigger
inline constexpr i32 pointsTaken = 404;               // calibration points taken
inline constexpr i32 pointsNeeded = 405;              // calibration points needed
inline constexpr i32 clockMaster = 410;               // module of the clock
inline constexpr i32 alternatives = 434;              // allowed
}  // namespace report

// Commands of the driver channel.
inline constexpr u32 kDriverCmdStartDevice = 1;
inline constexpr u32 kDriverCmdAdapterControl2 = 2;
inline constexpr u32 kDriverCmdAdapterControl3 = 3;
inline constexpr u32 kDriverCmdBeginTEDSAccess = 5;
inline constexpr u32 kDriverCmdEndTEDSAccess = 6;
inline constexpr u32 kDriverCmdSetDeviceEnabled = 8;
inline constexpr u32 kDriverCmdGetProductID = 11;
inline constexpr u32 kDriverCmdBeginStorageWrite = 12;
inline constexpr u32 kDriverCmdEndStorageWrite = 13;
inline constexpr u32 kDriverCmdControl16 = 16;
inline constexpr u32 kDriverCmdGetSimulated = 19;
inline constexpr u32 kDriverCmdWriteAccessoryEEPROM = 42;
inline constexpr u32 kDriverCmdReadAccessoryEEPROM = 45;
inline constexpr u32 kDriverCmdRefreshAccessoryEEPROM = 47;
inline constexpr u32 kDriverCmdGetAccessoryIdentity = 49;
inline constexpr u32 kDriverCmdLeaveUpdateMode = 60;
inline constexpr u32 kDriverCmdGetFirmwareVersionWords = 61;
inline constexpr u32 kDriverCmdGetSerialNumber = 62;
inline constexpr u32 kDriverCmdCheckNormalMode = 63;
inline constexpr u32 kDriverCmdGetFlashRegion = 64;
inline constexpr u32 kDriverCmdReadFlash = 65;
inline constexpr u32 kDriverCmdWriteFlash = 66;
inline constexpr u32 kDriverCmdEnterUpdateMode = 67;
inline constexpr u32 kDriverCmdAccessoryChanged = 70;
inline constexpr u32 kDriverCmdAccessoryScanDone = 71;
inline constexpr u32 kDriverCmdEraseFlash = 75;
inline constexpr u32 kDriverCmdSetVCXOCalDac = 80;
inline constexpr u32 kDriverCmdReportUpdateFailure = 81;
inline constexpr u32 kDriverCmdSetTrimCapacitors = 82;

namespace action {  // what a task tells each of its supervisors, in the order of its life
inline constexpr u32 commit = 1;
inline constexpr u32 start = 2;
inline constexpr u32 stop = 3;
inline constexpr u32 uncommit = 4;
inline constexpr u32 timingStart = 4100;       // before the starts of the same list
inline constexpr u32 timingStop = 4101;        // after the stops of the same list
inline constexpr u32 timingArm = 0x68686F7A;   // after timingStart, before the data start
inline constexpr u32 strategyCommit = 622064;  // the four codes between a synchronization strategy and its lists
inline constexpr u32 strategyStart = 622065;
inline constexpr u32 strategyStop = 622066;
inline constexpr u32 strategyUncommit = 622067;
}  // namespace action

// Messages to supervisors. A number means something only to its receiver.
// EEPROM supervisor (storage commands)
inline constexpr u32 kRuntimeMsgSelectArea = 255;
inline constexpr u32 kRuntimeMsgQueryArea = 256;
inline constexpr u32 kRuntimeMsgQueryAreaLayout = 257;
inline constexpr u32 kRuntimeMsgQueryRegion = 258;
inline constexpr u32 kRuntimeMsgBeginRead = 261;
inline constexpr u32 kRuntimeMsgBeginWrite = 262;
inline constexpr u32 kRuntimeMsgEndAccess = 263;
inline constexpr u32 kRuntimeMsgWriteBytes = 264;
inline constexpr u32 kRuntimeMsgWriteByte = 265;
inline constexpr u32 kRuntimeMsgReadBytes = 266;
inline constexpr u32 kRuntimeMsgReadBlock = 268;
inline constexpr u32 kRuntimeMsgCommitArea = 269;
inline constexpr u32 kRuntimeMsgDropPending = 270;       // what was written and is not committed
inline constexpr u32 kRuntimeMsgCopyExternalArea = 271;  // to the area of the self-calibration
inline constexpr u32 kRuntimeMsgCalibrationCommand = 274;
inline constexpr u32 kRuntimeMsgReadCalConstant = 276;
inline constexpr u32 kRuntimeMsgWriteProperty = 278;
inline constexpr u32 kRuntimeMsgReadProperty = 280;
inline constexpr u32 kRuntimeMsgWriteStringWithId = 281;
inline constexpr u32 kRuntimeMsgWriteString = 282;
inline constexpr u32 kRuntimeMsgReadStringWithId = 283;
inline constexpr u32 kRuntimeMsgReadString = 284;
inline constexpr u32 kRuntimeMsgOpenAccess = 285;
inline constexpr u32 kRuntimeMsgQueryState = 286;
inline constexpr u32 kRuntimeMsgEraseRange = 288;
inline constexpr u32 kRuntimeMsgCloseAccess = 289;
// temperature sensor
inline constexpr u32 kRuntimeMsgReadTemperatureSensors = 256;
// TCXO counter
inline constexpr u32 kRuntimeMsgReadTCXOCount = 257;
// calibration source
inline constexpr u32 kRuntimeMsgWriteSourceOutput = 920;
inline constexpr u32 kRuntimeMsgEnableSourceOutput = 921;
// R838 DAC supervisor
inline constexpr u32 kRuntimeMsgGroundReferenceOn = 257;
inline constexpr u32 kRuntimeMsgGroundReferenceOff = 258;
inline constexpr u32 kRuntimeMsgQueryCurrentOutputs = 259;
inline constexpr u32 kRuntimeMsgQueryVoltageOutputs = 261;
// timing controllers
inline constexpr u32 kRuntimeMsgChangeInputDivisor = 0x696E7075;  // new sample-clock divisor of a running task
inline constexpr u32 kRuntimeMsgChangeOutputDivisor = 257;
inline constexpr u32 kRuntimeMsgReadTimedOut = 0x696E7078;  // a software-timed read ran out of time
// power amplifier
inline constexpr u32 kRuntimeMsgWriteAttribute12386 = 257;
inline constexpr u32 kRuntimeMsgReadAttribute12386 = 258;
inline constexpr u32 kRuntimeMsgReadAttribute12388 = 259;
// single-point controller
inline constexpr u32 kRuntimeMsgWaitForSampleClock = 400;
inline constexpr u32 kRuntimeMsgSetTimeoutAndWait = 401;
// TEDS supervisor
inline constexpr u32 kRuntimeMsgTEDSRead = 410;
inline constexpr u32 kRuntimeMsgTEDSWrite = 411;
inline constexpr u32 kRuntimeMsgTEDSQuery2 = 412;
inline constexpr u32 kRuntimeMsgTEDSQuery3 = 413;
inline constexpr u32 kRuntimeMsgTEDSSet4 = 414;
inline constexpr u32 kRuntimeMsgTEDSQuery5 = 415;
// timing-engine peer
inline constexpr u32 kRuntimeMsgGetTimingEngine = 440;
// remote calibration manager
inline constexpr u32 kRuntimeMsgGetCalibrationDate = 502;
inline constexpr u32 kRuntimeMsgGetCalibrationTemperature = 503;
inline constexpr u32 kRuntimeMsgGetCalibrationInfoString = 505;
inline constexpr u32 kRuntimeMsgGetCalibrationInfoStringMaxLength = 506;
inline constexpr u32 kRuntimeMsgIsSelfCalibrationSupported = 507;
inline constexpr u32 kRuntimeMsgSelfCalibrate = 508;
inline constexpr u32 kRuntimeMsgGetExternalCalibrationInterval = 509;
inline constexpr u32 kRuntimeMsgSetCalibrationInfoString = 513;
// Corvik channel interface
inline constexpr u32 kRuntimeMsgQueryFlaggedChannelsA = 800;
inline constexpr u32 kRuntimeMsgQueryFlaggedChannelsB = 801;
// accessory supervisor
inline constexpr u32 kRuntimeMsgAccessoryValue = 802;
// Orlin channel interface
inline constexpr u32 kRuntimeMsgStageShuntState = 803;
inline constexpr u32 kRuntimeMsgApplyShuntStates = 804;
// other channel interfaces
inline constexpr u32 kRuntimeMsgQueryFlaggedChannels = 805;
// calibration accessory
inline constexpr u32 kRuntimeMsgConfigureAccessoryChannel = 69;
inline constexpr u32 kRuntimeMsgSelectCalChannel = 809;
inline constexpr u32 kRuntimeMsgFloatRemoteSense = 810;
inline constexpr u32 kRuntimeMsgDisconnectExcitation = 813;
inline constexpr u32 kRuntimeMsgReleaseAccessory = 814;
// LED supervisor
inline constexpr u32 kRuntimeMsgSetLEDState = 811;
inline constexpr u32 kRuntimeMsgGetLEDState = 812;
// Fendra fault detection
inline constexpr u32 kRuntimeMsgQueryWiringFaults = 908;
inline constexpr u32 kRuntimeMsgQueryFaultedChannels = 909;
// Zaphel timing engine
inline constexpr u32 kRuntimeMsgSetPathSource = 3233;
inline constexpr u32 kRuntimeMsgSetTriggerSource = 3234;

namespace accessoryQueue {
inline constexpr u32 postEvent = 0;
inline constexpr u32 fetchEvent = 1;
inline constexpr u32 registerWakeUpEvent = 2;
inline constexpr u32 unregisterWakeUpEvent = 3;
inline constexpr u32 beginStop = 4;
inline constexpr u32 stopThread = 2;         // event kind
inline constexpr u32 deviceInitialized = 3;  // event kind
}  // namespace accessoryQueue

namespace storage {
inline constexpr u32 linearityC3 = 15;
inline constexpr u32 linearityC2 = 16;
inline constexpr u32 linearityC1OrGain = 17;
inline constexpr u32 linearityC0OrOffset = 18;
inline constexpr u32 linearityOrder = 19;             // constant kind, one byte
inline constexpr u32 calibrationDate = 14687;         // property: date of the selected area, u64 seconds
inline constexpr u32 calibrationTemperature = 14688;  // property: its temperature, f32
inline constexpr u32 informationString = 14690;       // string: calibration information
inline constexpr u32 fixedPassword = 14691;           // string: accepted too, never written
inline constexpr u32 password = 14692;                // string: tried first, and the one that a password change writes
inline constexpr u32 channelReferences = 15914;       // property: one f32 per channel
inline constexpr u32 trimPotentiometers = 16140;      // property: one byte per channel
}  // namespace storage

namespace deviceProperty {
inline constexpr u32 productID = 0x58C00010;     // selects the capability record
inline constexpr u32 required23 = 0x58C00023;    // must be non-zero for stored calibration data
inline constexpr u32 simulated = 0x58C00025;     // non-zero for a simulated device
inline constexpr u32 deviceStatus = 0x5AC00024;  // non-zero becomes the caller's status
}  // namespace deviceProperty

inline constexpr u32 calibrationBlobInterface = 0xE2C00014;
inline constexpr i32 resultUnavailable = static_cast<i32>(0x80040309), resultFailed = static_cast<i32>(0x80004005);

namespace calibrationKey {
inline constexpr i32 toneFrequency = 6507;      // out: frequency to measure, 22000.0
inline constexpr i32 point = 8553;              // which of three points, below
inline constexpr i32 referenceValue = 8960;     // reference, level, reading or temperature of the step
inline constexpr i32 step = 8962;               // step code, below
inline constexpr i32 referenceVoltage = 10718;  // voltage of the outside source
inline constexpr i32 procedure = 10757;         // of namespace calibrationProcedure
inline constexpr i32 referenceValues = 12294;   // one reference for each channel
inline constexpr i32 timebaseDone = 12412;      // out: 1 when no timebase step is left
}  // namespace calibrationKey

namespace calibrationPoint {
inline constexpr i32 zero = value::none;
inline constexpr i32 low = 12467;
inline constexpr i32 high = 14813;
}  // namespace calibrationPoint

namespace calibrationStep {
inline constexpr i32 adjustTimebase = 15852;
inline constexpr i32 adjustWithReference = 15910;  // of modules with a source of their own
inline constexpr i32 adjustCorvik = 15911;
inline constexpr i32 adjustOrlin = 15912;
inline constexpr i32 setUpOrlin = 15913;
inline constexpr i32 adjustInput = 15949;
inline constexpr i32 adjustTesk = 15979;
inline constexpr i32 outputLevel = 16012;
inline constexpr i32 adjustWithMeasuredLevel = 16013;
inline constexpr i32 adjustHaddix = 16024;
inline constexpr i32 setUpZaphelTimebase = 16038;
inline constexpr i32 adjustZaphelTimebase = 16043;
inline constexpr i32 adjustGrolt = 16049;
inline constexpr i32 setUpGrolt = 16050;
inline constexpr i32 adjustZaphelOutput = 16058;
inline constexpr i32 setUpZaphelOutput = 16059;
inline constexpr i32 adjustR814 = 16086;
inline constexpr i32 setUpR814 = 16087;
inline constexpr i32 adjustR815 = 16088;
inline constexpr i32 setUpR815 = 16089;
inline constexpr i32 adjustR816 = 16090;
inline constexpr i32 setUpR816 = 16091;
inline constexpr i32 adjustR817 = 16092;
inline constexpr i32 setUpR817 = 16093;
inline constexpr i32 setUpNessik = 16110;
inline constexpr i32 adjustHalvek = 16135;
inline constexpr i32 adjustR573 = 16172;
inline constexpr i32 adjustR573Timebase = 16173;
}  // namespace calibrationStep

namespace code {
inline constexpr i32 analysisOutOfMemory = -20001;         // no memory for the analysis
inline constexpr i32 analysisLengthTooSmall = -20003;      // a length is below 1
inline constexpr i32 rampTooShortOpen = -20005;            // a ramp without its end point needs 1 sample
inline constexpr i32 rampTooShortClosed = -20006;          // a ramp with its end point needs 2 samples
inline constexpr i32 toneRecordTooShort = -20007;          // a tone needs 3 samples to be found
inline constexpr i32 runWidthOutOfRange = -20013;          // the width must lie between 1 and the length
inline constexpr i32 negativeSampleInterval = -20016;      // the sample interval is below 0
inline constexpr i32 analysisSelectorOutOfRange = -20061;  // no such window, ramp or kind of export
inline constexpr i32 logarithmicRampNotPositive = -20140;  // both ends of a logarithmic ramp must be above 0
inline constexpr i32 transformLengthMismatch = -20999;     // the length is not the one that the transform was made for
inline constexpr i32 incompatible =
    -50000;  // they don't fit together: versions, or internal channels of different rates
inline constexpr i32 noFrontEndRules = -50002;              // nothing is known about the inputs of this model
inline constexpr i32 selectorOutOfRange = -50003;           // no such number or choice
inline constexpr i32 notFound = -50004;                     // something that is needed is missing
inline constexpr i32 valueTooLarge = -50005;                // the value is too large
inline constexpr i32 outsideTable = -50007;                 // outside the data or the table
inline constexpr i32 registerNotReadable = -50009;          // the register can't be read
inline constexpr i32 registerNotWritable = -50012;          // the register can't be written
inline constexpr i32 internalInconsistency = -50150;        // settings, values or modules don't fit, or one is missing
inline constexpr i32 countTooLarge = -50175;                // the number is too large
inline constexpr i32 registryReadFailed = -50202;           // the installation can't be read
inline constexpr i32 fileOrKeyNotOpened = -50204;           // a file of the installation can't be opened
inline constexpr i32 fileSeekFailed = -50206;               // a file can't be read at its place
inline constexpr i32 fileTooShort = -50207;                 // a file is shorter than it says
inline constexpr i32 imageSizeWrong = -50209;               // the firmware has a wrong size
inline constexpr i32 componentTooOld = -50252;              // the program needs a newer dedoza
inline constexpr i32 callerTooOld = -50253;                 // the program is too old for this dedoza
inline constexpr i32 notSupported = -50256;                 // this can't be done
inline constexpr i32 noCalibrationCapability = -50303;      // the device can't be calibrated
inline constexpr i32 outOfMemory = -50352;                  // no memory is left
inline constexpr i32 calibrationStoreUnavailable = -50400;  // the store of calibration data can't be reached
inline constexpr i32 configurationUnavailable = -50401;   // the configuration can't be read, or the module is not in it
inline constexpr i32 containerCannotGrow = -52000;        // a list can't grow
inline constexpr i32 lengthTooLarge = -52005;             // a text is too long
inline constexpr i32 threadCallFailed = -52008;           // a thread can't be started
inline constexpr i32 noThread = -52010;                   // there is no thread
inline constexpr i32 threadRunning = -52016;              // the thread runs already
inline constexpr i32 bufferTooSmall = -52019;             // the buffer is too small
inline constexpr i32 abstractClass = -88306;              // no object can be made of this class
inline constexpr i32 runtimeWaitTimedOut = -88700;        // the module did not answer in time
inline constexpr i32 aborted = -88709;                    // reading or writing was aborted
inline constexpr i32 wrongClass = -89000;                 // a value or an object is of the wrong kind
inline constexpr i32 terminalOwnerUnknown = -89129;       // it is unclear which module has the terminal
inline constexpr i32 referenceClockNotAccepted = -89136;  // "PXI_Clk10" can't be the reference clock
inline constexpr i32 readTimedOutByTask = -200010;        // samples, or the end of the task, did not come in time
inline constexpr i32 inputStatusBit11 = -200019;          // the input reports a fault (bit 11)
inline constexpr i32 channelNameInvalid = -200050;  // the channel is unknown, or its name lacks the module: "Dev1/ai0"
inline constexpr i32 tooManyChannels = -200071;     // too many channels
inline constexpr i32 duplicateChannel = -200072;    // the channel is in the task already
inline constexpr i32 valueOutOfRange = -200077;     // the value is not allowed
inline constexpr i32 limitsReversed = -200082;      // no range lies between these limits
inline constexpr i32 noReaderOrWriter = -200092;    // the task has no inputs to read, or no outputs to write
inline constexpr i32 noChannels = -200099;          // no channel is named
inline constexpr i32 settingsDiffer = -200106;      // all channels must have the same setting
inline constexpr i32 passwordTooLong = -200109;     // the new password is too long
inline constexpr i32 passwordWrong = -200110;       // the password is wrong
inline constexpr i32 wrongSession = -200112;        // there is no such calibration session
inline constexpr i32 rateNotDerivable = -200132;    // the rate of the timebase is missing
inline constexpr i32 delayNeedsTimebase = -200149;  // a delay in this unit needs the rate of a timebase
inline constexpr i32 dataFormatInvalid = -200152;   // calibration data or the scaling of a terminal block can't be read
inline constexpr i32 referenceOutOfRange = -200153;            // the reference value is outside its limits
inline constexpr i32 referenceResistanceOutOfRange = -200155;  // the reference resistance is outside its limits
inline constexpr i32 referenceFrequencyOutOfRange = -200156;   // the reference frequency is outside its limits
inline constexpr i32 calibrationFailed = -200157;              // a measurement or a constant is outside its limits
inline constexpr i32 memoryMappedOutputNotSupported =
    -200169;                                               // this way of transfer allows no mapped memory for outputs
inline constexpr i32 unknownPhysicalChannel = -200170;     // there is no such channel
inline constexpr i32 attributeNotSupported = -200197;      // the module has no such property
inline constexpr i32 tooFewPostTriggerSamples = -200213;   // too few samples after the reference trigger
inline constexpr i32 analogTriggerNotSupported = -200214;  // the module has no analog trigger
inline constexpr i32 memoryMappedInputNotSupported = -200215;  // the module has no mapped memory for inputs
inline constexpr i32 bufferWithOnDemand = -200217;             // a task on demand has no buffer
inline constexpr i32 mechanismWithOnDemand = -200218;          // a task on demand can't use this way of transfer
inline constexpr i32 channelsNotConsecutive = -200219;         // output channels must follow one another
inline constexpr i32 timebaseNotSettable = -200231;            // the timebase can't be chosen here
inline constexpr i32 excitationDiffers = -200257;  // the channels share one excitation, but ask for different ones
inline constexpr i32 triggerAttributeConflict = -200261;  // two triggers need the same setting with different values
inline constexpr i32 triggerWithOnDemand = -200262;       // a trigger needs a sample clock
inline constexpr i32 triggerSourceNotInTask = -200265;  // the source of an analog trigger must be a channel of the task
inline constexpr i32 acquisitionComplete = -200278;     // all samples of a finite task have been read
inline constexpr i32 tooManyPostTriggerSamples = -200306;    // too many samples
inline constexpr i32 timebaseRateConflict = -200308;         // the rate is not that of the named timebase
inline constexpr i32 requiredPropertyZero = -200324;         // the module has no stored calibration data
inline constexpr i32 rateTooHighForTimebase = -200332;       // the sample rate is too high
inline constexpr i32 startDelayTooSmall = -200333;           // the start delay is too short
inline constexpr i32 startDelayTooLarge = -200334;           // the start delay is too long
inline constexpr i32 noTemperatureSensor = -200338;          // the module has no temperature sensor
inline constexpr i32 bufferExceedsOnboardMemory = -200341;   // the buffer does not fit the module's memory
inline constexpr i32 scaledRangeEmpty = -200357;             // the custom scale leaves no range
inline constexpr i32 referenceTriggerNeedsFinite = -200358;  // a reference trigger needs a finite number of samples
inline constexpr i32 inputStatusBit10 = -200361;             // the input reports a fault (bit 10)
inline constexpr i32 duplicateOutputChannel = -200371;       // two channels drive the same output
inline constexpr i32 sampleClockNotRoutable = -200414;       // this source can't be the sample clock
inline constexpr i32 channelsNotSupported = -200430;         // the module has no channels that a task could use
inline constexpr i32 startDelayNotAllowed = -200436;         // another setting rules out a start delay
inline constexpr i32 externalLinearityListWrong = -200437;   // the constants of an outside calibration need 4 values
inline constexpr i32 timebaseFarOff = -200441;               // the measured frequency is 5 % or more off
inline constexpr i32 calibrationIncomplete = -200443;        // some calibration points are missing
inline constexpr i32 channelsDoNotFit =
    -200444;  // these channels can't be calibrated at once, or belong to another module
inline constexpr i32 calibrationNotSupported = -200445;  // the module can't be calibrated in this way
inline constexpr i32 referenceAmplitudeWrong = -200446;  // the reference signal is too weak or too strong
inline constexpr i32 attributeNotAvailable = -200452;    // there is no such setting here, or not for this measurement
inline constexpr i32 timeoutInvalid = -200453;           // the time-out is negative or too long
inline constexpr i32 outputStreamOperationNotSupported = -200454;  // the output can't do this
inline constexpr i32 inputStreamOperationNotSupported = -200455;   // the input can't do this
inline constexpr i32 readTimedOut = -200474;                       // fewer samples than wanted have come in time
inline constexpr i32 waitTimedOut = -200475;                       // the next sample clock did not come in time
inline constexpr i32 noTimingExpert = -200477;                     // the module has no timing to be set
inline constexpr i32 channelDeviceNotInTask = -200482;             // the module of this channel is not in the task
inline constexpr i32 channelNotInTask = -200486;                   // the channel is not in the task
inline constexpr i32 newRateTooHigh = -200490;                     // the new rate is too high for the running task
inline constexpr i32 readBackInaccurate = -200509;  // the converter that reads outputs back is too far off
inline constexpr i32 coercedLimitOutsideDevice =
    -200535;  // the limit fits the custom scale, but its range leaves that of the module
inline constexpr i32 limitOutsideDevice = -200536;  // the limit fits the custom scale, but the module does not reach it
inline constexpr i32 valueOutsideScale = -200537;   // the value is outside the custom scale
inline constexpr i32 noSelfCalibrationDate = -200541;         // the module has no date of a self-calibration
inline constexpr i32 noSelfCalibrationTemperature = -200542;  // the module has no temperature of a self-calibration
inline constexpr i32 noCalibrationDate = -200543;             // the module has no date of a calibration
inline constexpr i32 noCalibrationTemperature = -200544;      // the module has no temperature of a calibration
inline constexpr i32 selfCalibrationFailed =
    -200545;                                      // the self-calibration has measured something that can't be right
inline constexpr i32 adjustmentFailed = -200546;  // the calibration has measured something that can't be right
inline constexpr i32 selfLinearityListWrong = -200549;    // the constants of a self-calibration need 4 values
inline constexpr i32 attributeLocked = -200557;           // this can't change while the task runs
inline constexpr i32 bufferAttributePerDevice = -200558;  // each module of the task has its own buffer: ask one of them
inline constexpr i32 tooManySamplesWithPretrigger = -200575;  // too many samples with this pretrigger count
inline constexpr i32 missingChannel = -200604;                // there is no channel to compare with
inline constexpr i32 onboardMemoryNeedsRegeneration =
    -200656;                                            // samples that stay in the module must be allowed to play again
inline constexpr i32 valuesDifferOnChannels = -200657;  // these channels have different values
inline constexpr i32 valuesDifferOnAllChannels = -200658;  // the channels of the task have different values
inline constexpr i32 valueOfChannelDiffers = -200659;      // the channel has different values
inline constexpr i32 groundReferenceNotAllowed = -200669;  // the reference may be ground only with allowGroundReference
inline constexpr i32 referenceCountWrong = -200672;        // each channel needs one reference value
inline constexpr i32 bufferWithSinglePoint = -200690;      // single points have no buffer
inline constexpr i32 sampleCountWrong = -200697;           // the number of samples is wrong
inline constexpr i32 timingValuesDiffer = -200708;         // the modules of the task have different values
inline constexpr i32 audioChannelsMixed = -200713;    // the names of all channels, or of none, must contain "audio"
inline constexpr i32 offsetBeyondLimit = -200719;     // the offset of an output is too large
inline constexpr i32 gainBeyondLimit = -200720;       // the gain of an output is more than 10 % off
inline constexpr i32 timebaseNotAdjusted = -200722;   // the oscillator can't be tuned well enough
inline constexpr i32 toneFrequencyWrong = -200723;    // the measured tone is more than 100 Hz off
inline constexpr i32 mechanismNotOnDemand = -200734;  // this way of transfer can't be used here
inline constexpr i32 externalReferenceNeedsRate = -200735;        // a reference clock from outside needs its rate
inline constexpr i32 referenceClockRateWrong = -200744;           // the reference clock has another rate
inline constexpr i32 noSuchRange = -200749;                       // no range has this gain
inline constexpr i32 onDemandNotSupported = -200758;              // the outputs of this module need a sample clock
inline constexpr i32 onDemandTransferWithOutputBuffer = -200767;  // an output with a buffer can't be written on demand
inline constexpr i32 mechanismNeedsBuffer = -200768;              // this way of transfer needs an output buffer
inline constexpr i32 mechanismWithSinglePoint = -200769;  // single points can't be put out by this way of transfer
inline constexpr i32 triggerSourceEmpty = -200797;        // a digital trigger needs a source
inline constexpr i32 wideToNarrowFailed = -200810;        // a text can't be converted
inline constexpr i32 narrowToWideFailed = -200811;        // a text can't be converted
inline constexpr i32 onboardMemoryWithOnDemandTransfer =
    -200819;  // samples that stay in the module can't be written on demand
inline constexpr i32 memoryMappedWithHardwareTiming = -200830;  // outputs that the module times can't use mapped memory
inline constexpr i32 hardwareTimedOnDemandConflict = -200831;   // hardwareTimedOnDemand needs timing on demand
inline constexpr i32 partialTransferUnit = -200837;             // packed samples must fill whole units
inline constexpr i32 onDemandTransferWithInputBuffer = -200847;  // an input with a buffer can't be read on demand
inline constexpr i32 secondSizeWithOnDemand = -200848;  // inputSecondSize and outputSecondSize need a sample clock
inline constexpr i32 pfiSourceNotResolvable = -200853;  // a trigger source that begins with "PFI" can't be found
inline constexpr i32 cutoffNotSupported = -200857;      // the filter has no cutoff that is high enough
inline constexpr i32 waitNeedsOneDevice = -200863;      // only a task on one module can wait for the next sample clock
inline constexpr i32 limitsOutsideReference = -200868;  // the limits of the output don't fit its reference
inline constexpr i32 limitsOutsideDacRange = -200873;   // the limits of the output don't fit its range
inline constexpr i32 waitModeNeedsBuffer = -200923;     // this way of waiting needs an output buffer
inline constexpr i32 waitModeNotAllowed = -200924;      // this transfer can't wait in this way
inline constexpr i32 compressionDiffers = -200959;      // all channels need the same rawDataCompressionType
inline constexpr i32 firmwareImageInvalid = -200961;    // the firmware can't be read, or is another one
inline constexpr i32 groundReferenceNotNow = -200971;   // the reference can't become ground now
inline constexpr i32 timingEngineNotKnown = -200983;    // the timing engine is known only after the task is committed
inline constexpr i32 memoryMappedSinglePointNotSupported =
    -200995;                                               // the module has no mapped memory for single points
inline constexpr i32 singlePointWithOnDemand = -200997;    // single points need a sample clock
inline constexpr i32 lowRateModeMissing = -201001;         // this rate needs lowRateMode
inline constexpr i32 timebaseNameAndRateDiffer = -201002;  // the timebase has another rate
inline constexpr i32 stepNotPrepared = -201005;            // this calibration step needs its preparation first
inline constexpr i32 rangeWithoutNominalGain = -201054;    // no nominal gain for this range
inline constexpr i32 audioWithOnDemand = -201087;          // a channel with "audio" in its name needs a sample clock
inline constexpr i32 rateNotAccepted = -201093;            // a module of the task does not take the common rate
inline constexpr i32 lowRateModeWrong = -201097;           // the rate is too high for lowRateMode
inline constexpr i32 autoZeroModesDiffer = -201098;        // all channels need the same autoZeroMode
inline constexpr i32 couplingAndSourceConflict = -201125;  // coupling and input source contradict each other
inline constexpr i32 excitationNeeded = -201127;           // this measurement needs excitation
inline constexpr i32 firmwareTooNew = -201165;             // the firmware needs a newer dedoza
inline constexpr i32 updateInterrupted = -201166;          // the update was interrupted
inline constexpr i32 firmwareTooOld = -201168;             // the firmware is too old
inline constexpr i32 excitationWithVoltageStep = -201182;  // this calibration step is for voltage, without excitation
inline constexpr i32 calibrationReadFailed = -201188;      // samples for the calibration did not come in time
inline constexpr i32 flagNotRead = -201194;          // ask first whether there are such channels, then for their list
inline constexpr i32 contextNotSupported = -201207;  // this setting can't be asked for single channels
inline constexpr i32 rateTooHighForConverter = -201208;    // the rate is too high for the chosen conversion time
inline constexpr i32 underflowOverflowConflict = -201292;  // underflowBehavior and overflowBehavior don't go together
inline constexpr i32 linearityFitFailed = -201293;         // the readings don't lie on a smooth curve
inline constexpr i32 constantOutsideLimits = -201294;      // a gain or offset is outside its limits
inline constexpr i32 conflictingSettings = -201298;        // these settings don't go together
inline constexpr i32 inputStatusBit15 = -201319;           // the input reports a fault (bit 15)
inline constexpr i32 retriggerConflict = -201320;    // retrigger needs a start trigger and a finite number of samples
inline constexpr i32 singlePointNeedsDma = -201329;  // single points need DMA
inline constexpr i32 memoryMappedWithBuffer = -201331;  // mapped memory and a buffer exclude each other
inline constexpr i32 accessoryDataInvalid = -201342;    // the terminal block can't be read, or does not fit this module
inline constexpr i32 accessoryNotIdentified = -201343;  // the terminal block does not say what it is
inline constexpr i32 converterEntryMissing = -201344;   // converterEntry is missing
inline constexpr i32 noSyncPulseSource = -201346;       // a sync pulse from outside needs its source
inline constexpr i32 syncPulseNeedsStartTrigger = -201350;  // a sync pulse from outside needs a start trigger
inline constexpr i32 memoryMappedWithOnDemand = -201351;    // a task on demand can't use mapped memory
inline constexpr i32 referenceTriggerNotOnClockMaster =
    -201362;                                   // the reference trigger must be on the module that gives the clock
inline constexpr i32 pointsMissing = -201368;  // some calibration points are missing
inline constexpr i32 selfCalibrationOutside = -201374;  // the self-calibration has found constants outside their limits
inline constexpr i32 accessoryFormatInvalid = -201376;  // the memory of the terminal block has no valid format
inline constexpr i32 updateRunning = -201377;           // the firmware is being updated
inline constexpr i32 versionNotFound = -201378;         // there is no such version of the firmware
inline constexpr i32 selfTimebaseNotAdjusted = -201385;  // the oscillator can't be tuned well enough
inline constexpr i32 excitationConstantOutside =
    -201386;                                          // the self-calibration has found an excitation outside its limits
inline constexpr i32 stepAlreadyDone = -201387;       // this calibration step has been taken
inline constexpr i32 voltagePointsMissing = -201391;  // voltage must be calibrated before charge
inline constexpr i32 dependsOnOtherAttribute = -201398;  // another setting must be made first, or rules this out
inline constexpr i32 needsSinglePoint = -201407;         // this setting is for single points alone
inline constexpr i32 divisorNeedsExternalClock =
    -201408;                                         // clocksPerSample needs single points on a clock from outside
inline constexpr i32 timeShiftOutOfRange = -201409;  // the shift of single points is too large
inline constexpr i32 rateAboveMaximum = -201410;     // the sample rate is too high
inline constexpr i32 accessoryWithoutConfigurations = -201411;  // this terminal block has nothing to configure
inline constexpr i32 accessoryChannelInvalid = -201412;  // the channel belongs to another module, or its name lacks one
inline constexpr i32 noAccessory = -201413;              // no terminal block is connected
inline constexpr i32 unknownAccessoryConfiguration =
    -201414;                                                  // the terminal block has no such configuration or channel
inline constexpr i32 notSupportedByAccessory = -201421;       // the terminal block does not allow this
inline constexpr i32 channelDelaysDiffer = -201425;           // all channels need the same delay
inline constexpr i32 onDemandInMultiDevice = -201444;         // a task on several modules needs a sample clock
inline constexpr i32 levelNotInTable = -201470;               // the module does not ask for this level
inline constexpr i32 automaticUpdateEnabled = -201487;        // the firmware is updated automatically
inline constexpr i32 versionAlreadyInstalled = -201491;       // this firmware is installed already
inline constexpr i32 shuntResistanceNotInternal = -201493;    // the shunt in the terminal block has 100000 ohms
inline constexpr i32 oneChannelOnly = -201494;                // this step calibrates one channel at a time
inline constexpr i32 voltageStepsFirst = -201496;             // voltage must be calibrated before bridges
inline constexpr i32 dataPointsNotSetUp = -201497;            // ask for the levels after the preparation
inline constexpr i32 terminalBlockMismatch = -209808;         // the terminal block is missing, or not the right one
inline constexpr i32 internalChannelNeedsOnDemand = -209809;  // inner channels alone can't have a sample clock
inline constexpr i32 ledStateNotAllowed = -209818;            // the LED has no such state
inline constexpr i32 conversionRateTooHigh = -209834;         // the converters are too slow for this rate
inline constexpr i32 rangesOnConverterDiffer =
    -209835;  // inputs of one converter need the same range when the zero is measured
inline constexpr i32 delayWithoutResampler = -213700;       // a delay needs the resampler
inline constexpr i32 rateWithoutCalibration = -213703;      // this converter rate is not calibrated
inline constexpr i32 noValue = -213706;                     // there is no value
inline constexpr i32 noStream = -213710;                    // the module that gives the clock has no samples
inline constexpr i32 codeNotInTable = -223744;              // unknown measurement type or terminal configuration
inline constexpr i32 unknownModel = -223747;                // unknown model
inline constexpr i32 noConverterEntry = -223749;            // no conversion time or range fits
inline constexpr i32 conversionTimingImpossible = -224617;  // the converters can't keep this timing
inline constexpr i32 sessionAlreadyOpen = -224628;          // a calibration session is open already
inline constexpr i32 endOfInlineData = 52012;               // warning: the data have ended
inline constexpr i32 endOfData = 88800;                     // warning: the data have ended
inline constexpr i32 textCut = 200013;                      // warning: the text was cut to 5 characters
inline constexpr i32 orderReplaced = 200016;                // warning: a stored polynomial has another order
inline constexpr i32 divisorCoerced = 200017;               // warning: the divisor was lowered to the highest one
inline constexpr i32 rateCoerced = 200027;                  // warning: the rate was raised to the lowest one
inline constexpr i32 rateAboveRecommended = 200040;         // warning: the rate is higher than recommended
inline constexpr i32 coefficientReplaced = 200041;          // warning: a calibration constant is missing or wrong
inline constexpr i32 connectionLimitExceeded =
    200056;  // warning: the terminal block was connected more often than its limit
inline constexpr i32 noValidConnectionCount = 200058;  // warning: the terminal block has lost its count of connections
}  // namespace code

namespace transition {
inline constexpr u32 initialize = 0x1000;
inline constexpr u32 resolvePeers = 0x1001;
inline constexpr u32 acquireResources = 0x1002;
inline constexpr u32 program = 0x1003;
inline constexpr u32 unprogram = 0x1006;
inline constexpr u32 releaseResources = 0x1007;
inline constexpr u32 unresolvePeers = 0x1008;
inline constexpr u32 unwind = 0x1009;
}  // namespace transition

namespace supervisorState {
inline constexpr u32 constructed = 0;
inline constexpr u32 initialized = 10;
inline constexpr u32 peersResolved = 20;
inline constexpr u32 resourcesAcquired = 30;
inline constexpr u32 programmed = 40;
inline constexpr u32 committed = 50;
inline constexpr u32 stopped = 60;
inline constexpr u32 running = 70;
}  // namespace supervisorState

namespace runtimeState {
inline constexpr i32 notReserved = 1;
inline constexpr i32 reserved = 2;
inline constexpr i32 committed = 4;
inline constexpr i32 invalid = -1;
}  // namespace runtimeState

namespace modifier {
inline constexpr u32 asIs = 0;
inline constexpr u32 inverted = 2;
}  // namespace modifier

namespace unit {
inline constexpr i32 voltsPerVolt = -2;
inline constexpr i32 decibels = -1;
inline constexpr i32 none = 0;
inline constexpr i32 volts = 1;
inline constexpr i32 amperes = 2;
inline constexpr i32 voltsRms = 3;
inline constexpr i32 amperesRms = 4;
inline constexpr i32 ohms = 5;
inline constexpr i32 coulombs = 6;
}  // namespace unit

namespace measurementClass {
inline constexpr u32 resistance = 0;
inline constexpr u32 excited = 1;
inline constexpr u32 current = 2;
inline constexpr u32 coldJunction = 3;
inline constexpr u32 charge = 4;
inline constexpr u32 voltage = 5;
inline constexpr u32 positionSensor = 6;
}  // namespace measurementClass

namespace usage {
inline constexpr u32 charge = 0;
inline constexpr u32 otherCharge = 1;
inline constexpr u32 current = 2;
inline constexpr u32 resistance = 4;
inline constexpr u32 strainGauge = 5;
inline constexpr u32 builtInThermometer = 6;
inline constexpr u32 resistanceThermometer = 7;
inline constexpr u32 thermistor = 8;
inline constexpr u32 thermocouple = 9;
inline constexpr u32 voltage = 10;
inline constexpr u32 voltageWithExcitation = 12;
inline constexpr u32 accelerometer = 15;
inline constexpr u32 lvdt = 16;
inline constexpr u32 rvdt = 17;
inline constexpr u32 bridge = 23;
inline constexpr u32 outputCurrent = 25;
inline constexpr u32 outputFunction = 26;
inline constexpr u32 outputVoltage = 27;
}  // namespace usage

namespace terminalIndex {
inline constexpr u32 differential = 0;
inline constexpr u32 pseudoDifferential = 1;
inline constexpr u32 referencedSingleEnded = 2;
inline constexpr u32 nonReferencedSingleEnded = 3;
}  // namespace terminalIndex

namespace node {
inline constexpr u32 aipos = 0;
inline constexpr u32 aineg = 8;
inline constexpr u32 aognd = 256;
inline constexpr u32 aignd = 257;
inline constexpr u32 calref = 261;
inline constexpr u32 temperatureSensor = 264;
inline constexpr u32 calSrcHi = 272;
inline constexpr u32 ao0 = 300;
inline constexpr u32 ao1 = 301;
inline constexpr u32 excitationPositive = 400;  // of channel 0, like the next two
inline constexpr u32 excitationNegative = 420;
inline constexpr u32 quarterBridge = 446;
inline constexpr u32 pos10V = 454;
inline constexpr u32 neg10V = 455;
inline constexpr u32 pos1V = 456;
inline constexpr u32 pos316mV = 457;
inline constexpr u32 ao0neg = 458;
inline constexpr u32 ao1neg = 459;
}  // namespace node

namespace accessory {  // terminal blocks and the like
inline constexpr u32 tbR869 = 29875;
inline constexpr u32 tbR812 = 29880;
inline constexpr u32 tbR812B = 29935;  // up to 300 V
inline constexpr u32 tbR845 = 29936;
inline constexpr u32 calR869 = 30120;
inline constexpr u32 tcR869 = 30121;
inline constexpr u32 tbR872 = 30160;
inline constexpr u32 tbR838 = 30380;
inline constexpr u32 tbR853 = 30587;   // completes quarter bridges of 120 ohms
inline constexpr u32 tbR853B = 30588;  // of 350 ohms
inline constexpr u32 tbR853C = 30589;  // of 1000 ohms
inline constexpr u32 rmR853A = 30665;  // completes all of these; so do the next two
inline constexpr u32 rmR853B = 30711;
inline constexpr u32 rmR853C = 30712;
inline constexpr u32 tbR814 = 30726;  // has a cold junction
inline constexpr u32 tbR816 = 30727;
inline constexpr u32 rmR814 = 30729;
inline constexpr u32 rmR816 = 30730;
inline constexpr u32 tbR857 = 30762;
inline constexpr u32 tbR812C = 30765;  // current
inline constexpr u32 tbR814C = 30766;  // current
inline constexpr u32 tbR821St = 30893;
inline constexpr u32 tbR821Mt = 30894;
inline constexpr u32 calR821 = 30895;
inline constexpr u32 tbR826For10V = 30944;
inline constexpr u32 tbR826For600V = 30945;  // up to 600 V
inline constexpr u32 rmR6117A = 31122;
inline constexpr u32 rmR6117B = 31123;
inline constexpr u32 rmR6117C = 31124;
}  // namespace accessory

namespace accessoryBlock {
inline constexpr u32 connectionCounter = 0x6363;
inline constexpr u32 scalingList = 0x6366;
inline constexpr u32 coldJunctionMap = 0x636A;
inline constexpr u32 calibrationConfigurations = 0x636F;
}  // namespace accessoryBlock

namespace flashRegion {
inline constexpr i32 firmware = 0;
inline constexpr i32 userInformation = 1;
inline constexpr i32 powerUpStates = 2;
}  // namespace flashRegion

namespace userInformation {
inline constexpr u32 autoUpdate = 0x5541;
inline constexpr u32 installedVersion = 0x5356;
}  // namespace userInformation

namespace closeAction {
inline constexpr i32 store = 0;  // any other value discards
}

namespace firmwareState {  // of an update that a user started
inline constexpr i32 failed = 0;
inline constexpr i32 ready = 2;
inline constexpr i32 automatic = 5;  // refused, since automatic update is on
inline constexpr i32 begun = -2;
inline constexpr i32 settingUp = -4;  // the module has left its update mode
inline constexpr i32 settingUpWithNotice = 3;
}  // namespace firmwareState

namespace calibrationProcedure {
inline constexpr i32 adjust = 14830;
inline constexpr i32 recordTemperature = 15919;
}  // namespace calibrationProcedure

namespace product {  // ids that the modules answer
inline constexpr u32 pxieR812 = 0x74AAC4C4;
inline constexpr u32 pxieR814 = 0x7802C4C4;
inline constexpr u32 pxieR815 = 0x7803C4C4;
inline constexpr u32 pxieR816 = 0x7805C4C4;
inline constexpr u32 pxieR817 = 0x788EC4C4;
inline constexpr u32 pxieR821 = 0x78ACC4C4;
inline constexpr u32 pxieR826 = 0x78DFC4C4;
inline constexpr u32 pxieR838 = 0x76ABC4C4;
inline constexpr u32 pxieR845 = 0x74A8C4C4;
inline constexpr u32 pxieR846 = 0x74A9C4C4;
inline constexpr u32 pxieR853 = 0x771AC4C4;
inline constexpr u32 pxieR857 = 0x7829C4C4;
inline constexpr u32 pxieR869 = 0x74B2C4C4;
inline constexpr u32 pxieR872 = 0x75CFC4C4;
inline constexpr u32 pxieR571 = 0x7710C4C4;
inline constexpr u32 pxieR572 = 0x7711C4C4;
inline constexpr u32 pxieR573 = 0x7920C4C4;
inline constexpr u32 pxieR574 = 0x7921C4C4;
inline constexpr u32 pxieR594 = 0x7844C4C4;
inline constexpr u32 pxieR595 = 0x7845C4C4;
inline constexpr u32 pxieR904 = 0x7930C4C4;
}  // namespace product
