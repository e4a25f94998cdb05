// Calibrates 32 inputs from outside: a tool chooses channels and a range, asks for the voltages of its points and tells
// which of them it applies.
#include "families/lumik/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/accessories/troviAccessoryManager.h"
#include "qxmior/cal/pointCalibrationManager.h"

namespace nOSTRA100 {
// Offers the calibration as pairs of steps: a setup step that chooses channels and range, then an
// adjust step for each applied voltage. The calibrator keeps the chosen channels, range and
// collected points between the steps, so the same calibrator has to serve both.
class tLumikCalibrationManager
    : public tVoltageCalibrationManager<tLumikCalibrationLoader, tLumikCalibrator, tTroviCalAccessoryRuntimeManager> {
  std::span<const tStep> getSteps() const override {
    using namespace calibrationStep;  // each model has codes of its own, and takes those of the others
    constexpr auto takePoint = call<&tLumikCalibrationManager::adjust>;
    constexpr auto begin = call<&tLumikCalibrationManager::prepareRange>;
    // The pairs differ only in their codes and lead to the same two functions. The table is static
    // because the returned span only points to it.
    static constexpr tStep steps[] = {{eOperation::setup, setUpR814, 0, begin},
                                      {eOperation::adjust, adjustR814, calibrationProcedure::adjust, takePoint},
                                      {eOperation::setup, setUpR815, 0, begin},
                                      {eOperation::adjust, adjustR815, calibrationProcedure::adjust, takePoint},
                                      {eOperation::setup, setUpR816, 0, begin},
                                      {eOperation::adjust, adjustR816, calibrationProcedure::adjust, takePoint},
                                      {eOperation::setup, setUpR817, 0, begin},
                                      {eOperation::adjust, adjustR817, calibrationProcedure::adjust, takePoint}};
    return steps;
  }
  // Channels go to the calibrator twice, as the list string for its task and as dense indices for
  // its grid and the constants. Both come from the same context.
  void prepareRange(tCalibrationContext& context, Status& status) {
    const std::vector<u32> indices = resolveInputs(context, status);
    const f64 maximum = context.getF64(attribute::inputMaximum, status);
    const f64 minimum = context.getF64(attribute::inputMinimum, status);
    // The calibrator is used only after this call has succeeded.
    if (!prepareCalibrator(status)) return;
    calibrator->prepareRange(context.getChannelListString(status), indices, maximum, minimum, status);
  }
  // Only the voltage comes with this step; which channels and range it belongs to was fixed by
  // prepareRange.
  void adjust(tCalibrationContext& context, Status& status) {
    const f64 volts = context.getF64(calibrationKey::referenceVoltage, status);
    if (prepareCalibrator(status)) calibrator->takeCalibrationPoint(volts, status);
  }
  // The calibrator keeps references to driver, loader and capabilities, so these must outlive it.
  std::unique_ptr<tLumikCalibrator> createCalibrator(Status&) override {
    return std::make_unique<tLumikCalibrator>(*driver, loader, *caps);
  }
};

static const auto registration = registered<tLumikCalibrationManager>("nOSTRA100::tLumikCalibrationManager");
}  // namespace nOSTRA100
