#pragma once
// Timing of delta-sigma modules whose engine resamples. One synthesizer makes the sample clock, so any rate within the
// model's limits is met; what remains is how the converters' samples get there, and by how much the filters on that way
// delay each channel.
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/settings/deferredRouting.h"
#include "qxmior/settings/input.h"
#include "qxmiox/ai/dsa/engineAttributes.h"
#include "qxmiox/ai/dsa/resampling.h"
#include "qxmiox/ai/dsa/tapSpecifier.h"
#include "qxmiox/channels/scanlist.h"
#include "qxmiox/timing/baseTimingExpert.h"
#include "qxmiox/timing/engineTerminalStrategy.h"
#include "qxmiox/timing/engineTerminals.h"
#include "qxmiox/triggers/analogTriggerSubExpert.h"
#include "qxmiox/triggers/startTriggerExpert.h"

namespace nOSTRAX100 {
struct tDelayBounds {  // seconds
  f64 low = -std::numeric_limits<f64>::max(), high = std::numeric_limits<f64>::max();
  void narrow(f64 newLow, f64 newHigh) { low = std::max(low, newLow), high = std::min(high, newHigh); }
};

class tResamplingDSABaseTimingExpert : public tPXIe_QVBaseTimingExpert, protected tEngineAttributes {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  // The device must be an iFIRFilterTapSpecifier, too.
  void update(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override;

  u32 getTimingControllerID(Status&) override { return engineSettings.getID(); }
  virtual u32 isLowRateMode(Status&) { return 0; }  // some engines have other filters for low rates
  // The task's channels as the engine counts them: most have a bit for each.
  virtual u32 getEngineMask(iPXIe_QVScanlist& channels, Status& status) { return getChannelMask(channels, status); }

  // For the record of the device, after a commit: how the engine resamples, and by how much it delays a channel.
  virtual void fillResamplerSettings(nOSTRA100::tChannelGroupEntry& entry, Status& status);
  nOSTRA100::tChannelGroupMember getChannelDelay(u32 position, iPXIe_QVChannelExpertAccessor& channel, Status& status);

 protected:
  // What derived experts replace; a commit runs the first group in this order.
  virtual std::span<const i32> getAttributeOrder(Status& status);
  virtual void validateSampleClockSource(Status& status);
  virtual f64 getRequestedSampleRate(Status& status);
  virtual void computeTiming(f64 requestedRate, iFIRFilterTapSpecifier& taps, Status& status);
  virtual tDecimation computeDecimation(f64 baseRate) const;
  virtual tResamplingRatio computeResamplingRatio(const nOSTRALP100::tBaseRate& base, Status& status) const;
  virtual void computeFilterDelay(f64 baseRate, iFIRFilterTapSpecifier& taps, Status& status);
  virtual void computeChannelDelays(f64 baseRate, Status& status);
  virtual void validateTriggers(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);
  virtual void fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);

  virtual u32 getResamplerMode(Status&) { return 0; }  // a code for the family's record
  virtual tFilterDelay getFilterDelay(u32 /*channel*/) const { return filterDelay; }
  virtual tDelayBounds getChannelDelayBounds(u32 channel, f64 baseRate) const;
  virtual f64 getSkewWindow() const { return 1 / rate.coerced; }  // by which channels may lie apart, seconds

  // The end of computeTiming, for those who replace the rest of it
  static constexpr f64 kEngineTick = 1e-8;   // seconds
  static constexpr u32 kEngineLatency = 18;  // ticks
  void spreadChannelDelays();
  void computeEngineDelay(f64 baseRate, u32 latency, Status& status);
  void reportEngineDelay(Status& status);

  f64 getPipelineDelay(u32 channel, f64 baseRate) const;  // between converter and sample clock, in sample periods

  bool isResamplerBypassed(Status& status) const;
  f64 getBaseRate() const;                                   // at which the converters deliver, Hz
  bool isDelayInPeriods(u32 channel, Status& status) const;  // the user's unit; seconds otherwise
  f64 getRequestedDelay(u32 channel, Status& status) const;  // seconds
  void addChannelNameToStatus(u32 channel, Status& status) const;
  template <class T>
  T readChannel(u32 channel, i32 id, Status& status) const {
    return readAttribute<T>(scanlist->getChannelAttribute(channel, id, status), status);
  }
  // Chosen by the user or by a synchronization strategy. What the runtime chose last time does not count.
  u32 getEngine() const { return isSet(timingEngine) ? timingEngine.coerced : kAnyEngine; }

  void addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) override;
  nOSTRA100::iDeferredRouteSpecifierCollector* getDeferredRouteCollector() override { return &deferredRouting.record; }

  iPXIe_QVScanlist* scanlist = nullptr;                                  // of the last update or commit
  bool isOutput = false;                                                 // what its channels are
  tSettingsManager<nOSTRA100::tDSATimingEngineSettings> engineSettings;  // bound by derived experts, before initialize

  tEngineClock clock;
  tDecimation decimation;
  tResamplingRatio ratio;
  u32 resamplerMode = 0;
  tFilterDelay filterDelay;        // the longest one, where channels differ
  std::vector<f64> channelDelays;  // base periods, as the next one
  f64 minimumChannelDelay = 0;
  u32 delayTicks = 0;  // of the engine, 10 ns
  u32 pretriggerCount = 0;
  u32 triggerLatency = 0;  // samples between an analog trigger and its moment in the data

  tPXIe_QV_AIAnalogTriggerSettingsStrategy triggerSettings;
  tAnalogTriggerSubExpert comparator;
  tStartTriggerExpert startTrigger;

  tAttribute<u32> timingEngine{attribute::timingEngine};
  tAttribute<u32> useUserTuningWord{attribute::useUserTuningWord};

 private:
  void bindScanlist(iPXIe_QVScanlist& channels, Status& status);
  void updateTiming(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);
  void settleTimingEngine(Status& status);
  nOSTRALP100::tBaseRate getBase() const;

  // channelDelays.cpp
  bool isDelayCompensated(u32 channel, Status& status) const;
  void settleDelayCompensation(u32 channel, Status& status);
  f64 getExtraDelay(f64 baseRate) const;
  void checkRequestedDelays(f64 baseRate, Status& status);
  void checkChannelDelays(f64 baseRate, Status& status);

  tAttribute<u32> vcxoDacCode{attribute::vcxoDacCode};
  tAttribute<u32> userTuningWord{attribute::userTuningWord};
  tAttribute<f64> userClockDivisor{attribute::userClockDivisor};
  tAttribute<i32> attribute6251{6251};
  tAttribute<u32> attribute12067{12067};
  tAttribute<f64> attribute9556{9556};

  tOutputRouteExpert sampleClockOutput, syncPulseOutput;
  tInputRouteExpert syncPulseSource{attribute::syncPulseSource};
  tSettingsManager<nOSTRA100::tDeferredRoutingSettings> deferredRouting;
  std::unique_ptr<tUnknownTimingEngineDeferredRoutingRetrievalStrategy> engineTerminals;
};
}  // namespace nOSTRAX100
