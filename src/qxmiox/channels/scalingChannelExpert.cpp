/*
 * Carries values through a chain of scales and checks requested limits against the range of the
 * device. Each expert applies its own step and leaves the rest to the scaler of its parent or
 * provider. For a limit out of reach, the device range is scaled to the user's units and the error
 * is built from the attributes of the channel that the task knows, with the settings that may be
 * the cause.
 */
#include "qxmiox/channels/scalingChannelExpert.h"

#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tScalingChannelExpert";
constexpr i32 kReasons[] = {12216, 12166, 6125, 6463};  // settings that may keep a limit out of reach

// Tasks without custom scales have no attribute for their names.
Name getScaleName(iAttributeProvider& channel, bool isInput, Status& status) {
  iAttribute* found = channel.getAttribute(isInput ? attribute::inputScaleName : attribute::outputScaleName, status);
  return found ? readAttribute<Name>(found, status) : Name();
}
}  // namespace

void tScalingChannelExpert::initialize(const Wide& givenName, iTaskFacade* givenContext, iChannelExpert* givenProvider,
                                       Status& status) {
  // The base stores the links first. The provider is known here, so its scaler is looked up at
  // once, while that of the parent waits for getParentScaler.
  tChannelExpert::initialize(givenName, givenContext, givenProvider, status);
  const Class type = nQXORB100::classOf<iChannelExpertScaler>();
  providerScaler = dynamic_cast<iChannelExpertScaler*>(
      givenProvider ? givenProvider->getInterfaceOrAskProvider(type, status) : nullptr);
}

Object* tScalingChannelExpert::getInterface(const Class& type, Status& status) {
  return status.isNotFatal() && type == nQXORB100::classOf<iChannelExpertScaler>() ? this : nullptr;
}

iChannelExpertScaler* tScalingChannelExpert::getParentScaler(Status& status) {
  // The lookup is tried once, and the flag is set even when there is no parent yet. setParent
  // therefore has to come before the first scaling or range check.
  if (!std::exchange(isParentBound, true) && parent) {
    parentScaler = dynamic_cast<iChannelExpertScaler*>(
        parent->getInterfaceOrAskParent(nQXORB100::classOf<iChannelExpertScaler>(), status));
  }
  return parentScaler;
}

f64 tScalingChannelExpert::scale(f64 value, u32 a, u32 direction, u32 b, u32* inverted, Status& status) {
  if (status.isFatal()) return value;
  iChannelExpertScaler* const toParent = getParentScaler(status);
  const auto pass = [&](iChannelExpertScaler* next, f64 v) {
    // At the end of a chain the value passes unchanged.
    return next ? next->scale(v, a, direction, b, inverted, status) : v;
  };
  // Inverse directions must undo the steps in opposite order. If the own step doubles and the
  // parent adds 1, kCodeToUser turns 3 into 6 and then 7; kUserToCode lets the parent go first, 7
  // to 6, and then halves to 3. The provider pair mirrors this: kCodeToUnits asks the provider
  // first, kUnitsToCode asks it last.
  switch (direction) {
    case kCodeToUser:
      return pass(toParent, scaleForward(value, a, b, inverted, status));
    case kUnitsToCode:
      return pass(providerScaler, scaleReverse(value, a, b, inverted, status));
    case kCodeToUnits:
      return scaleForward(pass(providerScaler, value), a, b, inverted, status);
    case kUserToCode:
      return scaleReverse(pass(toParent, value), a, b, inverted, status);
    default:
      return value;
  }
}

void tScalingChannelExpert::validateScaledRange(tAttribute<f64>& limit, const tF64kInterval& range, f64 tolerance,
                                                i32 alternativeID, u32 mode, Status& status) {
  const f64 minimum = getValue(range.minimum, status), maximum = getValue(range.maximum, status);
  if (status.isFatal()) return;
  // Checks what was requested, not the coerced value, which may already have been moved. The
  // tolerance lets a request pass that misses an edge by a rounding error.
  const f64 wanted = limit.desired;
  if ((wanted >= minimum || near(wanted, minimum, tolerance)) &&
      (wanted <= maximum || near(wanted, maximum, tolerance))) {
    return;
  }

  i32 id = limit.id;
  // Without a parent scaler the scaled limits stay equal to those of the device.
  tScaledLimits limits{minimum, maximum, minimum, maximum};
  if (iChannelExpertScaler* scaler = getParentScaler(status)) {
    // Two flags are needed because a reversing scale toggles the one it is given: a shared flag
    // would be toggled by both calls and end up unset.
    u32 isMinimumInverted = 0, isMaximumInverted = 0;
    limits.scaledMinimum = scaler->scale(minimum, 0, kCodeToUser, 1, &isMinimumInverted, status);
    limits.scaledMaximum = scaler->scale(maximum, 2, kCodeToUser, 1, &isMaximumInverted, status);
    limits.isInverted = isMinimumInverted != 0;
  }
  // With a nonzero mode, a scale that maps both ends to about the same value leaves no usable
  // range, which is an error of its own.
  if (mode && near(limits.scaledMinimum, limits.scaledMaximum, tolerance)) {
    return raise(status, {code::scaledRangeEmpty, kSource, 187});
  }
  // A scale that negates turns 0 to 10 into 0 to -10, which is swapped to -10 to 0. The user's
  // maximum then corresponds to the device's minimum, so the opposite limit is reported, unless
  // the alternative is 0.
  if (limits.scaledMaximum < limits.scaledMinimum) {
    std::swap(limits.scaledMinimum, limits.scaledMaximum);
    if (alternativeID) id = alternativeID;
  }

  // What the user has set belongs to the channel that the task knows, which may be that of an accessory.
  auto* facade = dynamic_cast<iChannelTaskFacade*>(context);
  if (!facade) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  iAttributeProvider* channel = facade->getAttributeProvider(name, status);
  if (!channel) return raise(status, {code::notFound, kSource, 225});
  auto* requested = castAttribute<tAttribute<f64>>(channel->getAttribute(id, status), status);
  if (status.isFatal()) return;
  // Raises the more specific report, if one applies, before the general one at the end, which
  // follows in either case.
  reportScaledLimitError(*requested, requested->desired, limits, channel, tolerance, mode, status);

  std::vector<const tAttribute<f64>*> reasons;
  for (const i32 reason : kReasons) {
    const auto* a = dynamic_cast<const tAttribute<f64>*>(channel->getAttribute(reason, status));
    // A setting still at its default is not listed as a reason; a missing one, or one that is not
    // an f64, is skipped.
    if (a && a->desired != a->defaultValue) reasons.push_back(a);
  }
  const auto addReasons = [&](Description& d, Status& s) {
    for (const auto* a : reasons) grouped(relatedItems(a->id, a->coerced), newline)(d, s);
  };
  // One changed setting is enough to report a dependency instead of a plain range error.
  const tError error = reasons.empty() ? tError{code::valueOutOfRange, kSource, 276}
                                       : tError{code::dependsOnOtherAttribute, kSource, 272};
  raise(status, error, property(report::relatedAttribute, id), item(report::requestedValue, requested->desired),
        item(report::minimum, limits.scaledMinimum), item(report::maximum, limits.scaledMaximum), newline, addReasons);
}

void reportScaledLimitError(tAttribute<f64>& limit, f64 requested, const tScaledLimits& limits,
                            iAttributeProvider* channel, f64 tolerance, u32 mode, Status& status) {
  if (!channel) return raise(status, {code::notFound, kSource, 91});
  // The test is negated so that a NaN, which fails both comparisons, also returns here.
  if (status.isFatal() || !(requested >= limits.scaledMinimum && requested <= limits.scaledMaximum)) return;
  const Name scaleName = getScaleName(*channel, mode != 0, status);
  // A named custom scale takes precedence over the device as the explanation.
  if (!scaleName.empty()) {
    return raise(status, {code::valueOutsideScale, kSource, 119},
                 continuousRangeItems(limit.id, requested, limits.scaledMinimum, limits.scaledMaximum),
                 item(report::scaleName, Wide(scaleName)));
  }
  const f64 coerced = read(limit, status);
  // Tells whether the value in force lies inside the device's edge by at least the tolerance. With
  // a minimum of 0 and a tolerance of 0.1, a coerced 0.5 selects coercedLimitOutsideDevice and
  // 0.05 limitOutsideDevice. For a reversed range the maximum is the edge that counts.
  const bool isBeyond =
      limits.isInverted ? coerced <= limits.maximum - tolerance : coerced >= limits.minimum + tolerance;
  raise(
      status,
      isBeyond ? tError{code::coercedLimitOutsideDevice, kSource, 131} : tError{code::limitOutsideDevice, kSource, 135},
      attributeItems(limit.id, requested));
}
// Two names for one class, which is abstract because scaleForward and scaleReverse are left to
// derived experts.
static const nQXORB100::tClassImplementation registrations[] = {
    registeredAbstract<tScalingChannelExpert>("nOSTRAX100::tScalingChannelExpert"),
    registeredAbstract<tScalingChannelExpert>("nOSTRAX100::tChannelExpertScaler")};  // the half of it that scales
}  // namespace nOSTRAX100
