#pragma once
// Samples are read when the host asks for them, whether it or the sample clock starts their conversion.
#include "qxmior/settings/input.h"
#include "qxmiox/transfer/programmedDataTransferExpert.h"

namespace nOSTRAX100 {
class tPXIe_QV_AIOnDemandDataTransferExpert
    : public tProgrammedDataTransferExpert<eDirection::input, nOSTRA100::tInputImmediateTransferSettings> {
 public:
  void commit(Status& status) override;
  u32 getStreamPrimitiveID() override { return settings.getID(); }

 protected:
  void bindSettings(Status& status) override;
  virtual void fillRecord(bool isOnDemand, Status& status);

 private:
  void settleMechanism(bool isOnDemand, Status& status);
  void refuseCompression(Status& status);
  bool settleMemoryMapping(bool isOnDemand, u64 bufferSize, Status& status);
  void settleWaitMode(bool isMapped, Status& status);
  void commitRecords(bool isMapped, Status& status);
};
}  // namespace nOSTRAX100
