/*
 * Maps hardware channels to the module's own numbering and derives from it the converter, the
 * attribute ranges and the default ground of a channel. Samples are scaled linearly first, and the
 * auto-zero expression is wrapped around the result. The checks against other channels apply only
 * to channels with the scanlist flag set.
 */
#include "families/corvik/channelExpert.h"

#include "families/corvik/ranges.h"
#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
namespace {
constexpr u32 kFirstGroundTerminal = 258, kFirstColdJunctionTerminal = 274, kColdJunctions = 8;

const auto registration = registered<tPXIe_QVCorvikChannelExpert>("nOSTRAX100::tPXIe_QVCorvikChannelExpert");
}  // namespace

u32 tPXIe_QVCorvikChannelExpert::getChannelNumber(Status& status) {
  const u32 hardware = terminal.getChannelRecord()->hardware;
  // The subtraction is unsigned, so a channel below the first terminal wraps to a huge value and
  // one comparison tests both ends. Hardware channel 259 becomes number 33, and 276 becomes 36.
  if (hardware - kFirstGroundTerminal < 2) return hardware - kFirstGroundTerminal + kThermocouples;
  if (hardware - kFirstColdJunctionTerminal < kColdJunctions) {
    return hardware - kFirstColdJunctionTerminal + kFirstColdJunction;
  }
  return tScanningChannelExpert::getChannelNumber(status);
}
u32 tPXIe_QVCorvikChannelExpert::getConverter(Status& status) {
  const u32 number = getChannelNumber(status);
  // The grounds have the numbers 32 and 33, so the remainder gives each the converter of the even
  // or odd thermocouples it serves.
  return number < kFirstColdJunction ? number % 2 : kColdJunctionConverter;
}

void tPXIe_QVCorvikChannelExpert::registerAttributes(Status& status) {
  map.registerAttributes(status, coldJunctionChannel, coldJunctionCapability, coldJunctionSensor, detection);
  tScanningChannelExpert::registerAttributes(status);
  autoZero.initialize(map, terminal.getDeviceName(), *caps, context, *this, *device->getScanlist(), status);
  const u32 number = getChannelNumber(status);
  if (status.isFatal()) return;
  // Tested from the highest numbers down: cold junctions from 34, grounds at 32 and 33, and
  // thermocouples are left.
  if (number >= kFirstColdJunction) return initCorvikTempSensorChannelAttributeRanges(map, status);
  if (number >= kThermocouples) return initCorvikChannel258AttributeRanges(map, status);
  auto* ground = castAttribute<tAttribute<Name>>(map.getAttribute(attribute::autoZeroReference, status), status);
  // The default is the ground measured by the same converter: number 5 is odd and gets the second
  // one.
  if (ground) ground->initializeValues(number % 2 ? u"_aignd_vs_aignd1" : u"_aignd_vs_aignd0", status);
  initCorvikChannelAttributeRanges(map, status);
}

void tPXIe_QVCorvikChannelExpert::checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  if (!read(scanlistFlag, status)) return;
  checkSpeed(lead, false, status);
  tScanningChannelExpert::checkSharedAttribute(lead, status);
}
void tPXIe_QVCorvikChannelExpert::checkDetection(iPXIe_QVChannelExpertAccessor& firstRegular, Status& status) {
  if (read(scanlistFlag, status)) mustAgree(firstRegular, {code::settingsDiffer}, status, detection);
}

void tPXIe_QVCorvikChannelExpert::fillChannelConfigEntry(nOSTRA100::tChannelInterfaceEntry& entry, Status& status) {
  const bool isCustom = isUserSet(converterMode) && converterMode.desired == value::custom;
  // Custom mode takes the converter entry from the user, so there is no default to fall back on.
  if (isCustom && !isUserSet(converterEntry)) raise(status, {code::converterEntryMissing});
  if (status.isNotFatal()) fillEntry(entry, status);
}

void tPXIe_QVCorvikChannelExpert::scaleSample(Status& status) {
  // The signal of a cold junction is halved, so one code stands for twice the volts. The offsets
  // are volts already and aren't multiplied.
  const f64 divider = getConverter(status) == kColdJunctionConverter ? 2 : 1;  // before the converter
  scaleLinearly(interval->getCodeWeight() * divider, interval->getCodeOffset() + zeroOffset, status);
  autoZero.wrapInputExpression(expression, status);
}
const nQXMSEL200::iInputExpression* tPXIe_QVCorvikChannelExpert::getInputExpressions(u32& count, Status& status) {
  // The subtrahend is bound before the base class hands out the expressions.
  autoZero.bindSubtrahend(count, status);
  return tScanningChannelExpert::getInputExpressions(count, status);
}
}  // namespace nOSTRAX100
