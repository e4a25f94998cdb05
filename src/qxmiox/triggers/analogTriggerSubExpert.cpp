/*
 * Merges what the analog triggers of a task ask for into one set of comparator settings. Each
 * trigger first calls validateSourceAndCoupling and then one of the two commit methods for levels,
 * which coerce its attributes and claim the shared values; a second trigger that wants a different
 * value gets a conflict from tTriggerAttribute. commitTriggerSettings finally turns the claimed
 * values into a mode and two integer codes, passes them to the strategy and releases the claims.
 */
#include "qxmiox/triggers/analogTriggerSubExpert.h"

#include <algorithm>

#include "foundation/reportItems.h"
#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/channels/scalingChannelExpert.h"
#include "qxmiox/triggers/levelScale.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tAnalogTriggerSubExpert";
constexpr f64 kTolerance = 1e-6;  // units of the input range
constexpr f64 kNoise = 1e-9;      // what the way through the scales may add

void reportOutsideRange(tAttribute<f64>& a, tSpan allowed, const tLevelScale& scale, const Name& source,
                        Status& status) {
  // A reversing scale delivers the limits as, say, 10 and -10. They are swapped for the report,
  // and the flag keeps the fact for the scaled one.
  const bool isInverted = allowed.high < allowed.low;
  if (isInverted) std::swap(allowed.low, allowed.high);
  if (scale.source.channel) {
    reportScaledLimitError(a, a.desired, {scale.levels.low, scale.levels.high, allowed.low, allowed.high, isInverted},
                           scale.source.channel, 1e-7, 1, status);
  }
  raise(status, {code::valueOutOfRange, kSource}, continuousRangeItems(a.id, a.desired, allowed.low, allowed.high),
        item(report::channel, Wide(source)));
}
}  // namespace

void tAnalogTriggerSubExpert::initialize(const tRouteContext& given, const nOSTRALP100::tDeviceCaps& device,
                                         iAnalogTriggerSettingsStrategy* settings, Status& status) {
  // A device without analog input gets 0 bits and so no comparator. The other capabilities keep
  // their defaults, which means no terminals beside the channels.
  initialize(given, tComparatorCaps{.bits = device.input ? device.input->triggerBits : 0}, settings, status);
}

void tAnalogTriggerSubExpert::initialize(const tRouteContext& given, const tComparatorCaps& comparator,
                                         iAnalogTriggerSettingsStrategy* settings, Status& status) {
  if (status.isFatal() || !comparator.bits) return;
  chip = createAs<iChipAnalogTriggerSubExpert>(comparator.chipSubExpert, status);
  if (!chip) return;
  // Copied only once the chip object exists, so isEnabled() implies that chip is not null.
  context = given, caps = comparator, strategy = settings;
  ownInput = {.minimum = caps.inputRange.minimum, .maximum = caps.inputRange.maximum};
}

bool tAnalogTriggerSubExpert::isSourceSupported(tChannelNameAttribute& terminal, Status& status) const {
  if (caps.inputs.empty()) return false;
  Guid owner;
  std::string localName;
  context.terminals->resolve(read(terminal, status), context.device, owner, localName, status);
  const Name name(widenString(localName));
  const auto isWanted = [&](std::string_view input) { return name == widenString(input); };
  // A name that can't be resolved counts as not supported, and the error stays in the status.
  return status.isNotFatal() && std::any_of(caps.inputs.begin(), caps.inputs.end(), isWanted);
}

// Settles where the signal comes from. With a range the source is a channel and the converter
// feeds the comparator; without one it must be a terminal from caps.inputs, and the caller's
// pointer is set to ownInput for the commit that follows.
void tAnalogTriggerSubExpert::validateSourceAndCoupling(tChannelNameAttribute& name, tAttribute<i32>& wantedCoupling,
                                                        const tInputRangeRecord*& range,
                                                        iTriggerAttributeDescriptionSetter& trigger, Status& status) {
  if (status.isFatal()) return;
  const i32 given = read(wantedCoupling, status);
  if (range) {
    // Only a coupling that was set explicitly can contradict the channel; otherwise the channel's
    // coupling is taken over.
    if (isSet(wantedCoupling) && given != range->coupling) {
      return raise(status, {code::triggerAttributeConflict, kSource}, attributeItems(wantedCoupling.id, given),
                   attributeItems(attribute::coupling, range->coupling));
    }
    wantedCoupling.setValue(range->coupling, status);
    input = 1, channelIndex = range->channelIndex;
  } else {
    if (!isSourceSupported(name, status)) {
      std::vector<Wide> allowed;
      for (const auto one : caps.inputs) allowed.push_back(widenString(one));
      return raise(status, {code::triggerSourceNotInTask, kSource}, item(report::allowedNames, allowed), valueOf(name));
    }
    Wide fullName;
    context.terminals->getFullName(name.coerced, context.device, fullName, status);
    // The full name replaces the given one, so that triggers which spell the same terminal
    // differently agree in source.set below.
    name.setValue(Name(fullName), status);
    input = chip->selectSource(fullName, *context.terminals, context.device, status);
    range = &ownInput;
  }
  // Stops a trigger on a channel when there is no comparator, before a commit would use the null
  // strategy. A terminal fails earlier, since caps.inputs is then empty.
  if (!isEnabled()) return raise(status, {code::internalInconsistency, kSource});
  source.set(read(name, status), trigger, status);
  coupling.set(wantedCoupling.coerced, trigger, status);
}

void tAnalogTriggerSubExpert::commitLevelTrigger(bool isAboveForUser, tAttribute<f64>& level,
                                                 tAttribute<f64>& hysteresis, const tInputRangeRecord& range,
                                                 iTriggerAttributeDescriptionSetter& trigger, Status& status) {
  if (status.isFatal()) return;
  const tLevelScale scale(range, caps.bits, *strategy, status);
  // Unless unipolar, the codes are spread evenly around zero: a range from -5 to 10 gives a span
  // from -10 to 10.
  const tSpan span{caps.isUnipolar ? scale.range.low : -scale.range.high, scale.range.high};
  const tSpan allowed{scale.toUser(scale.levels.low, status), scale.toUser(scale.levels.high, status)};

  bool isReversed = false, unused = false;
  const f64 wanted = scale.fromUser(level.desired, isReversed, status);
  if (scale.isOutside(wanted, kTolerance)) return reportOutsideRange(level, allowed, scale, source.value, status);
  const tLevelCode set = scale.toCode(wanted, span, status);
  // The level is rounded to a code and converted back, so the user later reads the level that is
  // really in effect.
  const f64 userLevel = scale.toUser(set.level, status);

  // The trigger is armed again on the other side of the hysteresis.
  const bool above = isAboveForUser != isReversed;
  // The sign follows the user's direction: above 2 with a hysteresis of 0.5 rearms at 1.5, below 2
  // rearms at 2.5. The check after it uses the comparator's direction, because the reset level is
  // then in units of the input range.
  const f64 distance = isAboveForUser ? -hysteresis.desired : hysteresis.desired;
  const f64 wantedReset = scale.fromUser(level.desired + distance, unused, status);
  if (above ? wantedReset <= scale.levels.low - kTolerance : wantedReset >= scale.levels.high + kTolerance) {
    const auto [low, high] = std::minmax(allowed.low, allowed.high);
    // The largest possible hysteresis reaches from the level to the end of the range. With limits
    // of -10 and 10 and a level of 2, that is 12 for above and 8 for below.
    const f64 widest = isAboveForUser ? level.desired - low : high - level.desired;
    return reportOutsideRange(hysteresis, {0, widest}, scale, source.value, status);
  }
  const tLevelCode reset = scale.toCode(wantedReset, span, status);
  const f64 width = above ? set.level - reset.level : reset.level - set.level;
  // One code is the span divided by 2 to the power of bits, about 0.000305 for a span of 20 and 16
  // bits. A narrower hysteresis is reported back as 0 and the mode without hysteresis is used.
  const bool isWide = width >= std::ldexp(span.high - span.low, -static_cast<int>(caps.bits));
  level.setValue(userLevel, status);
  hysteresis.setValue(isWide ? std::abs(userLevel - scale.toUser(reset.level, status)) : 0, status);

  kind.set(eKind::level, trigger, status);
  isAbove.set(above, trigger, status);
  firstCode.set(set.code, trigger, status);
  secondCode.set(reset.code, trigger, status);
  // The flags have no owner, so they change only if no claim above has failed.
  if (status.isNotFatal()) hasHysteresis = isWide, hasNegativeCodes = scale.codes.low < 0;
}

void tAnalogTriggerSubExpert::commitWindowTrigger(tAttribute<f64>& top, tAttribute<f64>& bottom,
                                                  const tInputRangeRecord& range,
                                                  iTriggerAttributeDescriptionSetter& trigger, Status& status) {
  if (status.isFatal()) return;
  // Equal limits are refused too, as the window would be empty.
  if (top.desired <= bottom.desired) {
    return raise(status, {code::limitsReversed, kSource}, attributeItems(top.id, top.desired),
                 attributeItems(bottom.id, bottom.desired));
  }
  const tLevelScale scale(range, caps.bits, *strategy, status);
  const tSpan allowed{scale.toUser(scale.levels.low, status), scale.toUser(scale.levels.high, status)};

  bool isReversed = false, unused = false;
  const f64 wantedTop = scale.fromUser(top.desired, isReversed, status);
  // The reversal is taken from the top alone. Passing the same flag twice would toggle it back to
  // false.
  const f64 wantedBottom = scale.fromUser(bottom.desired, unused, status);
  if (scale.isOutside(wantedTop, kTolerance)) return reportOutsideRange(top, allowed, scale, source.value, status);
  if (scale.isOutside(wantedBottom, kNoise)) return reportOutsideRange(bottom, allowed, scale, source.value, status);
  tLevelCode first = scale.toCode(wantedTop, scale.range, status);
  tLevelCode second = scale.toCode(wantedBottom, scale.range, status);
  top.setValue(scale.toUser(first.level, status), status);
  bottom.setValue(scale.toUser(second.level, status), status);
  // Swapped only after the attributes are coerced: the user's top stays the top, while the
  // comparator gets the upper level first. With a scale that negates, 3 and 1 become -3 and -1,
  // and -1 goes first.
  if (isReversed) std::swap(first, second);

  kind.set(eKind::window, trigger, status);
  firstCode.set(first.code, trigger, status);
  secondCode.set(second.code, trigger, status);
  if (status.isNotFatal()) hasNegativeCodes = scale.codes.low < 0;
}

void tAnalogTriggerSubExpert::resetValues(Status& status) {
  if (status.isFatal()) return;
  // Clears the owners as well, without which the next validation would be compared with the values
  // of the last one. The plain flags may stay, since they are read only after kind has been
  // claimed again.
  kind.reset(), source.reset(), coupling.reset(), isAbove.reset(), firstCode.reset(), secondCode.reset();
}

void tAnalogTriggerSubExpert::commitTriggerSettings(Status& status) {
  if (status.isFatal() || !isEnabled()) return;
  tAnalogTriggerSettings settings{
      .input = input, .channelIndex = channelIndex, .isACCoupled = coupling.value == value::ac};
  // Without an analog trigger the mode none and codes of 0 are still written, which replaces
  // earlier settings.
  if (kind.value != eKind::none) {
    settings.firstCode = roundLevelCode(firstCode.value, caps.bits, hasNegativeCodes);
    settings.secondCode = roundLevelCode(secondCode.value, caps.bits, hasNegativeCodes);
  }
  if (kind.value == eKind::window) {
    settings.mode = eAnalogTriggerMode::window;
  } else if (kind.value == eKind::level && isAbove.value) {
    settings.mode = hasHysteresis ? eAnalogTriggerMode::aboveWithHysteresis : eAnalogTriggerMode::above;
  } else if (kind.value == eKind::level) {
    settings.mode = hasHysteresis ? eAnalogTriggerMode::belowWithHysteresis : eAnalogTriggerMode::below;
    // For below, the reset level lies above the trigger level, so secondCode holds the upper one.
    std::swap(settings.firstCode, settings.secondCode);  // the comparator wants the upper code first
  }
  strategy->writeTriggerSettings(settings, status);
  // A second commit without a new validation would therefore write the mode none.
  resetValues(status);
}
}  // namespace nOSTRAX100
