/*
 * Routes from a terminal held in an attribute, optionally inverted by a second one. The source is
 * handed to the strategy only when it may have changed; the destination and modifiers are set on
 * each call.
 */
#include "qxmiox/routes/inputRouteExpert.h"

namespace nOSTRAX100 {
void tInputRouteExpert::initialize(const tRouteContext& given, Status& status) {
  tRouteExpert::initialize(given, status);
  if (status.isFatal()) return;
  context.attributes->registerAttribute(source, status);
  strategy->attachAttributeToSource(source.id, status);
}

void tInputRouteExpert::configureRoute(const Wide& destination, u32 modifiers, const std::string& group,
                                       Status& status) {
  if (status.isFatal()) return;
  // A route made through the base class leaves another source in the strategy and sets isStale, so
  // a verified attribute alone is not enough to skip this.
  if (!source.verified || isStale) {
    if (isOnboard(read(source, status))) source.setValue(source.defaultValue, status);
    strategy->setSource(source.coerced, status);
    canonicalizeSourceTerminal(status);
    if (status.isFatal()) return;
    // Marked only after success, so a failed attempt repeats the whole block.
    source.verified = 1;
    isStale = false;
  }
  strategy->setDestination(destination, status);
  compile(adapt(modifiers), group, status);
}

bool tInputRouteExpert::isOnboard(const Name& terminal) const {
  return allowsOnboard && (terminal.empty() || terminal == u"OnboardClock");
}

bool tInputRouteExpert::canRoute(const Wide& terminal, Status& status) const {
  return isOnboard(terminal) ||
         context.terminals->isSameTerminal(terminal, source.defaultValue, context.device, status) != 0;
}

void tInvertibleInputRouteExpert::initialize(const tRouteContext& given, Status& status) {
  tInputRouteExpert::initialize(given, status);
  if (status.isFatal()) return;
  context.attributes->registerAttribute(polarity, status);
  strategy->attachAttributeToPolarity(polarity.id, status);
}

void tInvertibleInputRouteExpert::configureRouteWithPolarity(const Wide& destination, const std::string& group,
                                                             Status& status) {
  // For the level expert, levelAsIs is the inverting value: it gives modifier::inverted here, and
  // adapt turns that back into asIs for the active-low destination.
  const bool inverts = read(polarity, status) == invertingValue;
  configureRoute(destination, inverts ? modifier::inverted : modifier::asIs, group, status);
}
}  // namespace nOSTRAX100
