// Calibrates bridge inputs from outside: a tool chooses channels, a range and an excitation, asks for the voltages to
// apply and tells which of them it applies.
#include "families/grolt/accessoryManager.h"
#include "families/grolt/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/accessories/accessoryOnRequest.h"
#include "qxmior/cal/baseCalibrationManager.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
class tGroltCalibrationManager : public tPXIe_QVBaseCalibrationManager,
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
    std::vector<f64> volts = calibrator->getDataPoints(status);
    if (status.isNotFatal()) points = std::make_unique<nQXAVL100::tValue<std::vector<f64>>>(std::move(volts));
  }

 private:
  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {
        {eOperation::setup, calibrationStep::setUpGrolt, 0, call<&tGroltCalibrationManager::setup>},
        {eOperation::adjust, calibrationStep::adjustGrolt, calibrationProcedure::adjust,
         call<&tGroltCalibrationManager::adjust>}};
    return steps;
  }
  void setup(tCalibrationContext& context, Status& status) {
    const tGroltCalibrator::tStep step{.measurement = context.getI32(attribute::inputMeasurementType, status),
                                       .channels = resolveInputs(context, status),
                                       .high = context.getF64(attribute::inputMaximum, status),
                                       .low = context.getF64(attribute::inputMinimum, status),
                                       .excitation = context.getF64(attribute::excitationValue, status)};
    if (prepareCalibrator(status)) calibrator->setup(step, status);
  }
  void adjust(tCalibrationContext& context, Status& status) {
    isAdjusted = true;
    const f64 volts = context.getF64(calibrationKey::referenceVoltage, status);
    if (prepareCalibrator(status)) calibrator->adjust(volts, status);
  }
  bool prepareCalibrator(Status& status);  // false after an error

  tPXIe_QVBaseCalibrationLoader* getLoader() override { return &loader; }
  bool isReadyToCommit(u32, Status& status) override {
    return prepareCalibrator(status) && calibrator->isReadyToCommit(status);
  }
  void forgetCalibrators() override { calibrator.reset(); }

  tGroltCalibrationLoader loader;
  std::unique_ptr<tGroltCalibrator> calibrator;  // from the first step of a session to its end
  tAccessoryOnRequest<tGroltCalAccessoryRuntimeManager> accessory;
};

bool tGroltCalibrationManager::prepareCalibrator(Status& status) {
  if (calibrator || status.isFatal()) return status.isNotFatal();
  loader.initialize(*driver, *caps, false, status);
  loader.loadFromEEPROM(storage, false, status);
  std::vector<Wide> names;
  for (u32 channel = 0; channel < tGroltCalibrator::kChannels; ++channel) {
    const auto* found = channels.findChannelRecordByIndex(channel, status);
    if (found) names.push_back(channels.deviceName + u"/" + Wide(found->name));
  }
  if (status.isFatal()) return false;
  calibrator = std::make_unique<tGroltCalibrator>(*driver, loader, caps->input->resolution, std::move(names));
  return true;
}

static const auto registration = registered<tGroltCalibrationManager>("nOSTRA100::tGroltCalibrationManager");
}  // namespace nOSTRA100
