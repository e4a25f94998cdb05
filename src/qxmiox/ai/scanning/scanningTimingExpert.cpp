/*
 * Chooses the conversion speed for a scan and derives from it the delay of the scan and the
 * highest sample rate. setConverters must come first, as it finds how many channels share the
 * fullest converter. The commit of the base class then reaches commitClock, which settles the
 * sample rate, lets findSpeed pick an entry from the ticks left for each channel, and ends in
 * settleScan. Back in commit, the rate is compared with what this speed can reach.
 */
#include "qxmiox/ai/scanning/scanningTimingExpert.h"

#include "foundation/reportItems.h"
#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
namespace {
using nOSTRALP100::tADCMode, nOSTRALP100::kMasterTimebase;

constexpr f64 kHighestRate = 100;          // samples a second
constexpr f64 kClockError = 2 * 5e-5;      // between the clocks of converters and scan
constexpr u32 kOverhead = 59, kStart = 5;  // ticks of each conversion and of each scan

template <class T>
using tOfChannels = tPXIe_QVScanlistAttributeAccessor<T>;
}  // namespace

std::vector<u32> countChannels(std::span<const u32> converters, u32 converterCount, Status& status) {
  std::vector<u32> counts(converterCount);
  for (const u32 converter : converters) {
    // A converter beyond the count must stop the loop before it is used as an index.
    if (converter >= converterCount) raise(status, {code::internalInconsistency});
    if (status.isFatal()) break;
    ++counts[converter];
  }
  return counts;
}

void tScanningTimingExpert::setConverters(std::span<const u32> ofChannels, Status& status) {
  const std::vector<u32> counts = countChannels(ofChannels, caps->input->converterCount, status);
  // At least 1 even without channels, because chooseSpeed divides by it.
  shared = std::max(1u, *std::ranges::max_element(counts));
}

void tScanningTimingExpert::commitClock(Status& status) {
  const f64 wanted = getWantedRate().value_or(kHighestRate);
  // Written as a negation so that a rate that is not a number fails too. The second part keeps the
  // period within 32 bits, which at 100 MHz refuses rates below about 0.0233 samples a second,
  // zero included.
  if (!(wanted <= kHighestRate && kMasterTimebase / wanted <= 0xFFFFFFFF)) {
    return raise(status, {code::internalInconsistency}, attributeItems(rate.id, wanted));
  }
  // The speed depends on the coerced rate, so the base class has to settle the clock first.
  tPXIe_QV_AISampleLevelTimingExpert::commitClock(status);
  if (status.isNotFatal()) chooseSpeed(status);
}

void tScanningTimingExpert::chooseSpeed(Status& status) {
  const f64 possible = std::min(rate.coerced, kHighestRate);  // by a divisor of the user it may be too high: told later
  // At 10 samples a second a period has 10000000 ticks. If the fullest converter has four
  // channels, findSpeed gets 2500000 for each.
  const u32 ticks = saturate(kMasterTimebase / possible);
  const tADCMode* found = findSpeed(ticks / shared, status);
  if (!found) return;
  speed = *found;
  number = caps->input->getEntryNumber(found, status);
  tOfChannels<u32>(scanlist, attribute::converterEntry, status).setValue(number, status);
  settleScan(status);
}

// The ticks are those that a scan leaves for each channel. What the user asked for counts: the values in force are
// those of the last choice.
const tADCMode* tScanningTimingExpert::findSpeed(u32 ticks, Status& status) {
  const tOfChannels<i32> modes(scanlist, attribute::converterMode, status);
  const auto* wantedMode = modes.getAttribute(status);
  const auto* wantedEntry = tOfChannels<u32>(scanlist, attribute::converterEntry, status).getAttribute(status);
  if (!wantedMode || !wantedEntry) status.mergeCode(code::internalInconsistency);
  if (status.isFatal()) return nullptr;

  const auto& input = *caps->input;
  const tADCMode *slowest = input.findLargestEntry(status), *fastest = input.findSmallestEntry(status);
  // Kept for reportRate, which names the mode. An automatic mode is replaced below by what was
  // found.
  mode = wantedMode->desired;
  switch (mode) {
    case value::longestConversion:
      return slowest;
    case value::shortestConversion:
      return fastest;
    case value::custom:
      return input.getEntryByNumber(wantedEntry->desired, status);
    case value::automatic: {
      const tADCMode* found = isOnDemand(status) ? slowest : input.findEntryAtOrBelow(ticks, status);
      // Writes the choice back in terms a user could have set. An entry between the two ends
      // becomes custom, and chooseSpeed then stores its number in converterEntry.
      mode = found == slowest ? value::longestConversion : found == fastest ? value::shortestConversion : value::custom;
      modes.setValue(mode, status);
      return found;
    }
    default:
      raise(status, {code::internalInconsistency}, attributeItems(wantedMode->id, mode));
      return nullptr;
  }
}

// The scan begins so late that the last sample of each converter is ready, and so early that the next one is not.
void tScanningTimingExpert::settleScan(Status& status) {
  const f64 settled = speed.settlingTicks + kOverhead, conversion = speed.conversionTicks;
  const f64 scan = conversion * shared;
  // Halfway between the two limits. With two channels, 1000000 conversion ticks and 800000
  // settling ticks, the middle is 1800054, between an earliest of about 1600273 and a latest of
  // 1999795. The limits are narrowed by the clock error, since scan and converters run on
  // different clocks.
  const u32 middle = saturate((conversion + settled) * 0.5 * shared - kStart);
  const f64 earliest = settled * (1 + kClockError) * shared - kStart, latest = scan * (1 - kClockError) - kStart;
  if (!(earliest < middle && middle < latest)) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return;
  converterRate = kMasterTimebase / scan;
  scanDelay = std::max(middle, saturate(caps->input->minimumPeriod * (1 - kClockError)));
}

void tScanningTimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& channels,
                                   Status& status) {
  tPXIe_QV_AISampleLevelTimingExpert::commit(device, channels, status);
  // Needs the commit of the base class before it, which sets both converterRate and maximumRate.
  highestRate = std::min(converterRate, read(maximumRate, status));
  const auto* wanted = tOfChannels<i32>(&channels, attribute::converterMode, status).getAttribute(status);
  if (status.isFatal()) return;
  // A speed the user chose lowers the maximum that is shown. Otherwise the attribute keeps the
  // limit found by the base class.
  if (wanted && isUserSet(*wanted)) maximumRate.setValue(highestRate, status);
  if (!isOnDemand(status) && read(rate, status) > highestRate) reportRate(status);
}

void tScanningTimingExpert::reportRate(Status& status) {
  const auto addEntry = [&](Description& description, Status& own) {
    if (mode == value::custom) relatedItems(attribute::converterEntry, number)(description, own);
  };
  const auto* timebaseRate = castAttribute<tAttribute<f64>>(map.getAttribute(attribute::timebaseRate, status), status);
  if (status.isFatal()) return;
  const auto addTimebase = [&](Description& description, Status& own) {
    // Timebase and divisor explain the rate only if the user set one of them.
    if (!isUserSet(*timebaseRate) && !isUserSet(divisor)) return;
    relatedItems(timebaseRate->id, timebaseRate->coerced)(description, own);
    relatedItems(divisor.id, divisor.coerced)(description, own);
  };
  raise(status, {code::rateTooHighForConverter}, header(report::header304),
        relatedItems(attribute::converterMode, mode), addEntry, newline, header(report::header304),
        relatedItems(rate.id, rate.coerced), addTimebase);
}
}  // namespace nOSTRAX100
