#pragma once
// The lowpass filter of tasks that read single points. Others have none.
#include "qxmior/settings/blocks.h"
#include "qxmiox/ai/dsa/digitalFilter.h"

namespace nOSTRAX100 {
class tGroltHWTSPLowpassDigitalFilterSubExpert : public tResamplingDSA_AIDigitalFilterSubExpert {
 public:
  tGroltHWTSPLowpassDigitalFilterSubExpert();
  void commit(Status& status) override;
  void fillFilterRecord(nOSTRA100::tWordListsEntry& record, Status& status);
  u64 getSinglePointDelay() const { return design->singlePointDelay; }  // of the filter that the last commit chose

 private:
  void refuseSettings(Status& status);
};
}  // namespace nOSTRAX100
