#pragma once
// Timing of delta-sigma modules without a resampler: the synthesizer that clocks the converters decides the sample
// rate. One of the module's counters can give a pulse some samples after the task has started.
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/settings/device.h"
#include "qxmior/settings/input.h"
#include "qxmiox/ai/dsa/oversampling.h"
#include "qxmiox/ai/timing/timingExpert.h"
#include "qxmiox/transfer/scanlistAttribute.h"
#include "qxmiox/triggers/referenceTriggerExpert.h"
#include "qxmiox/triggers/startTriggerExpert.h"

namespace nOSTRAX100 {
class tPXIe_QV_DSATimingExpert : public tPXIe_QV_AITimingExpert {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void update(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override;

  u32 getTimingControllerID(Status&) override { return engineSettings.getID(); }
  i32 getReferenceTriggerType(Status& status) override { return read(referenceTrigger.type, status); }
  void getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference, tChannelNameAttribute*& pause,
                                        Status& status) override;
  u32 getAnalogTriggerSampleOffset(Status&) override { return triggerOffset; }

 protected:
  void buildTriggerFilterLineSpecification(Status& status) override;

 private:
  template <class T>
  tPXIe_QVScanlistAttributeAccessor<T> ofChannels(i32 id, Status& status) const {
    return {scanlist, id, status};
  }
  void settleTimebase(Status& status);
  void settleLowRateMode(Status& status);
  void validateTriggers(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);
  u32 getSettlingCount() const;
  void commitCounterTask(Status& status);
  u32 getClockShare(Status& status);
  void fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status);
  bool replacesStream(Status& status);

  // converterTiming.cpp
  f64 getRequestedRate(Status& status);
  void computeTiming(Status& status);
  void computeDelays(Status& status);
  void shiftSamples(Status& status);
  void followStrategy(f64 aligned, Status& status);
  void limitRate(Status& status);
  void reportNeedsSinglePoint(const tAttributeBase& a, Status& status);

  iPXIe_QVScanlist* scanlist = nullptr;  // of the last update or commit
  tSettingsManager<nOSTRA100::tDSATimingEngineSettings> engineSettings;
  tSettingsManager<nOSTRA100::tCounterTaskSettings> counterTask;  // in the runtime while the user wants the pulse

  tPXIe_QV_AIAnalogTriggerSettingsStrategy triggerSettings;
  tAnalogTriggerSubExpert comparator;
  tStartTriggerExpert startTrigger;
  tReferenceTriggerExpert referenceTrigger;
  u32 pretriggerCount = 0;
  u32 triggerOffset = 0;  // samples that an analog reference trigger needs before it, too
  u32 startFilterLine = 0, referenceFilterLine = 0;
  std::unique_ptr<tOutputRouteExpert> sampleClockOutput;
  tOutputRouteExpert syncPulseOutput;
  tInputRouteExpert syncPulseSource{attribute::syncPulseSource, true};

  tOversampledClock clock;
  tConverterDelay delay;
  u32 taskDivider = 1, taskRatio = 0;  // of the clock, for the samples that the task gets
  u32 offsetTicks = 0;                 // synthesizer periods before the engine starts
  f64 partialSample = 0;               // of the filter delay, in synthesizer periods
  f64 filterDelay = 0;                 // seconds

  tAttribute<f64> engineRate{attribute::engineRate};  // of which a single-point task gets a share
  tAttribute<f64> maximumEngineRate{attribute::maximumEngineRate};
  tAttribute<f64> timeShift{attribute::timeShift};
  tAttribute<Name> timebaseSource{attribute::timebaseSource};
  tAttribute<f64> timebaseRate{attribute::timebaseRate};
  tAttributeEnum<nQXVDXA100::tEdge> timebaseEdge{attribute::timebaseEdge};
  tAttribute<f64> engineDelay{attribute::engineDelay};
  tAttribute<f64> commonEngineDelay{attribute::commonEngineDelay};
  tAttribute<f64> fixedEngineDelay{attribute::fixedEngineDelay};
  tAttribute<f64> additionalEngineDelay{attribute::additionalEngineDelay};
  tAttribute<Name> syncPulseTerminal{attribute::syncPulseTerminal};
  tAttribute<u32> canMasterSyncPulse{attribute::canMasterSyncPulse};
  tAttribute<u32> pretriggerShift{attribute::pretriggerShift};
  tAttribute<f64> strategyDelay{attribute::strategyDelay};        // that all devices of a task keep
  tAttribute<f64> counterTaskDelay{attribute::counterTaskDelay};  // of the counter, in sample periods; 0: no pulse
  tAttribute<i32> attribute4868{4868};
  tAttribute<u32> attribute12158{12158};
};
}  // namespace nOSTRAX100
