// Calibrates the modules that carry a source and a voltage reference of their own. A session holds the storage, where
// new constants wait for their commit; while source and inputs are in use, the driver keeps others from the module.
#include <cmath>
#include <optional>

#include "foundation/digest.h"
#include "foundation/hostName.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/baseCalibrationManager.h"
#include "qxmior/cal/calibrationDate.h"
#include "qxmior/cal/driverScope.h"
#include "qxmior/cal/hcal/boardCalibrator.h"
#include "qxmior/cal/managers/checksummingCalibrationManager.h"
#include "qxmior/device/eepromProbe.h"

namespace nOSTRA100 {
// Runs self-calibration and external adjustment, stores their results and calculates a checksum
// over the external constants. Measurements begin with beginMeasurements, which creates the
// calibrator and its helpers on first use, opens the source and tells the driver that the hardware
// is taken. New constants stay pending in the storage until storeConstants adds temperature and
// date, ends the measurements and commits. isAdjusted and isIncomplete tell whether a session's
// pending constants may be stored, and isDeviceHeld makes sure that the hold on the driver is
// given back.
class tHCalCalibrationManager : public tPXIe_QVBaseCalibrationManager,
                                public virtual nQXCAL110::iCalibrationDataPointStrategy,
                                public iChecksummingCalibrationManager {
 public:
  tHCalCalibrationManager()
      : tPXIe_QVBaseCalibrationManager({.facts = {.noSelfDate = code::noSelfCalibrationDate,
                                                  .noSelfTemperature = code::noSelfCalibrationTemperature,
                                                  .isDriverTold = true},
                                        .isStorageHeld = true}) {}
  // A destructor has nobody to report to, so errors end in a local status. Source and task are
  // closed before the driver hears that the hardware is free.
  ~tHCalCalibrationManager() override {
    Status dropped;
    endMeasurements(dropped);
    releaseDevice(dropped);
  }

  void initialize(nQXMRL120::tDriverProxy& device, Status& status) override {
    // The qualified call is needed: this class overrides initializeCollector with a refusal.
    tPXIe_QVBaseCalibrationManager::initializeCollector(device, status);
  }
  void initializeCollector(nQXMRL120::tDriverProxy&, Status& status) override { refuse(status); }
  Object* getInterface(const Class& type, Status& status) override {
    const bool isOwn = type == nQXORB100::classOf<nQXCAL110::iCalibrationDataPointStrategy>();
    return isOwn ? ___ORBGetTObject() : tPXIe_QVBaseCalibrationManager::getInterface(type, status);
  }
  void getCalibrationDataPoints(tCalibrationContext&, std::unique_ptr<nQXAVL100::iValue>&, Status& status) override {
    refuse(status);
  }

  void selfCalibrate(Status& status) override;
  void resetSelfCalibration(Status& status) override;
  std::string getCalibrationChecksum(Status& status) override;

 private:
  static void refuse(Status& status) { raise(status, {code::calibrationNotSupported}); }

  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {{eOperation::adjust, calibrationStep::adjustWithReference,
                                       calibrationProcedure::adjust,
                                       call<&tHCalCalibrationManager::adjustWithReference>}};
    return steps;
  }
  void adjustWithReference(tCalibrationContext& context, Status& status);

  void endSession(Status& status) override { releaseDevice(status); }
  void storeConstants(u32 area, Status& status) override;
  void revertConstants(Status& status) override { endMeasurements(status); }  // what waits goes with the session
  void forgetCalibrators() override {
    // The calibrator goes first, because its library holds references to the source and the tasks.
    calibrator.reset();
    source.reset();
    tasks.reset();
  }

  void beginMeasurements(Status& status);
  void endMeasurements(Status& status);
  void releaseDevice(Status& status);
  void commit(bool isCopied, Status& status);
  void mirror(Status& status);

  bool isDeviceHeld = false;  // the driver waits to hear that the hardware is free again
  std::optional<tAICalibrationTaskManager> tasks;
  std::optional<tCalSourceRuntimeManager> source;
  std::unique_ptr<tHCalBoardCalibrator> calibrator;  // uses both
};

void tHCalCalibrationManager::beginMeasurements(Status& status) {
  if (status.isFatal()) return;
  // Created once and kept for later measurements. If creation fails, calibrator stays empty and
  // the next call builds all three anew.
  if (!calibrator) {
    tasks.emplace(*driver, channels.deviceName, *caps);
    source.emplace(channels.device, driver->getHostname(status));
    auto made = createAs<tHCalBoardCalibrator>(caps->calibration.boardCalibrator, status);
    if (made) made->initialize(storage, *tasks, *source, *caps, *driver, status);
    if (status.isNotFatal()) calibrator = std::move(made);
  }
  if (!source->isOpen()) source->openRuntime(0, status);
  // A second call within the same hold must not announce it again, since releaseDevice sends only
  // one end.
  if (isDeviceHeld) return;
  send<>(*driver, kDriverCmdBeginTEDSAccess, status);
  isDeviceHeld = status.isNotFatal();
}
void tHCalCalibrationManager::endMeasurements(Status& status) {
  // The source closes under a status of its own, so that an earlier error does not keep it open.
  // The objects themselves stay for the next beginMeasurements.
  if (source) withOwnStatus(status, [&](Status& own) { source->closeRuntime(own); });
  if (tasks) tasks->destroyTask(status);
}
void tHCalCalibrationManager::releaseDevice(Status& status) {
  if (!isDeviceHeld) return;
  withOwnStatus(status, [&](Status& own) {
    send<>(*driver, kDriverCmdEndTEDSAccess, own);
    // If the end command fails, the flag stays set, and a later call, at the latest the
    // destructor, tries again.
    isDeviceHeld = own.isFatal();
  });
}

// It belongs before or after a session: the commit stores a good adjustment, too, which may still be cancelled.
void tHCalCalibrationManager::selfCalibrate(Status& status) {
  tPXIe_QVBaseCalibrationManager::selfCalibrate(status);
  if (status.isFatal()) return;
  // Self-calibration is refused when the driver's host is not this computer. beginMeasurements
  // then does nothing, as the status is already errored.
  if (!isLoopbackHost(driver->getHostname(status), status)) raise(status, {code::internalInconsistency});
  Status ending;  // what fails at the end does not take the new constants back
  AtExit release(ending, [&](Status& own) { releaseDevice(own); });
  beginMeasurements(status);
  // True only for a session whose adjustment ran to its end. Its pending constants are kept, even
  // if the self-calibration fails.
  const bool isSessionReady = isAdjusted && !isIncomplete;
  {
    tStorageAccess access(storage, tStorageAccess::query, ending);
    status.merge(ending);
    // Constants of an adjustment that failed must not be stored along.
    if (storage.isHeld() && !isSessionReady) storage.dropPending(status);
    storage.selectArea(value::selfCalibrationArea, status);
    // The calibrator may be empty after an error, so the status is tested before it is used.
    if (status.isNotFatal()) nQXORB100::guarded(status.code, [&] { calibrator->selfCalibrate(status); });
    finishExternalCalibration(closeAction::store, value::selfCalibrationArea, status);
    // Without a finished adjustment, whatever this failed run left pending is dropped, so that a
    // later commit cannot pick it up.
    if (status.isFatal() && storage.isHeld() && !isSessionReady) storage.dropPending(ending);
  }
  if (status.code == code::calibrationFailed) {
    // Replaces the measuring code's general error with one that names the operation;
    // adjustWithReference does the same for its own.
    status.clear();
    raise(status, {code::selfCalibrationFailed});
  }
}

void tHCalCalibrationManager::adjustWithReference(tCalibrationContext& context, Status& status) {
  constexpr f64 lowest = 5, highest = 8.5;  // volts
  const f64 reference = context.getF64(calibrationKey::referenceValue, status);
  // Set before anything can fail, so each early exit leaves the session marked as incomplete. Only
  // an adjustment without error clears it.
  isIncomplete = true;
  // 5 and 8.5 V themselves are accepted, 4.9 V is not. The negated form also refuses NaN.
  if (!(lowest <= reference && reference <= highest)) {
    raise(status, {code::referenceOutOfRange}, item(report::windowLow, lowest), item(report::windowHigh, highest));
  }
  beginMeasurements(status);
  if (status.isFatal()) return;
  calibrator->adjust(reference, status);
  if (status.code == code::calibrationFailed) {
    status.clear();
    raise(status, {code::adjustmentFailed});
  }
  isIncomplete = status.isFatal();
}

void tHCalCalibrationManager::storeConstants(u32 area, Status& status) {
  // An external session without an adjustment only renews the date. With one, it also stores
  // references and temperature, copies the area and updates the mirror. Self-calibration always
  // counts as new, but writes no references and copies nothing.
  const bool isExternal = area == value::externalCalibrationArea, isNew = isAdjusted || !isExternal;
  if (isNew && isExternal) {
    const auto& references = calibrator->getReferenceValues();
    // Readers of this property expect one value for each converter, so a list of another length is
    // an error.
    if (references.size() != caps->input->converterCount) raise(status, {code::calibrationFailed});
    const std::vector<f32> stored(references.begin(), references.end());
    storage.writeProperty(std::as_bytes(std::span(stored)), storage::channelReferences, status);
  }
  // The temperature is measured with the task and the calibrator, so this must come before
  // endMeasurements.
  if (isNew) storage.writeCalibrationTemperature(calibrator->readBoardTemperature(status), status);
  storage.writeCalibrationDate(getCurrentTimeSeconds(), status);
  endMeasurements(status);
  commit(isNew && isExternal, status);
  if (isNew) mirror(status);
}

// An external calibration holds for the self-calibration area, too, until the next self-calibration.
void tHCalCalibrationManager::commit(bool isCopied, Status& status) {
  tStorageWriteScope writing(*driver, status);
  storage.beginWrite(status);
  // Declared after the write scope and therefore run before that scope closes, on errors as well.
  AtExit end(status, [&](Status& own) { storage.endAccess(own); });
  // The commit comes before the copy, so that the other area receives the new external constants
  // and not the previous ones.
  storage.commitArea(status);
  if (isCopied) storage.copyExternalArea(status);
}

// The module has the new constants already. Without the copy tasks would go on with the old ones.
void tHCalCalibrationManager::mirror(Status& status) {
  if (status.isFatal()) return;
  Status first;
  // The first attempt has its own status, and its error is dropped. Only a failure of the second
  // one reaches the caller.
  runCalBlobUpdater(storage, *caps, first);
  if (first.isFatal()) runCalBlobUpdater(storage, *caps, status);
}

void tHCalCalibrationManager::resetSelfCalibration(Status& status) {
  if (!driver) raise(status, {code::notFound});
  if (status.isFatal()) return;
  tStorageAccess access(storage, tStorageAccess::query, status);
  std::vector<f32> references(caps->input->converterCount);
  storage.readProperty(std::as_writable_bytes(std::span(references)), storage::channelReferences, status);
  // The constants from outside were lost with the references. The module may still have its own.
  if (std::ranges::any_of(references, [](f32 volts) { return std::isnan(volts); })) {
    raise(status, {code::internalInconsistency});
  }
  {
    // The scopes unwind in reverse: storage access ends first, then the write scope, then the hold
    // on the driver. The mirror is updated only after all three.
    tDriverScope hold(*driver, kDriverCmdBeginTEDSAccess, kDriverCmdEndTEDSAccess, status);
    tStorageWriteScope writing(*driver, status);
    storage.beginWrite(status);
    AtExit end(status, [&](Status& own) { storage.endAccess(own); });
    storage.copyExternalArea(status);
  }
  mirror(status);
}

std::string tHCalCalibrationManager::getCalibrationChecksum(Status& status) {
  // caps is tested first, because it is empty until a device has been set up.
  if (!caps || !caps->calibration.external) refuse(status);
  if (status.isFatal()) return {};
  tStorageAccess access(storage, tStorageAccess::query, status);
  storage.selectArea(value::externalCalibrationArea, status);
  {
    storage.beginWrite(status);
    AtExit end(status, [&](Status& own) { storage.endAccess(own); });
    if (!storage.isHeld()) storage.commitArea(status);  // a session decides itself what becomes of its constants
    storage.sendCommand289(status);
  }
  const auto [size, address] = storage.queryAreaLayout(value::externalCalibrationArea, status);
  // The size comes from the module and determines the buffers below, so it is checked before they
  // are allocated.
  checkStorageSize(size, status);
  // Each entry is a size and an address. For a size of 100 at address 1000, these are 106 bytes
  // from 998, 2 bytes from 1104 and 10 bytes from 1232. The digest depends on the order of the
  // regions, so changing it changes every checksum.
  const tStorageExtent regions[] = {{size + 6, address - 2}, {2, address + size + 4}, {10, address + 2 * size + 32}};
  tSHA256 digest;
  for (const tStorageExtent& region : regions) {
    if (status.isFatal()) return {};
    std::vector<std::byte> bytes(region.size);
    storage.readBlock(bytes, region.address, status);
    digest.update(bytes);
  }
  std::string text = toBase64(digest.finish());
  // SHA-256 gives 32 bytes, which Base64 writes as 44 characters with one padding sign; 43 remain.
  text.pop_back();  // the padding
  return status.isFatal() ? std::string() : text;
}

static const auto registration = registered<tHCalCalibrationManager>("nOSTRA100::tHCalCalibrationManager");
}  // namespace nOSTRA100
