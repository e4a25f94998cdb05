#pragma once
// Compares the clock of a delta-sigma module with its temperature-compensated crystal, outside of any task.
#include "foundation/runtimeSession.h"
#include "platform/qxmxdfu/driverProxy.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
class tResamplingDSA_TCXORuntimeManager {
 public:
  void initialize(nQXMRL120::tDriverProxy& channel, Status& status);
  void createRuntime(Status& status);   // takes the place of an earlier one
  f64 readScaledCount(Status& status);  // clock / crystal frequency, as often as wanted; 0 on an error
  void finalize(Status& status);        // on an errored status, too

 private:
  Guid device;
  std::string host;
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  RuntimeSession session;
};
}  // namespace nOSTRA100
