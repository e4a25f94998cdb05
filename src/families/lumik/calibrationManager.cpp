// Calibrates 32 inputs from outside: a tool chooses channels and a range, asks for the voltages of its points and tells
// which of them it applies.
#include "families/lumik/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/accessories/troviAccessoryManager.h"
#include "qxmior/cal/pointCalibrationManager.h"

namespace nOSTRA100 {
class tLumikCalibrationManager
    : public tVoltageCalibrationManager<tLumikCalibrationLoader, tLumikCalibrator, tTroviCalAccessoryRuntimeManager> {
  std::span<const tStep> getSteps() const override {
    static constexpr auto steps = [] {  // each model has codes of its own, and takes those of the others
      constexpr i32 first = 16086;
      std::array<tStep, 8> all;
      for (i32 i = 0; i < 8; i += 2) {
        all[i] = {eOperation::adjust, first + i, calibrationProcedure::adjust, call<&tLumikCalibrationManager::adjust>};
        all[i + 1] = {eOperation::setup, first + i + 1, 0, call<&tLumikCalibrationManager::prepareRange>};
      }
      return all;
    }();
    return steps;
  }
  void prepareRange(tCalibrationContext& context, Status& status) {
    const std::vector<u32> indices = resolveInputs(context, status);
    const f64 maximum = context.getF64(attribute::inputMaximum, status);
    const f64 minimum = context.getF64(attribute::inputMinimum, status);
    if (!prepareCalibrator(status)) return;
    calibrator->prepareRange(context.getChannelListString(status), indices, maximum, minimum, status);
  }
  void adjust(tCalibrationContext& context, Status& status) {
    isAdjusted = true;
    const f64 volts = context.getF64(calibrationKey::referenceVoltage, status);
    if (prepareCalibrator(status)) calibrator->takeCalibrationPoint(volts, status);
  }
  std::unique_ptr<tLumikCalibrator> createCalibrator(Status&) override {
    return std::make_unique<tLumikCalibrator>(*driver, loader, *caps);
  }
};

static const auto registration = registered<tLumikCalibrationManager>("nOSTRA100::tLumikCalibrationManager");
}  // namespace nOSTRA100
