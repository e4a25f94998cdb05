#pragma once
// Raw access to a module's storage for calibrating tools. The accessors of the families add their constants to it.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/eepromRuntimeManager.h"

namespace nOSTRA100 {
class tPXIe_QVBaseFlashAccessor : public virtual iPXIe_QVFlashAccessor {
 public:
  QXORB_EXPORTS
  void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps, bool isSimulated,
                  Status& status) override;
  void readRaw(std::span<std::byte> destination, u32 address, Status& status) override;
  void writeRaw(std::span<const std::byte> bytes, u32 address, Status& status) override;
  u32 getRegion0Address(Status& status) override;  // these four answer 0xFFFFFFFF on an errored status
  u32 getRegion0Size(Status& status) override;
  u32 getRegion1Address(Status& status) override;
  u32 getRegion1Size(Status& status) override;

 protected:
  tMIOEEPROMRuntimeManager storage;

 private:
  tStorageExtent queryRegion(i32 region, Status& status);
};
}  // namespace nOSTRA100
