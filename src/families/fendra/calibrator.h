#pragma once
// Measures the constants of the module for position sensors with its own excitation. Internal switches connect both
// sides of each input to the excitation or to ground. The constants go into the loader; the experts of the measurement
// read them from the configuration store, so each step needs those of the step before it there.
#include "families/fendra/calibrationLoader.h"
#include "qxmior/cal/internalTask.h"

namespace nOSTRA100 {
class tFendraCalibrator {
 public:
  tFendraCalibrator(nQXMRL120::tDriverProxy& driver, const Wide& device, tFendraCalibrationLoader& loader)
      : driver(driver), device(device), loader(loader) {}

  void calibrateExcitation(Status& status);
  void calibrateSecondaryGain(Status& status);
  void calibrateInputOffset(Status& status);

 private:
  // Both tasks are committed, and do their work from then on. The bits are those of tFendraCalibrationLoader::eReset.
  void excite(tInternalTask& sensors, f64 frequency, u32 withoutConstants, Status& status);
  void connect(tInternalTask& converters, const Name& primary, const Name& secondary, Status& status);
  std::vector<f64> readConverters(const Name& source, Status& status);
  std::vector<f64> readSensors(tInternalTask& sensors, Status& status);

  nQXMRL120::tDriverProxy& driver;
  const Wide device;
  tFendraCalibrationLoader& loader;
};
}  // namespace nOSTRA100
