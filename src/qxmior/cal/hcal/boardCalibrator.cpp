/*
 * Connects a board calibrator to the objects it works with, builds its measuring library late, in
 * initialize, and guards against use before that.
 */
#include "qxmior/cal/hcal/boardCalibrator.h"

#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
void tHCalBoardCalibrator::initialize(tMIOEEPROMRuntimeManager& storage, tAICalibrationTaskManager& tasks,
                                      tCalSourceRuntimeManager& source, const nOSTRALP100::tDeviceCaps& record,
                                      nQXMRL120::tDriverProxy& driver, Status& status) {
  if (status.isFatal()) return;
  caps = &record;
  device = &driver;
  // Built here rather than in a constructor, so that getSettings reaches the override of a derived
  // class. An override can already use caps and device. The default settings have a clock divisor
  // of 0, which the library's check refuses.
  library.emplace(storage, tasks, source, record, getSettings());
}

bool tHCalBoardCalibrator::isInitialized(Status& status) const {
  // The result is also false when the status arrived with an error, even if the library exists.
  if (!library) raise(status, {code::calibrationFailed});
  return status.isNotFatal();
}

static const nQXORB100::tClassImplementation registrations[]{
    registeredAbstract<iHCalBoardCalibrator>("nOSTRA100::iHCalBoardCalibrator"),
    registered<tHCalBoardCalibrator>("nOSTRA100::tHCalBoardCalibrator")};
}  // namespace nOSTRA100
