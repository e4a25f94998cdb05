#pragma once
// Registers of the chip that supervisors reach directly.
#include "platform/qxmxdfu/settingsRecord.h"
#include "platform/qxvdxfu/settingsManager.h"

namespace nQXTOLK3R100 {
struct iRegisterBus {  // byte offsets inside the block's window
  virtual ~iRegisterBus() = default;
  virtual u8 read8(u32 address, Status&) = 0;
  virtual u16 read16(u32 address, Status&) = 0;
  virtual u32 read32(u32 address, Status&) = 0;
  virtual void write32(u32 address, u32 value, Status&) = 0;
};
enum : u32 { kInputWindow = 0, kDataWindow = 1, kOutputWindow = 2 };
iRegisterBus* getChipWindow(const Guid& device, u32 window, Status&);  // borrowed; written beside the simulated modules

struct iMappedIOSupervisor : virtual Object {    // found as a peer by primitive id, never owned
  virtual iRegisterBus* getRegisterBus() = 0;    // window of the record's subsystem; null unless programmed
  virtual iRegisterBus* getDataWindowBus() = 0;  // read16 or read32 at 0 takes the next input sample
};

namespace nResourceNames {
inline constexpr char kPLLResource[] = "PLL", kSubsystemWithStreamCircuitMappedIO[] = "StreamCircuitMappedIO",
                      kOutputMappedIO[] = "AOMappedIO";
}
struct tMappedIOSettings : tSettingsRecord<tMappedIOSettings> {
  nQXMRL100::tGeneralIdentifier identifier;  // its component name chooses the window
  static auto fields(auto& s) { return std::tie(s.identifier); }
};
}  // namespace nQXTOLK3R100

namespace nQXTOLK3X100 {
class tMappedIOSettingsManager {
 public:
  // The record belongs to a supervisor of the host process, hence to its environment. Reserves the id.
  void initialize(nQXMEL200::iTaskFacade*, const Env& deviceSide, const Env& hostProcess,
                  const nQXMRL100::tGeneralIdentifier&, u32 simulated, Status&);
  u32 getRuntimePrimitiveID() const { return manager.getID(); }
  void deploy(Status& status, u32 /*mode*/) { manager.commit(status); }
  void remove(Status& status) { manager.remove(status); }
  void setConciergePrimitiveSupervisorID(u32, Status&) {}  // the simulated chip is never shared

 private:
  tSettingsManager<nQXTOLK3R100::tMappedIOSettings> manager;
};
}  // namespace nQXTOLK3X100
