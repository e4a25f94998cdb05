#pragma once
// Buffered transfer, both ways. The runtime of the chip moves the samples; this settles the attributes that depend on
// each other and tells it the result.
#include "platform/qxtolk3ru/dataTransfer.h"
#include "qxmiox/transfer/dataTransferExpert.h"

namespace nOSTRAX100 {
struct tDMAAttributes {  // where inputs and outputs keep the same setting
  i32 bufferSize = 0, secondSize = 0, memoryMapped = 0, waitMode = 0, sleepTime = 0, mechanism = 0;
};

class tPXIe_QVBaseDMADataTransferExpert : public tDataTransferExpert {
 public:
  void commit(Status& status) override;
  void removeSettings(Status& status) override;
  void addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  u32 getStreamPrimitiveID() override { return chip->getStreamPrimitiveID(); }

 protected:
  tPXIe_QVBaseDMADataTransferExpert(const tDMAAttributes& ids, u32 maximumRequestSize)
      : maximumRequestSize(maximumRequestSize), ids(ids) {}

  // In bind, with a new transfer of the chip. The stream code tells the device's streams apart.
  void bindChip(std::unique_ptr<nQXTOLK3X100::iDataTransferSubExpert> transfer, u32 streamCode, Status& status);

  const u32 maximumRequestSize;           // bytes
  u32 bytesPerScan = 0, requestSize = 0;  // set by commit of the derived expert

 private:
  void refuseOnDemandTransfer(u64 bufferSize, Status& status);

  const tDMAAttributes ids;
  std::unique_ptr<nQXTOLK3X100::iDataTransferSubExpert> chip;
};
}  // namespace nOSTRAX100
