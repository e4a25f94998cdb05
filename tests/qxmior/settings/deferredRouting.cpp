// Routes that wait until the runtime has chosen a timing engine.
#include "qxmior/settings/deferredRouting.h"

#include <gtest/gtest.h>

#include "platform/names.h"

using namespace nOSTRA100;

namespace {
// The map is keyed by runtime primitive ID and holds copies, so a test can read what a compile
// handed over even after the route itself has changed.
struct tManager : nQXMRU220::iPrimitiveSettingsManager {  // keeps the routes that were compiled into it
  std::map<u32, nQXMRU220::tRouteSettings> routes;
  u32 next = 1;
  Wide host;

  u32 isRemote(Status&) override { return 0; }
  Wide& getHostName(Wide& out, Status&) override { return out = host; }
  // IDs start at 1 and are not given out again, because releasePrimitiveID takes nothing back. The
  // first route that reserves one is therefore found with routes.at(1).
  u32 reservePrimitiveID(Status&) override { return next++; }
  void releasePrimitiveID(u32, Status&) override {}
  void addPrimitive(const Record& record, std::string_view, const Env& environment, Status& status) override {
    updatePrimitive(record, environment, 0, status);
  }
  void removePrimitive(u32 id, const Env&, Status&) override { routes.erase(id); }
  void updatePrimitive(const Record& record, const Env&, u32, Status&) override {
    // The subscript inserts a new ID and overwrites a known one, so compiling the same route twice
    // leaves one entry. A record of another type makes the reference cast throw std::bad_cast.
    routes[record.getRuntimePrimitiveID()] = dynamic_cast<const nQXMRU220::tRouteSettings&>(record);
  }
};

struct tDeferredRouting : testing::Test {
  Status status;
  tManager manager;
  tDeferredRoutingSettings settings;

  std::shared_ptr<tRouteSpecifierProxy> makeRoute(const Wide& source, const std::vector<Wide>& destinations) {
    auto route = std::make_shared<tRouteSpecifierProxy>();
    route->setCollector(&settings);
    route->setSource(source, status);
    route->setDestinations(destinations, status);
    return route;
  }
  // Writes the settings to bytes and reads them into a fresh object. Errors of both steps land in
  // the fixture's status, and the check for leftover bytes catches a reader that takes less than
  // the writer wrote.
  tDeferredRoutingSettings travel() {  // what the supervisor gets
    std::vector<std::byte> bytes;
    nQXORB100::tArrayObjectWriter writer(bytes);
    settings.writeExternal(writer, status.code);
    nQXORB100::tArrayObjectReader reader(bytes);
    tDeferredRoutingSettings arrived;
    arrived.readExternal(reader, status.code);
    EXPECT_EQ(reader.bytesLeft(), 0u);
    return arrived;
  }
  // Placeholders are restored before the engine is filled in, so one route can be compiled for
  // several engines in turn. The route has to be pending after the restore and no longer pending
  // after the compile.
  nQXMRU220::tRouteSettings compile(tRouteSpecifierProxy& route, const Wide& engine) {
    route.restorePlaceholders(status);
    EXPECT_TRUE(route.isCompilePending());
    route.substitutePlaceholder(engine, status);
    route.compile(manager, status);
    EXPECT_FALSE(route.isCompilePending());
    // Returns the entry with the lowest ID, so the manager should hold one route at a time. An
    // empty map gives a default record, which fails the caller's comparison instead of
    // dereferencing end().
    return manager.routes.empty() ? nQXMRU220::tRouteSettings{} : manager.routes.begin()->second;
  }
};
}  // namespace

TEST_F(tDeferredRouting, ARouteIsBuiltForEachEngineThatTheTaskGets) {
  settings.timingEngineID = 5;
  settings.productID = 6;
  const auto route = makeRoute(u"/Dev1/old", {u"a", u"b", u"c"});
  // Replaces the source and the three destinations from makeRoute; the checks below would show any
  // old name that stayed.
  route->setSource(u"/Dev1/?/?Clock", status);
  route->setDestinations({u"PFI0", u"?/Sync"}, status);
  route->setDefaultDevice(Guid::parse("01"), status);
  route->setSignalModifiers(2, status);
  route->bounceOffPreferredTriggerGroup(0x101, status);  // travels as a byte
  route->requestCompile(status);
  // The second request must not list the route twice: one route arrives below.
  route->requestCompile(status);

  tDeferredRoutingSettings arrived = travel();
  EXPECT_EQ(arrived.timingEngineID, 5u);
  EXPECT_EQ(arrived.productID, 6u);
  EXPECT_EQ(arrived.wordA, 0xFFFFFFFFu);
  ASSERT_EQ(arrived.routes.size(), 1u);
  tRouteSpecifierProxy& remote = *arrived.routes[0];
  EXPECT_FALSE(remote.isCompilePending());

  auto built = compile(remote, u"te0");
  // The first question mark in the name becomes te0 and the second stays. PFI0 has no placeholder
  // and passes unchanged.
  EXPECT_EQ(built.source, u"/Dev1/te0/?Clock");  // one engine a name
  EXPECT_EQ(built.destinations, (std::vector<Wide>{u"PFI0", u"te0/Sync"}));
  EXPECT_EQ(built.device, Guid::parse("01"));
  EXPECT_EQ(built.modifiers, 2u);
  built = compile(remote, u"te1");
  EXPECT_EQ(built.source, u"/Dev1/te1/?Clock");
  EXPECT_EQ(built.destinations, (std::vector<Wide>{u"PFI0", u"te1/Sync"}));
  EXPECT_EQ(manager.routes.size(), 1u);
  remote.release(status);
  EXPECT_EQ(manager.routes.size(), 0u);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tDeferredRouting, AReleasedRouteStaysBehind) {
  const auto kept = makeRoute(u"kept", {u"?"}), released = makeRoute(u"released", {u"?"});
  released->requestCompile(status);
  kept->requestCompile(status);
  released->requestRelease(status);
  // Releasing a route that is not attached leaves it in the list, but the writer passes over it,
  // so one of the two arrives.
  EXPECT_EQ(settings.routes.size(), 2u);  // the record has changed and is committed again
  const tDeferredRoutingSettings arrived = travel();
  ASSERT_EQ(arrived.routes.size(), 1u);
  EXPECT_EQ(compile(*arrived.routes[0], u"x").source, u"kept");

  released->restorePlaceholders(status);
  // Restoring placeholders does not make a released route pending; it takes a new request.
  EXPECT_FALSE(released->isCompilePending());
  released->requestCompile(status);  // wanted again
  EXPECT_EQ(travel().routes.size(), 2u);
  settings.removeRouteSpecifier(*kept, status);
  EXPECT_EQ(settings.routes, tDeferredRoutes{{released}});
}

TEST_F(tDeferredRouting, RoutesOutliveTheirStrategy) {
  // The returned pointer is a temporary, so after this statement the test holds no pointer to the
  // route itself.
  makeRoute(u"source", {u"destination"})->requestCompile(status);
  const tDeferredRoutingSettings copy = settings;
  settings.clearRouteSpecifiers(status);
  ASSERT_EQ(copy.routes.size(), 1u);
  EXPECT_EQ(compile(*copy.routes[0], u"").source, u"source");
}

TEST_F(tDeferredRouting, AnAttachedRouteTakesEverythingAtOnce) {
  const auto route = makeRoute(u"first", {u"a", u"b"});
  route->setSettingsManager(&manager);
  // With a manager set and the route attached, requestCompile reaches the manager at once, without
  // substitutePlaceholder or compile being called here.
  route->attachRouteSpecifier(status);
  route->requestCompile(status);
  EXPECT_EQ(manager.routes.at(1).source, u"first");
  EXPECT_EQ(manager.routes.at(1).destinations, (std::vector<Wide>{u"a", u"b"}));
  route->setSource(u"second", status);
  route->setDestination(u"c", status);
  route->requestCompile(status);
  EXPECT_EQ(manager.routes.at(1).source, u"second");
  EXPECT_EQ(manager.routes.at(1).destinations, std::vector<Wide>{u"c"});
  route->requestRelease(status);
  EXPECT_TRUE(manager.routes.empty());
  // An attached route leaves the settings as well as the manager when it is released.
  EXPECT_TRUE(settings.routes.empty());
  EXPECT_EQ(status.code, 0);
}

TEST_F(tDeferredRouting, ADamagedCountOfRoutesIsRefused) {
  // Twelve bytes make three words: the timing engine ID, the product ID and a route count of
  // 0xFFFFFFFF with nothing behind it.
  std::vector<std::byte> bytes(12, std::byte{0xFF});
  nQXORB100::tArrayObjectReader reader(bytes);
  i32 code = 0;
  // Gives the settings an old route, so that the empty list at the end proves that a refused read
  // drops earlier content.
  settings.addRouteSpecifier(makeRoute(u"old", {}), status);
  settings.readExternal(reader, code);
  EXPECT_EQ(code, code::outOfMemory);
  EXPECT_TRUE(settings.routes.empty());
}
