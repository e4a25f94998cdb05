#pragma once
// The filter behind the converters that works at high sample rates: a ready-made one, or coefficients of the user.
#include "qxmiox/ai/dsa/digitalFilter.h"

namespace nOSTRAX100 {
class tNessikResamplingDSATimingExpert;

class tNessikDigitalFilterSubExpert : public tResamplingDSA_AIDigitalFilterSubExpert {
 public:
  tNessikDigitalFilterSubExpert();
  void initialize(tMIOAttributeMap& map, iPXIe_QV_AIBaseDeviceExpertAccessor& device, Status& status);

  bool isNeeded(Status& status) const;  // at the sample rate of the task
  void chooseFilter(Status& status);    // as the user wants it, before the channels are updated
  void commit(Status& status);
  void fillRecord(nOSTRA100::tWordListsEntry& record, Status& status);

 private:
  void useCoefficients(Status& status);

  tNessikResamplingDSATimingExpert* engine = nullptr;
  std::vector<u32> words;  // half of the coefficients in use, that in the middle first
  tAttribute<std::vector<f64>> coefficients{attribute::digitalFilterCoefficients};
};
}  // namespace nOSTRAX100
