// Calibrates the inputs, the outputs and the clock of the R573 and R574, alone or with signals from outside.
#include <optional>

#include "families/r573/outputCalibration.h"
#include "families/r573/outputDelay.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/timebaseCalibrator.h"
#include "qxmior/cal/twoAreaCalibrationManager.h"
#include "qxmior/device/eepromProbe.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kBothAreas[] = {value::externalCalibrationArea, value::selfCalibrationArea};
constexpr auto kSelfArea = std::span(kBothAreas).last<1>();
}  // namespace

class tPXIe_R573CalibrationManager : public tTwoAreaCalibrationManager<tPXIe_R573CalibrationLoader> {
  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {
        {eOperation::adjust, calibrationStep::adjustR573, calibrationProcedure::adjust,
         call<&tPXIe_R573CalibrationManager::adjustWithReference>},
        {eOperation::adjust, calibrationStep::adjustR573Timebase, calibrationProcedure::adjust,
         call<&tPXIe_R573CalibrationManager::adjustTimebase>}};
    return steps;
  }
  void adjustWithReference(tCalibrationContext& context, Status& status) {
    const f64 rms = context.getF64(calibrationKey::referenceValue, status);
    if (status.isFatal()) return;
    isIncomplete = true;
    measure(status, [&](Status& own) {
      calibrateLevels(rms, kBothAreas, own);
      isIncomplete = own.isFatal();
      calibrateR573OutputDelays(*driver, *caps, loader, channels.deviceName, kBothAreas, own);
    });
  }
  void adjustTimebase(tCalibrationContext& context, Status& status) {
    const f64 frequency = context.getF64(calibrationKey::referenceValue, status);
    measure(status, [&](Status& own) {
      tTimebaseCalibrator(*driver, *caps, loader, own).calibrateVCXOToReference(channels.deviceName, frequency, own);
    });
  }
  void calibrateItself(Status& status) override {
    measure(status, [&](Status& own) {
      calibrateLevels({}, kSelfArea, own);
      tTimebaseCalibrator(*driver, *caps, loader, own).calibrateVCXOToTimebase(channels.deviceName, own);
      calibrateR573OutputDelays(*driver, *caps, loader, channels.deviceName, kSelfArea, own);
    });
  }
  void applyConstants(Status& status) override {  // for tones that the outputs make without a sample clock
    send<>(*driver, kDriverCmdSetVCXOCalDac, status, u32{loader.getCodeInForce(status)});
  }
  void measure(Status& status, const auto& step);
  void calibrateLevels(const std::optional<f64>& outsideRms, std::span<const u32> areas, Status& status);
};

// Tasks take their constants from the store. Those of a session are there only while a step measures: no other task may
// find them, nor whoever comes after a tool that went away.
void tPXIe_R573CalibrationManager::measure(Status& status, const auto& step) {
  const std::string host = driver->getHostname(status);
  const auto found = loader.getCalibrationBlob(), stored = readCalBlob(channels.device, host, status);
  if (status.isFatal()) return;
  withOwnStatus(status, [&](Status& own) {
    loader.mirrorToStore(own);
    if (own.isNotFatal()) step(own);
    writeCalBlob(channels.device, host, stored, own);
  });
  if (status.isFatal()) {
    withOwnStatus(status, [&](Status& own) {
      loader.setCalibrationBlob(found, own);
      writeCalBlob(channels.device, host, stored, own);
    });
  }
  // The clock goes back to its old code. Meanwhile somebody else may have calibrated the module.
  Status dropped;
  withOwnStatus(dropped, [&](Status& own) { runEEPROMProbe(*caps, *driver, false, own); });
}

void tPXIe_R573CalibrationManager::calibrateLevels(const std::optional<f64>& outsideRms, std::span<const u32> areas,
                                                   Status& status) {
  AtExit rest(status, [&](Status& own) { driveOutputsToZero(*driver, channels.deviceName, own); });
  tR573InternalSignals signals(*driver, channels.deviceName, status);
  const f64 reference = outsideRms ? measureR573Reference(signals, *outsideRms, status)
                                   : loader.getReferenceVoltage(value::externalCalibrationArea, status);
  tR573InputCalibration inputs(signals, caps->input->frontEnd, loader);
  tR573OutputCalibration outputs(signals, *caps->output, loader);
  inputs.measure(reference, status);
  outputs.measure(inputs, status);
  for (const u32 area : areas) {
    if (outsideRms) loader.setReferenceVoltage(area, static_cast<f32>(reference), status);
    inputs.write(area, status);
    outputs.write(area, status);
  }
  loader.mirrorToStore(status);
  calibrateR573CommonMode(signals, loader, areas, status);
}

static const auto registration = registered<tPXIe_R573CalibrationManager>("nOSTRA100::tPXIe_R573CalibrationManager");
}  // namespace nOSTRA100
