#pragma once
// A calibration manager that can tell whether constants have changed.
#include "platform/qxmdbgu/status.h"

namespace nOSTRA100 {
struct iChecksummingCalibrationManager {  // beside the calibration manager's interface
  virtual ~iChecksummingCalibrationManager() = default;
  virtual std::string getCalibrationChecksum(Status& status) = 0;  // over all constants of the device
};
}  // namespace nOSTRA100
