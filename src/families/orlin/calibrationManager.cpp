// Calibrates bridge inputs with a bridge simulator from outside: a tool names channels and an excitation, and then each
// ratio that the simulator applies.
#include "families/orlin/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/pointCalibrationManager.h"

namespace nOSTRA100 {
class tOrlinCalibrationManager : public tPointCalibrationManager<tOrlinCalibrationLoader, tOrlinCalibrator> {
  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {
        {eOperation::setup, calibrationStep::setUpOrlin, 0, call<&tOrlinCalibrationManager::beginExcitation>},
        {eOperation::adjust, calibrationStep::adjustOrlin, calibrationProcedure::adjust,
         call<&tOrlinCalibrationManager::measureSignal>}};
    return steps;
  }
  void beginExcitation(tCalibrationContext& context, Status& status) {
    const f64 volts = context.getF64(attribute::excitationValue, status);
    const auto numbers = resolveInputs(context, status);
    if (prepareCalibrator(status)) {
      calibrator->beginExcitation(context.getChannelListString(status), numbers, volts, status);
    }
  }
  void measureSignal(tCalibrationContext& context, Status& status) {
    const f64 excitation = context.getF64(attribute::excitationActualValue, status);
    const f64 bridge = context.getF64(calibrationKey::referenceVoltage, status);
    const i32 signal = context.getI32(calibrationKey::point, status);
    if (prepareCalibrator(status)) calibrator->measureSignal(signal, bridge / excitation, status);
  }
  std::unique_ptr<tOrlinCalibrator> createCalibrator(Status&) override {
    return std::make_unique<tOrlinCalibrator>(*driver, *caps, loader);
  }
};

static const auto registration = registered<tOrlinCalibrationManager>("nOSTRA100::tOrlinCalibrationManager");
}  // namespace nOSTRA100
