#pragma once
// The trigger that starts a task, at once or some time later.
#include "qxmiox/numbers.h"
#include "qxmiox/triggers/triggerExpert.h"

namespace nOSTRAX100 {
struct tStartDelayLimits {
  f64k sampleClockRate = {}, timebaseRate = {};
  u32 minimum = 0, maximum = 0;                // ticks of the timebase
  const tAttribute<Name>* obstacle = nullptr;  // the setting that rules out a delay
};

class tStartTriggerExpert : public tTriggerExpert {
 public:
  tStartTriggerExpert();
  void initialize(const tRouteContext& given, const Wide& terminalName, Status& status);
  // Returns the start delay in ticks.
  u32 validate(tAttribute<i32>& sampleTimingType, const tStartDelayLimits& limits, const Wide& engineTerminal,
               Status& status);
  f64k computeDelayRate(const f64k& sampleClockRate, Status& status);  // 1 / delay; none for a delay in ticks

 private:
  u32 settleDelay(const tStartDelayLimits& limits, Status& status);

  tAttribute<f64> delay{attribute::startTriggerDelay};
  tAttribute<i32> delayUnits{attribute::startTriggerDelayUnits};
};
}  // namespace nOSTRAX100
