/*
 * Serves both the measuring inputs and the cold-junction sensor, told apart by the hardware number
 * in the channel record. Registration gives each kind its own attribute ranges, and the checks for
 * inputs pass over the sensor. For an input, fillChannelConfigEntry commits the filter and the
 * attributes and then writes channel, terminal configuration, range and constants into the entry
 * for the device.
 */
#include "families/lumik/channelExpert.h"

#include "families/lumik/ranges.h"
#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tLumikChannelExpert";
constexpr u32 kColdJunctionHardware = 274;

const auto registration = registered<tLumikChannelExpert>("nOSTRAX100::tLumikChannelExpert");
}  // namespace

bool tLumikChannelExpert::isColdJunction() const {
  return terminal.getChannelRecord()->hardware == kColdJunctionHardware;
}
u32 tLumikChannelExpert::getChannelNumber(Status& status) {
  return isColdJunction() ? kColdJunctionChannel : tPXIe_QV_AIBaseChannelExpert::getChannelNumber(status);
}

// Attributes enter the map before the range functions run on it. The shunt attributes are
// registered only where the front end measures currents, and the same flag picks the last set of
// ranges.
void tLumikChannelExpert::registerAttributes(Status& status) {
  const bool measuresCurrents = caps->input->frontEnd.current.has_value();
  registerResampledAttributes(map, status);
  map.registerAttributes(status, autoZeroMode, coupling, excitationDacCode, coldJunctionChannel, coldJunctionCapability,
                         coldJunctionSensorType, rangeInitializer, attribute6392);
  if (measuresCurrents) map.registerAttributes(status, shuntLocation, shuntResistance);
  filter.initialize(map, *device, status);
  // The sensor leaves here, so none of the input ranges below are applied to it.
  if (isColdJunction()) return initLumikTempSensorChannelAttributeRanges(map, status);
  initLumikChannelAttributeRanges(map, status);
  if (getAccessoryId(status) == accessory::tbR814C) {
    rangeInitializer.setValue(kExpert, u"nOSTRAX100::nLumikTBR814CChan::tSensorChannelARI", status);
  }
  (measuresCurrents ? initLumikVoltageOrCurrentAttributeRanges : initLumikHighVoltageAttributeRanges)(map, status);
}

void tLumikChannelExpert::update(Status& status) {
  if (isColdJunction()) return;
  interval->validate(status);
}

void tLumikChannelExpert::checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  if (isColdJunction()) return;
  // The base comparison depends on the scan list flag, but the filter settings are compared with
  // the lead channel in either case.
  if (read(scanlistFlag, status)) tPXIe_QV_AIBaseChannelExpert::checkSharedAttribute(lead, status);
  auto* other = dynamic_cast<tLumikChannelExpert*>(&lead);
  if (!other) status.mergeCode(code::wrongClass);
  // The status test also keeps a failed cast from being dereferenced.
  if (status.isNotFatal()) filter.checkSameFilterSettings(other->filter, status);
}

void tLumikChannelExpert::scaleSample(Status& status) {
  if (!isColdJunction()) return tPXIe_QV_AIBaseChannelExpert::scaleSample(status);
  linear.setInputPtr(&sample);  // comes as it is; the sensor's own scale follows
  // Factor 1 and offset 0 pass the sample through unchanged.
  linear.setScalingValues(1, 0);
  expression = &linear;
}

void tLumikChannelExpert::checkColdJunction(Status& status) {
  if (getAccessoryId(status) != accessory::tbR814) raise(status, {code::terminalBlockMismatch, kSource});
}

// A TB-R814C allows only current measurements; with another block, or when measuring current,
// nothing is raised.
void tLumikChannelExpert::obeyTerminalBlock(Status& status) {
  if (getMeasurementClass() == measurementClass::current || getAccessoryId(status) != accessory::tbR814C) return;
  raise(status, {code::terminalBlockMismatch, kSource},
        discreteRangeItems(attribute::inputMeasurementType, terminal.getMeasurementType(),
                           std::vector<i32>{value::current}),
        item(report::channel, getName()), item(report::accessory, Wide(u"TB-R814C")));
}

// Checks come first, then the filter, then the channel's own attributes, and each commit is
// skipped after an error. The entry is written only if no step failed, which also guards the range
// pointer.
void tLumikChannelExpert::fillChannelConfigEntry(nOSTRA100::tLumikCalibrationLoader& constants,
                                                 nOSTRA100::tLumikChannelEntry& entry, Status& status) {
  obeyTerminalBlock(status);
  if (status.isNotFatal()) filter.commit(status);
  if (status.isNotFatal()) commit(status);
  const nOSTRALP100::tRange* range = getRange(status);
  const u32 measured = getMeasurementClass();
  if (measured != measurementClass::current && measured != measurementClass::voltage) {
    raise(status, {code::selectorOutOfRange, kSource});
  }
  if (read(coupling, status) == value::ground) raise(status, {code::selectorOutOfRange, kSource});
  if (status.isNotFatal()) {
    // The native unit is volts for current measurements as well.
    nativeUnits.setValue(value::volts, status);
    entry.channel = getChannelNumber(status);
    entry.terminalConfiguration = static_cast<i32>(terminal.getTerminalConfigIndex(status));
    entry.range = range->code;
    // With calibration bypassed, gain and offset keep the values the entry came with.
    if (!read(bypassCalibration, status)) {
      const u32 gain = constants.getAIGainConstant(entry.channel, range->code, status);
      // The filter's own gain is folded into the constant. The step through 64 bits gives a
      // product beyond 32 bits a defined result: 2^32 + 5 leaves 5.
      entry.gain = static_cast<u32>(static_cast<u64>(gain * filter.getGainFactor(status)));  // the low 32 bits
      entry.offset = constants.getAIOffsetConstant(entry.channel, range->code, status);
    }
  }
}
}  // namespace nOSTRAX100
