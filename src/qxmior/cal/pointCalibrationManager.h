#pragma once
// The managers of modules that a tool from outside calibrates point by point. Constants are read when a session takes
// its first step; they and the points that were taken are forgotten at its end.
#include "platform/qxmdbgu/errors.h"
#include "qxmior/accessories/accessoryOnRequest.h"
#include "qxmior/cal/baseCalibrationManager.h"

namespace nOSTRA100 {
template <class Loader, class Calibrator>
class tPointCalibrationManager : public tPXIe_QVBaseCalibrationManager {
 public:
  using tPXIe_QVBaseCalibrationManager::tPXIe_QVBaseCalibrationManager;

 protected:
  virtual std::unique_ptr<Calibrator> createCalibrator(Status& status) = 0;
  bool prepareCalibrator(Status& status) {  // false after an error
    if (!driver) raise(status, {code::calibrationFailed});
    if (status.isFatal() || calibrator) return status.isNotFatal();
    loader.loadFromEEPROM(storage, false, status);
    auto made = createCalibrator(status);
    if (status.isNotFatal()) calibrator = std::move(made);
    return status.isNotFatal();
  }

  tPXIe_QVBaseCalibrationLoader* getLoader() override { return &loader; }
  bool isReadyToCommit(u32, Status& status) override { return !calibrator || calibrator->isReadyToCommit(status); }
  void forgetCalibrators() override { calibrator.reset(); }

  Loader loader;
  std::unique_ptr<Calibrator> calibrator;
};

// These tell the tool which voltages to apply, and switch the accessory through which they come.
template <class Loader, class Calibrator, class Accessory>
class tVoltageCalibrationManager : public tPointCalibrationManager<Loader, Calibrator>,
                                   public virtual nQXCAL110::iCalibrationDataPointStrategy {
 public:
  Object* getInterface(const Class& type, Status& status) override {
    if (type == nQXORB100::classOf<nQXCAL110::iCalibrationDataPointStrategy>()) return this->___ORBGetTObject();
    if (type != nQXORB100::classOf<nQXCAL110::iCalibrationAccessoryManager>())
      return tPXIe_QVBaseCalibrationManager::getInterface(type, status);
    return accessory.get(this->driver.get(), this->caps, status);
  }
  void getCalibrationDataPoints(nQXCAL110::tCalibrationContext&, std::unique_ptr<nQXAVL100::iValue>& points,
                                Status& status) override {
    if (!this->prepareCalibrator(status)) return;
    std::vector<f64> volts = this->calibrator->getDataPoints(status);
    if (status.isNotFatal()) points = std::make_unique<nQXAVL100::tValue<std::vector<f64>>>(std::move(volts));
  }

 private:
  tAccessoryOnRequest<Accessory> accessory;
};
}  // namespace nOSTRA100
