#include "foundation/configurationProperty.h"

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

u64 getConfigurationPropertyU64(const nQXMHWCF100::tDeviceObjectRef& device, u32 property, Status& status) {
  if (!device) raise(status, {code::notFound});
  if (status.isFatal()) return 0;
  u64 value = 0;
  const i32 result = device->getPropertyU64(property, value);
  if (result < 0) raise(status, {result == resultUnavailable ? code::configurationUnavailable : result});
  return value;
}
