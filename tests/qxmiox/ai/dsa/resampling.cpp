// Tasks on a module with a resampling engine.
#include "foundation/taskAttributes.h"
#include "tests/qxmiox/ai/dsa/fixture.h"

namespace {
// 42.94967296 is 2^32 / 100e6, so the first quotient is 2^28 / 2^32 of 100 MHz, or 6.25 MHz; a
// 30th of that is 208333.33 Hz.
constexpr f64 kBaseRate = 268435456 / 42.94967296 / 30;  // of the PXIe-R572, Hz

struct tResampling : testing::Test {
  tResamplingTask task{"PXIe-R572"};
};
}  // namespace

TEST_F(tResampling, CommitLeavesTheRecords) {
  task.create({u"ai2", u"ai0"});
  task.setFinite(1000, 500);
  ASSERT_EQ(task.verify(), "0");
  const nOSTRA100::tDSATimingEngineRecord& engine = task.getEngine().timing;
  EXPECT_EQ(engine.postTriggerSamples, 500u);
  EXPECT_EQ(engine.finite, 1u);
  EXPECT_EQ(engine.onDemand, 0u);
  EXPECT_EQ(engine.engine.channels, (std::vector<u32>{2, 0}));
  EXPECT_EQ(engine.resampling, (std::array<u32, 10>{703687442, 0, 16383, 49998, 1, 5784759, 0, 2, 2264, 0}));
  EXPECT_EQ(task.getEngine().peer.identifier.component, "AITimingController");

  const auto& config = task.findRecord<nOSTRA100::tMezzikChannelConfigSettings>()->config;
  ASSERT_EQ(config.groups.size(), 2u);
  const nOSTRA100::tChannelGroupEntry& group = config.groups[0];
  EXPECT_EQ(group.decimation, 256u);
  // 208333.33 / 256 / 1000 = 0.8138 is the ratio expected here. It is held in units of 2^-32, and
  // numeratorLow / denominatorLow adds the part of one unit that is left. The factor 1.0 makes
  // that division a floating-point one; between whole numbers the part would be cut off.
  const f64 ratio = static_cast<f64>(group.ratio) + 1.0 * group.numeratorLow / group.denominatorLow;
  EXPECT_NEAR(ratio / 0x1p32, kBaseRate / 256 / 1000, 1e-9);
  EXPECT_EQ(group.delays[0].whole, 8u);  // the shortest that the engine can make

  const auto* sensors = task.findRecord<nOSTRA100::tTEDSSettings>();
  ASSERT_NE(sensors, nullptr);
  EXPECT_EQ(sensors->channels, (std::vector<u32>{2, 0}));
}

TEST_F(tResampling, OperationsInTheOrderThatTheModuleNeeds) {
  // Joins the commit, start, stop and uncommit lists, each ended by a semicolon, so one string
  // shows the whole life of a task.
  const auto operations = [&] {
    std::string text;
    for (auto add :
         {&iControlProviderExpert::addCommitControlOperations, &iControlProviderExpert::addStartControlOperations,
          &iControlProviderExpert::addStopControlOperations, &iControlProviderExpert::addUncommitControlOperations})
      text += task.operations(add) + "; ";
    return text;
  };
  // There are no channels and no commit yet, so the four lists are empty and just the separators
  // remain.
  EXPECT_EQ(operations(), "; ; ; ; ");
  task.create({u"ai0"});
  task.setFinite(1000, 500);
  ASSERT_EQ(task.verify(), "0");
  // The engine is committed last and let go first, and uncommitting is the commit order reversed.
  // The routes, DR, take part in these two lists but not in start and stop. The stream, DT, starts
  // after the engine is armed and is the first to stop.
  EXPECT_EQ(operations(),
            "CI 1, DT 1, DR 1, TE 1; TE 4100, CI 4100, CI 2, TE arm, DT 2; DT 3, CI 3, CI 4101, TE 4101; "
            "TE 4, DR 4, DT 4, CI 4; ");
  // The runtime learns that the routes may be others now.
  ASSERT_EQ(task.verify(), "0");
  const auto isRoutes = [](const auto& entry) { return entry.second.supervisor.find("Deferred") != std::string::npos; };
  EXPECT_EQ(std::ranges::find_if(task.store.records, isRoutes)->second.changed, 1u);
  // Without a stream the engine starts like one.
  task.set(task.channel<i32>(0, attribute::inputTransferMechanism), value::onDemandTransfer);
  ASSERT_EQ(task.verify(), "0");
  EXPECT_EQ(task.operations(&iControlProviderExpert::addStartControlOperations),
            "TE 4100, CI 4100, CI 2, TE arm, DT 2, TE 2");
}

TEST_F(tResampling, SamplesAreScaledByTheFamily) {
  task.create({u"ai0", u"ai1", u"ai3"});
  ASSERT_EQ(task.verify(), "0");
  for (u32 i = 0; i < 3; ++i) {
    Status status;
    u32 count = 0;
    auto* provider = dynamic_cast<nQXMSEL200::iInputProviderExpert*>(task.getChannel(i));
    const nQXMSEL200::iInputExpression* expression = provider->getInputExpressions(count, status);
    // Samples lie 4 bytes apart in the order of the scanlist, so ai3, the third channel, is at 8
    // and not at 12.
    EXPECT_EQ(expression->source().getByteOffset(), 4 * i);
    // The other places stay 0, so an expression that read a neighbour's sample would give 0 volts.
    std::array<i32, 3> scan{};
    scan[i] = 1 << 24;  // of 25 bits for both signs
    nQXMSEL200::tRawScan raw{{{expression->source().getStream(), std::as_writable_bytes(std::span(scan))}}};
    f64 volts = 0;
    expression->evaluate(raw, {&volts, 1});
    // A code of 2^24 is full scale, 10 V at the converter, and the family's factor makes it 10.78
    // V at the terminal.
    EXPECT_NEAR(volts, 10 * resampling::kScale, 1e-5);
    EXPECT_NEAR(task.channel<std::vector<f64>>(i, attribute::inputScalingCoefficients).coerced[1],
                10 * resampling::kScale / 0x1p24, 1e-9);
  }
}

TEST_F(tResampling, RateIsMetWithinTheLimitsOfTheModel) {
  task.create({u"ai0"});
  struct {
    // An actual rate of 0 stands for a refused one. The limits of 100 and 204800 Hz give way a
    // little: 0.00005 Hz beyond them is accepted and 0.001 Hz is not, though the report rounds
    // 204800.001 to the limit itself.
    f64 wanted, actual;
    std::string report;
  } const cases[] = {{204800.00005, 204800, "0"},
                     {204800.001, 0,
                      reported(code::valueOutOfRange, {{report::attribute, attribute::sampleClockRate},
                                                       {report::requestedValue, 2.048e5},
                                                       {report::upperBound, 2.048e5},
                                                       {report::lowerBound, 100}})},
                     {99.99995, 100, "0"},
                     {99.999, 0,
                      reported(code::valueOutOfRange, {{report::attribute, attribute::sampleClockRate},
                                                       {report::requestedValue, 99.999},
                                                       {report::upperBound, 2.048e5},
                                                       {report::lowerBound, 100}})},
                     {12345.678, 12345.678, "0"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.wanted);
    task.setFinite(c.wanted, 100);
    EXPECT_EQ(task.verify(), c.report);
    if (!c.actual) continue;
    // The quotient makes the tolerance relative. For 99.99995 Hz it is tight enough to show that
    // the rate became 100: the wanted rate is 5e-7 away, the tolerance 1e-8.
    EXPECT_NEAR(task.timing<f64>(attribute::sampleClockRate).coerced / c.actual, 1, 1e-8);
  }
  task.setTiming(attribute::sampleTimingType, value::onDemand);  // as fast as it goes
  EXPECT_EQ(task.verify(), "0");
  EXPECT_NEAR(task.timing<f64>(attribute::sampleClockRate).coerced, 204800, 0.01);
}

TEST_F(tResampling, ConvertersCanHaveAnotherClock) {
  task.create({u"ai0"});
  task.setFinite(1000, 100);
  // Verifies first, then gives a reference into the record, so it has to be called again after a
  // change. The return type auto& keeps the lambda from handing out a copy of the group.
  const auto getGroup = [&]() -> auto& {
    EXPECT_EQ(task.verify(), "0");
    return task.findRecord<nOSTRA100::tMezzikChannelConfigSettings>()->config.groups[0];
  };
  task.setTiming(attribute::useUserTuningWord, 1u);
  // The tuning word is 16777216, as the report below shows, and 16777216 / 2^32 of 100 MHz is
  // 390625 Hz. Divided by 3 this gives the converters 130208.33 Hz, and 130208.33 / 256 / 1000 =
  // 0.5086.
  EXPECT_NEAR(getGroup().ratio / 0x1p32, 390625.0 / 3 / 256 / 1000, 1e-8);
  task.setTiming(attribute::userClockDivisor, 0.5);  // the hardware has whole ones
  EXPECT_EQ(task.verify(), reported(code::internalInconsistency, {{report::attribute, attribute::userTuningWord},
                                                                  {report::value, 16777216},
                                                                  {report::attribute, attribute::userClockDivisor},
                                                                  {report::value, 0.5}}));
  task.setTiming(attribute::userClockDivisor, 6.0);
  // Half the clock goes with half the decimation, 65104.17 / 128, so the ratio stays at 0.5086.
  EXPECT_NEAR(getGroup().ratio / 0x1p32, 390625.0 / 6 / 128 / 1000, 1e-8);

  // Without the resampler its samples come as they are.
  Status status;
  task.channel<u32>(0, attribute::bypassResampler).desired = 1;  // past its range
  const nOSTRA100::tChannelGroupEntry& bypassed = getGroup();
  // 2^32 is a ratio of exactly 1, with nothing added by the fraction 0 / 1: one sample out for one
  // in.
  EXPECT_EQ(bypassed.ratio, 1ull << 32);
  EXPECT_EQ(bypassed.numeratorLow, 0u);
  EXPECT_EQ(bypassed.denominatorLow, 1u);
  // The 1000 Hz asked for no longer count; the rate is the converters' own, 65104.17 Hz.
  EXPECT_NEAR(task.timing<f64>(attribute::sampleClockRate).coerced, 390625.0 / 6, 1e-3);
  task.setTiming(attribute::userClockDivisor, std::numeric_limits<f64>::infinity());
  EXPECT_EQ(task.verify(), reported(code::internalInconsistency));  // they never come
}

TEST_F(tResampling, UsersDoNotChooseTheTimebase) {
  task.create({u"ai0"});
  task.setFinite(1000, 100);
  task.setTiming(attribute::sampleClockSource, Name(u"PFI0"));
  EXPECT_EQ(task.verify(),
            reported(code::sampleClockNotRoutable,
                     {{report::relatedAttribute, attribute::sampleClockSource}, {report::value, "PFI0"}}));
  task.setTiming(attribute::sampleClockSource, Name(u"OnboardClock"));
  task.setTiming(attribute::timebaseSource, Name(u"PFI0"));
  EXPECT_EQ(task.verify(), reported(code::timebaseNotSettable, {{report::attribute, attribute::timebaseSource}}));
}

TEST_F(tResampling, EngineDelayCoversTheChannels) {
  task.create({u"ai0", u"ai1"});
  task.setFinite(1000, 100);
  // Compensation is switched off on both channels, so their filter delays stay out of the sum
  // below.
  for (u32 i = 0; i < 2; ++i) task.set(task.channel<u32>(i, attribute::delayCompensation), 0);
  ASSERT_EQ(task.verify(), "0");
  // 18 ticks of the engine and the 8 base periods below which it cannot delay a channel
  EXPECT_NEAR(task.timing<f64>(attribute::engineDelay).coerced, 18e-8 + 8 / kBaseRate, 2e-8);
  EXPECT_EQ(task.timing<f64>(attribute::commonEngineDelay).coerced, task.timing<f64>(attribute::engineDelay).coerced);

  task.setTiming(attribute::additionalEngineDelay, 1e-3);
  ASSERT_EQ(task.verify(), "0");
  // The added 1 ms goes into engineDelay but not into fixedEngineDelay, which stays at 0.18 + 38.4
  // = 38.58 microseconds. The record has the sum in whole microseconds, 1038.58 rounded to 1039.
  EXPECT_NEAR(task.timing<f64>(attribute::engineDelay).coerced, 1e-3 + 18e-8 + 8 / kBaseRate, 2e-8);
  EXPECT_NEAR(task.timing<f64>(attribute::fixedEngineDelay).coerced, 18e-8 + 8 / kBaseRate, 2e-8);
  EXPECT_EQ(task.getEngine().timing.delay, 1039u);  // microseconds

  // The common delay must not be shorter than the engine's own 1.0386 ms, so 0.1 ms is refused,
  // while the 2 ms set next goes into the record in place of it.
  task.setTiming(attribute::commonEngineDelay, 1e-4);
  EXPECT_EQ(task.verify(), reported(code::valueOutOfRange, {{report::attribute, attribute::commonEngineDelay},
                                                            {report::requestedValue, 0.0001},
                                                            {report::upperBound, std::numeric_limits<f64>::max()},
                                                            {report::lowerBound, 0.0010386}}));
  task.setTiming(attribute::commonEngineDelay, 2e-3);
  ASSERT_EQ(task.verify(), "0");
  EXPECT_EQ(task.getEngine().timing.delay, 2000u);
  // 42.94967277 s is 4294967277 ticks of 10 ns, which is 19 short of 2^32 and refused all the
  // same. The limit lies below it, and the report shows both as 42.95.
  task.setTiming(attribute::additionalEngineDelay, 42.94967277);
  EXPECT_EQ(task.verify(), reported(code::valueOutOfRange, {{report::attribute, attribute::additionalEngineDelay},
                                                            {report::requestedValue, 42.95},
                                                            {report::upperBound, 42.95},
                                                            {report::lowerBound, 0}}));
}

TEST_F(tResampling, ChannelsAreDelayedAsFarAsThePipelineReaches) {
  task.create({u"ai0", u"ai1"});
  task.setFinite(1000, 100);
  // Both channels get the same delay, so they do not lag behind each other, and the limit that
  // shows is that of the pipeline.
  const auto delayAll = [&](f64 delay) {
    for (u32 i = 0; i < 2; ++i) task.set(task.channel<f64>(i, attribute::inputExtraDelay), delay);
    return task.verify();
  };
  EXPECT_EQ(delayAll(0.1), "0");
  const f64 filterDelay = task.channel<f64>(1, attribute::inputFilterDelay).coerced;
  const auto& delay = task.findRecord<nOSTRA100::tMezzikChannelConfigSettings>()->config.groups[1].delays[0];
  // The record counts in base periods, with the part in units of 2^-32. It holds the filter's
  // delay and the extra one together; 0.1 s alone is 20833.33 periods.
  EXPECT_NEAR(delay.whole + delay.fraction / 0x1p32, (filterDelay + 0.1) * kBaseRate, 1e-6);
  EXPECT_EQ(delayAll(2), reported(code::valueOutOfRange, {{report::attribute, attribute::inputExtraDelay},
                                                          {report::requestedValue, 2},
                                                          {report::upperBound, 0.95879},
                                                          {report::lowerBound, -0.058191},
                                                          {report::channel, "ai0"}}));
  // In sample periods as well
  for (u32 i = 0; i < 2; ++i) task.set(task.channel<i32>(i, attribute::inputDelayUnits), value::sampleClockPeriods);
  // 100 periods at 1000 Hz are the same 0.1 s as before, and the bounds in the next report are the
  // earlier ones times 1000: 0.95879 s becomes 958.79 periods.
  EXPECT_EQ(delayAll(100), "0");
  EXPECT_EQ(delayAll(2000), reported(code::valueOutOfRange, {{report::attribute, attribute::inputExtraDelay},
                                                             {report::requestedValue, 2000},
                                                             {report::upperBound, 958.79},
                                                             {report::lowerBound, -58.191},
                                                             {report::channel, "ai0"}}));
  // One channel cannot lag behind the other by a whole sample.
  delayAll(0);
  // ai0 stays at 0, so this is the distance between the two. Half a period is accepted and a whole
  // one is not: the bounds of -1 and 1 that are reported are themselves outside.
  task.set(task.channel<f64>(1, attribute::inputExtraDelay), 0.5);
  EXPECT_EQ(task.verify(), "0");
  task.set(task.channel<f64>(1, attribute::inputExtraDelay), 1.0);
  EXPECT_EQ(task.verify(), reported(code::valueOutOfRange, {{report::attribute, attribute::inputExtraDelay},
                                                            {report::requestedValue, 1},
                                                            {report::upperBound, 1},
                                                            {report::lowerBound, -1},
                                                            {report::channel, "ai1"}}));
}

TEST_F(tResampling, SampleCountsFitTheEngine) {
  task.create({u"ai0"});
  // Counts before and after the trigger have 32 bits each, so the attribute takes up to 2 *
  // 4294967295 = 8589934590. Without a pretrigger the samples all count as coming after, and
  // 4294967300 is too many. With a pretrigger of 10 it leaves 4294967290 and fits; 4294967306
  // leaves 4294967296, one too many, and 11 leaves 1, one too few.
  struct {
    u64 samples;
    u32 pretrigger;  // 0: no reference trigger
    std::string report;
    u32 line = 0;
  } const cases[] = {{4294967295, 0, "0"},
                     {4294967300, 0,
                      reported(code::tooManyPostTriggerSamples, {{report::attribute, attribute::samplesPerChannel},
                                                                 {report::value, 4294967300},
                                                                 {report::maximum, 4294967295}})},
                     {8589934591, 0,
                      reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                                       {report::requestedValue, 8589934591},
                                                       {report::upperBound, 8589934590},
                                                       {report::lowerBound, 2}})},
                     {1, 0,
                      reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                                       {report::requestedValue, 1},
                                                       {report::upperBound, 8589934590},
                                                       {report::lowerBound, 2}})},
                     {11, 10,
                      reported(code::tooFewPostTriggerSamples, {{report::attribute, attribute::pretriggerSamples},
                                                                {report::value, 10},
                                                                {report::attribute, attribute::samplesPerChannel},
                                                                {report::value, 11},
                                                                {report::minimumSamples, 2}}),
                      456},
                     {4294967300, 10, "0"},
                     {4294967306, 10,
                      reported(code::tooManySamplesWithPretrigger, {{report::attribute, attribute::pretriggerSamples},
                                                                    {report::value, 10},
                                                                    {report::maximumSamples, 4294967295},
                                                                    {report::attribute, attribute::samplesPerChannel},
                                                                    {report::value, 4294967306},
                                                                    {report::maximum, 4294967305}})}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    task.setFinite(1000, c.samples);
    // The cases share one task, so the trigger type is written each time, with none to take back
    // what an earlier case has set.
    task.setTiming(attribute::referenceTriggerType, c.pretrigger ? value::digitalEdge : value::none);
    if (c.pretrigger) task.setTiming(attribute::pretriggerSamples, c.pretrigger);
    EXPECT_EQ(task.verify(), c.report);
    EXPECT_TRUE(!c.line || task.line == c.line) << task.line;
    if (c.report != "0") continue;
    EXPECT_EQ(task.getEngine().timing.postTriggerSamples, c.samples - c.pretrigger);
    EXPECT_EQ(task.getEngine().timing.pretriggerSamples, c.pretrigger);
    EXPECT_EQ(task.timing<u32>(attribute::pretriggerShift).coerced, 0u);
  }
  task.setFinite(1000, 100);
  // Retriggering needs a start trigger to repeat, and a reference trigger, which the last case has
  // left set, does not take its place.
  task.setTiming(attribute::retrigger, 1u);
  EXPECT_EQ(task.verify(), reported(code::valueOutOfRange, {tReported::header(report::header304),
                                                            {report::relatedAttribute, attribute::startTriggerType},
                                                            {report::value, value::none},
                                                            tReported::newLine(),
                                                            {report::relatedAttribute, attribute::retrigger},
                                                            {report::value, 1}}));
}

TEST_F(tResampling, AnalogTriggerComesBeforeItsSamples) {
  task.create({u"ai0", u"ai1", u"ai3"});
  task.setFinite(1000, 500);
  task.setTiming(attribute::referenceTriggerType, value::analogEdge);
  auto& source = task.timing<Name, tChannelNameAttributeSerializationStrategy>(attribute::referenceTriggerAnalogSource);
  Status status;
  source.setValue(kUser, u"ai2", status);
  EXPECT_EQ(task.verify(),
            reported(code::triggerSourceNotInTask, {{report::attribute, attribute::referenceTriggerAnalogSource},
                                                    {report::value, "ai2"},
                                                    {report::allowedNames, "ai0", "ai1", "ai3"}}));
  // Channel names are matched without regard to case, so AI1 finds ai1.
  source.setValue(kUser, u"AI1", status);
  task.setTiming(attribute::referenceTriggerLevel, 5.0);
  task.setTiming(attribute::pretriggerSamples, 100u);
  ASSERT_EQ(task.verify(), "0");
  const auto& trigger = task.findRecord<nOSTRA100::tMezzikChannelConfigSettings>()->config.trigger;
  EXPECT_EQ(trigger.position, 2);  // one behind the channel's place
  const nOSTRA100::tDSATimingEngineRecord& engine = task.getEngine().timing;
  EXPECT_EQ(engine.triggerOffset, trigger.sampleOffset + 1);
  EXPECT_EQ(task.timing<u32>(attribute::pretriggerShift).coerced, trigger.sampleOffset);
  // The filters' 116 samples, of which the channel's delay makes up for a half, and the way through the engine
  EXPECT_EQ(trigger.sampleOffset, 65u);
  // 5 V of the 10.78 V full scale, times 2^24, is a code of about 7781640; the tolerance of 1
  // allows for rounding.
  EXPECT_NEAR(trigger.firstCode, 5 / (10 * resampling::kScale) * 0x1p24, 1);
  task.timing<i32>(attribute::syncPulseMode).desired = value::syncPulseDriver;
  ASSERT_EQ(task.verify(), "0");
  // Without the sync pulse driver it was 65 + 1 = 66, and the driver adds one more.
  EXPECT_EQ(task.getEngine().timing.triggerOffset, 67u);
}

TEST_F(tResampling, EngineIsTheUsersOrThatOfTheRuntime) {
  task.create({u"ai0"});
  ASSERT_EQ(task.verify(), "0");
  Status status;
  // The engine is left to the runtime, so its number is not known and a terminal name with te1 in
  // it cannot be made.
  read(task.timing<Name>(attribute::syncPulseTerminal), status);
  EXPECT_EQ(status.code, code::timingEngineNotKnown);
  task.setTiming(attribute::timingEngine, 1u);
  ASSERT_EQ(task.verify(), "0");
  // The error of the first read is still in status and would hide the result of the next ones.
  status.clear();
  EXPECT_EQ(read(task.timing<Name>(attribute::syncPulseTerminal), status), u"/Dev1/te1/SyncPulse");
  EXPECT_EQ(read(task.timing<Name>(attribute::referenceTriggerTerminal), status), u"/Dev1/te1/ReferenceTrigger");
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(task.getEngine().peer.identifier.instance, 1u);
}

TEST_F(tResampling, TransferFollowsTheTask) {
  task.create({u"ai0"});
  // A commit leaves a record for immediate transfer when there is no stream, so its absence means
  // that one is used.
  const auto usesStream = [&] {
    EXPECT_EQ(task.verify(), "0");
    return !task.findRecord<nOSTRA100::tInputImmediateTransferSettings>();
  };
  task.setFinite(1000, 100);
  EXPECT_TRUE(usesStream());
  Status status;
  task.set(dynamic_cast<tAttribute<u64>&>(*task.expert.getAttribute(attribute::inputBufferSize, status)), 0);
  EXPECT_FALSE(usesStream());
  task.timing<i32>(attribute::sampleMode).desired = value::hardwareTimedSinglePoint;  // past its range
  EXPECT_EQ(task.verify(), reported(code::notSupported));
}

TEST_F(tResampling, TerminalsTellThatTheModuleIsSimulated) {
  task.create({u"ai0"});
  const auto isMarked = [&] {
    Status status;
    u32 flag = 0;
    std::vector<const nQXMSEL200::tTerminal*> terminals;
    nQXMETL100::tVectorItemAdder<const nQXMSEL200::tTerminal*> adder(terminals);
    task.expert.addTerminals(adder, flag, status);
    return flag != 0;
  };
  EXPECT_FALSE(isMarked());  // before a commit there are none
  ASSERT_EQ(task.verify(), "0");
  EXPECT_TRUE(isMarked());
}

TEST_F(tResampling, ConditionsOfExcitedChannels) {
  task.create({u"ai0", u"ai1", u"ai3"});
  // A condition is a pair of attributes, a flag at id and the list of its channels at id + 1. The
  // flag is read first, and its status goes into the text before reading the list can add to it.
  const auto ask = [&](i32 id) {
    Status status;
    auto& flag = dynamic_cast<tAttribute<u32>&>(*task.expert.getAttribute(id, status));
    auto& list = dynamic_cast<tAttribute<std::vector<Name>>&>(*task.expert.getAttribute(id + 1, status));
    read(flag, status);
    std::string text = describe(status);
    for (const Name& name : read(list, status)) text += " " + std::string(name.begin(), name.end());
    return text;
  };
  // The first six characters are the code; what follows it is left out of the comparison.
  EXPECT_EQ(ask(8564).substr(0, 6), reported(code::notFound));  // nobody answers before a commit
  ASSERT_EQ(task.verify(), "0");
  // Bit n stands for channel n: 0b1011 is ai0, ai1 and ai3, and 0b1010 is ai1 and ai3. The first
  // two conditions show the store's answer as it is, the other two just the excited channels in
  // it.
  task.store.answers = std::vector<u32>(5, 0b1011);
  task.expert.conditions.excitedChannels = 0b1010;
  EXPECT_EQ(ask(8564), "0 ai0 ai1 ai3");
  EXPECT_EQ(ask(12417), "0 ai0 ai1 ai3");
  EXPECT_EQ(ask(10726), "0 ai1 ai3");
  EXPECT_EQ(ask(10761), "0 ai1 ai3");
  // DC coupling takes away the flag 10761 but not its list, whose names still follow the error,
  // and leaves 10726 as it was.
  task.expert.conditions.isAnyDCCoupled = true;
  EXPECT_EQ(ask(10726), "0 ai1 ai3");
  EXPECT_EQ(ask(10761), reported(code::attributeNotAvailable, {{report::relatedAttribute, 10761},
                                                               tReported::newLine(),
                                                               {report::header304, 100},
                                                               {report::value, value::dc}}) +
                            " ai1 ai3");
}

TEST_F(tResampling, CanOnlyLeadDevicesOfItsKind) {
  Status status;
  auto* device = interfaceOf<iDeviceCanMasterChannelExpansion>(task.expert, status);
  ASSERT_NE(device, nullptr);
  // Empty classes will do, as the answer depends on which class is registered under which name and
  // not on what it holds.
  struct tResamplingDSASyncStrategy : Object {};
  struct tOtherStrategy : Object {};
  const auto resampling = registered<tResamplingDSASyncStrategy>("nOSTRAX100::tResamplingDSASyncStrategy");
  const auto other = registered<tOtherStrategy>("nOSTRAX100::tDSA_PXIe_QVSyncStrategy");
  EXPECT_TRUE(device->canMasterChannelExpansion(nQXORB100::classOf<tResamplingDSASyncStrategy>()));
  EXPECT_FALSE(device->canMasterChannelExpansion(nQXORB100::classOf<tOtherStrategy>()));
  EXPECT_FALSE(device->canMasterChannelExpansion({}));
}

TEST(ResamplingModule, IsReadByTheHost) {
  // A class of its own, registered under a device expert's name, so that the host works with the
  // family from the fixture.
  struct tFamilyExpert : resampling::tExpert {};
  const auto family = registered<tFamilyExpert>("nOSTRAX100::tMezzikDeviceExpert");  // hides the real one
  const auto module = std::make_shared<modules::tModule>("PXIe-R572", u"Dev1");
  module->isSimulated = true;
  module->bench.terminals[u"ai3"] = {.dc = 1, .amplitude = 2, .frequency = 5};
  modules::plugIn(module);

  // One status goes through the calls up to the destroy and is compared at the end, so an error
  // left by one of them shows there.
  Status status;
  nQXMSAI100::tTask* task = nullptr;
  std::vector<Wide> channels;
  nQXMSAI100::MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
  nQXMSAI100::MAPICreateChannel(*task, u"", u"Dev1/ai0,Dev1/ai3", value::voltage, value::analogInput, 0, u"", channels,
                                status);
  nQXMSAI100::setTimingAttribute(*task, attribute::sampleTimingType, value::sampleClock, status);
  nQXMSAI100::setTimingAttribute(*task, attribute::sampleMode, value::finite, status);
  nQXMSAI100::setTimingAttribute(*task, attribute::sampleClockRate, 1000.0, status);
  nQXMSAI100::setTimingAttribute(*task, attribute::samplesPerChannel, u64{100}, status);
  // Room for 2 channels of 100 samples, one channel behind the other: 0 to 99 is ai0, 100 to 199
  // is ai3.
  std::array<f64, 200> volts{};
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), 100);
  u64 count = 0;
  task->getReader()->read(1, 100, strategy, count, 0, status);
  EXPECT_EQ(count, 100u);
  EXPECT_NEAR(volts[50], 0, 2e-6);
  // The sine starts at 0, so the first sample is the dc of 1 V. At 5 Hz a quarter of the 200 ms
  // period is 50 ms, or 50 samples at 1000 Hz, and there the sine's peak adds 2 V.
  EXPECT_NEAR(volts[100], 1, 2e-6);
  EXPECT_NEAR(volts[150], 3, 2e-6);  // a quarter of a period later
  nQXMSAI100::MAPIDestroyTask(task, nullptr, status);
  EXPECT_EQ(describe(status), "0");
  modules::unplug(module->getGUID());
}
