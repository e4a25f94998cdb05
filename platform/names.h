#pragma once
// The names of all numbers that host and component share.
#include "platform/types.h"

namespace attribute {
inline constexpr i32 coupling = 100;                // coupling of an input channel
inline constexpr i32 bridgeConfiguration = 135;     // bridge configuration
inline constexpr i32 shuntCalibrationEnable = 148;  // non-zero: shunt calibration on
inline constexpr i32 excitationFrequency = 257;     // excitation frequency, hertz
inline constexpr i32 outputGain = 280;              // gain of the output range, in the unit of 6196
inline constexpr i32 groundReference =
    304;  // non-zero: the DAC reference is ground; a committal strategy sends it at once
inline constexpr i32 dacReferenceSource = 306;                // source of the DAC reference
inline constexpr i32 outputTransferMechanism = 308;           // data-transfer mechanism of an output channel
inline constexpr i32 counterInitialDelayTicks = 664;          // ticks before the pulse of the internal counter task
inline constexpr i32 counterTimebaseSource = 825;             // timebase of that pulse ("OnboardClock")
inline constexpr i32 startTriggerOutputTerminals = 1412;      // terminals to which the start trigger is exported
inline constexpr i32 referenceTriggerOutputTerminals = 1424;  // the same for the reference trigger
inline constexpr i32 inputMeasurementType = 1685;             // measurement type of an input channel
inline constexpr i32 angleUnits = 2167;                       // angle units
inline constexpr i32 rvdtSensitivity = 2307;                  // sensitivity of an RVDT sensor
inline constexpr i32 lengthUnits = 2320;                      // length units
inline constexpr i32 lvdtSensitivity = 2361;                  // sensitivity of an LVDT sensor
inline constexpr i32 strainGageBridgeType = 2434;             // strain-gauge bridge type
inline constexpr i32 inputVoltageUnits = 4244;                // voltage units of an input channel
inline constexpr i32 inputTerminalConfiguration = 4247;       // terminal configuration of an input channel
inline constexpr i32 outputType = 4360;                       // what an output channel delivers
inline constexpr i32 outputCurrentUnits = 4361;               // current units of an output channel
inline constexpr i32 counterPulseTicks = 4457;         // length of the pulse of the internal counter task, in ticks
inline constexpr i32 outputVoltageUnits = 4484;        // voltage units of an output channel
inline constexpr i32 outputMaximum = 4486;             // largest value of an output channel
inline constexpr i32 outputMinimum = 4487;             // smallest value of an output channel
inline constexpr i32 outputScaleName = 4488;           // name of the custom scale of an output channel
inline constexpr i32 overwriteMode = 4625;             // what happens to samples that nobody has read
inline constexpr i32 readTimeout = 4644;               // read time-out of a task's reader, seconds
inline constexpr i32 sampleMode = 4864;                // finite, continuous or hardware-timed single point
inline constexpr i32 sampleClockEdge = 4865;           // active edge of the sample-clock source
inline constexpr i32 timebaseRate = 4867;              // rate of the sample-clock timebase
inline constexpr i32 timebaseSource = 4872;            // source terminal of the sample-clock timebase
inline constexpr i32 samplesPerChannel = 4880;         // number of samples per channel
inline constexpr i32 referenceClockRate = 4885;        // rate of the reference clock
inline constexpr i32 referenceClockSource = 4886;      // source terminal of the reference clock
inline constexpr i32 timeShift = 4887;                 // shift of the samples in single point, seconds, never positive
inline constexpr i32 sampleClockRate = 4932;           // sample-clock rate
inline constexpr i32 sampleTimingType = 4935;          // on demand or sample clock
inline constexpr i32 pauseTriggerType = 4966;          // trigger type of the pause trigger
inline constexpr i32 pauseTriggerHysteresis = 4968;    // hysteresis of the analog level
inline constexpr i32 pauseTriggerLevel = 4969;         // analog level
inline constexpr i32 pauseTriggerAnalogSource = 4976;  // channel or terminal of the analog level
inline constexpr i32 pauseTriggerAnalogActiveLevel = 4977;    // side of the level on which the trigger is active
inline constexpr i32 pauseTriggerWindowSource = 4979;         // channel or terminal of the window
inline constexpr i32 pauseTriggerWindowCondition = 4980;      // window condition
inline constexpr i32 pauseTriggerWindowBottom = 4981;         // lower end of the window
inline constexpr i32 pauseTriggerWindowTop = 4982;            // upper end of the window
inline constexpr i32 pauseTriggerSource = 4985;               // source terminal of the digital level
inline constexpr i32 pauseTriggerDigitalActiveLevel = 4992;   // level of the digital source
inline constexpr i32 startTriggerType = 5011;                 // trigger type of the start trigger
inline constexpr i32 startTriggerEdge = 5124;                 // edge of its source
inline constexpr i32 startTriggerSource = 5127;               // source terminal of the start trigger
inline constexpr i32 referenceTriggerType = 5145;             // trigger type of the reference trigger
inline constexpr i32 referenceTriggerHysteresis = 5153;       // hysteresis of the analog edge
inline constexpr i32 referenceTriggerLevel = 5154;            // level of the analog edge
inline constexpr i32 referenceTriggerSlope = 5155;            // slope of the analog edge
inline constexpr i32 referenceTriggerAnalogSource = 5156;     // channel or terminal of the analog edge
inline constexpr i32 referenceTriggerWindowSource = 5158;     // channel or terminal of the window
inline constexpr i32 referenceTriggerWindowCondition = 5159;  // window condition
inline constexpr i32 referenceTriggerWindowBottom = 5160;     // lower end of the window
inline constexpr i32 referenceTriggerWindowTop = 5161;        // upper end of the window
inline constexpr i32 referenceTriggerEdge = 5168;             // edge of the digital source
inline constexpr i32 referenceTriggerSource = 5172;           // source terminal of the digital edge
inline constexpr i32 pretriggerSamples = 5189;                // samples before the reference trigger
inline constexpr i32 regenerationMode = 5203;                 // may old output samples be played again
inline constexpr i32 writeTimeout = 5217;                     // write time-out of a task's writer, seconds
inline constexpr i32 outputImpedance = 5264;                  // output impedance, 40 or 600
inline constexpr i32 pauseTriggerOutputTerminals = 5653;      // terminals to which the pause trigger is exported
inline constexpr i32 timebase20MHzOutputTerminals = 5719;     // terminals to which "20MHzTimebase" is exported
inline constexpr i32 sampleClockOutputTerminals = 5731;       // terminals to which the sample clock is exported
inline constexpr i32 autoZeroMode = 5984;                     // auto-zero mode
inline constexpr i32 inputResolutionUnits = 5988;             // unit of 5989
inline constexpr i32 inputResolution = 5989;                  // converter resolution of an input channel
inline constexpr i32 inputMaximum = 6109;                     // largest value of an input channel
inline constexpr i32 inputMinimum = 6110;                     // smallest value of an input channel
inline constexpr i32 inputScaleName = 6112;                   // name of the custom scale of an input channel
inline constexpr i32 bridgeNominalResistance = 6124;          // nominal bridge resistance, ohms
inline constexpr i32 currentShuntLocation = 6130;             // place of the current-shunt resistor
inline constexpr i32 currentShuntResistance = 6131;           // resistance of that resistor
inline constexpr i32 excitationSource = 6132;                 // excitation source
inline constexpr i32 excitationValue = 6133;          // requested excitation, volts or amperes (amplitude for AC)
inline constexpr i32 excitationKind = 6134;           // excitation by voltage or by current
inline constexpr i32 excitationCoupling = 6139;       // DC or AC excitation
inline constexpr i32 excitedMeasurement = 6140;       // 0: a channel with excitation is handled as plain voltage
inline constexpr i32 lowpassEnable = 6146;            // lowpass filter on
inline constexpr i32 lowpassCutoffFrequency = 6147;   // its cutoff frequency, hertz
inline constexpr i32 inputRangeHigh = 6165;           // upper end of the front-end range
inline constexpr i32 inputRangeLow = 6166;            // lower end of the front-end range
inline constexpr i32 inputGainUnits = 6167;           // unit of 6168
inline constexpr i32 inputGain = 6168;                // gain of the front-end range
inline constexpr i32 inputTransferMechanism = 6177;   // data-transfer mechanism of an input channel
inline constexpr i32 outputResolutionUnits = 6187;    // unit of 6188
inline constexpr i32 outputResolution = 6188;         // converter resolution of an output channel
inline constexpr i32 dacRangeLow = 6189;              // lower end of the DAC range
inline constexpr i32 dacRangeHigh = 6190;             // upper end of the DAC range
inline constexpr i32 allowGroundReference = 6192;     // 304 may be non-zero
inline constexpr i32 dacReferenceValue = 6194;        // value of the DAC reference
inline constexpr i32 outputGainUnits = 6196;          // unit of 280
inline constexpr i32 useOnlyOnboardMemory = 6202;     // output samples stay in the on-board memory
inline constexpr i32 outputTransferCondition = 6204;  // when output samples are requested
inline constexpr i32 engineRate =
    6216;  // rate of the delta-sigma engine: requested for single point, then the actual one
inline constexpr i32 sampleClockSource = 6226;               // source terminal of the sample clock
inline constexpr i32 startTriggerDelay = 6230;               // delay of the start trigger
inline constexpr i32 referenceTriggerWindowCoupling = 6231;  // coupling of the window source
inline constexpr i32 inputBufferSize =
    6252;  // input buffer, samples per channel; 0 set by the user selects on-demand transfer
inline constexpr i32 outputBufferSize = 6253;             // output buffer, samples per channel; 0 = none
inline constexpr i32 channelType = 6271;                  // analog or counter, input or output
inline constexpr i32 resistanceConfiguration = 6273;      // resistance configuration 2, 3 or 4
inline constexpr i32 excitationActualValue = 6275;        // excitation in use
inline constexpr i32 inputTransferCondition = 6283;       // when input samples are moved
inline constexpr i32 inputMemoryMapped = 6284;            // memory-mapped transfer of input samples
inline constexpr i32 outputTerminalConfiguration = 6286;  // terminal configuration of an output channel
inline constexpr i32 outputMemoryMapped = 6287;           // memory-mapped transfer of output samples
inline constexpr i32 startTriggerDelayUnits = 6344;       // unit of 6230
inline constexpr i32 accessoryCoefficient1 = 6345;        // second of the four scaling coefficients of an accessory
inline constexpr i32 accessoryCoefficient3 = 6346;        // fourth
inline constexpr i32 accessoryCoefficient2 = 6347;        // third
inline constexpr i32 acExcitationWireMode = 6349;         // wires of an AC excitation
inline constexpr i32 sampleClockDivisor = 6379;           // divisor from timebase to sample clock
inline constexpr i32 timebaseEdge = 6380;                 // active edge of the timebase source
inline constexpr i32 coldJunctionSensorType = 6385;       // cold-junction sensor type
inline constexpr i32 physicalChannelName = 6389;    // device name, "/", channel name; as a context key a channel list
inline constexpr i32 retrigger = 6415;              // non-zero: the start trigger re-arms
inline constexpr i32 coldJunctionChannel = 6432;    // name of the cold-junction channel
inline constexpr i32 rangeInitializerClass = 6436;  // class name of the sensor-channel range initializer
inline constexpr i32 inputScalingCoefficients = 6448;   // device scaling of raw input codes, c0 first
inline constexpr i32 outputScalingCoefficients = 6449;  // device scaling of output values
inline constexpr i32 vcxoDacCode = 6512;                // code of the VCXO calibration DAC
inline constexpr i32 coldJunctionCapability = 7506;     // cold-junction capability
inline constexpr i32 sampleDelay = 8552;                // of an input in the scan, seconds after the sample clock
inline constexpr i32 scanlistFlag = 8586;  // non-zero: the channel can represent its scanlist and shares its settings
inline constexpr i32 inputSource = 8600;   // internal terminal or signal that the input is connected to
inline constexpr i32 lvdtSensitivityUnits = 8602;    // LVDT sensitivity units
inline constexpr i32 rvdtSensitivityUnits = 8603;    // RVDT sensitivity units
inline constexpr i32 hardwareTimedOnDemand = 8608;   // with on-demand timing, non-zero makes the output hardware-timed
inline constexpr i32 accessoryName = 8650;           // base name of the accessory
inline constexpr i32 positiveInputTerminal = 8654;   // printed name of the positive input terminal
inline constexpr i32 negativeInputTerminal = 8655;   // printed name of the negative input terminal
inline constexpr i32 shuntCalibrationSelect = 8661;  // which shunt resistor
inline constexpr i32 quarterBridgeTerminal = 8677;   // printed name of the quarter-bridge terminal
inline constexpr i32 inputWaitMode = 8754;           // how a reader waits for samples
inline constexpr i32 referenceTriggerCoupling = 8757;    // coupling of the analog-edge source
inline constexpr i32 pauseTriggerCoupling = 8758;        // coupling of the analog-level source
inline constexpr i32 pauseTriggerWindowCoupling = 8759;  // coupling of the window source
inline constexpr i32 syncPulseOutputTerminals = 8764;    // terminals to which the sync pulse is exported
inline constexpr i32 syncPulseSource = 8765;             // source terminal of the sync pulse
inline constexpr i32 engineDelay = 8766;                 // total delay of the delta-sigma engine, seconds
inline constexpr i32 commonEngineDelay = 8767;           // delay that all devices of a task keep, never below 8766
inline constexpr i32 idleOutputBehavior = 8768;          // what an output does while no task drives it
inline constexpr i32 timingSource = 8783;                // where the timing of a task comes from
inline constexpr i32 timingSourceParameter = 8784;       // number that goes with 8783
inline constexpr i32 referenceClock10MHzOutputTerminals = 8814;  // terminals to which "10MHzRefClock" is exported
inline constexpr i32 lowRateMode = 8852;                         // low-rate mode of the converter
inline constexpr i32 inputSleepTime = 8880;                      // sleep between two looks at the buffer, seconds
inline constexpr i32 outputWaitMode = 8881;                      // how a writer waits for room
inline constexpr i32 outputSleepTime = 8882;                     // sleep time in seconds
inline constexpr i32 deviceRangeLow = 8901;                      // lower end of the usable device range
inline constexpr i32 deviceRangeHigh = 8902;                     // upper end of the usable device range
inline constexpr i32 maximumSampleClockRate = 8904;              // largest sample-clock rate, computed at commit
inline constexpr i32 maximumEngineRate = 8905;                   // largest value of 6216
inline constexpr i32 powerUpVoltage = 8919;                      // output voltage at power-up
inline constexpr i32 rawDataCompressionType = 8920;              // compression of raw data
inline constexpr i32 rawSampleWidth = 8922;                      // size of a raw sample, bits
inline constexpr i32 sampleClockWaitMode = 8943;      // how a single-point task waits for the next sample clock
inline constexpr i32 inputOnboardBufferSize = 8970;   // on-board buffer, samples per input channel
inline constexpr i32 outputOnboardBufferSize = 8971;  // on-board buffer, samples per output channel
inline constexpr i32 powerUpCurrent = 8973;           // output current at power-up
inline constexpr i32 accessoryClassProductID =
    8989;                               // product id that an accessory class stands for (configuration store)
inline constexpr i32 busFamily = 8998;  // bus family of a device class (configuration store)
inline constexpr i32 maximumInputRateOrZero = 9021;         // 10636, or 0 when it cannot be computed
inline constexpr i32 inputRangeHighEnds = 9022;             // upper ends of the ranges that a channel allows
inline constexpr i32 inputRangeLowEnds = 9023;              // lower ends
inline constexpr i32 inputConverterResolution = 9025;       // resolution of the input converter, bits
inline constexpr i32 inputTerminalConfigurations = 9026;    // terminal configurations of an input channel
inline constexpr i32 outputSampleTimingTypes = 9028;        // sample timing types of the outputs
inline constexpr i32 maximumOutputRateOrZero = 9029;        // largest output rate, or 0
inline constexpr i32 outputConverterResolution = 9030;      // resolution of the output converter, bits
inline constexpr i32 outputRangeMagnitudes = 9032;          // magnitudes of the output ranges
inline constexpr i32 inputTransferMechanisms = 9043;        // transfer mechanisms of the inputs
inline constexpr i32 outputTransferMechanisms = 9044;       // transfer mechanisms of the outputs
inline constexpr i32 largestOutput = 9045;                  // largest output value, or 0
inline constexpr i32 smallestOutput = 9046;                 // smallest output value, or 0
inline constexpr i32 accessoryStoreName = 9537;             // name of a connected accessory (configuration store)
inline constexpr i32 accessoryProductID = 9538;             // its product id
inline constexpr i32 underflowBehavior = 10593;             // underflow behaviour
inline constexpr i32 maximumInputRate = 10636;              // largest input rate
inline constexpr i32 minimumInputRate = 10638;              // smallest input rate
inline constexpr i32 hasSeveralInputs = 10639;              // 1 with more than one input channel
inline constexpr i32 inputVoltageRanges = 10640;            // front-end ranges for voltage
inline constexpr i32 inputCurrentRanges = 10641;            // for current
inline constexpr i32 inputGains = 10643;                    // gains of the front-end ranges, decibels
inline constexpr i32 inputCouplings = 10644;                // couplings of the inputs
inline constexpr i32 hasOutputSampleClock = 10646;          // 1 when outputs can use a sample clock
inline constexpr i32 maximumOutputRate = 10647;             // largest output rate
inline constexpr i32 minimumOutputRate = 10648;             // smallest output rate
inline constexpr i32 outputVoltageRanges = 10651;           // output ranges for voltage
inline constexpr i32 outputCurrentRanges = 10652;           // for current
inline constexpr i32 outputGains = 10653;                   // gains of the output ranges, decibels
inline constexpr i32 outputTerminalConfigurations = 10659;  // terminal configurations of an output channel
inline constexpr i32 accessoryCoefficient0 = 10675;         // first of the four scaling coefficients of an accessory
inline constexpr i32 inputNativeUnits = 10681;              // native units of an input channel
inline constexpr i32 modelName = 10690;                     // model name of a device class (configuration store)
inline constexpr i32 backplaneClock = 10696;             // which clocks a device class can take (configuration store)
inline constexpr i32 excitationVoltages = 10697;         // excitation voltages of the device
inline constexpr i32 excitationCurrents = 10699;         // excitation currents of the device
inline constexpr i32 masterTimebaseRate = 10740;         // rate of "MasterTimebase"
inline constexpr i32 deviceTimebaseRate = 10742;         // rate of the timebase descriptor
inline constexpr i32 converterMode = 10745;              // how the converter entry is chosen
inline constexpr i32 bypassCalibration = 10748;          // non-zero: calibration constants are not applied
inline constexpr i32 excitationDacCode = 10758;          // code of the excitation DAC
inline constexpr i32 bypassResampler = 10766;            // non-zero: no resampling
inline constexpr i32 inputResistanceRanges = 10773;      // front-end ranges for resistance
inline constexpr i32 inputExcitedVoltageRanges = 10774;  // for voltage with excitation
inline constexpr i32 calibrationArea = 10775;            // area whose constants apply
inline constexpr i32 functionType = 10776;               // function that an output generates
inline constexpr i32 functionFrequency = 10777;          // its frequency, hertz
inline constexpr i32 functionAmplitude = 10778;          // its amplitude
inline constexpr i32 functionOffset = 10779;             // its offset
inline constexpr i32 packedSamples = 10785;              // non-zero: compressed raw samples of 3 bytes
inline constexpr i32 timingEngine = 10790;               // number of the timing engine; 4294967295 = not chosen
inline constexpr i32 overflowBehavior = 12028;           // overflow behaviour
inline constexpr i32 sampleClockTerminal = 12059;        // terminal name of the sample clock
inline constexpr i32 timebaseTerminal = 12060;           // terminal name of the sample-clock timebase
inline constexpr i32 startTriggerTerminal = 12062;       // terminal name of the start trigger
inline constexpr i32 referenceTriggerTerminal = 12063;   // terminal name of the reference trigger
inline constexpr i32 pauseTriggerTerminal = 12064;       // terminal name of the pause trigger
inline constexpr i32 useUserTuningWord = 12069;     // non-zero: 12070 and 12079 replace the capability record's values
inline constexpr i32 userTuningWord = 12070;        // tuning word of the converter clock
inline constexpr i32 userClockDivisor = 12079;      // divisor of the converter clock
inline constexpr i32 converterEntry = 12139;        // number of the converter entry, from 1
inline constexpr i32 accessoryState = 12144;        // word of runtime request 802, on input modules
inline constexpr i32 connectedAccessories = 12145;  // devices with a connected accessory, on input modules
inline constexpr i32 detectionEnable = 12146;       // detection-enable word of the Corvik record
inline constexpr i32 firstShuntResistance = 12152;  // requested resistance of the first shunt, ohms
inline constexpr i32 firstShuntActualResistance = 12153;   // its actual resistance; on Grolt the user may set it
inline constexpr i32 secondShuntResistance = 12154;        // requested resistance of the second shunt
inline constexpr i32 secondShuntActualResistance = 12155;  // its actual resistance
inline constexpr i32 fixedEngineDelay = 12156;             // 8766 without 12157
inline constexpr i32 additionalEngineDelay = 12157;        // requested additional delay, seconds
inline constexpr i32 engineClockDivisor = 12158;  // divisor of the converter clock that all devices of a task share
inline constexpr i32 syncPulseMode = 12160;       // part of a device in sharing the sync pulse
inline constexpr i32 accessoryIdentificationNumber =
    12163;                                           // identification number of an accessory (configuration store)
inline constexpr i32 accessoryDisconnected = 12164;  // no accessory any more (configuration store)
inline constexpr i32 syncPulseTerminal = 12165;      // terminal name of the sync pulse
inline constexpr i32 counterTaskDelay =
    12182;  // delay of the internal counter task in sample periods; 0 = no such task
inline constexpr i32 canMasterSyncPulse = 12183;  // non-zero: the device can drive the sync pulse of others
inline constexpr i32 pretriggerShift = 12188;     // samples by which a strategy shifts the pretrigger count
inline constexpr i32 strategyDelay =
    12194;  // delay that the synchronization strategy gives every device; 12157 is computed from it
inline constexpr i32 delayCompensation = 12221;               // non-zero: the filter delay is compensated
inline constexpr i32 installedFirmwareVersion = 12224;        // version of the installed firmware
inline constexpr i32 automaticFirmwareUpdate = 12225;         // 1 when automatic update is on; writeable
inline constexpr i32 inputBridgeRanges = 12240;               // front-end ranges for a bridge
inline constexpr i32 internalInputs = 12248;                  // names of the internal input signals
inline constexpr i32 inputSampleModes = 12252;                // sample modes of the inputs
inline constexpr i32 outputSampleModes = 12253;               // sample modes of the outputs
inline constexpr i32 inputFilterDelay = 12269;                // filter delay of an input channel, in the unit of 12401
inline constexpr i32 clocksPerSample = 12270;                 // external clocks whose samples are added up to one
inline constexpr i32 autoZeroChannel = 12272;                 // name of the internal auto-zero channel that exists
inline constexpr i32 autoZeroReference = 12273;               // name for the internal auto-zero channel
inline constexpr i32 powerUpOutputBehaviors = 12366;          // power-up behaviours of an output channel
inline constexpr i32 powerUpOutputBehavior = 12370;           // what an output does at power-up
inline constexpr i32 outputAccessoryState = 12371;            // as 12144, on output modules
inline constexpr i32 outputConnectedAccessories = 12372;      // as 12145, on output modules
inline constexpr i32 powerAmplifierScaling = 12387;           // scaling {0, 1 / gain} of a power-amplifier channel
inline constexpr i32 powerAmplifierGain = 12389;              // its gain constant
inline constexpr i32 powerAmplifierOffset = 12390;            // its offset constant, volts
inline constexpr i32 inputDelayUnits = 12401;                 // unit of 12269 and 12404
inline constexpr i32 outputExtraDelay = 12402;                // requested extra delay of an output channel
inline constexpr i32 inputExtraDelay = 12404;                 // requested extra delay of an input channel
inline constexpr i32 outputDelay = 12405;                     // delay of an output channel as reported back
inline constexpr i32 outputDelayUnits = 12406;                // unit of 12402 and 12405
inline constexpr i32 availableFirmwareVersions = 12427;       // versions in the firmware catalogue, newest first
inline constexpr i32 digitalFilterEnable = 12477;             // digital filter on
inline constexpr i32 digitalFilterType = 12478;               // designed filter or user coefficients
inline constexpr i32 digitalFilterResponse = 12479;           // filter response
inline constexpr i32 digitalFilterOrder = 12480;              // filter order
inline constexpr i32 digitalFilterCutoffFrequency = 12481;    // cutoff frequency, hertz
inline constexpr i32 digitalFilterCoefficients = 12487;       // user coefficients
inline constexpr i32 digitalFilterCutoffFrequencies = 12488;  // cutoffs that the device offers
inline constexpr i32 shuntCalibrationSource = 12490;          // source of the shunt calibration
inline constexpr i32 accessoryBridgeResistances = 12500;      // bridge nominal values of the connected accessory
inline constexpr i32 sense = 12541;                           // sense mode of the excitation
inline constexpr i32 faultDetectionEnable = 12543;            // enable value of the fault detection
inline constexpr i32 wiringFault = 12544;                     // 1 when any channel has a wiring fault
inline constexpr i32 wiringFaultChannels = 12545;             // names of these channels
inline constexpr i32 wiringFaultTexts = 12546;                // fault text of each
inline constexpr i32 specialChannel = 12548;                  // sets the special-channel flag of the raw stream
inline constexpr i32 constantResetMask = 12550;               // calibration constants to reset
inline constexpr i32 digitalFilterTypes = 12551;              // filter types of the device
inline constexpr i32 sensePositiveTerminal = 12556;           // printed name "CH%d RS+"
inline constexpr i32 senseNegativeTerminal = 12557;           // printed name "CH%d RS-"
inline constexpr i32 shuntCalibrationTerminals = 12558;       // printed names "CH%d SCA0" and "CH%d SCA1"
inline constexpr i32 inputChargeRanges = 12561;               // front-end ranges for charge
inline constexpr i32 calibrationChecksum = 12587;             // checksum of the calibration data
inline constexpr i32 combinedInputs = 12611;  // non-zero: each input is measured with the one sixteen further on
inline constexpr i32 positiveInputTerminals = 12612;  // printed names of the positive terminals (Halvek)
inline constexpr i32 negativeInputTerminals = 12613;  // of the negative terminals
inline constexpr i32 syncStrategyName = 12695;        // class name of the synchronization strategy in use
inline constexpr i32 harmonicParametersA = 12737;     // parameter A of harmonics 2 to 8
inline constexpr i32 harmonicParametersB = 12738;     // parameter B
inline constexpr i32 harmonicParametersC = 12739;     // parameter C
inline constexpr i32 functionPhase = 12740;           // phase of the generated function, degrees
inline constexpr i32 commonModeVoltage = 12748;       // common-mode voltage; 12752 wins when set
inline constexpr i32 commonModeOffset = 12752;        // common-mode offset, volts

// Digital filters, each by the first of its five ids: enable, three values, synchronized.
inline constexpr i32 sampleClockFilter = 8734;
inline constexpr i32 startTriggerFilter = 8739;
inline constexpr i32 pauseTriggerFilter = 8744;
inline constexpr i32 referenceTriggerFilter = 11991;
inline constexpr i32 referenceTriggerAnalogFilter = 12006;
inline constexpr i32 referenceTriggerWindowFilter = 12011;
inline constexpr i32 pauseTriggerAnalogFilter = 12016;
inline constexpr i32 pauseTriggerWindowFilter = 12021;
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
inline constexpr i32 dmaEquivalent = 12590;             // transfer mechanism, handled like 10054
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

namespace report {
inline constexpr i32 channel = 0;     // channel, source or device name; in the calibration library the channel position
inline constexpr i32 device = 1;      // device GUID or device name
inline constexpr i32 sourceText = 5;  // requested source text
inline constexpr i32 allowedValues = 19;  // allowed values (also a header)
inline constexpr i32 context = 23;        // context text
inline constexpr i32 conflictingValue =
    25;  // value of the conflicting attribute named before it; in calibration errors a name
inline constexpr i32 physicalChannel = 30;            // physical channel name
inline constexpr i32 requestedChannel = 31;           // requested virtual channel name
inline constexpr i32 requestedValue = 36;             // requested value
inline constexpr i32 allowedNames = 42;               // list of channel or source names
inline constexpr i32 attribute = 43;                  // attribute id; its value follows under 25, 36 or 83
inline constexpr i32 channelCount = 45;               // number of channels
inline constexpr i32 triggerMaster = 53;              // device name of the reference-trigger master
inline constexpr i32 taskChannel = 69;                // channel name beside 30
inline constexpr i32 rate = 81;                       // rate
inline constexpr i32 value = 83;                      // value of the attribute before it
inline constexpr i32 neededSamples = 84;              // samples that are needed in the on-board memory
inline constexpr i32 minimumSamples = 85;             // smallest sample count
inline constexpr i32 header86 = 86;                   // opens a group, or a further attribute id
inline constexpr i32 requestedPhysicalChannel = 108;  // requested physical channel
inline constexpr i32 channelList = 109;               // channel or channel list
inline constexpr i32 blockingAttribute = 111;         // id of the attribute in the way
inline constexpr i32 terminal = 112;                  // terminal name
inline constexpr i32 upperBound = 115;                // largest allowed value
inline constexpr i32 lowerBound = 116;                // smallest allowed value
inline constexpr i32 maximumRate = 123;               // maximum rate of the engine
inline constexpr i32 rateLimit = 136;                 // maximum rate
inline constexpr i32 scaleName = 145;                 // name of the custom scale
inline constexpr i32 secondChannel = 149;             // name of the second channel
inline constexpr i32 minimum = 152;                   // minimum, scaled where a scale is in use
inline constexpr i32 maximum = 153;                   // maximum, likewise; also a largest sample count
inline constexpr i32 relatedAttribute = 166;          // attribute id that opens a group; its value follows under 83
inline constexpr i32 allowedEnumValues = 171;         // allowed enumeration values
inline constexpr i32 header174 = 174;                 // opens a group
inline constexpr i32 windowLow = 179;                 // lower end of a window
inline constexpr i32 windowHigh = 180;                // upper end of a window
inline constexpr i32 suggestedLimit = 196;            // limit that would be accepted
inline constexpr i32 supportedValues = 197;           // values that would be accepted
inline constexpr i32 timeout = 200;                   // time-out
inline constexpr i32 frequency = 204;                 // given frequency
inline constexpr i32 maximumSamples = 205;            // largest post-trigger count
inline constexpr i32 limit = 206;                     // upper limit
inline constexpr i32 requiredValue = 207;             // value that is required
inline constexpr i32 expectedRms = 236;               // expected RMS
inline constexpr i32 givenRms = 237;                  // given or measured RMS
inline constexpr i32 outputType = 254;                // output type, as an enumerated value of 4360
inline constexpr i32 availableSamples = 263;          // samples that the on-board memory holds
inline constexpr i32 coefficientCount = 275;          // id and number of coefficients
inline constexpr i32 neededValue = 277;               // value that is needed or suggested instead
inline constexpr i32 accessory = 295;                 // accessory name
inline constexpr i32 header304 = 304;                 // opens a group, or a related attribute id
inline constexpr i32 minimumRate = 363;               // smallest rate
inline constexpr i32 neededTriggerType = 387;         // trigger type that is needed
inline constexpr i32 pointsTaken = 404;               // calibration points taken
inline constexpr i32 pointsNeeded = 405;              // calibration points needed
inline constexpr i32 clockMaster = 410;               // device name of the clock master
inline constexpr i32 alternatives = 434;              // list of alternatives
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
inline constexpr i32 procedure = 10757;         // 14830 adjust, 15919 recordTemperature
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
inline constexpr i32 analysisOutOfMemory = -20001;         // work memory or FFT plan not available
inline constexpr i32 analysisLengthTooSmall = -20003;      // a length below 1
inline constexpr i32 rampTooShortOpen = -20005;            // ramp without end point, fewer than 1 sample
inline constexpr i32 rampTooShortClosed = -20006;          // ramp with end point, fewer than 2 samples
inline constexpr i32 toneRecordTooShort = -20007;          // fewer than 3 samples for tone extraction
inline constexpr i32 runWidthOutOfRange = -20013;          // run width not between 1 and the length
inline constexpr i32 negativeSampleInterval = -20016;      // sample interval below 0
inline constexpr i32 analysisSelectorOutOfRange = -20061;  // unknown window type, ramp scale or export mode
inline constexpr i32 logarithmicRampNotPositive = -20140;  // logarithmic ramp with an end not above 0
inline constexpr i32 transformLengthMismatch = -20999;     // length is not that of the FFT plan; plan lock not created
inline constexpr i32 incompatible =
    -50000;  // version range of the caller is empty; internal channels of both rate kinds in one task
inline constexpr i32 noFrontEndRules = -50002;          // the capability record has no front-end rules
inline constexpr i32 selectorOutOfRange = -50003;       // index, selector or enumeration value out of range
inline constexpr i32 notFound = -50004;                 // a needed object or record is not there
inline constexpr i32 valueTooLarge = -50005;            // value does not fit the register or field
inline constexpr i32 outsideTable = -50007;             // read past an image, or a value beyond a table
inline constexpr i32 registerNotReadable = -50009;      // register cannot be read
inline constexpr i32 registerNotWritable = -50012;      // register cannot be written
inline constexpr i32 internalInconsistency = -50150;    // a state or value that must not occur
inline constexpr i32 countTooLarge = -50175;            // a count does not fit 32 bits
inline constexpr i32 registryReadFailed = -50202;       // registry key or value cannot be read
inline constexpr i32 fileOrKeyNotOpened = -50204;       // install-path key or image file cannot be opened or read
inline constexpr i32 fileSeekFailed = -50206;           // seek in the image file failed
inline constexpr i32 fileTooShort = -50207;             // image file yields fewer bytes than its size
inline constexpr i32 imageSizeWrong = -50209;           // size of the image unknown, or not that of the flash region
inline constexpr i32 componentTooOld = -50252;          // the caller needs a newer component
inline constexpr i32 callerTooOld = -50253;             // the caller is older than the component accepts
inline constexpr i32 notSupported = -50256;             // operation not supported by this class
inline constexpr i32 noCalibrationCapability = -50303;  // the device object has no calibration capability or interface
inline constexpr i32 outOfMemory = -50352;              // allocation failed
inline constexpr i32 calibrationStoreUnavailable = -50400;  // result 0x80040309 while calibration data are fetched
inline constexpr i32 configurationUnavailable = -50401;     // result 0x80040309 of the configuration object or store
inline constexpr i32 containerCannotGrow = -52000;          // a container of the component cannot grow
inline constexpr i32 lengthTooLarge = -52005;               // a text length of 2^31 or more
inline constexpr i32 threadCallFailed = -52008;             // thread not created, or priority not set
inline constexpr i32 noThread = -52010;                     // priority set without a thread
inline constexpr i32 threadRunning = -52016;                // start while the thread runs
inline constexpr i32 bufferTooSmall = -52019;               // the caller's buffer is too small
inline constexpr i32 abstractClass = -88306;                // attempt to create an abstract class
inline constexpr i32 runtimeWaitTimedOut = -88700;          // the runtime's answer to a wait that took too long
inline constexpr i32 aborted = -88709;                      // read or write ended by abort
inline constexpr i32 wrongClass = -89000;                   // wrong class, wrong attribute type or missing interface
inline constexpr i32 terminalOwnerUnknown = -89129;         // terminal cannot be placed on one device
inline constexpr i32 referenceClockNotAccepted = -89136;    // "PXI_Clk10" as reference clock
inline constexpr i32 readTimedOutByTask = -200010;          // a task's read did not finish in time; replaced by -201188
inline constexpr i32 inputStatusBit11 = -200019;            // bit 11 of the input status word
inline constexpr i32 channelNameInvalid = -200050;          // channel name without device part, or unknown channel
inline constexpr i32 tooManyChannels = -200071;             // more channels than allowed
inline constexpr i32 duplicateChannel = -200072;            // channel is already in the task
inline constexpr i32 valueOutOfRange = -200077;             // attribute value outside its range or list
inline constexpr i32 limitsReversed = -200082;       // upper limit not above lower limit, or no range covers both
inline constexpr i32 noReaderOrWriter = -200092;     // the task has no reader or writer
inline constexpr i32 noChannels = -200099;           // the channel list names no channel
inline constexpr i32 settingsDiffer = -200106;       // channels disagree on a setting that they share
inline constexpr i32 passwordTooLong = -200109;      // new password too long
inline constexpr i32 passwordWrong = -200110;        // password not accepted
inline constexpr i32 wrongSession = -200112;         // no such calibration session
inline constexpr i32 rateNotDerivable = -200132;     // divisor cannot be derived without a timebase rate
inline constexpr i32 delayNeedsTimebase = -200149;   // start delay in this unit needs a timebase rate
inline constexpr i32 dataFormatInvalid = -200152;    // accessory scaling or calibration blob does not parse
inline constexpr i32 referenceOutOfRange = -200153;  // reference value outside its window
inline constexpr i32 referenceResistanceOutOfRange = -200155;   // reference resistance outside its window
inline constexpr i32 referenceFrequencyOutOfRange = -200156;    // reference frequency outside its window
inline constexpr i32 calibrationFailed = -200157;               // measurement or result outside its window
inline constexpr i32 memoryMappedOutputNotSupported = -200169;  // memory-mapped output with this transfer mechanism
inline constexpr i32 unknownPhysicalChannel = -200170;          // the device has no such channel
inline constexpr i32 attributeNotSupported = -200197;           // the device does not support this attribute
inline constexpr i32 tooFewPostTriggerSamples = -200213;        // too few samples after the reference trigger
inline constexpr i32 analogTriggerNotSupported =
    -200214;  // analog trigger attribute set on a device without analog trigger
inline constexpr i32 memoryMappedInputNotSupported = -200215;  // 6284 set, but the device cannot
inline constexpr i32 bufferWithOnDemand = -200217;             // buffer size set for an on-demand task
inline constexpr i32 mechanismWithOnDemand = -200218;          // transfer mechanism does not fit on-demand timing
inline constexpr i32 channelsNotConsecutive = -200219;         // output channels must follow one another
inline constexpr i32 timebaseNotSettable = -200231;            // timebase rate or source set by the user
inline constexpr i32 excitationDiffers = -200257;         // channels share an excitation, but ask for different ones
inline constexpr i32 triggerAttributeConflict = -200261;  // two triggers ask for different values
inline constexpr i32 triggerWithOnDemand = -200262;       // trigger without hardware timing
inline constexpr i32 triggerSourceNotInTask = -200265;  // analog trigger source is not a channel or source of the task
inline constexpr i32 acquisitionComplete = -200278;     // read after the last sample of a finite task
inline constexpr i32 tooManyPostTriggerSamples = -200306;    // too many samples
inline constexpr i32 timebaseRateConflict = -200308;         // rate does not fit the named internal timebase
inline constexpr i32 requiredPropertyZero = -200324;         // device property 0x58C00023 is 0
inline constexpr i32 rateTooHighForTimebase = -200332;       // derived divisor below the minimum
inline constexpr i32 startDelayTooSmall = -200333;           // start delay below the minimum
inline constexpr i32 startDelayTooLarge = -200334;           // start delay above the maximum
inline constexpr i32 noTemperatureSensor = -200338;          // the device has no temperature sensor
inline constexpr i32 bufferExceedsOnboardMemory = -200341;   // buffer larger than the on-board memory that must hold it
inline constexpr i32 scaledRangeEmpty = -200357;             // the scaled range is empty
inline constexpr i32 referenceTriggerNeedsFinite = -200358;  // reference trigger without finite sampling
inline constexpr i32 inputStatusBit10 =
    -200361;  // bit 10 of the input status word; as the end of a read replaced by -201188
inline constexpr i32 duplicateOutputChannel = -200371;      // an output channel with the same DAC index exists
inline constexpr i32 sampleClockNotRoutable = -200414;      // sample-clock source cannot be used here
inline constexpr i32 channelsNotSupported = -200430;        // the device has no channels for tasks
inline constexpr i32 startDelayNotAllowed = -200436;        // start delay set although another attribute rules it out
inline constexpr i32 externalLinearityListWrong = -200437;  // linearity list for area 14694 without 4 values
inline constexpr i32 timebaseFarOff = -200441;              // measured frequency 5 % or more off
inline constexpr i32 calibrationIncomplete = -200443;       // closed before all points were taken
inline constexpr i32 channelsDoNotFit =
    -200444;  // channel of another device, or two channels that share one calibration path
inline constexpr i32 calibrationNotSupported = -200445;  // the device or family has no such calibration operation
inline constexpr i32 referenceAmplitudeWrong = -200446;  // timebase reference too weak or too strong
inline constexpr i32 attributeNotAvailable = -200452;    // attribute missing, or hidden in this mode
inline constexpr i32 timeoutInvalid = -200453;           // negative or too long time-out
inline constexpr i32 outputStreamOperationNotSupported = -200454;  // second operation of the output stream
inline constexpr i32 inputStreamOperationNotSupported = -200455;   // second operation of the input stream
inline constexpr i32 readTimedOut = -200474;                       // read timed out with fewer scans than asked
inline constexpr i32 waitTimedOut = -200475;                       // wait for the next sample clock timed out
inline constexpr i32 noTimingExpert = -200477;                     // the task has no timing expert
inline constexpr i32 channelDeviceNotInTask = -200482;             // the channel's device is not in the task
inline constexpr i32 channelNotInTask = -200486;                   // the channel is not in the task
inline constexpr i32 newRateTooHigh = -200490;                     // rate change above the maximum
inline constexpr i32 readBackInaccurate =
    -200509;  // gain, offset or reference of the converter that reads outputs back beyond its limits
inline constexpr i32 coercedLimitOutsideDevice =
    -200535;  // requested limit fits the scale, its coerced value lies beyond the device range
inline constexpr i32 limitOutsideDevice = -200536;  // requested limit fits the scale, but the device does not reach it
inline constexpr i32 valueOutsideScale = -200537;   // value outside the range of the custom scale
inline constexpr i32 noSelfCalibrationDate = -200541;         // no date in the self-calibration area
inline constexpr i32 noSelfCalibrationTemperature = -200542;  // no temperature in the self-calibration area
inline constexpr i32 noCalibrationDate = -200543;             // no date in the selected or external area
inline constexpr i32 noCalibrationTemperature = -200544;      // no temperature in the selected or external area
inline constexpr i32 selfCalibrationFailed = -200545;         // reported in place of -200157
inline constexpr i32 adjustmentFailed = -200546;              // reported in place of -200157; two signals read the same
inline constexpr i32 selfLinearityListWrong = -200549;        // linearity list for area 14693 without 4 values
inline constexpr i32 attributeLocked = -200557;               // the owner refuses a new value now
inline constexpr i32 bufferAttributePerDevice = -200558;      // a buffer attribute must be asked of each device
inline constexpr i32 tooManySamplesWithPretrigger = -200575;  // too many samples with this pretrigger count
inline constexpr i32 missingChannel = -200604;                // comparison with a channel that is not there
inline constexpr i32 onboardMemoryNeedsRegeneration = -200656;  // on-board memory only, but regeneration is not allowed
inline constexpr i32 valuesDifferOnChannels = -200657;          // the named channels disagree
inline constexpr i32 valuesDifferOnAllChannels = -200658;       // the task's channels disagree
inline constexpr i32 valueOfChannelDiffers = -200659;           // the one named channel gives different values
inline constexpr i32 groundReferenceNotAllowed = -200669;       // ground reference without permission
inline constexpr i32 referenceCountWrong = -200672;             // references and channels differ in number
inline constexpr i32 bufferWithSinglePoint = -200690;           // buffer size set for single point
inline constexpr i32 sampleCountWrong = -200697;                // other number of samples than asked
inline constexpr i32 timingValuesDiffer = -200708;              // timing experts disagree
inline constexpr i32 audioChannelsMixed = -200713;              // channels with and without "audio" in the name
inline constexpr i32 offsetBeyondLimit = -200719;               // output offset beyond the limit of its range
inline constexpr i32 gainBeyondLimit = -200720;                 // output gain more than 10 % off
inline constexpr i32 timebaseNotAdjusted = -200722;             // best VCXO code not within the tolerance
inline constexpr i32 toneFrequencyWrong = -200723;              // measured tone more than 100 Hz off
inline constexpr i32 mechanismNotOnDemand = -200734;            // transfer mechanism cannot be used here
inline constexpr i32 externalReferenceNeedsRate = -200735;      // external reference clock without a rate
inline constexpr i32 referenceClockRateWrong = -200744;         // rate does not fit the reference clock
inline constexpr i32 noSuchRange = -200749;                     // no range has this gain
inline constexpr i32 onDemandNotSupported = -200758;            // on-demand timing on a delta-sigma output
inline constexpr i32 onDemandTransferWithOutputBuffer = -200767;   // output: on-demand transfer of a buffered task
inline constexpr i32 mechanismNeedsBuffer = -200768;               // output: this mechanism needs a buffer
inline constexpr i32 mechanismWithSinglePoint = -200769;           // output: this mechanism in single point
inline constexpr i32 triggerSourceEmpty = -200797;                 // digital trigger without a source
inline constexpr i32 wideToNarrowFailed = -200810;                 // conversion to the system code page failed
inline constexpr i32 narrowToWideFailed = -200811;                 // conversion from the system code page failed
inline constexpr i32 onboardMemoryWithOnDemandTransfer = -200819;  // on-board memory only, with on-demand transfer
inline constexpr i32 memoryMappedWithHardwareTiming = -200830;     // memory mapping together with 8608
inline constexpr i32 hardwareTimedOnDemandConflict = -200831;      // 8608 set, but timing is not on demand
inline constexpr i32 partialTransferUnit = -200837;  // finite packed read does not fill whole transfer units
inline constexpr i32 onDemandTransferWithInputBuffer = -200847;  // input: on-demand transfer of a buffered task
inline constexpr i32 secondSizeWithOnDemand = -200848;           // 8980 or 8981 set for an on-demand task
inline constexpr i32 pfiSourceNotResolvable = -200853;           // trigger source begins with "PFI"
inline constexpr i32 cutoffNotSupported = -200857;               // no cutoff at or above the requested one
inline constexpr i32 waitNeedsOneDevice = -200863;      // wait for the next sample clock with two or more devices
inline constexpr i32 limitsOutsideReference = -200868;  // output limits do not fit the reference value
inline constexpr i32 limitsOutsideDacRange = -200873;   // output limits do not fit the DAC range
inline constexpr i32 waitModeNeedsBuffer = -200923;     // wait mode set for an unbuffered output
inline constexpr i32 waitModeNotAllowed = -200924;      // wait mode not allowed for this transfer
inline constexpr i32 compressionDiffers = -200959;      // channels disagree on 8920
inline constexpr i32 firmwareImageInvalid = -200961;    // firmware image unreadable or not the one of the catalogue
inline constexpr i32 groundReferenceNotNow = -200971;   // ground reference cannot be set now
inline constexpr i32 timingEngineNotKnown = -200983;    // timing engine asked for before the runtime is ready
inline constexpr i32 memoryMappedSinglePointNotSupported = -200995;  // the device has no memory-mapped single point
inline constexpr i32 singlePointWithOnDemand = -200997;              // single point with on-demand timing
inline constexpr i32 lowRateModeMissing = -201001;                   // low-rate mode off, but the rate needs it
inline constexpr i32 timebaseNameAndRateDiffer = -201002;            // routed timebase name and rate disagree
inline constexpr i32 stepNotPrepared = -201005;                      // calibration step without its preparation
inline constexpr i32 rangeWithoutNominalGain = -201054;              // no nominal gain for this range
inline constexpr i32 audioWithOnDemand = -201087;                    // "audio" channel with on-demand timing
inline constexpr i32 rateNotAccepted = -201093;                      // a device does not take the common rate
inline constexpr i32 lowRateModeWrong = -201097;                     // low-rate mode on, but the rate is too high
inline constexpr i32 autoZeroModesDiffer = -201098;                  // channels have different auto-zero modes
inline constexpr i32 couplingAndSourceConflict = -201125;            // coupling and input source contradict each other
inline constexpr i32 excitationNeeded = -201127;                     // 6140 set to 0 on a channel that needs excitation
inline constexpr i32 firmwareTooNew = -201165;                       // firmware accepts only newer components
inline constexpr i32 updateInterrupted = -201166;                    // update ended before its end
inline constexpr i32 firmwareTooOld = -201168;                       // firmware older than the component needs
inline constexpr i32 excitationWithVoltageStep = -201182;            // voltage step with excitation
inline constexpr i32 calibrationReadFailed = -201188;                // a calibration read did not finish in time
inline constexpr i32 flagNotRead = -201194;                          // list of flagged channels read before its flag
inline constexpr i32 contextNotSupported = -201207;                  // timing attribute asked with a context
inline constexpr i32 rateTooHighForConverter = -201208;              // rate above that of the chosen converter entry
inline constexpr i32 underflowOverflowConflict = -201292;            // underflow and overflow behaviour do not pair
inline constexpr i32 linearityFitFailed = -201293;                   // residual of the linearity fit too large
inline constexpr i32 constantOutsideLimits = -201294;                // gain or offset outside its limits
inline constexpr i32 conflictingSettings = -201298;  // auto-zero or common-mode voltage does not fit the other settings
inline constexpr i32 inputStatusBit15 = -201319;     // bit 15 of the input status word
inline constexpr i32 retriggerConflict = -201320;    // retrigger without start trigger or finite sampling
inline constexpr i32 singlePointNeedsDma = -201329;  // single point with another mechanism than 10054
inline constexpr i32 memoryMappedWithBuffer = -201331;      // memory mapping set, buffer in the way
inline constexpr i32 accessoryDataInvalid = -201342;        // accessory EEPROM not usable, or accessory not supported
inline constexpr i32 accessoryNotIdentified = -201343;      // second word of command 49 is 0
inline constexpr i32 converterEntryMissing = -201344;       // custom converter mode without an entry
inline constexpr i32 noSyncPulseSource = -201346;           // sync pulse from outside, but no source named
inline constexpr i32 syncPulseNeedsStartTrigger = -201350;  // sync pulse from outside, but no start trigger
inline constexpr i32 memoryMappedWithOnDemand = -201351;    // memory mapping set with on-demand timing
inline constexpr i32 referenceTriggerNotOnClockMaster =
    -201362;                                             // reference trigger on another device than the clock master
inline constexpr i32 pointsMissing = -201368;            // two-point step only half done
inline constexpr i32 selfCalibrationOutside = -201374;   // self-calibration: frequency or constants outside the limits
inline constexpr i32 accessoryFormatInvalid = -201376;   // accessory EEPROM has no valid format
inline constexpr i32 updateRunning = -201377;            // device in firmware-update mode, or an update runs
inline constexpr i32 versionNotFound = -201378;          // version not in the firmware catalogue
inline constexpr i32 selfTimebaseNotAdjusted = -201385;  // self-calibration: best VCXO code not within the tolerance
inline constexpr i32 excitationConstantOutside =
    -201386;                                          // self-calibration value of the excitation outside its limits
inline constexpr i32 stepAlreadyDone = -201387;       // calibration step of this kind already taken
inline constexpr i32 voltagePointsMissing = -201391;  // charge step before all voltage points
inline constexpr i32 dependsOnOtherAttribute =
    -201398;                                      // an attribute that this setting depends on is unset or rules it out
inline constexpr i32 needsSinglePoint = -201407;  // attribute allowed only in single point
inline constexpr i32 divisorNeedsExternalClock = -201408;       // 12270 not 1 without single point on an external clock
inline constexpr i32 timeShiftOutOfRange = -201409;             // 4887 out of range
inline constexpr i32 rateAboveMaximum = -201410;                // rate above the maximum of the engine
inline constexpr i32 accessoryWithoutConfigurations = -201411;  // the accessory has no configurations
inline constexpr i32 accessoryChannelInvalid = -201412;         // channel of another device, or no channel part
inline constexpr i32 noAccessory = -201413;                     // no accessory attached
inline constexpr i32 unknownAccessoryConfiguration = -201414;   // the accessory has no such configuration or channel
inline constexpr i32 notSupportedByAccessory = -201421;       // the accessory does not allow this measurement or count
inline constexpr i32 channelDelaysDiffer = -201425;           // channels disagree on the delay
inline constexpr i32 onDemandInMultiDevice = -201444;         // on-demand timing in a task over several devices
inline constexpr i32 levelNotInTable = -201470;               // requested level is not one of the table
inline constexpr i32 automaticUpdateEnabled = -201487;        // update refused while automatic update is on
inline constexpr i32 versionAlreadyInstalled = -201491;       // update to the installed version without force
inline constexpr i32 shuntResistanceNotInternal = -201493;    // internal shunt with another value than 100000
inline constexpr i32 oneChannelOnly = -201494;                // adjustment with more than one channel
inline constexpr i32 voltageStepsFirst = -201496;             // bridge step before the voltage part is complete
inline constexpr i32 dataPointsNotSetUp = -201497;            // data points asked without a setup
inline constexpr i32 terminalBlockMismatch = -209808;         // measurement does not fit the attached terminal block
inline constexpr i32 internalChannelNeedsOnDemand = -209809;  // internal channels alone need on-demand timing
inline constexpr i32 ledStateNotAllowed = -209818;            // the LED does not know this state
inline constexpr i32 conversionRateTooHigh = -209834;         // rate above what the converters reach
inline constexpr i32 rangesOnConverterDiffer = -209835;       // auto-zero with different ranges on one converter
inline constexpr i32 delayWithoutResampler = -213700;         // delay set although the resampler is bypassed
inline constexpr i32 rateWithoutCalibration = -213703;        // no calibration for this converter rate
inline constexpr i32 noValue = -213706;                       // optional double read without a value
inline constexpr i32 noStream = -213710;                      // the clock master has no stream or terminal
inline constexpr i32 codeNotInTable = -223744;                // measurement type or terminal configuration unknown
inline constexpr i32 unknownModel = -223747;                  // no capability record or range table for this model
inline constexpr i32 noConverterEntry = -223749;              // no converter entry or range code fits
inline constexpr i32 conversionTimingImpossible = -224617;    // conversion timing cannot be built
inline constexpr i32 sessionAlreadyOpen = -224628;            // a calibration session is open
inline constexpr i32 endOfInlineData = 52012;                 // warning: read past the end of inline data
inline constexpr i32 endOfData = 88800;                       // warning: read past the end of a block or stream
inline constexpr i32 textCut = 200013;                        // warning: calibration information cut to 5 characters
inline constexpr i32 orderReplaced = 200016;                  // warning: stored polynomial order replaced
inline constexpr i32 divisorCoerced = 200017;                 // warning: divisor lowered to the maximum
inline constexpr i32 rateCoerced = 200027;                    // warning: rate raised to the minimum
inline constexpr i32 rateAboveRecommended = 200040;           // warning: rate above timebase / second smallest divisor
inline constexpr i32 coefficientReplaced = 200041;            // warning: calibration coefficient outside its limits
inline constexpr i32 connectionLimitExceeded = 200056;        // warning: accessory connected more often than its limit
inline constexpr i32 noValidConnectionCount = 200058;         // warning: no valid connection counter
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
inline constexpr u32 pos10V = 454;
inline constexpr u32 neg10V = 455;
inline constexpr u32 pos1V = 456;
inline constexpr u32 pos316mV = 457;
inline constexpr u32 ao0neg = 458;
inline constexpr u32 ao1neg = 459;
}  // namespace node

namespace accessory {
inline constexpr u32 tbR869 = 29875;
inline constexpr u32 tbR812 = 29880;
inline constexpr u32 tbR812B = 29935;
inline constexpr u32 tbR845 = 29936;
inline constexpr u32 calR869 = 30120;
inline constexpr u32 tcR869 = 30121;
inline constexpr u32 tbR872 = 30160;
inline constexpr u32 tbR838 = 30380;
inline constexpr u32 tbR853 = 30587;
inline constexpr u32 tbR853B = 30588;
inline constexpr u32 tbR853C = 30589;
inline constexpr u32 rmR853A = 30665;
inline constexpr u32 rmR853B = 30711;
inline constexpr u32 rmR853C = 30712;
inline constexpr u32 tbR814 = 30726;
inline constexpr u32 tbR816 = 30727;
inline constexpr u32 rmR814 = 30729;
inline constexpr u32 rmR816 = 30730;
inline constexpr u32 tbR857 = 30762;
inline constexpr u32 tbR812C = 30765;
inline constexpr u32 tbR814C = 30766;
inline constexpr u32 tbR821St = 30893;
inline constexpr u32 tbR821Mt = 30894;
inline constexpr u32 calR821 = 30895;
inline constexpr u32 tbR826For10V = 30944;
inline constexpr u32 tbR826For600V = 30945;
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
