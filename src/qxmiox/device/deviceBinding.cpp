#include "qxmiox/device/deviceBinding.h"

#include "foundation/atExit.h"
#include "foundation/configurationProperty.h"
#include "foundation/text.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRAX100 {
void tDeviceBinding::open(nQXMEL200::iTaskFacade& context, const nQXMHWCF100::tDeviceObjectRef& object,
                          Status& status) {
  if (!object) status.mergeCode(code::notFound);
  auto* manager = dynamic_cast<nQXMRU220::iPrimitiveSettingsManager*>(&context);
  if (!manager) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;

  const auto check = [&](i32 result) {
    if (result < 0) status.mergeCode(result == resultUnavailable ? code::configurationUnavailable : result);
  };
  const auto state = static_cast<i32>(getConfigurationPropertyU64(object, deviceProperty::deviceStatus, status));
  if (state) raise(status, {state});
  isSimulated = getConfigurationPropertyU64(object, deviceProperty::simulated, status) != 0;
  const auto productID = static_cast<u32>(getConfigurationPropertyU64(object, deviceProperty::productID, status));
  check(object->getGUID(device));
  std::shared_ptr<nQXMHWCF100::IzcsStorage> storage;
  check(object->getStorage(storage));
  if (status.isFatal()) return;

  caps = nOSTRALP100::tCapsList::findCapsByProductID(productID, status);
  if (auto* configuration = nQXMHWCF100::tMHWConfiguration::initialize2(std::move(storage), status)) {
    AtExit finalize(status, [=](Status& own) { configuration->finalize(own); });
    configuration->getDeviceConfiguration().getDeviceIdentifier(device, name, status);
  }
  Wide host;
  const u32 isRemote = manager->isRemote(status);
  if (isRemote) hostname = nString::wideToMultiByteString(manager->getHostName(host, status), status);
  terminals.reset(nQXMRU220::tTerminalUtilitiesFactory::createTerminalUtilities(isRemote, host, status));
}
}  // namespace nOSTRAX100
