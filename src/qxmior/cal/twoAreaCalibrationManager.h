#pragma once
// The manager of modules that calibrate themselves. Their loader keeps the constants of the self-calibration beside
// those of the last calibration from outside. A self-calibration belongs before or after a session: it stores whatever
// the session has found so far.
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/loadedCalibrationManager.h"
#include "qxmior/device/eepromProbe.h"

namespace nOSTRA100 {
template <class Loader>
class tTwoAreaCalibrationManager : public tLoadedCalibrationManager<Loader> {
  using tBase = tLoadedCalibrationManager<Loader>;

 public:
  explicit tTwoAreaCalibrationManager(const tCalibrationRules& rules = {.isSelfAreaStamped = true}) : tBase(rules) {}

  void selfCalibrate(Status& status) override {
    if (!driver) raise(status, {code::calibrationFailed});
    reload(status);
    if (status.isFatal()) return;
    const std::vector<std::byte> before = loader.getCalibrationBlob();
    withOwnStatus(status, [&](Status& own) { calibrateItself(own); });
    finishExternalCalibration(closeAction::store, value::selfCalibrationArea, status);
    // A failure ends with the constants of the module. An open session goes on with those that it has found.
    if (status.isFatal() && isSessionOpen()) {
      withOwnStatus(status, [&](Status& own) { loader.setCalibrationBlob(before, own); });
    }
  }
  void resetSelfCalibration(Status& status) override {  // back to the calibration from outside
    if (!driver) raise(status, {code::calibrationFailed});
    if (status.isFatal()) return;
    Loader stored;  // what an open session has found is not yet meant to last
    stored.initialize(*driver, *caps, false, status);
    stored.loadFromEEPROM(storage, false, status);
    stored.copyExternalToSelfCalArea(status);
    stored.storeToEEPROM(storage, status);
    if (isSessionOpen()) loader.copyExternalToSelfCalArea(status);
    withOwnStatus(status, [&](Status& own) { runEEPROMProbe(*caps, *driver, false, own); });
  }
  u32 getExternalCalibrationInterval(Status& status) override {  // of the module itself, if it keeps one
    if constexpr (requires { loader.getExternalCalibrationInterval(status); }) {
      constexpr u32 erased = 0xFFFFFFFF;
      const u32 months = loader.getExternalCalibrationInterval(status);
      if (months != erased) return months;
    }
    return tBase::getExternalCalibrationInterval(status);
  }

 protected:
  virtual void calibrateItself(Status& status) = 0;  // into the images of the loader

  using tBase::caps, tBase::driver, tBase::storage, tBase::loader;
  using tBase::reload, tBase::isSessionOpen, tBase::finishExternalCalibration;
};
}  // namespace nOSTRA100
