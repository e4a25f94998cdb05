/*
 * Opens a session for a supervisor on the device's host and reads a scaled count through it.
 * initialize() has to come first, since it stores the host, GUID and capability entry that the
 * later calls use; createRuntime() then opens and programs the session.
 */
#include "qxmior/supervisors/tcxoRuntimeManager.h"

#include "platform/names.h"
#include "qxmior/settings/device.h"
#include "qxmiorlp/deviceCaps.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
void tResamplingDSA_TCXORuntimeManager::initialize(nQXMRL120::tDriverProxy& channel, Status& status) {
  device = channel.getDeviceGUID(status);
  host = channel.getHostname(status);
  const auto [productID] = send<u32>(channel, kDriverCmdGetProductID, status);
  caps = nOSTRALP100::tCapsList::findCapsByProductID(productID, status);
}

void tResamplingDSA_TCXORuntimeManager::createRuntime(Status& status) {
  tResamplingDSA_TCXOSettings settings;
  settings.identifier = {device, componentID::timebaseCalibration, 0};
  session.open(host, settings, "nOSTRA100::tResamplingDSA_TCXOSupervisor", eEnvironment::deviceSide, status);
  session.program(status);
}

f64 tResamplingDSA_TCXORuntimeManager::readScaledCount(Status& status) {
  const auto [count] = session.call<u32>(kRuntimeMsgReadTCXOCount, status);
  // Without a capability entry, or with one that has no dsa part, the result is 0 too, and no
  // error is raised here.
  return status.isNotFatal() && caps && caps->dsa ? count * caps->dsa->countScale : 0;
}

void tResamplingDSA_TCXORuntimeManager::finalize(Status& status) { session.close(status); }
}  // namespace nOSTRA100
