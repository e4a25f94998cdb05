// Routes that a supervisor builds when the timing engine is known.
#include "qxmior/settings/deferredRouting.h"

#include "qxmior/settings/input.h"
#include "stage.h"

namespace {
using nOSTRA100::tDeferredRoutingSettings, nOSTRA100::tRouteSpecifierProxy;
constexpr char kClass[] = "nOSTRA100::tUnknownTimingEngineDeferredRoutingSupervisor";

// Entries read as action, space, source, in the order of the calls. Global, because the routes are
// created by name and the tests never hold them.
std::vector<std::string> journal;  // what the routes of the private runtime were told
// Compared with the whole entry, as in "commit c", so one action of one route can be picked out.
std::string failing;               // the entry that fails
int programmed = 0;                // routes that stand

// Takes its name from the source in its settings, which lets the tests see both the order of the
// routes and the engine name put into each source.
struct tRoute : nQXMRL100::tPassiveSupervisor {  // stands in for the router's own
  std::string name;
  void setSettings(const nQXMRL100::iPrimitiveSettings* settings, Status& status) override {
    const Wide& source = dynamic_cast<const nQXMRU220::tRouteSettings&>(*settings).source;
    name.assign(source.begin(), source.end());
    // A change leaves no entry in the journal; it can only fail. By then the new name has already
    // been taken.
    if ("change to " + name == failing) status.mergeCode(-9);
  }
  void program(Status& status) override {
    step("program", status);
    // Adds one or zero, so a route whose programming failed isn't counted.
    programmed += status.isNotFatal();
  }
  // Not in the journal either: the count alone shows that routes are taken down.
  void unprogram(Status&) override { --programmed; }
  void control(u32 action, Block*, Block*, Status& status) override {
    step(action == action::commit ? "commit" : "uncommit", status);
  }
  void step(const std::string& what, Status& status) const {
    // Noted before the failure is raised, so a step that fails still appears in the journal.
    journal.push_back(what + " " + name);
    if (journal.back() == failing) status.mergeCode(-9);
  }
};
// Kept at namespace scope, so the registration holds for all the tests below and not just for one.
const auto registration = nQXORB100::registered<tRoute>("nQXMRU220::tRouteSupervisor");

using tEntries = std::vector<std::string>;

// The tests change routes through their proxies, which write to the shared settings;
// commitSettings then hands the record to the runtime, and the journal tells what reached the
// routes.
struct tDeferredRoutingSupervisor : testing::Test {
  tHost host{"PXIe-R853"};  // with two timing engines
  tDeferredRoutingSettings settings;
  u32 id = 0;

  tDeferredRoutingSupervisor() {
    // The globals outlive a fixture, so a failure or count left by one test would otherwise leak
    // into the next.
    failing.clear();
    programmed = 0;
    nOSTRA100::tDSATimingEngineSettings engine;
    engine.peer.identifier = {host.module->getGUID(), "AITimingController", 0};
    // The engine has to be added first, since the record refers to it by the ID returned here.
    settings.timingEngineID = host.add(engine, "nOSTRA100::tGroltDSATimingEngineSupervisor");
    settings.productID = host.module->model.productID;
  }
  std::shared_ptr<tRouteSpecifierProxy> addRoute(const Wide& source) {
    const auto route = std::make_shared<tRouteSpecifierProxy>();
    // Ties the proxy to the record of this fixture: later requests on the proxy take effect with
    // the next commitSettings. A caller may drop the returned pointer, and the route is still
    // built.
    route->setCollector(&settings);
    route->setSource(source, host.status);
    route->setDestination(u"PFI0", host.status);
    route->requestCompile(host.status);
    return route;
  }
  i32 commitSettings() {  // as their manager does
    // Zero means not added yet. The first call adds the primitive, later ones update the same one.
    if (!id) {
      id = host.add(settings, kClass);
    } else {
      host.changes->updatePrimitive(settings, eEnvironment::hostProcess, 0, host.status);
    }
    return host.program();
  }
  // Empties the journal as it reads it, so each expectation sees only what came since the last
  // take.
  tEntries take() { return std::exchange(journal, {}); }
  tEntries programAgain(i32 expected = 0) {
    take();
    EXPECT_EQ(host.program(), expected);
    return take();
  }
};
}  // namespace

TEST_F(tDeferredRoutingSupervisor, FollowsItsRecord) {
  const auto clock = addRoute(u"?/Clock"), trigger = addRoute(u"?/Trigger");
  EXPECT_EQ(commitSettings(), 0);
  // The question mark gives way to the name of the engine: with engine 0, "?/Clock" becomes
  // "te0/Clock". Routes follow the order in which they were added.
  EXPECT_EQ(take(), (tEntries{"program te0/Clock", "program te0/Trigger"}));
  EXPECT_EQ(host.control(id, action::commit), 0);
  EXPECT_EQ(host.control(id, action::uncommit), 0);
  // Uncommit runs in the same order as commit, not in reverse.
  EXPECT_EQ(take(), (tEntries{"commit te0/Clock", "commit te0/Trigger", "uncommit te0/Clock", "uncommit te0/Trigger"}));

  clock->setSource(u"?/Other", host.status);  // changed
  clock->requestCompile(host.status);
  EXPECT_EQ(commitSettings(), 0);
  // A new record programs the unchanged trigger again too, not just the route that changed.
  EXPECT_EQ(take(), (tEntries{"program te0/Other", "program te0/Trigger"}));

  clock->requestRelease(host.status);
  EXPECT_EQ(commitSettings(), 0);
  EXPECT_EQ(take(), (tEntries{"program te0/Trigger"}));
  host.control(id, action::commit);
  EXPECT_EQ(take(), (tEntries{"commit te0/Trigger"}));

  // The proxy keeps its last source across the release, so the route comes back as "te0/Other".
  clock->requestCompile(host.status);
  trigger->requestRelease(host.status);
  EXPECT_EQ(commitSettings(), 0);
  EXPECT_EQ(take(), (tEntries{"program te0/Other"}));
  // One, despite all the programming above: each earlier set of routes was taken down before the
  // next was built.
  EXPECT_EQ(programmed, 1);
  host.runtime->unprogram(host.status);
  EXPECT_EQ(programmed, 0);
}

TEST_F(tDeferredRoutingSupervisor, FollowsTheTimingEngine) {
  addRoute(u"?/Clock");
  commitSettings();
  // Sets the engine that the device reports. The record stays the same, yet the next programming
  // has to follow the answer.
  host.module->answers[kRuntimeMsgGetTimingEngine] = 1;
  EXPECT_EQ(programAgain(), tEntries{"program te1/Clock"});
  // The device has engines 0 and 1, so 2 is out of range. It is refused before any route is told,
  // and a valid answer afterwards is enough to recover.
  host.module->answers[kRuntimeMsgGetTimingEngine] = 2;
  EXPECT_EQ(programAgain(code::internalInconsistency), tEntries());
  host.module->answers[kRuntimeMsgGetTimingEngine] = 1;
  EXPECT_EQ(programAgain(), tEntries{"program te1/Clock"});
}

TEST_F(tDeferredRoutingSupervisor, BuildsEverythingAfterAFailure) {
  addRoute(u"?/Clock");
  addRoute(u"?/Trigger");
  failing = "program te0/Trigger";
  EXPECT_EQ(commitSettings(), -9);
  failing.clear();
  const tEntries all{"program te0/Clock", "program te0/Trigger"};
  // The clock had been programmed before the trigger failed, but both are built anew.
  EXPECT_EQ(programAgain(), all);
  // Fails a single query: the programming after it succeeds with nothing reset. The engine is
  // asked first, so no route hears of the failed attempt.
  host.module->fail(kRuntimeMsgGetTimingEngine, -8);
  EXPECT_EQ(programAgain(-8), tEntries());
  EXPECT_EQ(programAgain(), all);
}

TEST_F(tDeferredRoutingSupervisor, TakesAFailedCommitBack) {
  for (const auto* source : {u"a", u"b", u"c"}) addRoute(source);
  commitSettings();
  take();
  failing = "commit c";
  EXPECT_EQ(host.control(id, action::commit), -9);
  // Only a and b were committed, so only they are taken back; c failed and gets no uncommit.
  EXPECT_EQ(take(), (tEntries{"commit a", "commit b", "commit c", "uncommit a", "uncommit b"}));
  failing = "uncommit a";
  EXPECT_EQ(host.control(id, action::uncommit), -9);
  // Unlike commit, uncommit goes on past a failure, so b and c aren't left committed. The error is
  // still returned.
  EXPECT_EQ(take(), (tEntries{"uncommit a", "uncommit b", "uncommit c"}));
  EXPECT_EQ(host.control(id, action::start), code::notSupported);
}

// A record that is not passed on in its stream form shares its routes.
TEST_F(tDeferredRoutingSupervisor, SharesRoutesWithTheirOwner) {
  const auto kept = addRoute(u"?kept"), released = addRoute(u"released");
  // The ID belongs to the route built for the proxy, so an equal ID later means that the route was
  // left alone, and a different one that it was rebuilt.
  const auto idOf = [&](const auto& route) {
    return route->getRouteSpecifier()->getCommitControlOperation(host.status).primitiveID;
  };
  // Programs just the timing engine. The supervisor under test isn't added to the host; it lives
  // in a stage of its own, with the engine as its peer.
  EXPECT_EQ(host.program(), 0);
  tStage stage;
  stage.peers[settings.timingEngineID] = host.runtime->find(settings.timingEngineID, host.status);
  auto supervisor = createAs<nQXMRL100::iPrimitiveSupervisor>(kClass, host.status);
  EXPECT_EQ(stage.bringUp(*supervisor, settings), 0);
  const u32 first = idOf(kept);
  // Hides the fixture's function of that name. It hands over no settings, so any change it reveals
  // came through the shared routes.
  const auto programAgain = [&] {
    stage.bringDown(*supervisor);
    take();
    supervisor->program(host.status);
    return take();
  };

  released->requestRelease(host.status);
  EXPECT_EQ(programAgain(), tEntries{"program te0kept"});
  EXPECT_EQ(idOf(kept), first);  // left alone
  // Ends on engine 0, which the expectations below rely on.
  for (const u32 engine : {1, 0}) {
    host.module->answers[kRuntimeMsgGetTimingEngine] = engine;
    EXPECT_EQ(programAgain(), tEntries{engine ? "program te1kept" : "program te0kept"});
  }
  released->requestCompile(host.status);
  EXPECT_EQ(programAgain(), (tEntries{"program te0kept", "program released"}));

  const u32 second = idOf(kept);
  // Makes the route refuse its new settings, a step before any programming.
  failing = "change to changed";
  released->setSource(u"changed", host.status);
  released->requestCompile(host.status);
  supervisor->program(host.status);
  // Reads the error and clears it in one go, since the same status serves the calls that follow.
  EXPECT_EQ(std::exchange(host.status, {}).code, -9);
  failing.clear();
  EXPECT_EQ(programAgain(), (tEntries{"program te0kept", "program changed"}));
  EXPECT_NE(idOf(kept), second);  // nobody knows what the failure left

  supervisor.reset();
  // The proxy outlives the supervisor, so it must not go on offering a route that went with it.
  EXPECT_FALSE(kept->getRouteSpecifier());
  EXPECT_EQ(host.status.code, 0);
}

TEST_F(tDeferredRoutingSupervisor, NeedsADeviceAndAnEngineOnlyForRoutes) {
  tStage stage;
  auto supervisor = createAs<nQXMRL100::iPrimitiveSupervisor>(kClass, host.status);
  // The stage has no peers here, so the engine can't be found. A record without routes never needs
  // it, and even commit and uncommit succeed.
  EXPECT_EQ(stage.bringUp(*supervisor, settings), 0);
  EXPECT_EQ(control(*supervisor, action::commit), 0);
  EXPECT_EQ(control(*supervisor, action::uncommit), 0);
  addRoute(u"a");
  // A single route, even one without a question mark, makes the engine necessary.
  EXPECT_EQ(stage.bringUp(*supervisor, settings), code::internalInconsistency);
  EXPECT_EQ(stage.bringUp(*supervisor, nQXTOLK3R100::tMappedIOSettings()), code::wrongClass);
  settings.productID = 1;
  EXPECT_LT(stage.bringUp(*supervisor, settings), 0);
}
