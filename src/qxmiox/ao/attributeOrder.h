/*
 * Builds three compile-time lists of attribute ids: for the channel, the device and the timing of
 * outputs. The delta-sigma output channel hands the first to its attribute map before it registers
 * its attributes there. Position carries the meaning, so a new id belongs at its place in the
 * order and not simply at the end.
 */
#pragma once
// What the outputs of any family may have, in the order in which settings are exported.
#include "platform/names.h"

namespace nOSTRAX100 {
// clang-format off
inline constexpr auto kOutputChannelAttributes = [] {
  using namespace attribute;
  // The order is neither numeric nor strictly alphabetical: outputMaximum, outputMemoryMapped and
  // outputMinimum follow each other, yet channelType stands first and physicalChannelName last.
  // Sorting the list would change the export.
  constexpr i32 order[] = {
      channelType, outputType, harmonicParametersC, harmonicParametersB, harmonicParametersA, commonModeVoltage,
      commonModeOffset, outputCurrentUnits, 8788, 8787, 8789, allowGroundReference, groundReference, 8786,
      dacReferenceSource, dacReferenceValue, dacRangeHigh, dacRangeLow, 264, outputTransferMechanism,
      outputTransferCondition, outputScalingCoefficients, outputDelay, outputExtraDelay, outputDelayUnits,
      functionAmplitude, functionFrequency, functionOffset, functionPhase, functionType, outputGain, outputGainUnits,
      idleOutputBehavior, outputMaximum, outputMemoryMapped, outputMinimum, outputImpedance, 307, outputResolution,
      outputResolutionUnits, outputTerminalConfiguration, 12289, 10895, useOnlyOnboardMemory, outputVoltageUnits, 6438,
      bypassResampler, calibrationArea, bypassCalibration, 11976, physicalChannelName};
  // A function cannot return a built-in array, so to_array copies it into a std::array that takes
  // its length from the list. An id added above needs no count changed.
  return std::to_array(order);
}();
// The lambda is called on the spot. It confines the using directive, so the names of attribute do
// not spill into every file that includes this header.
inline constexpr auto kOutputDeviceAttributes = [] {
  using namespace attribute;
  constexpr i32 order[] = {
      outputBufferSize, outputOnboardBufferSize, 12476, 12475, 10731, 10730, 10729, 10728, 12421, 12420, 12419, 10884,
      10733, 10732, regenerationMode, outputSleepTime, outputWaitMode, 12741, 12744, 12746, 12747};
  return std::to_array(order);
}();
// Being inline, the array is one object for the whole program, however many source files include
// the header.
inline constexpr auto kOutputTimingAttributes = [] {
  using namespace attribute;
  constexpr i32 order[] = {
      pauseTriggerCoupling, pauseTriggerAnalogFilter, 12017, 12019, 12018, 12020, pauseTriggerHysteresis,
      pauseTriggerLevel, pauseTriggerAnalogSource, pauseTriggerAnalogActiveLevel, pauseTriggerWindowBottom,
      pauseTriggerWindowCoupling, pauseTriggerWindowFilter, 12022, 12024, 12023, 12025, pauseTriggerWindowSource,
      pauseTriggerWindowTop, pauseTriggerWindowCondition, timeShift, 4868, startTriggerFilter, 8740, 8742, 8741, 8743,
      startTriggerEdge, startTriggerSource, pauseTriggerFilter, 8745, 8747, 8746, 8748, pauseTriggerSource,
      pauseTriggerDigitalActiveLevel, referenceClock10MHzOutputTerminals, timebase20MHzOutputTerminals,
      pauseTriggerOutputTerminals, 6251, sampleClockOutputTerminals, startTriggerOutputTerminals,
      syncPulseOutputTerminals, canMasterSyncPulse, strategyDelay, pretriggerShift, counterTaskDelay, 9554, 9555,
      outputSecondSize, 12067, vcxoDacCode, 5269, 4931, hardwareTimedOnDemand, pauseTriggerTerminal, pauseTriggerType,
      10592, 8942, 8941, sampleClockWaitMode, referenceClockRate, referenceClockSource, sampleClockEdge,
      sampleClockFilter, 8735, 8737, 8736, 8738, maximumSampleClockRate, overflowBehavior, sampleClockRate,
      sampleClockSource, sampleClockTerminal, timebaseEdge, sampleClockDivisor, 4869, timebaseRate, timebaseSource,
      underflowBehavior, 12540, sampleMode, samplesPerChannel, timingEngine, sampleTimingType, startTriggerDelay,
      startTriggerDelayUnits, retrigger, startTriggerTerminal, startTriggerType, engineClockDivisor, commonEngineDelay,
      additionalEngineDelay, fixedEngineDelay, syncPulseSource, engineDelay, syncPulseTerminal, timingSourceParameter,
      timingSource, 9556, syncPulseMode, useUserTuningWord, userTuningWord, userClockDivisor};
  return std::to_array(order);
}();
// clang-format on
}  // namespace nOSTRAX100
