#pragma once
// The status light of smart accessories.
#include "foundation/runtimeSession.h"
#include "platform/qxmxdfu/services.h"

namespace nOSTRA100 {
class tBaseLEDController : public virtual nQXDCL100::iDeviceClient, public virtual nQXDCL100::iLEDController {
 public:
  void initializeLEDController(const nQXMRL120::tDriverProxy& driver, Status& status);  // of the module that carries it

  void initialize(Status& status) override;
  void activate(Status& status) override;
  Object* getInterface(const Class& type, Status&) override;
  void getLEDStates(std::vector<nQXDCL100::tLEDStateRequest>& states, Status& status) override;
  void setLEDStates(const std::vector<nQXDCL100::tLEDStateRequest>& states, Status& status) override;

 private:
  void connect(Status& status);
  Guid module;
  std::string host;
  nQXMRL100::tEnvironmentID environment{eEnvironment::deviceSide};
  RuntimeSession session;
};
}  // namespace nOSTRA100
