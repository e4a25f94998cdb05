#include "qxmiox/triggers/referenceTriggerExpert.h"

#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
using namespace attribute;
constexpr tAnalogTriggerTraits kTraits{
    .digital = {.type = referenceTriggerType,
                .outputTerminals = referenceTriggerOutputTerminals,
                .terminal = referenceTriggerTerminal,
                .source = referenceTriggerSource,
                .polarity = referenceTriggerEdge,
                .filter = referenceTriggerFilter,
                .digitalType = value::digitalEdge,
                .noneSource = ::terminal::software,
                .emptySource = {code::triggerSourceEmpty, "tEdgeTriggerExpert", 110}},
    .levelType = value::analogEdge,
    .level = {referenceTriggerAnalogSource, referenceTriggerSlope, referenceTriggerLevel, referenceTriggerHysteresis,
              referenceTriggerCoupling, referenceTriggerAnalogFilter},
    .window = {referenceTriggerWindowSource, referenceTriggerWindowCondition, referenceTriggerWindowTop,
               referenceTriggerWindowBottom, referenceTriggerWindowCoupling, referenceTriggerWindowFilter},
    .above = value::rising,
    .windowAsIs = value::windowAsIs,
    .isEngineLow = false,
    .hasSynchronizedFilter = true,
    .notSupported = {code::analogTriggerNotSupported, "tAnalogEdgeTriggerExpert", 331}};
}  // namespace

tReferenceTriggerExpert::tReferenceTriggerExpert() : tAnalogTriggerExpert(kTraits) {}

void tReferenceTriggerExpert::initialize(const tRouteContext& given, const Wide& terminalName,
                                         tAnalogTriggerSubExpert& comparator, Status& status) {
  tAnalogTriggerExpert::initialize(given, terminalName, comparator, status);
  if (status.isNotFatal()) context.attributes->registerAttribute(pretriggerSamples, status);
}

void tReferenceTriggerExpert::validate(tAttribute<i32>& sampleTimingType, tAttribute<i32>& sampleMode,
                                       const tInputRangeRecord* channel, const Wide& engineTerminal, Status& status) {
  checkType({value::analogEdge, value::analogLevel, value::analogWindow, value::digitalEdge, value::none},
            {code::internalInconsistency, "tReferenceTriggerExpert"}, status);
  validateTrigger(sampleTimingType, channel, engineTerminal, status);
  if (type.coerced != value::none && read(sampleMode, status) != value::finite) {
    raise(status, {code::referenceTriggerNeedsFinite, "tReferenceTriggerExpert"}, valueOf(type), valueOf(sampleMode));
  }
}

u32 tReferenceTriggerExpert::getReferenceSampleCount(Status& status) {
  return read(type, status) == value::none ? 0 : read(pretriggerSamples, status);
}
}  // namespace nOSTRAX100
