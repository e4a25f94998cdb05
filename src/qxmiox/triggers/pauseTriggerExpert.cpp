/*
 * Configures the common analog trigger logic for the pause trigger. The traits tie it to the pause
 * trigger's attributes and values, and validate checks the type before the inherited validation
 * picks the digital, level or window path.
 */
#include "qxmiox/triggers/pauseTriggerExpert.h"

#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
using namespace attribute;
// The base class keeps a reference to this, so it needs static lifetime. Level and window are
// filled by position: source, polarity, first, second, coupling, filter. As isEngineLow is true, a
// window with windowLevelAsIs is routed inverted.
constexpr tAnalogTriggerTraits kTraits{
    .digital = {.type = pauseTriggerType,
                .outputTerminals = pauseTriggerOutputTerminals,
                .terminal = pauseTriggerTerminal,
                .source = pauseTriggerSource,
                .polarity = pauseTriggerDigitalActiveLevel,
                .filter = pauseTriggerFilter,
                .digitalType = value::digitalLevel,
                .noneSource = ::terminal::high,
                .emptySource = {code::triggerSourceEmpty, "tLevelTriggerExpert", 112}},
    .levelType = value::analogLevel,
    .level = {pauseTriggerAnalogSource, pauseTriggerAnalogActiveLevel, pauseTriggerLevel, pauseTriggerHysteresis,
              pauseTriggerCoupling, pauseTriggerAnalogFilter},
    .window = {pauseTriggerWindowSource, pauseTriggerWindowCondition, pauseTriggerWindowTop, pauseTriggerWindowBottom,
               pauseTriggerWindowCoupling, pauseTriggerWindowFilter},
    .above = value::above,
    .windowAsIs = value::windowLevelAsIs,
    .isEngineLow = true,
    .hasSynchronizedFilter = false,
    .notSupported = {code::analogTriggerNotSupported, "tAnalogLevelTriggerExpert", 334}};
}  // namespace

tPauseTriggerExpert::tPauseTriggerExpert() : tAnalogTriggerExpert(kTraits) {}

void tPauseTriggerExpert::validate(tAttribute<i32>& sampleTimingType, const tInputRangeRecord* channel,
                                   const Wide& engineTerminal, Status& status) {
  // Comes first because a type outside this list leaves an error, on which validateTrigger returns
  // before it touches the comparator.
  checkType({value::analogEdge, value::analogLevel, value::analogWindow, value::digitalLevel, value::none},
            {code::internalInconsistency, "tPauseTriggerExpert"}, status);
  validateTrigger(sampleTimingType, channel, engineTerminal, status);
}
}  // namespace nOSTRAX100
