#pragma once
#include "qxmiox/transfer/programmedDataTransferExpert.h"

namespace nOSTRAX100 {
// Samples are read when the host asks for them, whether it or the sample clock starts their conversion.
class tPXIe_QV_AIOnDemandDataTransferExpert
    : public tProgrammedDataTransferExpert<nOSTRA100::tInputImmediateTransferSettings> {
 public:
  void initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVTimingExpertAccessor& timing,
                  Status& status) override;
  void commit(Status& status) override;
  u32 getStreamPrimitiveID() override { return settings.getID(); }

 private:
  void settleMechanism(bool isOnDemand, Status& status);
  void refuseCompression(Status& status);
  bool settleMemoryMapping(bool isOnDemand, u64 bufferSize, Status& status);
  void settleWaitMode(bool isMapped, Status& status);
  void fillRecord(bool isOnDemand, Status& status);
  void commitRecords(bool isMapped, Status& status);
};
}  // namespace nOSTRAX100
