#pragma once
// The filter behind the converters that works at high sample rates: a ready-made one, or coefficients of the user.
#include "qxmior/settings/blocks.h"
#include "qxmiox/ai/dsa/digitalFilter.h"

namespace nOSTRAX100 {
class tNessikResamplingDSATimingExpert;

class tNessikDigitalFilterSubExpert : public tResamplingDSA_AIDigitalFilterSubExpert {
 public:
  tNessikDigitalFilterSubExpert();
  void initialize(tMIOAttributeMap& map, tNessikResamplingDSATimingExpert* timing, Status& status);

  void chooseFilter(Status& status);  // as the user wants it, before the channels are updated
  void commit(Status& status) override;
  void fillFilterEntry(nOSTRA100::tWordListsEntry& entry, Status& status);

 private:
  void useCoefficients(Status& status);

  tNessikResamplingDSATimingExpert* engine = nullptr;
  tFilterDesign custom;
  std::vector<u32> quantized;  // half of the user's coefficients, that in the middle first
};
}  // namespace nOSTRAX100
