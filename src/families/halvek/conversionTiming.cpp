/*
 * Turns a conversion task and a sample rate into the step counts that a converter runs on.
 * getShortestPeriod gives the ticks one sample needs, computeConversionTiming splits the real
 * period into parts, turns and steps and returns nothing when they do not fit, and
 * chooseInputFilter picks a filter from the resulting conversion rate. The functions share no
 * state, but the filter needs conversionsPerSample from the timing and so comes after it.
 */
#include "families/halvek/conversionTiming.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/timing/rounding.h"

namespace nOSTRAX100 {
namespace {
constexpr u32 kStep = 50;
constexpr u32 kMostConversions = 8;   // the inputs of a multiplexer
constexpr u32 kLongestPart = 500000;  // of a period, in which a converter accumulates
constexpr u32 kOversampledPeriod = 50000, kMostOversampling = 10;
constexpr u32 kAveragedPeriod = 1000000;
constexpr u32 kSettling = 20;  // steps, and the part of a conversion that settles

u32 floorLog2(u32 value) { return static_cast<u32>(std::bit_width(value)) - 1; }
// Both 0 and 1 give 0, so a period longer than kOversampledPeriod leads to no oversampling; 1000
// gives 10.
u32 ceilLog2(u32 value) { return value > 1 ? static_cast<u32>(std::bit_width(value - 1)) : 0; }

u32 getSettlingSteps(const tConversionTask& task, u32 steps) {
  if (task.conversions == 1) return 0;  // the multiplexer rests
  // A short conversion keeps one step to accumulate. Longer clocked ones settle for a twentieth,
  // but at least 20 steps: 500 steps give 25, 188 give 20.
  if (steps <= kSettling) return steps - 1;
  return task.isUnclocked ? kSettling : std::max(steps / kSettling, kSettling);
}
}  // namespace

u32 getShortestPeriod(const tConversionTask& task) {
  const u32 count = task.conversions;
  // The count includes the zero conversion: four inputs make (5 - 1) * 10000 = 40000 ticks.
  if (task.autoZero == value::everySample) return (count - 1) * 10000;
  if (task.isCombined) return count * 4166;
  u32 ticks = count * (count == 1 ? kStep : 250);
  if (task.isUnclocked) ticks = std::max(ticks + kStep, 111u);
  return task.isOnDemand && count > 1 ? std::max(ticks, count * 1250) : ticks;
}

std::optional<tConversionTiming> computeConversionTiming(const tConversionTask& task, f64 rate) {
  const u32 count = task.conversions;
  const bool isZeroedOnce = task.autoZero == value::once, isZeroedAlways = task.autoZero == value::everySample;
  const u32 all = floorToU32(nOSTRALP100::kMasterTimebase / rate), reserve = task.isUnclocked ? kStep : 0;
  if (count > kMostConversions || all < reserve + kStep) return {};
  const u32 period = all - reserve;

  tConversionTiming timing;
  if (isZeroedOnce) {
    const u32 oversampling = ceilLog2(kOversampledPeriod / (task.isUnclocked ? kStep : period));
    timing.oversamplingExponent = static_cast<u8>(std::min(oversampling, kMostOversampling));
  }
  if (isZeroedAlways) {
    timing.averagingExponent = static_cast<u8>(floorLog2((kAveragedPeriod - 1) / period + 1) / 2);
  }
  const u32 oversampled = 1u << timing.oversamplingExponent, averaged = 1u << timing.averagingExponent;
  // The division rounds down, so a part can come close to twice kLongestPart: 999999 ticks stay
  // one part.
  const u32 parts = task.isUnclocked ? 1 : std::max(period / kLongestPart, 1u);
  if (count * parts > 0xFFFF) return {};
  timing.conversionsPerSample = static_cast<u16>(count * parts);

  const u32 turns = isZeroedAlways ? (count - 1) * averaged + 1 : count;
  // Dividing before multiplying stays within 32 bits. At 1000 Hz, four plain conversions get
  // 100000 / 4 / 50 = 500 steps each.
  const u32 steps = period / parts / turns * averaged / kStep;
  if (steps == 0) return {};
  const u32 settling = getSettlingSteps(task, steps);
  timing.settleUnits = static_cast<u16>(settling);
  if (task.isUnclocked) {
    timing.accumulateEnd = settling + 1;
    timing.oversampledAccumulateEnd = settling + oversampled;
  } else if (isZeroedAlways) {
    // With five conversions in 40000 ticks, averaged is 4 and steps 188: 188 - 20 * 5 leaves 88,
    // already a multiple of 4.
    const u32 left = steps - settling * (averaged == 1 ? 1 : count), used = left - left % averaged;
    timing.accumulateEnd = settling + used;
    timing.oversampledAccumulateEnd = settling + used / averaged;
  } else {
    timing.accumulateEnd = steps;
    timing.oversampledAccumulateEnd = settling + (steps - settling) * (isZeroedOnce ? parts : 1) * oversampled;
  }
  const u32 accumulated = (timing.accumulateEnd - settling) * oversampled * parts * (task.isCombined ? 2 : 1);
  if (accumulated == 0) return {};
  timing.normalization = (u64{1} << 62) / accumulated;
  if (isZeroedOnce) timing.autoZeroDelay = (timing.oversampledAccumulateEnd + kSettling) * kStep;
  return timing;
}

tInputFilter chooseInputFilter(const tConversionTask& task, f64 rate, u32 conversionsPerSample) {
  // At 1000 Hz and four conversions this gives 5; above about 186000 conversions a second it turns
  // negative and the filter stays off.
  const f64 setting = std::floor(18.14 - 1.414 * std::log(2 * rate * conversionsPerSample));
  if (task.isUnclocked || setting < 0) return {};
  return {static_cast<u8>(std::min(setting, task.isCombined ? 6.0 : 10.0)), 3};
}
}  // namespace nOSTRAX100
