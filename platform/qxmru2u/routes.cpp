// Route specifiers, and the routes that committed tasks have made.
#include <map>
#include <mutex>

#include "platform/qxmdbgu/create.h"
#include "platform/qxmru2u/routing.h"
#include "platform/qxmxdfu/supervisor.h"

namespace nQXMRU220 {
namespace {
constexpr char kSupervisor[] = "nQXMRU220::tRouteSupervisor";
const Env kDeviceSide = eEnvironment::deviceSide;

// Shared by the supervisors, which enter and remove routes, and getRoutes, which lists them. The
// guard must be held for both.
struct tStanding {
  std::mutex guard;
  std::map<u32, tRouteSettings> routes;  // by the number of their records
} standing;

class tRouteSupervisor : public nQXMRL100::tPassiveSupervisor {
 public:
  void setSettings(const nQXMRL100::iPrimitiveSettings* given, Status&) override {
    // Takes a copy, so later changes to the given record don't show here. The record must be a
    // tRouteSettings; the cast throws std::bad_cast for another class.
    settings = dynamic_cast<const tRouteSettings&>(*given);
  }
  void control(u32 action, Block*, Block*, Status&) override {
    std::lock_guard lock(standing.guard);
    // A second commit under the same number overwrites the route, and an uncommit without a commit
    // erases nothing. New settings show in the list only after the next commit.
    if (action == action::commit) standing.routes[settings.getRuntimePrimitiveID()] = settings;
    if (action == action::uncommit) standing.routes.erase(settings.getRuntimePrimitiveID());
  }

 private:
  tRouteSettings settings;
};

const nQXORB100::tClassImplementation registrations[]{
    registered<tRouteSettings>("nQXMRU220::tRouteSettings"),
    registered<tRouteSupervisor>(kSupervisor),
};
}  // namespace

std::vector<tRoute> getRoutes() {
  Status status;
  const std::unique_ptr<iTerminalUtilities> terminals(
      tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status));
  // Each name gets a fresh status, since one error in a shared status would make getFullName skip
  // all names after it.
  const auto nameOf = [&](const Wide& terminal, const Guid& device) {
    Status dropped;  // that device is gone: its terminals keep their short names
    Wide name = terminal;
    terminals->getFullName(terminal, device, name, dropped);
    return name;
  };
  std::vector<tRoute> all;
  std::lock_guard lock(standing.guard);
  for (const auto& [id, route] : standing.routes) {
    // A record with the destinations PFI1 and PFI2 gives two routes with the same source.
    for (const Wide& destination : route.destinations) {
      all.push_back({nameOf(route.source, route.device), nameOf(destination, route.device),
                     route.modifiers == modifier::inverted});
    }
  }
  return all;
}

// The manager is borrowed, not owned, and must live as long as compile and release are called.
void tRouteSpecifier::initialize(iPrimitiveSettingsManager* value, Status& status) {
  if (!value) status.mergeCode(code::notFound);
  if (status.isNotFatal()) manager = value;
}
// The setters change only the record held here. After a compile, another compile is needed to pass
// the change to the manager.
void tRouteSpecifier::setDefaultDevice(const Guid& value, Status& status) {
  if (status.isNotFatal()) settings.device = value;
}
void tRouteSpecifier::setSource(const Wide& value, Status& status) {
  if (status.isNotFatal()) settings.source = value;
}
void tRouteSpecifier::setDestination(const Wide& value, Status& status) {
  if (status.isNotFatal()) settings.destinations = {value};
}
void tRouteSpecifier::setDestinations(const std::vector<Wide>& value, Status& status) {
  if (status.isNotFatal()) settings.destinations = value;
}
void tRouteSpecifier::setSignalModifiers(u32 value, Status& status) {
  if (status.isNotFatal()) settings.modifiers = value;
}

// The first call reserves a number and adds the record; later calls update the record under the
// same number. If adding fails, the number goes back, so the next compile starts afresh.
void tRouteSpecifier::compile(Status& status) {
  if (!manager) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  if (isCompiled()) return manager->updatePrimitive(settings, kDeviceSide, 0, status);
  const u32 id = manager->reservePrimitiveID(status);
  if (status.isFatal()) return;
  // The number must be in the record before it is added, because the supervisor files the route
  // under it.
  settings.setRuntimePrimitiveID(id);
  manager->addPrimitive(settings, kSupervisor, kDeviceSide, status);
  if (status.isFatal()) giveBack(status);
}

// The record is removed before its number is given back, so that the number isn't free while the
// record still uses it. Each step has its own status, so a failed removal doesn't keep the number
// reserved.
void tRouteSpecifier::release(Status& status) {
  if (!isCompiled()) return;
  withOwnStatus(status,
                [&](Status& own) { manager->removePrimitive(settings.getRuntimePrimitiveID(), kDeviceSide, own); });
  giveBack(status);
}

void tRouteSpecifier::giveBack(Status& status) {
  const u32 id = settings.getRuntimePrimitiveID();
  // Cleared before the call, so the specifier counts as not compiled even if the manager fails,
  // and a second release does nothing.
  settings.setRuntimePrimitiveID(Op{}.primitiveID);
  withOwnStatus(status, [&](Status& own) { manager->releasePrimitiveID(id, own); });
}
}  // namespace nQXMRU220
