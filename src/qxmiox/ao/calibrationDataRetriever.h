#pragma once
// Where the constants that turn volts and amperes into converter codes come from. The calibration loader of a module
// with outputs implements it.
#include "platform/qxmxdfu/driverProxy.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRAX100 {
// `reference` is the index of the converter's reference: 0 while it puts out current, 1 voltage.
struct iAOCalibrationDataRetriever : virtual Object {
  virtual void initialize(const nOSTRALP100::tDeviceCaps& caps, nQXMRL120::tDriverProxy& device, u32 isSimulated,
                          Status&) = 0;
  virtual void loadCalibrationData(Status&) = 0;  // a simulated device has none
  virtual f64 getDACCodeOffset(u32 reference, Status&) = 0;
  virtual f64 getDACCodesPerUnit(u32 reference, Status&) = 0;
  // {c0, c1}: the converter has to be asked for c0 + c1 * value.
  virtual void getCalibrationCoefficients(std::vector<f64>& coefficients, u32 reference, u32 converter, Status&) = 0;
};
}  // namespace nOSTRAX100
