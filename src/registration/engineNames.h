/*
 * Builds at compile time the sets of terminal names for modules with two, three or four timing
 * engines. The full lists are fixed arrays of four names; `of` takes the beginning of each, and
 * withoutReferenceTrigger empties one list of a finished set. A set holds spans into these arrays,
 * so copying it copies no names, and the arrays must keep static storage.
 */
#pragma once
// Terminal names of modules with several timing engines: "te0/SampleClock" and so on.
#include "platform/types.h"

namespace nOSTRAX100 {
struct tEngineNames {  // each list has one name for each engine, or none when the module has no such terminal
  std::span<const std::u16string_view> syncPulse, startTrigger, referenceTrigger, sampleClock, pauseTrigger,
      sampleClockTimebase, engine;
};

namespace engineNames {
inline constexpr std::array<std::u16string_view, 4> syncPulse{u"te0/SyncPulse", u"te1/SyncPulse", u"te2/SyncPulse",
                                                              u"te3/SyncPulse"};
inline constexpr std::array<std::u16string_view, 4> startTrigger{u"te0/StartTrigger", u"te1/StartTrigger",
                                                                 u"te2/StartTrigger", u"te3/StartTrigger"};
inline constexpr std::array<std::u16string_view, 4> referenceTrigger{u"te0/ReferenceTrigger", u"te1/ReferenceTrigger",
                                                                     u"te2/ReferenceTrigger", u"te3/ReferenceTrigger"};
inline constexpr std::array<std::u16string_view, 4> sampleClock{u"te0/SampleClock", u"te1/SampleClock",
                                                                u"te2/SampleClock", u"te3/SampleClock"};
inline constexpr std::array<std::u16string_view, 4> sampleClockTimebase{
    u"te0/SampleClockTimebase", u"te1/SampleClockTimebase", u"te2/SampleClockTimebase", u"te3/SampleClockTimebase"};
inline constexpr std::array<std::u16string_view, 4> engine{u"te0", u"te1", u"te2", u"te3"};

// Accepts at most 4, the length of the arrays, because first() may not go past their end. For 2,
// sampleClock becomes te0/SampleClock and te1/SampleClock, while pauseTrigger stays empty for
// every count.
constexpr tEngineNames of(std::size_t engines) {
  const auto first = [engines](const auto& names) { return std::span(names).first(engines); };
  return {.syncPulse = first(syncPulse),
          .startTrigger = first(startTrigger),
          .referenceTrigger = first(referenceTrigger),
          .sampleClock = first(sampleClock),
          .pauseTrigger = {},
          .sampleClockTimebase = first(sampleClockTimebase),
          .engine = first(engine)};
}
// Works on its own copy, so the set passed in keeps its list.
constexpr tEngineNames withoutReferenceTrigger(tEngineNames names) {
  names.referenceTrigger = {};
  return names;
}
}  // namespace engineNames

// kTwoEngines has to stand before the last set, which is built from it.
inline constexpr tEngineNames kTwoEngines = engineNames::of(2), kThreeEngines = engineNames::of(3),
                              kFourEngines = engineNames::of(4),
                              kTwoEnginesWithoutReferenceTrigger = engineNames::withoutReferenceTrigger(kTwoEngines);
}  // namespace nOSTRAX100
