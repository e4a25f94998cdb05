// Calibrates the inputs, the outputs and the clock of the R573 and R574, alone or with signals from outside.
#include <optional>

#include "families/r573/outputCalibration.h"
#include "families/r573/outputDelay.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/timebaseCalibrator.h"
#include "qxmior/cal/twoAreaCalibrationManager.h"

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
    const tConstants before = getConstants(status);
    calibrateLevels(rms, kBothAreas, status);
    isIncomplete = status.isFatal();
    calibrateR573OutputDelays(*driver, *caps, loader, channels.deviceName, kBothAreas, status);
    if (status.isFatal()) putBack(before, status);
  }
  void adjustTimebase(tCalibrationContext& context, Status& status) {
    const f64 frequency = context.getF64(calibrationKey::referenceValue, status);
    if (status.isFatal()) return;
    tTimebaseCalibrator(*driver, *caps, loader, status)
        .calibrateVCXOToReference(channels.deviceName, frequency, status);
  }
  void calibrateItself(Status& status) override {
    calibrateLevels({}, kSelfArea, status);
    tTimebaseCalibrator(*driver, *caps, loader, status).calibrateVCXOToTimebase(channels.deviceName, status);
    calibrateR573OutputDelays(*driver, *caps, loader, channels.deviceName, kSelfArea, status);
  }
  void calibrateLevels(const std::optional<f64>& outsideRms, std::span<const u32> areas, Status& status);

  void storeConstants(u32 area, Status& status) override {
    tTwoAreaCalibrationManager::storeConstants(area, status);
    if (status.isFatal()) return withOwnStatus(status, [&](Status& own) { withdrawCopy(own); });
    committed.clear();
  }
  void revertConstants(Status& status) override;
  void tryConstants(Status& status);
  void withdrawCopy(Status& status);

  std::vector<std::byte> committed;  // the last copy, while the store has constants that were never committed
};

void tPXIe_R573CalibrationManager::tryConstants(Status& status) {  // tasks take them from the store
  if (status.isFatal()) return;
  if (committed.empty()) committed = readCalBlob(channels.device, driver->getHostname(status), status);
  loader.mirrorToStore(status);
}
// A module that doesn't answer, or has lost an area, takes its constants from the store.
void tPXIe_R573CalibrationManager::withdrawCopy(Status& status) {
  if (!committed.empty()) writeCalBlob(channels.device, driver->getHostname(status), committed, status);
  if (!isSessionOpen()) committed.clear();
}
void tPXIe_R573CalibrationManager::revertConstants(Status& status) {
  const bool isTried = !committed.empty();
  withdrawCopy(status);
  Status reading;
  loader.loadFromEEPROM(storage, false, reading);
  if (isTried && reading.isFatal()) return loader.restoreFromStore(status);
  status.merge(reading);
}

void tPXIe_R573CalibrationManager::calibrateLevels(const std::optional<f64>& outsideRms, std::span<const u32> areas,
                                                   Status& status) {
  if (loader.replaceErasedLevels(status)) tryConstants(status);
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
  tryConstants(status);
  calibrateR573CommonMode(signals, loader, areas, status);
}

static const auto registration = registered<tPXIe_R573CalibrationManager>("nOSTRA100::tPXIe_R573CalibrationManager");
}  // namespace nOSTRA100
