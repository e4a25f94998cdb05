#pragma once
// Where the polynomials that turn converter codes into volts come from.
#include "foundation/physicalValue.h"
#include "platform/qxmhwcfu/configuration.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRAX100 {
struct iAICalibrationDataRetriever : virtual Object {
  virtual void initialize(nQXMHWCF100::tDeviceObjectRef device, const nOSTRALP100::tDeviceCaps& caps, Status&) = 0;
  virtual void loadCalibrationData(Status&) = 0;
  // Appends the coefficients, lowest power first. The polynomial is 1 to 4; the channel is the physical one, "ai3".
  virtual void getScalingCoefficients(std::vector<f64>& coefficients, const tInterval& range, u32 polynomial,
                                      std::u16string_view channel, Status&) = 0;
};
}  // namespace nOSTRAX100
