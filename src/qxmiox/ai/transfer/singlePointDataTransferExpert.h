#pragma once
#include "qxmiox/timing/waitForSampleClock.h"
#include "qxmiox/transfer/programmedDataTransferExpert.h"

namespace nOSTRAX100 {
// Every sample clock delivers one scan, which the host reads before the next one.
class tPXIe_QV_AI_HWTSPDataTransferExpert
    : public tProgrammedDataTransferExpert<nOSTRA100::tInputHWTSPControllerSettings> {
 public:
  void initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVTimingExpertAccessor& timing,
                  Status& status) override;
  void commit(Status& status) override;
  void removeSettings(Status& status) override;
  u32 getStreamPrimitiveID() override { return streamID; }
  Object* getInterface(const Class& type, Status& status) override;  // the wait for the next sample clock

 private:
  void settleMechanism(Status& status);
  void settleBufferSize(Status& status);
  bool settleMemoryMapping(Status& status);
  void settleWaitModes(bool isMapped, Status& status);
  void fillRecord(Status& status);

  iTaskFacade* runtime = nullptr;
  u32 streamID = 0xFFFFFFFF;
  tWaitForNextSampleClockExpert sampleClock;
};
}  // namespace nOSTRAX100
