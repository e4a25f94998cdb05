// Tasks on a module whose converters make the sample clock.
#include "platform/os/registry.h"
#include "tests/qxmiox/ai/dsa/fixture.h"

namespace {
// A fresh module and task with two channels for each TEST_F, so attributes set in one test are
// gone in the next.
struct tOversampling : testing::Test {
  tOversamplingTask task{"PXIe-R845"};
  tOversampling() { task.create({u"ai0", u"ai1"}); }
};
}  // namespace

TEST_F(tOversampling, CommitLeavesTheRecord) {
  // 999.5 Hz is asked for and about 1000 Hz comes out: 703687442 / 2^32 of 100 MHz is 16384000.005
  // Hz, and a 16384th of that is 1000.0000003 Hz. Both numbers stand in the record's oversampling
  // array, and the result is the coerced rate.
  task.setFinite(999.5, 500);
  ASSERT_EQ(task.verify(), "0");
  const nOSTRA100::tDSATimingEngineRecord& engine = task.getEngine().timing;
  EXPECT_EQ(engine.postTriggerSamples, 500u);
  EXPECT_EQ(engine.oversampling,
            (std::array<u32, 14>{16384, 1, 703687442, 1, 2519, 5, 1, 620543, 504517, 445, 32766, 64, 3312, 1}));
  EXPECT_NEAR(task.timing<f64>(attribute::sampleClockRate).coerced, 1000.0000003, 1e-6);
  EXPECT_NEAR(task.channel<f64>(1, attribute::inputFilterDelay).coerced, 0.0307978, 1e-7);
  EXPECT_EQ(task.channel<u32>(1, attribute::lowRateMode).coerced, 1u);
  EXPECT_EQ(task.timing<u32>(attribute::pretriggerShift).coerced, 32u);
  Status status;
  // An id that the timing expert does not have gives a null pointer and not an error object, so
  // timing() must not be called with one.
  EXPECT_EQ(interfaceOf<iTimingExpert>(task.expert, status)->getAttribute(9556, status), nullptr);
}

TEST_F(tOversampling, CounterGivesAPulseWhileItIsWanted) {
  const auto commits = [&] { return task.operations(&iControlProviderExpert::addCommitControlOperations); };
  const auto delayBy = [&](f64 samples) {
    task.setTiming(attribute::counterTaskDelay, samples);
    return task.verify();
  };
  task.setFinite(1000, 500);
  EXPECT_EQ(task.verify(), "0");
  EXPECT_EQ(commits(), "CI 1, DT 1, TE 1");
  EXPECT_EQ(delayBy(1), "0");
  EXPECT_EQ(commits(), "CI 1, DT 1, CT 1, TE 1");
  // The counter starts before the engine is armed, since it counts the engine's sample clock and
  // would otherwise miss the first pulses. On stopping it goes last, and uncommitting runs through
  // the four parts in the reverse of the commit order.
  EXPECT_EQ(task.operations(&iControlProviderExpert::addStartControlOperations),
            "CT 2, TE 4100, CI 4100, CI 2, TE arm, DT 2");
  EXPECT_EQ(task.operations(&iControlProviderExpert::addStopControlOperations), "DT 3, CI 3, CI 4101, TE 4101, CT 3");
  EXPECT_EQ(task.operations(&iControlProviderExpert::addUncommitControlOperations), "TE 4, CT 4, DT 4, CI 4");
  // To be used before the next verify: with a delay of 0 the counter's record is gone, as the last
  // check shows.
  const auto* counter = task.findRecord<nOSTRA100::tCounterTaskSettings>();
  // One sample at 1000 Hz is 1 ms, or 100000 ticks of 10 ns, and the record holds 5 fewer. The 3
  // ticks of the refused delay below are less than these 5.
  EXPECT_EQ(counter->initialDelayTicks, 99995u);
  EXPECT_EQ(counter->sourceTerminal, u"ai/SampleClock");            // it counts from the first sample
  EXPECT_EQ(delayBy(3e-5), reported(code::internalInconsistency));  // 3 ticks
  EXPECT_EQ(delayBy(-1), reported(code::internalInconsistency));
  EXPECT_EQ(delayBy(0), "0");
  EXPECT_EQ(commits(), "CI 1, DT 1, TE 1");
  EXPECT_EQ(task.findRecord<nOSTRA100::tCounterTaskSettings>(), nullptr);
}

TEST(Oversampling, RefusesWhatTheEngineCannotDo) {
  // Each change is made to a task that would pass with 1000 Hz and 500 samples, so the report
  // comes from that change alone. A zero in the last field means that the place of the check is
  // not compared.
  struct {
    std::function<void(tOversamplingTask&)> change;
    std::string report;
    u32 line = 0;
  } const cases[] = {
      {[](auto& t) { t.setTiming(attribute::sampleClockRate, 25600.001); },
       reported(code::valueOutOfRange, {{report::attribute, attribute::sampleClockRate},
                                        {report::requestedValue, 25600},
                                        {report::upperBound, 25600},
                                        {report::lowerBound, 1}})},
      {[](auto& t) {
         // With both rate and source changed the report names the source; the rate is named when
         // it is changed alone, as in the next case.
         t.setTiming(attribute::timebaseRate, 1e6);
         t.setTiming(attribute::timebaseSource, Name(u"PFI0"));
       },
       reported(code::timebaseNotSettable, {{report::attribute, attribute::timebaseSource}})},
      {[](auto& t) { t.setTiming(attribute::timebaseRate, 1e6); },
       reported(code::timebaseNotSettable, {{report::attribute, attribute::timebaseRate}})},
      {[](auto& t) { t.setTiming(attribute::sampleClockSource, Name(u"PFI0")); },
       reported(code::sampleClockNotRoutable,
                {{report::relatedAttribute, attribute::sampleClockSource}, {report::value, "PFI0"}})},
      {[](auto& t) { t.set(t.template channel<u32>(0, attribute::lowRateMode), 0); },
       reported(code::lowRateModeMissing, {tReported::header(report::header304),
                                           {report::relatedAttribute, attribute::sampleClockRate},
                                           {report::value, 1000}})},
      {[](auto& t) { t.set(t.template channel<u32>(0, attribute::clocksPerSample), 2); },
       reported(code::divisorNeedsExternalClock, {{report::relatedAttribute, attribute::clocksPerSample},
                                                  {report::value, 2},
                                                  tReported::newLine(),
                                                  {report::relatedAttribute, attribute::sampleMode},
                                                  {report::value, value::finite}})},
      {[](auto& t) { t.setTiming(attribute::engineRate, 2000.0); },
       reported(code::needsSinglePoint, {{report::relatedAttribute, attribute::engineRate},
                                         tReported::newLine(),
                                         {report::relatedAttribute, attribute::sampleMode},
                                         {report::value, value::finite}})},
      {[](auto& t) { t.setTiming(attribute::timeShift, -1e-3); },
       reported(code::needsSinglePoint, {{report::relatedAttribute, attribute::timeShift},
                                         tReported::newLine(),
                                         {report::relatedAttribute, attribute::sampleMode},
                                         {report::value, value::finite}})},
      {[](auto& t) { t.setTiming(attribute::commonEngineDelay, 0.0); },
       reported(code::valueOutOfRange, {{report::attribute, attribute::commonEngineDelay},
                                        {report::requestedValue, 0},
                                        {report::upperBound, std::numeric_limits<f64>::max()},
                                        {report::lowerBound, 0.0399}})},
      {[](auto& t) {
         t.setTiming(attribute::sampleTimingType, value::onDemand);
         t.setTiming(attribute::startTriggerType, value::digitalEdge);
         t.setTiming(attribute::referenceTriggerType, value::digitalEdge);
       },
       reported(code::triggerWithOnDemand, {{report::relatedAttribute, attribute::startTriggerType},
                                            {report::value, value::digitalEdge},
                                            tReported::newLine(),
                                            {report::relatedAttribute, attribute::sampleTimingType},
                                            {report::value, value::onDemand}})},
      {[](auto& t) { t.setTiming(attribute::samplesPerChannel, u64{4294967296}); },
       reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                        {report::requestedValue, 4294967296},
                                        {report::upperBound, 4294967295},
                                        {report::lowerBound, 2}}),
       928},
      {[](auto& t) {
         t.setTiming(attribute::referenceTriggerType, value::digitalEdge);
         // This pretrigger count fills all 32 bits. With it the upper limit for the total is
         // 4294967293, two below the limit in the case before, and the report comes from a
         // different check with the same code.
         t.setTiming(attribute::pretriggerSamples, 0xFFFFFFFF);
         // Written straight to desired, so it does not pass through setValueAndCommit and its
         // status check as a user's value would.
         t.template timing<i32>(attribute::syncPulseMode).desired = value::syncPulseDriver;
       },
       reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                        {report::requestedValue, 500},
                                        {report::upperBound, 4294967293},
                                        {report::lowerBound, 2}}),
       913},
  };
  for (const auto& [change, report, line] : cases) {
    // A new module and task for each case keep one change from reaching the next.
    tOversamplingTask other("PXIe-R845");
    other.create({u"ai0"});
    other.setFinite(1000, 500);
    change(other);
    EXPECT_EQ(other.verify(), report);
    EXPECT_TRUE(!line || other.line == line) << other.line << " for " << line;
  }
}

TEST_F(tOversampling, AnalogTriggerWaitsForTheFilter) {
  task.setFinite(1000, 500);
  task.setTiming(attribute::referenceTriggerType, value::analogEdge);
  task.setTiming(attribute::pretriggerSamples, 100u);
  Status status;
  // This attribute is registered with a strategy of its own, so the cast needs that type; set()
  // takes attributes with the default strategy, and setValue is called directly instead.
  task.timing<Name, tChannelNameAttributeSerializationStrategy>(attribute::referenceTriggerAnalogSource)
      .setValue(kUser, u"ai1", status);
  task.timing<i32>(attribute::syncPulseMode).desired = value::syncPulseDriver;
  ASSERT_EQ(task.verify(), "0");
  const nOSTRA100::tDSATimingEngineRecord& engine = task.getEngine().timing;
  // 104 and 396 still add up to the 500 samples asked for: four move from behind the trigger to
  // before it.
  EXPECT_EQ(engine.pretriggerSamples, 104u);
  EXPECT_EQ(engine.postTriggerSamples, 396u);
  EXPECT_EQ(engine.triggerOffset, 30u);  // until the filter has settled
  // 135 less the 100 before the trigger leaves 35, one short of the 36 that the engine needs
  // behind it.
  task.setTiming(attribute::samplesPerChannel, u64{135});
  EXPECT_EQ(task.verify(), reported(code::tooFewPostTriggerSamples, {{report::attribute, attribute::pretriggerSamples},
                                                                     {report::value, 100},
                                                                     {report::attribute, attribute::samplesPerChannel},
                                                                     {report::value, 135},
                                                                     {report::minimumSamples, 36}}));
  // The limit is 100 + 4294967295 = 4294967395, and this count is 34 above it.
  task.setTiming(attribute::samplesPerChannel, u64{0xFFFFFFFF} + 134);  // the engine counts those of the settling, too
  EXPECT_EQ(task.verify(),
            reported(code::tooManySamplesWithPretrigger, {{report::attribute, attribute::pretriggerSamples},
                                                          {report::value, 100},
                                                          {report::maximumSamples, 4294967295},
                                                          {report::attribute, attribute::samplesPerChannel},
                                                          {report::value, 4294967429},
                                                          {report::maximum, 4294967395}}));
}

TEST_F(tOversampling, SinglePointTakesAShareOfTheSamples) {
  task.setFinite(100, 500);
  task.setTiming(attribute::sampleMode, value::hardwareTimedSinglePoint);
  ASSERT_EQ(task.verify(), "0");
  const auto& engine = task.getEngine().timing;
  EXPECT_EQ(engine.engine.singlePoint, 1u);
  // The engine makes 25600 samples a second and gives out one in 256, which is the 100 Hz asked
  // for. The first entry counts 1024 for each sample of the engine.
  EXPECT_EQ(engine.oversampling[0], 256 * 1024u);  // one of 256
  EXPECT_EQ(engine.oversampling[6], 256u);
  EXPECT_NEAR(task.timing<f64>(attribute::sampleClockRate).coerced, 100, 1e-4);
  // 35.2 samples of the engine pass before one is there.
  EXPECT_NEAR(task.timing<f64>(attribute::maximumSampleClockRate).coerced, 25600 / 36.0, 1e-3);
  // The 35.2 engine samples are rounded up to 36, so the limit is 25600 / 36 = 711.11 Hz and 1000
  // Hz is too fast.
  task.setTiming(attribute::sampleClockRate, 1000.0);
  EXPECT_EQ(task.verify(), reported(code::rateAboveMaximum, {{report::relatedAttribute, attribute::sampleClockRate},
                                                             {report::value, 1000},
                                                             {report::maximumRate, 711.11}}));
  task.setTiming(attribute::sampleClockRate, 0.1);
  EXPECT_EQ(task.verify(), reported(code::rateNotAccepted, {{report::relatedAttribute, attribute::sampleClockRate},
                                                            {report::value, 0.1},
                                                            {report::suggestedLimit, 0.19531}}));
  task.setTiming(attribute::sampleClockRate, 100.0);

  // Gives the entry of the record that moves with the shift, or the report when the commit was
  // refused. The record is looked up again after each verify.
  const auto shiftBy = [&](f64 seconds) {
    task.setTiming(attribute::timeShift, seconds);
    const std::string report = task.verify();
    return report == "0" ? std::to_string(task.getEngine().timing.oversampling[7]) : report;
  };
  EXPECT_EQ(shiftBy(0), "98303");
  // 1 ms is 25.6 engine samples of 1/25600 s. The part is dropped, and 25 times 1024 is added.
  EXPECT_EQ(shiftBy(-1e-3), std::to_string(98303 + 25 * 1024));  // whole samples
  // 2 ms would be 51.2 engine samples, while the lower bound of 1.3747 ms is 35.2 of them, the
  // same number that limits the rate above.
  EXPECT_EQ(shiftBy(-2e-3), reported(code::timeShiftOutOfRange, {{report::relatedAttribute, attribute::timeShift},
                                                                 {report::value, -0.002},
                                                                 {report::lowerBound, -0.0013747},
                                                                 {report::upperBound, 0}}));
  EXPECT_EQ(shiftBy(-1.37e-3), std::to_string(98303 + 35 * 1024));
  task.setTiming(attribute::sampleClockSource, Name(u"PFI0"));  // comes a sample later
  // The bound shrinks by one engine sample, 39.1 microseconds, to 1.3356 ms. The shift is 35.07
  // engine samples long, which fitted before and is now refused.
  EXPECT_EQ(shiftBy(-1.37e-3), reported(code::timeShiftOutOfRange, {{report::relatedAttribute, attribute::timeShift},
                                                                    {report::value, -0.00137},
                                                                    {report::lowerBound, -0.0013356},
                                                                    {report::upperBound, 0}}));
  for (u32 i = 0; i < 2; ++i) task.set(task.channel<u32>(i, attribute::clocksPerSample), 2);
  EXPECT_EQ(shiftBy(0), "98303");
}

TEST_F(tOversampling, StartsSoThatSamplesFallTogetherWithThoseOfOthers) {
  task.setFinite(1000, 500);
  task.setTiming(attribute::strategyDelay, 0.03);
  ASSERT_EQ(task.verify(), "0");
  // The sum is the time from the start to the first sample: 39.8748 ms that are fixed and about
  // 126 microseconds of additional delay. Less the strategy's 30 ms and 0.8 microseconds this
  // leaves 10 ms, ten whole periods at 1000 Hz, so the samples fall on the same grid as those of
  // the others.
  const f64 start =
      620543 / 16384000.0 + 52426 / 26214400.0 + task.timing<f64>(attribute::additionalEngineDelay).coerced;
  EXPECT_NEAR(start - 0.03 - 8e-7, 0.01, 1e-8);
  task.setTiming(attribute::strategyDelay, 0.05);  // before the first sample can be there
  EXPECT_EQ(task.verify(), reported(code::internalInconsistency));
}

TEST_F(tOversampling, EarlierCommitsLeaveNoTrace) {
  const auto settle = [&](i32 id) {
    EXPECT_EQ(task.verify(), "0");
    return task.timing<f64>(id).coerced;
  };
  task.setFinite(1000, 500);
  // The test does not set the rate, so it has to follow the source: 100 MHz for PXIe_Clk100, then
  // 10 MHz for PFI0, with nothing kept from the first commit.
  task.setTiming(attribute::referenceClockSource, Name(u"PXIe_Clk100"));
  EXPECT_EQ(settle(attribute::referenceClockRate), 100e6);
  task.setTiming(attribute::referenceClockSource, Name(u"PFI0"));
  EXPECT_EQ(settle(attribute::referenceClockRate), 10e6);

  Status status;
  task.setTiming(attribute::strategyDelay, 0.03);
  EXPECT_GT(settle(attribute::additionalEngineDelay), 0);
  // Without the strategy's delay the additional delay derived from it has to go back to 0.
  task.timing<f64>(attribute::strategyDelay).resetToDefault(status);
  EXPECT_EQ(settle(attribute::additionalEngineDelay), 0);
  // Some strategies put the delay in force themselves.
  task.expert.updateChannelExperts(status);
  // The value has to go in between update and prepare, so the three steps of verify are written
  // out. It holds for this commit; the whole verify that follows brings the delay back to 0.
  task.timing<f64>(attribute::additionalEngineDelay).setValue(1e-3, status);
  task.expert.prepare(status);
  task.expert.commit(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(task.timing<f64>(attribute::additionalEngineDelay).coerced, 1e-3);
  EXPECT_EQ(settle(attribute::additionalEngineDelay), 0);

  // Given by kExpert, a value below what the filters need is raised, while a user's value that is
  // too small is refused as out of range in RefusesWhatTheEngineCannotDo. At 25600 Hz the need is
  // smaller and the 10 ms stand.
  task.timing<f64>(attribute::commonEngineDelay).setValue(kExpert, 0.01, status);
  EXPECT_GT(settle(attribute::commonEngineDelay), 0.01);  // the filters hold low rates back for longer
  task.setTiming(attribute::sampleClockRate, 25600.0);
  EXPECT_EQ(settle(attribute::commonEngineDelay), 0.01);

  // The overwrite mode is an attribute of the device expert, not of the timing expert. It is not
  // set here, so what is read is the default that follows the sample timing.
  const auto settleOverwriteMode = [&](i32 sampleTiming) {
    task.setTiming(attribute::sampleTimingType, sampleTiming);
    EXPECT_EQ(task.verify(), "0");
    return dynamic_cast<tAttribute<i32>&>(*task.expert.getAttribute(attribute::overwriteMode, status)).coerced;
  };
  task.setTiming(attribute::sampleMode, value::continuous);
  EXPECT_EQ(settleOverwriteMode(value::sampleClock), value::keepUnread);
  EXPECT_EQ(settleOverwriteMode(value::onDemand), value::overwriteUnread);
}

TEST(Oversampling, ReferenceClockRunsAtTheRateOfTheLoop) {
  constexpr std::u16string_view parameters = u"SYSTEM\\CurrentControlSet\\Services\\ostrak\\Parameters";
  constexpr f64 unset = 0;
  struct {
    std::u16string_view source;  // empty: left alone
    f64 rate;
    // Decides the reference clock when the test names no source: 0 gives none, 1 gives
    // PXIe_Clk100. In the PFI0 case it is 1 and changes nothing, as a source that was set comes
    // first.
    u32 parameter;
    std::string report;
    std::u16string_view actualSource;
    f64 actualRate;
  } const cases[] = {{u"OnboardClock", unset, 0, "0", u"None", 100e6},
                     {u"OnboardClock", 10e6, 0,
                      reported(code::referenceClockRateWrong, {{report::attribute, attribute::referenceClockSource},
                                                               {report::conflictingValue, "OnboardClock"},
                                                               {report::attribute, attribute::referenceClockRate},
                                                               {report::conflictingValue, 1e7}}),
                      u"", 10e6},
                     {u"PXIe_Clk100", unset, 0, "0", u"/Dev1/PXIe_Clk100", 100e6},
                     {u"PXIe_Clk100", 10e6, 0,
                      reported(code::referenceClockRateWrong, {{report::attribute, attribute::referenceClockSource},
                                                               {report::conflictingValue, "PXIe_Clk100"},
                                                               {report::attribute, attribute::referenceClockRate},
                                                               {report::conflictingValue, 1e7}}),
                      u"", 10e6},
                     {u"PFI0", 10e6, 1, "0", u"/Dev1/PFI0", 10e6},
                     {u"", unset, 0, "0", u"None", 10e6},
                     {u"", unset, 1, "0", u"/Dev1/PXIe_Clk100", 100e6}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    // Set before the module is made, so that it is there whenever the expert reads it.
    os::registry::set(parameters, u"InitPLLSourceToPXIeClk100", c.parameter);
    tOversamplingTask other("PXIe-R845");
    other.create({u"ai0"});
    if (!c.source.empty()) other.setTiming(attribute::referenceClockSource, Name(c.source));
    if (c.rate) other.setTiming(attribute::referenceClockRate, c.rate);
    EXPECT_EQ(other.verify(), c.report);
    // The rate is compared for refused cases as well, since it keeps the 10 MHz that was set. The
    // source is compared just after a commit that went through.
    EXPECT_EQ(other.timing<f64>(attribute::referenceClockRate).coerced, c.actualRate);
    if (c.report != "0") continue;
    EXPECT_EQ(other.timing<Name>(attribute::referenceClockSource).coerced, c.actualSource);
  }
  // The last case leaves a 1 in the registry, which would change the default clock in later tests.
  os::registry::set(parameters, u"InitPLLSourceToPXIeClk100", 0u);
}
