/*
 * Finds the accessory of a device by looking it up in the configuration store. For a device that
 * is not simulated the driver is asked first, and the store counts only if the driver reports an
 * accessory that is both connected and identified.
 */
#include "qxmior/accessories/accessoryRetriever.h"

#include "foundation/text.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/exchange.h"

namespace nOSTRA100 {
using nQXMHWCF100::tMHWConfiguration;

void tAccessoryRetriever::tFinalizer::operator()(tMHWConfiguration* opened) const {
  Status dropped;
  opened->finalize(dropped);
}

tAccessoryRetriever::tAccessoryRetriever(std::string_view host, const Guid& device, Status& status)
    : host(host), wideHost(nString::multiByteToWideString(host, status)), device(device) {
  if (status.isNotFatal()) configuration.reset(tMHWConfiguration::initialize(wideHost, 0, status));
}

bool tAccessoryRetriever::isSimulated(Status& status) const {
  const auto check = [&](i32 result) {
    // Only resultUnavailable is translated. Other negative results are raised as they are.
    if (result < 0) raise(status, {result == resultUnavailable ? code::configurationUnavailable : result});
  };
  const auto storage = configuration ? configuration->getStorage(status) : nullptr;
  nQXMHWCF100::tDeviceObjectRef object;
  if (storage) check(storage->getDeviceObject(device, object));
  // Without a configuration or a storage the object stays empty as well, so those cases end here
  // too.
  if (!object) raise(status, {code::notFound});
  u32 value = 0;
  if (status.isNotFatal()) check(object->getProperty(deviceProperty::simulated, value));
  return value != 0;
}

const nOSTRALP100::tAccessory* tAccessoryRetriever::retrieveAccessory(Status& status) {
  if (status.isFatal()) return nullptr;
  if (!isSimulated(status)) {  // a real device knows best
    nQXMRL120::tDriverProxy driver(device, host, status);
    const auto [isConnected, isIdentified] = send<u32, u32>(driver, kDriverCmdGetAccessoryIdentity, status);
    // A null result without an error means that there is no identified accessory.
    if (!isConnected || !isIdentified) return nullptr;
  }
  return nOSTRALP100::lookupConnectedAccessory(wideHost, device, status);
}
}  // namespace nOSTRA100
