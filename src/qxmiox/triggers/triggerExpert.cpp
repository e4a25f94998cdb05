#include "qxmiox/triggers/triggerExpert.h"

#include <algorithm>

#include "qxmiox/routes/filteredRoute.h"

namespace nOSTRAX100 {
namespace {
std::unique_ptr<tInvertibleInputRouteExpert> createInput(const tTriggerTraits& traits) {
  if (traits.digitalType == value::digitalEdge) {
    return std::make_unique<tEdgeInvertibleInputRouteExpert>(traits.source, traits.polarity);
  }
  return std::make_unique<tLevelInvertibleInputRouteExpert>(traits.source, traits.polarity);
}
}  // namespace

tTriggerExpert::tTriggerExpert(const tTriggerTraits& traits)
    : type(traits.type), traits(traits), input(createInput(traits)), terminal(traits.terminal), filter(traits.filter) {}

void tTriggerExpert::initialize(const tRouteContext& given, const Wide& terminalName, Status& status) {
  if (status.isFatal()) return;
  context = given;
  context.attributes->registerAttributes(status, type, terminal);
  output.initializeOutputRoute(context, traits.outputTerminals, status);
  input->initialize(context, status);
  registerFilterLine(filter, *context.attributes, status);
  Wide fullName;
  context.terminals->getFullName(terminalName, context.device, fullName, status);
  terminal.initializeValues(fullName, status);
}

void tTriggerExpert::checkType(std::initializer_list<i32> accepted, const tError& place, Status& status) {
  if (std::find(accepted.begin(), accepted.end(), read(type, status)) == accepted.end()) raise(status, place);
}

void tTriggerExpert::validateTrigger(tAttribute<i32>& sampleTimingType, const Wide& engineTerminal, Status& status) {
  if (status.isFatal()) return;
  const i32 current = read(type, status);
  if (current == traits.digitalType) routeDigitalSource(engineTerminal, status);
  if (current == value::none) {
    input->routeToDestination(Wide(traits.noneSource), engineTerminal, modifier::asIs, {}, status);
  } else if (read(sampleTimingType, status) == value::onDemand) {
    raise(status, {code::triggerWithOnDemand, "tTriggerExpert", 86}, valueOf(type), valueOf(sampleTimingType));
  }
  output.configureOutputRoute(engineTerminal, modifier::asIs, status);
}

void tTriggerExpert::routeDigitalSource(const Wide& engineTerminal, Status& status) {
  const Name& source = read(input->source, status);
  if (source.empty()) {
    return raise(status, traits.emptySource,
                 [this](Description& d, Status& s) { describe(eTriggerSetting::source, d, s); });
  }
  std::string group;
  if (read(filter.enable, status) || read(filter.syncEnable, status)) {
    group = planFilteredRoute(filter, source, engineTerminal, context, status);
  }
  input->configureRouteWithPolarity(engineTerminal, group, status);
}

void tTriggerExpert::describe(eTriggerSetting setting, Description& description, Status& status) {
  Status dropped;  // the report tells what is known
  const i32 current = read(type, dropped);
  if (setting == eTriggerSetting::type) return valueOf(type)(description, status);
  if (current != traits.digitalType) return;
  if (setting == eTriggerSetting::source) {
    input->canonicalizeSourceTerminal(dropped);
    if (input->source.coerced.empty()) return property(report::attribute, input->source.id)(description, status);
    valueOf(input->source)(description, status);
  } else if (setting == eTriggerSetting::polarity) {
    read(input->polarity, dropped);
    valueOf(input->polarity)(description, status);
  }
}

std::optional<nQXTOLK3X100::tTriggerFilterLineSpecification> tTriggerExpert::specifyFilterLine(u32 line,
                                                                                               Status& status) {
  if (read(type, status) != traits.digitalType) return {};
  return filter.specify(&input->source, line);
}

void tTriggerExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  input->addCommitControlOperations(list, status);
  output.addCommitControlOperations(list, status);
}

void tTriggerExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  output.addUncommitControlOperations(list, status);
  input->addUncommitControlOperations(list, status);
}
}  // namespace nOSTRAX100
