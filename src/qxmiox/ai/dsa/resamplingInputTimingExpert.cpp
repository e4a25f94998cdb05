/*
 * Extends the resampling timing with a reference trigger and with the settings for sensor data
 * sheets. Validation turns the trigger into three numbers: the pretrigger count, the latency of
 * the trigger channel's data, and the offset that adds the engine's margin to it. They depend on
 * the coerced rate and the channel delays, so the base must have computed its timing before
 * validateTriggers runs. The base's commit then calls back into fillTimingEngineSettings, which
 * puts the offset into the record before the settings go to the engine.
 */
#include "qxmiox/ai/dsa/resamplingInputTimingExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/engineSettings.h"
#include "qxmiox/ai/timing/attributeOrder.h"
#include "qxmiox/ai/timing/sampleCounts.h"
#include "qxmiox/ai/transfer/sampleWidth.h"
#include "qxmiox/timing/engineTerminals.h"
#include "qxmiox/timing/rounding.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSA_AITimingExpert";

static const auto registration = registered<tResamplingDSA_AITimingExpert>("nOSTRAX100::tResamplingDSA_AITimingExpert");

std::span<const i32> tResamplingDSA_AITimingExpert::getAttributeOrder(Status&) { return kInputTimingAttributes; }

void tResamplingDSA_AITimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                               nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                               const nOSTRALP100::tDeviceCaps& given, Status& status) {
  if (!given.input) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  // Must come before the base's initialize, which reads the ID of engineSettings for deferred
  // routing and for retrieving terminal names.
  engineSettings.bind(*owner, eEnvironment::deviceSide, given.input->timingSupervisor, status);
  if (!given.teds.supervisor.empty()) sensors.bind(*owner, eEnvironment::deviceSide, given.teds.supervisor, status);
  tResamplingDSABaseTimingExpert::initialize(owner, std::move(configuration), terminals, device, given, status);
  if (status.isFatal() || !caps->input->triggers) return;
  // Created after the base's initialize, because the trigger takes over the context and the
  // comparator that are set up there.
  referenceTrigger = std::make_unique<tReferenceTriggerExpert>();
  referenceTrigger->initialize(context, Wide(terminal::anyEngine::referenceTrigger), comparator, status);
}

void tResamplingDSA_AITimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& channels,
                                           Status& status) {
  tResamplingDSABaseTimingExpert::commit(device, channels, status);
  // The data sheet settings follow the base's commit and are skipped if it failed, or if the
  // module names no supervisor for them.
  if (status.isFatal() || caps->teds.supervisor.empty()) return;
  sensors.record.identifier = {context.device, componentID::tedsCommunicator, 0};
  sensors.record.mode = 0;
  channels.getChannelNumbers(sensors.record.channels, status);
  sensors.commit(status, 1);
}

void tResamplingDSA_AITimingExpert::validateTriggers(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) {
  tResamplingDSABaseTimingExpert::validateTriggers(device, status);
  // Validation runs in update and again in commit. Clearing the results first keeps an earlier
  // trigger from leaving its counts behind when the task is now on demand or has no analog
  // trigger.
  pretriggerCount = triggerOffset = triggerLatency = 0;
  if (status.isFatal()) return;
  if (!isOnDemand(status)) {
    validateReferenceTrigger(device, status);
    checkSampleCount(status);
  }
  // One sample less than the offset, with zero kept at zero so that the unsigned value cannot
  // wrap. An offset of 20 gives 19.
  pretriggerShift.setValue(triggerOffset ? triggerOffset - 1 : 0, status);
}

void tResamplingDSA_AITimingExpert::validateReferenceTrigger(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) {
  if (!referenceTrigger) return;
  referenceTrigger->validate(sampleTimingType, sampleMode, device.getTriggerChannel(),
                             Wide(getReferenceTriggerTerminal(getEngine(), *caps, status)), status);
  pretriggerCount = referenceTrigger->getReferenceSampleCount(status);
  // A digital trigger keeps its pretrigger count, but latency and offset stay zero, since no
  // channel data have to be searched for it.
  if (!isAnalogTrigger(referenceTrigger->type.coerced)) return;
  computeAnalogTriggerSampleOffset(status);
  // A latency of 19 samples gives an offset of 20, or 21 if this device drives the sync pulse.
  triggerOffset = triggerLatency + (read(syncPulseMode, status) == value::syncPulseDriver ? 2 : 1);
}

void tResamplingDSA_AITimingExpert::checkSampleCount(Status& status) {
  // Only a finite acquisition has counts to check; in other modes samplesPerChannel does not limit
  // the acquisition.
  if (status.isFatal() || read(sampleMode, status) != value::finite) return;
  const u64 samples = read(samplesPerChannel, status);
  const auto checkRange = [&](i32 id, u64 count, u64 highest, u32 line) {
    if (count >= kFewestSamples && count <= highest) return;
    raise(status, {code::valueOutOfRange, kSource, line},
          continuousRangeItems<u64>(id, count, kFewestSamples, highest));
  };
  if (getReferenceTriggerType(status) != value::none) {
    // Keeps the offset small enough that the fewest samples still fit beside it within
    // kMostSamples. The offset is computed and not set by the user, hence an internal error.
    if (triggerOffset > kMostSamples - kFewestSamples) raise(status, {code::internalInconsistency, kSource, 357});
    checkRange(attribute::pretriggerSamples, pretriggerCount, kMostSamples, 370);
  }
  // The total may be twice the limit of one part, as it is made up of samples before and after the
  // trigger. The ull suffix has the product computed in 64 bits.
  checkRange(samplesPerChannel.id, samples, 2ull * kMostSamples, 383);
  checkPostTriggerSamples({.samples = samples, .pretrigger = pretriggerCount, .shift = triggerOffset}, status,
                          {.tooFewAfterTrigger = {code::tooFewPostTriggerSamples, kSource, 456}});
}

// The channel's samples are late by its own delay, but for that of the whole engine, and by the way through the engine.
void tResamplingDSA_AITimingExpert::computeAnalogTriggerSampleOffset(Status& status) {
  tChannelNameAttribute *name = nullptr, *none = nullptr;
  getAnalogTriggerSourceAttributes(name, none, status);
  if (!name) raise(status, {code::internalInconsistency, kSource, 413});
  if (status.isFatal()) return;
  iPXIe_QVChannelExpertAccessor* channel = scanlist->findChannelByName(read(*name, status), status);
  if (!channel) raise(status, {code::internalInconsistency, kSource, 421});
  const u32 index = scanlist->getIndexOfChannel(channel, status);
  if (status.isFatal()) return;
  // Channel delays count samples at the base rate and delayTicks counts engine ticks, so both
  // become seconds before they are subtracted. A delay of 200 samples at 100 kHz is 2 ms; less 0.5
  // ms for the engine, 1.5 ms remain. At 10 kHz that is 15 samples, and a pipeline delay of 3.2
  // makes 18.2, rounded up to 19.
  const f64 baseRate = getBaseRate(), late = channelDelays[index] / baseRate - delayTicks * kEngineTick;
  triggerLatency = ceilToU32(late * rate.coerced + getPipelineDelay(index, baseRate));
}

void tResamplingDSA_AITimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  // The reference trigger is committed ahead of the base's operations and uncommitted after them,
  // so the two lists mirror each other.
  if (referenceTrigger && !isOnDemand(status)) referenceTrigger->addCommitControlOperations(list, status);
  tResamplingDSABaseTimingExpert::addCommitControlOperations(list, status);
}
void tResamplingDSA_AITimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tResamplingDSABaseTimingExpert::addUncommitControlOperations(list, status);
  if (referenceTrigger && !isOnDemand(status)) referenceTrigger->addUncommitControlOperations(list, status);
}

bool tResamplingDSA_AITimingExpert::replacesStream(Status& status) {
  return !isOnDemand(status) && isMovedByEngine(isHardwareTimedSinglePoint(status), scanlist, status);
}

void tResamplingDSA_AITimingExpert::fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) {
  if (status.isFatal()) return;
  nOSTRA100::tDSATimingEngineRecord& record = engineSettings.record.timing;
  const bool isSinglePoint = isHardwareTimedSinglePoint(status);
  engineSettings.record.peer.identifier = {context.device, componentID::inputTimingController, getEngine()};
  record.engine.mode = 2;
  record.engine.channelWord = isSinglePoint ? kSinglePointChannelWord : caps->input->channelWord;
  record.engine.singlePoint = isSinglePoint;
  record.engine.packedSamples = isPacked(scanlist);
  // The base fills entries 0 to 5, and entry 8 on some modules, so this one survives the call
  // below.
  record.resampling[7] = 2;
  record.triggerOffset = triggerOffset;
  tResamplingDSABaseTimingExpert::fillTimingEngineSettings(device, status);
}

i32 tResamplingDSA_AITimingExpert::getReferenceTriggerType(Status& status) {
  return referenceTrigger ? read(referenceTrigger->type, status) : value::none;
}
void tResamplingDSA_AITimingExpert::getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference,
                                                                     tChannelNameAttribute*& pause, Status& status) {
  reference = referenceTrigger ? referenceTrigger->getAnalogSourceAttribute(status) : nullptr;
  // These inputs offer no analog source for a pause trigger. Null tells the caller so, as it does
  // for a module without a reference trigger.
  pause = nullptr;
}
void tResamplingDSA_AITimingExpert::getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) {
  tResamplingDSABaseTimingExpert::getSupportedSyncStrategies(list, status);
  list.addItem("nOSTRAX100::tResamplingMasterSlaveDSASyncStrategy", status);
}
}  // namespace nOSTRAX100
