#pragma once
// The range of a delta-sigma output: the user asks for a gain, or for limits that the range must cover.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
class tPXIe_QV_AOIntervalSubExpert {
 public:
  void initialize(tMIOAttributeMap& map, const nOSTRALP100::tAOCaps& caps, tAttribute<i32>& outputType, Status& status);
  void resolve(Status& status);  // chooses the range and tells it in all attributes

  const nOSTRALP100::tRange* getRange() const { return range; }  // null until it is resolved
  f64 getCodeStep() const { return codeStep; }                   // volts

  tAttribute<f64> maximum{attribute::outputMaximum}, minimum{attribute::outputMinimum};

 private:
  using tRanges = std::vector<const nOSTRALP100::tRange*>;
  tRanges listRanges(i32 unit, Status& status) const;  // the widest first
  f64 getGain(const nOSTRALP100::tRange& of) const;    // in the user's unit
  const nOSTRALP100::tRange* findByGain(const tRanges& ranges, Status& status) const;
  const nOSTRALP100::tRange* findByLimits(const tRanges& ranges, i32 unit, Status& status) const;

  const nOSTRALP100::tAOCaps* caps = nullptr;
  tAttribute<i32>* outputType = nullptr;
  const nOSTRALP100::tRange* range = nullptr;
  f64 codeStep = 0;

  tAttributeEnum<nQXVDXA100::tVoltageUnits> voltageUnits{attribute::outputVoltageUnits};
  tAttribute<f64> gain{attribute::outputGain};
  tAttribute<i32> gainUnits{attribute::outputGainUnits};
  tAttribute<f64> rangeLow{attribute::dacRangeLow}, rangeHigh{attribute::dacRangeHigh};
};
}  // namespace nOSTRAX100
