/*
 * Ties the channels, the timing expert and the data transfers of a resampling input module
 * together. In prepare and commit the trigger channel is settled first, since the timing looks at
 * it when it validates the reference trigger. While the timing computes its filter delay it can
 * call back into getTapCount, so the filter lengths given here shape the delays of the samples.
 * The rest serves the record sent to the module, and the flagged conditions of channels that
 * excite a sensor.
 */
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/ai/transfer/sampleWidth.h"
#include "qxmiox/device/timingSource.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSA_AIDeviceExpert";

static const auto registration =
    registeredAbstract<tResamplingDSA_AIDeviceExpert>("nOSTRAX100::tResamplingDSA_AIDeviceExpert");

std::span<const i32> tResamplingDSA_AIDeviceExpert::getAttributeOrder() { return kInputDeviceAttributes; }

void tResamplingDSA_AIDeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object,
                                               Status& status) {
  // The base gets a copy of the reference, which leaves the original to be moved into the timing
  // expert below.
  tResamplingDSABaseDeviceExpert::initialize(task, object, status);
  if (status.isFatal()) return;
  transfers.registerAttributes(map, *binding.caps->input, status);
  getFlaggedChannels().registerAttributes(map, status);
  createTimingExpert(binding.caps->input->timingExpert, std::move(object), status);
  engine = dynamic_cast<tResamplingDSA_AITimingExpert*>(timing.get());
  // The class of the timing expert is named by the module's capabilities, so it is checked once
  // here. The other methods use engine without a test for null and rely on this error to stop the
  // task.
  if (!engine) status.mergeCode(code::wrongClass);
}

void tResamplingDSA_AIDeviceExpert::initializeTransfers(Status& status) {
  getFlaggedChannels().bind(*context, getChannelInterfaceRuntimeID(), *getScanlist());
  if (status.isNotFatal()) transfers.initialize(*context, *this, *timing, status);
}

Object* tResamplingDSA_AIDeviceExpert::getInterface(const Class& type, Status& status) {
  Object* own = tResamplingDSABaseDeviceExpert::getInterface(type, status);
  return own ? own : transfers.getInterface(type, status);
}

u32 tResamplingDSA_AIDeviceExpert::getTriggerPosition(u32 indexInScanlist) {
  // With four channels, index 0 gives 1 and index 3 wraps round to 0. The scanlist must not be
  // empty, as the remainder would then divide by zero.
  return (indexInScanlist + 1) % getScanlist()->getNumberOfChannels();  // counts from behind the last channel
}

void tResamplingDSA_AIDeviceExpert::prepare(Status& status) {
  // An empty scanlist ends here without an error, because the timing reads the type of channel 0
  // as soon as it is updated.
  if (status.isFatal() || !getScanlist()->getNumberOfChannels()) return;
  settleTriggerChannel(status);
  timing->update(*this, *getScanlist(), status);
}

void tResamplingDSA_AIDeviceExpert::commit(Status& status) {
  if (status.isFatal()) return;
  settleTriggerChannel(status);
  transfers.onboardBufferSize.setValue(computeOnboardBufferSize(), status);
  tResamplingDSABaseDeviceExpert::commit(status);
}

u32 tResamplingDSA_AIDeviceExpert::getTapCount(u32 stage, f64, u32 index, u32 count, Status& status) {
  enum eStage : u32 { interpolators, resampler, decimators, none };
  if (stage >= none) raise(status, {code::selectorOutOfRange, kSource});
  if (status.isFatal()) return 0;
  // The resampler's length is the same in all families and at all rates; getTaps is asked about
  // the two other stages.
  if (stage == resampler) return 16;
  const tTaps taps = getTaps(stage == decimators, status);
  // The long filter sits at the end of the chain that faces the lower rate: the first interpolator
  // or the last decimator. With three decimators, index 2 gets the outer length, and indices 0 and
  // 1 the inner one.
  return index == (stage == decimators ? count - 1 : 0) ? taps.outer : taps.inner;
}
tResamplingDSA_AIDeviceExpert::tTaps tResamplingDSA_AIDeviceExpert::getTaps(bool isDecimating, Status& status) {
  return isDecimating && engine->isLowRateMode(status) ? tTaps{11, 7} : tTaps{};
}

u64 tResamplingDSA_AIDeviceExpert::computeOnboardBufferSize() {
  return getOnboardBufferSize(*binding.caps->input, *getScanlist());
}

u32 tResamplingDSA_AIDeviceExpert::finishRecord(nOSTRA100::tChannelConfigHeader& header,
                                                nOSTRA100::tChannelSettingsTail& tail, u32 acquisition,
                                                Status& status) {
  constexpr tTimingSources::tCode codes[] = {{value::outputTimingSource, 1}, {value::inputTimingSource, 2}};
  const u32 mask = getChannelMask(*getScanlist(), status);
  const u32 isSourceChanged = updateTimingSource(tail, {codes, true}, *timing, status);
  // The comparison needs the header's previous values, so it must come before the assignments
  // below. Otherwise a new mask or acquisition would pass for unchanged.
  const bool isChanged = isSourceChanged || acquisition != header.acquisition || mask != header.channelMask;
  header.channelMask = mask;
  header.acquisition = acquisition;
  header.timingSource = tail.timingSource;
  header.singlePoint = engine->isHardwareTimedSinglePoint(status);
  return isChanged;
}

nOSTRA100::tGeneralIdentifier tResamplingDSA_AIDeviceExpert::getProcessor(u32 number, Status& status) {
  const bool isSinglePoint = engine->isHardwareTimedSinglePoint(status);
  return {binding.device, isSinglePoint ? componentID::resamplerSinglePoint : componentID::resamplerBuffered, number};
}

constexpr tCondition excitedConditions[] = {{.flag = 8564, .list = 8565},
                                            {.flag = 10761, .list = 10762},
                                            {.flag = 10726, .list = 10727},
                                            {.flag = 12417, .list = 12418}};

tExcitedChannelConditions::tExcitedChannelConditions() : tFlaggedChannels(excitedConditions) {}

void tExcitedChannelConditions::retrieve(iAttribute& attribute, Status& status) {
  const i32 id = attribute.getID(status);
  // The flag and its list are refused together, so that neither half of the condition can be read
  // while a channel is DC coupled.
  if (isAnyDCCoupled && (id == 10761 || id == 10762)) {
    raise(status, {code::attributeNotAvailable, kSource}, property(report::relatedAttribute, id), newline,
          property(report::header304, attribute::coupling), property(report::value, attribute::coupling, value::dc));
  }
  tFlaggedChannels::retrieve(attribute, status);
}

u32 tExcitedChannelConditions::filterAnswer(const tCondition& condition, u32 answer) {
  const bool needsExcitation = condition.flag == 10726 || condition.flag == 10761;
  // The answer has a bit for each channel. If it is 0110 and channels 0011 are excited, 0010
  // remains; the two other conditions pass unfiltered.
  return needsExcitation ? answer & excitedChannels : answer;
}
}  // namespace nOSTRAX100
