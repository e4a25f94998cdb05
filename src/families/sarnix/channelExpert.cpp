/*
 * Handles one analog output of a task. create connects it with its device, capabilities and
 * calibration and registers its attributes; update then settles the limits within the range that
 * the reference sub-expert has resolved. From the settled values buildDACEntry makes the entry for
 * the converter and buildOutputExpressions the scaling chain, which runs from limits through
 * correction and toCode to sample. create has to come first, because the other steps use the
 * pointers that it sets.
 */
#include "families/sarnix/channelExpert.h"

#include <cmath>

#include "families/sarnix/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ao/attributeOrder.h"
#include "qxmiox/channels/sharedSettings.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
static const auto registration = registered<tAORefactorChannelExpert>("nOSTRAX100::tAORefactorChannelExpert");

constexpr char kSource[] = "tAORefactorChannelExpert";
constexpr f64 kTolerance = 1e-7;
constexpr i32 kFirstIdleBehavior = value::idleAtZero, kIdleBehaviors = 3;  // consecutive values

void tAORefactorChannelExpert::create(const Wide& givenName, const tPhysicalChannelConfiguration& configuration,
                                      const nOSTRALP100::tChannelCaps& output, iTaskFacade* task,
                                      iPXIe_QVBaseDeviceExpertAccessor& owner, iAOCalibrationDataRetriever& retriever,
                                      iChannelExpert* givenProvider, tAORefactorChannelExpert* lead, Status& status) {
  initialize(givenName, task, givenProvider, status);
  if (status.isFatal()) return;
  device = &owner;
  // The capabilities, the device and the retriever are kept as plain pointers and have to outlive
  // this object.
  caps = &*device->getCaps()->output;
  calibration = &retriever;
  const Wide deviceName = configuration.getEndpointDeviceIdentifier();
  physicalName = configuration.getPhysicalChannelNameVtrRef().front();
  converter = {device->getDeviceGUID(), componentID::outputConverter, output.hardware};

  // The map has to be ready before the reference sub-expert and the attributes are attached to it.
  map.initialize(context, kOutputChannelAttributes);
  reference.initialize(map, *caps, status);
  map.registerAttributes(status, useOnlyOnboardMemory, attribute307, terminalConfiguration, type, outputType,
                         voltageUnits, maximum, minimum, currentUnits, transferMechanism, transferCondition,
                         memoryMapped, allowGroundReference, scalingCoefficients, attribute6438, resolutionUnits,
                         resolution, fullName, bypassCalibration, idleBehavior);
  initAORefactorChannelAttributeRanges(map, status);
  scalingCoefficients.initializeValues({}, status);
  fullName.initializeValues(deviceName + u"/" + physicalName, status);
  // A later channel starts with the first channel's values for these four settings.
  if (lead) copyFrom(*lead, status, transferMechanism, transferCondition, memoryMapped, allowGroundReference);
}

iAttribute* tAORefactorChannelExpert::getAttribute(i32 id, Status& status) {
  if (status.isFatal()) return nullptr;
  const bool isOfVoltage =
      id == attribute::dacReferenceSource || id == attribute::dacReferenceValue || id == attribute::inputVoltageUnits;
  // An attribute that does not fit the output type gives null without an error, and the provider
  // is not asked for it either.
  if (isOfVoltage && getOutputType() != value::voltage) return nullptr;
  if (id == attribute::outputCurrentUnits && getOutputType() != value::current) return nullptr;
  iAttribute* own = map.getAttribute(id, status);
  // The channel's own attribute wins; the provider is asked only for those that the map does not
  // have.
  return own || !provider ? own : provider->getAttribute(id, status);
}

void tAORefactorChannelExpert::exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) {
  map.exportUserDesiredValues(target, status);
}

Object* tAORefactorChannelExpert::getInterface(const Class& wanted, Status& status) {
  if (status.isNotFatal() && wanted == nQXORB100::classOf<nQXMSEL200::iOutputProviderExpert>()) return this;
  return tScalingChannelExpert::getInterface(wanted, status);
}

const nQXMSEL200::iOutputExpression* tAORefactorChannelExpert::getOutputExpressions(u32& count, Status& status) {
  if (status.isFatal()) return nullptr;
  // One expression is enough, since limits is the head of the chain and leads to the others
  // through their output pointers. After an error count is not set.
  count = 1;
  return &limits;
}

void tAORefactorChannelExpert::update(Status& status) {
  if (status.isFatal()) return;
  resolution.setValue(caps->resolution, status);
  settleLimits(status);
  map.markAllAttributesModified(status);
  // Comes after all other steps, so that an error from any of them gets the name.
  addChannelNameToStatus(status);
}

void tAORefactorChannelExpert::settleLimits(Status& status) {
  const bool isCurrent = getOutputType() == value::current;
  const tF64kInterval reach{isCurrent ? caps->currentMinimum : caps->voltageMinimum,
                            isCurrent ? caps->currentMaximum : caps->voltageMaximum};
  // The limits are first held against the widest reach of the device, because the range itself is
  // only resolved below, from the limits that the user wants.
  validateScaledRange(maximum, reach, kTolerance, minimum.id, 0, status);
  validateScaledRange(minimum, reach, kTolerance, maximum.id, 0, status);
  reference.resolve(getOutputType(), {minimum.desired, maximum.desired}, status);
  if (status.isFatal()) return;

  const tAttribute<f64>&low = reference.rangeLow, &high = reference.rangeHigh;
  // Makes a reporter that adds an attribute to the error only if the user has set it, so that the
  // report does not name a default as part of the conflict.
  const auto ifSet = [](const tAttribute<f64>& a) {
    return [&a](Description& d, Status& s) {
      if (isUserSet(a)) conflictItems(a.id, a.desired)(d, s);
    };
  };
  const auto wanted = grouped(conflictItems(minimum.id, minimum.desired), conflictItems(maximum.id, maximum.desired));
  // True if limits and range have no more than an end in common: a minimum of 6 with a range of -5
  // to 5 gives 6 >= 5. A reference value that the user has set is reported before the ends of the
  // range.
  const bool isOutside = minimum.desired >= high.coerced || maximum.desired <= low.coerced;
  if (isOutside && !isCurrent && isUserSet(reference.value)) {
    raise(status, {code::limitsOutsideReference, kSource}, wanted, ifSet(reference.value));
  } else if (isOutside && (isUserSet(low) || isUserSet(high))) {
    raise(status, {code::limitsOutsideDacRange, kSource}, wanted, ifSet(high), ifSet(low));
  }
  // Cuts the limits to the range: -12 to 4 in a range of -10 to 10 becomes -10 to 4.
  minimum.setValue(std::max(minimum.desired, low.coerced), status);
  maximum.setValue(std::min(maximum.desired, high.coerced), status);
  // Equal limits are accepted.
  if (minimum.coerced > maximum.coerced) {
    raise(status, {code::limitsReversed, kSource}, conflictItems(maximum.id, maximum.desired),
          conflictItems(minimum.id, minimum.desired));
  }
}

nOSTRA100::tDACChannelEntry tAORefactorChannelExpert::buildDACEntry(i32 updateMode, Status& status) {
  // The entry counts the behaviors from zero, so the three consecutive attribute values become 0,
  // 1 and 2.
  const i32 behavior = read(idleBehavior, status) - kFirstIdleBehavior;
  if (behavior < 0 || behavior >= kIdleBehaviors) raise(status, {code::selectorOutOfRange, kSource});
  addChannelNameToStatus(status);
  // The entry is returned even after an error, so the caller has to look at the status before
  // using it.
  return {.channel = converter.instance,
          .updateMode = updateMode,
          .reference = static_cast<i32>(reference.getIndex()),
          .idleBehavior = behavior,
          .identifier = converter};
}

void tAORefactorChannelExpert::buildOutputExpressions(u32 streamPrimitiveID, u32 byteOffset, Status& status) {
  if (status.isFatal()) return;
  std::vector<f64> errors;
  const u32 index = reference.getIndex();
  calibration->getCalibrationCoefficients(errors, index, converter.instance, status);
  const f64 codesPerUnit = calibration->getCodesPerUnit(index, status);
  const f64 codeOffset = calibration->getCodeOffset(index, status);
  // Offset 0 and gain 1 leave the correction without effect, while the conversion from units to
  // codes still applies.
  if (read(bypassCalibration, status)) errors = {0, 1};
  addChannelNameToStatus(status);
  // The return protects the element access below, since a failed query may have left errors empty.
  if (status.isFatal()) return;

  sample.setStream(streamPrimitiveID);
  sample.setByteOffset(byteOffset);
  sample.setDataType(nQXMSEL200::kSigned16);
  toCode.setScalingValues(codesPerUnit, codeOffset);
  toCode.setOutputPtr(&sample);
  // The slope goes first here, the reverse of the order in errors.
  correction.setScalingValues(errors[1], errors[0]);
  correction.setOutputPtr(&toCode);
  // The code of the upper end of the range does not exist.
  const f64 top = reference.rangeHigh.coerced * (1 - std::ldexp(2, -static_cast<int>(caps->resolution)));
  limits.setScaledLimits(minimum.coerced, maximum.coerced);
  // At 16 bits and a range of -10 to 10, top is 10 * (1 - 2 / 65536), about 9.999695, which is one
  // code below the end. A smaller maximum stays as it is.
  limits.setCoercedScaledLimits(minimum.coerced, std::min(maximum.coerced, top));
  limits.setOutputPtr(&correction);
  // Joins correction and conversion into one line, constant term first: (level * g + o) * c + k
  // has the slope c * g and the constant c * o + k. With c = 3000, g = 1.001, o = 0.002 and k = 0
  // the result is {6, 3003}.
  scalingCoefficients.setValueAndCommit(kExpert, {codesPerUnit * errors[0] + codeOffset, codesPerUnit * errors[1]},
                                        status);
}

void tAORefactorChannelExpert::describeTriggerChannel(tInputRangeRecord&, Status& status) {
  raise(status, {code::notSupported, kSource});
}

f64 tAORefactorChannelExpert::getCodeWidth(Status& status) {
  // Brings the range up to date before it is used, so each scaling call also settles the limits
  // again, marks the attributes as modified and may raise their errors.
  update(status);
  // A range of -10 to 10 at 16 bits gives 20 / 65536, about 0.000305 V for a code.
  return (reference.rangeHigh.coerced - reference.rangeLow.coerced) / std::ldexp(1, static_cast<int>(caps->resolution));
}
f64 tAORefactorChannelExpert::scaleForward(f64 code, u32, u32, u32*, Status& status) {
  // Uses the plain code width, without calibration, headroom or code offset: with the width above,
  // code 1000 is about 0.305 V. scaleReverse is its inverse, and the result is not rounded to a
  // whole code.
  return code * getCodeWidth(status);
}
f64 tAORefactorChannelExpert::scaleReverse(f64 level, u32, u32, u32*, Status& status) {
  return level / getCodeWidth(status);
}
}  // namespace nOSTRAX100
