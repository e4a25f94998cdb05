// Digital triggers.
#include "tests/qxmiox/triggers/fixture.h"

using namespace attribute;

// Start and reference trigger are left to software, and the pause trigger gets a constant low
// level, so it does not pause. The start trigger still reaches the output terminal. On-demand
// timing is accepted as long as no trigger is set.
TEST_F(tTriggerTest, WithoutTriggersStandInsDriveTheEngine) {
  set(sampleTimingType, value::onDemand);
  set(startTriggerOutputTerminals, std::vector<Name>{u"PFI3"});
  EXPECT_EQ(validateStart().code, 0);
  EXPECT_EQ(validateReference().code, 0);
  EXPECT_EQ(validatePause().code, 0);
  EXPECT_EQ(router.describe(u"ai/StartTrigger"), u"Software");
  EXPECT_EQ(router.describe(u"ai/ReferenceTrigger"), u"Software");
  EXPECT_EQ(router.describe(u"ai/PauseTrigger"), u"!High");
  EXPECT_EQ(router.describe(u"/Dev1/PFI3"), u"ai/StartTrigger");
  EXPECT_EQ(reference.getReferenceSampleCount(status), 0u);
  EXPECT_EQ(at<Name>(startTriggerTerminal).coerced, u"/Dev1/ai/StartTrigger");
}

TEST_F(tTriggerTest, DigitalSourcesReachTheEngine) {
  set(startTriggerType, value::digitalEdge);
  set(startTriggerEdge, value::falling);
  set(referenceTriggerType, value::digitalEdge);
  set(referenceTriggerSource, Name(u"PXI_Trig3"));
  set(pretriggerSamples, 10u);
  set(pauseTriggerType, value::digitalLevel);
  set(pauseTriggerDigitalActiveLevel, value::levelAsIs);
  EXPECT_EQ(validateStart().code, 0);
  EXPECT_EQ(validateReference().code, 0);
  EXPECT_EQ(validatePause().code, 0);
  // A falling edge appears as an inverted route. The pause trigger below is active at the level as
  // it is and so has no exclamation mark.
  EXPECT_EQ(router.describe(u"ai/StartTrigger"), u"!PFI0");
  EXPECT_EQ(router.describe(u"ai/ReferenceTrigger"), u"PXI_Trig3");
  EXPECT_EQ(router.describe(u"ai/PauseTrigger"), u"PFI1");
  EXPECT_EQ(reference.getReferenceSampleCount(status), 10u);
  EXPECT_EQ(reference.getAnalogSourceAttribute(status), nullptr);

  tOperationList commit, uncommit;
  start.addCommitControlOperations(commit, status);
  start.addUncommitControlOperations(uncommit, status);
  ASSERT_EQ(commit.all.size(), 2u);
  ASSERT_EQ(uncommit.all.size(), 2u);
  // Uncommit goes through the same two primitives in reverse, so what was set up last is taken
  // down first.
  EXPECT_EQ(commit.all[0].primitiveID, uncommit.all[1].primitiveID);
  EXPECT_EQ(commit.all[1].primitiveID, uncommit.all[0].primitiveID);
}

TEST_F(tTriggerTest, SettingsOfTheUserTravelInTheOrderOfTheMap) {
  set(startTriggerEdge, value::falling);
  std::vector<std::byte> bytes;
  nQXORB100::tArrayObjectWriter writer(bytes);
  map.exportUserDesiredValues(writer, status);
  nQXORB100::tArrayObjectReader reader(bytes);
  std::vector<std::pair<i32, i32>> sent;
  // Each entry is an id followed by its value. Reading the value as i32 works because the three
  // attributes sent have that type; one of another size would shift everything after it.
  while (reader.bytesLeft() > 0) {
    const i32 id = reader.readI32(status.code);
    sent.emplace_back(id, reader.readI32(status.code));
  }
  // The edge was set last and is sent last because of its place in the map; attributes the user
  // has not set are left out.
  EXPECT_EQ(sent, (std::vector<std::pair<i32, i32>>{{sampleMode, value::finite},
                                                    {sampleTimingType, value::sampleClock},
                                                    {startTriggerEdge, value::falling}}));
  // Marking everything sets verified to 1; a new value from the user puts it back to 0.
  map.markAllAttributesModified(status);
  EXPECT_EQ(at<i32>(startTriggerEdge).verified, 1u);
  set(startTriggerEdge, value::rising);
  EXPECT_EQ(at<i32>(startTriggerEdge).verified, 0u);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tTriggerTest, FiltersApplyToTheTriggerInUse) {
  // Nothing comes back while no start trigger is set, whatever line is offered.
  EXPECT_FALSE(start.specifyFilterLine(7, status));
  set(startTriggerType, value::digitalEdge);
  set(startTriggerFilter + 4, 1u);
  // For PXI_Trig0 the line names a destination terminal, for PFI2 it has none. The validation runs
  // again after each change of source, before the line is asked for.
  for (const auto& [source, isFiltered] : {std::pair{u"PFI2", false}, {u"PXI_Trig0", true}}) {
    SCOPED_TRACE(isFiltered);
    set(startTriggerSource, Name(source));
    EXPECT_EQ(validateStart().code, 0);
    const auto line = start.specifyFilterLine(7, status);
    ASSERT_TRUE(line);
    EXPECT_EQ(line->line, 7u);
    EXPECT_EQ(line->source, map.getAttribute(startTriggerSource, status));
    EXPECT_EQ(line->enable, map.getAttribute(startTriggerFilter, status));
    EXPECT_EQ(line->destinationTerminal != 0xFFFFFFFF, isFiltered);
  }
  // Written straight to the coerced value, without a validation, because the type in force is what
  // selects the filter.
  at<i32>(referenceTriggerType).coerced = value::analogWindow;
  const auto line = reference.specifyFilterLine(8, status);
  ASSERT_TRUE(line);
  // A window trigger has no digital source to name; the line carries the filter enable of the
  // window instead.
  EXPECT_EQ(line->source, nullptr);
  EXPECT_EQ(line->enable, map.getAttribute(referenceTriggerWindowFilter, status));
}

TEST_F(tTriggerTest, RefusalsNameTheSettings) {
  set(startTriggerType, value::digitalEdge);
  set(sampleTimingType, value::onDemand);
  Status onDemand = validateStart();
  EXPECT_EQ(onDemand.code, code::triggerWithOnDemand);
  // Both settings are reported with their values, since changing either one resolves the conflict.
  EXPECT_EQ(attributesOf(onDemand), (std::vector{startTriggerType, sampleTimingType}));
  EXPECT_EQ(itemsOf<nQXMDBG100::tPropertyValue>(onDemand, report::value),
            (std::vector<nQXMDBG100::tPropertyValue>{{startTriggerType, value::digitalEdge},
                                                     {sampleTimingType, value::onDemand}}));

  router.routes.clear();
  set(startTriggerSource, Name());
  Status noSource = validateStart();
  // The timing type is still onDemand here, so the empty source is found before that conflict, and
  // the single entry below shows that the conflict is not added.
  EXPECT_EQ(noSource.code, code::triggerSourceEmpty);
  EXPECT_EQ(attributesOf(noSource), std::vector{startTriggerSource});
  EXPECT_EQ(dynamic_cast<Description&>(*noSource.getDescription()).getEntries().size(), 1u);
  EXPECT_TRUE(router.routes.empty());

  set(sampleTimingType, value::sampleClock);
  set(referenceTriggerType, value::digitalEdge);
  set(sampleMode, value::continuous);
  Status continuous = validateReference();
  EXPECT_EQ(continuous.code, code::referenceTriggerNeedsFinite);
  EXPECT_EQ(attributesOf(continuous), (std::vector{referenceTriggerType, sampleMode}));

  // The types are swapped between the two triggers by writing the coerced values directly: an edge
  // cannot pause and a level cannot start, which ends as an internal error rather than one of the
  // user's settings.
  at<i32>(startTriggerType).coerced = value::digitalLevel;
  at<i32>(pauseTriggerType).coerced = value::digitalEdge;
  EXPECT_EQ(validateStart().code, code::internalInconsistency);
  EXPECT_EQ(validatePause().code, code::internalInconsistency);
}

TEST_F(tTriggerTest, StartDelayBecomesTicks) {
  constexpr u32 kMost = 0xFFFFFFFF;
  // Two periods at 1000 Hz last 2 ms, which is 200000 ticks of 100 MHz. 1.0005e-5 s is 1000.5
  // ticks and becomes 1001, while 7.9 given in ticks becomes 7. With no delay set the minimum is
  // used. On an error the nearest limit is returned but the coerced value stays as the user gave
  // it; a missing timebase rate gives the minimum.
  const struct {
    i32 units;
    std::optional<f64> delay;  // of the user
    f64k sampleRate, timebaseRate;
    u32 minimum, maximum;
    i32 code;
    u32 ticks;
    f64 coerced;
    // In the units of the user: at most 1000 ticks of 100 MHz are 1e-5 s. 0 stands for a case that
    // reports no bound.
    f64 bound = 0;
  } cases[] = {
      {value::sampleClockPeriods, 2.0, 1000.0, 100e6, 2, kMost, 0, 200000, 2},
      {value::seconds, 1e-5, 1000.0, 100e6, 2, kMost, 0, 1000, 1e-5},
      {value::seconds, 1.0005e-5, 1000.0, 100e6, 2, kMost, 0, 1001, 1.001e-5},
      {value::ticks, 7.9, {}, {}, 2, kMost, 0, 7, 7},
      {value::ticks, {}, {}, {}, 9, kMost, 0, 9, 9},
      {value::ticks, 5.0, {}, {}, 9, kMost, code::startDelayTooSmall, 9, 5, 9},
      {value::seconds, 1.0, 1000.0, 100e6, 2, 1000, code::startDelayTooLarge, 1000, 1, 1e-5},
      {value::seconds, 1.0, 1000.0, {}, 2, kMost, code::delayNeedsTimebase, 2, 1},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(testing::Message() << test.units << " " << test.ticks);
    Status own;
    // One case sets no delay and would otherwise see that of the case before. The status is new in
    // each pass for the same reason.
    at<f64>(startTriggerDelay).resetToDefault(own);
    set(startTriggerDelayUnits, test.units);
    if (test.delay) set(startTriggerDelay, *test.delay);
    const tStartDelayLimits limits{test.sampleRate, test.timebaseRate, test.minimum, test.maximum};
    EXPECT_EQ(start.validate(timingType, limits, u"ai/StartTrigger", own), test.ticks);
    EXPECT_EQ(own.code, test.code);
    EXPECT_DOUBLE_EQ(at<f64>(startTriggerDelay).coerced, test.coerced);
    if (!test.bound) continue;
    EXPECT_EQ(attributesOf(own), std::vector{startTriggerDelay});
    const i32 key = test.code == code::startDelayTooSmall ? report::lowerBound : report::upperBound;
    EXPECT_DOUBLE_EQ(itemsOf<f64>(own, key).at(0), test.bound);
  }
  // Whole ticks stay whole, whatever the floating-point numbers make of them.
  set(startTriggerDelayUnits, value::seconds);
  // Steps grow with the value, by 7 at first and by about a thousandth later, so the loop covers
  // the range in some thousands of steps. The last addition is about 4.2 million, which keeps
  // ticks below 2^32 and prevents it from wrapping round.
  for (u32 ticks = 2; ticks < 4200000000; ticks += ticks / 1000 + 7) {
    set(startTriggerDelay, ticks / 100e6);
    const tStartDelayLimits limits{1000.0, 100e6, 2, kMost};
    ASSERT_EQ(start.validate(timingType, limits, u"ai/StartTrigger", status), ticks);
  }
  // A delay in seconds needs no sample rate. Four periods at 1000 Hz give 250 Hz, and without a
  // sample rate there is no result for them.
  EXPECT_EQ(start.computeDelayRate({}, status), 1 / at<f64>(startTriggerDelay).desired);
  set(startTriggerDelay, 4.0);
  set(startTriggerDelayUnits, value::sampleClockPeriods);
  EXPECT_EQ(start.computeDelayRate(1000.0, status), 250.0);
  EXPECT_FALSE(start.computeDelayRate({}, status));
}

TEST_F(tTriggerTest, ExternalClockRulesOutADelay) {
  tAttribute<Name> clock{sampleClockSource};
  clock.initializeValues(u"PFI5", status);
  // The obstacle matters once a delay is set: the same limits pass without one. The refusal names
  // the obstacle first, then the delay.
  const tStartDelayLimits limits{.minimum = 2, .maximum = 100, .obstacle = &clock};
  EXPECT_EQ(validateStart(limits).code, 0);
  set(startTriggerDelay, 5.0);
  Status refused = validateStart(limits);
  EXPECT_EQ(refused.code, code::startDelayNotAllowed);
  EXPECT_EQ(attributesOf(refused), (std::vector{sampleClockSource, startTriggerDelay}));
}
