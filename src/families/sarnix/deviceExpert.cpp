/*
 * Runs an analog output task on the device, from binding its parts to choosing how the samples
 * travel. initialize binds the buffer, timing, calibration, converters and five transfer objects;
 * channels then gather in scanlist, and updateChannels makes them agree on the settings they
 * share. commit takes a snapshot of the settings in request before it calls the base's commit.
 * selectDataTransfer reads that snapshot and leaves its choice in order and updateMode, which
 * getControlOrder and setStreamPrimitiveID use. Where one channel is read for the whole task it is
 * the first, which works because updateChannels raises an error when the values differ.
 */
#include "families/sarnix/deviceExpert.h"

#include <algorithm>

#include "families/sarnix/ranges.h"
#include "families/sarnix/timingExpert.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ao/attributeOrder.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tAORefactorDeviceExpert>("nOSTRAX100::tAORefactorDeviceExpert"),
    registered<tTopography<tAORefactorDeviceExpert, kChipOutputs>>("nSarnix::tTopography"),
};

namespace {
constexpr char kSource[] = "tAORefactorDeviceExpert";
enum eUpdateMode : i32 { kAtOnce = 0, kFromMemory = 1, kAtClock = 2 };  // of the converters
constexpr i32 kRequestIfNotFull = 2;                                    // whileNotFull in the settings record

// The converters follow the part that feeds them, or go before it. Their record is that of the channels.
using namespace controlOrder;
// Timing opens the sequence with timingStart and closes it with start, so the channels and the
// transfer are running before timing itself starts. kStop is the exact reverse.
constexpr tControlStep kStart[] = {{timing, timingStart}, {channels, start}, {transfer, start}, {timing, start}},
                       kStop[] = {{timing, stop}, {transfer, stop}, {channels, stop}, {timing, timingStop}};
// Shares its commit and uncommit steps with the sampled order; just start and stop are its own.
constexpr tControlOrder kProgrammed{kSampledCommit, kStart, kStop, kSampledUncommit};

constexpr tControlStep kBufferedCommit[] = {{channels, commit},
                                            {timing, commit},
                                            {transfer, commit},
                                            {accessory, commit}},
                       kBufferedUncommit[] = {
                           {accessory, uncommit}, {transfer, uncommit}, {timing, uncommit}, {channels, uncommit}};
constexpr tControlOrder kBuffered{kBufferedCommit, kStart, kStop, kBufferedUncommit};

// Here the transfer goes ahead of the channels in both commit and start, the opposite of
// kBuffered. Stop and uncommit mirror that, so a step moved in one list has to move in its
// counterpart too.
constexpr tControlStep kMappedCommit[] = {{transfer, commit},
                                          {channels, commit},
                                          {timing, commit},
                                          {accessory, commit}},
                       kMappedStart[] = {{timing, timingStart}, {transfer, start}, {channels, start}, {timing, start}},
                       kMappedStop[] = {{timing, stop}, {channels, stop}, {transfer, stop}, {timing, timingStop}},
                       kMappedUncommit[] = {
                           {accessory, uncommit}, {timing, uncommit}, {channels, uncommit}, {transfer, uncommit}};
constexpr tControlOrder kMapped{kMappedCommit, kMappedStart, kMappedStop, kMappedUncommit};

// The rows differ in their attributes and message alone. filterAnswer tells them apart by the
// message and takes whatever is not the current query for voltage, so a third row would need a
// case there.
constexpr tCondition kReports[] = {{.flag = 10730,
                                    .list = 10731,
                                    .message = kRuntimeMsgQueryCurrentOutputs,
                                    .sendsID = false,
                                    .hasWordPerChannel = true,
                                    .isReadOnce = true,
                                    .outlivesError = true},
                                   {.flag = 10728,
                                    .list = 10729,
                                    .message = kRuntimeMsgQueryVoltageOutputs,
                                    .sendsID = false,
                                    .hasWordPerChannel = true,
                                    .isReadOnce = true,
                                    .outlivesError = true}};
}  // namespace

tReportedOutputs::tReportedOutputs(const tOutputScanlist& outputs) : tFlaggedChannels(kReports), outputs(outputs) {}

// Without channels the answer is given here and the base is not asked: a flag reads 0 and a list
// comes back empty. The casts pick the case by the attribute's value type, and an attribute of
// another type is left as it was.
void tReportedOutputs::retrieve(iAttribute& attribute, Status& status) {
  if (outputs.getNumberOfChannels()) return tFlaggedChannels::retrieve(attribute, status);
  if (auto* flag = dynamic_cast<tAttribute<u32>*>(&attribute)) flag->setValue(0, status);
  if (auto* list = dynamic_cast<tAttribute<std::vector<Name>>*>(&attribute)) list->setValue({}, status);
}

// Clears the bits of the task's outputs that are of the other type. With outputs 0 and 3 on
// voltage and 1 on current, the answer 0b1011 to the voltage query becomes 0b1001. Bits of
// channels outside the scanlist pass unchanged, and channel numbers must stay below 32 for the
// shift.
u32 tReportedOutputs::filterAnswer(const tCondition& condition, u32 answer) {
  const i32 wanted = condition.message == kRuntimeMsgQueryCurrentOutputs ? value::current : value::voltage;
  // Takes the errors of getChannelNumber, which this method has no way to hand to its caller.
  Status none;
  for (const auto& output : outputs) {
    if (output->getOutputType() != wanted) answer &= ~(1u << output->getChannelNumber(none));
  }
  return answer;
}

u32 tBufferedConverterOutput::getFIFOBytes(u32 channels) const {
  // Dividing first drops the samples that do not fill a scan: 8191 samples for 3 channels give
  // 2730 scans, at 6 bytes a scan 16380 bytes. channels must not be 0.
  return device->getCaps()->output->bufferSamples / channels * bytesPerScan;
}
void tBufferedConverterOutput::commit(Status& status) {
  tBufferedOutput::commit(status);
  // Replaces the condition that selectDataTransfer wrote to the channels, so this has to come
  // after that choice is made.
  ofChannels<i32>(attribute::outputTransferCondition, status).setValue(value::whileNotFull, status);
  const auto memoryMapped = ofChannels<u32>(attribute::outputMemoryMapped, status);
  const tAttribute<u32>* lead = memoryMapped.getAttribute(status);
  // For a remote device the channels read as not memory mapped, unless the first one has the
  // attribute set.
  if (isRemote && lead && !isSet(*lead)) memoryMapped.setValue(0, status);
}

std::span<const i32> tAORefactorDeviceExpert::getAttributeOrder() { return kOutputDeviceAttributes; }

// The base comes first because it fills the binding, map and context used below. The converters
// must be bound before reported, groundReference and the transfers, which take the converters'
// record ID.
void tAORefactorDeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) {
  tPXIe_QVBaseDeviceExpert::initialize(task, object, status);
  if (status.isFatal()) return;
  buffer.initialize(map, *binding.caps->output, status);
  reported.registerAttributes(map, status);
  initAORefactorDeviceAttributeRanges(map, status);

  const nOSTRALP100::tAOClasses& classes = binding.caps->output->classes;
  if (!calibration) {  // a second task binds it again: the channels keep the first
    calibration = createAs<iAOCalibrationDataRetriever>(binding.caps->calibration.outputRetriever, status);
  }
  // object was still needed by the base above; it is given away here and must not be used
  // afterwards.
  createTimingExpert(classes.timing, std::move(object), status);
  // A borrowed view of the timing expert, kept because commit and selectDataTransfer need the
  // derived class. They use it unchecked, so any other class has to end initialization here.
  output = dynamic_cast<tAORefactorTimingExpert*>(timing.get());
  if (!output) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  nQXMRL120::tDriverProxy driver(binding.device, binding.hostname, status);
  calibration->initialize(driver, *binding.caps, binding.isSimulated, status);
  calibration->loadCalibrationData(status);
  converters.bind(*context, eEnvironment::deviceSide, classes.dac, status);
  reported.bind(*context, converters.getID(), scanlist);
  groundReference.bind(*context, converters.getID());
  initializeTransfers(status);
}

void tAORefactorDeviceExpert::initializeTransfers(Status& status) {
  // The fold initializes the transfers one by one in the order of the arguments. timing is
  // dereferenced, so createTimingExpert must have succeeded.
  const auto initialize = [&](auto&... way) { (way.initialize(*context, *this, *timing, status), ...); };
  initialize(buffered, fifo, singlePoint, memoryMapped, immediate);
  immediate.setConverterRecord(converters.getID());
}

// Finds the converter behind the physical name, has the parent make its own expert for the
// channel, then creates the channel and hands it to scanlist. The returned pointer is borrowed and
// ends with removeChannel.
iChannelExpert* tAORefactorDeviceExpert::createChannelExpert(const Wide& name,
                                                             const tPhysicalChannelConfigurationItr& iterator,
                                                             Status& status) {
  if (status.isFatal()) return nullptr;
  const tPhysicalChannelConfiguration& configuration = iterator.getPhysicalChannelConfigurationRef();
  const Wide& physicalName = configuration.getPhysicalChannelNameVtrRef().front();
  const nOSTRALP100::tChannelCaps* caps = binding.caps->connector.findOutputPhysicalChannel(physicalName);
  if (!caps) {
    raise(status, {code::unknownPhysicalChannel, kSource, 1990}, item(report::device, binding.device),
          item(report::physicalChannel, physicalName));
    return nullptr;
  }
  // Compared by converter number rather than by name, so two task channels cannot drive one
  // converter even under different names.
  if (std::ranges::any_of(scanlist,
                          [&](const auto& known) { return known->getChannelNumber(status) == caps->hardware; })) {
    raise(status, {code::duplicateOutputChannel, kSource, 494}, item(report::physicalChannel, physicalName),
          item(report::taskChannel, name), item(report::device, binding.device));
  }
  if (status.isFatal()) return nullptr;
  // The parent's expert has to exist first, because the new channel receives it in create. The
  // link back is made below, once the channel has been appended.
  iChannelExpert* provider = parent ? parent->createChannelExpert(name, iterator.getParent(), status) : nullptr;
  // Null for the first channel of the task, which becomes the lead for those that follow.
  auto* lead = scanlist.getNumberOfChannels() ? scanlist.begin()->get() : nullptr;
  auto channel = std::make_unique<tAORefactorChannelExpert>();
  channel->create(name, configuration, *caps, context, *this, *calibration, provider, lead, status);
  tAORefactorChannelExpert* created = scanlist.appendChannel(std::move(channel), status);
  if (created && provider) provider->setParent(created, status);
  return created;
}

// Undoes both halves of createChannelExpert, here and at the parent.
void tAORefactorDeviceExpert::deleteChannelExpert(const Wide& name, Status& status) {
  scanlist.removeChannel(name, status);
  if (parent) parent->deleteChannelExpert(name, status);
}

// True as soon as one channel has the setting from the user, false for an empty list. Callers use
// it to tell a wish from a default.
bool tAORefactorDeviceExpert::isAnySet(auto tAORefactorChannelExpert::*setting) const {
  return std::ranges::any_of(scanlist, [&](const auto& channel) { return isUserSet((*channel).*setting); });
}

void tAORefactorDeviceExpert::setAll(auto tAORefactorChannelExpert::*setting, auto value, Status& status) {
  for (const auto& channel : scanlist) ((*channel).*setting).setValue(value, status);
}

// Brings the buffer and the channels up to date before comparing them, then checks what a task
// confined to onboard memory may ask for.
void tAORefactorDeviceExpert::updateChannels(Status& status) {
  if (status.isFatal() || !scanlist.getNumberOfChannels()) return;
  buffer.update(status);
  for (const auto& channel : scanlist) channel->update(status);

  tAORefactorChannelExpert& lead = **scanlist.begin();
  for (const auto& channel : scanlist) {
    const auto compare = [&](auto... setting) {
      const auto mustAgree = [&](const auto& own, const auto& common) {
        // Desired values are compared, so channels that asked for different things are refused
        // even if coercion would make them equal. The first channel is also compared with itself,
        // which changes nothing.
        if (own.desired == common.desired) return;
        raise(status, {code::settingsDiffer, kSource, 729}, item(report::device, binding.device), newline,
              property(report::attribute, own.id));
      };
      (mustAgree((*channel).*setting, lead.*setting), ...);
    };
    using tChannel = tAORefactorChannelExpert;
    compare(&tChannel::transferMechanism, &tChannel::transferCondition, &tChannel::memoryMapped,
            &tChannel::allowGroundReference, &tChannel::useOnlyOnboardMemory);
  }
  if (!lead.useOnlyOnboardMemory.coerced) return;
  if (!buffer.isRegenerationAllowed()) raise(status, {code::onboardMemoryNeedsRegeneration, kSource, 738});
  // On-demand transfer conflicts just when a user chose it; as a mere default it is let through.
  if (lead.transferMechanism.desired == value::onDemandTransfer &&
      isAnySet(&tAORefactorChannelExpert::transferMechanism)) {
    raise(status, {code::onboardMemoryWithOnDemandTransfer, kSource, 744});
  }
  lead.addChannelNameToStatus(status);
}

void tAORefactorDeviceExpert::commit(Status& status) {
  // The steps below dereference the first channel without a check, so an empty list has to stop
  // here.
  if (!scanlist.getNumberOfChannels()) raise(status, {code::internalInconsistency, kSource});
  if (status.isFatal()) return;
  settleGroundReference(status);
  // Has to precede the base's commit: selectDataTransfer decides from this snapshot and then
  // overwrites channel settings that it was taken from.
  request = readRequest(status);
  buffer.settle(request, status);
  tPXIe_QVBaseDeviceExpert::commit(status);
  // Comes last because selectDataTransfer writes into the timing controller's record, which has to
  // be complete before it is deployed.
  if (status.isNotFatal()) output->deploy(status);
}

void tAORefactorDeviceExpert::settleGroundReference(Status& status) {
  groundReference.allow((*scanlist.begin())->allowGroundReference.coerced);
  for (const auto& channel : scanlist) {
    tAttribute<u32>& ground = channel->getGroundReference();
    // Checks the desired value now, so a forbidden request fails before the base's commit begins.
    // The strategy repeats the check when the attribute itself is committed.
    groundReference.check(ground.desired, {code::groundReferenceNotAllowed, kSource, 804}, status);
    // The channels share one strategy object, and with it the memory of the state last sent.
    ground.committal = &groundReference;
  }
}

tOutputRequest tAORefactorDeviceExpert::readRequest(Status& status) {
  const tAORefactorChannelExpert& lead = **scanlist.begin();
  // A mechanism that no user set does not count as a request for DMA: both flags stay false
  // whatever the default is.
  const bool isMechanismSet = isAnySet(&tAORefactorChannelExpert::transferMechanism);
  return {.timingType = readAttribute<i32>(timing->getAttributeByID(attribute::sampleTimingType, status), status),
          .sampleMode = readAttribute<i32>(timing->getAttributeByID(attribute::sampleMode, status), status),
          .isMechanismSet = isMechanismSet,
          .isDMA = isMechanismSet && lead.transferMechanism.desired != value::onDemandTransfer,
          .isOnlyOnboard = lead.useOnlyOnboardMemory.coerced != 0,
          .channels = scanlist.getNumberOfChannels()};
}

// Chooses among five ways. A buffer outside single point mode means buffered; without one, a
// sample clock means fifo. Single point mode takes singlePoint, and what remains is memoryMapped
// or immediate, depending on what settleMemoryMapping decided. Returns null if the settings
// contradict each other.
iPXIe_QVDataTransferSubExpert* tAORefactorDeviceExpert::selectDataTransfer(Status& status) {
  const bool isBuffered = buffer.getSize() && !request.isSinglePoint();
  isBuffered ? refuseWithBuffer(status) : refuseWithoutBuffer(status);
  if (status.isFatal()) return nullptr;
  nOSTRA100::tOutputTimingControllerRecord& controller = output->getRecord();
  scanlist.getChannelNumbers(controller.channels, status);
  // Holds for the buffered and fifo ways; the others replace it further down.
  updateMode = kFromMemory;
  if (isBuffered) {
    const i32 wanted = (*scanlist.begin())->transferCondition.desired;
    const bool isSet = isAnySet(&tAORefactorChannelExpert::transferCondition);
    // A condition set by the user is spread to the whole list; otherwise the buffer proposes one
    // for this number of channels.
    setAll(&tAORefactorChannelExpert::transferCondition, isSet ? wanted : buffer.getRequestCondition(request.channels),
           status);
    controller.requestCondition = kRequestIfNotFull;
    controller.onlyOnboardMemory = request.isOnlyOnboard;
    order = &kBuffered;
    return &buffered;
  }

  setAll(&tAORefactorChannelExpert::transferMechanism, value::onDemandTransfer, status);
  // Must run before memoryMapped is read below, since it replaces the user's or default value with
  // the final one.
  settleMemoryMapping(status);
  order = &kProgrammed;
  if (!request.isSinglePoint() && request.timingType == value::sampleClock) {
    controller.fifoFed = 1;
    controller.word18 = 0;
    return &fifo;
  }
  controller.word14 = 0;
  updateMode = output->isHardwareTimed() ? kAtClock : kAtOnce;
  // Tested before the mapping, so a single point task keeps singlePoint and the kProgrammed order
  // even when its channels are memory mapped.
  if (request.isSinglePoint()) return &singlePoint;
  if (!(*scanlist.begin())->memoryMapped.coerced) return &immediate;
  order = &kMapped;
  return &memoryMapped;
}

void tAORefactorDeviceExpert::refuseWithBuffer(Status& status) {
  const auto size = conflictItems(attribute::outputBufferSize, buffer.getSize());
  if (!output->isHardwareTimed()) {
    raise(status, {code::bufferWithOnDemand, kSource, 930}, size,
          conflictItems(attribute::sampleTimingType, value::onDemand));
  }
  if (request.isMechanismSet && !request.isDMA) {
    raise(status, {code::onDemandTransferWithOutputBuffer, kSource, 1026}, size,
          conflictItems(attribute::outputTransferMechanism, value::onDemandTransfer));
  }
}

// Reached with no buffer or in single point mode. A buffer size other than 0 therefore means
// single point mode in the checks below.
void tAORefactorDeviceExpert::refuseWithoutBuffer(Status& status) {
  const auto size = conflictItems(attribute::outputBufferSize, buffer.getSize());
  const auto mechanism = conflictItems(attribute::outputTransferMechanism, value::dma);
  buffer.refuseWaitMode(request, status);
  if (request.isDMA && buffer.getSize()) raise(status, {code::mechanismWithSinglePoint, kSource, 1349}, mechanism);
  if (request.isDMA) raise(status, {code::mechanismNeedsBuffer, kSource, 1357}, size, mechanism);
  if (buffer.getSize()) {
    raise(status, {code::bufferWithSinglePoint, kSource, 1367}, size,
          conflictItems(attribute::sampleMode, value::hardwareTimedSinglePoint));
  }
}

void tAORefactorDeviceExpert::settleMemoryMapping(Status& status) {
  const bool isSet = isAnySet(&tAORefactorChannelExpert::memoryMapped), isLocal = binding.hostname.empty();
  // A user's choice is taken from the first channel. Otherwise mapping is the default for a chip
  // that supports it on demand, in a local device and outside single point mode.
  bool isMapped = isSet ? (*scanlist.begin())->memoryMapped.coerced != 0
                        : memoryMapping.onDemand && isLocal && !request.isSinglePoint();
  // A conflict is an error just when the user asked for mapping; a default falls back to unmapped
  // without a word. Clearing isMapped also skips the check that follows.
  const auto refuse = [&](const tError& error) {
    if (isSet) raise(status, error);
    isMapped = false;
  };
  const bool isClockedOnDemand =
      readAttribute<u32>(timing->getAttributeByID(attribute::hardwareTimedOnDemand, status), status) != 0;
  if (isMapped && isClockedOnDemand) refuse({code::memoryMappedWithHardwareTiming, kSource, 1409});
  if (isMapped && request.isSinglePoint() && !memoryMapping.singlePoint) {
    refuse({code::memoryMappedSinglePointNotSupported, kSource, 1423});
  }
  setAll(&tAORefactorChannelExpert::memoryMapped, u32{isMapped}, status);
}

// Rebuilds the converters' record from an empty list, so a repeated commit does not pile up
// entries. updateMode must already be that of the chosen way.
void tAORefactorDeviceExpert::setStreamPrimitiveID(u32 id, Status& status) {
  std::vector<nOSTRA100::tDACChannelEntry>& entries = converters.record.channels;
  entries.clear();
  const u32 width = binding.caps->output->sampleWidth;
  for (const auto& channel : scanlist) {
    // The number of entries so far gives the channel's byte offset in the scan, so this has to
    // come before push_back. With a width of 2, three channels get 0, 2 and 4.
    channel->buildOutputExpressions(id, width * static_cast<u32>(entries.size()), status);
    entries.push_back(channel->buildDACEntry(updateMode, status));
  }
  converters.commit(status, 1);
}

void tAORefactorDeviceExpert::addOwnOperation(const tControlStep& step, iItemAdder<Op>& list, Status& status) {
  converters.addOperation(list, step.action, status);
}

Object* tAORefactorDeviceExpert::getInterface(const Class& type, Status& status) {
  Object* own = tPXIe_QVBaseDeviceExpert::getInterface(type, status);
  // The base has precedence. singlePoint is asked whichever way the samples go.
  return own ? own : singlePoint.getInterface(type, status);
}
}  // namespace nOSTRAX100
