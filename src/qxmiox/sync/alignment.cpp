// What the devices of a task must agree on once each of them has settled its own timing.
#include "foundation/reportItems.h"
#include "qxmiox/sync/dsaSyncStrategy.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tDSABaseSyncStrategy";
constexpr f64 kHighestUndividedRate = 10e6;  // Hz

template <class T>
tContinuousRangeFlyweight<T> getBounds(const tAttribute<T>& a, Status& status) {
  // An attribute without a range, or with one of another kind, counts as bounded by zero and the
  // largest T.
  const auto* range = findRange<tContinuousRangeFlyweight<T>>(a, status);
  return range ? *range : tContinuousRangeFlyweight<T>{0, std::numeric_limits<T>::max()};
}

// A count that is negative or needs more than 32 bits sets an error, but the truncated value is
// still returned. The status tells whether it can be used.
u32 toCount(i64 value, Status& status) {
  if (value < 0 || value > 0xFFFFFFFF) status.mergeCode(code::countTooLarge);
  return static_cast<u32>(value);
}
}  // namespace

// The devices count their samples from different moments: those that follow the trigger see it later than its owner.
void tDSABaseSyncStrategy::alignPretriggerSamples(Status& status) {
  collect(devices, attribute::referenceTriggerType, {value::none}, status);  // each must know triggers
  if (status.isFatal() || referenceTrigger.type == value::none) return;
  auto* wanted = castAttribute<tAttribute<u32>>(shadows.getAttribute(attribute::pretriggerSamples, status), status);
  const i64 shift = getTriggerMaster().read<u32>(attribute::pretriggerShift, status);
  // The trigger's owner gets the wish itself, the others the wish plus their offset: 100 wanted
  // with an offset of 5 makes 105. The status test in the loop also covers a shadow attribute that
  // could not be had.
  for (u32 i = 0; i < devices.size() && status.isNotFatal(); ++i) {
    const i64 offset = isTriggerMaster(i) ? 0 : getPretriggerOffset(i, shift, status);
    const i64 count = wanted->desired + offset;
    // Must come before the offer, because offerValue drops the status of a device that refuses.
    checkPretriggerSamples(devices[i], wanted->desired, offset, status);
    if (status.isNotFatal()) offerValue({devices[i]}, wanted->id, static_cast<u32>(count));
  }
  markSettled({attribute::pretriggerSamples}, status);
}

// Checks one device's shifted count twice: against the range of its pretrigger attribute, then
// against the samples that it acquires in total. The errors name limits for what the user entered,
// not for the shifted count.
void tDSABaseSyncStrategy::checkPretriggerSamples(const tSyncDevice& device, i64 wanted, i64 offset,
                                                  Status& status) const {
  auto* before = device.need<u32>(attribute::pretriggerSamples, status);
  auto* all = device.need<u64>(attribute::samplesPerChannel, status);
  if (status.isFatal()) return;
  const i64 count = wanted + offset;
  const auto ofBefore = getBounds(*before, status);
  if (count < ofBefore.low || count > ofBefore.high) {
    // The limits are shifted back by the offset and then narrowed to the device's own. For a range
    // of 2 to 1000, an offset of 5 gives 2 to 995, and one of -5 gives 7 to 1000.
    const u32 low = toCount(std::max<i64>(ofBefore.low, ofBefore.low - offset), status);
    const u32 high = toCount(std::min<i64>(ofBefore.high, ofBefore.high - offset), status);
    return raise(status, {code::valueOutOfRange, places.file, places.pretriggerRange},
                 continuousRangeItems(before->id, static_cast<u32>(wanted), low, high));
  }
  // The count has passed the range check, whose lower bound is unsigned, so it is not negative
  // here and the cast keeps its value.
  const u64 samples = read(*all, status), needed = static_cast<u64>(count);
  if (samples >= needed) return;
  const auto ofAll = getBounds(*all, status);
  const u64 more = referenceTrigger.type == value::digitalEdge ? 2 : 4;  // samples after the trigger
  // Only a positive offset lowers the upper limit in the message. The comparison below keeps the
  // unsigned subtraction from wrapping. The lower limit is the needed count plus the samples after
  // the trigger: 105 with a digital edge gives 107, unless the range itself starts higher.
  const u64 later = offset > 0 ? static_cast<u64>(offset) : 0;
  raise(status, {code::valueOutOfRange, places.file, places.sampleRange},
        continuousRangeItems(all->id, samples, std::max(ofAll.low, needed + more),
                             ofAll.high - (later <= ofAll.high ? later : 0)));
}

void tDSABaseSyncStrategy::refuseRate(f64 ofTask, Status& status) const {
  raise(status, {code::rateNotAccepted, places.file, places.rateNotTaken},
        property(report::relatedAttribute, attribute::sampleClockRate), item(report::rate, ofTask));
}

// Of a module that nobody can give another one. Synthesizers differ by less.
void tDSABaseSyncStrategy::checkOwnRate(const tSyncDevice& device, f64 ofTask, Status& status) const {
  const f64 own = device.read<f64>(attribute::sampleClockRate, status);
  // Comparing the quotient with 1 makes the tolerance relative: at 50 kHz it is 0.0005 Hz.
  if (status.isNotFatal() && !near(own / ofTask, 1, 1e-8)) refuseRate(ofTask, status);
}

// The engines of a single-point task run as fast as the slowest of them can. Those that resample have no such limit.
void tDSABaseSyncStrategy::alignEngineRates(Status& status) {
  // A copy, so that dropping the devices without an engine rate leaves the task's list and its
  // indices alone. After an error no attribute is found, and the list ends up empty.
  tSyncDevices limited = devices;
  std::erase_if(limited, [&](const tSyncDevice& device) { return !device.get(attribute::engineRate, status); });
  // What a strategy forced earlier goes first. Otherwise it would still be in force while the new
  // limits are read.
  for (const tSyncDevice& device : limited) takeBack(device.find<f64>(attribute::engineRate, status), status);
  // A rate that the user set on the first of these devices ends the alignment, and all keep what
  // they have.
  if (limited.empty() || status.isFatal() || isUserSet(*limited[0].find<f64>(attribute::engineRate, status))) return;
  if (limited[0].read<i32>(attribute::sampleMode, status) != value::hardwareTimedSinglePoint) return;
  f64 slowest = std::numeric_limits<f64>::max();
  // With maxima of 100 kHz and 50 kHz, both engines are forced to 50 kHz.
  for (const tSyncDevice& device : limited) {
    slowest = std::min(slowest, device.read<f64>(attribute::maximumEngineRate, status));
  }
  for (const tSyncDevice& device : limited) device.force(attribute::engineRate, slowest, status);
}

// The result has one entry per device in the order of the list, so that callers can use the same
// index for both. A device without the attribute counts as 0.
static std::vector<f64> readEngineDelays(const tSyncDevices& devices, Status& status) {
  std::vector<f64> delays;
  for (const tSyncDevice& device : devices) {
    auto* delay = device.find<f64>(attribute::engineDelay, status);
    delays.push_back(delay ? read(*delay, status) : 0);
  }
  return delays;
}

// Engines that are ready sooner wait for the slowest one, or for the one that the user delays most.
void tDSABaseSyncStrategy::alignStarts(Status& status) {
  const std::vector<f64> delays = readEngineDelays(devices, status);
  // The maximum of an empty list is undefined, so the task must have at least one device.
  const f64 longest = std::ranges::max(delays);
  for (u32 i = 0; i < devices.size(); ++i) {
    auto* waited = devices[i].find<f64>(attribute::additionalEngineDelay, status);
    // Comparing floating-point values exactly works here, as the longest is a copy of one of the
    // entries.
    if (!waited || delays[i] == longest) continue;
    // The difference comes on top of what is already wanted. Beside an engine with a delay of 5
    // ms, one with 3 ms waits 2 ms more.
    waited->setValue(waited->desired + (longest - delays[i]), status);
    prepare(devices[i], status);
  }
}

// All keep the longest delay, which the steps of an engine may have made a little longer, or what the user wants.
void tDSABaseSyncStrategy::alignEngineDelays(Status& status) {
  const f64 longest = std::ranges::max(readEngineDelays(devices, status));
  const auto* wanted = findShadow<f64>(attribute::commonEngineDelay, status);
  // The user can lengthen the common delay but not shorten it below the longest: with 5 ms as the
  // longest, a wish of 8 gives 8 and a wish of 4 gives 5.
  const f64 common = wanted && isUserSet(*wanted) ? std::max(longest, wanted->desired) : longest;
  for (const tSyncDevice& device : devices) device.force(attribute::commonEngineDelay, common, status);
  if (findShadow<f64>(attribute::engineDelay, status)) report<f64>(attribute::engineDelay, longest, status);
  if (wanted) report<f64>(attribute::commonEngineDelay, common, status);
}

void tDSABaseSyncStrategy::shareClockDivisor(bool isOneNeeded, Status& status) {
  const f64 rate = getClockMaster().read<f64>(attribute::sampleClockRate, status);
  const auto* ofMaster = getClockMaster().need<u32>(attribute::engineClockDivisor, status);
  if (status.isFatal()) return;
  // Rounded up, so that the divided rate does not exceed the limit: 25 MHz needs 3, and 8 MHz
  // needs 1. The lower bound of 1 covers a rate of zero.
  const u32 needed = isOneNeeded ? 1 : std::max(1u, saturate(std::ceil(rate / kHighestUndividedRate)));
  // The user's divisor goes before the computed one but has to pass the checks below. A larger one
  // than needed is accepted unless exactly 1 is required.
  const u32 chosen = isUserSet(*ofMaster) ? ofMaster->desired : needed;
  const auto ofUser =
      grouped(property(report::relatedAttribute, attribute::engineClockDivisor), item(report::requestedValue, chosen));
  if (isOneNeeded && chosen != 1) {
    return raise(status, {code::valueOutOfRange, kSource, 576}, ofUser, item(report::neededValue, needed));
  }
  if (chosen < needed) {
    return raise(status, {code::valueOutOfRange, kSource, 615}, ofUser, item(report::requiredValue, needed),
                 property(report::header304, attribute::sampleClockRate), item(report::value, rate));
  }
  for (const tSyncDevice& device : devices) device.force(attribute::engineClockDivisor, chosen, status);
}

void tDSABaseSyncStrategy::resetLowRateMode(Status& status) {
  for (auto* mode : getOfChannels<u32>(attribute::lowRateMode, getChannelNames(status), status)) {
    if (isUserSet(*mode) && mode->desired != mode->defaultValue) mode->resetToDefault(status);
  }
}

// The samples of all channels go through one reader: all are compressed in the same way, and packed or not.
void tDSABaseSyncStrategy::checkChannels(Status& status) {
  const std::vector<Name> names = getChannelNames(status);
  const auto compressions = getOfChannels<i32>(attribute::rawDataCompressionType, names, status);
  for (auto* compression : compressions) {
    // The first channel is the measure for the rest. Without channels the loop does not run, so
    // the first entry is not touched.
    if (read(*compression, status) == compressions[0]->coerced) continue;
    raise(status, {code::compressionDiffers, kSource, 442});
  }
  const auto packings = getOfChannels<u32>(attribute::packedSamples, names, status);
  // A single unpacked channel is enough to turn packing off for all of them.
  const bool areAllPacked = std::ranges::all_of(packings, [&](auto* packing) { return read(*packing, status) != 0; });
  for (auto* packing : packings) {
    if (!areAllPacked) packing->setValue(0, status);  // the wish stays
  }
}
}  // namespace nOSTRAX100
