#pragma once
#include "qxmiox/transfer/baseDMADataTransferExpert.h"

namespace nOSTRAX100 {
// The chip fetches the samples from a buffer in the host's memory.
class tBufferedOutput : public tPXIe_QVBaseDMADataTransferExpert {
 public:
  tBufferedOutput();
  void initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVTimingExpertAccessor& timing,
                  Status& status) override;
  void commit(Status& status) override;

 private:
  nQXTOLK3X100::iOutputDataTransferSubExpert* output = nullptr;  // the base owns it
};
}  // namespace nOSTRAX100
