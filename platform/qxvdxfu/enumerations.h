#pragma once
// Tags of enumerated attributes. Their values are plain numbers everywhere; those with a name stand in names.h.
// The comments give attributes of another name.
#include "platform/types.h"

namespace nQXVDXA100 {
// What is measured or delivered
enum tUsageTypeAI : i32 {};  // inputMeasurementType
enum tUsageTypeAO : i32 {};  // outputType
enum tChannelType : i32 {};
enum tTerminalConfiguration : i32 {};    // inputTerminalConfiguration, outputTerminalConfiguration
enum tCoupling : i32 {};                 // coupling, and those of analog triggers
enum tFuncGenType : i32 {};              // functionType
enum tAOIdleOutputBehavior : i32 {};     // idleOutputBehavior
enum tAOPowerUpOutputBehavior : i32 {};  // powerUpOutputBehavior
// Timing and triggers
enum tSampleTimingType : i32 {};
enum tAcquisitionType : i32 {};  // sampleMode
enum tEdge : i32 {};             // sampleClockEdge, startTriggerEdge, referenceTriggerEdge, timebaseEdge
enum tUnderflowBehavior : i32 {};
enum tOverflowBehavior : i32 {};
// Data transfer
enum tDataTransferActiveTransferMode : i32 {};  // inputTransferMechanism, outputTransferMechanism
enum tInputDataTransferCondition : i32 {};      // inputTransferCondition
enum tOutputDataTransferCondition : i32 {};     // outputTransferCondition
enum tWaitMode : i32 {};                        // inputWaitMode, outputWaitMode, sampleClockWaitMode
enum tRegenerationMode : i32 {};
enum tRawDataCompressionType : i32 {};
enum tAINativeUnits : i32 {};   // inputNativeUnits
enum tResolutionType : i32 {};  // outputResolutionUnits
// Excitation and sensors
enum tExcitationSource : i32 {};
enum tExcitationVoltageOrCurrent : i32 {};  // excitationKind
enum tExcitationDCorAC : i32 {};            // excitationCoupling
enum tACExcitWireMode : i32 {};             // acExcitationWireMode
enum tSense : i32 {};
enum tResistanceConfiguration : i32 {};
enum tCurrentShuntResistorLocation : i32 {};  // currentShuntLocation
enum tBridgeConfiguration : i32 {};
enum tStrainGageBridgeType : i32 {};
enum tShuntCalSelect : i32 {};        // shuntCalibrationSelect
enum tBridgeShuntCalSource : i32 {};  // shuntCalibrationSource
enum tCJCSensorType : i32 {};         // coldJunctionSensorType
enum tCJCCapability : i32 {};         // coldJunctionCapability
// Filters and sources
enum tFilterType : i32 {};       // digitalFilterType
enum tFilterResponse : i32 {};   // digitalFilterResponse
enum tSourceSelection : i32 {};  // dacReferenceSource
// Units
enum tVoltageUnits : i32 {};  // inputVoltageUnits, outputVoltageUnits
enum tCurrentUnits : i32 {};  // outputCurrentUnits
enum tLengthUnits : i32 {};
enum tAngleUnits : i32 {};
enum tLVDTSensitivityUnits : i32 {};
enum tRVDTSensitivityUnits : i32 {};
}  // namespace nQXVDXA100
