#pragma once
// Terminals of the timing engines of a delta-sigma module, by engine number: getSyncPulseTerminal(1, caps, status) is
// "te1/SyncPulse".
#include "platform/qxmdbgu/status.h"
#include "qxmiorlp/deviceCaps.h"
#include "registration/engineNames.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
inline constexpr u32 kAnyEngine = 0xFFFFFFFF;  // the runtime chooses: names have a "?" until it has

struct tEngineTerminal {
  std::span<const std::u16string_view> tEngineNames::*names;
  std::u16string_view ofAnyEngine;

  // No such engine, or an engine without such a terminal: internalInconsistency and an empty name.
  std::u16string_view operator()(u32 engine, const nOSTRALP100::tDeviceCaps& caps, Status& status) const;
};

inline constexpr tEngineTerminal getSyncPulseTerminal{&tEngineNames::syncPulse, terminal::anyEngine::syncPulse};
inline constexpr tEngineTerminal getStartTriggerTerminal{&tEngineNames::startTrigger,
                                                         terminal::anyEngine::startTrigger};
inline constexpr tEngineTerminal getReferenceTriggerTerminal{&tEngineNames::referenceTrigger,
                                                             terminal::anyEngine::referenceTrigger};
inline constexpr tEngineTerminal getSampleClockTerminal{&tEngineNames::sampleClock, terminal::anyEngine::sampleClock};
inline constexpr tEngineTerminal getPauseTriggerTerminal{&tEngineNames::pauseTrigger,
                                                         terminal::anyEngine::pauseTrigger};
inline constexpr tEngineTerminal getSampleClockTimebaseTerminal{&tEngineNames::sampleClockTimebase,
                                                                terminal::anyEngine::sampleClockTimebase};
}  // namespace nOSTRAX100
