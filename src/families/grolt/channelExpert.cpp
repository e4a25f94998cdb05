/*
 * Decides what an input measures and turns its settings into the entry for the module. The update
 * classifies the measurement as plain voltage or as a sensor fed by the module and then validates
 * excitation and interval against that result. Filling the entry relies on the class found there:
 * it selects the bridge mode and the calibration table. Range, mode and excitation then pick the
 * constants, unless calibration is bypassed or the device is simulated.
 */
#include "families/grolt/channelExpert.h"

#include "families/grolt/ranges.h"
#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
namespace {
namespace excitation = nOSTRALP100::excitation;
// Attached to the errors raised here to tell where they come from.
constexpr char kSource[] = "tGroltChannelExpert";

const auto registration = registered<tGroltChannelExpert>("nOSTRAX100::tGroltChannelExpert");
}  // namespace

void tGroltChannelExpert::registerAttributes(Status& status) {
  registerResampledAttributes(map, status);
  map.registerAttributes(status, rangeInitializer, autoZeroMode, coupling, excitationDacCode, attribute6392);
  bridge.initialize(map, getAccessoryId(status), status);
  excitation.initialize(map, *this, *caps, status);
  filter.initialize(map, *device, status);
  initGroltChannelAttributeRanges(map, status);
}

// The classification has to come first, because it may change the usage against which the
// excitation is validated.
void tGroltChannelExpert::update(Status& status) {
  classifyMeasurement(status);
  excitation.validateExcitation(*interval, usage, status);
  interval->validate(status);
}

void tGroltChannelExpert::refuseSetting(i32 id, Status& status) {
  raise(status, {code::valueOutOfRange, kSource}, property(report::relatedAttribute, id));
}
// Reports two settings that exclude each other, so the error shows both with their values: the
// bridge configuration first, then the other one.
void tGroltChannelExpert::refuseBridge(i32 otherID, i32 otherValue, Status& status) {
  raise(status, {code::valueOutOfRange, kSource}, header(report::header304),
        relatedItems(attribute::bridgeConfiguration, bridge.getWantedConfiguration()), newline,
        header(report::header304), relatedItems(otherID, otherValue));
}

// Class, usage and flag change together. The usage is overwritten even if the terminal reported
// another one, so later checks treat the input as a plain voltage.
void tGroltChannelExpert::measureVoltage() {
  measured = measurementClass::voltage;
  usage = usage::voltage;
  isExcited = false;
}

// The usage of the terminal and the wish for an excited measurement must agree. Plain voltage
// refuses a wish set by the user, and sensors refuse a wish that is set to false. Only for voltage
// with excitation does the wish decide. A refusal leaves the measured class and the excitation
// flag as they were before.
void tGroltChannelExpert::classifyMeasurement(Status& status) {
  usage = terminal.getUsage(status);
  const auto* wish = castAttribute<tAttribute<u32>>(map.getAttribute(attribute::excitedMeasurement, status), status);
  // The wish must not be used before this check, since the lookup or the cast may have failed.
  if (status.isFatal()) return;
  if (usage == usage::voltage) {
    if (isUserSet(*wish) && wish->desired) return refuseSetting(wish->id, status);
    return measureVoltage();
  }
  if (usage != usage::voltageWithExcitation) {
    if (isSet(*wish) && !wish->desired) return refuseSetting(wish->id, status);
    return measureSensor(status);
  }
  if (wish->desired) return measureSensor(status);
  // A terminal block that completes the bridge does not go with a plain voltage measurement.
  if (bridge.isCompletedByTerminalBlock()) return refuseBridge(wish->id, 0, status);
  measureVoltage();
}

// Only an internal source makes this an excited measurement. With an external one the module feeds
// nothing and the input is measured as a voltage, which is refused if the terminal block completes
// the bridge of a voltage with excitation. No source at all is an error for a sensor.
void tGroltChannelExpert::measureSensor(Status& status) {
  const i32 source = readAttribute<i32>(map.getAttribute(attribute::excitationSource, status), status);
  switch (status.isFatal() ? 0 : source) {
    case value::internal:
      measured = terminal.getMeasurementClass();
      isExcited = true;
      return;
    case value::external:
      if (usage == usage::voltageWithExcitation && bridge.isCompletedByTerminalBlock()) {
        return refuseBridge(attribute::excitationSource, source, status);
      }
      return measureVoltage();
    case value::none:
      return refuseSetting(attribute::excitationSource, status);
    default:
      raise(status, {code::selectorOutOfRange, kSource});
  }
}

void tGroltChannelExpert::checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  if (read(scanlistFlag, status)) {
    // The cast gives null for a lead of another class, so the status is checked before its filter
    // is reached.
    auto* other = dynamic_cast<tGroltChannelExpert*>(&lead);
    if (!other) status.mergeCode(code::wrongClass);
    if (status.isNotFatal()) filter.checkSameFilterSettings(other->filter, status);
    tPXIe_QV_AIBaseChannelExpert::checkSharedAttribute(lead, status);
  }
}

// Voltages share mode 0 with full bridges. Other configurations need completion by the terminal
// block; without it an error is raised, and the returned 0 is only a filler.
i32 tGroltChannelExpert::getBridgeMode(Status& status) const {
  constexpr i32 fullBridge = 0, completed = 1;
  if (measured == measurementClass::voltage || bridge.getWantedConfiguration() == value::fullBridge) return fullBridge;
  if (bridge.isCompletedByTerminalBlock()) return completed;
  if (bridge.getWantedConfiguration() != value::noBridge) {
    raise(status, {code::selectorOutOfRange, kSource});
  } else {
    raise(status, {code::valueOutOfRange, kSource}, property(report::relatedAttribute, attribute::bridgeConfiguration));
  }
  return fullBridge;
}

void tGroltChannelExpert::fillChannelConfigEntry(nOSTRA100::tGroltCalibrationLoader& constants,
                                                 nOSTRA100::tGroltChannelEntry& entry, Status& status) {
  constexpr i32 grounded = 2, atNeighbour = 3;  // further bridge modes
  auto& source = terminal.inputSource;
  bridge.validate(coupling, source, status);
  filter.commit(status);
  if (status.isNotFatal()) commit(status);
  // The range may be used only while the status is not fatal.
  const nOSTRALP100::tRange* range = getRange(status);
  if (measured != measurementClass::excited && measured != measurementClass::voltage) {
    raise(status, {code::selectorOutOfRange, kSource});
  }
  if (status.isNotFatal()) {
    entry.channel = getChannelNumber(status);
    entry.terminalConfiguration = static_cast<i32>(terminal.getTerminalConfigIndex(status));
    entry.bridgeMode = getBridgeMode(status);
    entry.shuntEnable = bridge.isShuntWanted();
    entry.gainCode = range->code;
    entry.modeCode = range->second;
    entry.isVoltage = measured == measurementClass::voltage;
    nativeUnits.setValue(value::voltsPerVolt, status);
    const bool isGrounded = coupling.coerced == value::ground;
    const bool isAtNeighbour = source.coerced == u"_paired_channel_excitation";
    // Both settings would claim the one bridge mode field, so they cannot be combined. Either one
    // alone replaces the mode found above.
    if (isGrounded && isAtNeighbour) {
      raise(status, {code::couplingAndSourceConflict, kSource}, conflictItems(coupling.id, coupling.coerced),
            conflictItems(source.id, source.coerced));
    }
    if (isGrounded) entry.bridgeMode = grounded;
    if (isAtNeighbour) entry.bridgeMode = atNeighbour;
    // Comes last, because it reads channel, codes and the voltage flag from the entry.
    readConstants(constants, entry, status);
  }
}

void tGroltChannelExpert::readConstants(nOSTRA100::tGroltCalibrationLoader& constants,
                                        nOSTRA100::tGroltChannelEntry& entry, Status& status) {
  using tTable = nOSTRA100::tGroltEEPROMCalArea;
  // With bypass the excitation code comes straight from the attribute, limited to a byte: 300
  // becomes 255 and -5 becomes 0. Gain and offset of the entry are not touched, nor are they for a
  // simulated device.
  if (read(bypassCalibration, status)) {
    entry.excitation = static_cast<u32>(std::clamp(read(excitationDacCode, status), 0, 255));
    return;
  }
  const auto* chosen = excitation.getChosen();
  const bool hasNone = entry.isVoltage && chosen->kind == excitation::none.kind;
  // The external excitation is recognized by its address, not by its value. A voltage measurement
  // can still be fed, if its excitation is of another kind than none. Without feeding, setting 0
  // is passed on, which does not matter for the voltage table.
  const bool isFed = !hasNone && chosen != &excitation::external;
  const u32 setting = isFed ? constants.findExcitationSetting(chosen->value.toDouble(), status) : 0;
  if (isSimulated()) {
    if (isFed) entry.excitation = constants.getNominalExcitationDACCode(setting, status);
    return;
  }
  if (isFed) entry.excitation = constants.getExcitationDACCode(entry.channel, setting, status);
  const tTable table = entry.isVoltage ? tTable::voltage : tTable::bridge;
  const u16 gainCode = static_cast<u16>(entry.gainCode), modeCode = static_cast<u16>(entry.modeCode);
  entry.gain = constants.getAIGainConstant(table, entry.channel, gainCode, modeCode, setting, status);
  entry.offset = constants.getAIOffsetConstant(table, entry.channel, gainCode, modeCode, setting, status);
}
}  // namespace nOSTRAX100
