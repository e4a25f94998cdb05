// Calibrates eight analog outputs with an instrument from outside: a tool asks for the levels, has them driven one
// after the other and tells what the instrument measured.
#include "families/sarnix/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/pointCalibrationManager.h"

namespace nOSTRA100 {
// Connects the two steps of a session with the calibrator: setup drives a level, adjust passes on
// what was measured for it. The calibrator remembers which point is waiting in between, so the two
// steps alternate for a channel.
class tSarnixCalibrationManager : public tPointCalibrationManager<tSarnixCalibrationLoader, tSarnixCalibrator>,
                                  public virtual nQXCAL110::iCalibrationDataPointStrategy {
 public:
  tSarnixCalibrationManager() : tPointCalibrationManager({.isEitherOperationTaken = true}) {}
  void getCalibrationDataPoints(tCalibrationContext& context, std::unique_ptr<nQXAVL100::iValue>& points,
                                Status& status) override;

 private:
  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {
        {eOperation::setup, calibrationStep::outputLevel, 0, call<&tSarnixCalibrationManager::outputLevel>},
        {eOperation::adjust, calibrationStep::adjustWithMeasuredLevel, 0,
         call<&tSarnixCalibrationManager::adjustWithMeasuredLevel>}};
    return steps;
  }
  void outputLevel(tCalibrationContext& context, Status& status);
  void adjustWithMeasuredLevel(tCalibrationContext& context, Status& status);

  // The calibrator keeps references to the driver and the loader, so both have to outlive it.
  std::unique_ptr<tSarnixCalibrator> createCalibrator(Status& status) override {
    return std::make_unique<tSarnixCalibrator>(*driver, loader, status);
  }
  void completeConstants(u32, Status& status) override {
    // The states are read first and computed again second. In the other order, the reading would
    // replace the new codes with those that the device still holds for the old constants. Without
    // an adjustment the codes still fit and stay as read.
    loader.reloadPowerUpStates(status);  // another program may have set them during the session
    if (isAdjusted) loader.reapplyPowerUpStates(status);
  }
  void revertConstants(Status& status) override {
    // In this class constants change only through the calibrator, so without one there is nothing
    // to take back.
    if (calibrator) loader.restoreFromStore(status);
  }
};

void tSarnixCalibrationManager::outputLevel(tCalibrationContext& context, Status& status) {
  const Wide list = context.getChannelListString(status);
  const auto numbers = channels.parseOutputChannelNumbers(list, status);
  if (status.isFatal()) return;
  const i32 outputType = context.getI32(attribute::outputType, status);
  // Here the reference value is the level to drive; in adjustWithMeasuredLevel the same key
  // carries the instrument's reading.
  const f64 level = context.getF64(calibrationKey::referenceValue, status);
  if (prepareCalibrator(status)) calibrator->outputLevel(list, numbers, outputType, level, status);
}

void tSarnixCalibrationManager::adjustWithMeasuredLevel(tCalibrationContext& context, Status& status) {
  const auto numbers = channels.parseOutputChannelNumbers(context.getChannelListString(status), status);
  // A reading belongs to one output. outputLevel may drive several channels at once, but each of
  // them then needs an adjust step of its own.
  if (numbers.size() > 1) raise(status, {code::oneChannelOnly});
  if (status.isFatal()) return;
  const f64 measured = context.getF64(calibrationKey::referenceValue, status);
  if (prepareCalibrator(status)) calibrator->adjust(numbers.front(), measured, status);
}

void tSarnixCalibrationManager::getCalibrationDataPoints(tCalibrationContext& context,
                                                         std::unique_ptr<nQXAVL100::iValue>& points, Status& status) {
  // The levels depend on the converter's scale, which the calibrator works out when it is
  // constructed, so it is needed even before a level is driven. After an error points stays as it
  // was.
  if (!prepareCalibrator(status)) return;
  const i32 outputType = context.getI32(attribute::outputType, status);
  if (status.isNotFatal()) {
    points = std::make_unique<nQXAVL100::tValue<std::vector<f64>>>(calibrator->getLevels(outputType));
  }
}

static const auto registration = registered<tSarnixCalibrationManager>("nOSTRA100::tSarnixCalibrationManager");
}  // namespace nOSTRA100
