#pragma once
// The trigger that holds a task's clock while a signal is high, low or in a window.
#include "qxmiox/triggers/analogTriggerExpert.h"

namespace nOSTRAX100 {
class tPauseTriggerExpert : public tAnalogTriggerExpert {
 public:
  tPauseTriggerExpert();
  using tAnalogTriggerExpert::initialize;
  void validate(tAttribute<i32>& sampleTimingType, const tInputRangeRecord* channel, const Wide& engineTerminal,
                Status& status);
};
}  // namespace nOSTRAX100
