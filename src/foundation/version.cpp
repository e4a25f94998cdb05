/*
 * Compares a caller's range of versions with the installed one and stores an error code when the
 * two do not meet. A warning with both ranges is then traced if the check is enabled.
 */
#include "foundation/version.h"

#include "platform/names.h"
#include "platform/qxmdbgu/check.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
namespace {
constexpr tSSVersion kCurrent{0x1530C0A3}, kOldest{0x2004000};

// Ranges that share a single version are enough. A caller from 0x1000000 to 0x2004000 gets 0, one
// that ends at 0x2003FFF gets callerTooOld. A range whose end lies below its start is
// incompatible.
i32 compare(tSSVersion callerCurrent, tSSVersion callerOldest) {
  if (callerCurrent.value < callerOldest.value) return code::incompatible;
  if (callerCurrent.value < kOldest.value) return code::callerTooOld;
  return callerOldest.value > kCurrent.value ? code::componentTooOld : 0;
}
}  // namespace

tSSVersion getCurrentVersion(i32&) { return kCurrent; }
tSSVersion getOldestCompatibleVersion(i32&) { return kOldest; }

void compareVersion(const tSSVersion& callerCurrent, const tSSVersion& callerOldest, i32& code,
                    const char* componentName) {
  if (code < 0) return;
  const i32 result = compare(callerCurrent, callerOldest);
  if (result == 0) return;
  code = result;

  const auto place = std::source_location::current();
  const std::string file(sourceName(place.file_name()));
  const nQXMDBG100::tCheck check{"warning", "dedoza", 0, file.c_str(), place.line()};
  // The code is already set here, so the caller gets the error even when nothing is reported.
  if (!nQXMDBG100::evalCheck(check)) return;
  nQXMDBG100::notificationAction(check, "CHECK(palStatusIsNonfatal(status))");
  nQXMDBG100::continuationAction(check);
  const std::string caller = componentName ? "Component '" + std::string(componentName) + "'" : "The calling component";
  nQXMDBG100::trace(check, "version check failed with status = " + std::to_string(code) + ". " + caller +
                               " desires the range " + callerOldest.toString() + " - " + callerCurrent.toString() +
                               " however the installed range is " + kOldest.toString() + " - " + kCurrent.toString());
}
}  // namespace nOSTRA100
