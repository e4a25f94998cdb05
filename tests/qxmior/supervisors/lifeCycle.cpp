// Supervisors on their way up and down, and back from any step.
#include "qxmior/settings/device.h"
#include "qxmior/settings/input.h"
#include "qxmior/settings/output.h"
#include "qxmior/supervisors/supervisor.h"
#include "stage.h"

namespace {
// Notes the actions that get as far as onControl, so the tests can compare what unwind does with
// the state the tracker ends in.
struct tRecorder : nOSTRA100::tSupervisor {
  std::vector<u32> actions;
  u32 failing = 0;
  // Read in onInitialize, so it has to be set before the supervisor is brought up.
  bool hasTiming = false;

  void setSettings(const nQXMRL100::iPrimitiveSettings*, Status&) override {}
  void onInitialize(nQXMRL100::iRuntimeEnvironment&, Status& status) override {
    tracker.setSupported(action::timingStart, hasTiming, status);
    tracker.setSupported(action::timingStop, hasTiming, status);
  }
  void onControl(u32 action, Status& status) override {
    actions.push_back(action);
    // The error is the negated action, which tells later which step failed: -2 for start, -3 for
    // stop. The action is noted first, so a failed one is in the list too.
    if (action == failing) status.mergeCode(-static_cast<i32>(action));
  }
  u32 getState() const { return tracker.getState(); }
};

// The actions that lead to a state, and those that unwind should take from there.
struct tCase {
  std::vector<u32> before, unwound;
  bool hasTiming = false;
};
}  // namespace

TEST(SupervisorLifeCycle, UnwindsFromEveryState) {
  using namespace action;
  // Unwinding mirrors what still stands: after commit, timingStart, start it is stop, timingStop,
  // uncommit, and a step already taken back isn't repeated. The cases with timing set the flag, as
  // those actions are refused without it.
  const tCase cases[]{
      {{}, {}},
      {{commit}, {uncommit}},
      {{commit, start}, {stop, uncommit}},
      {{commit, start, stop}, {uncommit}},
      {{commit, start, stop, uncommit}, {}},
      {{commit, timingStart}, {timingStop, uncommit}, true},
      {{commit, timingStart, start}, {stop, timingStop, uncommit}, true},
      {{commit, timingStart, start, stop}, {timingStop, uncommit}, true},
  };
  for (const auto& [before, unwound, hasTiming] : cases) {
    SCOPED_TRACE(testing::PrintToString(before));
    tStage stage;
    tRecorder supervisor;
    supervisor.hasTiming = hasTiming;
    // The recorder ignores its settings, so any record will do.
    ASSERT_EQ(stage.bringUp(supervisor, nQXTOLK3R100::tMappedIOSettings()), 0);
    for (const u32 action : before) EXPECT_EQ(control(supervisor, action), 0);
    // Drops the actions of the way up, leaving just those of unwind.
    supervisor.actions.clear();
    Status status;
    supervisor.unwind(status);
    EXPECT_EQ(supervisor.actions, unwound);
    // Unwinding ends at programmed; taking the programming back is a separate step.
    EXPECT_EQ(supervisor.getState(), supervisorState::programmed);
  }
}

TEST(SupervisorLifeCycle, UnwindsOnAfterAFailure) {
  tStage stage;
  tRecorder supervisor;
  Status status;
  // Nothing has been brought up yet, so there is nothing to undo and the state stays as it was.
  supervisor.unwind(status);
  EXPECT_EQ(supervisor.getState(), supervisorState::constructed);

  stage.bringUp(supervisor, nQXTOLK3R100::tMappedIOSettings());
  supervisor.failing = action::start;
  control(supervisor, action::commit);
  EXPECT_EQ(control(supervisor, action::start), -2);
  // A failed start falls back to committed, from where it can be tried again.
  EXPECT_EQ(supervisor.getState(), supervisorState::committed);
  // Replaces the failure of start, so the next start succeeds and the stop inside unwind fails
  // instead.
  supervisor.failing = action::stop;
  control(supervisor, action::start);
  supervisor.actions.clear();
  supervisor.unwind(status);
  EXPECT_EQ(status.code, -3);
  // The failed stop doesn't keep uncommit from running. The state still gets down to programmed,
  // and the error of the stop is what remains in the status.
  EXPECT_EQ(supervisor.actions, (std::vector{action::stop, action::uncommit}));
  EXPECT_EQ(supervisor.getState(), supervisorState::programmed);
}

TEST(SupervisorLifeCycle, DoesNothingOnAnErroredStatus) {
  tStage stage;
  tRecorder supervisor;
  stage.bringUp(supervisor, nQXTOLK3R100::tMappedIOSettings());
  Status status;
  status.code = -1;
  // With an error already in the status, neither this nor the uncommit below may move the state or
  // reach onControl.
  supervisor.unprogram(status);
  EXPECT_EQ(control(supervisor, action::uncommit, -1), -1);
  EXPECT_EQ(supervisor.getState(), supervisorState::programmed);
  EXPECT_TRUE(supervisor.actions.empty());
  // The flag for timing was never set here, so the tracker refuses the action.
  EXPECT_EQ(control(supervisor, action::timingStart), code::notSupported);
}

TEST(SupervisorLifeCycle, RefusesAStepWithoutTheOneBefore) {
  // Goes no further than initialize and then tries the given step. Initialization itself has to
  // succeed, or the refusal would prove nothing; only internalInconsistency counts as one.
  const auto refuses = [](std::string_view type, const nQXMRL100::iPrimitiveSettings& record, auto&& step) {
    Status status;
    tStage stage;
    const auto supervisor = createAs<nQXMRL100::iPrimitiveSupervisor>(type, status);
    supervisor->initialize(&record, stage, status);
    EXPECT_EQ(status.code, 0);
    step(*supervisor, status);
    return status.code == code::internalInconsistency;
  };
  const auto program = [](auto& supervisor, Status& status) { supervisor.program(status); };
  const auto commit = [](auto& supervisor, Status& status) {
    supervisor.control(action::commit, nullptr, nullptr, status);
  };
  using namespace nOSTRA100;
  EXPECT_TRUE(refuses("nOSTRA100::tInputUserImmediateTransferSupervisor", tInputImmediateTransferSettings(), program));
  EXPECT_TRUE(refuses("nOSTRA100::tTOLK3AOMemoryMappedSupervisor", tAORefactorMemoryMappedSettings(), program));
  // This one skips programming too, and must refuse to commit.
  EXPECT_TRUE(refuses("nOSTRA100::tCounterTaskSupervisor", tCounterTaskSettings(), commit));
}
