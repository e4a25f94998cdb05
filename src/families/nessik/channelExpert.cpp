/*
 * Checks the settings of one input and turns them into its configuration entry. update() first
 * classifies the measurement as charge, plain voltage or voltage with an excited sensor.
 * fillChannelConfigEntry() then relies on that class: it validates the excitation, settles the
 * terminals, commits the attributes and fills the entry, with separate rules for charge and
 * voltage. Gain and offset come last, from the calibration loader or from nominal values. Errors
 * collect in the status that is passed through, and later steps are skipped or have no effect once
 * it is fatal.
 */
#include "families/nessik/channelExpert.h"

#include "families/nessik/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/transfer/sampleWidth.h"
#include "qxmiox/timing/rounding.h"

namespace nOSTRAX100 {
namespace {
namespace excitation = nOSTRALP100::excitation;
constexpr char kSource[] = "tNessikChannelExpert";

const auto registration = registered<tNessikChannelExpert>("nOSTRAX100::tNessikChannelExpert");

template <class T, class S>
void refuse(Status& status, const tAttribute<T, S>& a) {
  raise(status, {code::valueOutOfRange, kSource}, property(report::attribute, a.id));
}
// Needs an excitation that has been chosen, because the pointer is dereferenced unchecked.
bool isCurrent(const tTaggedPhysicalValue* excitation) {
  return excitation->kind == 1 && excitation->value.unit == unit::amperes;
}
}  // namespace

// Compares addresses, not values: the code counts while the choice points to this very 10 V
// object.
u32 tNessikAIExcitationSubExpert::getCode() const { return getChosen() == &excitation::volts10 ? code : 0xFFFFFFFF; }

// Leaves value and chosen untouched when the unit is not volts or the request fits no supported
// voltage. Otherwise value becomes what the hardware will supply, which may differ slightly from
// the request.
void tNessikAIExcitationSubExpert::chooseExcitationValue(f64& value, f64 requested, tExcitation& chosen, i32 unit,
                                                         Status&) {
  constexpr f64 lowest = 9.4997, highest = 11.9849, step = 0.009746;  // volts
  // Reset first, so that a trim from an earlier request does not survive an early return.
  code = 0xFFFFFFFF;
  if (unit != unit::volts) return;
  if (requested == 0 || requested == 25) {
    chosen = requested == 0 ? &excitation::none : &excitation::volts25;
    value = requested;
    return;
  }
  // Written as a negated conjunction so that NaN is turned away too.
  if (!(requested >= lowest && requested <= highest)) return;
  chosen = &excitation::volts10;
  value = 10;
  // Plain 10 V needs no trim, so the code stays all ones.
  if (near(requested, 10, 1e-5)) return;
  // The span of 2.4852 V holds about 255 steps. Code 100, for example, stands for 100 * 0.009746 +
  // 9.4997 = 10.4743 V, and that is the value reported back.
  code = saturate((requested - lowest) / step);
  value = code * step + lowest;
}

void tNessikChannelExpert::registerAttributes(Status& status) {
  registerResampledAttributes(map, status);
  map.registerAttributes(status, coupling, packedSamples, bypassResampler, calibrationArea, lowpassEnable,
                         lowpassCutoff, constantResetMask, bridgeConfiguration, rangeInitializer);
  excitation.initialize(map, *this, *caps, status);
  filter.initialize(map, *device, status);
  initNessikChannelAttributeRanges(map, status);
  // The front end tells the two models apart: the one without charge gets its own ranges and
  // leaves here, the other also needs the range initializer.
  if (!caps->input->frontEnd.charge) return initNessikR595ChannelAttributeRanges(map, status);
  rangeInitializer.setValue(kExpert, u"nOSTRAX100::nPXIeR594SensorChan::tSensorChannelARI", status);
  initNessikR594ChannelAttributeRanges(map, status);
}

// Classification comes first, so getMeasurementClass() already gives the new class while the
// interval is validated.
void tNessikChannelExpert::update(Status& status) {
  classifyMeasurement(status);
  interval->validate(status);
}

// Starts from the class the terminals report and refines it only for a voltage with excitation.
// Such an input is either downgraded to a plain voltage without a bridge, or must have an
// excitation source and a full bridge.
void tNessikChannelExpert::classifyMeasurement(Status& status) {
  measured = terminal.getMeasurementClass();
  usage = terminal.getUsage(status);
  if (status.isFatal() || usage != usage::voltageWithExcitation) return;
  const auto requireBridge = [&](i32 wanted, i32 found) {
    if (found == wanted) return;
    raise(status, {code::valueOutOfRange, kSource},
          discreteRangeItems(bridgeConfiguration.id, found, std::vector<i32>{wanted}));
  };
  tAttribute<u32>& isExcited = excitation.isSensorExcited();
  if (!read(isExcited, status)) {  // a plain voltage
    measured = measurementClass::voltage;
    usage = usage::voltage;
    return requireBridge(value::noBridge, bridgeConfiguration.desired);
  }
  // An excited sensor without a source is a contradiction, so the error names both attributes.
  if (excitation.getWantedSource() == value::none) {
    return raise(status, {code::valueOutOfRange, kSource}, property(report::header304, isExcited.id),
                 item(report::value, isExcited.coerced), property(report::header304, attribute::excitationSource),
                 property(report::value, attribute::excitationSource, value::none));
  }
  // A full bridge is filled in only when nothing was set; a different value that was set is
  // refused below.
  if (!isSet(bridgeConfiguration)) bridgeConfiguration.setValue(value::fullBridge, status);
  requireBridge(value::fullBridge, read(bridgeConfiguration, status));
}

void tNessikChannelExpert::checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  // An input whose scanlist flag is 0 is not compared with the lead channel.
  if (read(scanlistFlag, status)) {
    mustAgree(lead, {code::settingsDiffer, kSource}, status, packedSamples, bypassResampler);
    tPXIe_QV_AIBaseChannelExpert::checkSharedAttribute(lead, status);
  }
}

// Charges and sensors that are fed a current need a reference, all others are differential. What an earlier commit
// chose does not bind this one.
void tNessikChannelExpert::settleTerminals(Status& status) {
  auto& terminals = terminal.terminalConfiguration;
  if (isUserSet(terminals)) return;
  const bool needsReference = measured == measurementClass::charge || isCurrent(excitation.getChosen());
  terminals.setValue(needsReference ? terminals.defaultValue : value::differential, status);
}

// The order matters. Settling the terminals looks at the chosen excitation, so validation precedes
// it, and the commit follows so that it includes the settled terminals. The charge and voltage
// checks read the terminal index from the entry, and the gain lookup reads the channel number from
// it.
void tNessikChannelExpert::fillChannelConfigEntry(nOSTRA100::tNessikCalibrationLoader& constants,
                                                  nOSTRA100::tNessikChannelEntry& entry, Status& status) {
  const bool isCharge = measured == measurementClass::charge;
  const bool isVoltage = measured == measurementClass::voltage || measured == measurementClass::excited;
  if (isVoltage) nativeUnits.setValue(value::volts, status);
  if (!isCharge && !isVoltage) raise(status, {code::selectorOutOfRange, kSource});
  excitation.validateExcitation(*interval, usage, status);
  if (status.isNotFatal()) settleTerminals(status);
  filter.commit(status);
  if (status.isNotFatal()) commit(status);
  // The range pointer is used only after the status has been checked, since getRange() may fail.
  if (const nOSTRALP100::tRange* range = getRange(status); status.isNotFatal()) {
    entry.channel = getChannelNumber(status);
    entry.range = range->interval;
    entry.excitation = *excitation.getChosen();
    entry.excitationCode = excitation.getCode();
    entry.terminalConfiguration = static_cast<i32>(terminal.getTerminalConfigIndex(status));
    if (isCharge) fillCharge(entry, status);
    if (isVoltage) fillVoltage(entry, status);
    fillGain(constants, entry, status);
  }
}

// Charge inputs must not be differential or fed a current, and they are coupled AC. Conflicting
// values that the user set are refused; values the user left open are filled in.
void tNessikChannelExpert::fillCharge(nOSTRA100::tNessikChannelEntry& entry, Status& status) {
  constexpr f64 cutoff = 30000;  // Hz, the only one
  if (entry.terminalConfiguration == terminalIndex::differential) refuse(status, terminal.terminalConfiguration);
  if (isCurrent(excitation.getChosen())) {
    raise(status, {code::valueOutOfRange, kSource}, property(report::attribute, attribute::excitationKind));
  }
  if (isUserSet(coupling) && coupling.desired == value::dc) refuse(status, coupling);
  coupling.setValue(value::ac, status);
  entry.coupling = 1;
  entry.lowpass = read(lowpassEnable, status);
  if (isUserSet(lowpassCutoff) && lowpassCutoff.desired != cutoff) {
    raise(status, {code::valueOutOfRange, kSource},
          discreteRangeItems(lowpassCutoff.id, lowpassCutoff.desired, std::vector<f64>{cutoff}));
  }
  lowpassCutoff.setValue(cutoff, status);
}

// A sensor fed a current needs a reference here as well, so a differential choice by the user is
// refused. The lowpass is for charges alone.
void tNessikChannelExpert::fillVoltage(nOSTRA100::tNessikChannelEntry& entry, Status& status) {
  if (isCurrent(excitation.getChosen()) && entry.terminalConfiguration == terminalIndex::differential) {
    refuse(status, terminal.terminalConfiguration);
  }
  const i32 chosen = read(coupling, status);
  if (chosen != value::ac && chosen != value::dc) raise(status, {code::selectorOutOfRange, kSource});
  entry.coupling = chosen == value::ac;
  if (read(lowpassEnable, status)) refuse(status, lowpassEnable);
}

// Computes the gain in up to three stages: nominal or stored value, compensation for the
// resampling engine, and charge scaler. Range code 3 has the nominal gain 10703864; with the
// filter in use it becomes 10703864 * 1.25 = 13379830.
void tNessikChannelExpert::fillGain(nOSTRA100::tNessikCalibrationLoader& constants,
                                    nOSTRA100::tNessikChannelEntry& entry, Status& status) {
  constexpr f64 fastGain = 1.25;  // samples past the resampling engine have lost a fifth
  const nOSTRALP100::tRange* range = getRange(status);
  if (status.isFatal()) return;
  const u32 area = static_cast<u32>(read(calibrationArea, status));
  const bool isBypassed = read(bypassCalibration, status);
  u32 gain = constants.getNominalAIGainConstant(range->code, status);
  // Simulated devices keep the nominal gain. With calibration bypassed, the stored constants are
  // still used if the reset mask is 1; otherwise the gain is nominal and the offset is left as it
  // was in the entry.
  if (!isSimulated() && (!isBypassed || read(constantResetMask, status) == 1)) {
    gain = constants.getAIGainConstant(area, entry.channel, range->code, status);
    entry.offset = constants.getAIOffsetConstant(area, entry.channel, range->code, status);
  }
  if (filter.isNeeded(status)) gain = roundToU32(gain * fastGain);
  // Unlike the gain above, the scaler is left out whenever calibration is bypassed, whatever the
  // reset mask says.
  const bool isScaled = measured == measurementClass::charge && !isSimulated() && !isBypassed;
  const f64 scaler = isScaled ? constants.getAIChargeGainScalerConstant(area, entry.channel, status) : 1;
  entry.gain = roundToU32(gain * scaler);
}
}  // namespace nOSTRAX100
