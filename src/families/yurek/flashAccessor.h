#pragma once
// Lets a calibrating tool read and write the constants of the isolated 600 V inputs. The module keeps each by itself,
// so there is no image of them: they wait in the module until they are transferred.
#include "qxmior/cal/flashAccessor.h"

namespace nOSTRA100 {
class tYurekFlashAccessor : public tPXIe_QVBaseFlashAccessor, public virtual iCalConstantAccessor {
 public:
  QXORB_EXPORTS
  void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& record, bool isSimulated,
                  Status& status) override;
  void writeDefaultConstants(Status& status) override;  // of the external area
  void transferConstants(u32 direction, Status& status) override;

  // Ranges from 0: 10, 5, 2 and 1 V to both sides. Volts a code; volts
  f32 getAIGainCalConstant(i32 area, u32 channel, u32 range, Status& status);
  void setAIGainCalConstant(i32 area, u32 channel, u32 range, f32 value, Status& status);
  f32 getAIOffsetCalConstant(i32 area, u32 channel, u32 range, Status& status);
  void setAIOffsetCalConstant(i32 area, u32 channel, u32 range, f32 value, Status& status);
  // One byte a channel, not more than the module has
  void getTrimPotValues(i32 area, std::span<u8> values, Status& status);
  void setTrimPotValues(i32 area, std::span<const u8> values, Status& status);

 private:
  bool select(i32 area, bool isThere, u32 line, Status& status);  // false: an error, and nothing is sent
  bool hasConstant(u32 channel, u32 range) const;
  f32 read(u32 kind, i32 area, u32 channel, u32 range, u32 line, Status& status);
  void write(u32 kind, i32 area, u32 channel, u32 range, f32 value, u32 line, Status& status);

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
};
}  // namespace nOSTRA100
