#pragma once
// An input for a position sensor: the module excites its primary side with a sine and reads the other side as a ratio.
#include <map>

#include "families/fendra/calibrationLoader.h"
#include "families/fendra/settings.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/dsa/channelAttributes.h"

namespace nOSTRAX100 {
// Channels with the same amplitude and frequency follow the synthesizer of the first of them.
using tSharedExcitations = std::map<std::pair<u32, u32>, u8>;

class tFendraChannelExpert : public tPXIe_QV_AIBaseChannelExpert, tDelayAttributes {
 public:
  void describeTriggerChannel(tInputRangeRecord& description, Status& status) override;

  // The constants are a copy: what a calibration takes out of them is back at the next commit.
  void fillChannelConfigEntry(nOSTRA100::tFendraCalibrationLoader constants, tSharedExcitations& excitations,
                              nOSTRA100::tFendraChannelEntry& entry, Status& status);
  void fillFaultDetection(nOSTRA100::tFendraFaultDetectionSettings& record, Status& status);

 private:
  void registerAttributes(Status& status) override;
  void fillExcitation(nOSTRA100::tFendraCalibrationLoader& constants, tSharedExcitations& excitations,
                      nOSTRA100::tFendraChannelEntry& entry, Status& status);

  tAttributeEnum<nQXVDXA100::tExcitationSource> excitationSource{attribute::excitationSource};
  tAttribute<f64> amplitude{attribute::excitationValue};      // volts
  tAttribute<f64> frequency{attribute::excitationFrequency};  // Hz
  tAttributeEnum<nQXVDXA100::tExcitationDCorAC> excitationCoupling{attribute::excitationCoupling};
  tAttributeEnum<nQXVDXA100::tExcitationVoltageOrCurrent> excitationKind{attribute::excitationKind};
  tAttributeEnum<nQXVDXA100::tACExcitWireMode> wireMode{attribute::acExcitationWireMode};
  tAttributeEnum<nQXVDXA100::tSense> sense{attribute::sense};
  tAttribute<u32> faultDetectionEnable{attribute::faultDetectionEnable};
  tAttribute<u32> constantResetMask{attribute::constantResetMask};
  tAttribute<u32> attribute12542{12542}, attribute12549{12549};
};
}  // namespace nOSTRAX100
