/*
 * Builds the list of firmware images for one model from the registry and looks versions up in it.
 * The constructor opens the model's key, turns each readable subkey into a record and sorts the
 * result. The find methods then search that list without going back to the registry. The pointers
 * they return lead into records, so they hold only while the catalogue lives and its list is
 * unchanged.
 */
#include "qxmior/firmware/catalogue.h"

#include <algorithm>

#include "foundation/folding.h"
#include "foundation/registryUtils.h"
#include "foundation/text.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxpalu/log.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kAccess = os::keyRead | os::wow64_32Key;  // the installer is a 32-bit program

std::optional<u32> readNumber(const os::tRegistryKey& key, std::u16string_view name) {
  u32 type = 0, value = 0, size = sizeof value;
  if (key.query(name, type, &value, size) != 0 || type != os::regDWORD) return {};
  return value;
}

// Compares whole path components, split at either kind of slash. For "a\..\b" the second pass sees
// start 2 and end 4, which is "..", and returns true; "a..b" is a single component and passes.
bool leavesItsDirectory(std::u16string_view path) {
  for (std::size_t start = 0; start < path.size();) {
    const std::size_t end = std::min(path.find_first_of(u"/\\", start), path.size());
    if (path.substr(start, end - start) == u"..") return true;
    start = end + 1;
  }
  return false;
}

std::optional<tFirmwareVersionRecord> readEntry(const Wide& keyPath, const Wide& installPath) {
  os::tRegistryKey key;
  if (key.open(keyPath, kAccess) != 0) return {};
  const auto version = readNumber(key, u"SSVersion"), hardware = readNumber(key, u"HardwareVersion"),
             oldest = readNumber(key, u"OldestCompatibleVersion");
  const auto path = readRegistryText(key, u"FirmwarePath");
  if (!version || !hardware || !oldest || !path || leavesItsDirectory(*path)) return {};
  return tFirmwareVersionRecord{*version, *hardware, *oldest, installPath + *path};
}
}  // namespace

tFirmwareCatalogue::tFirmwareCatalogue(const nOSTRALP100::tDeviceCaps& caps, Status& status) {
  const std::string_view name = caps.firmware.key.empty() ? caps.model : caps.firmware.key;
  const Wide path = u"SOFTWARE\\Korvalen\\QX-Vandex\\Qorvex Firmware\\" + nString::multiByteToWideString(name, status);
  if (status.isFatal()) return;
  os::tRegistryKey key;
  i32 result = key.open(path, kAccess);
  // A model without a key has no images, which leaves the list empty and is not an error.
  if (result == os::fileNotFound) return;
  if (result != 0) raise(status, {code::registryReadFailed});
  // A separate status, so a missing install path gives the caller an empty list instead of a
  // failure.
  Status noInstallation;
  const Wide installPath = readDriverInstallPath(noInstallation);
  if (status.isFatal() || noInstallation.isFatal()) return;

  Wide subkey;
  for (u32 index = 0; (result = key.enumerate(index, subkey)) == 0; ++index) {
    if (auto entry = readEntry(path + u'\\' + subkey, installPath)) records.push_back(std::move(*entry));
  }
  // The loop ends on any nonzero result, and only running out of subkeys is the normal end.
  if (result != os::noMoreItems) raise(status, {code::registryReadFailed});
  // Records compare by version first, then by hardwareVersion. Of two records with version 9 and
  // hardware 2 and 3, the one with 3 comes first and is what find(9) returns.
  std::ranges::sort(records, std::greater());
}

const tFirmwareVersionRecord* tFirmwareCatalogue::find(u32 version) const {
  const auto found = std::ranges::find(records, version, &tFirmwareVersionRecord::version);
  return found == records.end() ? nullptr : &*found;
}
const tFirmwareVersionRecord* tFirmwareCatalogue::find(const Wide& version, Status& status) const {
  const auto found = std::ranges::find_if(
      records, [&](const auto& record) { return compareFoldedWide(formatVersion(record.version), version) == 0; });
  if (found != records.end()) return &*found;
  raise(status, {code::versionNotFound});
  return nullptr;
}

Wide formatVersion(u32 version) { return widenString(tSSVersion{version}.toString()); }
}  // namespace nOSTRA100
