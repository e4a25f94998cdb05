#pragma once
// Component names in general identifiers. The driver runtime finds a resource of a device by this text, so experts,
// settings records and supervisors must agree on it letter by letter. The list is the whole driver's; this component
// uses a part of it.
#include "platform/types.h"

namespace componentID {
inline constexpr std::string_view analogTrigger = "AnalogTrigger";
inline constexpr std::string_view temperatureSensor = "TemperatureSensor";
inline constexpr std::string_view calibrationSource = "CalSource";
inline constexpr std::string_view inputScanningFrontEnd = "AIScanningFrontEnd";
inline constexpr std::string_view inputTimingController = "AITimingController";  // instance: timing engine
inline constexpr std::string_view inputConverter = "AI_ADC";
inline constexpr std::string_view inputDeviceFifo = "AIDeviceFIFO";
inline constexpr std::string_view inputImmediateTransfer = "AIImmediateTransfer";
inline constexpr std::string_view inputSubsystem = "AISubsystem";
inline constexpr std::string_view inputDmaTransfer = "AI_DMATransfer";
inline constexpr std::string_view inputScanPrimitive = "AI_WFNSCPrimitive";
inline constexpr std::string_view inputSinglePointController = "InputHWTSPControllerPrimitive";
inline constexpr std::string_view outputConverter = "AO_DAC";
inline constexpr std::string_view outputGroundReference = "AOGroundRef";
inline constexpr std::string_view outputTiming = "AOTiming";  // instance: timing engine
inline constexpr std::string_view outputScanlist = "AOScanlist";
inline constexpr std::string_view outputSinglePointController = "OutputHWTSPControllerPrimitive";
inline constexpr std::string_view outputMappedIO = "AOMappedIO";
inline constexpr std::string_view digitalInputDmaTransfer = "CDI_DMATransfer";
inline constexpr std::string_view digitalInputFifo = "CDI_FIFO";
inline constexpr std::string_view digitalInputImmediateTransfer = "CDIImmediateTransfer";
inline constexpr std::string_view digitalInputTiming = "CDITiming";
inline constexpr std::string_view digitalOutputDmaTransfer = "CDO_DMATransfer";
inline constexpr std::string_view digitalOutputFifo = "CDO_FIFO";
inline constexpr std::string_view digitalOutputImmediateTransfer = "CDOImmediateTransfer";
inline constexpr std::string_view digitalWriteRedirector = "ImmedDigWriteRedirector";
inline constexpr std::string_view digitalOutputTiming = "CDOTiming";
inline constexpr std::string_view digitalLatching = "ImmedDigLatchingPrim";
inline constexpr std::string_view digitalLatched = "ImmedDigLatchedPrim";
inline constexpr std::string_view digitalOutputMappedIO = "DOMappedIO";
inline constexpr std::string_view digitalOutputPriming = "DOPriming";
inline constexpr std::string_view digitalOfTimingChip = "TOLK3ImmedDigPrim";
inline constexpr std::string_view triggerMappedIO = "TriggerMappedIO";
inline constexpr std::string_view changeDetection = "ChangeDetectionPrim";
inline constexpr std::string_view frequencyOutput = "FREQ OUT";
inline constexpr std::string_view eeprom = "tEEPROM";
inline constexpr std::string_view tedsCommunicator = "TEDSCommunicator";
inline constexpr std::string_view outputChannelInterface = "AOChannelInterface";
inline constexpr std::string_view channelInterface = "ChannelInterface";
inline constexpr std::string_view accessory = "PXIe_QV_Accessory";
inline constexpr std::string_view accessoryLED = "PXIe_QV_AccessoryLED";
inline constexpr std::string_view calibrationAccessory = "PXIe_QV_CalAccessory";
inline constexpr std::string_view resampler = "ResamplingDSADsp";
inline constexpr std::string_view resamplerBuffered = "ResamplingDSADspBuffered";
inline constexpr std::string_view resamplerSinglePoint = "ResamplingDSADspHWTSP";
inline constexpr std::string_view converterBank = "PXIe_QV_AdcBank";
inline constexpr std::string_view powerAmplifier = "PowerAmplifierPrim";
inline constexpr std::string_view timebaseCalibration = "TimebaseCal";
inline constexpr std::string_view tedsChannel = "TEDSChannel";
inline constexpr std::string_view rawData = "RawDataPrim";
inline constexpr std::string_view generalPurposeA = "GenPurpose_A";
inline constexpr std::string_view generalPurposeB = "GenPurpose_B";
inline constexpr std::string_view generalPurposeC = "GenPurpose_C";
}  // namespace componentID
