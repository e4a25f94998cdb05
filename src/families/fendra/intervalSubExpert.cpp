// The range of a position sensor. A sensor answers with a part of its excitation, so the higher that is, the smaller
// the ratio that the converter can take.
#include "platform/qxmdbgu/create.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
namespace {
constexpr f64 kLargestInput = 8.088;  // volts

// Sets the range from the excitation alone. The limits asked for are only checked against it and
// then replaced by it.
class tFendraIntervalSubExpert : public iPXIe_QV_AIIntervalSubExpert {
 public:
  void initialize(tMIOAttributeMap& map, iTaskFacade*, iPXIe_QV_AIChannelExpertAccessor& accessor,
                  const nOSTRALP100::tDeviceCaps&, Status& status) override {
    // validate reads the excitation through this accessor, so initialize has to run before it.
    channel = &accessor;
    map.registerAttributes(status, minimum, maximum, rangeLow, rangeHigh, resolutionUnits, resolution, lengthUnits,
                           lvdtSensitivity, lvdtSensitivityUnits, angleUnits, rvdtSensitivity, rvdtSensitivityUnits);
  }

  void validate(Status& status) override {
    const f64 excitation = readAttribute<f64>(channel->getAttribute(attribute::excitationValue, status), status);
    // Leaves before the division, as the excitation may not have been read.
    if (status.isFatal()) return;
    // 1 V gives 8.088, 7 V gives about 1.155. The channel ranges keep the excitation between 1 and
    // 7 V, so the divisor is not zero.
    const f64 largest = kLargestInput / excitation;
    constexpr f64 tolerance = 1e-7;
    rangeLow.setValue(-largest, status);
    rangeHigh.setValue(largest, status);
    // The requested limits have to be checked first: the setValue calls below put the full range
    // into minimum and maximum, after which a request outside it could no longer be noticed.
    channel->validateScaledRange(minimum, {-largest, largest}, tolerance, maximum.id, 1, status);
    channel->validateScaledRange(maximum, {-largest, largest}, tolerance, minimum.id, 1, status);
    minimum.setValue(-largest, status);
    maximum.setValue(largest, status);
  }

  // Shares its variable with getResultScale and getRequestScale, so a write through one of the
  // references changes all three.
  f64& getCodeOffset() override { return none; }
  f64& getCodeWeight() override { return codeWeight; }
  const nOSTRALP100::tRange* getSelectedInterval() override { return nullptr; }  // there is one front end range
  u32& getScalingFlag() override { return isScaled; }
  u32 isInverted() override { return 0; }
  f64& getResultScale() override { return none; }
  f64& getRequestScale() override { return none; }

 private:
  iPXIe_QV_AIChannelExpertAccessor* channel = nullptr;
  // With 2^-26, a code of 67108864 is the ratio 1.
  f64 codeWeight = 0x1p-26, none = 0;
  u32 isScaled = 0;

  tAttribute<f64> minimum{attribute::inputMinimum}, maximum{attribute::inputMaximum};
  tAttribute<f64> rangeLow{attribute::inputRangeLow}, rangeHigh{attribute::inputRangeHigh};
  tAttribute<i32> resolutionUnits{attribute::inputResolutionUnits};
  tAttribute<f64> resolution{attribute::inputResolution};
  tAttributeEnum<nQXVDXA100::tLengthUnits> lengthUnits{attribute::lengthUnits};
  tAttribute<f64> lvdtSensitivity{attribute::lvdtSensitivity};
  tAttributeEnum<nQXVDXA100::tLVDTSensitivityUnits> lvdtSensitivityUnits{attribute::lvdtSensitivityUnits};
  tAttributeEnum<nQXVDXA100::tAngleUnits> angleUnits{attribute::angleUnits};
  tAttribute<f64> rvdtSensitivity{attribute::rvdtSensitivity};
  tAttributeEnum<nQXVDXA100::tRVDTSensitivityUnits> rvdtSensitivityUnits{attribute::rvdtSensitivityUnits};
};

const auto registration = registered<tFendraIntervalSubExpert>("nOSTRAX100::tFendraIntervalSubExpert");
}  // namespace
}  // namespace nOSTRAX100
