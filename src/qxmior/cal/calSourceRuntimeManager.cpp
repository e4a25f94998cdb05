#include "qxmior/cal/calSourceRuntimeManager.h"

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/settings/device.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
void tCalSourceRuntimeManager::openRuntime(u32 instance, Status& status) {
  if (status.isFatal()) return;
  tCalSourceSettings settings;
  settings.identifier = {device, componentID::calibrationSource, instance};
  nQXORB100::guarded(status.code, [&] {
    session.open(host, settings, "nOSTRA100::tCalSourceSupervisor", eEnvironment::deviceSide, status);
    session.program(status);
  });
  if (status.isFatal()) session.close(status);  // else it would count as open
}
void tCalSourceRuntimeManager::closeRuntime(Status& status) {
  if (status.isNotFatal()) session.close(status);
}
void tCalSourceRuntimeManager::writeOutputValue(u32 ticks, Status& status) {
  session.call<>(kRuntimeMsgWriteSourceOutput, status, ticks);
}
void tCalSourceRuntimeManager::setOutputEnabled(bool isEnabled, Status& status) {
  session.call<>(kRuntimeMsgEnableSourceOutput, status, u32{isEnabled});
}

QXORB_EXPORTS_OF(iCalSourceManagerBroker)
static const auto registration = registeredAbstract<iCalSourceManagerBroker>("nQXMIOR::iCalSourceManagerBroker");
}  // namespace nOSTRA100
