// A task from its settings to a running measurement and back.
#include "experts.h"

namespace {
// The supervisor of the test device brackets what the runtime does with it.
const std::string kVerify = "Dev1 update, Dev1 prepare, Dev1 settle",
                  kBringUp =
                      "Dev1 initialize, Dev1 resolve, "
                      "Dev1 acquire, Dev1 program, Dev1 1",
                  kBringDown = "Dev1 4, Dev1 unwind, Dev1 unprogram, Dev1 release, Dev1 unresolve, Dev1 destroy";
}  // namespace

TEST_F(tTasks, EachStepDoesWhatIsMissing) {
  tTask& task = create(u"Dev1/ai0");
  EXPECT_EQ(takeJournal(), "Dev1 initialize, Dev1/ai0 create, Dev1/ai0 parent");
  EXPECT_EQ(stateOf(task), 1u);
  task.verify(status);
  EXPECT_EQ(takeJournal(), kVerify);
  EXPECT_EQ(stateOf(task), 2u);
  task.commit(status);
  EXPECT_EQ(takeJournal(), kBringUp);
  EXPECT_EQ(stateOf(task), 3u);
  task.verify(status), task.commit(status);
  EXPECT_EQ(takeJournal(), "");
  task.start(status), task.start(status), task.commit(status);
  EXPECT_EQ(takeJournal(), "Dev1 2");
  EXPECT_EQ(stateOf(task), 4u);

  task.uncommit(status), task.stop(status), task.uncommit(status);
  EXPECT_EQ(takeJournal(), "Dev1 3, " + kBringDown);
  EXPECT_EQ(stateOf(task), 2u);
  task.start(status);
  EXPECT_EQ(takeJournal(), kBringUp + ", Dev1 2");
}

TEST_F(tTasks, ChangeTakesEffectAtTheNextCommit) {
  tTask& task = create(u"Dev1/ai0");
  task.start(status);
  AttributeList list;
  getTimingAttributePtrList(task, {}, attribute::sampleMode, list, status);
  auto& mode = dynamic_cast<tAttribute<i32>&>(*list[0]);
  mode.setValueAndCommit(kUser, value::continuous, status);
  EXPECT_EQ(takeCode(), code::attributeLocked);  // while it runs
  setAttributeStateNotVerified(task, status);
  takeJournal();
  task.commit(status);
  EXPECT_EQ(takeJournal(), "");
  task.stop(status);
  setTiming(task, attribute::sampleMode, value::continuous);
  takeJournal();
  task.commit(status);
  EXPECT_EQ(takeJournal(), kBringDown + ", " + kVerify + ", " + kBringUp);
}

TEST_F(tTasks, FailedStepIsTakenBack) {
  const struct {
    std::string failing, journal;
    u32 state;
  } cases[]{
      {"Dev1 prepare", "Dev1 update, Dev1 prepare", 1},
      {"Dev1 acquire",
       kVerify + ", Dev1 initialize, Dev1 resolve, Dev1 acquire, Dev1 release, Dev1 unresolve, "
                 "Dev1 destroy",
       2},
      {"Dev1 1", kVerify + ", " + kBringUp + ", " + kBringDown, 2},
      {"Dev1 2", kVerify + ", " + kBringUp + ", Dev1 2, Dev1 3", 3},
  };
  for (const auto& [failing, journal, state] : cases) {
    SCOPED_TRACE(failing);
    tTask& task = create(u"Dev1/ai0");
    takeJournal();
    tRecorder::failing = failing;
    task.start(status);
    EXPECT_EQ(takeCode(), -1);
    EXPECT_EQ(takeJournal(), journal);
    EXPECT_EQ(stateOf(task), state);
    tRecorder::failing.clear();
    task.start(status);  // nothing of the failure is left
    EXPECT_EQ(stateOf(task), 4u);
    destroy(&task);
  }
}

TEST_F(tTasks, BackwardStepsGoToTheEnd) {
  for (const std::string failing : {"Dev1 3", "Dev1 4", "Dev1 unprogram", "Dev1 release"}) {
    SCOPED_TRACE(failing);
    tTask& task = create(u"Dev1/ai0");
    task.start(status);
    takeJournal();
    tRecorder::failing = failing;
    Status errored;
    errored.mergeCode(-7);
    task.uncommit(errored);
    EXPECT_EQ(errored.code, -7);
    EXPECT_EQ(takeJournal(), "Dev1 3, " + kBringDown);
    EXPECT_EQ(stateOf(task), 2u);
    tRecorder::failing.clear();
    task.start(status);
    destroy(&task);
  }
}

TEST_F(tTasks, DestroyedInAnyState) {
  using tStep = void (tTask::*)(Status&);
  const std::pair<tStep, std::string> cases[]{
      {&tTask::verify, ""}, {&tTask::commit, kBringDown + ", "}, {&tTask::start, "Dev1 3, " + kBringDown + ", "}};
  for (const auto& [step, journal] : cases) {
    tTask& task = create(u"Dev1/ai0");
    (task.*step)(status);
    takeJournal();
    destroy(&task);
    EXPECT_EQ(takeJournal(), journal + "Dev1 gone");
  }
  MAPIDestroyTask(nullptr, nullptr, status);
}

TEST_F(tTasks, OutlivesItsModule) {
  modules[0]->bench.terminals[u"ai0"] = {3};
  tTask& task = create(u"Dev1/ai0");
  setTiming(task, attribute::sampleMode, value::continuous);
  task.start(status);
  modules::unplug(modules[0]->getGUID());
  EXPECT_TRUE(read(task, 5).empty());
  EXPECT_EQ(takeCode(), code::notFound);
  task.stop(status);
  EXPECT_EQ(status.code, 0);

  modules::plugIn(modules[0]);
  EXPECT_NEAR(read(task, 5)[0], 3, 0.001);  // committed anew
  modules::unplug(modules[0]->getGUID());
  destroy(&task);
  EXPECT_EQ(status.code, 0);
  modules::plugIn(modules[0]);
  read(create(u"Dev1/ai1"), 5);  // the module has forgotten the channels of the other task
}

TEST_F(tTasks, CalibrationStepRunsBeforeEveryCommit) {
  struct tStep : nQXMAS100::iCalibrationStep {
    bool changesSettings = true;
    void runCalibrationStep(nQXMAS100::iTask& task, Status& status) override {
      note("step", status);
      if (changesSettings) interfaceOf<nQXMAS100::iAttributeStateFacade>(task, status)->setNotVerified(status);
    }
  } step;
  tTask& task = create(u"Dev1/ai0");
  auto* facade = interfaceOf<iTaskFacade>(task, status);
  facade->addCalibrationStep(&step, status);
  takeJournal();
  task.commit(status);
  EXPECT_EQ(takeJournal(), kVerify + ", step, " + kVerify + ", " + kBringUp);
  task.uncommit(status);
  step.changesSettings = false;
  takeJournal();
  task.commit(status);
  EXPECT_EQ(takeJournal(), "step, " + kBringUp);
  facade->removeCalibrationStep(&step, status);
}
