#pragma once
// An update that the user asks for. It runs on a thread of its own, and the manager tells how it goes.
#include "foundation/thread.h"
#include "qxmior/firmware/deviceFirmwareManager.h"

namespace nOSTRA100 {
class tFirmwareAction : public virtual nQXDCL100::iFirmwareAction, private iThread {
 public:
  explicit tFirmwareAction(tDeviceFirmwareManager* manager = nullptr) : manager(manager) {}
  ~tFirmwareAction() override { thread.join(); }

  void unsupported0(Status& status) override { refuseOperation(status); }
  void startUpdate(const u32& force, const Wide& version, Status& status) override;
  void unsupported2(Status& status) override { refuseOperation(status); }

 private:
  friend class tDeviceFirmwareManager;
  struct tRefusal {
    i32 state = 0, reason = 0;  // no reason: may go on
  };
  void refuseOperation(Status& status);
  tRefusal checkVersion(bool isForced, const Wide& version, Status& status);
  void run() override;

  tDeviceFirmwareManager* const manager;
  Wide wanted;
  std::atomic<bool> isStarted = false;
  bool isFinished = false;  // guarded by the manager's state lock, which the thread does not need any more
  nQXAPAL000::tThreadController thread;
};
}  // namespace nOSTRA100
