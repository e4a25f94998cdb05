/*
 * Settles the timing of a task sample by sample and writes it to the record of the input timing
 * controller. commit leads through it in a fixed order: clock, triggers and sample counts, highest
 * rate, and at last the controller's settings, each step using values that the earlier ones have
 * coerced. Derived experts step in through commitClock and getHighestRunningRate. On-demand tasks
 * take a shorter path: their sample clock is driven by software, and their triggers are refused.
 * The operations for commit and uncommit are listed in opposite orders.
 */
#include "qxmiox/ai/timing/sampleLevelTimingExpert.h"

#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/timing/inputEngine.h"
#include "qxmiox/ai/timing/sampleCounts.h"
#include "qxmiox/timing/rounding.h"
#include "registration/componentIdentifiers.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tPXIe_QV_AISampleLevelTimingExpert";
constexpr tDivisorRange kClockDivisors{.smallest = 2}, kStartDelays{.smallest = 2};  // ticks of the timebase

const auto kClass = registered<tPXIe_QV_AISampleLevelTimingExpert>("nOSTRAX100::tPXIe_QV_AISampleLevelTimingExpert");

using tCode = std::pair<i32, i32>;  // value of an attribute and its code in the record
constexpr tCode kSampleClockModes[] = {{value::none, 0}, {value::syncPulseReceiver, 1}, {value::syncPulseDriver, 2}};
constexpr tCode kTransferConditions[] = {{10241, 0}, {10237, 1}};

i32 findCode(std::span<const tCode> codes, i32 value, Status& status) {
  for (const auto& [known, code] : codes) {
    if (known == value) return code;
  }
  // The 0 returned here is also a valid code, so callers have to rely on the status to tell a
  // failure.
  raise(status, {code::selectorOutOfRange, kSource});
  return 0;
}
}  // namespace

void tPXIe_QV_AISampleLevelTimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                                    nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                                    const nOSTRALP100::tDeviceCaps& given, Status& status) {
  tPXIe_QV_AITimingExpert::initialize(owner, std::move(configuration), terminals, device, given, status);
  if (status.isFatal()) return;
  // Filter lines are optional, hence the tests of filterLines here and wherever operations are
  // added.
  if (filterLines) pauseFilterLine = filterLines->allocateLine(status);
  pauseTrigger.initialize(context, Wide(terminal::ai::pauseTrigger), comparator, status);
  controller.bind(*owner, eEnvironment::deviceSide, caps->input->timingSupervisor, status);
  controller.record.peer.identifier = {device, componentID::inputTimingController, 0};
  // Gets the same rounding as commitClock, so that a divisor changed while the task runs is found
  // in the same way.
  rateChange.initialize(*owner, {controller.getID(), kRuntimeMsgChangeInputDivisor},
                        map.getAttribute(attribute::timebaseRate, status), divisor, floorToU32, status);
}

void tPXIe_QV_AISampleLevelTimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& channels,
                                                Status& status) {
  if (status.isFatal()) return;
  // Set before commitClock, because an override may reach the attributes of the channels through
  // it.
  scanlist = &channels;
  // The comparator starts empty for each commit, so trigger settings of the last one do not
  // linger. They are committed below, after the triggers have been validated.
  comparator.resetValues(status);
  if (referenceClock) referenceClock->commitReferenceClock(status);
  commitTimebaseOutput(status);
  commitClock(status);
  validateTriggersAndSampleCounts(device, 0, status);
  clockOutput->configureOutputRoute(Wide(terminal::ai::sampleClock), modifier::asIs, status);
  triggerSettings.target = device.getChannelInterfaceRecord(status);
  comparator.commitTriggerSettings(status);
  settleMaximumRate(status);
  tPXIe_QV_AITimingExpert::commit(device, channels, status);
  fillTimingControllerSettings(device, status);
  if (status.isNotFatal()) commitTimingControllerSettings(status);
}

void tPXIe_QV_AISampleLevelTimingExpert::commitClock(Status& status) {
  // Uses the wanted rate, as the coerced one does not exist until the timebase and its divisor are
  // chosen. The timebase has to suit the sample clock and the start delay alike.
  const f64k startDelayRate = startTrigger.computeDelayRate(getWantedRate(), status);
  commitTimebase(kClockDivisors, startDelayRate, kStartDelays, Wide(terminal::ai::sampleClockTimebase), false, status);
  const Wide destination(terminal::ai::sampleClock);
  // Rounding the divisor down yields at least the wanted rate: for 30000 samples a second from 100
  // MHz it becomes 3333, which gives about 30003.
  if (!isOnDemand(status)) return commitRateAndDivisor(kClockDivisors, floorToU32, destination, status);
  configureFilteredRoute(Wide(terminal::software), destination, status);
}

void tPXIe_QV_AISampleLevelTimingExpert::validateTriggersAndSampleCounts(iPXIe_QVBaseDeviceExpertAccessor& device,
                                                                         u32 minimumStartDelay, Status& status) {
  u32& startDelay = controller.record.controller.startDelay;
  // Cleared first, since an on-demand task returns before anything sets them and would otherwise
  // keep the values of the last commit. startDelay refers straight into the controller's record.
  pretriggerCount = triggerOffset = startDelay = 0;
  if (isOnDemand(status)) return refuseTriggers({&startTrigger, &pauseTrigger, &referenceTrigger}, status);
  if (status.isFatal()) return;

  // Needs the coerced rate and timebase, so the clock must have been committed. A minimum of 0
  // from the caller stands for the smallest start delay, two ticks.
  startDelay = validateTriggers(device,
                                {.sampleClockRate = read(rate, status),
                                 .timebaseRate = timebase->getTimebaseRate(status),
                                 .minimum = minimumStartDelay ? minimumStartDelay : kStartDelays.smallest,
                                 .maximum = kStartDelays.largest,
                                 .obstacle = getExternalClockSource()},
                                status);
  if (read(sampleMode, status) == value::finite) {
    checkSampleCounts({.samples = read(samplesPerChannel, status),
                       .pretrigger = pretriggerCount,
                       .shift = triggerOffset,
                       .hasReferenceTrigger = referenceTrigger.type.coerced != value::none},
                      status);
  }
  pauseTrigger.validate(sampleTimingType, device.getTriggerChannel(), Wide(terminal::ai::pauseTrigger), status);
}

// The converter limits the sample clock, which is a whole fraction of the timebase. While a task runs its rate can be
// changed within this limit, unless the clock is an external one.
void tPXIe_QV_AISampleLevelTimingExpert::settleMaximumRate(Status& status) {
  if (status.isFatal()) return;
  const f64k timebaseRate = timebase->getTimebaseRate(status);
  const f64 ofConverter = getConverterRate();
  u32 smallestDivisor = kClockDivisors.smallest;
  // Rounded up so that the clock cannot outrun the converter. With a timebase of 20 MHz and a
  // minimum period of 496 ticks the quotient is 99.2, the divisor 100 and the maximum 200000
  // samples a second. Without a known timebase rate the converter's own limit is taken.
  if (timebaseRate) smallestDivisor = std::max(smallestDivisor, ceilToU32(*timebaseRate / ofConverter));
  maximumRate.setValue(timebaseRate ? *timebaseRate / smallestDivisor : ofConverter, status);

  // Withdrawn before the returns below, so that a rate that may not change does not keep the
  // committal of an earlier commit.
  rate.committal = nullptr;
  if (isOnDemand(status)) return;
  const bool isClockOfTask = clockSource.source.valueState == kExpert;  // of another module, at the task's rate
  if (!usesExternalClock || isClockOfTask) checkRate(status);
  if (usesExternalClock || !caps->input->updateRate) return;
  if (!timebaseRate) {
    return raise(status, {code::noValue, kSource}, property(report::attribute, attribute::timebaseRate));
  }
  // getHighestRunningRate may be lower than the maximum, as for a scan at a slow speed. The larger
  // divisor wins, so both limits hold for a running task.
  const u32 ofTask = ceilToU32(*timebaseRate / getHighestRunningRate());
  rateChange.allowChanges(rate, std::max(smallestDivisor, ofTask), status);
}

f64 tPXIe_QV_AISampleLevelTimingExpert::getConverterRate() const {
  return nOSTRALP100::kMasterTimebase / caps->input->minimumPeriod;
}

void tPXIe_QV_AISampleLevelTimingExpert::checkRate(Status& status) {
  // The tolerance lets a rate pass that exceeds the maximum by rounding alone.
  if (rate.coerced < maximumRate.coerced + kRateTolerance) return;
  raise(status, {code::rateTooHighForTimebase, kSource},
        attributeItems(rate.id, getWantedRate().value_or(rate.coerced)), item(report::upperBound, maximumRate.coerced));
}

void tPXIe_QV_AISampleLevelTimingExpert::fillTimingControllerSettings(iPXIe_QVBaseDeviceExpertAccessor& device,
                                                                      Status& status) {
  if (status.isFatal()) return;
  const bool isTimed = !isOnDemand(status), isFinite = read(sampleMode, status) == value::finite;
  const bool isSinglePoint = isHardwareTimedSinglePoint(status);
  // What the hardware needs before the trigger counts as pretrigger samples for the engine. Of
  // 1000 samples with 100 pretrigger samples and an offset of 10, 110 come before the trigger and
  // 890 after it.
  const u32 before = pretriggerCount + triggerOffset;
  auto& record = controller.record.controller;
  record.word5 = 0;
  record.pauseTrigger = pauseTrigger.type.coerced != value::none;
  // For a timed task checkPostTriggerSamples has already refused counts for which this would fall
  // below zero or exceed 32 bits. A task that is not finite gets 0.
  record.postTriggerSamples = isFinite ? static_cast<u32>(read(samplesPerChannel, status) - before) : 0;
  record.acquisitionMode = isFinite && isTimed ? 2 : 1;
  record.pretriggerSamples = before;
  record.retrigger = read(retrigger, status);
  record.timebaseDivisor = read(divisor, status);
  record.onDemand = !isTimed;
  // Starts from the desired value, so that a none forced by an external clock does not stick once
  // the clock is internal again.
  syncPulseMode.setValue(usesExternalClock ? value::none : syncPulseMode.desired, status);
  record.sampleClockMode = findCode(kSampleClockModes, syncPulseMode.coerced, status);
  record.word17 = 1;
  const tPXIe_QVScanlistAttributeAccessor<i32> condition(scanlist, attribute::inputTransferCondition, status);
  record.transferCondition = findCode(kTransferConditions, condition.getValue(status), status);
  record.channelWord = isSinglePoint ? kSinglePointChannelWord : caps->input->channelWord;
  record.singlePoint = isSinglePoint;

  auto& peer = controller.record.peer;
  const u32 source = read(timingSource, status) == value::outputTimingSource;
  const u32 parameter = source ? read(timingSourceParameter, status) : 0xFFFFFFFF;
  // Has to be compared before the new values are stored below. The result goes along with the
  // controller's commit.
  hasTimingSourceChanged = peer.timingSource != source || peer.timingSourceParameter != parameter;
  peer.timingSource = source;
  peer.timingSourceParameter = parameter;
  peer.simulated = device.isSimulated();
}

void tPXIe_QV_AISampleLevelTimingExpert::commitTimingControllerSettings(Status& status) {
  controller.commit(status, hasTimingSourceChanged);
}

void tPXIe_QV_AISampleLevelTimingExpert::buildTriggerFilterLineSpecification(Status& status) {
  programFilterLine(startTrigger, startFilterLine, status);
  programFilterLine(pauseTrigger, pauseFilterLine, status);
  programFilterLine(referenceTrigger, referenceFilterLine, status);
  tPXIe_QV_AITimingExpert::buildTriggerFilterLineSpecification(status);
}

void tPXIe_QV_AISampleLevelTimingExpert::getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference,
                                                                          tChannelNameAttribute*& pause,
                                                                          Status& status) {
  tPXIe_QV_AITimingExpert::getAnalogTriggerSourceAttributes(reference, pause, status);
  // Replaces what the base class gave for the pause trigger, since this class has a pause trigger
  // of its own. The reference stays as it was.
  pause = pauseTrigger.getAnalogSourceAttribute(status);
}

void tPXIe_QV_AISampleLevelTimingExpert::getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) {
  list.addItem("nQXMAS100::tQuorlSyncStrategy", status);
  list.addItem("nOSTRAX100::tResamplingMasterSlaveDSASyncStrategy", status);
}

void tPXIe_QV_AISampleLevelTimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tPXIe_QV_AITimingExpert::addCommitControlOperations(list, status);
  if (!isOnDemand(status)) {
    startTrigger.addCommitControlOperations(list, status);
    pauseTrigger.addCommitControlOperations(list, status);
    referenceTrigger.addCommitControlOperations(list, status);
    clockOutput->addCommitControlOperations(list, status);
  }
  // Comes after the triggers and the clock output, and uncommit takes the engine back before them.
  // An operation added to one list needs its counterpart at the mirrored place in the other.
  addEngineOperation(action::commit, list, status);
  if (filterLines) filterLines->addCommitControlOperations(list, status);
}
void tPXIe_QV_AISampleLevelTimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (filterLines) filterLines->addUncommitControlOperations(list, status);
  addEngineOperation(action::uncommit, list, status);
  if (!isOnDemand(status)) {
    clockOutput->addUncommitControlOperations(list, status);
    referenceTrigger.addUncommitControlOperations(list, status);
    pauseTrigger.addUncommitControlOperations(list, status);
    startTrigger.addUncommitControlOperations(list, status);
  }
  tPXIe_QV_AITimingExpert::addUncommitControlOperations(list, status);
}

void tPXIe_QV_AISampleLevelTimingExpert::addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) {
  controller.addOperation(list, action, status);
}
}  // namespace nOSTRAX100
