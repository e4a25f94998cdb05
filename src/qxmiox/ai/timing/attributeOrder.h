/*
 * Gives one list of attribute ids whose sequence is its meaning. It is not numeric: 12007, for
 * example, is followed by 12009, 12008 and 12010, so sorting or regrouping the ids would change
 * the order of an export. The formatter is switched off around the list, which leaves its line
 * breaks to whoever edits it. A new id belongs at the place where it shall be exported, and since
 * an id listed twice would still compile, look for it first.
 */
#pragma once
// What the timing of any input may have, in the order in which settings are exported.
#include "platform/names.h"

namespace nOSTRAX100 {
// The lambda runs at compile time and keeps the names of the attribute namespace out of the files
// that include this one. std::to_array takes the length from the list, so no count has to be kept
// in step when an id is added or removed.
inline constexpr auto kInputTimingAttributes = [] {
  using namespace attribute;
  // clang-format off
  constexpr i32 order[] = {
      maximumEngineRate, engineRate, referenceTriggerCoupling, referenceTriggerAnalogFilter, 12007, 12009, 12008, 12010,
      referenceTriggerHysteresis, referenceTriggerLevel, referenceTriggerSlope, referenceTriggerAnalogSource,
      pauseTriggerCoupling, pauseTriggerAnalogFilter, 12017, 12019, 12018, 12020, pauseTriggerHysteresis,
      pauseTriggerLevel, pauseTriggerAnalogSource, pauseTriggerAnalogActiveLevel, pauseTriggerWindowBottom,
      pauseTriggerWindowCoupling, pauseTriggerWindowFilter, 12022, 12024, 12023, 12025, pauseTriggerWindowSource,
      pauseTriggerWindowTop, pauseTriggerWindowCondition, referenceTriggerWindowBottom, referenceTriggerWindowCoupling,
      referenceTriggerWindowFilter, 12012, 12014, 12013, 12015, referenceTriggerWindowSource, referenceTriggerWindowTop,
      referenceTriggerWindowCondition, timeShift, 4868, referenceTriggerFilter, 11992, 11994, 11993, 11995,
      referenceTriggerEdge, referenceTriggerSource, startTriggerFilter, 8740, 8742, 8741, 8743, startTriggerEdge,
      startTriggerSource, pauseTriggerFilter, 8745, 8747, 8746, 8748, pauseTriggerSource,
      pauseTriggerDigitalActiveLevel, referenceClock10MHzOutputTerminals, pauseTriggerOutputTerminals,
      referenceTriggerOutputTerminals, 6251, sampleClockOutputTerminals, 6393, startTriggerOutputTerminals,
      syncPulseOutputTerminals, canMasterSyncPulse, strategyDelay, pretriggerShift, counterTaskDelay, 9554, 9555,
      inputSecondSize, 12067, vcxoDacCode, pauseTriggerTerminal, pauseTriggerType, 8942, 8941, sampleClockWaitMode,
      referenceClockRate, referenceClockSource, pretriggerSamples, referenceTriggerTerminal, referenceTriggerType,
      sampleClockEdge, sampleClockFilter, 8735, 8737, 8736, 8738, maximumSampleClockRate, sampleClockRate,
      sampleClockSource, sampleClockTerminal, timebaseEdge, sampleClockDivisor, timebaseRate, timebaseSource,
      sampleMode, samplesPerChannel, timingEngine, sampleTimingType, startTriggerDelay, startTriggerDelayUnits,
      retrigger, startTriggerTerminal, startTriggerType, engineClockDivisor, commonEngineDelay, additionalEngineDelay,
      fixedEngineDelay, syncPulseSource, engineDelay, syncPulseTerminal, timingSourceParameter, timingSource, 9556,
      syncPulseMode, useUserTuningWord, userTuningWord, userClockDivisor};
  // clang-format on
  return std::to_array(order);
}();
}  // namespace nOSTRAX100
