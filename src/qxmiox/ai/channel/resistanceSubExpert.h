#pragma once
// The wiring of a resistance: with 2, 3 or 4 wires.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
class tAIResistanceSubExpert {
 public:
  void initialize(tMIOAttributeMap& map, const nOSTRALP100::tDeviceCaps& caps, Status& status);
  void validateResistanceConfiguration(i32& wires, Status& status);  // unchanged after an error

 private:
  const nOSTRALP100::tResistanceCaps* resistance = nullptr;
  tAttributeEnum<nQXVDXA100::tResistanceConfiguration> configuration{attribute::resistanceConfiguration};
};
}  // namespace nOSTRAX100
