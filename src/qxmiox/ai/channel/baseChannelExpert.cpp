/*
 * Sets up an analog input channel, keeps its shared settings in line with the other channels and
 * turns converter codes into volts. create must come first, as it sets the capabilities, the
 * terminal and the interval sub-expert that later calls use. The interval sub-expert supplies the
 * weight, offset and result scale, which serve two paths: scaleForward and scaleReverse compute
 * single numbers, while buildInputExpressions links the sample, the linear scale and the result
 * scale into a chain for a stream. getInputExpressions hands out the head of that chain.
 */
#include "qxmiox/ai/channel/baseChannelExpert.h"

#include "foundation/channelIndex.h"
#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tPXIe_QV_AIBaseChannelExpert";

// What the channels of any family may have, in the order in which settings are exported.
constexpr auto kAttributes = [] {
  using namespace attribute;
  // clang-format off
  constexpr i32 order[] = {
      channelType, inputMeasurementType, coldJunctionSensorType, excitationFrequency, acExcitationWireMode,
      converterEntry, converterMode, autoZeroMode, clocksPerSample, bridgeConfiguration, bridgeNominalResistance,
      shuntCalibrationEnable, shuntCalibrationSelect, firstShuntActualResistance, firstShuntResistance,
      shuntCalibrationSource, secondShuntActualResistance, secondShuntResistance, combinedInputs, coupling,
      currentShuntLocation, currentShuntResistance, inputTransferMechanism, inputTransferCondition,
      inputScalingCoefficients, 12483, 12484, digitalFilterCoefficients, digitalFilterEnable, 12482,
      digitalFilterCutoffFrequency, 12485, 12486, digitalFilterOrder, digitalFilterResponse, digitalFilterType,
      lowRateMode, excitationActualValue, excitationCoupling, 12542, sense, excitationSource, excitedMeasurement,
      excitationValue, excitationKind, inputFilterDelay, inputExtraDelay, inputDelayUnits, 6392, inputGain,
      inputGainUnits, 98, inputSource, lowpassCutoffFrequency, lowpassEnable, 6149, 6148, lvdtSensitivity,
      lvdtSensitivityUnits, lengthUnits, inputMaximum, inputMemoryMapped, inputMinimum, faultDetectionEnable,
      detectionEnable, 12692, rawDataCompressionType, 80, rawSampleWidth, delayCompensation, resistanceConfiguration,
      inputResolution, inputResolutionUnits, inputRangeHigh, inputRangeLow, rvdtSensitivity, rvdtSensitivityUnits,
      angleUnits, strainGageBridgeType, inputTerminalConfiguration, inputVoltageUnits, 6438, rangeInitializerClass,
      12358, deviceRangeHigh, deviceRangeLow, bypassResampler, excitationDacCode, calibrationArea, autoZeroChannel,
      inputNativeUnits, autoZeroReference, coldJunctionChannel, 6430, coldJunctionCapability, 9048, sampleDelay,
      scanlistFlag, specialChannel, constantResetMask, 12549, packedSamples, 12753, 10760, bypassCalibration,
      physicalChannelName};
  // clang-format on
  return std::to_array(order);
}();
const auto kClass = registered<tPXIe_QV_AIBaseChannelExpert>("nOSTRAX100::tPXIe_QV_AIBaseChannelExpert");
}  // namespace

// The order matters: the capabilities choose the attributes and the interval sub-expert, the map
// must be ready before anything registers in it, and the lead's values are copied last, when the
// family's attributes are registered too.
void tPXIe_QV_AIBaseChannelExpert::create(const Wide& givenName, const tPhysicalChannelConfiguration& configuration,
                                          iTaskFacade* givenContext, iPXIe_QV_AIBaseDeviceExpertAccessor& givenDevice,
                                          iPXIe_QVChannelExpertAccessor* lead, Status& status) {
  initialize(givenName, givenContext, nullptr, status);
  device = &givenDevice;
  caps = device->getCaps();
  if (!caps || !caps->input) status.mergeCode(code::notFound);
  if (status.isFatal()) return;

  map.initialize(context, kAttributes);
  map.registerAttributes(status, attribute6438, type, transferMechanism, transferCondition, memoryMapped,
                         attribute12692, rawSampleWidth, scalingCoefficients, scanlistFlag, attribute9048, attribute80,
                         sampleDelay, bypassCalibration);
  if (hasSharedSetting12358()) map.registerAttribute(attribute12358, status);
  terminal.initialize(map, configuration, *caps, status);
  // The capabilities name the class of the sub-expert. If it can't be made the pointer is null,
  // hence the test before its use.
  interval = createAs<iPXIe_QV_AIIntervalSubExpert>(caps->input->intervalExpert, status);
  if (interval) interval->initialize(map, context, *this, *caps, status);
  if (status.isNotFatal()) registerAttributes(status);
  if (lead) copySharedAttributes(*lead, status);
}

// Registering, copying and checking all ask here, so that attribute 12358 is never copied or
// compared where it isn't registered.
bool tPXIe_QV_AIBaseChannelExpert::hasSharedSetting12358() const { return caps->input->hardwareTimedSinglePoint; }

void tPXIe_QV_AIBaseChannelExpert::copySharedAttributes(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  // The new channel starts with the lead's values, so that checkSharedAttribute finds a difference
  // only if one of them is changed afterwards.
  copyFrom(lead, status, transferMechanism, transferCondition, memoryMapped);
  if (hasSharedSetting12358()) copyFrom(lead, status, attribute12358);
}

void tPXIe_QV_AIBaseChannelExpert::checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  if (read(scanlistFlag, status)) {
    mustAgree(lead, {code::settingsDiffer, kSource, 333}, status, transferMechanism, transferCondition);
    mustAgree(lead, {code::settingsDiffer, kSource, 353}, status, memoryMapped);
    if (hasSharedSetting12358()) mustAgree(lead, {code::settingsDiffer, kSource, 353}, status, attribute12358);
  }
  addChannelNameToStatus(status);
}

void tPXIe_QV_AIBaseChannelExpert::commit(Status& status) {
  interval->validate(status);
  map.markAllAttributesModified(status);
  addChannelNameToStatus(status);
}

void tPXIe_QV_AIBaseChannelExpert::exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) {
  map.exportUserDesiredValues(target, status);
}

Object* tPXIe_QV_AIBaseChannelExpert::getInterface(const Class& wanted, Status& status) {
  if (status.isNotFatal() && wanted == nQXORB100::classOf<nQXMSEL200::iInputProviderExpert>()) return this;
  return tScalingChannelExpert::getInterface(wanted, status);
}

const nQXMSEL200::iInputExpression* tPXIe_QV_AIBaseChannelExpert::getInputExpressions(u32& count, Status& status) {
  if (status.isFatal()) return nullptr;
  // The chain has one head, whatever its length. It is null until buildInputExpressions has run,
  // and the count stays untouched on a fatal status.
  count = 1;
  return expression;
}

void tPXIe_QV_AIBaseChannelExpert::validateScaledRange(tAttribute<f64>& limit, const tF64kInterval& range,
                                                       f64 tolerance, i32 alternativeID, u32 mode, Status& status) {
  tScalingChannelExpert::validateScaledRange(limit, range, tolerance, alternativeID, mode, status);
}

u32 tPXIe_QV_AIBaseChannelExpert::isSimulated() { return device->isSimulated(); }

u32 tPXIe_QV_AIBaseChannelExpert::getChannelNumber(Status& status) {
  return getDenseChannelIndex(terminal.getChannelRecord()->hardware, status);
}

u32 tPXIe_QV_AIBaseChannelExpert::getIndexInScanlist(Status& status) { return device->getIndexOfChannel(this, status); }

void tPXIe_QV_AIBaseChannelExpert::setSampleDelay(f64 seconds, Status& status) {
  sampleDelay.setValueAndCommit(kExpert, seconds, status);
}

const nOSTRALP100::tRange* tPXIe_QV_AIBaseChannelExpert::getRange(Status& status) const {
  const nOSTRALP100::tRange* range = interval->getSelectedInterval();
  if (!range) raise(status, {code::notFound, kSource});
  return range;
}

void tPXIe_QV_AIBaseChannelExpert::describeTriggerChannel(tInputRangeRecord& description, Status& status) {
  const nOSTRALP100::tRange* range = getRange(status);
  if (status.isFatal()) return;
  // Range limits in ohms or volts per volt become volts: 0.025 V/V at an excitation of 2.5 V gives
  // 0.0625 V.
  const f64 factor = interval->getScalingFlag() ? interval->getResultScale() : 1;
  description = {.minimum = range->interval.low.toDouble() * factor,
                 .maximum = range->interval.high.toDouble() * factor,
                 .scaler = this,
                 .channel = this,
                 .channelIndex = getChannelNumber(status),
                 .interval = range};
}

// Code to volts: with weight 0.001, offset 0.5 and result scale 2, code 1000 gives 1.5 and then 3.
// If validation fails, the value comes back unchanged.
f64 tPXIe_QV_AIBaseChannelExpert::scaleForward(f64 value, u32, u32, u32* inverted, Status& status) {
  interval->validate(status);
  addChannelNameToStatus(status);
  if (status.isFatal()) return value;
  // The flag is toggled, not set, so that two inversions along a chain of scalers cancel out.
  if (inverted && interval->isInverted()) *inverted = !*inverted;
  const f64 scaled = interval->getCodeWeight() * value + interval->getCodeOffset();
  return interval->getScalingFlag() ? scaled * interval->getResultScale() : scaled;
}

f64 tPXIe_QV_AIBaseChannelExpert::scaleReverse(f64 value, u32, u32, u32* inverted, Status& status) {
  interval->validate(status);
  addChannelNameToStatus(status);
  if (status.isFatal()) return value;
  if (inverted && interval->isInverted()) *inverted = !*inverted;
  // Undoes scaleForward from its last step back: 3 / 2 = 1.5, then (1.5 - 0.5) / 0.001 = 1000.
  if (interval->getScalingFlag()) value /= interval->getResultScale();
  return (value - interval->getCodeOffset()) / interval->getCodeWeight();
}

// The byte offset runs through the channels of a scan: each call puts its sample there and moves
// the offset on by the sample's width.
void tPXIe_QV_AIBaseChannelExpert::buildInputExpressions(u32 streamPrimitiveID, u32& byteOffset, Status& status) {
  if (!caps) return raise(status, {code::notSupported, kSource, 243});  // made by its class name, without a device
  const nOSTRALP100::tAICaps& input = *caps->input;
  const bool isPacked = read(packedSamples, status);
  const u32 type = isPacked                 ? nQXMSEL200::kPackedSigned24
                   : input.sampleWidth == 2 ? nQXMSEL200::kSigned16
                                            : nQXMSEL200::kSigned32;
  placeSample(streamPrimitiveID, byteOffset, type, isPacked ? input.packedWidth : input.sampleWidth, status);
  // This must follow placeSample, which has just stored the packed width. A simulated device
  // reports the unpacked one: with widths of 3 and 4 bytes, 24 bits become 32.
  if (isPacked && isSimulated()) rawSampleWidth.setValue(8 * input.sampleWidth, status);
  scaleSample(status);
}

// A family that overrides this must leave expression at the head of its chain and apply the result
// scale last, because that wraps whatever is the head by then.
void tPXIe_QV_AIBaseChannelExpert::scaleSample(Status& status) {
  scaleLinearly(interval->getCodeWeight(), interval->getCodeOffset(), status);
  applyResultScale();
}

void tPXIe_QV_AIBaseChannelExpert::placeSample(u32 streamPrimitiveID, u32& byteOffset, u32 dataType, u32 width,
                                               Status& status) {
  if (status.isFatal()) return;
  sample.setStream(streamPrimitiveID);
  sample.setByteOffset(byteOffset);
  sample.setDataType(dataType);
  rawSampleWidth.setValue(8 * width, status);
  byteOffset += width;
  // Starting again from the bare sample drops the chain of an earlier build, so that scales don't
  // pile up.
  expression = &sample;
}

void tPXIe_QV_AIBaseChannelExpert::scaleLinearly(f64 gain, f64 offset, Status& status) {
  if (status.isFatal()) return;
  // The input is the sample itself, not the current head, so this must be the first scale after
  // placeSample.
  linear.setInputPtr(&sample);
  linear.setScalingValues(gain, offset);
  // Lowest power first, so the offset leads. The result scale is not part of these coefficients.
  scalingCoefficients.setValue({offset, gain}, status);
  expression = &linear;
}

// Call it once per build: a second call would give result itself as its input.
void tPXIe_QV_AIBaseChannelExpert::applyResultScale() {
  if (!interval->getScalingFlag()) return;
  result.setInputPtr(expression);
  result.setScalingValues(interval->getResultScale(), 0);
  expression = &result;
}
}  // namespace nOSTRAX100
