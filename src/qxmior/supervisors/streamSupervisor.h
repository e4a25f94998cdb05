#pragma once
// What supervisors share that move samples themselves, through the registers of the timing chip.
#include "platform/qxtolk3ru/mappedIO.h"
#include "qxmior/supervisors/supervisor.h"

namespace nOSTRA100 {
class tStreamSupervisor : public tSupervisor {
 public:
  void abort(Status& status) override {
    if (status.isNotFatal()) aborted = true;
  }

 protected:
  using tSupervisor::tSupervisor;
  void onInitialize(iRuntimeEnvironment& environment, Status& status) override;
  void onResolvePeers(iPrimitiveSupervisorLookup& lookup, Status& status) override;
  void onAcquireResources(Status& status) override;
  void onReleaseResources(Status& status) override;
  void onUnresolvePeers(Status&) override { mappedIO = nullptr; }
  void onControl(u32 action, Status& status) override;

  u32 mappedIOPeerID = kNoPrimitive, noSoftwareAction = 0;  // from the settings
  nQXTOLK3R100::iMappedIOSupervisor* mappedIO = nullptr;
  std::atomic<bool> aborted = false;  // set from any thread, until the next commit

 private:
  using iSoftwareActions = nQXMRL110::iSoftwareActionStreamWritable;
  void tellHost(Status& status, const auto& call) const;
  iSoftwareActions* softwareActions = nullptr;
};
}  // namespace nOSTRA100
