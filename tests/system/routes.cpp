// Each signal reaches its input of the module from the terminal that the user named, and leaves it with the task.
#include "host/models.h"
#include "platform/qxmru2u/routing.h"
#include "tests/system/fixture.h"

using namespace attribute;

namespace {
// Sets the sources of a task's signals, commits it and compares the routes that findSources
// reports with those expected from the tables. Signals describe an input, a terminal and the
// attributes that lead there; cases combine them with models and the timing engine that should be
// used. The first test sends each case through setUp, routeSignals and exportSignals on one task,
// in this order, and then destroys it. The second test puts inputs of two modules into one task
// and looks at the routes between them.
struct tSignal {
  std::string input;  // "?" stands for the timing engine
  std::string terminal;
  i32 source;  // attributes, and the values that they need
  // 0 means that the signal has no trigger type to switch on, as with clocks and sync pulses.
  i32 type = 0, digital = 0;
  // With polarity 0 there is no edge or level to choose, and the route is expected without
  // inversion in both rounds.
  i32 polarity = 0, inverting = 0, asIs = 0;
  // 0 leaves the signal out of exportSignals.
  i32 exported = 0;
};
// The terminals all differ, so a route to the wrong one shows. None of them is PFI7, which
// exportSignals needs for itself.
const tSignal start{.input = "?/StartTrigger",
                    .terminal = "PFI0",
                    .source = startTriggerSource,
                    .type = startTriggerType,
                    .digital = value::digitalEdge,
                    .polarity = startTriggerEdge,
                    .inverting = value::falling,
                    .asIs = value::rising,
                    .exported = startTriggerOutputTerminals},
    reference{.input = "?/ReferenceTrigger",
              .terminal = "PFI1",
              .source = referenceTriggerSource,
              .type = referenceTriggerType,
              .digital = value::digitalEdge,
              .polarity = referenceTriggerEdge,
              .inverting = value::falling,
              .asIs = value::rising,
              .exported = referenceTriggerOutputTerminals},
    pause{.input = "?/PauseTrigger",
          .terminal = "PXI_Trig2",
          .source = pauseTriggerSource,
          .type = pauseTriggerType,
          .digital = value::digitalLevel,
          .polarity = pauseTriggerDigitalActiveLevel,
          .inverting = value::levelInverted,
          .asIs = value::levelAsIs,
          .exported = pauseTriggerOutputTerminals},
    clock{.input = "?/SampleClock",
          .terminal = "PXI_Trig3",
          .source = sampleClockSource,
          .polarity = sampleClockEdge,
          .inverting = value::falling,
          .asIs = value::rising,
          .exported = sampleClockOutputTerminals},
    timebase{.input = "?/SampleClockTimebase",
             .terminal = "PXI_Trig4",
             .source = timebaseSource,
             .polarity = timebaseEdge,
             .inverting = value::falling,
             .asIs = value::rising},
    syncPulse{.input = "?/SyncPulse",
              .terminal = "PXI_Trig5",
              .source = syncPulseSource,
              .exported = syncPulseOutputTerminals},
    sharedSyncPulse{
        .input = "SyncPulse", .terminal = "PFI5", .source = syncPulseSource, .exported = syncPulseOutputTerminals},
    referenceClock{.input = "RefClockInternal", .terminal = "PXIe_Clk100", .source = referenceClockSource},
    slowReferenceClock{.input = "RefClockInternal", .terminal = "PXI_Clk10", .source = referenceClockSource};

// Models in a group share the names of their timing engines and the signals tried on them, so one
// row of the cases serves the whole group.
const std::vector<std::string_view> kVibrationModules{"PXIe-R572", "PXIe-R573", "PXIe-R574", "PXIe-R594", "PXIe-R595"},
    kFilterModules{"PXIe-R814", "PXIe-R815", "PXIe-R816", "PXIe-R817", "PXIe-R853", "PXIe-R857"},
    kBridgeModules{"PXIe-R845", "PXIe-R846"},
    kDividingModules{"PXIe-R812", "PXIe-R821", "PXIe-R826", "PXIe-R869", "PXIe-R872"};

// A row gives the engine that is expected, not one that is asked for, unless chosen is filled. The
// timebase has rows of its own and is not combined with a sample clock source.
const struct tCase {
  std::vector<std::string_view> models;
  i32 type;
  std::string engine;
  std::vector<tSignal> signals;
  i32 mode = value::finite;
  // Left empty, the choice is the driver's: the filter modules then take te0. With 1 they have to
  // take te1.
  std::optional<u32> chosen = {};  // engine, by the user
} kCases[] = {
    {{"PXIe-R571"}, value::analogOutput, "te0", {start, syncPulse, referenceClock}},
    {{"PXIe-R571"}, value::analogOutput, "te1", {start, syncPulse}, value::continuous, 1},
    {{"PXIe-R573", "PXIe-R574"}, value::analogOutput, "te2", {start, syncPulse, referenceClock}},
    {{"PXIe-R573", "PXIe-R574"}, value::analogOutput, "te3", {start, syncPulse}, value::continuous, 3},
    {{"PXIe-R838"}, value::analogOutput, "ao", {start, pause, clock, slowReferenceClock}},
    {{"PXIe-R838"}, value::analogOutput, "ao", {timebase}},
    {kVibrationModules, value::analogInput, "te0", {start, reference, syncPulse, referenceClock}},
    {kVibrationModules, value::analogInput, "te1", {start, reference, syncPulse}, value::finite, 1},
    {kFilterModules, value::analogInput, "te0", {start, reference, syncPulse, referenceClock}},
    {kFilterModules, value::analogInput, "te1", {start, reference, syncPulse}, value::finite, 1},
    {kFilterModules, value::analogInput, "te0", {start, clock}, value::hardwareTimedSinglePoint},
    {kBridgeModules, value::analogInput, "ai", {start, reference, sharedSyncPulse, referenceClock}},
    {kBridgeModules, value::analogInput, "ai", {start, clock}, value::hardwareTimedSinglePoint},
    {kDividingModules, value::analogInput, "ai", {start, reference, pause, clock, referenceClock}},
    {kDividingModules, value::analogInput, "ai", {timebase}},
};

// Puts the engine in for the question mark: "?/StartTrigger" on te1 becomes
// "/Dev1/te1/StartTrigger". An input without the mark belongs to the module, so "SyncPulse"
// becomes "/Dev1/SyncPulse" whatever the engine.
std::string inputOf(const tSignal& signal, const std::string& engine) {
  return "/Dev1/" + (signal.input[0] == '?' ? engine + signal.input.substr(1) : signal.input);
}

// The model has to be in kModelUses with at least one input type, as neither the search result nor
// the list is checked before use.
i32 getInputType(std::string_view model) {
  return std::ranges::find(kModelUses, model, &tModelUse::model)->inputs.types.front();
}

void setUp(tHostTask& task, const tCase& test, Status& status) {
  if (test.type == value::analogOutput) {
    // Outputs get limits here, while inputs keep the ones they have.
    task.set(outputMinimum, 0.0, status);
    task.set(outputMaximum, 1.0, status);
  }
  task.set(sampleTimingType, value::sampleClock, status);
  task.set(sampleMode, test.mode, status);
  // Single points get a rate of their own; the other modes keep the rate the task has.
  if (test.mode == value::hardwareTimedSinglePoint) task.set(sampleClockRate, 500.0, status);
  if (test.chosen) task.set(timingEngine, *test.chosen, status);
}

// Runs twice on the same task, first as is and then inverted, so the second round also shows that
// a committed task takes up a changed polarity.
void routeSignals(tHostTask& task, const tCase& test, bool isInverted, Status& status) {
  for (const tSignal& signal : test.signals) {
    task.set(signal.source, wide(signal.terminal), status);
    if (signal.type) task.set(signal.type, signal.digital, status);
    if (signal.polarity) task.set(signal.polarity, isInverted ? signal.inverting : signal.asIs, status);
    // An outside timebase does not tell its rate, so the task has to be given one.
    if (signal.source == timebaseSource) task.set(timebaseRate, 9e6, status);
  }
  task->commit(status);
  // Leaves just this function when it fails; the test still goes on to the next step with the same
  // status.
  ASSERT_EQ(describe(status), "0") << isInverted;
  for (const tSignal& signal : test.signals) {
    // Start on PFI0 becomes "not /Dev1/PFI0" when inverted. A sync pulse has no polarity and stays
    // "/Dev1/PXI_Trig5".
    const std::string inversion = isInverted && signal.polarity ? "not " : "";
    EXPECT_EQ(findSources()[inputOf(signal, test.engine)], inversion + "/Dev1/" + signal.terminal);
  }
}

// Sends the signals out one after another through the same terminal. Their own inputs are still
// inverted from the last round, but the exported signal is expected without "not".
void exportSignals(tHostTask& task, const tCase& test, Status& status) {
  for (const tSignal& signal : test.signals) {
    if (!signal.exported) continue;
    task.set(signal.exported, std::vector<Name>{u"PFI7"}, status);
    task->commit(status);
    EXPECT_EQ(findSources()["/Dev1/PFI7"], inputOf(signal, test.engine));
    // Has to take away the routes of the inputs too, not just the exported one.
    task->uncommit(status);
    EXPECT_TRUE(findSources().empty()) << signal.input;
    // An empty list frees PFI7 for the next signal; otherwise two signals would claim it.
    task.set(signal.exported, std::vector<Name>(), status);
  }
  EXPECT_EQ(describe(status), "0");
}
}  // namespace

TEST(Routes, ArriveAndGo) {
  for (const tCase& test : kCases) {
    for (const std::string_view model : test.models) {
      // Model and engine can be the same in two rows, so the last signal is added to tell them
      // apart.
      SCOPED_TRACE(std::string(model) + " " + test.engine + " " + test.signals.back().input);
      const tPlugged module(model);
      const bool isOutput = test.type == value::analogOutput;
      {
        Status status;
        tHostTask task(isOutput ? u"Dev1/ao0" : u"Dev1/ai0", test.type, status,
                       isOutput ? value::voltage : getInputType(model));
        setUp(task, test, status);
        for (const bool isInverted : {false, true}) routeSignals(task, test, isInverted, status);
        exportSignals(task, test, status);
        // exportSignals may end uncommitted, so the task gets its routes back here. Otherwise its
        // destruction would have nothing to clear.
        task->commit(status);
      }
      EXPECT_TRUE(findSources().empty());  // the destroyed task leaves none, either
    }
  }
}

TEST(Routes, LeadFromTheClockMasterToTheOthers) {
  using tSources = std::map<std::string, std::string>;
  const struct {
    std::string_view first, second;
    // From each input to its source. With the R812 and the R869 the second module leads and gives
    // its sample clock; in the other pairs the first one leads and gives its sync pulse.
    tSources shared;
  } cases[] = {
      {"PXIe-R572",
       "PXIe-R594",
       {{"/Dev2/te0/StartTrigger", "/Dev1/te1/StartTrigger"}, {"/Dev2/te0/SyncPulse", "/Dev1/te1/SyncPulse"}}},
      {"PXIe-R853",
       "PXIe-R814",
       {{"/Dev2/te0/StartTrigger", "/Dev1/te1/StartTrigger"}, {"/Dev2/te0/SyncPulse", "/Dev1/te1/SyncPulse"}}},
      {"PXIe-R812",
       "PXIe-R594",
       {{"/Dev1/ai/StartTrigger", "/Dev2/te2/StartTrigger"}, {"/Dev1/ai/SampleClock", "/Dev2/te2/SampleClock"}}},
      {"PXIe-R869",
       "PXIe-R815",
       {{"/Dev1/ai/StartTrigger", "/Dev2/te3/StartTrigger"}, {"/Dev1/ai/SampleClock", "/Dev2/te3/SampleClock"}}},
      {"PXIe-R845",
       "PXIe-R846",
       {{"/Dev2/ai/StartTrigger", "/Dev1/ai/StartTrigger"}, {"/Dev2/SyncPulse", "/Dev1/SyncPulse"}}},
  };
  for (const auto& [first, second, shared] : cases) {
    SCOPED_TRACE(std::string(first) + " and " + std::string(second));
    const tPlugged one(first), other(second, u"Dev2");
    Status status;
    tHostTask task(u"Dev1/ai0, Dev2/ai0", value::analogInput, status, getInputType(first));
    task.set(sampleTimingType, value::sampleClock, status);
    task->commit(status);
    EXPECT_EQ(describe(status), "0");
    tSources found = findSources();
    // Five characters are "/Dev1" or "/Dev2", so equal beginnings mean a route within one module.
    // Sources that do not start with a slash go as well. What stays leads from one module to the
    // other.
    std::erase_if(found, [](const auto& route) {  // of one module
      return !route.second.starts_with('/') || route.second.substr(0, 5) == route.first.substr(0, 5);
    });
    EXPECT_EQ(found, shared);
  }
}
