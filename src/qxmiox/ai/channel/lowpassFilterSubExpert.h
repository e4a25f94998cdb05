#pragma once
// The analog lowpass filter of an input channel.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
class tPXIe_QV_AILowpassFilterSubExpert {
 public:
  void initialize(tMIOAttributeMap& map, const nOSTRALP100::tDeviceCaps& caps, Status& status);
  void commit(Status& status);
  u32 getSetting() const { return setting; }  // 0 off, 1 the highest cutoff, and so on down

 private:
  std::span<const f64> cutoffs;
  tAttribute<u32> enable{attribute::lowpassEnable};
  tAttribute<f64> cutoff{attribute::lowpassCutoffFrequency};
  u32 setting = 0;
};
}  // namespace nOSTRAX100
