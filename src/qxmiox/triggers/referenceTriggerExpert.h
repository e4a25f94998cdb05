#pragma once
// The trigger that ends a measurement: some samples are from before it.
#include "qxmiox/triggers/analogTriggerExpert.h"

namespace nOSTRAX100 {
class tReferenceTriggerExpert : public tAnalogTriggerExpert {
 public:
  tReferenceTriggerExpert();
  // The comparator must live as long; all analog triggers of a timing engine share it.
  void initialize(const tRouteContext& given, const Wide& terminalName, tAnalogTriggerSubExpert& comparator,
                  Status& status);
  // The channel is the source of an analog trigger; null: no channel of the task is.
  void validate(tAttribute<i32>& sampleTimingType, tAttribute<i32>& sampleMode, const tInputRangeRecord* channel,
                const Wide& engineTerminal, Status& status);
  u32 getReferenceSampleCount(Status& status);  // before the trigger; 0 without one

 private:
  tAttribute<u32> pretriggerSamples{attribute::pretriggerSamples};
};
}  // namespace nOSTRAX100
