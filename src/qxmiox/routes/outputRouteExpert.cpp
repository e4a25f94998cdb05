/*
 * Exports one signal to the terminals listed in an attribute, and sets one special terminal aside
 * for an operation of its own. Initialization binds the attribute and prepares that operation;
 * configuring then splits the list, and the commit and uncommit methods put the special operation
 * ahead of the route's.
 */
#include "qxmiox/routes/outputRouteExpert.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
static const auto registration = registered<tOutputRouteExpert>("nOSTRAX100::tOutputRouteExpert");

void tOutputRouteExpert::initializeOutputRoute(const tRouteContext& given, i32 terminalsID, Status& status) {
  initialize(given, status);
  if (status.isFatal()) return;
  // The id must be in place before the attribute is registered under it.
  terminals.id = terminalsID;
  context.attributes->registerAttribute(terminals, status);
  strategy->attachAttributeToDestination(terminalsID, status);
  specialOperation.initialize(dynamic_cast<nQXMRU220::iPrimitiveSettingsManager*>(context.owner), status);
  specialOperation.setDefaultDevice(context.device, status);
  specialOperation.setWhatToDo(0, status);
}

void tOutputRouteExpert::configureOutputRoute(const Wide& source, u32 modifiers, Status& status, const Wide* special) {
  if (status.isFatal()) return;
  std::vector<Name> names;
  std::vector<Wide> destinations;
  bool isSpecial = false;
  for (const Name& terminal : read(terminals, status)) {
    if (terminal.empty()) continue;
    Wide name;
    context.terminals->getFullName(terminal, context.device, name, status);
    names.push_back(name);
    if (special && context.terminals->isSameTerminal(name, *special, context.device, status)) {
      specialOperation.setTerminal(name, status);
      isSpecial = true;
    } else {
      destinations.push_back(name);
    }
  }
  // Writes the full names back without the empty entries: "PFI0" and "" become just "/Dev1/PFI0".
  // The special terminal stays in the attribute although it is no destination of the route.
  terminals.setValue(names, status);
  if (isSpecial) {
    specialOperation.compile(status);
  } else {
    // An earlier configuration may have compiled the operation for a terminal that is no longer
    // listed.
    specialOperation.release(status);
  }
  // Runs even if the special terminal was the sole entry, so that the strategy gets the empty list
  // too.
  routeToDestinations(source, destinations, modifiers, {}, status);
}

void tOutputRouteExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (specialOperation.expectsCommitControlOperation(status)) {
    list.addItem(specialOperation.getCommitControlOperation(status), status);
  }
  tRouteExpert::addCommitControlOperations(list, status);
}

void tOutputRouteExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (specialOperation.expectsUncommitControlOperation(status)) {
    list.addItem(specialOperation.getUncommitControlOperation(status), status);
  }
  tRouteExpert::addUncommitControlOperations(list, status);
}
}  // namespace nOSTRAX100
