/*
 * Passes each life-cycle step, control action and unwinding through step(), which runs the work
 * and then gives the step's code and the resulting status to the tracker. A step that meets a
 * fatal status is neither run nor reported. unwind() starts from the state that the tracker holds.
 */
#include "qxmior/supervisors/supervisor.h"

namespace nOSTRA100 {
void tSupervisor::step(u32 code, Status& status, const auto& work) {
  if (status.isFatal()) return;
  work();
  tracker.leaveTransition(code, status);
}

void tSupervisor::initialize(const iPrimitiveSettings* settings, iRuntimeEnvironment& environment, Status& status) {
  // Marked before onInitialize() runs, so a derived class can still change the set there.
  for (const u32 action : {action::commit, action::start, action::stop, action::uncommit}) {
    tracker.setSupported(action, true, status);
  }
  step(transition::initialize, status, [&] {
    onInitialize(environment, status);
    setSettings(settings, status);
  });
}
void tSupervisor::resolvePeers(iPrimitiveSupervisorLookup& lookup, Status& status) {
  step(transition::resolvePeers, status, [&] { onResolvePeers(lookup, status); });
}
void tSupervisor::acquireResources(Status& status) {
  step(transition::acquireResources, status, [&] { onAcquireResources(status); });
}
void tSupervisor::program(Status& status) {
  step(transition::program, status, [&] { onProgram(status); });
}
void tSupervisor::unprogram(Status& status) {
  step(transition::unprogram, status, [&] { onUnprogram(status); });
}
void tSupervisor::releaseResources(Status& status) {
  step(transition::releaseResources, status, [&] { onReleaseResources(status); });
}
void tSupervisor::unresolvePeers(Status& status) {
  step(transition::unresolvePeers, status, [&] { onUnresolvePeers(status); });
}
void tSupervisor::control(u32 action, Block*, Block*, Status& status) {
  step(action, status, [&] {
    // This return leaves only the lambda, so step() still reports the refused action and its error
    // to the tracker.
    if (!tracker.isSupported(action)) return raise(status, {refusal});
    onControl(action, status);
  });
}

void tSupervisor::unwind(Status& status) {
  step(transition::unwind, status, [&] {
    const auto takeBack = [&](u32 action) {  // whatever became of the one before
      if (!tracker.isSupported(action)) return;
      withOwnStatus(status, [&](Status& own) { control(action, nullptr, nullptr, own); });
    };
    // The state is read once and the cases fall through: running leads to stop, timingStop and
    // uncommit, stopped to the last two. timingStop is passed over unless a derived class marks it
    // supported, as initialize() does not.
    switch (tracker.getState()) {
      case supervisorState::running:
        takeBack(action::stop);
        [[fallthrough]];
      case supervisorState::stopped:
        takeBack(action::timingStop);
        [[fallthrough]];
      case supervisorState::committed:
        takeBack(action::uncommit);
    }
  });
}
}  // namespace nOSTRA100
