/*
 * Reads and writes the passwords, the information text, the date and the temperature that a module
 * keeps in its storage. Each public method opens a tStorageAccess of kind query for its own scope,
 * and those for passwords, dates and temperatures then select an area before they touch a value.
 * Both setters end in writeText, which starts and ends the write access itself.
 */
#include "qxmior/cal/calibrationFacts.h"

#include <cmath>
#include <optional>

#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/driverScope.h"

namespace nOSTRA100 {
bool tCalibrationFacts::acceptsPassword(const Wide& password, Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(value::externalCalibrationArea, status);
  // The second text is read only if the first one differs.
  const bool isEqual = storage.readString(storage::password, longestText, status) == password ||
                       storage.readString(storage::fixedPassword, longestText, status) == password;
  return isEqual && status.isNotFatal();  // a module that does not answer accepts nothing, not even an empty password
}
void tCalibrationFacts::changePassword(const Wide& password, Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(value::externalCalibrationArea, status);
  writeText(storage::password, password, status);
}

Wide tCalibrationFacts::getInformation(Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  return storage.readString(storage::informationString, longestText, status);
}
void tCalibrationFacts::setInformation(const Wide& text, Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  writeText(storage::informationString, text, status);
}

// Callers open the storage as a query, because the driver's commands have to go out before
// beginWrite. On return the scopes unwind backwards: the write access ends first, then the storage
// write, then the TEDS access.
void tCalibrationFacts::writeText(u32 id, const Wide& text, Status& status) {
  std::optional<tDriverScope> hold;
  std::optional<tStorageWriteScope> writing;
  // The status test also guards the pointer: without a driver openRuntime has already raised
  // notFound.
  if (rules.isDriverTold && status.isNotFatal()) {
    hold.emplace(*storage.getDriver(), kDriverCmdBeginTEDSAccess, kDriverCmdEndTEDSAccess, status);
    writing.emplace(*storage.getDriver(), status);
  }
  storage.beginWrite(status);
  AtExit end(status, [&](Status& own) { storage.endAccess(own); });
  storage.writeString(id, text, status);
}

u64 tCalibrationFacts::getDate(u32 area, Status& status) {
  constexpr u64 erased = ~u64{0};
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(area, status);
  const u64 seconds = storage.readCalibrationDate(status);
  // A failed read leaves 0 and takes this branch as well.
  if (seconds == 0 || seconds == erased) {
    raise(status, {area == value::selfCalibrationArea ? rules.noSelfDate : code::noCalibrationDate});
  }
  return seconds;
}
f32 tCalibrationFacts::getTemperature(u32 area, Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(area, status);
  const f32 degrees = storage.readCalibrationTemperature(status);
  // All bits set make an f32 a NaN, which equals nothing, so it needs a test of its own.
  if (degrees == 0 || std::isnan(degrees)) {  // erased flash is no number
    const bool isSelf = area == value::selfCalibrationArea;
    raise(status, {isSelf ? rules.noSelfTemperature : code::noCalibrationTemperature});
  }
  return degrees;
}
}  // namespace nOSTRA100
