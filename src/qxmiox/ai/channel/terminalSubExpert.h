#pragma once
// What an input channel is connected to, and what it measures there.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
class tPXIe_QV_AITerminalSubExpert {
 public:
  void initialize(tMIOAttributeMap& map, const tPhysicalChannelConfiguration& configuration,
                  const nOSTRALP100::tDeviceCaps& caps, Status& status);

  const Wide& getChannelName() const { return channelName; }                     // "ai0"
  const Wide& getDeviceName() const { return deviceName; }                       // "Dev1"
  const nOSTRALP100::tChannelCaps* getChannelRecord() const { return channel; }  // null: not on this device
  i32 getMeasurementType() const { return measurementType.desired; }
  u32 getUsage(Status& status) const;  // the same as an index of the connector tables
  u32 getMeasurementClass() const;     // of namespace measurementClass

  // The internal signal that is measured in place of the connector; null: the connector.
  const nOSTRALP100::tTerminal* resolveTerminal(Status& status);
  u32 getTerminalModeCode(Status& status);     // that signal as a code for the device; 1: the connector
  u32 getTerminalConfigIndex(Status& status);  // of namespace terminalIndex

  tAttribute<Name> inputSource{attribute::inputSource};
  tAttributeEnum<nQXVDXA100::tTerminalConfiguration> terminalConfiguration{attribute::inputTerminalConfiguration};
  tAttribute<Name> fullName{attribute::physicalChannelName};
  tAttributeEnum<nQXVDXA100::tUsageTypeAI> measurementType{attribute::inputMeasurementType};

  u64 rangeKey = 0;  // 1 + position of the chosen excitation: some take input ranges away

 private:
  std::span<const nOSTRALP100::tTerminal> terminals;
  Wide channelName, deviceName;
  const nOSTRALP100::tChannelCaps* channel = nullptr;
};
}  // namespace nOSTRAX100
