#include "qxmior/cal/calibrationFacts.h"

#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
bool tCalibrationFacts::acceptsPassword(const Wide& password, Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(value::externalCalibrationArea, status);
  const bool isEqual = storage.readString(storage::password, longestText, status) == password ||
                       storage.readString(storage::fixedPassword, longestText, status) == password;
  return isEqual && status.isNotFatal();  // a module that does not answer accepts nothing, not even an empty password
}
void tCalibrationFacts::changePassword(const Wide& password, Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(value::externalCalibrationArea, status);
  storage.beginWrite(status);
  AtExit end(status, [&](Status& own) { storage.endAccess(own); });
  storage.writeStringWithId(storage::password, password, status);
}

Wide tCalibrationFacts::getInformation(Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  return storage.readString(storage::informationString, longestText, status);
}
void tCalibrationFacts::setInformation(const Wide& text, Status& status) {
  tStorageAccess access(storage, tStorageAccess::write, status);
  storage.writeStringWithId(storage::informationString, text, status);
}

u64 tCalibrationFacts::getDate(u32 area, Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(area, status);
  const u64 seconds = storage.readCalibrationDate(status);
  if (seconds == 0) raise(status, {code::noCalibrationDate});
  return seconds;
}
f32 tCalibrationFacts::getTemperature(u32 area, Status& status) {
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(area, status);
  const f32 degrees = storage.readCalibrationTemperature(status);
  if (degrees == 0) raise(status, {code::noCalibrationTemperature});
  return degrees;
}
}  // namespace nOSTRA100
