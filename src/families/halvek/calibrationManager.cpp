// Calibrates the inputs of a module with eight converters. It needs nothing from outside but the true voltage of the
// module's reference, which becomes that of later self-calibrations.
#include "families/halvek/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/twoAreaCalibrationManager.h"
#include "qxmior/device/eepromProbe.h"

namespace nOSTRA100 {
class tHalvekCalibrationManager : public tTwoAreaCalibrationManager<tHalvekCalibrationLoader> {
 public:
  tHalvekCalibrationManager() : tTwoAreaCalibrationManager(tCalibrationRules{}) {}
  void resetSelfCalibration(Status& status) override { tPXIe_QVBaseCalibrationManager::resetSelfCalibration(status); }

 private:
  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {{eOperation::adjust, calibrationStep::adjustHalvek, calibrationProcedure::adjust,
                                       call<&tHalvekCalibrationManager::adjust>}};
    return steps;
  }
  void adjust(tCalibrationContext& context, Status& status) {
    const f64 reference = context.getF64(calibrationKey::referenceValue, status);
    if (status.isFatal()) return;
    withOwnStatus(status, [&](Status& own) {
      tHalvekAICalibrator(*driver, channels.deviceName, loader, own).externalCalibrate(reference, own);
    });
    isIncomplete = status.isFatal();
    if (isIncomplete) withOwnStatus(status, [&](Status& own) { loader.restoreFromStore(own); });
    withOwnStatus(status, [&](Status& own) { applyConstants(own); });
  }
  void calibrateItself(Status& status) override {
    tHalvekAICalibrator(*driver, channels.deviceName, loader, status).selfCalibrate(status);
  }

  // The converters keep the trims that were tried last.
  void applyConstants(Status& status) override { trimCapacitors(loader, *driver, status); }
  void completeConstants(u32 area, Status& status) override {
    if (area == value::externalCalibrationArea && isAdjusted) loader.copyExternalToSelfCalArea(status);
  }
};

static const auto registration = registered<tHalvekCalibrationManager>("nOSTRA100::tHalvekCalibrationManager");
}  // namespace nOSTRA100
