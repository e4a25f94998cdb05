// Stands in for the calibration manager of a simulated device, whatever its family. It takes the steps that the real
// one would take, and stores nothing.
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/calibration.h"
#include "platform/qxmxdfu/exchange.h"
#include "platform/qxvdxfu/tokens.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
using nQXCAL110::tCalibrationContext;
using nQXMSAI100::tTokenManager;

// What doesn't depend on the simulation. Hosts know it by a name of its own.
class tBaseMIOCalibrationManager : public virtual nQXCAL110::iCalibrationManager,
                                   public virtual nQXCAL110::iCalibrationDataCollector,
                                   public virtual nQXCAL110::iCalibrationDataPointStrategy {
 public:
  void initialize(nQXMRL120::tDriverProxy& device, Status& status) override {
    const auto [productID] = send<u32>(device, kDriverCmdGetProductID, status);
    caps = nOSTRALP100::tCapsList::findCapsByProductID(productID, status);
  }
  Object* getInterface(const Class& wanted, Status& status) override {
    if (status.isFatal()) return nullptr;
    const bool isOffered = wanted == nQXORB100::classOf<nQXCAL110::iCalibrationDataCollector>() ||
                           wanted == nQXORB100::classOf<nQXCAL110::iCalibrationDataPointStrategy>();
    return isOffered ? this : nullptr;
  }
  bool isSelfCalibrationSupported(Status&) override { return caps && caps->calibration.self; }
  void selfCalibrate(Status& status) override {
    if (!isSelfCalibrationSupported(status)) refuse(status);
  }

  void initializeCollector(nQXMRL120::tDriverProxy&, Status& status) override { refuse(status); }
  void getCalibrationStepInfo(tCalibrationContext&, Status& status) override { refuse(status); }
  void dataCollectorOperation4(Status& status) override { refuse(status); }
  void dataCollectorOperation5(Status& status) override { refuse(status); }
  void dataCollectorOperation6(Status& status) override { refuse(status); }

 protected:
  const nOSTRALP100::tDeviceCaps* caps = nullptr;

 private:
  static void refuse(Status& status) { raise(status, {code::calibrationNotSupported, "tBaseMIOCalibrationManager"}); }
};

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
    requireExternalCalibration(status);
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

static const nQXORB100::tClassImplementation registrations[]{
    registeredAbstract<tBaseMIOCalibrationManager>("nOSTRA100::tBaseMIOCalibrationManager"),
    registered<tSimulatedCalibrationManager>("nOSTRA100::tSimulatedCalibrationManager")};
}  // namespace nOSTRA100
