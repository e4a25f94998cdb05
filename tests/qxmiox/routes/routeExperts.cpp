// Routes from and to the terminals that a user names.
#include "qxmior/settings/deferredRouting.h"
#include "qxmiox/routes/filteredRoute.h"
#include "qxmiox/routes/inputRouteExpert.h"
#include "qxmiox/routes/outputRouteExpert.h"
#include "tests/qxmiox/routes/fixture.h"

TEST_F(tRouteTest, SourceIsResolvedAgainOnlyWhenItMayHaveChanged) {
  tEdgeInvertibleInputRouteExpert clock{attribute::sampleClockSource, attribute::sampleClockEdge, true};
  clock.initialize(context, status);
  clock.source.initializeValues(u"100MHzTimebase", status);
  clock.source.setValue(kUser, u"onboardclock", status);
  const auto configure = [&] {
    clock.configureRouteWithPolarity(u"ai/SampleClock", {}, status);
    return router.describe(u"ai/SampleClock");
  };
  EXPECT_EQ(configure(), u"100MHzTimebase");
  EXPECT_EQ(clock.source.coerced, u"/Dev1/100MHzTimebase");
  EXPECT_TRUE(clock.canRouteCurrentSource(status));

  clock.source.coerced = u"PFI1";  // no user's doing
  EXPECT_EQ(configure(), u"100MHzTimebase");
  clock.releaseRoute(status);
  EXPECT_EQ(router.describe(u"ai/SampleClock"), u"");
  EXPECT_EQ(configure(), u"PFI1");
  EXPECT_FALSE(clock.canRouteCurrentSource(status));
  clock.routeToDestination(u"Software", u"ai/SampleClock", modifier::asIs, {}, status);
  EXPECT_EQ(configure(), u"/Dev1/PFI1");
  clock.source.setValue(kUser, u"PFI2", status);
  EXPECT_EQ(configure(), u"PFI2");
  EXPECT_EQ(status.code, 0);
}

TEST_F(tRouteTest, OnlySomeRoutesTakeOnboardSources) {
  tInputRouteExpert open{attribute::sampleClockSource, true}, closed{attribute::startTriggerSource};
  for (tInputRouteExpert* route : {&open, &closed}) {
    SCOPED_TRACE(route == &open);
    route->initialize(context, status);
    route->source.initializeValues(u"PFI0", status);
    EXPECT_TRUE(route->canRoute(u"/dev1/pfi0", status));
    EXPECT_FALSE(route->canRoute(u"PFI1", status));
    EXPECT_EQ(route->canRoute(u"OnboardClock", status), route == &open);
    EXPECT_EQ(route->canRoute(u"", status), route == &open);
  }
}

TEST_F(tRouteTest, PolarityInverts) {
  tEdgeInvertibleInputRouteExpert edge{attribute::startTriggerSource, attribute::startTriggerEdge};
  tLevelInvertibleInputRouteExpert level{attribute::pauseTriggerSource, attribute::pauseTriggerDigitalActiveLevel};
  const struct {
    tInvertibleInputRouteExpert& route;
    i32 polarity;
    const char16_t* byPolarity;
    u32 modifiers;
    const char16_t* byModifiers;
  } cases[] = {{edge, value::rising, u"PFI0", modifier::asIs, u"PFI0"},
               {edge, value::falling, u"!PFI0", modifier::inverted, u"!PFI0"},
               {level, value::levelAsIs, u"PFI0", modifier::asIs, u"!PFI0"},  // into an active-low terminal
               {level, value::levelInverted, u"!PFI0", modifier::inverted, u"PFI0"}};
  edge.initialize(context, status);
  level.initialize(context, status);
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    test.route.source.initializeValues(u"PFI0", status);
    test.route.polarity.setValue(kUser, test.polarity, status);
    test.route.configureRouteWithPolarity(u"there", {}, status);
    EXPECT_EQ(router.describe(u"there"), test.byPolarity);
    test.route.routeToDestination(u"PFI0", u"there", test.modifiers, {}, status);
    EXPECT_EQ(router.describe(u"there"), test.byModifiers);
    test.route.releaseRoute(status);
  }
  EXPECT_EQ(status.code, 0);
}

TEST_F(tRouteTest, OutputListKeepsNamedTerminals) {
  tOutputRouteExpert output;
  output.initializeOutputRoute(context, attribute::startTriggerOutputTerminals, status);
  output.terminals.setValue(kUser, {u"", u"PFI1", u"/Dev1/PFI2"}, status);
  output.configureOutputRoute(u"ai/StartTrigger", modifier::asIs, status);
  EXPECT_EQ(output.terminals.coerced, (std::vector<Name>{u"/Dev1/PFI1", u"/Dev1/PFI2"}));
  ASSERT_EQ(router.routes.size(), 1u);
  EXPECT_EQ(router.routes.begin()->second.device, kDevice);
  EXPECT_EQ(router.routes.begin()->second.destinations, (std::vector<Wide>{u"/Dev1/PFI1", u"/Dev1/PFI2"}));

  const Wide special = u"PFI2";
  output.configureOutputRoute(u"ai/StartTrigger", modifier::asIs, status, &special);
  EXPECT_EQ(output.terminals.coerced.size(), 2u);
  EXPECT_EQ(router.routes.begin()->second.destinations, std::vector<Wide>{u"/Dev1/PFI1"});
  EXPECT_EQ(status.code, 0);
}

TEST_F(tRouteTest, DeferredRoutesWaitForTheirCollector) {
  nOSTRA100::tDeferredRoutingSettings settings;
  tInputRouteExpert now{attribute::startTriggerSource}, later{attribute::referenceTriggerSource};
  now.initialize(context, status);
  context.collector = &settings;
  later.initialize(context, status);
  for (tInputRouteExpert* route : {&now, &later}) {
    SCOPED_TRACE(route == &now);
    route->source.initializeValues(u"PFI0", status);
    route->configureRoute(u"?/StartTrigger", modifier::asIs, {}, status);
    tOperationList commit, uncommit;
    route->addCommitControlOperations(commit, status);
    route->addUncommitControlOperations(uncommit, status);
    ASSERT_EQ(commit.all.size(), route == &now ? 1u : 0u);
    ASSERT_EQ(uncommit.all.size(), commit.all.size());
    if (route != &now) continue;
    EXPECT_EQ(commit.all[0].action, action::commit);
    EXPECT_EQ(uncommit.all[0].action, action::uncommit);
  }
  EXPECT_EQ(router.routes.size(), 1u);
  ASSERT_EQ(settings.routes.size(), 1u);
  EXPECT_TRUE(settings.routes[0]->isCompilePending());
  later.releaseRoute(status);
  EXPECT_TRUE(settings.routes[0]->isReleased());
  EXPECT_EQ(status.code, 0);
}

TEST_F(tRouteTest, InitializationNeedsStrategyAndRouter) {
  struct tOtherBlock : iRouteSpecifierStrategyParamBlock {
  } otherBlock;
  struct : Object {
  } stranger;
  tRouteContext noBlock = context, wrongBlock = context, wrongOwner = context;
  noBlock.strategy = nullptr, wrongBlock.strategy = &otherBlock, wrongOwner.owner = &stranger;
  const std::pair<const tRouteContext&, i32> cases[] = {
      {noBlock, code::internalInconsistency}, {wrongBlock, code::wrongClass}, {wrongOwner, code::wrongClass}};
  for (const auto& test : cases) {
    Status own;
    tInputRouteExpert{attribute::startTriggerSource}.initialize(test.first, own);
    EXPECT_EQ(own.code, test.second) << &test - cases;
  }
}

TEST_F(tRouteTest, FilteredRouteNotesBothEnds) {
  tFilterLine line{attribute::startTriggerFilter};
  EXPECT_EQ(planFilteredRoute(line, u"PFI0", u"ai/StartTrigger", context, status), "");  // it has a filter
  EXPECT_EQ(line.sourceTerminal, 0xFFFFFFFF);

  const Guid other{{1, 4}};
  zcs::tStore::open().write(other, {.classID = {{1, 3}}, .name = u"Dev2"});
  EXPECT_EQ(planFilteredRoute(line, u"/Dev2/PXI_Trig0", u"ai/StartTrigger", context, status),
            "FilterableInternalTrigger");
  zcs::tStore::open().remove(other);
  EXPECT_EQ(line.sourceDevice, other);
  EXPECT_EQ(line.sourceTerminal, terminals->getTerminalID(other, "PXI_Trig0", status));
  EXPECT_EQ(line.destinationDevice, kDevice);
  EXPECT_EQ(line.destinationTerminal, terminals->getTerminalID(kDevice, "ai/StartTrigger", status));
}
