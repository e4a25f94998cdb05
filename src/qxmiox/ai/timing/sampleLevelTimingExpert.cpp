#include "qxmiox/ai/timing/sampleLevelTimingExpert.h"

#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/timing/sampleCounts.h"
#include "qxmiox/timing/rounding.h"
#include "qxmiox/transfer/scanlistAttribute.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tPXIe_QV_AISampleLevelTimingExpert";
constexpr tDivisorRange kClockDivisors{.smallest = 2}, kStartDelays{.smallest = 2};  // ticks of the timebase
constexpr u32 kAnalogTriggerSamples = 2;
constexpr u32 kSinglePointChannelWord = 4;
constexpr i32 kSecondTimingSource = 12487;  // the one that takes a parameter

const auto kClass = registered<tPXIe_QV_AISampleLevelTimingExpert>("nOSTRAX100::tPXIe_QV_AISampleLevelTimingExpert");

using tCode = std::pair<i32, i32>;  // value of an attribute and its code in the record
constexpr tCode kSampleClockModes[] = {{value::none, 0}, {value::syncPulseReceiver, 1}, {value::syncPulseDriver, 2}};
constexpr tCode kTransferConditions[] = {{10241, 0}, {10237, 1}};

i32 findCode(std::span<const tCode> codes, i32 value, Status& status) {
  for (const auto& [known, code] : codes) {
    if (known == value) return code;
  }
  raise(status, {code::selectorOutOfRange, kSource});
  return 0;
}
}  // namespace

void tPXIe_QV_AISampleLevelTimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                                    nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                                    const nOSTRALP100::tDeviceCaps& given, Status& status) {
  if (!given.input) status.mergeCode(code::notFound);
  tPXIe_QV_AITimingExpert::initialize(owner, std::move(configuration), terminals, device, given, status);
  if (status.isFatal()) return;
  if (filterLines) {
    for (u32* line : {&startFilterLine, &referenceFilterLine, &pauseFilterLine}) {
      *line = filterLines->allocateLine(status);
    }
  }
  comparator.initialize(context, *caps, &triggerSettings, status);
  startTrigger.initialize(context, Wide(terminal::ai::startTrigger), status);
  referenceTrigger.initialize(context, Wide(terminal::ai::referenceTrigger), comparator, status);
  pauseTrigger.initialize(context, Wide(terminal::ai::pauseTrigger), comparator, status);
  clockOutput = createAs<tOutputRouteExpert>(caps->input->clockRouteExpert, status);
  if (clockOutput) clockOutput->initializeOutputRoute(context, attribute::sampleClockOutputTerminals, status);

  controller.bind(*owner, 2, caps->input->timingSupervisor, status);
  controller.record.peer.identifier = {device, "AITimingController", 0};
  if (!caps->input->updateRate) return;
  rateChange.initialize(*owner, {controller.getID(), action::changeInputDivisor},
                        map.getAttribute(attribute::timebaseRate, status), &divisor, floorToU32, status);
  rate.committal = &rateChange;
}

void tPXIe_QV_AISampleLevelTimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& channels,
                                                Status& status) {
  if (status.isFatal()) return;
  scanlist = &channels;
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
  const f64k startDelayRate = startTrigger.computeDelayRate(getWantedRate(), status);
  commitTimebase(kClockDivisors, startDelayRate, kStartDelays, Wide(terminal::ai::sampleClockTimebase), false, status);
  const Wide destination(terminal::ai::sampleClock);
  if (isHardwareTimed(status)) return commitRateAndDivisor(kClockDivisors, floorToU32, destination, status);
  configureFilteredRoute(Wide(terminal::software), destination, status);
}

void tPXIe_QV_AISampleLevelTimingExpert::validateTriggersAndSampleCounts(iPXIe_QVBaseDeviceExpertAccessor& device,
                                                                         u32 minimumStartDelay, Status& status) {
  pretriggerCount = triggerOffset = 0;
  if (!isHardwareTimed(status)) {
    for (tTriggerExpert* trigger :
         {static_cast<tTriggerExpert*>(&startTrigger), static_cast<tTriggerExpert*>(&pauseTrigger),
          static_cast<tTriggerExpert*>(&referenceTrigger)}) {
      if (read(trigger->type, status) == value::none) continue;
      return reportTriggerWithOnDemandTiming(trigger->type, sampleTimingType, status);
    }
    return;
  }
  if (status.isFatal()) return;

  controller.record.controller.startDelay =
      startTrigger.validate(sampleTimingType,
                            {.sampleClockRate = read(rate, status),
                             .timebaseRate = timebase->getTimebaseRate(status),
                             .minimum = minimumStartDelay ? minimumStartDelay : kStartDelays.smallest,
                             .maximum = kStartDelays.largest,
                             .obstacle = getExternalClockSource()},
                            Wide(terminal::ai::startTrigger), status);
  checkRetrigger(startTrigger.type, sampleMode, retrigger, status);
  const tInputRangeRecord* channel = device.getTriggerChannel();
  referenceTrigger.validate(sampleTimingType, sampleMode, channel, Wide(terminal::ai::referenceTrigger), status);
  const i32 referenceType = referenceTrigger.type.coerced;
  if (referenceType == value::analogEdge || referenceType == value::analogWindow) triggerOffset = kAnalogTriggerSamples;
  pretriggerCount = referenceTrigger.getReferenceSampleCount(status);
  if (read(sampleMode, status) == value::finite) {
    checkSampleCounts({.samples = read(samplesPerChannel, status),
                       .pretrigger = pretriggerCount,
                       .shift = triggerOffset,
                       .hasReferenceTrigger = referenceType != value::none},
                      status);
  }
  pauseTrigger.validate(sampleTimingType, channel, Wide(terminal::ai::pauseTrigger), status);
}

// The converter limits the sample clock, which is a whole fraction of the timebase. While a task runs its rate can be
// changed within this limit, unless the clock is an external one.
void tPXIe_QV_AISampleLevelTimingExpert::settleMaximumRate(Status& status) {
  const f64k timebaseRate = timebase ? timebase->getTimebaseRate(status) : f64k();
  const f64 ofConverter = nOSTRALP100::kMasterTimebase / caps->input->minimumPeriod;
  u32 smallestDivisor = kClockDivisors.smallest;
  if (timebaseRate) {
    smallestDivisor = std::max(smallestDivisor, ceilToU32(*timebaseRate / ofConverter));
    maximumRate.setValue(*timebaseRate / smallestDivisor, status);
  } else {
    maximumRate.setValue(ofConverter, status);
  }
  if (usesExternalClock) return;
  if (isHardwareTimed(status) && rate.coerced > maximumRate.coerced + kRateTolerance) {
    raise(status, {code::rateTooHighForTimebase, kSource},
          attributeItems(rate.id, getWantedRate().value_or(rate.coerced)),
          item(report::upperBound, maximumRate.coerced));
  }
  if (!caps->input->updateRate) return;
  getValue(timebaseRate, status);
  rateChange.computeDerivedRates(read(rate, status), smallestDivisor, nOSTRALP100::kMaximumDivisor, status);
}

void tPXIe_QV_AISampleLevelTimingExpert::fillTimingControllerSettings(iPXIe_QVBaseDeviceExpertAccessor& device,
                                                                      Status& status) {
  if (status.isFatal()) return;
  const bool isTimed = isHardwareTimed(status), isFinite = read(sampleMode, status) == value::finite;
  const bool isSinglePoint = isHardwareTimedSinglePoint(status);
  const u32 before = pretriggerCount + triggerOffset;
  auto& record = controller.record.controller;
  record.word5 = 0;
  record.pauseTrigger = pauseTrigger.type.coerced != value::none;
  record.postTriggerSamples = isFinite ? static_cast<u32>(read(samplesPerChannel, status) - before) : 0;
  record.acquisitionMode = isFinite && isTimed ? 2 : 1;
  record.pretriggerSamples = before;
  record.retrigger = read(retrigger, status);
  record.timebaseDivisor = read(divisor, status);
  record.onDemand = !isTimed;
  syncPulseMode.setValue(usesExternalClock ? value::none : syncPulseMode.desired, status);
  record.sampleClockMode = findCode(kSampleClockModes, syncPulseMode.coerced, status);
  record.word17 = 1;
  const tPXIe_QVScanlistAttributeAccessor<i32> condition(scanlist, attribute::inputTransferCondition, status);
  record.transferCondition = findCode(kTransferConditions, condition.getValue(status), status);
  record.channelWord = isSinglePoint ? kSinglePointChannelWord : caps->input->channelWord;
  record.singlePoint = isSinglePoint;

  auto& peer = controller.record.peer;
  const u32 source = read(timingSource, status) == kSecondTimingSource;
  const u32 parameter = source ? read(timingSourceParameter, status) : 0xFFFFFFFF;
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
  reference = referenceTrigger.getAnalogSourceAttribute(status);
  pause = pauseTrigger.getAnalogSourceAttribute(status);
}

void tPXIe_QV_AISampleLevelTimingExpert::getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) {
  list.addItem("nQXMAS100::tQuorlSyncStrategy", status);
  list.addItem("nOSTRAX100::tResamplingMasterSlaveDSASyncStrategy", status);
}

void tPXIe_QV_AISampleLevelTimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tPXIe_QV_AITimingExpert::addCommitControlOperations(list, status);
  if (isHardwareTimed(status)) {
    startTrigger.addCommitControlOperations(list, status);
    pauseTrigger.addCommitControlOperations(list, status);
    referenceTrigger.addCommitControlOperations(list, status);
    clockOutput->addCommitControlOperations(list, status);
  }
  controller.addOperation(list, action::commit, status);
  if (filterLines) filterLines->addCommitControlOperations(list, status);
}
void tPXIe_QV_AISampleLevelTimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (filterLines) filterLines->addUncommitControlOperations(list, status);
  controller.addOperation(list, action::uncommit, status);
  if (isHardwareTimed(status)) {
    clockOutput->addUncommitControlOperations(list, status);
    referenceTrigger.addUncommitControlOperations(list, status);
    pauseTrigger.addUncommitControlOperations(list, status);
    startTrigger.addUncommitControlOperations(list, status);
  }
  tPXIe_QV_AITimingExpert::addUncommitControlOperations(list, status);
}

void tPXIe_QV_AISampleLevelTimingExpert::addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  controller.addOperation(list, action::timingStart, status);
}
void tPXIe_QV_AISampleLevelTimingExpert::addTimingStartControlOperations(iItemAdder<Op>& list, Status& status) {
  controller.addOperation(list, action::timingArm, status);
}
void tPXIe_QV_AISampleLevelTimingExpert::addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) {
  controller.addOperation(list, action::timingStop, status);
}

// Without a data stream of its own the controller is started and stopped like one.
void tPXIe_QV_AISampleLevelTimingExpert::addDataOperation(u32 action, iItemAdder<Op>& list, Status& status) {
  if (!isHardwareTimed(status) || !controller.isAdded()) return;
  const tPXIe_QVScanlistAttributeAccessor<i32> mechanism(scanlist, attribute::inputTransferMechanism, status);
  const bool isSinglePoint = read(sampleMode, status) == value::hardwareTimedSinglePoint;
  if (!isSinglePoint && mechanism.getValue(status) != value::onDemandTransfer) return;
  controller.addOperation(list, action, status);
}
void tPXIe_QV_AISampleLevelTimingExpert::addStartControlOperations(iItemAdder<Op>& list, Status& status) {
  tPXIe_QV_AITimingExpert::addStartControlOperations(list, status);
  addDataOperation(action::start, list, status);
}
void tPXIe_QV_AISampleLevelTimingExpert::addStopControlOperations(iItemAdder<Op>& list, Status& status) {
  addDataOperation(action::stop, list, status);
  tPXIe_QV_AITimingExpert::addStopControlOperations(list, status);
}
}  // namespace nOSTRAX100
