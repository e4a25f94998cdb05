/*
 * Fills in attributes whose value depends on the timing engine that the runtime picks. Asking the
 * runtime and writing the value are separate steps, so a caller that knows the engine can go
 * straight to fill. What is written is either the engine's number or the full name of one of its
 * terminals.
 */
#include "qxmiox/timing/engineTerminalStrategy.h"

#include <algorithm>

#include "platform/qxmxdfu/exchange.h"
#include "qxmiox/timing/engineTerminals.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tUnknownTimingEngineDeferredRoutingRetrievalStrategy";

// Sample clock source and timebase terminal share a function: for both the answer is the engine's
// timebase terminal.
static constexpr struct {
  i32 id;
  const tEngineTerminal* terminal;
} kNames[] = {{attribute::startTriggerTerminal, &getStartTriggerTerminal},
              {attribute::sampleClockSource, &getSampleClockTimebaseTerminal},
              {attribute::timebaseTerminal, &getSampleClockTimebaseTerminal},
              {attribute::sampleClockTerminal, &getSampleClockTerminal},
              {attribute::referenceTriggerTerminal, &getReferenceTriggerTerminal},
              {attribute::pauseTriggerTerminal, &getPauseTriggerTerminal},
              {attribute::syncPulseTerminal, &getSyncPulseTerminal}};

tUnknownTimingEngineDeferredRoutingRetrievalStrategy::tUnknownTimingEngineDeferredRoutingRetrievalStrategy(
    iTaskFacade& runtime, u32 primitiveID, nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
    const nOSTRALP100::tDeviceCaps& caps)
    : runtime(runtime), primitiveID(primitiveID), terminals(terminals), device(device), caps(caps) {}

void tUnknownTimingEngineDeferredRoutingRetrievalStrategy::retrieve(iAttribute& a, Status& status) {
  // Only an attribute of type u32 passes this cast. Terminal names are of another type, so they
  // are asked for even when set.
  const auto* number = dynamic_cast<const tAttribute<u32>*>(&a);
  if (number && isSet(*number)) return;  // chosen for the next run
  if (!runtime.isRuntimeReady(status)) raise(status, {code::timingEngineNotKnown, kSource, 69});
  if (status.isFatal()) return;
  const auto ask = [this](Block* in, Block* out, Status& s) {
    runtime.control({primitiveID, kRuntimeMsgGetTimingEngine}, in, out, s);
  };
  // The answer has 16 bits, so it can never equal kAnyEngine, and fill gets the number of a
  // definite engine.
  const auto [engine] = exchange<u16>(ask, status);
  fill(a, engine, status);
}

void tUnknownTimingEngineDeferredRoutingRetrievalStrategy::fill(iAttribute& a, u32 engine, Status& status) {
  if (status.isFatal()) return;
  const i32 id = a.getID(status);
  // Handled ahead of the table because it takes the number itself, not a name.
  if (id == attribute::timingEngine) {
    if (auto* number = castAttribute<tAttribute<u32>>(&a, status)) number->setValue(engine, status);
    return;
  }
  const auto known = std::ranges::find(kNames, id, [](const auto& row) { return row.id; });
  if (known == std::end(kNames)) return raise(status, {code::internalInconsistency, kSource, 199});
  auto* terminal = castAttribute<tAttribute<Name>>(&a, status);
  if (!terminal) return;
  Wide name;
  // For engine 1 the sync pulse is "te1/SyncPulse" in the table; getFullName then completes it for
  // the device.
  terminals.getFullName(Wide((*known->terminal)(engine, caps, status)), device, name, status);
  terminal->setValue(Name(name), status);
}
}  // namespace nOSTRAX100
