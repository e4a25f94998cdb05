#pragma once
// The filter behind each converter. It always runs: where nobody wants one, it lets everything through.
#include "qxmior/settings/blocks.h"
#include "qxmiox/ai/dsa/digitalFilter.h"

namespace nOSTRAX100 {
class tLumikDigitalFilterSubExpert : public tResamplingDSA_AIDigitalFilterSubExpert {
 public:
  tLumikDigitalFilterSubExpert();
  void commit(Status& status) override;
  bool checkSameFilterSettings(const tResamplingDSA_AIDigitalFilterSubExpert& other, Status& status) const override;

  // Of the filter that the last commit chose
  f64 getGainFactor(Status& status) const;  // makes up for what the filter takes away
  u64 getSinglePointDelay() const { return design ? design->singlePointDelay : 0; }
  void fillFilterRecord(nOSTRA100::tWordListsEntry& record, Status& status);

  static u32 getLongestDelay();  // samples
};
}  // namespace nOSTRAX100
