#pragma once
// Timing of analog inputs: what the experts of multiplexed and of oversampling modules share.
#include "qxmiox/timing/baseTimingExpert.h"
#include "qxmiox/triggers/referenceTriggerExpert.h"
#include "qxmiox/triggers/startTriggerExpert.h"

namespace nOSTRAX100 {
class tPXIe_QV_AITimingExpert : public tPXIe_QVBaseTimingExpert, public virtual iPXIe_QV_AITimingExpertAccessor {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;

  iAttribute* getAttribute(i32 id, Status& status) override;
  i32 getReferenceTriggerType(Status& status) override { return read(referenceTrigger.type, status); }
  void getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference, tChannelNameAttribute*& pause,
                                        Status& status) override;
  u32 getAnalogTriggerSampleOffset(Status&) override { return triggerOffset; }

 protected:
  bool replacesStream(Status& status) override;
  void refuseTriggers(std::initializer_list<tTriggerExpert*> triggers, Status& status);  // of a task without a clock
  // Returns the start delay in ticks of the timebase.
  u32 validateTriggers(iPXIe_QVBaseDeviceExpertAccessor& device, const tStartDelayLimits& limits, Status& status);

  iPXIe_QVScanlist* scanlist = nullptr;  // of the last update or commit
  tPXIe_QV_AIAnalogTriggerSettingsStrategy triggerSettings;
  tAnalogTriggerSubExpert comparator;  // of all analog triggers
  tStartTriggerExpert startTrigger;
  tReferenceTriggerExpert referenceTrigger;
  u32 pretriggerCount = 0;
  u32 triggerOffset = 0;  // samples that an analog reference trigger needs before it, too
  u32 startFilterLine = 0, referenceFilterLine = 0;
  std::unique_ptr<tOutputRouteExpert> clockOutput;

 private:
  tAttribute<i32> attribute6251{6251};
  tAttribute<f64> attribute9556{9556};
};
}  // namespace nOSTRAX100
