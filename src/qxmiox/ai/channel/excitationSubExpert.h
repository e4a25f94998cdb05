#pragma once
// The excitation of the sensor at an input channel: none, an external one, or one that the module produces.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
class tAIExcitationSubExpert {
 public:
  using tExcitation = const tTaggedPhysicalValue*;  // one of namespace nOSTRALP100::excitation, told apart by address

  virtual ~tAIExcitationSubExpert() = default;
  void initialize(tMIOAttributeMap& map, iPXIe_QV_AIChannelExpertAccessor& channel,
                  const nOSTRALP100::tDeviceCaps& caps, Status& status);

  // Chooses the excitation. Ranges of resistances and ratios are per excitation, so the interval sub-expert learns its
  // value here; validate it afterwards. The usage is the measurement as an index of the connector tables.
  tExcitation validateExcitation(iPXIe_QV_AIIntervalSubExpert& interval, u32 usage, Status& status);
  tExcitation getChosen() const { return chosen; }  // by the last validation

 protected:
  // For modules that produce more values than the listed ones: may choose the excitation and give its exact value.
  virtual void chooseExcitationValue(f64& /*value*/, f64 /*requested*/, tExcitation& /*chosen*/, i32 /*unit*/,
                                     Status&) {}

  tAttributeEnum<nQXVDXA100::tExcitationSource> source{attribute::excitationSource};
  tAttribute<f64> requestedValue{attribute::excitationValue};
  tAttribute<f64> actualValue{attribute::excitationActualValue};
  tAttributeEnum<nQXVDXA100::tExcitationVoltageOrCurrent> kind{attribute::excitationKind};
  tAttributeEnum<nQXVDXA100::tExcitationDCorAC> coupling{attribute::excitationCoupling};
  tAttribute<u32> isMeasuredExcited{attribute::excitedMeasurement};

 private:
  using tAllowed = std::vector<tExcitation>;
  void settle(iPXIe_QV_AIIntervalSubExpert& interval, u32 usage, Status& status);
  void settleWithout(Status& status);
  tAllowed collectAllowed(u32 usage, Status& status) const;
  f64 choose(const tAllowed& allowed, f64 wanted, Status& status);  // -> its value
  f64 chooseInternal(const tAllowed& allowed, f64 wanted, i32 unit, Status& status);
  void reportSource(const tAllowed& allowed, Status& status) const;

  iPXIe_QV_AIChannelExpertAccessor* channel = nullptr;
  const nOSTRALP100::tFrontEndCaps* frontEnd = nullptr;
  tExcitation chosen = &nOSTRALP100::excitation::unset;
};
}  // namespace nOSTRAX100
