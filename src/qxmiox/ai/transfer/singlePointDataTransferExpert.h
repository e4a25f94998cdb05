#pragma once
// Every sample clock delivers one scan, which the host reads before the next one.
#include "qxmior/settings/input.h"
#include "qxmiox/timing/waitForSampleClock.h"
#include "qxmiox/transfer/programmedDataTransferExpert.h"

namespace nOSTRAX100 {
class tPXIe_QV_AI_HWTSPDataTransferExpert
    : public tProgrammedDataTransferExpert<eDirection::input, nOSTRA100::tInputHWTSPControllerSettings> {
 public:
  void commit(Status& status) override;
  void removeSettings(Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;  // the wait for the next sample clock

 private:
  void bindSettings(Status& status) override;
  void settleMechanism(Status& status);
  void settleBufferSize(Status& status);
  bool settleMemoryMapping(Status& status);
  void settleWaitModes(bool isMapped, Status& status);
  void fillRecord(Status& status);

  tWaitForNextSampleClockExpert sampleClock;
};
}  // namespace nOSTRAX100
