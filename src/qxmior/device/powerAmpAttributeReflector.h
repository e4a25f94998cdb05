#pragma once
// Answers the attributes of a module that drives a power amplifier. Some are constants in its storage, the others are
// kept by a supervisor that runs from their first use on.
#include "foundation/runtimeSession.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/qxmxdfu/services.h"
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
class tPowerAmpAttributeReflector : public virtual nQXDCL100::iReadableDeviceAttributes,
                                    public virtual nQXDCL100::iWriteableDeviceAttributes {
 public:
  // The client is borrowed. It hands out the access to the constants.
  void initialize(const nOSTRALP100::tDeviceCaps& newCaps, bool isSimulatedDevice, nQXMRL120::tDriverProxy& driver,
                  nQXMRL120::iDriverClient& newClient, Status& status);

  // The context is the name of a channel.
  void getAttribute(const u32& id, std::u16string_view context, nQXAVL100::iValue& value, Status& status) override;
  void setAttribute(const u32& id, std::u16string_view context, const nQXAVL100::iValue& value,
                    Status& status) override;
  void resetAttribute(const u32& id, std::u16string_view context, Status& status) override;

 private:
  void refuse(u32 id, Status& status) const;
  const nOSTRALP100::tChannelCaps* findChannel(std::u16string_view name, Status& status) const;
  iPowerAmpCalConstantAccessor* findConstants(Status& status) const;
  void useSupervisor(u32 channel, Status& status);
  u32 readWord(u32 message, u32 channel, Status& status);
  void writeWord(u32 id, std::u16string_view context, u32 word, Status& status);

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  bool isSimulated = false;
  nQXMRL120::iDriverClient* client = nullptr;
  Guid device;
  std::string host;
  RuntimeSession session;
  u32 sessionChannel = 0;
};
}  // namespace nOSTRA100
