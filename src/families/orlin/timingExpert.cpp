/*
 * Settles the sample timing of a task and writes it into two settings records, one for the timing
 * engine and one for a helper counter. The rate determines the synthesizer settings, these
 * determine the converter delays, and the delays enter the trigger checks and sample counts.
 * update() computes only the timing, while commit() also routes clocks, validates triggers and
 * commits both records. The control operations are then queued, with undoing in reverse order of
 * its groups.
 */
#include "families/orlin/timingExpert.h"

#include "families/orlin/ranges.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/engineSettings.h"
#include "qxmiox/ai/dsa/referenceClock.h"
#include "qxmiox/ai/transfer/sampleWidth.h"
#include "qxmiox/timing/rounding.h"
#include "registration/componentIdentifiers.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tPXIe_QV_DSATimingExpert";
constexpr f64 kCounterClock = 100e6;  // Hz
// Subtracted from the programmed delay, so a delay shorter than this cannot be made.
constexpr u32 kCounterLatency = 4;    // ticks between the counter's start and its pulse
// 50 microseconds at 100 MHz.
constexpr u32 kPulseTicks = 5000;

static const auto registration = registered<tPXIe_QV_DSATimingExpert>("nOSTRAX100::tPXIe_QV_DSATimingExpert");

void tPXIe_QV_DSATimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                          nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                          const nOSTRALP100::tDeviceCaps& given, Status& status) {
  // A record without this block must not get past the fatal check below, since caps->dsa is read
  // further on.
  if (!given.dsa) status.mergeCode(code::notFound);
  tPXIe_QV_AITimingExpert::initialize(owner, std::move(configuration), terminals, device, given, status);
  if (status.isFatal()) return;
  referenceClock = std::make_unique<tPXIe_QV_DSARefClkSubExpert>(context, caps->timebase, status);
  syncPulseOutput.initializeOutputRoute(context, attribute::syncPulseOutputTerminals, status);
  syncPulseSource.initialize(context, status);

  registerEngineAttributes(map, status);
  map.registerAttributes(status, engineRate, maximumEngineRate, timeShift, attribute4868, counterTaskDelay,
                         canMasterSyncPulse, strategyDelay);
  // The attributes have to be in the map before their ranges are applied, and the common table
  // goes before that of the model.
  initDSATimingAttributeRanges(map, status);
  // Comparing for equality works because the record holds this very constant, not a computed rate.
  const bool isFast = caps->dsa->maximumRate == kR846Rate;
  (isFast ? initR846DSATimingAttributeRanges : initR845DSATimingAttributeRanges)(map, status);
  Wide name;
  terminals.getFullName(Wide(terminal::syncPulse), device, name, status);
  syncPulseTerminal.initializeValues(name, status);

  // The engine's settings are bound on the device side, those of the counter in the host process.
  engineSettings.bind(*owner, eEnvironment::deviceSide, caps->input->timingSupervisor, status);
  engineSettings.record.peer.identifier = {device, componentID::inputTimingController, 0};
  counterTask.bind(*owner, eEnvironment::hostProcess, "nOSTRA100::tCounterTaskSupervisor", status);
  counterTask.record.device = device;
  counterTask.record.counterName = u"_ctr3";
  counterTask.record.pulseTicks = kPulseTicks;
  counterTask.record.sourceTerminal = terminal::ai::sampleClock;
}

void tPXIe_QV_DSATimingExpert::update(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist& channels, Status& status) {
  scanlist = &channels;
  computeTiming(status);
  // Needs the delay for the current rate, hence after computeTiming(). Above 25600 samples a
  // second the filter settles in 39 samples, which makes the shift 41.
  pretriggerShift.setValue(delay.settling + 2, status);
}

// The order matters: the timebase and routes are settled before the timing is computed, the
// low-rate mode and trigger checks use that timing, and the engine record is filled last, just
// before it is committed.
void tPXIe_QV_DSATimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& channels,
                                      Status& status) {
  if (status.isFatal()) return;
  scanlist = &channels;
  comparator.resetValues(status);
  settleTimebase(status);
  referenceClock->commitReferenceClock(status);
  commitTimebaseOutput(status);
  // A single-point task may keep a source that cannot be routed, as getClocksPerSample() counts
  // that as its external clock. For other tasks the commit ends here.
  if (!isHardwareTimedSinglePoint(status) && !clockSource.canRouteCurrentSource(status)) {
    return raise(status, {code::sampleClockNotRoutable, kSource, 617},
                 relatedItems(clockSource.source.id, clockSource.source.desired));
  }
  clockSource.configureRouteWithPolarity(Wide(terminal::ai::sampleClock), {}, status);
  syncPulseSource.configureRoute(Wide(terminal::syncPulse), modifier::asIs, {}, status);
  computeTiming(status);
  settleLowRateMode(status);
  validateTriggersAndSampleCounts(device, status);
  clockOutput->configureOutputRoute(Wide(terminal::ai::sampleClock), modifier::asIs, status);
  syncPulseOutput.configureOutputRoute(Wide(terminal::syncPulse), modifier::asIs, status);
  // The target must be set before the comparator commits the trigger settings on the next line.
  triggerSettings.target = device.getChannelInterfaceRecord(status);
  comparator.commitTriggerSettings(status);
  tPXIe_QV_AITimingExpert::commit(device, channels, status);
  commitCounterTask(status);
  fillTimingEngineSettings(device, status);
  engineSettings.commit(status);
}

// The synthesizer is the timebase: its source is fixed, and its rate follows from that of the samples.
void tPXIe_QV_DSATimingExpert::settleTimebase(Status& status) {
  // Only a value set by the user is refused, so the value that this method sets itself does no
  // harm on the next commit.
  const auto refuse = [&](const tAttributeBase& a, u32 line) {
    if (isUserSet(a)) raise(status, {code::timebaseNotSettable, kSource, line}, property(report::attribute, a.id));
  };
  refuse(timebaseSource, 585);
  refuse(timebaseRate, 600);
  Wide name;
  context.terminals->getFullName(Wide(terminal::ai::sampleClockTimebase), context.device, name, status);
  timebaseSource.setValue(name, status);
}

void tPXIe_QV_DSATimingExpert::settleLowRateMode(Status& status) {
  const auto mode = ofChannels<u32>(attribute::lowRateMode, status);
  const u32 wanted = mode.getValue(status);
  if (status.isFatal()) return;
  // A user's choice must agree with the rate: 1 at 51200 samples a second gives lowRateModeWrong,
  // and 0 at 10000 gives lowRateModeMissing.
  if (isUserSet(*mode.getAttribute(status)) && wanted != clock.isLowRate) {
    const tError error =
        wanted ? tError{code::lowRateModeWrong, kSource, 653} : tError{code::lowRateModeMissing, kSource, 657};
    return raise(status, error, header(report::header304), relatedItems(rate.id, rate.coerced));
  }
  // Without a user's choice the attribute reports the mode that the rate led to.
  mode.setValue(clock.isLowRate, status);
}

void tPXIe_QV_DSATimingExpert::validateTriggersAndSampleCounts(iPXIe_QVBaseDeviceExpertAccessor& device,
                                                               Status& status) {
  // Reset before the early returns, because fillTimingEngineSettings() reads both on every path.
  pretriggerCount = triggerOffset = 0;
  if (isOnDemand(status)) return refuseTriggers({&startTrigger, &referenceTrigger}, status);
  if (status.isFatal()) return;
  constexpr u32 noDelay = 0;
  validateTriggers(
      device,
      {.sampleClockRate = rate.coerced, .timebaseRate = timebaseRate.coerced, .minimum = noDelay, .maximum = noDelay},
      status);
  // Continuous and single-point tasks have no total to check.
  if (status.isFatal() || read(sampleMode, status) != value::finite) return;

  const i32 type = referenceTrigger.type.coerced;
  // The sync pulse code lengthens the offset only when there is a reference trigger.
  if (type != value::none) triggerOffset += getSyncPulseCode(read(syncPulseMode, status));
  // The shift includes the settling samples, so an analog trigger above 25600 samples a second
  // takes 39 more.
  checkSampleCounts({.samples = read(samplesPerChannel, status),
                     .pretrigger = pretriggerCount,
                     .shift = triggerOffset + getSettlingCount(),
                     .hasReferenceTrigger = type != value::none},
                    status,
                    {.pretriggerTooLong = {code::valueOutOfRange, kSource, 913},
                     .outOfRange = {code::valueOutOfRange, kSource, 928}});
}

// Samples from before the filter has settled cannot be compared with a level.
u32 tPXIe_QV_DSATimingExpert::getSettlingCount() const {
  return isAnalogTrigger(referenceTrigger.type.coerced) ? delay.settling : 0;
}

void tPXIe_QV_DSATimingExpert::commitCounterTask(Status& status) {
  if (status.isFatal()) return;
  const f64 samples = read(counterTaskDelay, status);
  // Zero means that no delay is wanted, so a counter task from an earlier commit is removed.
  if (samples == 0) return counterTask.remove(status);
  // 10 samples at 1000 a second last 10 ms, or 1000000 ticks; less the latency, 999996 are
  // programmed.
  const f64 ticks = samples / clock.getRate() * kCounterClock;
  // Keeps the subtraction below from wrapping around. Written as a negation, it also catches a
  // value that is not a number.
  if (!(ticks >= kCounterLatency)) return raise(status, {code::internalInconsistency, kSource});
  counterTask.record.initialDelayTicks = convertDoubleToU32(ticks, status) - kCounterLatency;
  counterTask.commit(status, 1);
}

// Only an external clock of a single-point task can be faster than the samples.
u32 tPXIe_QV_DSATimingExpert::getClocksPerSample(Status& status) {
  const u32 clocks = ofChannels<u32>(attribute::clocksPerSample, status).getValue(status);
  const bool isSinglePoint = isHardwareTimedSinglePoint(status);
  // One clock per sample is valid for any source and mode.
  if (status.isFatal() || clocks == 1) return clocks;
  if (isSinglePoint && !clockSource.canRouteCurrentSource(status)) return clocks;
  // The report names the condition that failed: the clock source for a single-point task,
  // otherwise the sample mode.
  raise(status, {code::divisorNeedsExternalClock, kSource, 1544}, relatedItems(attribute::clocksPerSample, clocks),
        newline, [&](Description& d, Status& s) {
          if (isSinglePoint) return relatedItems(clockSource.source.id, clockSource.source.coerced)(d, s);
          relatedItems(sampleMode.id, sampleMode.coerced)(d, s);
        });
  return 0;
}

void tPXIe_QV_DSATimingExpert::fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) {
  // Read before the record is touched, so a refused value leaves the record as it was.
  const u32 clocksPerSample = getClocksPerSample(status);
  if (status.isFatal()) return;
  nOSTRA100::tDSATimingEngineRecord& record = engineSettings.record.timing;
  const bool isTimed = !isOnDemand(status), isFinite = sampleMode.coerced == value::finite;
  const bool isSinglePoint = isHardwareTimedSinglePoint(status);
  const u32 before = pretriggerCount + triggerOffset;
  const tSampleCounts counts{
      .samples = read(samplesPerChannel, status), .pretrigger = pretriggerCount, .shift = triggerOffset};
  record.postTriggerSamples = isTimed && isFinite ? getPostTriggerSamples(counts, status) : 0;
  record.finite = isFinite;
  // Holds the pretrigger samples together with the offset. The settling samples are kept apart, in
  // record.triggerOffset.
  record.pretriggerSamples = before;
  record.retrigger = read(retrigger, status);
  record.onDemand = !isTimed;
  record.sampleClockMode = getSyncPulseCode(read(syncPulseMode, status));
  record.externalReferenceClock = referenceClock->isUnroutedExternalSource(status);
  record.engine.channelWord = isSinglePoint ? kSinglePointChannelWord : caps->input->channelWord;
  record.engine.singlePoint = isSinglePoint;
  record.engine.packedSamples = isPacked(scanlist);
  record.delay = roundDoubleToU32(commonEngineDelay.coerced * 1e6, status);
  record.triggerOffset = getSettlingCount();
  // The engine reads these by position, here slots 0 to 10, so a value must not be moved or
  // inserted without changing the reader as well.
  std::ranges::copy(
      std::initializer_list<u32>{taskRatio, read(clockDivisor, status), clock.tuningWord, clock.clockDoublings, 2519,
                                 clock.averaging, taskDivider, delay.alignment, delay.filter, delay.fixed, offsetTicks},
      record.oversampling.begin());
  record.oversampling[12] = floorToU32(partialSample);
  record.oversampling[13] = clocksPerSample;
  engineSettings.record.peer.simulated = device.isSimulated();
}

// An analog reference trigger gives its filter line back. In the other cases, also when
// filterLines is null, the line is programmed like that of the start trigger.
void tPXIe_QV_DSATimingExpert::buildTriggerFilterLineSpecification(Status& status) {
  programFilterLine(startTrigger, startFilterLine, status);
  if (filterLines && isAnalogTrigger(read(referenceTrigger.type, status))) {
    filterLines->release(referenceFilterLine, status);  // the converter's data need none
  } else {
    programFilterLine(referenceTrigger, referenceFilterLine, status);
  }
  tPXIe_QV_AITimingExpert::buildTriggerFilterLineSpecification(status);
}

void tPXIe_QV_DSATimingExpert::getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) {
  list.addItem("nOSTRAX100::tDSA_PXIe_QVSyncStrategy", status);
  list.addItem("nOSTRAX100::tResamplingDSASyncStrategy", status);
}

// The base goes first and the engine settings follow the routes, triggers and counter. An
// on-demand task has no triggers or clock output to commit.
void tPXIe_QV_DSATimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tPXIe_QV_AITimingExpert::addCommitControlOperations(list, status);
  if (!isOnDemand(status)) {
    startTrigger.addCommitControlOperations(list, status);
    referenceTrigger.addCommitControlOperations(list, status);
    clockOutput->addCommitControlOperations(list, status);
  }
  syncPulseOutput.addCommitControlOperations(list, status);
  syncPulseSource.addCommitControlOperations(list, status);
  counterTask.addOperation(list, action::commit, status);
  engineSettings.addOperation(list, action::commit, status);
  if (filterLines) filterLines->addCommitControlOperations(list, status);
}
// Undoes the groups of the commit from last to first; within the timed group the order stays the
// same. The on-demand test must give the same answer as at commit, or that group would be left
// committed.
void tPXIe_QV_DSATimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (filterLines) filterLines->addUncommitControlOperations(list, status);
  engineSettings.addOperation(list, action::uncommit, status);
  counterTask.addOperation(list, action::uncommit, status);
  syncPulseSource.addUncommitControlOperations(list, status);
  syncPulseOutput.addUncommitControlOperations(list, status);
  if (!isOnDemand(status)) {
    startTrigger.addUncommitControlOperations(list, status);
    referenceTrigger.addUncommitControlOperations(list, status);
    clockOutput->addUncommitControlOperations(list, status);
  }
  tPXIe_QV_AITimingExpert::addUncommitControlOperations(list, status);
}
// The counter starts before the base's timing operations and stops after them, so it covers their
// whole span.
void tPXIe_QV_DSATimingExpert::addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  counterTask.addOperation(list, action::start, status);
  tPXIe_QV_AITimingExpert::addTimingCommitControlOperations(list, status);
}
void tPXIe_QV_DSATimingExpert::addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) {
  tPXIe_QV_AITimingExpert::addTimingStopControlOperations(list, status);
  counterTask.addOperation(list, action::stop, status);
}
void tPXIe_QV_DSATimingExpert::addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) {
  engineSettings.addOperation(list, action, status);
}
}  // namespace nOSTRAX100
