#pragma once
// The life cycle that supervisors share. Each step is reported to the state tracker, so that an interrupted supervisor
// can be brought back to rest; a supervisor adds its own work.
#include "foundation/stateTracker.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/supervisor.h"
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
using nQXMRL100::iPrimitiveSettings, nQXMRL100::iPrimitiveSupervisorLookup, nQXMRL100::iRuntimeEnvironment;

class tSupervisor : public virtual nQXMRL100::iPrimitiveSupervisor {
 public:
  void initialize(const iPrimitiveSettings* settings, iRuntimeEnvironment& environment, Status& status) override;
  void resolvePeers(iPrimitiveSupervisorLookup& lookup, Status& status) override;
  void acquireResources(Status& status) override;
  void program(Status& status) override;
  void unprogram(Status& status) override;
  void releaseResources(Status& status) override;
  void unresolvePeers(Status& status) override;
  void control(u32 action, Block*, Block*, Status& status) override;  // commit, start, stop and uncommit
  void abort(Status&) override {}
  void unwind(Status& status) override;

 protected:
  explicit tSupervisor(i32 refusal = code::notSupported) : refusal(refusal) {}

  // The work of each step; never called with an errored status.
  virtual void onInitialize(iRuntimeEnvironment&, Status&) {}  // the settings follow
  virtual void onResolvePeers(iPrimitiveSupervisorLookup&, Status&) {}
  virtual void onAcquireResources(Status&) {}
  virtual void onProgram(Status&) {}
  virtual void onUnprogram(Status&) {}
  virtual void onReleaseResources(Status&) {}
  virtual void onUnresolvePeers(Status&) {}
  virtual void onControl(u32 action, Status& status) = 0;

  nQXMRTB100::tSupStateTracker tracker;

 private:
  void step(u32 code, Status& status, const auto& work);
  const i32 refusal;  // the code for any other action
};

template <class Settings>
bool copySettings(const iPrimitiveSettings* given, Settings& own, Status& status) {  // false on an error
  const auto* record = dynamic_cast<const Settings*>(given);
  if (!record) raise(status, {code::wrongClass});
  if (status.isFatal()) return false;
  own = *record;
  return true;
}

template <class T>
T* findPeer(iPrimitiveSupervisorLookup& lookup, u32 primitiveID, Status& status) {  // never null without an error
  auto* peer = primitiveID == kNoPrimitive ? nullptr : lookup.find(primitiveID, status);
  if (!peer) raise(status, {code::internalInconsistency});
  auto* wanted = dynamic_cast<T*>(peer);
  if (!wanted) raise(status, {code::wrongClass});
  return wanted;
}
}  // namespace nOSTRA100
