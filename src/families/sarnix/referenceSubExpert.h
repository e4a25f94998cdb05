#pragma once
// Chooses the reference of a channel's converter, and with it the range that the converter covers.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
struct tOutputSpan {  // volts or amperes
  f64 low = 0, high = 0;
};

class tAORefactorReferenceSubExpert {
 public:
  void initialize(tMIOAttributeMap& map, const nOSTRALP100::tAOCaps& caps, Status& status);
  // For the limits of the task. The user may have asked for a reference, or for one end of the range or both.
  void resolve(i32 outputType, const tOutputSpan& limits, Status& status);
  u32 getIndex() const { return index; }  // as the converter and the calibration data know the reference

  tAttribute<u32> ground{attribute::groundReference};
  tAttribute<f64> value{attribute::dacReferenceValue};
  tAttribute<f64> rangeLow{attribute::dacRangeLow}, rangeHigh{attribute::dacRangeHigh};

 private:
  f64 chooseReference(const tOutputSpan& wanted, Status& status) const;

  const nOSTRALP100::tAOCaps* caps = nullptr;
  tAttributeEnum<nQXVDXA100::tSourceSelection> source{attribute::dacReferenceSource};
  u32 index = 1;
};
}  // namespace nOSTRAX100
