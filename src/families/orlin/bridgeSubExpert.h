#pragma once
// The bridge at an input: how it is completed, and the two resistors that the module can put beside it to test it. The
// resistors are switched at once, also while the task runs.
#include "families/orlin/calibrationLoader.h"
#include "families/orlin/settings.h"
#include "platform/names.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
class tPXIe_QVOrlinBridgeSubExpert : iAttributeCommittalStrategy {
 public:
  void initialize(tMIOAttributeMap& map, iTaskFacade& context, iPXIe_QV_AIChannelExpertAccessor& channel,
                  iPXIe_QV_AIBaseDeviceExpertAccessor& device, Status& status);
  void fillBridgeEntry(const nOSTRA100::tOrlinCalibrationLoader& constants, nOSTRA100::tOrlinChannelDetail& entry,
                       Status& status);
  static bool isOfShunt(i32 id);  // an attribute that switches resistors

 private:
  struct tShunt {
    u8 resistors = 0;  // a code; 0: none
    u8 isSwitched = 0;
    f64 resistance = 0;  // that the user is told, ohms
  };
  u32 commit(iAttribute& changed, Status& status) override;
  i32 getResistanceCode(Status& status);
  tShunt chooseShunt(Status& status);

  iTaskFacade* context = nullptr;
  iPXIe_QV_AIChannelExpertAccessor* channel = nullptr;
  iPXIe_QV_AIBaseDeviceExpertAccessor* device = nullptr;
  f64 large = 0, small = 0;  // the resistors as calibrated, ohms
  tShunt inForce;

  tAttribute<f64> shuntResistance{attribute::firstShuntResistance}, actual{attribute::firstShuntActualResistance};
  tAttributeEnum<nQXVDXA100::tStrainGageBridgeType> strainGage{attribute::strainGageBridgeType};
  tAttributeEnum<nQXVDXA100::tBridgeConfiguration> configuration{attribute::bridgeConfiguration};
  tAttribute<u32> shuntEnable{attribute::shuntCalibrationEnable};
  tAttributeEnum<nQXVDXA100::tShuntCalSelect> shuntSelect{attribute::shuntCalibrationSelect};
  tAttribute<f64> nominalResistance{attribute::bridgeNominalResistance};
};
}  // namespace nOSTRAX100
