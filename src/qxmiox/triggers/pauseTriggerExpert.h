#pragma once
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
