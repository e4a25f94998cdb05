#include "qxmior/cal/calibrationBlob.h"

#include "foundation/configurationStore.h"
#include "foundation/hostName.h"
#include "foundation/text.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/storageSession.h"

namespace nOSTRA100 {
using namespace nQXMHWCF100;
using nQXMS100::tStorageSessionBuilderAndBroker;

namespace {
struct tRelease {
  void operator()(nQXMS100::iStorageSession* session) const {
    Status dropped;
    tStorageSessionBuilderAndBroker::releaseSession(session, dropped);
  }
};

void check(i32 result, Status& status) {
  if (result == resultUnavailable) result = code::configurationUnavailable;
  if (result < 0) raise(status, {result});
}

std::shared_ptr<iCalibrationData> findBlob(IzcsStorage* store, const Guid& device, Status& status) {  // null: error
  tDeviceObjectRef object;
  std::shared_ptr<iCapability> capability;
  std::shared_ptr<iCalibrationData> data;
  if (store) check(store->getDeviceObject(device, object), status);
  if (!object) raise(status, {code::notFound});
  if (status.isFatal()) return nullptr;
  const bool exists = tMHWConfiguration::getCapabilityByCLSID(*object, kCalibrationCapability, capability, status);
  if (exists && !capability) raise(status, {code::notFound});
  if (capability) check(capability->getInterface(calibrationBlobInterface, data), status);
  if (!data) raise(status, {code::noCalibrationCapability});
  return data;
}
}  // namespace

std::shared_ptr<IzcsStorage> openConfigurationStore(const Wide& host, Status& status) {
  constexpr u32 flags = 2112, firstFlags = 64;
  initializeConfigurationStore();
  if (status.isFatal()) return nullptr;
  i32 result = 0;
  auto store = getConfiguration(flags, isLoopbackHost(host, status) ? nullptr : host.c_str(), &result);
  if (store) {  // the first one to open a store keeps the local one open from then on
    static const auto local = getConfiguration(firstFlags, nullptr, &result);
  }
  if (result < 0) raise(status, {result});
  return result < 0 ? nullptr : store;
}

std::vector<std::byte> readCalBlob(const Guid& device, std::string_view host, Status& status) {
  if (status.isFatal()) return {};
  const auto store = openConfigurationStore(nString::multiByteToWideString(host, status), status);
  const auto data = findBlob(store.get(), device, status);
  if (!data) return {};
  u32 size = 0;
  check(data->read(0, nullptr, size), status);
  std::vector<std::byte> blob(size);
  if (status.isNotFatal()) check(data->read(size, blob.data(), size), status);
  blob.resize(size);  // it may have been replaced by a shorter one in between
  return blob;
}

void writeCalBlob(const Guid& device, std::string_view host, std::span<const std::byte> blob, Status& status) {
  if (status.isFatal()) return;
  const Wide hostName = nString::multiByteToWideString(host, status);
  const std::unique_ptr<nQXMS100::iStorageSession, tRelease> session(
      tStorageSessionBuilderAndBroker::getSession(nQXMS100::tURL(hostName), status));
  const nQXMS100::tStorageSessionWriterWithLock writer(session.get());
  const auto store = openConfigurationStore(hostName, status);
  const auto data = findBlob(store.get(), device, status);
  if (!data) return;
  nQXORB100::guarded(status.code, [&] {
    check(data->write(static_cast<u32>(blob.size()), blob.data()), status);
    if (status.isNotFatal()) check(store->save(), status);
  });
  if (status.isFatal()) store->discard();
}

static const auto registration = registeredAbstract<iZCSCalBlobUpdater>("nOSTRA100::iZCSCalBlobUpdater");
}  // namespace nOSTRA100
