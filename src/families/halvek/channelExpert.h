#pragma once
// One of the 32 inputs, or one of the 32 inner signals that the converters can read for a calibration.
#include "families/halvek/calibrationLoader.h"
#include "families/halvek/settings.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"

namespace nOSTRAX100 {
class tHalvekChannelExpert : public tPXIe_QV_AIBaseChannelExpert {
 public:
  u32 getChannelNumber(Status& status) override;  // the inner signals follow the inputs
  u32 getConverter(Status& status) { return getChannelNumber(status) % caps->input->converterCount; }
  i32 getAutoZeroMode(Status& status) { return read(autoZeroMode, status); }
  bool isCombined(Status& status) { return read(combined, status) != 0; }

  void update(Status& status) override;
  void reportDifferentRange(tHalvekChannelExpert& earlier, Status& status);  // on the same converter
  void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;
  void fillChannelConfigEntry(nOSTRA100::tHalvekCalibrationLoader& constants, nOSTRA100::tHalvekScanEntry& entry,
                              Status& status);
  using tPXIe_QV_AIBaseChannelExpert::getRange;

 private:
  void registerAttributes(Status& status) override;
  void scaleSample(Status& status) override;
  void readConstants(nOSTRA100::tHalvekCalibrationLoader& constants, u32 range, Status& status);

  tAttributeEnum<nQXVDXA100::tRawDataCompressionType> compression{attribute::rawDataCompressionType};
  tAttributeEnum<nQXVDXA100::tAINativeUnits> nativeUnits{attribute::inputNativeUnits};
  tAttribute<u32> combined{attribute::combinedInputs};  // with the input sixteen channels further on
  tAttributeEnum<nQXVDXA100::tCurrentShuntResistorLocation> shuntLocation{attribute::currentShuntLocation};
  tAttribute<f64> shuntResistance{attribute::currentShuntResistance};

  f64 zeroOffset = 0;          // volts, added before the polynomial
  std::vector<f64> linearity;  // of volts, lowest first; empty: nominal scaling
  nQXMSEL200::tInputPolynomialScaleExpression polynomial;
};
}  // namespace nOSTRAX100
