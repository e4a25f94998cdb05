#pragma once
// The lowpass filter of tasks that read single points. Others have none.
#include "qxmiox/ai/dsa/digitalFilter.h"

namespace nOSTRAX100 {
class tGroltHWTSPLowpassDigitalFilterSubExpert : public tResamplingDSA_AIDigitalFilterSubExpert {
 public:
  tGroltHWTSPLowpassDigitalFilterSubExpert();
  void commit(Status& status);

 private:
  void refuseSettings(Status& status);
};
}  // namespace nOSTRAX100
