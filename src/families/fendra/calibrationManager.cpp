// The module for position sensors calibrates itself. A session from outside only tells that it was checked.
#include "families/fendra/calibrator.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/baseCalibrationManager.h"

namespace nOSTRA100 {
class tFendraCalibrationManager : public tPXIe_QVBaseCalibrationManager {
 public:
  tFendraCalibrationManager() : tPXIe_QVBaseCalibrationManager({.isTemperatureAlwaysTaken = true}) {}
  void selfCalibrate(Status& status) override {
    if (!driver) raise(status, {code::calibrationFailed});
    if (status.isFatal()) return;
    loader.loadFromEEPROM(storage, false, status);
    if (status.isFatal()) return;
    const std::vector<std::byte> before = loader.getCalibrationBlob();
    nQXORB100::guarded(status.code, [&] {
      measureConstants(status);
      storeConstants(value::selfCalibrationArea, status);
    });
    if (status.isFatal()) withOwnStatus(status, [&](Status& own) { restoreConstants(before, own); });
  }

 private:
  void measureConstants(Status& status) {
    tFendraCalibrator calibrator(*driver, channels.deviceName, loader);
    for (const auto step : {&tFendraCalibrator::calibrateExcitation, &tFendraCalibrator::calibrateSecondaryGain,
                            &tFendraCalibrator::calibrateInputOffset}) {
      (calibrator.*step)(status);
      if (status.isFatal()) return;
      loader.mirrorToStore(status);
    }
  }
  // The store comes first: a module that has lost an area takes it from there. The module may have new constants, too.
  void restoreConstants(const std::vector<std::byte>& before, Status& status) {
    Status copying, reading;
    loader.setCalibrationBlob(before, copying);
    loader.mirrorToStore(copying);
    loader.loadFromEEPROM(storage, false, reading);
    if (reading.isFatal() || loader.getCalibrationBlob() == before) return;
    loader.setCalibrationBlob(before, status);
    loader.storeToEEPROM(storage, status);
  }

  tPXIe_QVBaseCalibrationLoader* getLoader() override { return &loader; }

  tFendraCalibrationLoader loader;
};

static const auto registration = registered<tFendraCalibrationManager>("nOSTRA100::tFendraCalibrationManager");
}  // namespace nOSTRA100
