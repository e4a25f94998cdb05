/*
 * Finds the name of an engine's terminal in the device's capability record, or gives the fixed
 * name while no engine is chosen.
 */
#include "qxmiox/timing/engineTerminals.h"

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRAX100 {
std::u16string_view tEngineTerminal::operator()(u32 engine, const nOSTRALP100::tDeviceCaps& caps,
                                                Status& status) const {
  if (status.isFatal()) return {};
  if (engine == kAnyEngine) return ofAnyEngine;
  const tEngineNames* engines = caps.dsa ? caps.dsa->names : nullptr;
  // With two names in the list, engine 1 gets the second and engine 2 falls through to the error.
  if (engines && engine < (engines->*names).size()) return (engines->*names)[engine];
  raise(status, {code::internalInconsistency});
  return {};
}
}  // namespace nOSTRAX100
