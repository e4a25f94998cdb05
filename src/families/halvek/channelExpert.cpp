/*
 * Turns the settings of one channel into an entry of the scan list and into the scaling of its
 * samples. fillChannelConfigEntry commits the attributes, picks range and multiplexer slot, and
 * loads the constants; scaleSample later builds the conversion from codes out of them. The two are
 * tied by linearity: left empty, it means that nominal scaling applies. The channel number, inputs
 * first and inner signals after them, decides which attributes, ranges and slot a channel gets.
 */
#include "families/halvek/channelExpert.h"

#include "families/halvek/ranges.h"
#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
namespace {
constexpr f64 kCodes = 4294967295;  // over the span of a range
constexpr u32 kGrounds = 8;         // the grounds come first and need no auto-zero
constexpr u32 kCombinedInputs = 16;
constexpr u32 kSlots[] = {0, 2, 1, 3, 4, 5, 6, 7};  // of the multiplexer, for each eight channels

struct tBlock {
  u32 hardware = 0, count = 8;
};
// The order sets the channel numbers. The first two blocks are the grounds, so their counts must
// add up to kGrounds: 2 + 6 = 8.
constexpr tBlock kInnerBlocks[] = {{258, 2}, {468, 6}, {490}, {482}, {474}};

// Gives the terms of p(slope * x + offset), lowest first. Terms {1, 2, 3} with slope 2 and offset
// 1 grow from {3} to {5, 6} to {6, 16, 12}, which is 1 + 2(2x + 1) + 3(2x + 1)^2.
std::vector<f64> composeWithLine(const std::vector<f64>& terms, f64 slope, f64 offset) {
  std::vector<f64> composed;
  for (auto term = terms.rbegin(); term != terms.rend(); ++term) {  // Horner's scheme on polynomials
    composed.push_back(0);
    // Runs downwards because each step needs the old value of the term below it.
    for (size_t i = composed.size() - 1; i > 0; --i) composed[i] = composed[i] * offset + composed[i - 1] * slope;
    composed[0] = composed[0] * offset + *term;
  }
  return composed;
}

const auto registration = registered<tHalvekChannelExpert>("nOSTRAX100::tHalvekChannelExpert");
}  // namespace

u32 tHalvekChannelExpert::getChannelNumber(Status& status) {
  const u32 hardware = terminal.getChannelRecord()->hardware;
  u32 number = static_cast<u32>(caps->connector.inputs.size());
  for (const auto& [first, count] : kInnerBlocks) {
    // The subtraction is unsigned, so a number below first wraps to a huge value and one
    // comparison tests both ends. With 32 inputs, hardware 470 passes the first block, which makes
    // number 34, and gives 34 + 470 - 468 = 36.
    if (hardware - first < count) return number + hardware - first;
    number += count;
  }
  return tPXIe_QV_AIBaseChannelExpert::getChannelNumber(status);
}

void tHalvekChannelExpert::registerAttributes(Status& status) {
  map.registerAttributes(status, coupling, compression, nativeUnits, excitationDacCode, autoZeroMode, combined);
  initHalvekChannelAttributeRanges(map, status);
  const u32 number = getChannelNumber(status), inputs = static_cast<u32>(caps->connector.inputs.size());
  if (status.isFatal()) return;
  if (number >= inputs + kGrounds) return initHalvekChannelIndex40UpAttributeRanges(map, status);
  if (number >= inputs) return initHalvekChannelIndex32To39AttributeRanges(map, status);
  map.registerAttributes(status, shuntLocation, shuntResistance);
  initHalvekChannelIndex0To31AttributeRanges(map, status);
}

void tHalvekChannelExpert::update(Status& status) {
  // The combined input already takes the zero away in a second conversion, so auto-zero goes off
  // unless the user has set it.
  if (isCombined(status) && !isUserSet(autoZeroMode)) autoZeroMode.setValue(value::none, status);
  interval->validate(status);
}

void tHalvekChannelExpert::reportDifferentRange(tHalvekChannelExpert& earlier, Status& status) {
  const auto limits = [&](tHalvekChannelExpert& channel) {
    const auto limit = [&](i32 id) {
      return attributeItems(id, readAttribute<f64>(channel.getAttribute(id, status), status));
    };
    return grouped(limit(attribute::inputMaximum), limit(attribute::inputMinimum), newline);
  };
  const i32 mode = autoZeroMode.id;
  raise(status, {code::rangesOnConverterDiffer}, item(report::channel, earlier.getName()), limits(earlier),
        item(report::secondChannel, getName()), limits(*this), property(report::header304, mode),
        valueItem(report::conflictingValue, mode, autoZeroMode.coerced),
        valueItem(report::allowedValues, mode, value::none));
}

void tHalvekChannelExpert::checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  // A channel outside the scan list shares nothing with the lead, so it is not compared.
  if (!read(scanlistFlag, status)) return;
  tPXIe_QV_AIBaseChannelExpert::checkSharedAttribute(lead, status);
  mustAgree(lead, {code::settingsDiffer}, status, combined, autoZeroMode);
}

void tHalvekChannelExpert::fillChannelConfigEntry(nOSTRA100::tHalvekCalibrationLoader& constants,
                                                  nOSTRA100::tHalvekScanEntry& entry, Status& status) {
  commit(status);
  const u32 number = getChannelNumber(status);
  const nOSTRALP100::tRange* range = getRange(status);
  // Only channels 0 to 15 can be combined; the error offers 0 as the one value allowed for the
  // others.
  if (status.isNotFatal() && isCombined(status) && number >= kCombinedInputs) {
    raise(status, {code::valueOutOfRange}, item(report::channel, getName()),
          discreteRangeItems(combined.id, 1u, std::vector{0u}));
  }
  if (status.isNotFatal()) {
    entry.range = range->code;
    // With eight converters channel 17 belongs to group 17 / 8 = 2 and gets slot 1. The table has
    // eight entries, so numbers must stay below 64.
    entry.multiplexerSlot = kSlots[number / caps->input->converterCount];
    readConstants(constants, range->code, status);
  }
}

// What a second conversion takes away, the module's own zero or the combined input, needs no constant.
void tHalvekChannelExpert::readConstants(nOSTRA100::tHalvekCalibrationLoader& constants, u32 range, Status& status) {
  // Cleared before the early return, so that a simulated or bypassed channel does not keep the
  // constants of an earlier call.
  linearity.clear();
  if (isSimulated() || read(bypassCalibration, status)) return;
  const u32 area = value::selfCalibrationArea, converter = getConverter(status);
  const bool isZeroed = isCombined(status) || getAutoZeroMode(status) != value::none;
  zeroOffset = isZeroed ? 0 : constants.getAIOffsetCalConstant(area, converter, range, status);
  std::vector<f32> further;
  constants.getAILinearityPolynomial(area, converter, range, further, status);
  // Order 0 is 0 because the offset is added before the polynomial, as zeroOffset. The gain is
  // order 1, and the stored terms follow from order 2.
  linearity = {0, constants.getAIGainCalConstant(area, converter, range, status)};
  linearity.insert(linearity.end(), further.begin(), further.end());
}

void tHalvekChannelExpert::scaleSample(Status& status) {
  const nOSTRALP100::tRange* range = getRange(status);
  if (status.isFatal()) return;
  const f64 span = range->interval.high.toDouble() - range->interval.low.toDouble();
  // Volts for one code: a span of 20 V over kCodes gives about 4.66 nV.
  const f64 weight = span / (isSimulated() ? std::exp2(caps->input->resolution) : kCodes);
  const bool isNominal = linearity.empty();
  scaleLinearly(weight, isNominal ? 0 : zeroOffset, status);
  if (!isNominal) {
    polynomial.setInputPtr(expression);
    polynomial.setScalingValues(linearity, status);
    // The published coefficients lead from the raw code straight to the result, so weight and
    // offset are folded into the polynomial. The expression itself keeps the two steps apart.
    scalingCoefficients.setValue(composeWithLine(linearity, weight, zeroOffset), status);
    expression = &polynomial;
  }
  applyResultScale();
}
}  // namespace nOSTRAX100
