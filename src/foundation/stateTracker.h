#pragma once
// How far a supervisor has come through its life cycle.
#include "platform/qxmdbgu/status.h"

namespace nQXMRTB100 {
class tSupStateTracker {
 public:
  void setSupported(u32 action, bool isSupported, Status& status);  // a control action of namespace action
  bool isSupported(u32 action) const;
  // After a step of namespace transition or a control action. A forward step that failed leaves the state, a backward
  // step sets it even then.
  void leaveTransition(u32 step, const Status& status);
  u32 getState() const { return state; }  // of namespace supervisorState

 private:
  u32 state = 0;
  u32 actions = 0;  // a bit for each supported one
};
}  // namespace nQXMRTB100
