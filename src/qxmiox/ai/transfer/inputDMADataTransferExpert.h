#pragma once
// Samples go through a buffer in the host's memory, which the module fills by itself.
#include "qxmiox/transfer/baseDMADataTransferExpert.h"

namespace nOSTRAX100 {
class tPXIe_QV_AI_DMADataTransferExpert : public tPXIe_QVBaseDMADataTransferExpert {
 public:
  explicit tPXIe_QV_AI_DMADataTransferExpert(u32 streamCode = 0);
  void commit(Status& status) override;

 private:
  struct tAcquisition;
  void bind(Status& status) override;
  tAcquisition readAcquisition(Status& status);
  void checkWholeWords(u64 samples, Status& status);

  const u32 streamCode;
  nQXTOLK3X100::iInputDataTransferSubExpert* input = nullptr;  // owned by the base
};
}  // namespace nOSTRAX100
