/*
 * Holds the description of a route until the timing engine in its terminal names is known, and
 * then builds the real route from it. While a proxy is deferred, its setters record values, and
 * its compile and release requests put it in the collector's list; once attached, it passes the
 * same calls to the real route. The list travels as part of a settings record, without the pending
 * flags. substitutePlaceholder has to come before compile, which replays the current names, and
 * restorePlaceholders brings the "?" back for another engine.
 */
#include "qxmior/settings/deferredRouting.h"

#include <algorithm>

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tRouteSpecifierProxy>("nOSTRA100::tRouteSpecifierProxy"),
    registered<tDeferredRoutingSettings>("nOSTRA100::tDeferredRoutingSettings"),
};

namespace {
constexpr char16_t placeholder = u'?';

bool hasPlaceholder(const Wide& name) { return name.find(placeholder) != Wide::npos; }
// Replaces just the first "?": "/?/clock" with the engine "te0" becomes "/te0/clock". A name
// without one comes back unchanged, so a second engine has no effect until restorePlaceholders has
// run.
Wide withEngine(Wide name, const Wide& engine) {
  const auto at = name.find(placeholder);
  return at == Wide::npos ? name : name.replace(at, 1, engine);
}
// Goes by first because current no longer shows where the engine belongs once it is filled in. A
// name that began without a "?" keeps its latest value.
void restore(tRecordedValue<Wide>& name) {
  if (name.isSet && hasPlaceholder(name.first)) name.current = name.first;
}
}  // namespace

// Shared by the setters of single values. Once attached, a value reaches only the real route and
// is no longer recorded. The get() is needed because std::unique_ptr has no ->* operator.
void tRouteSpecifierProxy::set(auto& recorded, auto setter, const auto& value, Status& status) {
  if (status.isFatal()) return;
  if (attached) return (route.get()->*setter)(value, status);
  recorded.record(value);
}
void tRouteSpecifierProxy::setDefaultDevice(const Guid& value, Status& status) {
  set(defaultDevice, &tRouteSpecifier::setDefaultDevice, value, status);
}
void tRouteSpecifierProxy::setSource(const Wide& value, Status& status) {
  set(source, &tRouteSpecifier::setSource, value, status);
}
void tRouteSpecifierProxy::setSignalModifiers(u32 value, Status& status) {
  set(signalModifiers, &tRouteSpecifier::setSignalModifiers, value, status);
}
void tRouteSpecifierProxy::setPreferredTriggerGroupName(const std::string& value, Status& status) {
  set(preferredTriggerGroup, &tRouteSpecifier::setPreferredTriggerGroupName, value, status);
}
void tRouteSpecifierProxy::setPassthroughTerminalGroupName(const std::string& value, Status& status) {
  set(passthroughGroup, &tRouteSpecifier::setPassthroughTerminalGroupName, value, status);
}
void tRouteSpecifierProxy::bounceOffPreferredTriggerGroup(u32 value, Status& status) {
  set(bounce, &tRouteSpecifier::bounceOffPreferredTriggerGroup, value, status);
}
void tRouteSpecifierProxy::setErrorOnIdenticalTerminals(u32 value, Status& status) {
  set(errorOnIdenticalTerminals, &tRouteSpecifier::setErrorOnIdenticalTerminals, value, status);
}
void tRouteSpecifierProxy::attachAttributeToPolarity(i32 value, Status& status) {
  set(polarityAttribute, &tRouteSpecifier::attachAttributeToPolarity, value, status);
}
void tRouteSpecifierProxy::attachAttributeToSource(i32 value, Status& status) {
  set(sourceAttribute, &tRouteSpecifier::attachAttributeToSource, value, status);
}
void tRouteSpecifierProxy::attachAttributeToDestination(i32 value, Status& status) {
  set(destinationAttribute, &tRouteSpecifier::attachAttributeToDestination, value, status);
}
void tRouteSpecifierProxy::setDestination(const Wide& value, Status& status) {
  if (status.isFatal()) return;
  if (attached) return route->setDestination(value, status);
  // Without this, the old record would keep its first name, and restorePlaceholders could bring
  // back a destination that has been replaced.
  destinations.clear();
  recordDestinations({value});
}
void tRouteSpecifierProxy::setDestinations(const std::vector<Wide>& value, Status& status) {
  if (status.isFatal()) return;
  if (attached) return route->setDestinations(value, status);
  recordDestinations(value);
}
void tRouteSpecifierProxy::recordDestinations(const std::vector<Wide>& names) {
  destinations.resize(names.size());
  for (std::size_t i = 0; i < names.size(); ++i) destinations[i].record(names[i]);
}

void tRouteSpecifierProxy::requestCompile(Status& status) {
  if (status.isFatal()) return;
  if (attached) return route->compile(status);
  // A compile request overrides an earlier release: isReleased needs releasePending without
  // compilePending, so the route travels again.
  compilePending = true;
  // shared_from_this throws std::bad_weak_ptr unless a std::shared_ptr already holds the proxy.
  if (collector) collector->addRouteSpecifier(shared_from_this(), status);
}
void tRouteSpecifierProxy::requestRelease(Status& status) {
  if (status.isFatal()) return;
  if (attached) return route->release(status);
  // With this flag down and the next one up, isReleased is true, and tDeferredRoutes leaves the
  // route out when it writes the list.
  compilePending = false;
  releasePending = true;
  if (collector) collector->addRouteSpecifier(shared_from_this(), status);
}

void tRouteSpecifierProxy::createRouteSpecifier(iPrimitiveSettingsManager* manager, Status& status) {
  if (status.isFatal()) return;
  route = std::make_unique<tRouteSpecifier>(status);
  // Keeps route null after a failed construction, which compile checks before it goes on.
  if (status.isFatal()) return route.reset();
  route->initialize(manager, status);
}
void tRouteSpecifierProxy::attachRouteSpecifier(Status& status) {
  if (status.isFatal()) return;
  createRouteSpecifier(settingsManager, status);
  replay(status);
  // Set last, so that calls go to the real route only after it has been created and given the
  // recorded values without a fatal error.
  attached = status.isNotFatal();
}
// Passes on the current values, thus names with the engine filled in. A value that was never set
// is passed over, which leaves the real route its own default.
void tRouteSpecifierProxy::replay(Status& status) {
  if (status.isFatal()) return;
  const auto give = [&](const auto& value, auto setter) {
    if (value.isSet) (route.get()->*setter)(value.current, status);
  };
  give(defaultDevice, &tRouteSpecifier::setDefaultDevice);
  give(source, &tRouteSpecifier::setSource);
  // The real route takes its destinations in one call, so the names are gathered first.
  if (!destinations.empty()) {
    std::vector<Wide> names;
    for (const auto& destination : destinations) names.push_back(destination.current);
    route->setDestinations(names, status);
  }
  give(signalModifiers, &tRouteSpecifier::setSignalModifiers);
  give(preferredTriggerGroup, &tRouteSpecifier::setPreferredTriggerGroupName);
  give(polarityAttribute, &tRouteSpecifier::attachAttributeToPolarity);
  give(sourceAttribute, &tRouteSpecifier::attachAttributeToSource);
  give(destinationAttribute, &tRouteSpecifier::attachAttributeToDestination);
  give(bounce, &tRouteSpecifier::bounceOffPreferredTriggerGroup);
  give(errorOnIdenticalTerminals, &tRouteSpecifier::setErrorOnIdenticalTerminals);
  give(passthroughGroup, &tRouteSpecifier::setPassthroughTerminalGroupName);
}

void tRouteSpecifierProxy::substitutePlaceholder(const Wide& engine, Status& status) {
  if (status.isFatal()) return;
  if (source.isSet) source.current = withEngine(source.current, engine);
  for (auto& destination : destinations) destination.current = withEngine(destination.current, engine);
}
void tRouteSpecifierProxy::restorePlaceholders(Status& status) {
  if (status.isFatal()) return;
  restore(source);
  for (auto& destination : destinations) restore(destination);
  // fields leaves the flags out, so a route that has just been read has them all false and becomes
  // pending only here.
  compilePending = !attached && !isReleased();
}
void tRouteSpecifierProxy::compile(iPrimitiveSettingsManager& manager, Status& status) {
  if (status.isFatal()) return;
  // A route from an earlier compile is used again with the recorded values replayed into it;
  // manager matters only when one is created.
  if (!route) createRouteSpecifier(&manager, status);
  if (!route) return;
  replay(status);
  route->compile(status);
  compilePending = false;
}
void tRouteSpecifierProxy::release(Status& status) {
  if (status.isFatal()) return;
  releasePending = false;
  if (route) route->release(status);
}

void tRouteSpecifierProxy::writeExternal(Writer& out, i32& code) const { write(out, fields(*this), code); }
void tRouteSpecifierProxy::readExternal(Reader& in, i32& code) { read(in, fields(*this), code); }

void tDeferredRoutes::writeExternal(Writer& out, i32& code) const {
  // One test serves both the count and the loop, since the reader expects exactly as many routes
  // as the count says. Of three routes with one released, the count is 2.
  const auto travels = [](const auto& route) { return !route->isReleased(); };
  write(out, static_cast<u32>(std::count_if(begin(), end(), travels)), code);
  for (const auto& route : *this) {
    if (travels(route)) write(out, *route, code);
  }
}
void tDeferredRoutes::readExternal(Reader& in, i32& code) {
  if (code < 0) return;
  clear();
  u32 count = 0;
  read(in, count, code);
  // A route takes at least one byte, so 1000 routes with 40 bytes left are refused before the loop
  // starts.
  if (code >= 0 && count > in.bytesLeft()) code = code::outOfMemory;  // a damaged count
  if (code < 0) return;
  while (count-- > 0) {
    auto route = std::make_shared<tRouteSpecifierProxy>();
    read(in, *route, code);
    if (code < 0) return;
    push_back(std::move(route));
  }
}

void tDeferredRoutingSettings::addRouteSpecifier(std::shared_ptr<tRouteSpecifierProxy> route, Status& status) {
  // Compares pointers, not contents: a proxy that asks to be compiled and later released is listed
  // once, while two proxies with equal values stay two routes.
  if (status.isFatal() || std::find(routes.begin(), routes.end(), route) != routes.end()) return;
  routes.push_back(std::move(route));
}
void tDeferredRoutingSettings::removeRouteSpecifier(const tRouteSpecifierProxy& route, Status& status) {
  if (status.isFatal()) return;
  // Gives up the list's share of the proxy; if that was the last one, the proxy is destroyed here
  // and the caller's reference dangles.
  std::erase_if(routes, [&](const auto& held) { return held.get() == &route; });
}
void tDeferredRoutingSettings::clearRouteSpecifiers(Status& status) {
  if (!status.isFatal()) routes.clear();
}
}  // namespace nOSTRA100
