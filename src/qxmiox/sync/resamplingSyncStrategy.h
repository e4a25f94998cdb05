#pragma once
// What both strategies for resampling modules do. The clock master's terminals have the number of its timing engine, so
// it must have settled its timing before the others can follow.
#include "qxmiox/sync/dsaSyncStrategy.h"
#include "qxmiox/sync/moduleClasses.h"

namespace nOSTRAX100 {
class tResamplingSyncStrategy : public tDSABaseSyncStrategy {
 public:
  void verify(Status& status) override;

 protected:
  explicit tResamplingSyncStrategy(const tSyncPlaces& places)
      : tDSABaseSyncStrategy(places, attribute::syncPulseSource) {}

  virtual eSyncClass classifyModule(const tSyncDevice& device, Status& status) const = 0;
  virtual bool fitTogether(Status& status) const = 0;
  virtual bool isRateKept(f64 actual, f64 wanted) const = 0;
  virtual bool makesUpForDelay(u32 /*device*/) const { return true; }
  virtual void recordName(Status&) {}
  virtual void settleChannels(Status& status) { checkChannels(status); }

  void align(Status& status) override;
  bool accepts(i32 channelType, Status& status) override;
  bool canMaster(const tSyncDevice& device, Status& status) const override;
  Name getTerminal(const tSyncDevice& owner, i32 attribute, Status& status) const override;
  void shareEngine(Status& status) override;
  void settleEngine(const tSyncDevice& owner, Status& status) override;
  i64 getPretriggerOffset(u32 device, i64 shift, Status& status) const override;

  bool has(eSyncClass wanted) const { return std::ranges::find(classes, wanted) != classes.end(); }
  std::vector<eSyncClass> classes;  // of the devices, since the last look whether they fit together

 private:
  void checkClasses(Status& status);
  void chooseEngine(const tSyncDevice& device, Status& status);
  void takeBackChannelDelays(Status& status);
  void alignSampleRate(Status& status);
  void alignChannelDelays(Status& status);
};
}  // namespace nOSTRAX100
