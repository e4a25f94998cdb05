#pragma once
#include "qxmiox/ao/sarnix/programmedOutput.h"
#include "qxmiox/timing/waitForSampleClock.h"

namespace nOSTRAX100 {
class tAORefactorTimingExpert;

// Every sample clock takes one scan, which the task writes before the next one.
class tSinglePointOutput : public tProgrammedOutput<nOSTRA100::tOutputHWTSPControllerSettings> {
 public:
  void initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVTimingExpertAccessor& timing,
                  Status& status) override;
  void commit(Status& status) override;
  void removeSettings(Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;  // waits for the clock, once there was a commit

 private:
  void removeMappedSettings(Status& status);

  iTaskFacade* store = nullptr;
  tAORefactorTimingExpert* output = nullptr;
  tSettingsManager<nOSTRA100::tOutputHWTSPControllerSettings> mappedSettings;  // a second one, in this process
  nQXTOLK3X100::tMappedIOSettingsManager mappedIO, streamMappedIO;
  std::unique_ptr<tWaitForNextSampleClockExpert> clockWaiter;
};
}  // namespace nOSTRAX100
