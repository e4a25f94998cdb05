/*
 * Prepares one output: its attributes, its range and the steps that turn volts into 32-bit codes.
 * create must run first, then update, which resolves the range that the code weight, the limits
 * and the settings entry depend on. buildOutputExpressions links limit check, scaling and sample
 * position into a chain, and getOutputExpressions hands out its head. scaleForward and
 * scaleReverse resolve the range themselves before they convert.
 */
#include "qxmiox/ao/dsa/outputChannelExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ao/attributeOrder.h"
#include "qxmiox/channels/sharedSettings.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSABaseAOChannelExpert";
constexpr f64 kStepsPerCode = 32;  // a sample has five bits more than the converter
constexpr i32 kFirstIdleBehavior = value::idleAtZero, kIdleBehaviors = 3;  // consecutive values

static const auto registration =
    registeredAbstract<tResamplingDSABaseAOChannelExpert>("nOSTRAX100::tResamplingDSABaseAOChannelExpert");

void tResamplingDSABaseAOChannelExpert::create(const Wide& givenName,
                                               const tPhysicalChannelConfiguration& configuration, iTaskFacade* task,
                                               iPXIe_QVBaseDeviceExpertAccessor& owner, iPXIe_QVChannelExpertAccessor*,
                                               Status& status) {
  initialize(givenName, task, nullptr, status);
  device = &owner;
  if (status.isFatal()) return;
  caps = &*device->getCaps()->output;
  const Wide deviceName = configuration.getEndpointDeviceIdentifier();
  physicalName = configuration.getPhysicalChannelNameVtrRef().front();
  const nOSTRALP100::tChannelCaps* channel = device->getCaps()->connector.findOutputPhysicalChannel(physicalName);
  // An unknown name ends the creation before any attribute is registered.
  if (!channel) {
    return raise(status, {code::unknownPhysicalChannel, kSource}, item(report::device, deviceName),
                 item(report::physicalChannel, physicalName));
  }
  hardware = channel->hardware;

  map.initialize(context, kOutputChannelAttributes);
  map.registerAttributes(status, fullName, outputType, attribute6438, type, transferMechanism, transferCondition,
                         memoryMapped, scalingCoefficients, bypassCalibration, terminalConfiguration,
                         useOnlyOnboardMemory, resolutionUnits, resolution, idleBehavior, bypassResampler,
                         calibrationArea, delay, delayUnits, extraDelay);
  // The range attributes join the same map, so they too are reached through this channel's
  // getAttribute.
  interval.initialize(map, *caps, outputType, status);
  if (status.isNotFatal()) registerAttributes(status);
  // The coefficients stay empty until buildOutputExpressions knows the scale.
  scalingCoefficients.initializeValues({}, status);
  fullName.initializeValues(deviceName + u"/" + physicalName, status);
}

Object* tResamplingDSABaseAOChannelExpert::getInterface(const Class& wanted, Status& status) {
  if (status.isNotFatal() && wanted == nQXORB100::classOf<nQXMSEL200::iOutputProviderExpert>()) return this;
  return tScalingChannelExpert::getInterface(wanted, status);
}

const nQXMSEL200::iOutputExpression* tResamplingDSABaseAOChannelExpert::getOutputExpressions(u32& count,
                                                                                             Status& status) {
  if (status.isFatal()) return nullptr;
  count = 1;
  // One expression is enough: limits leads on to toCode, and that to the sample.
  return &limits;
}

void tResamplingDSABaseAOChannelExpert::update(Status& status) {
  resolution.setValue(caps->resolution, status);
  interval.resolve(status);
}

void tResamplingDSABaseAOChannelExpert::checkAgreement(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  constexpr tError place{code::settingsDiffer, kSource};
  mustAgree(lead, place, status, transferMechanism, useOnlyOnboardMemory, transferCondition);
  // Without a wish of the first output the transfer has decided for all by now.
  const auto* ofLead = findIn(lead, memoryMapped, status);
  if (ofLead && memoryMapped.coerced != ofLead->coerced) raise(status, place, valueOf(memoryMapped));
  mustAgree(lead, place, status, bypassResampler);
}

f64 tResamplingDSABaseAOChannelExpert::getCodeWeight(Status& status) {
  const bool isPseudo = read(terminalConfiguration, status) == value::pseudoDifferential;
  // From -10 to 10 V at 24 bits, with a full-scale factor of 1, a code weighs 20 / 2^24 / 32 V,
  // about 37 nanovolts. 10 V then becomes 2^28, which fits the signed 32-bit sample.
  return interval.getCodeStep() * (isPseudo ? caps->fullScalePseudo : caps->fullScale) / kStepsPerCode;
}

void tResamplingDSABaseAOChannelExpert::buildOutputExpressions(u32 streamPrimitiveID, u32& byteOffset, Status& status) {
  // update must have run before, as the code step is 0 until a range is resolved.
  const f64 codesPerVolt = 1 / getCodeWeight(status);
  if (status.isFatal()) return;
  sample.setStream(streamPrimitiveID);
  sample.setByteOffset(byteOffset);
  sample.setDataType(nQXMSEL200::kSigned32);
  // The caller's offset moves on by one sample, so with 4-byte samples and a start at 0,
  // successive channels land at 0, 4 and 8.
  byteOffset += caps->sampleWidth;
  toCode.setScalingValues(codesPerVolt, 0);
  toCode.setOutputPtr(&sample);
  limits.setScaledLimits(interval.minimum.coerced, interval.maximum.coerced);
  limits.setCoercedScaledLimits(interval.minimum.coerced, interval.maximum.coerced);
  limits.setOutputPtr(&toCode);
  // The constant term comes first here, whereas setScalingValues above takes the slope first.
  scalingCoefficients.setValueAndCommit(kExpert, {0, codesPerVolt}, status);
}

i32 tResamplingDSABaseAOChannelExpert::getTerminalConfigurationIndex(Status& status) {
  const i32 terminals = read(terminalConfiguration, status);
  return static_cast<i32>(nOSTRALP100::tConnectorCaps::getTerminalConfigurationIndex(terminals, status));
}

i32 tResamplingDSABaseAOChannelExpert::getIdleBehaviorCode(Status& status) {
  const i32 behavior = read(idleBehavior, status) - kFirstIdleBehavior;
  // The three values from idleAtZero on give the codes 0 to 2. The 0 returned after an error is no
  // choice; status tells them apart.
  if (behavior >= 0 && behavior < kIdleBehaviors) return behavior;
  raise(status, {code::selectorOutOfRange, kSource});
  return 0;
}

bool tResamplingDSABaseAOChannelExpert::isCorrected(Status& status) {
  // status is looked at last because the read may fail, and a failed read must not lead on to the
  // constants.
  return !read(bypassCalibration, status) && !device->isSimulated() && status.isNotFatal();
}

// fillChannelConfigEntry ends with this call even when it could not fill the entry.
void tResamplingDSABaseAOChannelExpert::finishCommit(Status& status) { map.markAllAttributesModified(status); }

f64 tResamplingDSABaseAOChannelExpert::scaleForward(f64 code, u32, u32, u32*, Status& status) {
  update(status);
  addChannelNameToStatus(status);
  // A failed update gives the input back unchanged. Otherwise a code of 32 is one converter step.
  return status.isFatal() ? code : code * interval.getCodeStep() / kStepsPerCode;
}
f64 tResamplingDSABaseAOChannelExpert::scaleReverse(f64 level, u32, u32, u32*, Status& status) {
  update(status);
  addChannelNameToStatus(status);
  // The inverse of scaleForward: a level of one converter step gives 32.
  return status.isFatal() ? level : level * kStepsPerCode / interval.getCodeStep();
}
}  // namespace nOSTRAX100
