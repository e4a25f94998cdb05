/*
 * Settles how the outputs are clocked and writes the result into the record of the timing
 * controller. The steps of commit build on one another: the timing type sets the clocked flags,
 * the clock yields the rate and timebase for the rate limit, and the triggers and sample counts
 * complete the record. deploy then commits the controller's settings, and the control operations
 * set up and release the parts in order. Without a clock the controller is removed and triggers
 * are refused. A derived class also programs filter lines for the triggers.
 */
#include "families/sarnix/timingExpert.h"

#include "families/sarnix/ranges.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ao/attributeOrder.h"
#include "qxmiox/channels/pairedAttributes.h"
#include "qxmiox/timing/rounding.h"
#include "qxmiox/transfer/programmedDataTransferExpert.h"
#include "registration/componentIdentifiers.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tAORefactorTimingExpert";
// kEndless is one below the largest count, so an endless run can be told from a full segment of
// 4294967295 samples.
constexpr u32 kLargestCount = 0xFFFFFFFF, kEndless = kLargestCount - 1;  // samples of a segment, and segments
constexpr u64 kFewestSamples = 2;
constexpr u32 kLeastStartDelay = 2;                     // ticks of the timebase
constexpr u32 kTicksPerChannel = 3, kTicksPerScan = 2;  // that the chip needs to hand samples to the converters
constexpr u32 kLeast8941 = 10;
constexpr i32 kKeepsOnUnderflow = 14616;
// fillRecord stores the position in this array: none is 0, receiver 1, driver 2. Reordering the
// entries changes the codes.
constexpr i32 kSyncPulseModes[] = {value::none, value::syncPulseReceiver, value::syncPulseDriver};  // by their codes

using nOSTRALP100::kMasterTimebase;
}  // namespace

void tAORefactorTimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                         nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                         const nOSTRALP100::tDeviceCaps& deviceCaps, Status& status) {
  tTimingExpert::initialize(owner, configuration, terminals, device, deviceCaps, kOutputTimingAttributes,
                            terminal::ao::sampleClock, status);
  if (status.isFatal()) return;
  referenceClock = std::make_unique<tRefClkSubExpert>(context, caps->timebase, status);
  clockOutput.initializeOutputRoute(context, attribute::sampleClockOutputTerminals, status);
  registerTaskAttributes(status);
  map.registerAttributes(status, hardwareTimedOnDemand, underflowBehavior, overflowBehavior, attribute12540);
  // The pause trigger is handed the comparator, so the comparator is initialized before it.
  comparator.initialize(context, *caps, nullptr, status);
  startTrigger.initialize(context, Wide(terminal::ao::startTrigger), status);
  pauseTrigger.initialize(context, Wide(terminal::ao::pauseTrigger), comparator, status);
  initAORefactorTimingAttributeRanges(map, status);

  controller.bind(*owner, eEnvironment::deviceSide, caps->output->engineSupervisor, status);
  controller.record.identifier = {device, componentID::outputTiming, 0};
  controller.record.simulated = isSimulated;
  // Comes after the bind because it passes on the controller's ID.
  rateChange.initialize(*owner, {controller.getID(), kRuntimeMsgChangeOutputDivisor},
                        map.getAttribute(attribute::timebaseRate, status), divisor, roundToU32, status);
}

void tAORefactorTimingExpert::getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) {
  if (status.isNotFatal()) list.addItem("nQXTOLK3X100::tTOLK3_AOSyncStrategy", status);
}

void tAORefactorTimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist,
                                     Status& status) {
  const bool hasBuffer = readAttribute<u64>(device.getAttribute(attribute::outputBufferSize, status), status) != 0;
  // Has to be first: it reads the sample mode, whose coerced value is used below, and sets the two
  // clocked flags on which the later steps branch.
  settleTimingType(status);
  if (status.isFatal()) return;
  isStartedByData = hasBuffer && !isOnDemand(status) && sampleMode.coerced != value::hardwareTimedSinglePoint;
  // Clears what an earlier commit left. settleTriggers already writes the start delay into the
  // record before fillRecord adds the rest, so the reset cannot move further down.
  getRecord() = {};
  settleClock(status);
  settleMaximumRate(scanlist.getNumberOfChannels(), status);
  allowRateChanges(status);
  settleTriggers(status);
  clockOutput.configureOutputRoute(Wide(terminal::ao::sampleClock), modifier::asIs, status);
  reportConflictingAttributes(hasBuffer, underflowBehavior, overflowBehavior, status);
  buildTriggerFilterLineSpecification(status);
  if (isClocked) {
    fillRecord(hasBuffer, status);
  } else if (status.isNotFatal()) {
    // Takes away the controller that an earlier, clocked commit may have left.
    controller.remove(status);
  }
  if (isOnDemand(status) && isSet(secondSize)) raise(status, {code::secondSizeWithOnDemand, kSource, 470});
}

void tAORefactorTimingExpert::settleTimingType(Status& status) {
  const i32 type = read(sampleTimingType, status), mode = read(sampleMode, status);
  isClockedOnDemand = read(hardwareTimedOnDemand, status) != 0;
  isClocked = type == value::sampleClock || isClockedOnDemand;
  if (type == value::onDemand && mode == value::hardwareTimedSinglePoint) {
    raise(status, {code::singlePointWithOnDemand, kSource, 1225}, relatedItems(sampleTimingType.id, type), newline,
          relatedItems(sampleMode.id, mode));
  }
  if (type != value::onDemand && isClockedOnDemand) raise(status, {code::hardwareTimedOnDemandConflict, kSource, 388});
}

void tAORefactorTimingExpert::settleClock(Status& status) {
  const tDivisorRange divisors{caps->output->smallestDivisor}, delays{caps->output->rateDivisor};
  // Hardware-timed on demand is clocked too, but from the autoUpdate terminal and without a
  // divisor.
  const bool isDivided = isClocked && !isClockedOnDemand;
  referenceClock->commitReferenceClock(status);
  commitTimebaseOutput(status);
  commitTimebase(divisors, startTrigger.computeDelayRate(getWantedRate(), status), delays,
                 Wide(terminal::ao::sampleClockTimebase), !isDivided, status);
  if (isDivided) {
    commitRateAndDivisor(divisors, roundToU32, Wide(terminal::ao::sampleClock), status);
  } else if (isClocked) {
    configureFilteredRoute(Wide(terminal::autoUpdate), Wide(terminal::ao::sampleClock), status);
  } else {
    clockSource.releaseRoute(status);
  }
}

// Derives the maximum rate and checks the wanted one against two thresholds. The recommended rate
// comes from the record, and exceeding it does not end the check. The limit comes from the ticks
// that a scan takes: eight channels need 3 * 8 + 2 = 26.
void tAORefactorTimingExpert::settleMaximumRate(u32 channels, Status& status) {
  const f64 timebase = readAttribute<f64>(map.getAttribute(attribute::timebaseRate, status), status);
  const f64 recommended = kMasterTimebase / caps->output->rateDivisor;
  const u32 ticks = kTicksPerChannel * channels + kTicksPerScan;
  const f64 limit = kMasterTimebase / ticks;
  // Rounding the divisor up keeps the rate at or below the recommended one: 900 kHz against 250
  // kHz gives 3.6, hence 4 and 225 kHz. For a slow timebase the smallest divisor decides: 200 kHz
  // would pass undivided, but a divisor of 2 holds it to 100 kHz.
  maximumRate.setValue(
      std::min({timebase / ceilToU32(timebase / recommended), timebase / caps->output->smallestDivisor, limit}),
      status);
  const f64 wanted = read(rate, status);
  // Skipped if the status already carries a code, so that an earlier report stays in place.
  if (wanted > recommended && status.code == 0) raise(status, {code::rateAboveRecommended, kSource, 709});
  if (wanted < limit + kRateTolerance) return;
  const auto reason = grouped(item(report::rateLimit, limit), item(report::channelCount, channels));
  // For a divisor set by the user, the report includes the smallest one that keeps to the limit.
  // With 26 ticks and a timebase at half the master rate, that is 13.
  if (isUserSet(divisor)) {
    raise(status, {code::rateTooHighForTimebase, kSource, 749}, valueOf(divisor),
          item(report::lowerBound, ceilToU32(ticks * timebase / kMasterTimebase)), reason);
  }
  raise(status, {code::rateTooHighForTimebase, kSource, 763}, valueOf(rate), reason);
}

void tAORefactorTimingExpert::allowRateChanges(Status& status) {
  // Cleared ahead of the early return, so that a strategy from an earlier commit does not outlast
  // a switch to an external or on-demand clock.
  rate.committal = nullptr;
  if (!isClocked || isClockedOnDemand || getExternalClockSource()) return;
  rateChange.allowChanges(rate, caps->output->smallestDivisor, status);
}

void tAORefactorTimingExpert::settleTriggers(Status& status) {
  if (!isClocked) {
    const auto refuse = [&](const tTriggerExpert& trigger, u32 line) {
      if (trigger.type.coerced == value::none) return;
      raise(status, {code::triggerWithOnDemand, kSource, line}, valueOf(trigger.type), valueOf(sampleTimingType));
    };
    refuse(startTrigger, 662);
    return refuse(pauseTrigger, 678);
  }
  const f64 clockRate = getClockRate(status);
  const tStartDelayLimits limits{.sampleClockRate = clockRate ? f64k(clockRate) : f64k(),
                                 .timebaseRate = timebase->getTimebaseRate(status),
                                 .minimum = kLeastStartDelay,
                                 .maximum = kLargestCount,
                                 .obstacle = isClockedOnDemand ? nullptr : getExternalClockSource()};
  getRecord().startDelay = startTrigger.validate(sampleTimingType, limits, Wide(terminal::ao::startTrigger), status);
  // Retriggering repeats a finite generation at its start trigger, so it needs both a trigger and
  // the finite mode.
  if (read(retrigger, status)) {
    const auto refuse = [&](const tAttribute<i32>& a, u32 line) {
      raise(status, {code::retriggerConflict, kSource, line}, conflictItems(a.id, a.coerced),
            conflictItems(retrigger.id, retrigger.coerced));
    };
    if (startTrigger.type.coerced == value::none) refuse(startTrigger.type, 626);
    if (sampleMode.coerced != value::finite) refuse(sampleMode, 635);
  }
  pauseTrigger.validate(sampleTimingType, nullptr, Wide(terminal::ao::pauseTrigger), status);
}

void tAORefactorTimingExpert::fillRecord(bool hasBuffer, Status& status) {
  if (status.isFatal()) return;
  nOSTRA100::tOutputTimingControllerRecord& record = getRecord();
  // With an external clock the divisor keeps its default from the reset in commit.
  if (!usesExternalClock) record.divisor = read(divisor, status);
  record.notFinite = sampleMode.coerced != value::finite;
  record.startOnce = !read(retrigger, status);
  record.stopOnUnderflow = underflowBehavior.coerced != kKeepsOnUnderflow;
  record.externalReferenceClock = referenceClock->isUnroutedExternalSource(status);
  controller.record.timingSourceParameter = read(timingSourceParameter, status);

  syncPulseMode.setValue(usesExternalClock ? value::none : syncPulseMode.desired, status);
  const auto* mode = std::ranges::find(kSyncPulseModes, syncPulseMode.coerced);
  if (mode == std::end(kSyncPulseModes)) raise(status, {code::internalInconsistency, kSource, 975});
  record.sampleClockMode = static_cast<i32>(mode - kSyncPulseModes);

  // Counting takes a finite task with a buffer, and not hardware-timed on demand. Otherwise the
  // three counts become kEndless, and the samples do not end the run.
  if (sampleMode.coerced == value::finite && hasBuffer && !isClockedOnDemand) return countSamples(status);
  record.segment = record.lastSegment = record.segments = kEndless;
}

// Splits the waveform into full segments and a last one, because a segment holds at most
// 4294967295 samples. One sample more gives two segments, the first one full and the last one with
// a single sample.
void tAORefactorTimingExpert::countSamples(Status& status) {
  // The upper bound keeps the size of the waveform in bytes within 64 bits.
  const u64 samples = read(samplesPerChannel, status), most = UINT64_MAX / caps->output->sampleWidth;
  if (samples < kFewestSamples || samples > most) {
    return raise(status, {code::valueOutOfRange, kSource, 893},
                 continuousRangeItems(samplesPerChannel.id, samples, kFewestSamples, most));
  }
  // Subtracting 1 keeps the last segment from being empty: exactly 4294967295 samples give 0 here
  // and one full last segment. The check above has ruled out 0 samples, which would wrap around.
  const u64 before = (samples - 1) / kLargestCount;  // whole segments in front of the last one
  nOSTRA100::tOutputTimingControllerRecord& record = getRecord();
  record.segments = static_cast<u32>(before + 1);
  record.segment = before ? kLargestCount : 0;
  record.lastSegment = static_cast<u32>(samples - before * kLargestCount);
}

void tAORefactorTimingExpert::fillSinglePointRecord(u32 isMapped, nOSTRA100::tOutputHWTSPControllerRecord& record,
                                                    Status& status) {
  // Without a choice by the user, a mapped task polls and an unmapped one waits for the chip. The
  // conflict below therefore concerns a wait mode that the user has set.
  if (!isUserSet(sampleClockWaitMode)) sampleClockWaitMode.setValue(isMapped ? value::poll : value::chipWait, status);
  const i32 mode = read(sampleClockWaitMode, status);
  if (mode == value::chipWait && isMapped) {
    raise(status, {code::waitModeNotAllowed, kSource, 508}, conflictItems(attribute::outputMemoryMapped, isMapped),
          conflictItems(sampleClockWaitMode.id, mode));
  }
  // Lifts the value to at least 10: 3 becomes 10, while 25 stays.
  attribute8941.setValue(std::max(read(attribute8941, status), kLeast8941), status);
  record.waitMode = static_cast<i32>(getWaitModeIndex(mode, {code::selectorOutOfRange, kSource}, status));
  record.word1 = attribute8941.coerced;
  record.word2 = read(attribute8942, status);
}

void tAORefactorTimingExpert::deploy(Status& status) {
  if (isClocked) controller.commit(status);
}

// The controller comes after the triggers and the clock output, so that these are in place when it
// is committed. An operation added here needs its counterpart in the uncommit list.
void tAORefactorTimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tPXIe_QVBaseTimingExpert::addCommitControlOperations(list, status);
  if (isClocked) {
    startTrigger.addCommitControlOperations(list, status);
    pauseTrigger.addCommitControlOperations(list, status);
    clockOutput.addCommitControlOperations(list, status);
    controller.addOperation(list, action::commit, status);
  }
  if (filterLines) filterLines->addCommitControlOperations(list, status);
}
// Runs through the commit list backwards, so that the controller is released before the triggers
// and routes around it.
void tAORefactorTimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (filterLines) filterLines->addUncommitControlOperations(list, status);
  if (isClocked) {
    controller.addOperation(list, action::uncommit, status);
    clockOutput.addUncommitControlOperations(list, status);
    pauseTrigger.addUncommitControlOperations(list, status);
    startTrigger.addUncommitControlOperations(list, status);
  }
  tPXIe_QVBaseTimingExpert::addUncommitControlOperations(list, status);
}
void tAORefactorTimingExpert::addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) {
  controller.addOperation(list, action, status);
}

namespace {
// Puts the triggers through the digital filters of the timing chip, too.
class tTOLK3AORefactorTimingExpert : public tAORefactorTimingExpert {
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                  const nOSTRALP100::tDeviceCaps& deviceCaps, Status& status) override {
    tAORefactorTimingExpert::initialize(owner, std::move(configuration), terminals, device, deviceCaps, status);
    if (!filterLines) return;
    startLine = filterLines->allocateLine(status);
    pauseLine = filterLines->allocateLine(status);
  }
  // The base class calls this from commit once the triggers are settled. The two lines are
  // programmed before the base builds its specification.
  void buildTriggerFilterLineSpecification(Status& status) override {
    programFilterLine(startTrigger, startLine, status);
    programFilterLine(pauseTrigger, pauseLine, status);
    tAORefactorTimingExpert::buildTriggerFilterLineSpecification(status);
  }
  u32 startLine = 0, pauseLine = 0;
};

// A device record names its timing expert by one of these strings; the record of the R838 uses the
// second.
const nQXORB100::tClassImplementation registrations[] = {
    registered<tAORefactorTimingExpert>("nOSTRAX100::tAORefactorTimingExpert"),
    registered<tTOLK3AORefactorTimingExpert>("nOSTRAX100::tTOLK3AORefactorTimingExpert")};
}  // namespace
}  // namespace nOSTRAX100
