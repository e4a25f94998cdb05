/*
 * Puts an accessory's scale between the user and the module's channel. initializeAccessoryChannel
 * picks the scale, and setParent must follow to prepare its coefficients. From then on update
 * turns the user's limits into the module's unit, and commit reads back what the module made of
 * them and wraps its sample expression in the same polynomial. The flag isActive ties these
 * together: while it is false, limits and samples pass unchanged. It depends on the terminal the
 * channel currently measures at, so update and commit both work it out again before they scale
 * anything.
 */
#include "qxmiox/accessories/channelExpert.h"

#include <algorithm>

#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/numbers.h"
#include "qxmiox/ai/channel/terminalSubExpert.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
using namespace attribute;
// getAttribute treats an id from this list that is not one of the two limits as a coefficient, so
// another kind of attribute added here needs a change there as well.
constexpr i32 kAttributes[] = {inputMinimum,          inputMaximum,          accessoryCoefficient0,
                               accessoryCoefficient1, accessoryCoefficient2, accessoryCoefficient3};
constexpr f64 kTolerance = 1e-7;
}  // namespace

void tAccChannelExpert::initializeAccessoryChannel(const Wide& givenName, iChannelExpert& channel,
                                                   tAccessoryBinding& shared, Status& status) {
  initialize(givenName, shared.context, &channel, status);
  binding = &shared;
  moduleChannel = dynamic_cast<iPXIe_QV_AIChannelExpertAccessor*>(&channel);
  if (!moduleChannel) status.mergeCode(code::wrongClass);
  map.initialize(context, kAttributes);
  const auto add = [&](tAttribute<f64>& a) {
    map.registerAttribute(a, status);
    a.initializeValues(0, status);
  };
  add(minimum);
  add(maximum);
  std::ranges::for_each(coefficients, add);
  // On a real module findScaling asks moduleChannel for its number without testing the pointer, so
  // it must not run after the cast above has failed.
  if (status.isNotFatal()) findScaling(status);
}

// Leaves scaling null when there is nothing to convert, and the other methods take that as an
// accessory that passes the signal on. A simulated module uses the default entry of the catalogue,
// a real one the entry read from the accessory's EEPROM.
void tAccChannelExpert::findScaling(Status& status) {
  if (binding->isSimulated) {
    const auto* entry = binding->accessory->defaultEntry;
    if (!entry) return;
    // The entry is copied because setParent has the scaling compute its lists in place, which must
    // not touch the record of the catalogue.
    defaultScaling = {.kind = entry->kind,
                      .direction = entry->direction,
                      .hasColdJunction = entry->coldJunction != 0,
                      .coldJunctionIndex = entry->coldJunctionIndex,
                      .coefficients = {entry->coefficients.begin(), entry->coefficients.end()},
                      .minimum = entry->minimum,
                      .maximum = entry->maximum};
    scaling = &defaultScaling;
    return;
  }
  const u32 number = moduleChannel->getChannelNumber(status);
  const auto& internal = binding->internalChannels;
  if (!binding->eeprom.hasChannelEntries() || std::ranges::count(internal, number)) return;
  // The EEPROM has entries only for channels that lead through the accessory, so the internal ones
  // with a lower number are subtracted. With internal channels 2 and 5, channel 7 skips two and
  // uses entry 5, while channel 3 skips one and uses entry 2.
  const auto skipped = std::ranges::count_if(internal, [=](u32 other) { return other < number; });
  scaling = binding->eeprom.getCoefficientEntry(number - static_cast<u32>(skipped), status);
}

// Needs the scaling that findScaling chose. The flags are cleared first, so that an early return
// leaves the channel unscaled. A linear scale converts limits and samples, a polynomial one only
// publishes its coefficients as attributes, and any other kind goes straight on to the cold
// junction.
void tAccChannelExpert::setParent(iChannelExpert* channel, Status& status) {
  tScalingChannelExpert::setParent(channel, status);
  isLinear = isActive = hasCoefficients = false;
  if (status.isFatal() || !scaling) return;
  if (scaling->kind == scaling->linear || scaling->kind == scaling->polynomial) scaling->computeScalingLists(status);
  if (status.isFatal()) return;
  if (scaling->kind == scaling->linear) {
    polynomial.setScalingValues(scaling->forward, status);
    isLinear = isActive = true;
  }
  if (scaling->kind == scaling->polynomial) {
    // There is one attribute for each of the four coefficients, so a list of another length is
    // refused before the loop could read past its end.
    if (scaling->forward.size() != std::size(coefficients)) return raise(status, {code::accessoryDataInvalid});
    for (std::size_t i = 0; i < std::size(coefficients); ++i)
      coefficients[i].setValue(kExpert, scaling->forward[i], status);
    hasCoefficients = true;
  }
  if (!scaling->hasColdJunction) return;
  auto* sensor = castAttribute<tAttribute<Name>>(moduleChannel->getAttribute(coldJunctionChannel, status), status);
  // The sensor is named by the internal channel's prefix with the index appended, so index 1 gives
  // a name that ends in 1.
  const Wide number = widenString(std::to_string(scaling->coldJunctionIndex));
  if (sensor) sensor->setValue(kExpert, Wide(internalChannel::coldJunction) + number, status);
}

f64 tAccChannelExpert::scaleForward(f64 value, u32, u32, u32* inverted, Status&) {
  if (!isActive) return value;
  // The flag is toggled and not set, so that two reversing scales in a row cancel out: false
  // becomes true and then false again.
  if (inverted && scaling->isInverted) *inverted = !*inverted;
  return nQXMSAI100::evaluatePolynomial(scaling->forward, value);
}
f64 tAccChannelExpert::scaleReverse(f64 value, u32, u32, u32* inverted, Status&) {
  if (!isActive) return value;
  if (inverted && scaling->isInverted) *inverted = !*inverted;
  return nQXMSAI100::evaluatePolynomial(scaling->reverse, value);
}

tAttribute<f64>* tAccChannelExpert::getModuleLimit(const tAttribute<f64>& own, Status& status) {
  const bool isReversed = isActive && scaling->isInverted;
  // The comparison works as an exclusive or. For the maximum on a reversing scale it is true !=
  // true, which is false and gives inputMinimum; for the minimum it is false != true, which gives
  // inputMaximum. With y = -2x, a maximum of 10 thus becomes the module's minimum of -5.
  const i32 id = (own.id == inputMaximum) != isReversed ? inputMaximum : inputMinimum;
  return castAttribute<tAttribute<f64>>(moduleChannel->getAttribute(id, status), status);
}

// A limit the user has set is scaled back and committed to the module. One that is not set resets
// the module's limit only if its state is kExpert, so a value from elsewhere stays.
void tAccChannelExpert::giveLimit(tAttribute<f64>& own, Status& status) {
  if (status.isFatal()) return;
  auto* target = getModuleLimit(own, status);
  if (!target) return;
  if (isSet(own)) {
    target->setValueAndCommit(kExpert, scaleReverse(own.desired, 0, 0, nullptr, status), status);
  } else if (target->valueState == kExpert) {
    target->resetToDefault(status);  // a limit was given before
  }
}

// A resolved terminal means that the channel measures inside the module, which switches even a
// linear scale off. Call this before getModuleLimit or either scale method, since all three go by
// isActive.
void tAccChannelExpert::chooseUnit(Status& status) {
  isActive = isLinear && !moduleChannel->getTerminalSubExpert()->resolveTerminal(status);
}

void tAccChannelExpert::update(Status& status) {
  if (status.isFatal()) return;
  moduleChannel->getTerminalSubExpert()->inputSource.restoreDesired(status);  // the last coupling may have changed it
  chooseUnit(status);
  // Equal limits count as reversed too. The test has to come before giveLimit, which does nothing
  // once the status is fatal.
  if (isActive && isSet(minimum) && isSet(maximum) && minimum.desired >= maximum.desired) {
    raise(status, {code::limitsReversed}, valueOf(minimum), valueOf(maximum));  // the module would tell its own volts
  }
  giveLimit(maximum, status);
  giveLimit(minimum, status);
  addChannelNameToStatus(status);
}

// The counterpart of giveLimit: it reads the module's limit and scales it forward. It runs for
// limits the user left alone as well, so these show the module's default in the accessory's unit.
void tAccChannelExpert::takeLimit(tAttribute<f64>& own, Status& status) {
  if (auto* source = getModuleLimit(own, status)) {
    own.setValue(scaleForward(read(*source, status), 0, 0, nullptr, status), status);
  }
}

void tAccChannelExpert::commit(Status& status) {
  if (status.isFatal()) return;
  chooseUnit(status);  // by now the module may have led the channel to its ground
  takeLimit(maximum, status);
  takeLimit(minimum, status);
  if (isActive) {
    const auto check = [&](tAttribute<f64>& limit, i32 opposite) {
      if (!isSet(limit)) return;  // its default of 0 may lie outside
      validateScaledRange(limit, {scaling->minimum, scaling->maximum}, kTolerance, opposite, 1, status);
    };
    check(maximum, inputMinimum);
    check(minimum, inputMaximum);
  }
  // Samples come from the provider, whose expression is fetched anew at each commit. With an
  // active scale the polynomial takes it as input and stands in its place, while the count stays
  // the provider's.
  const Class wanted = nQXORB100::classOf<nQXMSEL200::iInputProviderExpert>();
  auto* source = dynamic_cast<iInputProviderExpert*>(provider->getInterfaceOrAskProvider(wanted, status));
  if (!source) status.mergeCode(code::wrongClass);
  if (status.isNotFatal()) expression = source->getInputExpressions(expressionCount, status);
  if (isActive) {
    polynomial.setInputPtr(expression);
    expression = &polynomial;
  }
  map.markAllAttributesModified(status);
  addChannelNameToStatus(status);
}

// The sub-expert is created on first use and kept only after it was initialized without error, so
// a failed attempt is repeated on the next call. Its names are looked up again on every call,
// because terminals and excitation may have changed since.
tAccWiringSubExpert* tAccChannelExpert::getWiring(Status& status) {
  if (!wiring) {
    auto created = createAs<tAccWiringSubExpert>(binding->caps->connector.wiringExpert, status);
    if (!created) return nullptr;
    created->initialize(context, *binding->caps, *binding->accessory, *moduleChannel, status);
    if (status.isFatal()) return nullptr;
    wiring = std::move(created);
  }
  auto& terminal = *moduleChannel->getTerminalSubExpert();
  const auto* internal = terminal.resolveTerminal(status);
  const auto* record = terminal.getChannelRecord();
  iAttribute* excitation = moduleChannel->getAttribute(excitationKind, status);
  const bool isByVoltage = excitation && readAttribute<i32>(excitation, status) == value::voltage;
  // Without an internal terminal the names follow the channel's own pair from its record. A
  // channel without an excitation attribute is treated like one excited by current.
  wiring->configureTerminals(internal ? internal->positive : record->hardware,
                             internal ? internal->negative : record->paired, isByVoltage, status);
  return wiring.get();
}

// Wiring names are answered first, then limits and coefficients, and the provider gets the rest.
// Coefficients that the scale lacks give null here and are not asked of the provider.
iAttribute* tAccChannelExpert::getAttribute(i32 id, Status& status) {
  if (status.isFatal()) return nullptr;
  if (isWiringAttribute(id)) {
    auto* names = getWiring(status);
    return status.isFatal() ? nullptr : names->getAttribute(id);
  }
  if (iAttribute* own = map.getAttribute(id, status)) {
    const bool isCoefficient = id != inputMinimum && id != inputMaximum;
    return isCoefficient && !hasCoefficients ? nullptr : own;
  }
  return provider->getAttribute(id, status);
}
iAttribute* tAccChannelExpert::getAttributeWithContext(i32 id, const Wide& given, Status& status) {
  return provider->getAttributeWithContext(id, given, status);
}

void tAccChannelExpert::exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) {
  map.exportUserDesiredValues(target, status);
  provider->exportUserDesiredValues(target, status);
}

Object* tAccChannelExpert::getInterface(const Class& wanted, Status& status) {
  // Whoever asks for the sample source must get this expert and not the one below it, or the
  // samples would miss the scale.
  if (status.isNotFatal() && wanted == nQXORB100::classOf<nQXMSEL200::iInputProviderExpert>()) return this;
  return tScalingChannelExpert::getInterface(wanted, status);
}

// Hands out what the last commit stored; before the first one the expression is null and the count
// 0.
const nQXMSEL200::iInputExpression* tAccChannelExpert::getInputExpressions(u32& count, Status& status) {
  if (status.isFatal()) return nullptr;
  count = expressionCount;
  return expression;
}

static const auto registration = registered<tAccChannelExpert>("nOSTRAX100::tAccChannelExpert");
}  // namespace nOSTRAX100
