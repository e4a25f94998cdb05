#include "platform/qxmxdfu/deviceEntry.h"

#include "platform/qxmdbgu/create.h"

namespace nQXMRL120 {
tDeviceHost::tDeviceHost(const Guid& device, Status& status) {
  if (status.isFatal()) return;
  nQXORB100::guarded(status.code, [&] {
    const auto module = modules::find(device);
    proxy = std::make_unique<tDriverProxy>(device, module ? module->getHostname() : std::string(), status);
    finalizer = createAs<iDriverFinalizer>("nOSTRA100::tDriverFinalizer", status);  // there may be no memory at the end
  });
  if (status.isFatal()) {
    proxy.reset();
    return;
  }
  withOwnStatus(status, [&](Status& own) {  // a device that cannot be initialized still gets its client
    if (const auto initializer = createAs<nQXMRL100::iDriverInitializer>("nOSTRA100::tDriverInitializer", own)) {
      initializer->initializeDevice(*proxy, own);
    }
  });
  withOwnStatus(status, [&](Status& own) {
    client = createAs<iDriverClient>("nOSTRA100::tDriverClient", own);
    if (!client) return;
    client->attach(*proxy, own);
    client->startDevice(own);
  });
}

tDeviceHost::~tDeviceHost() {
  Status dropped;
  remove(dropped);
}

void tDeviceHost::remove(Status& status) {
  if (!proxy) return;
  withOwnStatus(status, [&](Status& own) { finalizer->finalizeDevice(*proxy, own); });
  client.reset();
  proxy.reset();
}
}  // namespace nQXMRL120
