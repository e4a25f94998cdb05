// Builds the routes that had to wait for the timing engine of their task, in a runtime of their own.
#include "qxmior/settings/deferredRouting.h"

#include "foundation/folding.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/exchange.h"
#include "qxmior/supervisors/routingSettingsManager.h"
#include "qxmior/supervisors/supervisor.h"
#include "qxmiorlp/deviceCaps.h"
#include "registration/engineNames.h"

namespace nOSTRA100 {
namespace {
using nQXMRU220::tRouteSpecifier;
using tRuntimes = nQXMRL110::tRuntimeFactory;
using tChangeLists = nQXMRL100::tRuntimeSpecificationChangeListFactory;

// Pairs the question whether a route has an operation for a step with the getter of that
// operation, so that run serves commit and uncommit alike.
struct tRouteOperation {
  u32 (tRouteSpecifier::*isExpected)(Status&);
  Op (tRouteSpecifier::*get)(Status&);
};
constexpr tRouteOperation commitRoute{&tRouteSpecifier::expectsCommitControlOperation,
                                      &tRouteSpecifier::getCommitControlOperation};
constexpr tRouteOperation uncommitRoute{&tRouteSpecifier::expectsUncommitControlOperation,
                                        &tRouteSpecifier::getUncommitControlOperation};

// Keeps a private runtime and a change list. program compiles the routes, which fills the list
// through the manager, and applies it; control then runs the routes' own commit and uncommit
// operations in that runtime. A derived class only says which timing engine takes the place of the
// placeholder.
class tDeferredRoutingSupervisor : public nQXMRL100::iPrimitiveSupervisor {
 public:
  ~tDeferredRoutingSupervisor() override {
    for (const auto& route : routes) route->destroyRouteSpecifier();  // it uses what goes next
    Status dropped;
    tRuntimes::destroyRuntime(runtime, dropped);
    tChangeLists::destroyChangeList(changes, dropped);
  }

  void initialize(const iPrimitiveSettings* given, iRuntimeEnvironment&, Status& status) override {
    // The members were created before there was a caller's status; their errors are handed over
    // here, once.
    status.merge(construction);
    construction.clear();
    setSettings(given, status);
    caps = nOSTRALP100::tCapsList::findCapsByProductID(settings.productID, status);
  }
  void setSettings(const iPrimitiveSettings* given, Status& status) override {
    // Without an engine name the next program builds everything anew. The present routes stay, so
    // they can still be uncommitted and released.
    if (copySettings(given, settings, status)) engine.clear();
  }
  void resolvePeers(iPrimitiveSupervisorLookup& lookup, Status& status) override {
    timingEngine = lookup.find(settings.timingEngineID, status);
  }
  void acquireResources(Status&) override {}
  void program(Status& status) override;
  void unprogram(Status& status) override {
    if (!runtime) return;
    // The reverse of program. Each step has a status of its own, so a failed unprogram does not
    // keep the reservation from being given back.
    withOwnStatus(status, [&](Status& own) { runtime->unprogram(own); });
    withOwnStatus(status, [&](Status& own) { runtime->unreserve(own); });
  }
  void releaseResources(Status&) override {}
  void unresolvePeers(Status&) override {}
  void control(u32 action, Block* input, Block* output, Status& status) override;
  void abort(Status&) override {}
  void unwind(Status&) override {}

 protected:
  virtual Wide getTimingEngineName(Status& status) = 0;

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  iPrimitiveSupervisor* timingEngine = nullptr;

 private:
  void buildRoutes(Status& status);
  void run(const tRouteOperation& operation, const tRouteSpecifierProxy& route, Block* input, Block* output,
           Status& status);

  // The order of these four counts: construction must exist before the two factories write to it,
  // and the manager copies both pointers, so it comes last.
  Status construction;
  nQXMRL110::iRuntime* runtime = tRuntimes::createRuntime(construction);
  nQXMRL100::iRuntimeSpecificationChangeList* changes = tChangeLists::createChangeList(construction);
  tRoutingRuntimePrimitiveSettingsManager manager{runtime, changes};

  tDeferredRoutingSettings settings;
  tDeferredRoutes routes;  // as programmed last; new settings count from the next time on
  Wide engine;             // for which they were built; empty: they must be built anew
};

void tDeferredRoutingSupervisor::program(Status& status) {
  if (status.isFatal() || !runtime || !changes) return;
  buildRoutes(status);
  runtime->applyChangeList(*changes, status);
  // Emptied whether or not the list could be applied, so that the next program does not apply the
  // same changes again.
  withOwnStatus(status, [&](Status& own) { changes->clear(own); });
  // buildRoutes notes the engine before it compiles. After an error the routes may be half built,
  // and forgetting the name forces a full build next time.
  if (status.isFatal()) return engine.clear();

  runtime->reserve(status);
  if (status.isFatal()) return;
  runtime->program(status);
  // Only the reservation is undone. The engine's name stays, so another attempt finds the routes
  // compiled and does not build them again.
  if (status.isFatal()) withOwnStatus(status, [&](Status& own) { runtime->unreserve(own); });
}

// Brings the routes in line with settings and engine: lets go of outdated ones, takes over the new
// set if needed, then compiles what is pending. With the same engine and nothing released or
// pending it changes nothing.
void tDeferredRoutingSupervisor::buildRoutes(Status& status) {
  // Without routes no name is needed, so the timing engine is not asked and cannot fail.
  const Wide name = settings.routes.empty() ? Wide() : getTimingEngineName(status);
  if (status.isFatal()) return;

  const bool isAnew = engine.empty() || compareFoldedWide(name, engine) != 0;
  // Has to come before the assignment below, which replaces the routes whose specifiers are
  // released here. If the engine is still the same, only routes marked as released lose their
  // specifier.
  for (const auto& route : routes) {
    tRouteSpecifier* const specifier = route->getRouteSpecifier();
    if (!specifier || !(isAnew || route->isReleased())) continue;
    withOwnStatus(status, [&](Status& own) { specifier->release(own); });
    route->destroyRouteSpecifier();
  }
  if (isAnew) {
    routes = settings.routes;
    // An earlier build may have put another engine's name in; substitutePlaceholder below needs
    // the placeholder back.
    for (const auto& route : routes) route->restorePlaceholders(status);
    engine = name;
  }

  for (const auto& route : routes) {
    if (!route->isCompilePending()) continue;
    if (route->isReleasePending()) route->release(status);  // and wanted again since
    route->substitutePlaceholder(name, status);
    // Compiling does not touch the runtime's primitives yet: the manager notes them in the change
    // list, which program applies.
    route->compile(manager, status);
  }
}

void tDeferredRoutingSupervisor::run(const tRouteOperation& operation, const tRouteSpecifierProxy& route, Block* input,
                                     Block* output, Status& status) {
  tRouteSpecifier* const specifier = route.getRouteSpecifier();
  // A route without a specifier, or with no operation for this step, is passed over without an
  // error.
  if (!specifier || !(specifier->*operation.isExpected)(status)) return;
  runtime->control((specifier->*operation.get)(status), input, output, status);
}

// Uncommit goes through all routes, whatever the status says and whichever of them fail. Commit
// stops at the first failure and takes back the routes before it: if routes[2] fails, 0 and 1 are
// uncommitted and 2 is not. The caller gets the commit's error; those of taking back are dropped.
void tDeferredRoutingSupervisor::control(u32 action, Block* input, Block* output, Status& status) {
  if (action == action::uncommit) {
    for (const auto& route : routes) {
      withOwnStatus(status, [&](Status& own) { run(uncommitRoute, *route, input, output, own); });
    }
    return;
  }
  if (action != action::commit) return raise(status, {code::notSupported, "tDeferredRoutingSupervisor"});
  if (status.isFatal()) return;
  for (std::size_t i = 0; i < routes.size(); ++i) {
    run(commitRoute, *routes[i], input, output, status);
    if (status.isNotFatal()) continue;
    for (std::size_t done = 0; done < i; ++done) {
      Status dropped;
      run(uncommitRoute, *routes[done], nullptr, nullptr, dropped);
    }
    return;
  }
}

class tUnknownTimingEngineDeferredRoutingSupervisor : public tDeferredRoutingSupervisor {
 protected:
  // Asks the timing engine for its index and looks the name up in the device's table. A device
  // without a table leaves names empty, so every index is refused; with two names, 0 and 1 pass
  // and 2 is an error.
  Wide getTimingEngineName(Status& status) override {
    constexpr std::string_view file = "tUnknownTimingEngineDeferredRoutingSupervisor";
    if (!timingEngine || !caps) raise(status, {code::internalInconsistency, file});
    if (status.isFatal()) return {};
    const auto ask = [&](Block* input, Block* output, Status& s) {
      timingEngine->control(kRuntimeMsgGetTimingEngine, input, output, s);
    };
    const auto [index] = exchange<u16>(ask, status);
    std::span<const std::u16string_view> names;
    if (caps->dsa && caps->dsa->names) names = caps->dsa->names->engine;
    if (status.isNotFatal() && index < names.size()) return Wide(names[index]);
    raise(status, {code::internalInconsistency, file});
    return {};
  }
};

const nQXORB100::tClassImplementation registrations[]{
    registeredAbstract<tDeferredRoutingSupervisor>("nOSTRA100::tDeferredRoutingSupervisor"),
    registered<tUnknownTimingEngineDeferredRoutingSupervisor>(
        "nOSTRA100::tUnknownTimingEngineDeferredRoutingSupervisor"),
};
}  // namespace
}  // namespace nOSTRA100
