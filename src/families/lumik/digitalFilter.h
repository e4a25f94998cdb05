#pragma once
// The filter behind each converter. It always runs: where nobody wants one, it lets everything through.
#include "qxmiox/ai/dsa/digitalFilter.h"

namespace nOSTRAX100 {
class tLumikDigitalFilterSubExpert : public tResamplingDSA_AIDigitalFilterSubExpert {
 public:
  tLumikDigitalFilterSubExpert();
  void commit(Status& status);
  void checkSameFilterSettings(const tResamplingDSA_AIDigitalFilterSubExpert& other, Status& status) const;

  f64 getGainFactor(Status& status) const;  // makes up for what the filter takes away
  static u32 getLongestDelay();             // samples
};
}  // namespace nOSTRAX100
