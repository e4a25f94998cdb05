#pragma once
// The runtime of one task, and the settings records that its experts put there.
#include "platform/qxmru2u/routing.h"
#include "platform/qxvdxfu/synchronization.h"

namespace nQXMSAI100 {
class tRuntimeStore : public virtual nQXMEL200::iTaskFacade, public virtual nQXMRU220::iPrimitiveSettingsManager {
 public:
  tRuntimeStore(const Wide& host, Status&);

  u32 isRemote(Status&) override { return !host.empty(); }
  Wide& getHostName(Wide& out, Status&) override { return out = host; }
  u32 reservePrimitiveID(Status& status) override { return runtime->reservePrimitiveID(status); }
  void releasePrimitiveID(u32 id, Status& status) override;
  void addPrimitive(const Record&, std::string_view supervisorClass, const Env&, Status&) override;
  void removePrimitive(u32 id, const Env&, Status&) override;
  void updatePrimitive(const Record&, const Env&, u32 changed, Status&) override;
  void control(const Op& operation, Block* in, Block* out, Status& status) override {
    runtime->control(operation, in, out, status);
  }
  u32 isRuntimeReady(Status&) override { return isReady; }
  u32 isLocked(Status&) override { return isRunning; }
  void addCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override;
  void removeCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override;

  // For the task
  void runCalibrationSteps(nQXMAS100::iTask&, Status&);  // each once
  void bringUp(Status&);                                 // all supervisors, with the records as they are now; or none
  void bringDown(Status&);
  bool isDeviceLost() const;  // unplugged since it was brought up, though perhaps plugged in again
  nQXMRL110::iRuntime& getRuntime() { return *runtime; }
  bool isReady = false, isRunning = false;

 protected:
  const Wide host;

 private:
  struct tDestroyRuntime {
    void operator()(nQXMRL110::iRuntime*) const;
  };
  std::unique_ptr<nQXMRL110::iRuntime, tDestroyRuntime> runtime;
  std::unique_ptr<nQXMRL100::iRuntimeSpecificationChangeList> changes;  // not in the runtime yet
  std::vector<nQXMAS100::iCalibrationStep*> steps;
};
}  // namespace nQXMSAI100
