// Calibrates the four inputs for vibration sensors and their clock, alone or with signals from outside.
#include "families/mezzik/inputCalibrator.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/timebaseCalibrator.h"
#include "qxmior/cal/twoAreaCalibrationManager.h"

namespace nOSTRA100 {
// Offers two adjustment steps to the base class, which reach the methods below through the step
// table. Input points build up in one calibrator over several calls, while the clock needs a
// single call and keeps nothing.
class tMezzikCalibrationManager : public tTwoAreaCalibrationManager<tMezzikCalibrationLoader> {
  std::span<const tStep> getSteps() const override {
    // Static, because the returned span points into this array after the method has ended.
    static constexpr tStep steps[] = {{eOperation::adjust, calibrationStep::adjustInput, calibrationProcedure::adjust,
                                       call<&tMezzikCalibrationManager::adjustInputs>},
                                      {eOperation::adjust, calibrationStep::adjustTimebase,
                                       calibrationProcedure::adjust, call<&tMezzikCalibrationManager::adjustTimebase>}};
    return steps;
  }
  void adjustInputs(tCalibrationContext& context, Status& status) {
    const f64 reference = context.getF64(calibrationKey::referenceValue, status);
    const f64 decibels = context.getF64(attribute::inputGain, status);
    const i32 coupling = context.getI32(attribute::coupling, status);
    if (status.isFatal()) return;
    // Made at the first point and then kept, since a range needs both a DC and an AC point and
    // these arrive in separate calls.
    if (!inputs) inputs = std::make_unique<tMezzikAICalibrator>(*driver, *caps, loader);
    inputs->adjustRange(channels.deviceName, reference, decibels, coupling, status);
  }
  void adjustTimebase(tCalibrationContext& context, Status& status) {
    const f64 frequency = context.getF64(calibrationKey::referenceValue, status);
    tTimebaseCalibrator(*driver, *caps, loader, status)
        .calibrateVCXOToReference(channels.deviceName, frequency, status);
  }
  // Uses a calibrator of its own, so points gathered from outside signals in inputs are left
  // alone.
  void calibrateItself(Status& status) override {
    tMezzikAICalibrator(*driver, *caps, loader).selfCalibrate(channels.deviceName, status);
    tTimebaseCalibrator(*driver, *caps, loader, status).calibrateVCXOToTimebase(channels.deviceName, status);
  }

  bool isReadyToCommit(u32 area, Status& status) override {
    // Self-calibration leaves no open points, and without inputs no input range was begun, for
    // example when the clock alone was adjusted. Otherwise the point grid decides.
    return area == value::selfCalibrationArea || !inputs || inputs->isReadyToCommit(status);
  }
  // Drops the gathered points along with the calibrator, so the next session starts empty.
  void forgetCalibrators() override { inputs.reset(); }

  std::unique_ptr<tMezzikAICalibrator> inputs;  // from the first point of a session to its end
};

static const auto registration = registered<tMezzikCalibrationManager>("nOSTRA100::tMezzikCalibrationManager");
}  // namespace nOSTRA100
