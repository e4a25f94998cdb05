// Triggers, sample counts and what the timing controller gets to know.
#include "tests/qxmiox/ai/timing/fixture.h"

using namespace attribute;

// Nearly every setting at once, to show that each reaches its own field of the record. No sample
// rate is set, so the divisor of 100000 stands for 1000 S/s from 100 MHz.
TEST(TimingController, KnowsTheWholeTask) {
  tSampleLevelBench t;
  t.set(samplesPerChannel, u64{5000});
  t.set(startTriggerType, value::digitalEdge);
  t.set(startTriggerDelay, 1e-5);
  t.set(startTriggerDelayUnits, value::seconds);
  t.set(referenceTriggerType, value::digitalEdge);
  t.set(pretriggerSamples, 100u);
  t.set(retrigger, 1u);
  t.set(pauseTriggerType, value::digitalLevel);
  t.set(syncPulseMode, value::syncPulseReceiver);
  t.set(timingSource, value::outputTimingSource);
  t.set(timingSourceParameter, 9u);
  // Set on the device and not on the expert, which gets the device only with the commit.
  t.device.setAll(inputTransferCondition, 10237);
  Status status = t.commit();
  ASSERT_EQ(describe(status), "0");

  // The tuple holds references into the record, so nothing is copied.
  const auto& [controller, peer] = std::tie(t.getRecord().controller, t.getRecord().peer);
  EXPECT_EQ(t.task.records.at(t.expert->getTimingControllerID(status)).supervisor,
            "nOSTRA100::tInputTimingControllerSupervisor");
  // Built from the module's GUID, a name and an index, so the peer is known by its module as well
  // as by its kind.
  EXPECT_EQ(peer.identifier, nQXMRL100::tGeneralIdentifier(t.module->getGUID(), "AITimingController", 0));
  // The samples per channel include the pretrigger samples: 5000 - 100 = 4900.
  EXPECT_EQ(controller.postTriggerSamples, 4900u);
  EXPECT_EQ(controller.pretriggerSamples, 100u);
  EXPECT_EQ(controller.acquisitionMode, 2);
  // 1e-5 s at 100 MHz are 1000 ticks of the timebase.
  EXPECT_EQ(controller.startDelay, 1000u);
  EXPECT_EQ(controller.timebaseDivisor, 100000u);
  EXPECT_EQ(controller.retrigger, 1u);
  EXPECT_EQ(controller.pauseTrigger, 1);
  EXPECT_EQ(controller.onDemand, 0u);
  EXPECT_EQ(controller.sampleClockMode, 1);
  EXPECT_EQ(controller.transferCondition, 1);
  EXPECT_EQ(controller.channelWord, 2u);
  EXPECT_EQ(controller.singlePoint, 0u);
  EXPECT_EQ(controller.word5, 0u);
  EXPECT_EQ(controller.word17, 1u);
  EXPECT_EQ(peer.timingSource, 1u);
  // The parameter is passed on as set for this source; further down the input timing source
  // replaces it with 0xFFFFFFFF.
  EXPECT_EQ(peer.timingSourceParameter, 9u);
  EXPECT_EQ(t.task.getSourceOf(u"ai/StartTrigger"), u"PFI0");

  // An update tells whether the timing comes from somewhere else.
  const auto& isElsewhere = t.task.records.at(t.expert->getTimingControllerID(status)).changed;
  // A second commit without new settings, after which the flag has to be 0. The reference is bound
  // once and read after each commit, so it relies on the record keeping its place in the task.
  EXPECT_EQ(t.commit().code, 0);
  EXPECT_EQ(isElsewhere, 0u);
  t.set(timingSource, value::inputTimingSource);
  EXPECT_EQ(t.commit().code, 0);
  EXPECT_EQ(isElsewhere, 1u);
  // The user's 9 is still set but no longer applies.
  EXPECT_EQ(t.getRecord().peer.timingSourceParameter, 0xFFFFFFFF);
}

// Without an end the sample count means nothing to the controller, so it must be neither checked
// against the 32-bit limit nor passed on.
TEST(TimingController, CountsNothingWithoutAnEnd) {
  for (const i32 mode : {value::continuous, value::hardwareTimedSinglePoint}) {
    SCOPED_TRACE(mode);
    const bool isSinglePoint = mode == value::hardwareTimedSinglePoint;
    tSampleLevelBench t;
    t.set(sampleMode, mode);
    // 2^40 is far beyond what a finite task accepts, so a count check left on in these modes would
    // fail the commit.
    t.set(samplesPerChannel, u64{1} << 40);
    t.setName(sampleClockSource, u"PFI3");
    t.set(syncPulseMode, value::syncPulseDriver);
    // Ends the test on failure, since getRecord needs the record that the commit makes.
    ASSERT_EQ(t.commit().code, 0);
    const auto& controller = t.getRecord().controller;
    EXPECT_EQ(controller.acquisitionMode, 1);
    EXPECT_EQ(controller.postTriggerSamples, 0u);
    EXPECT_EQ(controller.sampleClockMode, 0) << "an external clock has no sync pulse";
    EXPECT_EQ(controller.singlePoint, isSinglePoint);
    EXPECT_EQ(controller.channelWord, isSinglePoint ? 4u : 2u);
  }
}

// The controller counts 2 to 4294967295 samples after the trigger. Without a reference trigger
// these are all samples; with one, the pretrigger samples come off first. With 10 of them, 12
// leaves 2 and passes, 11 leaves 1 and fails. At the top, 4294967305 leaves exactly the maximum,
// and one more is refused with that total as the limit.
TEST(TimingController, RefusesWhatItCannotCount) {
  // The last row passes twice this value, 8589934590, which is the upper bound of the attribute
  // itself once there is a reference trigger. The range error then comes instead of the one about
  // pretrigger samples.
  constexpr u64 most = 0xFFFFFFFF;
  const struct {
    u64 samples;
    u32 pretrigger;  // 0: no reference trigger
    std::string result;
  } cases[] = {
      {2, 0, "0"},
      {1, 0,
       reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                        {report::requestedValue, 1},
                                        {report::upperBound, 4294967295},
                                        {report::lowerBound, 2}})},
      {most, 0, "0"},
      {most + 5, 0,
       reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                        {report::requestedValue, 4294967300},
                                        {report::upperBound, 4294967295},
                                        {report::lowerBound, 2}})},
      {12, 10, "0"},
      {11, 10,
       reported(code::tooFewPostTriggerSamples, {{report::attribute, attribute::pretriggerSamples},
                                                 {report::value, 10},
                                                 {report::attribute, attribute::samplesPerChannel},
                                                 {report::value, 11},
                                                 {report::minimumSamples, 2}})},
      {most + 10, 10, "0"},
      {most + 11, 10,
       reported(code::tooManySamplesWithPretrigger, {{report::attribute, attribute::pretriggerSamples},
                                                     {report::value, 10},
                                                     {report::maximumSamples, 4294967295},
                                                     {report::attribute, attribute::samplesPerChannel},
                                                     {report::value, 4294967306},
                                                     {report::maximum, 4294967305}})},
      {2 * most + 1, 10,
       reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                        {report::requestedValue, 8589934591},
                                        {report::upperBound, 8589934590},
                                        {report::lowerBound, 2}})},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.samples);
    tSampleLevelBench t;
    t.set(samplesPerChannel, test.samples);
    // Both attributes go together: the pretrigger samples matter only with a reference trigger,
    // which also raises the upper bound of the sample count.
    if (test.pretrigger) {
      t.set(referenceTriggerType, value::digitalEdge);
      t.set(pretriggerSamples, test.pretrigger);
    }
    Status status = t.commit();
    EXPECT_EQ(describe(status), test.result);
  }
}

// On demand has no place for a start or pause trigger. With both set, only the start trigger is
// reported, so the order of the checks is part of what is tested. Retriggering needs a start
// trigger and a finite task; each of the last two rows lacks one of these.
TEST(TimingController, RefusesTriggersThatDoNotFitTheTask) {
  const struct {
    std::vector<std::pair<i32, i32>> settings;
    // Set in each row, also when 0, which asks for no retriggering.
    u32 retrigger;
    std::string result;
  } cases[] = {
      {{{sampleTimingType, value::onDemand}, {pauseTriggerType, value::digitalLevel}},
       0,
       reported(code::triggerWithOnDemand, {{report::relatedAttribute, attribute::pauseTriggerType},
                                            {report::value, value::digitalLevel},
                                            tReported::newLine(),
                                            {report::relatedAttribute, attribute::sampleTimingType},
                                            {report::value, value::onDemand}})},
      {{{sampleTimingType, value::onDemand},
        {startTriggerType, value::digitalEdge},
        {pauseTriggerType, value::digitalLevel}},
       0,
       reported(code::triggerWithOnDemand, {{report::relatedAttribute, attribute::startTriggerType},
                                            {report::value, value::digitalEdge},
                                            tReported::newLine(),
                                            {report::relatedAttribute, attribute::sampleTimingType},
                                            {report::value, value::onDemand}})},
      {{},
       1,
       reported(code::valueOutOfRange, {tReported::header(report::header304),
                                        {report::relatedAttribute, attribute::startTriggerType},
                                        {report::value, value::none},
                                        tReported::newLine(),
                                        {report::relatedAttribute, attribute::retrigger},
                                        {report::value, 1}})},
      {{{startTriggerType, value::digitalEdge}, {sampleMode, value::continuous}},
       1,
       reported(code::valueOutOfRange, {tReported::header(report::header304),
                                        {report::relatedAttribute, attribute::sampleMode},
                                        {report::value, value::continuous},
                                        tReported::newLine(),
                                        {report::relatedAttribute, attribute::retrigger},
                                        {report::value, 1}})},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    tSampleLevelBench t;
    for (const auto& [id, value] : test.settings) t.set(id, value);
    t.set(attribute::retrigger, test.retrigger);
    Status status = t.commit();
    EXPECT_EQ(describe(status), test.result);
    // A refused commit must leave no settings behind, so the record is looked up directly;
    // getRecord would dereference the null pointer expected here.
    EXPECT_EQ(t.task.find<nOSTRA100::tInputTimingControllerSettings>(t.expert->getTimingControllerID(status)), nullptr);
  }
  // Even a second size of 0 is refused with on demand once the user has set it. Only the code is
  // compared here, not the whole text.
  tSampleLevelBench t;
  t.set(sampleTimingType, value::onDemand);
  t.set(inputSecondSize, u64{0});
  EXPECT_EQ(t.commit().code, code::secondSizeWithOnDemand);
}

// The controller may be set up only when its routes exist and has to be released before they go,
// so it comes last in the commit list and first in the uncommit list.
TEST(TimingController, IsCommittedAfterItsRoutesAndUncommittedBeforeThem) {
  tSampleLevelBench t;
  const u32 id = t.expert->getTimingControllerID(t.status);
  // Asks for exactly one operation with this primitive and action, so one added twice counts as a
  // failure where it is expected.
  const auto isAdded = [&](tSampleLevelBench::tAdd add, u32 action) {
    const auto list = t.operations(add);
    return std::ranges::count_if(list, [&](const Op& op) { return op.primitiveID == id && op.action == action; }) == 1;
  };
  // Before the first commit there are no settings, and so nothing to commit for the controller.
  EXPECT_FALSE(isAdded(&iPXIe_QVTimingExpert::addCommitControlOperations, action::commit));

  // With DMA the stream starts the controller, which decides what the start list below may
  // contain.
  t.device.setAll(inputTransferMechanism, value::dma);
  ASSERT_EQ(t.commit().code, 0);
  auto commit = t.operations(&iPXIe_QVTimingExpert::addCommitControlOperations);
  const auto uncommit = t.operations(&iPXIe_QVTimingExpert::addUncommitControlOperations);
  // Makes back() valid and shows that more than the controller is in the list, as the comparison
  // of the order would say little about a single operation.
  ASSERT_GT(commit.size(), 5u);
  EXPECT_EQ(commit.back().primitiveID, id);
  // Reverses in place, so the last element has to be checked before. Only the primitives are
  // compared, as the two lists exist for different actions.
  std::ranges::reverse(commit);
  EXPECT_TRUE(std::ranges::equal(commit, uncommit, {}, &Op::primitiveID, &Op::primitiveID));

  // The names are shifted by one step: the timing commit starts the controller's timing, and the
  // timing start arms it.
  EXPECT_TRUE(isAdded(&iPXIe_QVTimingExpert::addTimingCommitControlOperations, action::timingStart));
  EXPECT_TRUE(isAdded(&iPXIe_QVTimingExpert::addTimingStartControlOperations, action::timingArm));
  EXPECT_TRUE(isAdded(&iPXIe_QVTimingExpert::addTimingStopControlOperations, action::timingStop));
  EXPECT_FALSE(isAdded(&iPXIe_QVTimingExpert::addStartControlOperations, action::start)) << "the stream starts it";
  // No commit lies between this and the next list, so the mechanism in force when the operations
  // are added decides who starts the controller.
  t.device.setAll(inputTransferMechanism, value::onDemandTransfer);
  EXPECT_TRUE(isAdded(&iPXIe_QVTimingExpert::addStartControlOperations, action::start));
  EXPECT_TRUE(isAdded(&iPXIe_QVTimingExpert::addStopControlOperations, action::stop));
}

// Attribute 9554 disappears only from the user's view of a simulated device. The expert's own
// lookup by ID still finds it, so internal code can go on using it.
TEST(TimingController, HidesTransferSettingsOfSimulatedDevices) {
  for (const bool isSimulated : {false, true}) {
    SCOPED_TRACE(isSimulated);
    tSampleLevelBench t("PXIe-R812", isSimulated);
    // The cast to a reference throws if the expert lacks the user interface, which fails the test
    // without a null check.
    auto& user = dynamic_cast<iTimingExpert&>(*t.expert);
    EXPECT_EQ(user.getAttribute(9554, t.status) == nullptr, isSimulated);
    // Checked for both kinds of device, to show that not everything is hidden on a simulated one.
    EXPECT_NE(user.getAttribute(timingSource, t.status), nullptr);
    EXPECT_NE(t.find(9554), nullptr);
  }
}
