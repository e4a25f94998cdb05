/*
 * Validates triggers that can compare an analog signal with a level or a window, and leaves the
 * rest to tTriggerExpert. The trigger type selects one of two sets of attributes in getSettings.
 * validateTrigger hands that set to the comparator, which coerces the levels, and then routes the
 * comparison event to the engine terminal. The comparator is shared with other triggers, so
 * describe exists to tell both sides of a conflict. initialize must succeed first, since it
 * supplies the comparator.
 */
#include "qxmiox/triggers/analogTriggerExpert.h"

#include "foundation/reportItems.h"
#include "qxmiox/routes/filteredRoute.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
tAnalogTriggerExpert::tSettings::tSettings(const tAnalogSettingIDs& ids)
    : source(ids.source),
      polarity(ids.polarity),
      first(ids.first),
      second(ids.second),
      coupling(ids.coupling),
      filter(ids.filter) {}

// Visits ten attributes of differing types, so the callback has to be generic. Registration, the
// test for set attributes and the report all go through here, and an attribute left out would be
// missing in all three.
void tAnalogTriggerExpert::tSettings::forEach(auto&& use) {
  use(source), use(polarity), use(first), use(second), use(coupling);
  use(filter.enable), use(filter.value1), use(filter.value2), use(filter.value3), use(filter.syncEnable);
}

// The traits are kept by reference and must outlive the expert.
tAnalogTriggerExpert::tAnalogTriggerExpert(const tAnalogTriggerTraits& traits)
    : tTriggerExpert(traits.digital), analogTraits(traits), level(traits.level), window(traits.window) {}

void tAnalogTriggerExpert::initialize(const tRouteContext& given, const Wide& terminalName,
                                      tAnalogTriggerSubExpert& circuit, Status& status) {
  tTriggerExpert::initialize(given, terminalName, status);
  if (status.isFatal()) return;
  comparator = &circuit;
  // Both sets are registered whatever the type is, as the type is read anew in each call of
  // getSettings.
  for (tSettings* settings : {&level, &window}) {
    settings->forEach([&](auto& a) { context.attributes->registerAttribute(a, status); });
  }
}

tAnalogTriggerExpert::tSettings* tAnalogTriggerExpert::getSettings(Status& status) {
  const i32 current = read(type, status);
  // levelType is a single value, so an expert made for analogLevel gets null for analogEdge and
  // the other way round.
  if (current == analogTraits.levelType) return &level;
  return current == value::analogWindow ? &window : nullptr;
}

void tAnalogTriggerExpert::validateTrigger(tAttribute<i32>& sampleTimingType, const tInputRangeRecord* channel,
                                           const Wide& engineTerminal, Status& status) {
  if (status.isFatal()) return;
  // Checked for digital types too: without a comparator, an analog attribute that is set is an
  // error even if the current type would not use it.
  if (!comparator->isEnabled()) reportNotSupported(status);
  if (tSettings* settings = getSettings(status)) {
    comparator->validateSourceAndCoupling(settings->source, settings->coupling, channel, *this, status);
    // A null channel is replaced by the comparator's own range only on success, so the commits
    // below may dereference it only after this check.
    if (status.isFatal()) return;
    if (settings == &level) {
      // This is the direction in the user's units. The comparator turns it round itself if a scale
      // reverses the signal.
      const bool isAbove = read(level.polarity, status) == analogTraits.above;
      comparator->commitLevelTrigger(isAbove, level.first, level.second, *channel, *this, status);
    } else {
      comparator->commitWindowTrigger(window.first, window.second, *channel, *this, status);
    }
    routeComparison(*settings, engineTerminal, status);
  }
  tTriggerExpert::validateTrigger(sampleTimingType, engineTerminal, status);
}

void tAnalogTriggerExpert::reportNotSupported(Status& status) {
  bool isAnySet = false;
  for (tSettings* settings : {&level, &window}) settings->forEach([&](auto& a) { isAnySet |= isSet(a); });
  if (!isAnySet) return;
  // The description lists each attribute that is set, from both sets, not just the first one
  // found.
  raise(status, analogTraits.notSupported, [this](Description& d, Status& s) {
    for (tSettings* settings : {&level, &window}) {
      settings->forEach([&]<class T, class S>(tAttribute<T, S>& a) {
        if (!isSet(a)) return;
        if constexpr (std::is_same_v<T, u32>) return attributeItems(a.id, static_cast<i32>(a.coerced))(d, s);
        if constexpr (std::is_same_v<T, i32>) {
          // The coupling is an i32 as well, so the ID tells the polarity apart; it is the one i32
          // that is reported as f64.
          if (a.id == settings->polarity.id) return attributeItems(a.id, static_cast<f64>(a.coerced))(d, s);
        }
        valueOf(a)(d, s);
      });
    }
  });
}

void tAnalogTriggerExpert::routeComparison(tSettings& settings, const Wide& engineTerminal, Status& status) {
  bool inverts = false;
  if (&settings == &window) {  // the route into an active-low engine takes the opposite of what it is told
    // With isEngineLow true, a condition equal to windowAsIs gives true == true and inverts, while
    // the other condition gives false == true and does not. A level needs none of this, because
    // its polarity is already in the comparator's mode.
    inverts = (read(window.polarity, status) == analogTraits.windowAsIs) == analogTraits.isEngineLow;
  }
  const Wide comparison(terminal::analogComparisonEvent);
  tFilterLine& filter = settings.filter;
  std::string group;
  // syncEnable is read only where the traits have it. Without a filter the group stays empty.
  if (read(filter.enable, status) || (analogTraits.hasSynchronizedFilter && read(filter.syncEnable, status))) {
    group = planFilteredRoute(filter, comparison, engineTerminal, context, status);
  }
  input->routeToDestination(comparison, engineTerminal, inverts ? modifier::inverted : modifier::asIs, group, status);
}

tChannelNameAttribute* tAnalogTriggerExpert::getAnalogSourceAttribute(Status& status) {
  tSettings* settings = getSettings(status);
  // A terminal that the comparator watches directly needs no channel, so it gives null just as a
  // digital type or an error does.
  if (!settings || status.isFatal() || comparator->isSourceSupported(settings->source, status)) return nullptr;
  return &settings->source;
}

std::optional<nQXTOLK3X100::tTriggerFilterLineSpecification> tAnalogTriggerExpert::specifyFilterLine(u32 line,
                                                                                                     Status& status) {
  // The analog sets have filters of their own; the digital filter of the base class counts only
  // for other types.
  if (const tSettings* settings = getSettings(status)) return settings->filter.specify(nullptr, line);
  return tTriggerExpert::specifyFilterLine(line, status);
}

void tAnalogTriggerExpert::describe(eTriggerSetting setting, Description& description, Status& status) {
  // Called while a conflict is being reported, so errors from reading the attributes go to a
  // separate status and leave the report alone.
  Status dropped;
  tSettings* settings = getSettings(dropped);
  if (!settings || setting == eTriggerSetting::type) return tTriggerExpert::describe(setting, description, status);
  const auto add = [&](auto& a) {
    read(a, dropped);
    valueOf(a)(description, status);
  };
  switch (setting) {
    case eTriggerSetting::type:
      break;
    case eTriggerSetting::source:
      return add(settings->source);
    case eTriggerSetting::polarity:
      return add(settings->polarity);
    case eTriggerSetting::first:
      return add(settings->first);
    case eTriggerSetting::second:
      return add(settings->second);
    case eTriggerSetting::coupling:
      return add(settings->coupling);
  }
}
}  // namespace nOSTRAX100
