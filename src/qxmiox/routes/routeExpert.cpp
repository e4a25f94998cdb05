/*
 * Describes a route to a strategy and collects the operations that the strategy offers for it.
 * Initialization comes first, since it creates the strategy and chooses between direct and
 * deferred building. Each routing call then sets source and destinations and ends in compile.
 */
#include "qxmiox/routes/routeExpert.h"

namespace nOSTRAX100 {
void tRouteExpert::initialize(const tRouteContext& given, Status& status) {
  auto created = createRouteSpecifierStrategy(given.strategy, status);
  // A failure leaves the context untouched and the strategy null. The other public methods
  // therefore test the status before they use the strategy.
  if (!created) return;
  context = given;
  strategy = std::move(created);
  strategy->initialize(context.owner, status);
  if (context.collector) {
    strategy->setDeferredRouteSink(context.collector, status);
  } else {
    strategy->attachRouteSpecifier(status);
  }
  strategy->setDefaultDevice(context.device, status);
}

void tRouteExpert::routeToDestination(const Wide& source, const Wide& destination, u32 modifiers,
                                      const std::string& group, Status& status) {
  if (status.isFatal()) return;
  // The strategy is about to lose the source that a derived expert took from its attribute; this
  // flag makes that expert set it again.
  isStale = true;
  strategy->setSource(source, status);
  strategy->setDestination(destination, status);
  compile(adapt(modifiers), group, status);
}

void tRouteExpert::routeToDestinations(const Wide& source, const std::vector<Wide>& destinations, u32 modifiers,
                                       const std::string& group, Status& status) {
  if (status.isFatal()) return;
  isStale = true;
  strategy->setSource(source, status);
  strategy->setDestinations(destinations, status);
  // Modifiers go through unchanged here, since isDestinationLow describes a single destination.
  compile(modifiers, group, status);
}

void tRouteExpert::releaseRoute(Status& status) {
  if (status.isFatal()) return;
  // After a release, the next route from an attribute has to hand its source over again.
  isStale = true;
  strategy->release(status);
}

void tRouteExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (status.isFatal() || !strategy->expectsControlOperations(status)) return;
  list.addItem(strategy->getCommitControlOperation(status), status);
}

void tRouteExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (status.isFatal() || !strategy->expectsControlOperations(status)) return;
  list.addItem(strategy->getUncommitControlOperation(status), status);
}

u32 tRouteExpert::adapt(u32 modifiers) const {
  if (!isDestinationLow) return modifiers;
  // With an active-low destination, inverted becomes asIs, and asIs or anything else becomes
  // inverted.
  return modifiers == modifier::inverted ? modifier::asIs : modifier::inverted;
}

void tRouteExpert::compile(u32 modifiers, const std::string& group, Status& status) {
  // Group and modifiers are set each time, even if empty, so that those of the previous route do
  // not remain.
  strategy->setPassthroughTerminalGroupName(group, status);
  strategy->setSignalModifiers(modifiers, status);
  strategy->setErrorOnIdenticalTerminals(1, status);
  strategy->compile(status);
}

void tRouteExpert::canonicalize(tAttribute<Name>& terminal, Status& status) const {
  Wide fullName;
  context.terminals->getFullName(terminal.coerced, context.device, fullName, status);
  terminal.setValue(Name(fullName), status);
}
}  // namespace nOSTRAX100
