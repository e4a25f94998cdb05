// Calibrates the six inputs for voltage and charge with signals from outside, and their clock with a tone.
#include "families/nessik/inputCalibrator.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/loadedCalibrationManager.h"
#include "qxmior/cal/vcxoCalibrator.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
// Looks for the clock code at which a tone of known frequency is measured correctly, and releases
// the task it used.
class tNessikTimebaseCalibrator : public tResamplingDSA_VCXOCalibrator {
 public:
  using tResamplingDSA_VCXOCalibrator::tResamplingDSA_VCXOCalibrator;
  u16 calibrateVCXOToReference(const Wide& deviceName, f64 frequency, Status& status) {
    // Declared before the search, so the task is destroyed on return whether or not the search
    // succeeded. The cleanup gets a status of its own.
    AtExit free(status, [&](Status& own) { task.destroy(own); });
    return findCodeForTone(deviceName, frequency, status).code;
  }
};
}  // namespace

// Maps the steps of a calibration session to methods. Selecting inputs and taking points share one
// calibrator, which lives from step to step; the timebase step uses a temporary one. Results go to
// the loader.
class tNessikCalibrationManager : public tLoadedCalibrationManager<tNessikCalibrationLoader> {
  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {
        {eOperation::setup, calibrationStep::setUpNessik, 0, call<&tNessikCalibrationManager::selectInputs>},
        {eOperation::adjust, calibrationStep::adjustInput, calibrationProcedure::adjust,
         call<&tNessikCalibrationManager::adjustInputs>},
        {eOperation::adjust, calibrationStep::adjustTimebase, calibrationProcedure::adjust,
         call<&tNessikCalibrationManager::adjustTimebase>}};
    return steps;
  }
  // The indices and the measurement type are read first. If that fails, prepareCalibrator()
  // returns false and nothing is selected.
  void selectInputs(tCalibrationContext& context, Status& status) {
    std::vector<u32> indices = resolveInputs(context, status);
    const i32 measurement = context.getI32(attribute::inputMeasurementType, status);
    if (!prepareCalibrator(status)) return;
    inputs->select(context.getChannelListString(status), std::move(indices), measurement, status);
  }
  // Takes one point per call. The three reads share a status, so a single check in
  // prepareCalibrator() covers them.
  void adjustInputs(tCalibrationContext& context, Status& status) {
    const f64 reference = context.getF64(calibrationKey::referenceValue, status);
    const f64 decibels = context.getF64(attribute::inputGain, status);
    const i32 coupling = context.getI32(attribute::coupling, status);
    if (prepareCalibrator(status)) inputs->takePoint(reference, decibels, coupling, status);
  }
  void adjustTimebase(tCalibrationContext& context, Status& status) {
    const f64 frequency = context.getF64(calibrationKey::referenceValue, status);
    if (status.isFatal()) return;
    // Independent of the input calibrator, so this step needs no selected inputs. If the search
    // fails, the status keeps the loader from writing the code.
    const u16 code = tNessikTimebaseCalibrator(*driver, *caps, status)
                         .calibrateVCXOToReference(channels.deviceName, frequency, status);
    loader.setVCXOCalDacValue(value::externalCalibrationArea, code, status);
  }
  // Creates the calibrator at the first call and reuses it afterwards. An existing calibrator does
  // not hide an earlier error: the result is still false. If listing the inputs fails, the pointer
  // stays null and a later call without an error tries again.
  bool prepareCalibrator(Status& status) {  // false after an error
    if (inputs || status.isFatal()) return status.isNotFatal();
    std::vector<Wide> names;
    listInputs(channels.deviceName, names, status);
    if (status.isNotFatal()) {
      inputs = std::make_unique<tNessikAICalibrator>(*driver, caps->input->frontEnd, loader, std::move(names));
    }
    return status.isNotFatal();
  }

  // A session that adjusted just the timebase has no input calibrator and must not be held up by
  // one.
  bool isReadyToCommit(u32, Status& status) override { return !inputs || inputs->isReadyToCommit(status); }
  void forgetCalibrators() override { inputs.reset(); }

  std::unique_ptr<tNessikAICalibrator> inputs;  // from the first step of a session to its end
};

static const auto registration = registered<tNessikCalibrationManager>("nOSTRA100::tNessikCalibrationManager");
}  // namespace nOSTRA100
