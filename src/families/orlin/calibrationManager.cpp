// Calibrates bridge inputs with a bridge simulator from outside: a tool names channels and an excitation, and then each
// ratio that the simulator applies.
#include "families/orlin/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/baseCalibrationManager.h"

namespace nOSTRA100 {
class tOrlinCalibrationManager : public tPXIe_QVBaseCalibrationManager {
 private:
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
    isAdjusted = true;
    const f64 excitation = context.getF64(attribute::excitationActualValue, status);
    const f64 bridge = context.getF64(calibrationKey::referenceVoltage, status);
    const i32 signal = context.getI32(calibrationKey::point, status);
    if (prepareCalibrator(status)) calibrator->measureSignal(signal, bridge / excitation, status);
  }
  bool prepareCalibrator(Status& status) {  // false after an error
    if (!driver) raise(status, {code::calibrationFailed});
    if (status.isFatal() || calibrator) return status.isNotFatal();
    loader.loadFromEEPROM(storage, false, status);
    if (status.isNotFatal()) calibrator = std::make_unique<tOrlinCalibrator>(*driver, *caps, loader);
    return status.isNotFatal();
  }

  tPXIe_QVBaseCalibrationLoader* getLoader() override { return &loader; }
  bool isReadyToCommit(u32, Status& status) override {
    return prepareCalibrator(status) && calibrator->isReadyToCommit(status);
  }
  void forgetCalibrators() override { calibrator.reset(); }

  tOrlinCalibrationLoader loader;
  std::unique_ptr<tOrlinCalibrator> calibrator;  // from the first step of a session to its end
};

static const auto registration = registered<tOrlinCalibrationManager>("nOSTRA100::tOrlinCalibrationManager");
}  // namespace nOSTRA100
