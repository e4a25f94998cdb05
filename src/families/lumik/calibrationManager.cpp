// Calibrates 32 inputs from outside: a tool chooses channels and a range, asks for the voltages of its points and tells
// which of them it applies.
#include "families/lumik/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/accessories/accessoryOnRequest.h"
#include "qxmior/accessories/troviAccessoryManager.h"
#include "qxmior/cal/baseCalibrationManager.h"

namespace nOSTRA100 {
class tLumikCalibrationManager : public tPXIe_QVBaseCalibrationManager,
                                 public virtual nQXCAL110::iCalibrationDataPointStrategy {
 public:
  Object* getInterface(const Class& type, Status& status) override {
    if (type == nQXORB100::classOf<nQXCAL110::iCalibrationDataPointStrategy>()) return ___ORBGetTObject();
    if (type != nQXORB100::classOf<nQXCAL110::iCalibrationAccessoryManager>())
      return tPXIe_QVBaseCalibrationManager::getInterface(type, status);
    return accessory.get(*driver, *caps, status);
  }
  void getCalibrationDataPoints(tCalibrationContext&, std::unique_ptr<nQXAVL100::iValue>& points,
                                Status& status) override {
    if (!prepareCalibrator(status)) return;
    std::vector<f64> volts = calibrator->getCalibrationPoints(status);
    if (status.isNotFatal()) points = std::make_unique<nQXAVL100::tValue<std::vector<f64>>>(std::move(volts));
  }

 private:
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
  bool prepareCalibrator(Status& status) {  // false after an error
    if (calibrator || status.isFatal()) return status.isNotFatal();
    loader.initialize(*driver, *caps, false, status);
    loader.loadFromEEPROM(storage, false, status);
    if (status.isNotFatal()) calibrator = std::make_unique<tLumikCalibrator>(*driver, loader, *caps);
    return status.isNotFatal();
  }

  tPXIe_QVBaseCalibrationLoader* getLoader() override { return &loader; }
  bool isReadyToCommit(u32, Status& status) override {
    return prepareCalibrator(status) && calibrator->isReadyToCommit(status);
  }
  void forgetCalibrators() override { calibrator.reset(); }

  tLumikCalibrationLoader loader;
  std::unique_ptr<tLumikCalibrator> calibrator;  // from the first step of a session to its end
  tAccessoryOnRequest<tTroviCalAccessoryRuntimeManager> accessory;
};

static const auto registration = registered<tLumikCalibrationManager>("nOSTRA100::tLumikCalibrationManager");
}  // namespace nOSTRA100
