#pragma once
// Updates in the background, without a user.
#include "foundation/thread.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
class tDeviceFirmwareManager;

class tAutoUpdateFirmwareThread : private iThread {
 public:
  explicit tAutoUpdateFirmwareThread(tDeviceFirmwareManager& manager) : manager(&manager) {}
  tAutoUpdateFirmwareThread(const nOSTRALP100::tDeviceCaps& caps, const Guid& device) : caps(&caps), device(device) {}
  ~tAutoUpdateFirmwareThread() override { thread.join(); }
  void start(Status& status) { thread.start(*this, status); }

 private:
  void run() override;

  tDeviceFirmwareManager* const manager = nullptr;  // without one the thread makes its own
  const nOSTRALP100::tDeviceCaps* const caps = nullptr;
  const Guid device;
  nQXAPAL000::tThreadController thread;
};

// For a module that was just plugged in and is in its update mode. Removing waits for the update.
void addAutoUpdateThread(const nOSTRALP100::tDeviceCaps& caps, const Guid& device, Status& status);
void removeAutoUpdateThread(const Guid& device);
}  // namespace nOSTRA100
