#pragma once
// Access to the data sheet in a sensor's own memory.
#include "platform/qxmxdfu/services.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
// Each request brings the supervisor up for itself alone, so a task may use the channel between two of them.
class tTEDSRuntimeManager : public virtual nQXDCL100::iTEDSCommunicator {
 public:
  void initialize(const nOSTRALP100::tDeviceCaps& moduleCaps, const Guid& module, std::string_view moduleHost,
                  Status& status);

  void readMemory(u32 channel, u32 count, u32 address, u8* buffer, Status& status) override;
  void writeMemory(u32 channel, u32 address, u32 count, const u8* bytes, Status& status) override;
  void readBlock412(u32 channel, u8* eightBytes, Status& status) override;
  void readBlock413(u32 channel, u8* eightBytes, Status& status) override;
  void writeBlock414(u32 channel, const u8* eightBytes, Status& status) override;
  u32 readWord415(u32 channel, Status& status) override;

 private:
  class tSession;
  virtual std::string_view getComponent() const;
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  Guid device;
  std::string host;
};
}  // namespace nOSTRA100
