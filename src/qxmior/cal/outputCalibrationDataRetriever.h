#pragma once
// Where the constants that correct the levels of analog outputs come from: the calibration loader of the family.
#include "platform/qxmxdfu/driverProxy.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRAX100 {
struct iAOCalibrationDataRetriever : virtual Object {
  virtual void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps, bool isSimulated,
                          Status& status) = 0;
  virtual void loadCalibrationData(Status& status) = 0;  // not of a simulated device
  // The reference is 0 for a current and 1 for a voltage; codes per ampere or volt.
  virtual f64 getCodeOffset(u32 reference, Status& status) = 0;
  virtual f64 getCodesPerUnit(u32 reference, Status& status) = 0;
  // Replaces the coefficients by {c0, c1}: corrected level = c0 + c1 * level
  virtual void getCalibrationCoefficients(std::vector<f64>& coefficients, u32 reference, u32 channel,
                                          Status& status) = 0;
};
}  // namespace nOSTRAX100
