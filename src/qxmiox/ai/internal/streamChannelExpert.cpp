/*
 * Binds the attributes of one signal, scales its values and describes its samples to whoever reads
 * the stream. create comes first, since it sets the physical name and the capabilities that the
 * other methods look up. The family's getCodeWeight supplies the one factor behind both scaling
 * directions and the read expression, so these agree as long as the weight stays the same.
 * buildInputExpressions has to run before getInputExpressions, which hands out what was built.
 */
#include "qxmiox/ai/internal/streamChannelExpert.h"

namespace nOSTRAX100 {
namespace {
// The last three have no member in this class and create does not register them; only the family's
// registerAttributes can attach something to them.
constexpr i32 kAttributes[] = {attribute::inputSource,
                               attribute::channelType,
                               attribute::inputMeasurementType,
                               attribute::inputVoltageUnits,
                               attribute::inputMinimum,
                               attribute::inputMaximum,
                               attribute::inputTerminalConfiguration,
                               attribute::inputTransferMechanism,
                               attribute::inputTransferCondition,
                               attribute::inputMemoryMapped,
                               attribute::rawSampleWidth,
                               attribute::sense,
                               attribute::specialChannel,
                               12753};
}  // namespace

// The configuration must hold at least one physical name, as the first is taken without a check.
// The lead channel is ignored: no signal depends on another one here.
void tInternalStreamChannelExpert::create(const Wide& givenName, const tPhysicalChannelConfiguration& configuration,
                                          iTaskFacade* givenContext, iPXIe_QVBaseDeviceExpertAccessor& device,
                                          iPXIe_QVChannelExpertAccessor*, Status& status) {
  initialize(givenName, givenContext, nullptr, status);
  physicalName = configuration.getPhysicalChannelNameVtrRef().front();
  caps = device.getCaps();
  map.initialize(context, kAttributes);
  map.registerAttributes(status, source, type, measurementType, units, minimum, maximum, terminalConfiguration,
                         transferMechanism, transferCondition, memoryMapped, rawSampleWidth);
  // The family comes last and only after the common attributes went in, so it can rely on caps,
  // physicalName and the map.
  if (status.isNotFatal()) registerAttributes(status);
}

// Places this signal at byteOffset and moves the offset on for the next one. With a sampleWidth of
// 4 and a start at 0, three signals called in turn lie at 0, 4 and 8. The calls must therefore
// follow the order of the samples in the stream.
void tInternalStreamChannelExpert::buildInputExpressions(u32 streamPrimitiveID, u32& byteOffset, Status& status) {
  const f64 weight = getCodeWeight(status);
  // Leaving before the first setter keeps both the expressions and the caller's offset as they
  // were.
  if (status.isFatal()) return;
  sample.setStream(streamPrimitiveID);
  sample.setByteOffset(byteOffset);
  sample.setDataType(nQXMSEL200::kSigned32);
  linear.setInputPtr(&sample);
  linear.setScalingValues(weight, 0);
  byteOffset += caps->input->sampleWidth;
}
// The result points into this channel, so it is valid only while the channel lives. On a fatal
// status, count is left untouched and must not be used.
const nQXMSEL200::iInputExpression* tInternalStreamChannelExpert::getInputExpressions(u32& count, Status& status) {
  if (status.isFatal()) return nullptr;
  count = 1;
  return &linear;
}
Object* tInternalStreamChannelExpert::getInterface(const Class& wanted, Status& status) {
  if (status.isNotFatal() && wanted == nQXORB100::classOf<nQXMSEL200::iInputProviderExpert>()) return this;
  return tScalingChannelExpert::getInterface(wanted, status);
}

// Searches by physical name at each call. Callers have to test the status or the pointer before
// they use the result.
const nOSTRALP100::tChannelCaps* tInternalStreamChannelExpert::getSignal(Status& status) const {
  const nOSTRALP100::tChannelCaps* signal = caps->connector.findAIPhysicalChannel(physicalName);
  if (!signal) raise(status, {code::notFound});
  return signal;
}

// The comparison is exact, without a tolerance: families must return the identical number for
// signals of the same kind, not one computed by a different path.
void tInternalStreamChannelExpert::checkStreamKind(const tInternalStreamChannelExpert& first, Status& status) const {
  if (first.getStreamRate() != getStreamRate()) raise(status, {code::incompatible});
}

// From code to volts: with a weight of 0.5, code 4 becomes 2. On a fatal status the value comes
// back unscaled, so the number alone does not show the failure.
f64 tInternalStreamChannelExpert::scaleForward(f64 value, u32, u32, u32*, Status& status) {
  const f64 weight = getCodeWeight(status);
  addChannelNameToStatus(status);
  return status.isFatal() ? value : value * weight;
}
// From volts to a code: with a weight of 0.5, 2 V becomes 4. The result is neither rounded nor
// limited to the range of the codes.
f64 tInternalStreamChannelExpert::scaleReverse(f64 value, u32, u32, u32*, Status& status) {
  const f64 weight = getCodeWeight(status);
  addChannelNameToStatus(status);
  return status.isFatal() ? value : value / weight;
}

// The 0 returned here and by the next method is only a filler; the status carries the answer.
u32 tInternalStreamChannelExpert::getChannelNumber(Status& status) {
  raise(status, {code::notSupported});
  return 0;
}
u32 tInternalStreamChannelExpert::getIndexInScanlist(Status& status) {
  raise(status, {code::notSupported});
  return 0;
}
void tInternalStreamChannelExpert::describeTriggerChannel(tInputRangeRecord&, Status& status) {
  raise(status, {code::notSupported});
}
}  // namespace nOSTRAX100
