#pragma once
// One of the 32 inputs, or the temperature sensor of the terminal block for their cold junctions.
#include "families/lumik/calibrationLoader.h"
#include "families/lumik/digitalFilter.h"
#include "families/lumik/settings.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/dsa/channelAttributes.h"

namespace nOSTRAX100 {
inline constexpr u32 kColdJunctionChannel = 32;  // behind the inputs

class tLumikChannelExpert : public tPXIe_QV_AIBaseChannelExpert, private tResampledChannelAttributes {
 public:
  void update(Status& status) override;
  void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;
  u32 getChannelNumber(Status& status) override;

  bool isColdJunction() const;
  void checkColdJunction(Status& status);  // only one terminal block has the sensor
  void fillChannelConfigEntry(nOSTRA100::tLumikCalibrationLoader& constants, nOSTRA100::tLumikChannelEntry& entry,
                              Status& status);

  tLumikDigitalFilterSubExpert filter;

 private:
  void registerAttributes(Status& status) override;
  void scaleSample(Status& status) override;
  void obeyTerminalBlock(Status& status);

  tAttribute<Name> coldJunctionChannel{attribute::coldJunctionChannel};
  tAttribute<i32> coldJunctionCapability{attribute::coldJunctionCapability};
  tAttribute<i32> coldJunctionSensorType{attribute::coldJunctionSensorType};
  tAttribute<i32> shuntLocation{attribute::currentShuntLocation};  // of models that measure currents, as the next one
  tAttribute<f64> shuntResistance{attribute::currentShuntResistance};
};
}  // namespace nOSTRAX100
