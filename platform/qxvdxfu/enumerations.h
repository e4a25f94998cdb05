#pragma once
// Tags of enumerated attributes. Their values are plain numbers everywhere; those with a name stand in names.h.
// The comments give the attributes.
#include "platform/types.h"

namespace nQXVDXA100 {
// What is measured or delivered
enum tUsageTypeAI : i32 {};              // 1685
enum tUsageTypeAO : i32 {};              // 4360
enum tChannelType : i32 {};              // 6271
enum tTerminalConfiguration : i32 {};    // 4247, 6286
enum tCoupling : i32 {};                 // 100, 6231, 8757 to 8759
enum tFuncGenType : i32 {};              // 10776
enum tAOIdleOutputBehavior : i32 {};     // 8768
enum tAOPowerUpOutputBehavior : i32 {};  // 12370
// Timing and triggers
enum tSampleTimingType : i32 {};   // 4935
enum tAcquisitionType : i32 {};    // 4864
enum tEdge : i32 {};               // 4865, 5124, 5168, 6380
enum tUnderflowBehavior : i32 {};  // 10593
enum tOverflowBehavior : i32 {};   // 12028
// Data transfer
enum tDataTransferActiveTransferMode : i32 {};  // 6177, 308
enum tInputDataTransferCondition : i32 {};      // 6283
enum tOutputDataTransferCondition : i32 {};     // 6204
enum tWaitMode : i32 {};                        // 8754, 8881, 8943
enum tRegenerationMode : i32 {};                // 5203
enum tRawDataCompressionType : i32 {};          // 8920
enum tAINativeUnits : i32 {};                   // 10681
enum tResolutionType : i32 {};                  // 6187
// Excitation and sensors
enum tExcitationSource : i32 {};              // 6132
enum tExcitationVoltageOrCurrent : i32 {};    // 6134
enum tExcitationDCorAC : i32 {};              // 6139
enum tACExcitWireMode : i32 {};               // 6349
enum tSense : i32 {};                         // 12541
enum tResistanceConfiguration : i32 {};       // 6273
enum tCurrentShuntResistorLocation : i32 {};  // 6130
enum tBridgeConfiguration : i32 {};           // 135
enum tStrainGageBridgeType : i32 {};          // 2434
enum tShuntCalSelect : i32 {};                // 8661
enum tBridgeShuntCalSource : i32 {};          // 12490
enum tCJCSensorType : i32 {};                 // 6385
enum tCJCCapability : i32 {};                 // 7506
// Filters and sources
enum tFilterType : i32 {};       // 12478
enum tFilterResponse : i32 {};   // 12479
enum tSourceSelection : i32 {};  // 306
// Units
enum tVoltageUnits : i32 {};          // 4244, 4484
enum tCurrentUnits : i32 {};          // 4361
enum tLengthUnits : i32 {};           // 2320
enum tAngleUnits : i32 {};            // 2167
enum tLVDTSensitivityUnits : i32 {};  // 8602
enum tRVDTSensitivityUnits : i32 {};  // 8603
}  // namespace nQXVDXA100
