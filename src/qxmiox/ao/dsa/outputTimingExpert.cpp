#include "qxmiox/ao/dsa/outputTimingExpert.h"

#include <cfloat>
#include <cmath>

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ao/attributeOrder.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSABaseAOTimingExpert";
constexpr f64 kBypassDelay = 15;              // base periods, without the resampler
constexpr f64 kEngineLatencyTime = 18e-8;     // seconds
constexpr u32 kPipelineReserve = 6;           // samples that the engine keeps for itself
constexpr f64 kDrainingSteps = 2 * 100000.0;  // a second; for so long the last samples of a waveform need the engine
constexpr u32 kMostDrainingSteps = 0x3FFFF;

static const auto registration =
    registeredAbstract<tResamplingDSABaseAOTimingExpert>("nOSTRAX100::tResamplingDSABaseAOTimingExpert");

std::span<const i32> tResamplingDSABaseAOTimingExpert::getAttributeOrder(Status&) { return kOutputTimingAttributes; }

void tResamplingDSABaseAOTimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                                  const nOSTRALP100::tDeviceCaps& given, Status& status) {
  if (!given.output) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  engineSettings.bind(*owner, eEnvironment::deviceSide, given.output->engineSupervisor, status);
  tResamplingDSABaseTimingExpert::initialize(owner, std::move(configuration), terminals, device, given, status);
  map.registerAttribute(attribute12540, status);
}

void tResamplingDSABaseAOTimingExpert::computeTiming(f64 rate, iFIRFilterTapSpecifier& device, Status& status) {
  requestedRate = rate;
  delays = dynamic_cast<iAOChannelDelayProvider*>(&device);
  if (!delays) status.mergeCode(code::wrongClass);
  tResamplingDSABaseTimingExpert::computeTiming(rate, device, status);
}

void tResamplingDSABaseAOTimingExpert::computeChannelDelays(f64 baseRate, Status& status) {
  isBypassed = isResamplerBypassed(status);
  if (isBypassed) return delayWithoutResampler(baseRate, status);

  const f64 least = caps->output->minimumDelay / requestedRate, fixed = caps->dsa->output.fixedDelay;
  const f64 passed = filterDelay.seconds + least + getFixedAnalogDelay() + fixed;
  const u32 samples = getUpdateRateDelay(requestedRate, read(useUserTuningWord, status), status);
  const f64 whole = samples / requestedRate, extra = whole - passed;
  if (status.isNotFatal() && extra < 0) raise(status, {code::internalInconsistency, kSource, 302});
  if (status.isFatal()) return;
  filterDelay.seconds = whole;

  const f64 additional = read(additionalEngineDelay, status);
  minimumChannelDelay = DBL_MAX;
  longestRequestedDelay = -DBL_MAX;
  for (u32 i = 0; i < channelDelays.size() && status.isNotFatal(); ++i) {
    const f64 unit = isDelayInPeriods(i, status) ? requestedRate : 1;
    if (auto* reported = findReportedDelay(i, status)) reported->setValue(whole * unit, status);
    const f64 requested = getRequestedDelay(i, status);
    const f64 total = (requested + least + extra + fixed - getCalibratedDelay(i, status)) * baseRate;
    minimumChannelDelay = std::min(minimumChannelDelay, total);
    longestRequestedDelay = std::max(longestRequestedDelay, requested);
    channelDelays[i] = baseRate * additional + total;
  }
}

// The converter takes the samples as they come, at a fixed distance.
void tResamplingDSABaseAOTimingExpert::delayWithoutResampler(f64 baseRate, Status& status) {
  const auto refuse = [&](i32 id, f64 delay, u32 line) {
    if (delay != 0) raise(status, {code::delayWithoutResampler, kSource, line}, attributeItems(id, delay));
  };
  refuse(additionalEngineDelay.id, read(additionalEngineDelay, status), 251);
  for (u32 i = 0; i < channelDelays.size() && status.isNotFatal(); ++i) {
    refuse(attribute::outputExtraDelay, readChannel<f64>(i, attribute::outputExtraDelay, status), 263);
    addChannelNameToStatus(i, status);
  }
  if (status.isFatal()) return;
  longestRequestedDelay = 0;
  filterDelay.seconds += kBypassDelay / baseRate;
  minimumChannelDelay = kBypassDelay + baseRate * kEngineLatencyTime;
  std::ranges::fill(channelDelays, minimumChannelDelay);
}

tAttribute<f64>* tResamplingDSABaseAOTimingExpert::findReportedDelay(u32 channel, Status& status) const {
  return castAttribute<tAttribute<f64>>(scanlist->getChannelAttribute(channel, attribute::outputDelay, status), status);
}

f64 tResamplingDSABaseAOTimingExpert::getCalibratedDelay(u32 index, Status& status) const {
  std::vector<u32> numbers;
  scanlist->getChannelNumbers(numbers, status);
  const i32 terminals = readChannel<i32>(index, attribute::outputTerminalConfiguration, status);
  const f64 high = readChannel<f64>(index, attribute::dacRangeHigh, status);
  if (status.isFatal()) return 0;
  for (const nOSTRALP100::tRange& range : caps->output->ranges) {
    if (std::abs(range.interval.high.toDouble() - high) > 1e-7) continue;
    return delays->getChannelDelay(numbers[index], terminals, range.code);
  }
  raise(status, {code::selectorOutOfRange, kSource, 478});
  return 0;
}

tDelayBounds tResamplingDSABaseAOTimingExpert::getChannelDelayBounds(u32, f64 baseRate) const {
  constexpr f64 tolerance = 1e-6;  // base periods
  if (isBypassed) return {(kBypassDelay - tolerance) / baseRate, (kBypassDelay + tolerance) / baseRate};
  const nOSTRALP100::tAOCaps& output = *caps->output;
  return {output.minimumDelay / requestedRate, (output.maximumDelay - kPipelineReserve) / requestedRate};
}

void tResamplingDSABaseAOTimingExpert::fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device,
                                                                Status& status) {
  if (status.isFatal()) return;
  nOSTRA100::tDSATimingEngineRecord& record = engineSettings.record.timing;
  engineSettings.record.peer.identifier = {context.device, componentID::outputTiming, getEngineIndex()};
  record.engine.mode = 1;
  record.resampling[7] = 1;
  record.engine.onlyOnboardMemory = readChannel<u32>(0, attribute::useOnlyOnboardMemory, status);
  const u64 size = readAttribute<u64>(device.getAttribute(attribute::outputBufferSize, status), status);
  record.engine.count = record.engine.onlyOnboardMemory ? size : 0;
  tResamplingDSABaseTimingExpert::fillTimingEngineSettings(device, status);
}

void tResamplingDSABaseAOTimingExpert::fillDelayWords(nOSTRA100::tChannelConfigHeader& header, Status& status) {
  const bool isFinite = read(sampleMode, status) == value::finite;
  const f64 steps = std::max(0.0, std::ceil(kDrainingSteps * (longestRequestedDelay + filterDelay.seconds))) + 1;
  if (isFinite && !(steps <= kMostDrainingSteps)) raise(status, {code::internalInconsistency, kSource, 168});
  if (status.isFatal()) return;
  header.delayMode = 1;
  header.delayCount = isFinite ? static_cast<u32>(steps) : 0;
}
}  // namespace nOSTRAX100
