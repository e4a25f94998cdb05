#pragma once
// A channel of the modules whose eight inputs are isolated from each other. Polynomials from the device's calibration
// data scale its samples.
#include "qxmior/settings/blocks.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/channel/lowpassFilterSubExpert.h"
#include "ranges/table.h"

namespace nOSTRAX100 {
class tIsolatedChannelExpert : public tPXIe_QV_AIBaseChannelExpert {
 public:
  void update(Status& status) override;
  u32 getAccessoryId(Status& status) override;  // 0, too, for a signal that does not come through the accessory
  void fillChannelConfigEntry(nOSTRA100::tChannelInterfaceEntry& entry, Status& status);

 protected:
  explicit tIsolatedChannelExpert(const tRangeTable& ranges) : ranges(ranges) {}
  void registerAttributes(Status& status) override;
  void scaleSample(Status& status) override;
  virtual void obeyAccessory(u32 accessoryID, Status& status) = 0;  // before the channel commits

  f64 scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  f64 scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;

 private:
  const tRangeTable& ranges;
  tPXIe_QV_AILowpassFilterSubExpert lowpass;
  nQXMSEL200::tInputPolynomialScaleExpression polynomial;
};
}  // namespace nOSTRAX100
