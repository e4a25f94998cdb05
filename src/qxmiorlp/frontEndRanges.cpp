/*
 * Looks up channel records and lists the input ranges that a device reports. For the list, the
 * ranges that constrain leaves to each input are united, filtered by unit, sorted, and only then
 * cut to the limits of the front end. Errors gather in the caller's status, which is checked once
 * after all channels.
 */
#include "qxmiorlp/frontEndRanges.h"

#include <algorithm>
#include <limits>
#include <set>

#include "platform/qxmdbgu/errors.h"

namespace nOSTRALP100 {
namespace {
constexpr text kSource = "tAttributeReflector";

struct tLimits {
  // The minimum must stay declared first, because the maximum is computed from it. These infinite
  // defaults make the cut do nothing for a unit without limits.
  double minimum = -std::numeric_limits<double>::infinity(), maximum = -minimum;
};
tLimits limitsOf(const tFrontEndCaps& frontEnd, i32 unit) {
  if (unit == unit::volts) return {frontEnd.minimum, frontEnd.maximum};
  if (unit == unit::amperes && frontEnd.current) return {frontEnd.current->minimum, frontEnd.current->maximum};
  if (unit == unit::ohms && frontEnd.resistance) return {frontEnd.resistance->minimum, frontEnd.resistance->maximum};
  return {};
}

const tChannelCaps* found(const tChannelCaps* channel, u32 line, Status& status) {
  if (!channel) raise(status, {code::attributeNotSupported, kSource, line});
  // An error from before the call also hides a channel that was found.
  return status.isFatal() ? nullptr : channel;
}
}  // namespace

const tChannelCaps* findInputChannelRecord(const tDeviceCaps& caps, wtext channel, Status& status) {
  return found(caps.connector.findAIPhysicalChannel(channel), 1712, status);
}

const tChannelCaps* findOutputChannelRecord(const tDeviceCaps& caps, wtext channel, Status& status) {
  return found(caps.connector.findOutputPhysicalChannel(channel), 1736, status);
}

std::vector<const tRange*> getAllowedRanges(const tDeviceCaps& caps, const tChannelCaps& channel, u32 flag,
                                            Status& status) {
  // No input part gives an empty list without an error; callers that need one raise it themselves.
  if (!caps.input) return {};
  return constrain(caps.input->frontEnd.ranges, caps.input->frontEnd.rules,
                   {.flag = flag, .hardware = channel.hardware, .paired = channel.paired}, status);
}

std::vector<double> listFrontEndRanges(const tDeviceCaps& caps, u32 flag, i32 unit, Status& status) {
  if (!caps.input || caps.input->frontEnd.ranges.empty()) raise(status, {code::noFrontEndRules, kSource, 1314});
  // Holds addresses, so a range that several channels allow is listed once.
  std::set<const tRange*> allowed;
  for (const tChannelCaps& channel : caps.connector.inputs) {
    const auto ranges = getAllowedRanges(caps, channel, flag, status);
    allowed.insert(ranges.begin(), ranges.end());
  }
  if (status.isFatal()) return {};

  std::vector<tInterval> intervals;
  for (const tRange* range : allowed)
    if (range->interval.high.unit == unit) intervals.push_back(range->interval);
  // How much of a range a span just above zero takes tells how narrow the range is.
  const tSpan span{.low = 0, .high = 1e-15, .unit = unit};
  // The swapped arguments reverse both criteria of the comparison: 0..5, 0..10, ±5, ±10 is the
  // resulting order.
  std::ranges::stable_sort(
      intervals, [&](const tInterval& a, const tInterval& b) { return lessIntervalByPolarityAndCoverage(span, b, a); });

  const tLimits limits = limitsOf(caps.input->frontEnd, unit);
  std::vector<double> ends;
  for (const tInterval& interval : intervals) {
    // A range of ±100 under limits of ±42.4 is reported as -42.4, 42.4.
    ends.push_back(std::max(interval.low.toDouble(), limits.minimum));
    ends.push_back(std::min(interval.high.toDouble(), limits.maximum));
  }
  return ends;
}

bool compareIntervalCoverage(const tSpan& span, const tInterval& a, const tInterval& b) {
  // What getCoverage reports ends here, so the caller's status does not change.
  Status dropped;
  const auto coverage = [&](const tInterval& interval) {
    return interval.getCoverage(span.low, span.high, span.unit, span.tolerance, dropped);
  };
  return coverage(b) > coverage(a);
}

bool lessIntervalByPolarityAndCoverage(const tSpan& span, const tInterval& a, const tInterval& b) {
  // The sign of the low end decides: -10..10 is bipolar, 0..10 is not. Bipolar ranges come first,
  // and coverage matters only between two of the same polarity.
  const bool aIsBipolar = a.low.mantissa < 0, bIsBipolar = b.low.mantissa < 0;
  return aIsBipolar != bIsBipolar ? aIsBipolar : compareIntervalCoverage(span, a, b);
}
}  // namespace nOSTRALP100
