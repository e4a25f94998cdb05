#include "qxmior/cal/managers/baseMIOCalibrationManager.h"

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/exchange.h"

namespace nOSTRA100 {
void tBaseMIOCalibrationManager::refuse(Status& status) {
  raise(status, {code::calibrationNotSupported, "tBaseMIOCalibrationManager"});
}

void tBaseMIOCalibrationManager::initialize(nQXMRL120::tDriverProxy& device, Status& status) {
  if (status.isFatal()) return;
  const auto [productID] = send<u32>(device, kDriverCmdGetProductID, status);
  caps = nOSTRALP100::tCapsList::findCapsByProductID(productID, status);
  attachDevice(device, status);
}

Object* tBaseMIOCalibrationManager::getInterface(const Class& wanted, Status& status) {
  if (status.isFatal()) return nullptr;
  const bool isOffered = wanted == nQXORB100::classOf<nQXCAL110::iCalibrationDataCollector>() ||
                         wanted == nQXORB100::classOf<nQXCAL110::iCalibrationDataPointStrategy>();
  return isOffered ? this : nullptr;
}

bool tBaseMIOCalibrationManager::isSelfCalibrationSupported(Status&) { return caps && caps->calibration.self; }
void tBaseMIOCalibrationManager::selfCalibrate(Status& status) {
  if (!isSelfCalibrationSupported(status)) refuse(status);
}

void tBaseMIOCalibrationManager::adjustCalibrationStep(nQXCAL110::tCalibrationContext& context, Status& status) {
  const i32 step = context.getI32(calibrationKey::step, status);
  const i32 procedure = context.getI32(calibrationKey::procedure, status);
  const bool isKnownStep = caps && static_cast<u32>(step) == caps->calibration.adjustCode;
  if (!isKnownStep || procedure != calibrationProcedure::adjust) return refuse(status);
  adjustWithReference(context.getF64(calibrationKey::referenceValue, status), status);
}

static const auto registration =
    registeredAbstract<tBaseMIOCalibrationManager>("nOSTRA100::tBaseMIOCalibrationManager");
}  // namespace nOSTRA100
