// Calibrates bridge inputs from outside: a tool chooses channels, a range and an excitation, asks for the voltages to
// apply and tells which of them it applies.
#include "families/grolt/accessoryManager.h"
#include "families/grolt/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/pointCalibrationManager.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
// The tool works in two kinds of call: a setup says what to calibrate, then each adjust delivers
// one applied voltage. What a setup chose stays in the calibrator, so the two handlers only read
// attributes from their context and pass them on.
class tGroltCalibrationManager
    : public tVoltageCalibrationManager<tGroltCalibrationLoader, tGroltCalibrator, tGroltCalAccessoryRuntimeManager> {
  std::span<const tStep> getSteps() const override {
    // Static, because the returned span still refers to this array after the call has ended.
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
    // Only the voltage is passed on. The calibrator tells by its sign and size which point it
    // belongs to, so the points may come in any order.
    const f64 volts = context.getF64(calibrationKey::referenceVoltage, status);
    if (prepareCalibrator(status)) calibrator->adjust(volts, status);
  }
  std::unique_ptr<tGroltCalibrator> createCalibrator(Status& status) override;
};

// The calibrator looks names up by channel index, so they are gathered in ascending order from
// index 0. It also keeps references to the driver and the loader, which must outlive it.
std::unique_ptr<tGroltCalibrator> tGroltCalibrationManager::createCalibrator(Status& status) {
  std::vector<Wide> names;
  for (u32 channel = 0; channel < tGroltCalibrator::kChannels; ++channel) {
    const auto* found = channels.findChannelRecordByIndex(channel, status);
    if (found) names.push_back(channels.deviceName + u"/" + Wide(found->name));
  }
  return std::make_unique<tGroltCalibrator>(*driver, loader, caps->input->resolution, std::move(names));
}

static const auto registration = registered<tGroltCalibrationManager>("nOSTRA100::tGroltCalibrationManager");
}  // namespace nOSTRA100
