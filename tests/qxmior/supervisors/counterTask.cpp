// The counter that gives a pulse some samples after the start of a task.
#include "platform/qxtolk3ru/chip.h"
#include "qxmior/settings/device.h"
#include "stage.h"

namespace {
using namespace nQXMEL200;
// Both names are looked up as strings: this one creates the supervisor under test, the next one
// names the component that the first test observes.
constexpr char kClass[] = "nOSTRA100::tCounterTaskSupervisor";
constexpr char kRanges[] = "nOSTRAX100::tTOLK3CounterNotGarvelUSBRVIInitializer";

// Sees the attributes of the supervisor's own task on their way to their ranges.
struct tObservedRanges : nQXTOLK3X100::iCounterRVIInitializer {
  // Static, since the test hands over only the type to be registered and reads the results without
  // holding an instance. It must be set before the task is programmed, because the overrides below
  // call through it unchecked.
  static inline iCounterRVIInitializer* ranges = nullptr;  // the component's own
  // Borrowed pointers to the maps of the latest call. They own nothing, so they serve only while
  // the task that holds the maps exists.
  static inline Map *timing = nullptr, *channel = nullptr;

  void initializeTimingRanges(u64 kind, Map& map, Status& status) override {
    // The assignment inside the argument notes the address and passes the same map on, so the task
    // still gets its real ranges.
    ranges->initializeTimingRanges(kind, *(timing = &map), status);
  }
  void initializeChannelRanges(u64 first, u64 second, Map& map, Status& status) override {
    ranges->initializeChannelRanges(first, second, *(channel = &map), status);
  }
  // Passed on like the two above, but its map isn't kept, as no expectation needs it.
  void initializeMeasurement2Ranges(u32 counter, u32 kind, Chip chip, Map& map, Status& status) override {
    ranges->initializeMeasurement2Ranges(counter, kind, chip, map, status);
  }
  // From here on nothing is passed on: a supervisor that used one of these measurements would find
  // its map untouched.
  void initializeDeviceRanges(u64, Map&, Status&) override {}
  void initializeMeasurement1Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement3Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement4Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement5Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement6Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement7Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement8Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement9Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement10Ranges(u32, u32, Chip, Map&, Status&) override {}
};

// Settings for a pulse of 20 ticks, 995 ticks after the trigger. Each test may still change them
// before it hands them over.
struct tCounterTask : testing::Test {
  tHost host{"PXIe-R845"};
  nOSTRA100::tCounterTaskSettings settings;

  tCounterTask() {
    settings.device = host.module->getGUID();
    settings.counterName = u"_ctr3";
    settings.initialDelayTicks = 995;
    settings.pulseTicks = 20;
    settings.sourceTerminal = u"ai/SampleClock";
  }
  template <class T>
  tAttribute<T>& find(iAttributeProvider* map, i32 id) {
    // The cast is to a reference, so a wrong T throws std::bad_cast instead of comparing a value
    // of another type.
    return dynamic_cast<tAttribute<T>&>(*map->getAttribute(id, host.status));
  }
};
}  // namespace

TEST_F(tCounterTask, FollowsTheTaskThatAskedForIt) {
  // Created before the observer is registered under the same name, so that this is the component's
  // own object and the observer doesn't end up calling itself.
  const auto ranges = createAs<nQXTOLK3X100::iCounterRVIInitializer>(kRanges, host.status);
  tObservedRanges::ranges = ranges.get();
  const auto observed = registered<tObservedRanges>(kRanges);
  const u32 id = host.add(settings, kClass);
  // An assertion, not an expectation: after a failure the two pointers read below might still be
  // null.
  ASSERT_EQ(host.program(), 0);

  auto* const channel = tObservedRanges::channel;
  auto* const timing = tObservedRanges::timing;
  EXPECT_EQ(find<u32>(channel, attribute::counterInitialDelayTicks).coerced, 995u);
  EXPECT_EQ(find<u32>(channel, attribute::counterPulseTicks).coerced, 20u);
  EXPECT_EQ(find<u32>(channel, 4465).coerced, 2u);
  EXPECT_EQ(find<i32>(channel, 4464).coerced, value::levelAsIs);
  EXPECT_EQ(find<Name>(channel, attribute::counterTimebaseSource).coerced, Name(u"OnboardClock"));
  // The source terminal of the settings arrives as a start trigger on a rising digital edge, while
  // the ticks are counted on the onboard clock.
  EXPECT_EQ(find<i32>(timing, attribute::startTriggerType).coerced, value::digitalEdge);
  EXPECT_EQ(find<Name>(timing, attribute::startTriggerSource).coerced, Name(u"ai/SampleClock"));
  EXPECT_EQ(find<i32>(timing, attribute::startTriggerEdge).coerced, value::rising);

  // The supervisor keeps its task to itself, so the test reaches it through the owner of one of
  // the observed attributes.
  iTaskFacade& task = *find<u32>(channel, 4465).owner;
  // What the task should report after each action. Stop takes back only the running state: the
  // task stays committed until uncommit.
  const struct {
    u32 action, isCommitted, isRunning;
  } steps[]{{action::commit, 1, 0}, {action::start, 1, 1}, {action::stop, 1, 0}, {action::uncommit, 0, 0}};
  EXPECT_EQ(task.isRuntimeReady(host.status), 0u);
  // The steps end where they began, uncommitted, so a second round shows that the same task can be
  // used again.
  for (int round = 0; round < 2; ++round) {
    for (const auto& step : steps) {
      EXPECT_EQ(host.control(id, step.action), 0) << step.action;
      EXPECT_EQ(task.isRuntimeReady(host.status), step.isCommitted) << step.action;
      EXPECT_EQ(task.isLocked(host.status), step.isRunning) << step.action;
    }
  }
  host.control(id, action::start);  // and is destroyed as it runs
}

TEST_F(tCounterTask, LeavesNoTaskBehindAfterAFailure) {
  tStage stage;
  auto supervisor = createAs<nQXMRL100::iPrimitiveSupervisor>(kClass, host.status);
  settings.counterName = u"_ctr99";
  EXPECT_LT(stage.bringUp(*supervisor, settings), 0);
  // Even after the failed start-up, an action that the supervisor doesn't support gets its own
  // code.
  EXPECT_EQ(control(*supervisor, action::timingStart), code::notSupported);
  // Taking down what was only partly brought up must succeed, and the same object must then still
  // be able to judge a new record.
  EXPECT_EQ(stage.bringDown(*supervisor), 0);
  EXPECT_EQ(stage.bringUp(*supervisor, nQXTOLK3R100::tMappedIOSettings()), code::wrongClass);
}
