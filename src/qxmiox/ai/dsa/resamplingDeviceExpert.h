#pragma once
// What the device experts of modules with a resampling engine have in common, inputs and outputs.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmiox/device/baseDeviceExpert.h"
#include "qxmiox/device/channelExpansion.h"

namespace nOSTRAX100 {
class tResamplingDSABaseDeviceExpert : public tPXIe_QVBaseDeviceExpert,
                                       public virtual iDeviceCanMasterChannelExpansion {
 public:
  Object* getInterface(const Class& type, Status& status) override;
  void addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag, Status& status) override;
  bool canMasterChannelExpansion(const Class& strategy) override;

 protected:
  // Before the timing commits: the device's clock runs as it was calibrated, unless the user chose a code.
  void tuneClock(nOSTRA100::iVCXOCalibrationDataRetriever& constants, Status& status);
  const tControlOrder& getControlOrder() override { return controlOrder::kResampled; }
};
}  // namespace nOSTRAX100
