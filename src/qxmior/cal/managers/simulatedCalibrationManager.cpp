// Stands in for the calibration manager of a simulated device, whatever its family. It takes the steps that the real
// one would take, and stores nothing.
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/tokens.h"
#include "qxmior/cal/managers/baseMIOCalibrationManager.h"

namespace nOSTRA100 {
using nQXCAL110::tCalibrationContext;
using nQXMSAI100::tTokenManager;

class tSimulatedCalibrationManager : public tBaseMIOCalibrationManager {
 public:
  ~tSimulatedCalibrationManager() override {
    Status dropped;
    if (session != 0) tTokenManager::deleteToken(session, dropped);
  }

  void openExternalCalSession(const Wide&, u32& handle, Status& status) override {
    requireExternalCalibration(status);
    if (session != 0) raise(status, {code::sessionAlreadyOpen, kSource});
    if (status.isNotFatal()) handle = session = tTokenManager::addPointer(this, status);
  }
  void closeExternalCalSession(i32, u32& handle, Status& status) override {
    if (session == 0 || handle != session) raise(status, {code::wrongSession, kSource});
    if (status.isFatal()) return;
    tTokenManager::deleteToken(session, status);
    handle = session = 0;
    requireExternalCalibration(status);
  }
  void changeExternalCalPassword(const Wide&, const Wide& newPassword, Status& status) override {
    if (newPassword.size() > kTextLength) raise(status, {code::passwordTooLong, kSource});
  }
  void resetSelfCalibration(Status& status) override { requireExternalCalibration(status); }

  tPALTime getCalibrationDate(u32, Status&) override { return {}; }
  f64 getCalibrationTemperature(u32, Status&) override { return 0; }
  Wide getCalibrationInfoString(Status&) override { return {}; }
  void setCalibrationInfoString(const Wide&, Status&) override {}
  u32 getCalibrationInfoStringMaxLength(Status& status) override { return status.isFatal() ? 0 : kTextLength; }
  u32 getExternalCalibrationInterval(Status& status) override {
    return status.isFatal() || !caps ? 0 : caps->calibration.intervalMonths;
  }

  void setupCalibrationStep(tCalibrationContext& context, Status& status) override {
    if (getStep(context, status) != (caps ? caps->calibration.setupCode : 0)) refuse(status);
    requireExternalCalibration(status);
  }
  void adjustCalibrationStep(tCalibrationContext& context, Status& status) override {
    const i32 procedure = context.getI32(calibrationKey::procedure, status);
    if (procedure != calibrationProcedure::recordTemperature) {
      if (procedure != calibrationProcedure::adjust) refuse(status);
      requireAdjustStep(context, status);
    }
    adjustWithReference(0, status);
  }
  void getCalibrationDataPoints(tCalibrationContext& context, std::unique_ptr<nQXAVL100::iValue>& points,
                                Status& status) override {
    requireAdjustStep(context, status);
    if (status.isNotFatal()) points = std::make_unique<nQXAVL100::tValue<std::vector<f64>>>(std::vector<f64>{0});
  }

 private:
  static constexpr u32 kTextLength = 5;  // UTF-16 units
  static constexpr std::string_view kSource = "tSimulatedCalibrationManager";

  static void refuse(Status& status) { raise(status, {code::calibrationNotSupported, kSource}); }

  void attachDevice(nQXMRL120::tDriverProxy&, Status&) override {}
  void adjustWithReference(f64, Status& status) override { requireExternalCalibration(status); }

  static u32 getStep(const tCalibrationContext& context, Status& status) {
    return static_cast<u32>(context.getI32(calibrationKey::step, status));
  }
  void requireAdjustStep(const tCalibrationContext& context, Status& status) const {
    if (getStep(context, status) != (caps ? caps->calibration.adjustCode : 0)) refuse(status);
  }
  void requireExternalCalibration(Status& status) const {
    if (!caps || !caps->calibration.external) refuse(status);
  }

  u32 session = 0;  // 0: none is open
};

static const auto registration = registered<tSimulatedCalibrationManager>("nOSTRA100::tSimulatedCalibrationManager");
}  // namespace nOSTRA100
