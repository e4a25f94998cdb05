#pragma once
// The manager of modules that calibrate themselves. Their loader keeps the constants of the self-calibration beside
// those of the last calibration from outside. A self-calibration belongs before or after a session: it stores whatever
// the session has found so far.
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/baseCalibrationManager.h"

namespace nOSTRA100 {
template <class Loader>
class tTwoAreaCalibrationManager : public tPXIe_QVBaseCalibrationManager {
 public:
  explicit tTwoAreaCalibrationManager(const tCalibrationRules& rules = {.isSelfAreaStamped = true})
      : tPXIe_QVBaseCalibrationManager(rules) {}

  void initializeCollector(nQXMRL120::tDriverProxy& device, Status& status) override {
    tPXIe_QVBaseCalibrationManager::initializeCollector(device, status);
    if (status.isFatal()) return;
    loader.initialize(*driver, *caps, false, status);
    loader.loadFromEEPROM(storage, false, status);
  }
  void selfCalibrate(Status& status) override {
    if (!driver) raise(status, {code::calibrationFailed});
    if (status.isFatal()) return;
    const tConstants before = getConstants(status);
    calibrateItself(status);
    finishExternalCalibration(closeAction::store, value::selfCalibrationArea, status);
    // A failure ends with the constants of the module. An open session goes on with those that it has found.
    if (status.isFatal() && isSessionOpen()) putBack(before, status);
  }
  void resetSelfCalibration(Status& status) override {  // back to the calibration from outside
    if (!driver) raise(status, {code::calibrationFailed});
    if (status.isFatal()) return;
    loader.loadFromEEPROM(storage, false, status);
    loader.copyExternalToSelfCalArea(status);
    loader.storeToEEPROM(storage, status);
  }

 protected:
  virtual void calibrateItself(Status& status) = 0;  // into the images of the loader

  tPXIe_QVBaseCalibrationLoader* getLoader() override { return &loader; }
  void revertConstants(Status& status) override { loader.restoreFromStore(status); }

  // What a step may change. The store can be ahead of the module, since the tasks of the next steps read it.
  struct tConstants {
    std::vector<std::byte> loaded, stored;  // empty: not known
  };
  tConstants getConstants(Status& status) {
    const tConstants now{loader.getCalibrationBlob(),
                         readCalBlob(channels.device, driver->getHostname(status), status)};
    return status.isFatal() ? tConstants() : now;
  }
  void putBack(const tConstants& before, Status& status) {  // after an error
    if (before.loaded.empty() || before.stored.empty()) return;
    nQXMDBG100::withOwnStatus(status, [&](Status& own) {
      loader.setCalibrationBlob(before.loaded, own);
      writeCalBlob(channels.device, driver->getHostname(own), before.stored, own);
    });
  }

  Loader loader;
};
}  // namespace nOSTRA100
