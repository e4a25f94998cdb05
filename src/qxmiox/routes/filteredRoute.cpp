/*
 * Decides whether a filtered signal needs a line inside the chip and, if so, records both ends in
 * the tFilterLine. The caller passes the returned group on to a route expert; the recorded ends
 * later go into the line's specification.
 */
#include "qxmiox/routes/filteredRoute.h"

#include "foundation/text.h"

namespace nOSTRAX100 {
std::string planFilteredRoute(tFilterLine& line, const Wide& source, const Wide& destination,
                              const tRouteContext& context, Status& status) {
  line.sourceTerminal = line.destinationTerminal = 0xFFFFFFFF;  // not those of the last commit
  auto& terminals = *context.terminals;
  Guid owner;
  std::string name;
  terminals.resolve(source, context.device, owner, name, status);
  const u32 id = terminals.getTerminalID(owner, name, status);
  // A failed lookup leaves here too, with the same empty result as a direct route, so the caller
  // must look at the status to tell them apart.
  if (terminals.hasRoutingAttribute(owner, id, "FilterableUserTerminal", status) || status.isFatal()) return {};
  line.sourceDevice = owner;
  line.sourceTerminal = id;
  line.destinationDevice = context.device;
  line.destinationTerminal = terminals.getTerminalID(context.device, nString::wideToNarrowString(destination), status);
  return "FilterableInternalTrigger";
}

void registerFilterLine(tFilterLine& line, tMIOAttributeMap& map, Status& status) {
  map.registerAttributes(status, line.enable, line.value1, line.value2, line.value3, line.syncEnable);
}
}  // namespace nOSTRAX100
