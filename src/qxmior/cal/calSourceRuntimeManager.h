#pragma once
// A module's own calibration source: a pulse-width modulator whose duty cycle sets the voltage.
#include "foundation/runtimeSession.h"

namespace nOSTRA100 {
class tCalSourceRuntimeManager {
 public:
  tCalSourceRuntimeManager(const Guid& device, std::string_view host) : device(device), host(host) {}

  void openRuntime(u32 instance, Status& status);  // of the module's sources; an open one is closed first
  void closeRuntime(Status& status);               // does nothing on an errored status
  bool isOpen() const { return session.isOpen(); }
  void writeOutputValue(u32 ticks, Status& status);  // high and low time, 16 bits each
  void setOutputEnabled(bool isEnabled, Status& status);

 private:
  const Guid device;
  const std::string host;
  RuntimeSession session;
};

struct iCalSourceManagerBroker : virtual Object {
  QXORB_EXPORTS
  virtual tCalSourceRuntimeManager* createCalSourceManager(Status& status) = 0;  // stays the broker's
  virtual void destroyCalSourceManager(tCalSourceRuntimeManager* manager, Status& status) = 0;
};
}  // namespace nOSTRA100
