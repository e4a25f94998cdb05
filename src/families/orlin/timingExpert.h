#pragma once
// Timing of delta-sigma modules without a resampler: the synthesizer that clocks the converters decides the sample
// rate. One of the module's counters can give a pulse some samples after the task has started.
#include "families/orlin/oversampling.h"
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/settings/device.h"
#include "qxmior/settings/input.h"
#include "qxmiox/ai/dsa/engineAttributes.h"
#include "qxmiox/ai/timing/timingExpert.h"
#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
class tPXIe_QV_DSATimingExpert : public tPXIe_QV_AITimingExpert, tEngineAttributes {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void update(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override;

  u32 getTimingControllerID(Status&) override { return engineSettings.getID(); }
  f64 getConverterRate() const { return clock.getConverterRate(); }  // since the last update, samples a second

 protected:
  void buildTriggerFilterLineSpecification(Status& status) override;
  void addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) override;

 private:
  template <class T>
  tPXIe_QVScanlistAttributeAccessor<T> ofChannels(i32 id, Status& status) const {
    return {scanlist, id, status};
  }
  void settleTimebase(Status& status);
  void settleLowRateMode(Status& status);
  void validateTriggersAndSampleCounts(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);
  u32 getSettlingCount() const;
  void commitCounterTask(Status& status);
  u32 getClocksPerSample(Status& status);
  void fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);

  // converterTiming.cpp
  f64 getRequestedRate(Status& status);
  void computeTiming(Status& status);
  u32 shareEngine(Status& status);
  void computeDelays(Status& status);
  void computeEngineDelay(Status& status);
  void shiftSamples(Status& status);
  void followStrategy(f64 aligned, Status& status);
  void limitRate(Status& status);
  void reportNeedsSinglePoint(const tAttributeBase& a, Status& status);

  tSettingsManager<nOSTRA100::tDSATimingEngineSettings> engineSettings;
  tSettingsManager<nOSTRA100::tCounterTaskSettings> counterTask;  // in the runtime while the user wants the pulse

  tOutputRouteExpert syncPulseOutput;
  tInputRouteExpert syncPulseSource{attribute::syncPulseSource, true};

  tOversampledClock clock;
  tConverterDelay delay;
  u32 taskDivider = 1, taskRatio = 0;  // of the clock, for the samples that the task gets
  u32 offsetTicks = 0;                 // synthesizer periods before the engine starts
  f64 partialSample = 0;               // of the filter delay, in synthesizer periods
  f64 filterDelay = 0;                 // seconds
  bool followsStrategy = false;        // the additional delay is derived, neither a wish nor a strategy's own value

  tAttribute<f64> engineRate{attribute::engineRate};  // of which a single-point task gets a share
  tAttribute<f64> maximumEngineRate{attribute::maximumEngineRate};
  tAttribute<f64> timeShift{attribute::timeShift};
  tAttribute<u32> canMasterSyncPulse{attribute::canMasterSyncPulse};
  tAttribute<f64> strategyDelay{attribute::strategyDelay};        // that all devices of a task keep
  tAttribute<f64> counterTaskDelay{attribute::counterTaskDelay};  // of the counter, in sample periods; 0: no pulse
  tAttribute<i32> attribute4868{4868};
};
}  // namespace nOSTRAX100
