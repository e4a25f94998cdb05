#include "foundation/driverParameters.h"

#include "platform/names.h"
#include "platform/os/registry.h"
#include "platform/qxmdbgu/errors.h"

namespace {
std::mutex guard;
std::map<Wide, u32, std::less<>> known;

u32 readParameter(std::u16string_view name, Status& status) {
  os::tRegistryKey key;
  u32 type = os::regDWORD, value = 0, size = sizeof(value);
  i32 result = key.open(u"SYSTEM\\CurrentControlSet\\Services\\ostrak\\Parameters", os::keyRead);
  if (result == 0) result = key.query(name, type, nullptr, size);  // the type first: a text may be longer than a number
  if (result == 0 && type != os::regDWORD) {
    raise(status, {code::internalInconsistency});
    return 0;
  }
  if (result == 0) result = key.query(name, type, &value, size);
  if (result != 0 && result != os::fileNotFound) raise(status, {code::registryReadFailed});
  return result == 0 ? value : 0;
}
}  // namespace

u32 getGlobalDriverParameter(std::u16string_view name, Status& status, bool refresh) {
  if (status.isFatal()) return 0;
  std::lock_guard lock(guard);
  const auto found = known.find(name);
  if (found != known.end() && !refresh) return found->second;
  const u32 value = readParameter(name, status);
  if (status.isNotFatal()) known.insert_or_assign(Wide(name), value);
  return value;
}
