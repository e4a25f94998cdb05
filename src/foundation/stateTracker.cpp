/*
 * Keeps two facts about a supervisor: which control actions it supports, as bits, and the state it
 * has reached. Each reported step moves the state, and the bits decide where stop and timingStop
 * fall back to. Support must therefore be recorded before those steps are reported.
 */
#include "foundation/stateTracker.h"

#include <algorithm>

#include "platform/names.h"

namespace nQXMRTB100 {
namespace {
// An action outside these six has no bit, so setSupported changes nothing for it and isSupported
// answers false.
constexpr u32 bitOf(u32 action) {
  switch (action) {
    case action::commit:
      return 1 << 0;
    case action::timingStart:
      return 1 << 1;
    case action::start:
      return 1 << 2;
    case action::stop:
      return 1 << 3;
    case action::timingStop:
      return 1 << 4;
    case action::uncommit:
      return 1 << 5;
    default:
      return 0;
  }
}
}  // namespace

void tSupStateTracker::setSupported(u32 action, bool isSupported, Status& status) {
  if (status.isFatal()) return;
  actions = isSupported ? actions | bitOf(action) : actions & ~bitOf(action);
}

bool tSupStateTracker::isSupported(u32 action) const { return (actions & bitOf(action)) != 0; }

void tSupStateTracker::leaveTransition(u32 step, const Status& status) {
  const auto forward = [&](u32 reached) {
    if (status.isNotFatal()) state = reached;
  };
  // One half of a pair is enough: a supervisor with uncommit alone still idles in committed. With
  // commit but no timing, stop leads straight to committed; with timing it leads to stopped, and
  // timingStop then leads to committed.
  const bool hasCommit = isSupported(action::commit) || isSupported(action::uncommit);
  const bool hasTiming = isSupported(action::timingStart) || isSupported(action::timingStop);
  const u32 idle = hasCommit ? supervisorState::committed : supervisorState::programmed;
  switch (step) {
    case transition::initialize:
      return forward(supervisorState::initialized);
    case transition::resolvePeers:
      return forward(supervisorState::peersResolved);
    case transition::acquireResources:
      return forward(supervisorState::resourcesAcquired);
    case transition::program:
      return forward(supervisorState::programmed);
    case action::commit:
      return forward(supervisorState::committed);
    case action::timingStart:
      return forward(supervisorState::stopped);
    case action::start:
      return forward(supervisorState::running);
    case action::stop:
      state = hasTiming ? supervisorState::stopped : idle;
      break;
    case action::timingStop:
      state = idle;
      break;
    case action::uncommit:
      state = supervisorState::programmed;
      break;
    case transition::unprogram:
      state = supervisorState::resourcesAcquired;
      break;
    case transition::releaseResources:
      state = supervisorState::peersResolved;
      break;
    case transition::unresolvePeers:
      state = supervisorState::initialized;
      break;
    // Unwinding only lowers the state: one above programmed drops to it, one below stays. This
    // relies on the states being numbered in the order of the life cycle.
    case transition::unwind:
      state = std::min(state, supervisorState::programmed);
      break;
  }
}
}  // namespace nQXMRTB100
