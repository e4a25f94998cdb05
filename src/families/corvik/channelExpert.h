#pragma once
// A thermocouple, or one of the module's own channels: two grounds, one for each converter of the thermocouples, and
// the cold junctions with a converter of their own.
#include "qxmiox/ai/channel/autoZeroSubExpert.h"
#include "qxmiox/ai/scanning/scanningChannelExpert.h"

namespace nOSTRAX100 {
class tPXIe_QVCorvikChannelExpert : public tScanningChannelExpert {
 public:
  static constexpr u32 kThermocouples = 32;  // their numbers come first, then the grounds
  static constexpr u32 kFirstColdJunction = 34;
  static constexpr u32 kColdJunctionConverter = 2;

  u32 getChannelNumber(Status& status) override;
  u32 getConverter(Status& status) override;
  bool isRegular(Status& status) { return getChannelNumber(status) < kThermocouples; }
  u32 getDetection(Status& status) { return read(detection, status); }  // of open thermocouples

  void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;
  void checkDetection(iPXIe_QVChannelExpertAccessor& firstRegular, Status& status);
  void fillChannelConfigEntry(nOSTRA100::tChannelInterfaceEntry& entry, Status& status);
  const nQXMSEL200::iInputExpression* getInputExpressions(u32& count, Status& status) override;

  tPXIe_QV_AIAutoZeroSubExpert autoZero;
  f64 zeroOffset = 0;  // volts that the device expert measured once

 private:
  void registerAttributes(Status& status) override;
  void scaleSample(Status& status) override;

  tAttribute<Name> coldJunctionChannel{attribute::coldJunctionChannel};
  tAttributeEnum<nQXVDXA100::tCJCCapability> coldJunctionCapability{attribute::coldJunctionCapability};
  tAttributeEnum<nQXVDXA100::tCJCSensorType> coldJunctionSensor{attribute::coldJunctionSensorType};
  tAttribute<u32> detection{attribute::detectionEnable};
};
}  // namespace nOSTRAX100
