#pragma once
// The managers that hold a module's constants in a loader all the time.
#include "qxmior/cal/baseCalibrationManager.h"

namespace nOSTRA100 {
template <class Loader>
class tLoadedCalibrationManager : public tPXIe_QVBaseCalibrationManager {
 public:
  using tPXIe_QVBaseCalibrationManager::tPXIe_QVBaseCalibrationManager;

  void initializeCollector(nQXMRL120::tDriverProxy& device, Status& status) override {
    tPXIe_QVBaseCalibrationManager::initializeCollector(device, status);
    reload(status);
  }
  void openExternalCalSession(const Wide& password, u32& handle, Status& status) override {
    reload(status);
    tPXIe_QVBaseCalibrationManager::openExternalCalSession(password, handle, status);
  }

 protected:
  // Since the last time another program may have calibrated the module. What an open session has found stays.
  void reload(Status& status) {
    if (driver && !isSessionOpen() && status.isNotFatal()) loader.loadFromEEPROM(storage, false, status);
  }
  tPXIe_QVBaseCalibrationLoader* getLoader() override { return &loader; }
  void revertConstants(Status& status) override {
    if constexpr (requires { loader.restoreFromStore(status); }) return loader.restoreFromStore(status);
    tPXIe_QVBaseCalibrationManager::revertConstants(status);
  }

  Loader loader;
};
}  // namespace nOSTRA100
