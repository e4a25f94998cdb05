#pragma once
// Synchronizes modules with delta-sigma converters. One of them, the clock master, gives its sync pulse and its
// triggers to the others. Which module can do that, and where its signals leave it, is what the derived strategies
// know.
#include "qxmiox/numbers.h"
#include "qxmiox/sync/baseSyncStrategy.h"

namespace nOSTRAX100 {
struct tSyncPlaces {  // of the errors of one strategy
  std::string_view file = {};
  u32 noStartTrigger = 0, noPulseSource = 0, noPulseAttribute = 0, pretriggerRange = 0, sampleRange = 0, noMaster = 0,
      noDevice = 0, noEngine = 0, noEngineList = 0, rateNotTaken = 0, delaysDiffer = 0;
};

class tDSABaseSyncStrategy : public tBaseSyncStrategy {
 public:
  bool canSynchronize(Status& status) override;
  void verify(Status& status) override;
  void commit(Status& status) override;
  Object* getDeviceInterface(const Class& type, Status& status) override;

 protected:
  tDSABaseSyncStrategy(const tSyncPlaces& places, i32 outsidePulse) : places(places), outsidePulse(outsidePulse) {}

  virtual bool accepts(i32 channelType, Status& status) = 0;  // 0: the channels are of several types
  virtual bool canMaster(const tSyncDevice& device, Status& status) const = 0;
  virtual bool takesFastClock(u32 device, Status& status) const = 0;  // of the backplane: 100 MHz instead of 10
  // A terminal from which others take a signal of this device, by the attribute that names it.
  virtual Name getTerminal(const tSyncDevice& owner, i32 attribute, Status& status) const = 0;
  virtual void shareEngine(Status&) {}
  virtual void settleEngine(const tSyncDevice& /*owner*/, Status&) {}  // whose terminals are asked for next
  virtual void settleReferenceTrigger(Status& status);
  virtual void shareClocksOnVerify(Status&) {}
  virtual void align(Status& status) = 0;  // the devices, each of which has settled its timing by now
  virtual void followPulse(u32 device, const Name& pulse, Status& status);
  virtual Name getStartTrigger(u32 /*device*/, const Name& ofMaster, Status&) const { return ofMaster; }
  virtual i64 getPretriggerOffset(u32 device, i64 shift, Status& status) const = 0;  // samples

  // Steps of the derived strategies
  void shareClocks(Status& status);
  void shareStartTrigger(Status& status);
  void alignPretriggerSamples(Status& status);
  void refuseRate(f64 ofTask, Status& status) const;
  void checkOwnRate(const tSyncDevice& device, f64 ofTask, Status& status) const;
  void alignStarts(Status& status);
  void alignEngineDelays(Status& status);
  void shareClockDivisor(bool isOneNeeded, Status& status);
  void resetLowRateMode(Status& status);
  void checkChannels(Status& status);

  template <class T>
  tAttribute<T>* findShadow(i32 id, Status& status) {
    return dynamic_cast<tAttribute<T>*>(shadows.getAttribute(id, status));
  }
  // What the task reports, without a change of the user's wish.
  template <class T>
  void report(i32 id, const std::type_identity_t<T>& value, Status& status) {
    auto* shadow = castAttribute<tAttribute<T>>(shadows.getAttribute(id, status), status);
    if (status.isFatal()) return;
    shadow->setValue(value, status);
    shadow->verified = 1;
  }
  void markSettled(std::initializer_list<i32> ids, Status& status);
  template <class T>
  std::vector<tAttribute<T>*> getOfChannels(i32 id, const std::vector<Name>& names, Status& status) const {
    std::vector<iAttribute*> found;
    if (!names.empty()) channels->getChannelAttributes(id, names, found, status);
    std::vector<tAttribute<T>*> typed;
    for (iAttribute* one : found) typed.push_back(castAttribute<tAttribute<T>>(one, status));
    return status.isFatal() ? std::vector<tAttribute<T>*>() : typed;
  }
  std::vector<Name> getChannelNames(Status& status) const;

  const tSyncDevice& getClockMaster() const { return devices[clockMaster.index]; }
  const tSyncDevice& getTriggerMaster() const { return devices[referenceTrigger.owner.index]; }
  // A pulse from outside makes a follower of the clock master, too.
  bool isDriver(u32 device) const { return !hasOutsidePulse && device == clockMaster.index; }
  bool isTriggerMaster(u32 device) const { return device == referenceTrigger.owner.index; }

  const tSyncPlaces& places;
  tTerminalOwner clockMaster;
  bool hasOutsidePulse = false;  // the user says where the sync pulse comes from
  bool isInput = false;          // what the channels are

 private:
  i32 getChannelType(Status& status) const;
  void chooseClockMaster(Status& status);
  void checkOutsidePulse(Status& status);
  void shareStartTriggerType(Status& status);
  void shareReferenceTrigger(Status& status);
  void alignEngineRates(Status& status);
  void checkPretriggerSamples(const tSyncDevice& device, i64 wanted, i64 offset, Status& status) const;
  i32 getEdge(const tSyncDevice& owner, i32 ofOutput, i32 ofInput, bool isOutside, Status& status) const;
  template <class T>
  void shareTaskValue(i32 id);

  const i32 outsidePulse;  // the clock master's attribute that then names the pulse for the task
};
}  // namespace nOSTRAX100
