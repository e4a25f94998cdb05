#pragma once
// Every sample clock takes one scan, which the task writes before the next one.
#include "families/sarnix/programmedOutputs.h"
#include "qxmiox/timing/waitForSampleClock.h"

namespace nOSTRAX100 {
class tAORefactorTimingExpert;

class tSinglePointOutput : public tProgrammedOutput<nOSTRA100::tOutputHWTSPControllerSettings> {
 public:
  void commit(Status& status) override;
  void removeSettings(Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;  // waits for the clock, once there was a commit

 private:
  void bindSettings(Status& status) override;
  tAORefactorTimingExpert* output = nullptr;
  nQXTOLK3X100::tMappedIOSettingsManager streamMappedIO;
  std::unique_ptr<tWaitForNextSampleClockExpert> sampleClock;
};
}  // namespace nOSTRAX100
