#include "platform/qxmxdfu/deviceEntry.h"

#include "platform/qxmdbgu/create.h"

namespace nQXMRL120 {
using nQXORB100::guarded;

namespace {
void inOneStep(Status& status, const auto& step) {
  nQXMDBG100::withOwnStatus(status, [&](Status& own) { guarded(own.code, [&] { step(own); }); });
}
}  // namespace

tDeviceHost::tDeviceHost(const Guid& device, Status& status) {
  if (status.isFatal()) return;
  guarded(status.code, [&] {
    const auto module = modules::find(device);
    proxy = std::make_unique<tDriverProxy>(device, module ? module->getHostname() : std::string(), status);
  });
  if (status.isFatal()) {
    proxy.reset();
    return;
  }
  inOneStep(status, [&](Status& own) {  // a device that cannot be initialized still gets its client
    if (const auto initializer = createAs<nQXMRL100::iDriverInitializer>("nOSTRA100::tDriverInitializer", own)) {
      initializer->initializeDevice(*proxy, own);
    }
  });
  inOneStep(status, [&](Status& own) {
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
  inOneStep(status, [&](Status& own) {
    if (const auto finalizer = createAs<iDriverFinalizer>("nOSTRA100::tDriverFinalizer", own)) {
      finalizer->finalizeDevice(*proxy, own);
    }
  });
  client.reset();
  proxy.reset();
}
}  // namespace nQXMRL120
