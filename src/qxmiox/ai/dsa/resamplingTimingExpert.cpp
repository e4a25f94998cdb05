/*
 * Derives the clock, resampling ratio and delays of a resampling timing engine from the requested
 * rate, and writes them into the engine's settings. Both update and commit bind the scanlist,
 * compute the timing and then validate the triggers, in that order, because each step reads what
 * the one before has stored. The clock comes first in computeTiming: decimation, ratio and filter
 * delay all build on the coerced rate. Derived classes extend the steps by overriding
 * validateTriggers and fillTimingEngineSettings, both of which commit calls before it sends the
 * record.
 */
#include "qxmiox/ai/dsa/resamplingTimingExpert.h"

#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/engineSettings.h"
#include "qxmiox/ai/dsa/referenceClock.h"
#include "qxmiox/timing/engineTerminals.h"
#include "registration/dsaTimebase.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSABaseTimingExpert";

static void refuseUserValue(const tAttributeBase& a, Status& status) {
  // For attributes that this expert computes itself: a value from the user would contradict the
  // computed one, so it is an error and not silently replaced.
  if (isUserSet(a)) raise(status, {code::timebaseNotSettable, kSource}, property(report::attribute, a.id));
}

static const auto registration =
    registered<tResamplingDSABaseTimingExpert>("nOSTRAX100::tResamplingDSABaseTimingExpert");

std::span<const i32> tResamplingDSABaseTimingExpert::getAttributeOrder(Status& status) {
  // A derived class has to give its own order. With this one, initialize ends in an error.
  raise(status, {code::notSupported, kSource});
  return {};
}

void tResamplingDSABaseTimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                                nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                                const nOSTRALP100::tDeviceCaps& given, Status& status) {
  if (!given.dsa) status.mergeCode(code::notFound);
  const std::span<const i32> order = getAttributeOrder(status);
  tTimingExpert::initialize(owner, configuration, terminals, device, given, order, terminal::anyEngine::sampleClock,
                            status);
  if (status.isFatal()) return;
  comparator.initialize(context, *caps, &triggerSettings, status);
  startTrigger.initialize(context, Wide(terminal::anyEngine::startTrigger), status);
  sampleClockOutput.initializeOutputRoute(context, attribute::sampleClockOutputTerminals, status);
  syncPulseOutput.initializeOutputRoute(context, attribute::syncPulseOutputTerminals, status);
  syncPulseSource.initialize(context, status);
  referenceClock = std::make_unique<tPXIe_QV_DSARefClkSubExpert>(context, caps->timebase, status);

  registerTaskAttributes(status);
  registerEngineAttributes(map, status);
  map.registerAttributes(status, attribute6251, attribute9556, timingEngine, attribute12067, useUserTuningWord,
                         userTuningWord, userClockDivisor);
  if (caps->firmware.vcxo) map.registerAttribute(vcxoDacCode, status);
  // The user's tuning word and divisor stay without effect while this switch is 0. Their defaults
  // are not zero, so setting the switch alone still passes the check in updateTiming.
  useUserTuningWord.initializeValues(0, status);
  userTuningWord.initializeValues(16777216, status);
  userClockDivisor.initializeValues(3, status);
  Wide name;
  terminals.getFullName(Wide(terminal::syncPulse), device, name, status);
  syncPulseTerminal.initializeValues(name, status);

  deferredRouting.bind(*owner, eEnvironment::hostProcess, "nOSTRA100::tUnknownTimingEngineDeferredRoutingSupervisor",
                       status);
  // The ID is read here and again for engineTerminals, so a derived class must bind engineSettings
  // before it calls this method.
  deferredRouting.record.timingEngineID = engineSettings.getID();
  deferredRouting.record.productID = caps->productID;
  engineTerminals = std::make_unique<tUnknownTimingEngineDeferredRoutingRetrievalStrategy>(
      *owner, engineSettings.getID(), terminals, device, *caps);
}

void tResamplingDSABaseTimingExpert::bindScanlist(iPXIe_QVScanlist& channels, Status& status) {
  scanlist = &channels;
  // The first channel decides the direction for the whole scanlist, and with it the base rate, the
  // timebase terminal and the direction of the filter chain. The scanlist must therefore have a
  // channel.
  isOutput = readChannel<i32>(0, attribute::channelType, status) == value::analogOutput;
  // One delay for each channel, found by its index in the scanlist. The size has to be right
  // before computeTiming, and getChannelDelay checks against it.
  channelDelays.resize(channels.getNumberOfChannels());
}

void tResamplingDSABaseTimingExpert::updateTiming(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) {
  const nOSTRALP100::tBaseRate base = getBase();
  // A tuning word of zero would make the base rate zero, and a divisor of zero would divide by it.
  // Both are caught before a rate is computed from them.
  if (!base.tuningWord || !base.divisor) {  // the user's clock stands still
    return raise(status, {code::internalInconsistency, kSource}, attributeItems(userTuningWord.id, base.tuningWord),
                 attributeItems(userClockDivisor.id, userClockDivisor.coerced));
  }
  const f64 requested = getRequestedSampleRate(status);
  // The filter lengths belong to the device expert, so the device itself must implement the
  // interface.
  auto* taps = dynamic_cast<iFIRFilterTapSpecifier*>(&device);
  if (!taps) status.mergeCode(code::wrongClass);
  if (status.isNotFatal()) computeTiming(requested, *taps, status);
}

void tResamplingDSABaseTimingExpert::update(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& channels,
                                            Status& status) {
  if (status.isFatal()) return;
  bindScanlist(channels, status);
  updateTiming(device, status);
  // Routes left from an earlier update are dropped before new ones can be collected.
  deferredRouting.record.clearRouteSpecifiers(status);
  comparator.resetValues(status);
  // Comes before the triggers, whose terminal names contain the engine's number.
  settleTimingEngine(status);
  validateTriggers(device, status);
}

// The names of the engine's terminals have its number. That of the user or of a synchronization strategy is known now;
// otherwise the runtime chooses, and tells while it runs.
void tResamplingDSABaseTimingExpert::settleTimingEngine(Status& status) {
  const bool isKnown = getEngine() != kAnyEngine;
  // With a known engine the names are filled in at once and no retrieval is left. With an open
  // one, the attributes keep the strategy that asks for them later.
  timingEngine.retrieval = isKnown ? nullptr : engineTerminals.get();
  for (const i32 id : {attribute::sampleClockTerminal, attribute::startTriggerTerminal, attribute::syncPulseTerminal,
                       attribute::referenceTriggerTerminal}) {
    auto* name = dynamic_cast<tAttributeBase*>(map.getAttribute(id, status));
    // Not each task has all four attributes; for instance, a module without a reference trigger
    // may lack its terminal.
    if (!name) continue;
    name->retrieval = timingEngine.retrieval;
    if (isKnown) engineTerminals->fill(*name, getEngine(), status);
  }
}

void tResamplingDSABaseTimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& channels,
                                            Status& status) {
  if (status.isFatal()) return;
  bindScanlist(channels, status);
  channels.getChannelNumbers(engineSettings.record.timing.engine.channels, status);
  validateSampleClockSource(status);
  // The timebase follows from the sample rate, and its source is the device's own terminal, so
  // neither can be taken from the user.
  refuseUserValue(timebaseRate, status);
  refuseUserValue(timebaseSource, status);
  Wide name;
  const auto timebase = isOutput ? terminal::ao::sampleClockTimebase : terminal::ai::sampleClockTimebase;
  context.terminals->getFullName(Wide(timebase), context.device, name, status);
  timebaseSource.setValue(name, status);

  referenceClock->commitReferenceClock(status);
  commitTimebaseOutput(status);
  syncPulseSource.configureRoute(Wide(getSyncPulseTerminal(getEngine(), *caps, status)), modifier::asIs, {}, status);
  // Computed again and not taken from update, so that the record matches the attributes as they
  // are at commit.
  updateTiming(device, status);
  comparator.resetValues(status);
  validateTriggers(device, status);
  sampleClockOutput.configureOutputRoute(Wide(terminal::anyEngine::sampleClock), modifier::asIs, status);
  syncPulseOutput.configureOutputRoute(Wide(terminal::anyEngine::syncPulse), modifier::asIs, status);

  triggerSettings.target = device.getChannelInterfaceRecord(status);
  // Needs the latency that validateTriggers has just stored, and must be set before the comparator
  // commits its settings.
  if (triggerSettings.target) triggerSettings.target->sampleOffset = triggerLatency;
  comparator.commitTriggerSettings(status);
  fillTimingEngineSettings(device, status);
  if (status.isFatal()) return;
  // Deferred routes go out ahead of the engine's settings, in the same order as in
  // addCommitControlOperations. Without routes there is nothing to send.
  if (!deferredRouting.record.routes.empty()) deferredRouting.commit(status, 1);
  engineSettings.commit(status, 1);
}

void tResamplingDSABaseTimingExpert::validateSampleClockSource(Status& status) {
  if (status.isFatal() || clockSource.canRouteCurrentSource(status)) return;
  raise(status, {code::sampleClockNotRoutable, kSource}, property(report::relatedAttribute, clockSource.source.id),
        item(report::value, Wide(clockSource.source.desired)));
}

void tResamplingDSABaseTimingExpert::validateTriggers(iPXIe_QVBaseDeviceExpertAccessor&, Status& status) {
  // An on-demand task has no sample clock for a trigger to start, so nothing is checked.
  if (status.isFatal() || isOnDemand(status)) return;
  startTrigger.validate(
      sampleTimingType,
      {.sampleClockRate = rate.coerced, .timebaseRate = timebaseRate.coerced, .minimum = 0, .maximum = kMostSamples},
      Wide(getStartTriggerTerminal(getEngine(), *caps, status)), status);
  checkRetrigger(startTrigger.type, sampleMode, retrigger, status);
}

void tResamplingDSABaseTimingExpert::fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device,
                                                              Status& status) {
  if (status.isFatal()) return;
  nOSTRA100::tDSATimingEngineRecord& record = engineSettings.record.timing;
  const bool isTimed = !isOnDemand(status), isFinite = read(sampleMode, status) == value::finite;
  const tSampleCounts counts{.samples = read(samplesPerChannel, status), .pretrigger = pretriggerCount};
  // Zero unless the task is both timed and finite. The pretrigger samples are part of
  // samplesPerChannel and are handed over with it to find the remainder.
  record.postTriggerSamples = isTimed && isFinite ? getPostTriggerSamples(counts, status) : 0;
  record.finite = record.engine.finite = isFinite;
  record.engine.channelMask = getEngineMask(*scanlist, status);
  record.singlePoint = isHardwareTimedSinglePoint(status);
  record.pretriggerSamples = pretriggerCount;
  record.retrigger = read(retrigger, status);
  record.onDemand = !isTimed;
  record.sampleClockMode = getSyncPulseCode(read(syncPulseMode, status));
  record.externalReferenceClock = referenceClock->isUnroutedExternalSource(status);
  record.delay = roundDoubleToU32(commonEngineDelay.coerced * 1e6, status);
  // At 50 kHz the period is 20 us, so half of it is 1000 ticks of 10 ns, and 999 is written below.
  const u32 halfPeriod = saturate(nOSTRALP100::kMasterTimebase / rate.coerced * 0.5);  // of the sample clock, 10 ns
  // The order is that of the record's entries 0 to 5. Oversampling and half period are stored less
  // one, so an oversampling of 256 is written as 255.
  std::ranges::copy(std::initializer_list<u32>{clock.tuningWord, clock.tuningWordLow, clock.oversampling - 1,
                                               halfPeriod - 1, read(clockDivisor, status), delayTicks},
                    record.resampling.begin());
  // Read only where initialize has registered the attribute, which depends on the same capability.
  if (caps->firmware.vcxo) record.resampling[8] = read(vcxoDacCode, status);
  engineSettings.record.peer.simulated = device.isSimulated();
}

void tResamplingDSABaseTimingExpert::fillResamplerSettings(nOSTRA100::tChannelGroupEntry& entry, Status& status) {
  if (status.isFatal()) return;
  entry.ratio = ratio.whole;
  entry.splitFraction = kRatioBits > 32;
  // The 64-bit numbers travel as two words each. A numerator of 0x100000005 becomes 5 in the low
  // word and 1 in the high word.
  entry.numeratorLow = static_cast<u32>(ratio.numerator);
  entry.numeratorHigh = static_cast<u32>(ratio.numerator >> 32);
  entry.denominatorLow = static_cast<u32>(ratio.denominator);
  entry.denominatorHigh = static_cast<u32>(ratio.denominator >> 32);
  entry.decimation = decimation.factor;
  entry.highRate = resamplerMode;
  entry.lowRate = isLowRateMode(status);
}

nOSTRA100::tChannelGroupMember tResamplingDSABaseTimingExpert::getChannelDelay(u32 position,
                                                                               iPXIe_QVChannelExpertAccessor& channel,
                                                                               Status& status) {
  const u32 index = channel.getIndexInScanlist(status);
  // A channel outside the bound scanlist has no delay, and the check keeps its index from reading
  // past the end of the vector.
  if (index >= channelDelays.size()) status.mergeCode(code::notFound);
  if (status.isFatal()) return {};
  // Splits the delay into whole samples and a 32-bit fraction. For 12.25 the whole part is 12 and
  // the fraction about 1073741824, a quarter of the full range. The factor is the largest 32-bit
  // number, so a fraction just below 1 still fits.
  const f64 delay = channelDelays[index], whole = std::floor(delay);
  return {position, convertDoubleToU32(whole, status), convertDoubleToU32((delay - whole) * 4294967295.0, status)};
}

// Only some families let their users take the resampler out.
bool tResamplingDSABaseTimingExpert::isResamplerBypassed(Status& status) const {
  // The first channel answers for the engine. A null attribute means that the family has no such
  // choice, which counts as not bypassed.
  iAttribute* bypass = scanlist->getChannelAttribute(0, attribute::bypassResampler, status);
  return bypass && readAttribute<u32>(bypass, status);
}

nOSTRALP100::tBaseRate tResamplingDSABaseTimingExpert::getBase() const {
  nOSTRALP100::tBaseRate base = isOutput ? caps->dsa->output : caps->dsa->input;
  // The capabilities are copied, so the user's values replace the tuning word and divisor in the
  // copy alone. The fixed delay remains that of the module.
  if (!useUserTuningWord.coerced) return base;
  base.tuningWord = userTuningWord.coerced;
  base.divisor = saturate(userClockDivisor.coerced);
  return base;
}
f64 tResamplingDSABaseTimingExpert::getBaseRate() const {
  // The tuning word gives the frequency before the divisor. A word worth 12.8 MHz with a divisor
  // of 256 makes a base rate of 50 kHz. The user's divisor is taken here as coerced, without the
  // saturation that getBase applies.
  const nOSTRALP100::tBaseRate base = getBase();
  return base.tuningWord / dsaTimebase::wordsPerHertz /
         (useUserTuningWord.coerced ? userClockDivisor.coerced : base.divisor);
}

f64 tResamplingDSABaseTimingExpert::getRequestedSampleRate(Status& status) {
  const f64 highest = caps->dsa->maximumRate, lowest = caps->dsa->minimumRate;
  // Without a sample clock the requested rate has no meaning, so the engine runs at its highest.
  if (isOnDemand(status)) return highest;
  // With the resampler out of the way samples leave at the base rate, whatever rate was asked for.
  if (isResamplerBypassed(status)) return getBaseRate();
  // Tolerates rounding errors of the caller at both ends and then clamps them away: with a highest
  // rate of 102400, 102400.00005 becomes 102400. A NaN fails the comparisons and is reported as
  // out of range.
  if (rate.desired <= highest + 1e-4 && rate.desired > lowest - 1e-4) return std::clamp(rate.desired, lowest, highest);
  raise(status, {code::valueOutOfRange, kSource}, continuousRangeItems(rate.id, rate.desired, lowest, highest));
  return 0;
}

void tResamplingDSABaseTimingExpert::computeTiming(f64 requestedRate, iFIRFilterTapSpecifier& taps, Status& status) {
  // The clock can only be tuned in steps, so the rate it reaches is stored as the coerced value.
  // The steps below use that one and not the request.
  clock = computeTuningWord(requestedRate, status);
  if (status.isFatal()) return;
  timebaseRate.setValue(clock.getFrequency(), status);
  divisor.setValue(clock.oversampling, status);
  rate.setValue(clock.getRate(), status);

  const f64 baseRate = getBaseRate();
  resamplerMode = getResamplerMode(status);
  decimation = computeDecimation(baseRate);
  // A bypassed resampler gets the default ratio. Otherwise the ratio depends on the decimation
  // found just above, so the two lines cannot change places.
  ratio = isResamplerBypassed(status) ? tResamplingRatio{} : computeResamplingRatio(getBase(), status);
  // From here on the delays build on each other: first that of the filters, then those of the
  // channels, then the one common to the engine. The requested delays are checked once these are
  // known.
  computeFilterDelay(baseRate, taps, status);
  computeChannelDelays(baseRate, status);
  spreadChannelDelays();
  computeEngineDelay(baseRate, kEngineLatency, status);
  checkRequestedDelays(baseRate, status);
  checkChannelDelays(baseRate, status);
  reportEngineDelay(status);
}

tDecimation tResamplingDSABaseTimingExpert::computeDecimation(f64 baseRate) const {
  // The qualified name is needed, since the member function hides the free one of the same name.
  return nOSTRAX100::computeDecimation(rate.coerced, baseRate, isOutput);
}
tResamplingRatio tResamplingDSABaseTimingExpert::computeResamplingRatio(const nOSTRALP100::tBaseRate& base,
                                                                        Status& status) const {
  return nOSTRAX100::computeResamplingRatio(base.tuningWord, base.divisor, clock, decimation, isOutput, status);
}
void tResamplingDSABaseTimingExpert::computeFilterDelay(f64 baseRate, iFIRFilterTapSpecifier& taps, Status& status) {
  // Reset first, so that a hardware-timed single point task leaves with no filter delay and not
  // with that of an earlier computation.
  filterDelay = {};
  if (isHardwareTimedSinglePoint(status)) return;
  const tFilterChain chain{rate.coerced, baseRate, decimation, ratio, isOutput};
  filterDelay = nOSTRAX100::computeFilterDelay(chain, getBase().fixedDelay, taps, status);
}

void tResamplingDSABaseTimingExpert::getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) {
  list.addItem("nOSTRAX100::tResamplingDSASyncStrategy", status);
}

void tResamplingDSABaseTimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tPXIe_QVBaseTimingExpert::addCommitControlOperations(list, status);
  // On demand there is neither a start trigger nor a sample clock to export, while the sync pulse
  // is still routed.
  if (!isOnDemand(status)) {
    startTrigger.addCommitControlOperations(list, status);
    sampleClockOutput.addCommitControlOperations(list, status);
  }
  syncPulseOutput.addCommitControlOperations(list, status);
  syncPulseSource.addCommitControlOperations(list, status);
  deferredRouting.addOperation(list, action::commit, status);
  // The engine's settings are committed last, when the routes they rely on are in place.
  engineSettings.addOperation(list, action::commit, status);
}
void tResamplingDSABaseTimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  // The exact reverse of the commit: the engine is released first, and the base's operations come
  // last. A new operation has to be added to both methods at mirrored places, under the same
  // condition.
  engineSettings.addOperation(list, action::uncommit, status);
  deferredRouting.addOperation(list, action::uncommit, status);
  syncPulseSource.addUncommitControlOperations(list, status);
  syncPulseOutput.addUncommitControlOperations(list, status);
  if (!isOnDemand(status)) {
    sampleClockOutput.addUncommitControlOperations(list, status);
    startTrigger.addUncommitControlOperations(list, status);
  }
  tPXIe_QVBaseTimingExpert::addUncommitControlOperations(list, status);
}
void tResamplingDSABaseTimingExpert::addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) {
  engineSettings.addOperation(list, action, status);
}
}  // namespace nOSTRAX100
