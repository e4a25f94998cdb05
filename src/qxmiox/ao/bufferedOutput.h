#pragma once
// The chip fetches the samples from a buffer in the host's memory.
#include "qxmiox/transfer/baseDMADataTransferExpert.h"

namespace nOSTRAX100 {
class tBufferedOutput : public tPXIe_QVBaseDMADataTransferExpert {
 public:
  tBufferedOutput();
  void commit(Status& status) override;

 protected:
  virtual u32 getFIFOBytes(u32 /*channels*/) const;

 private:
  void bind(Status& status) override;
  nQXTOLK3X100::iOutputDataTransferSubExpert* output = nullptr;  // the base owns it
};
}  // namespace nOSTRAX100
