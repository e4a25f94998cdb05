/*
 * Works out how an engine reaches a sample rate and how long its filters delay the signal. The
 * clock from computeTuningWord and the decimation from computeDecimation go into
 * computeResamplingRatio, which stays in integers to avoid rounding. computeFilterDelay then
 * follows the rate through interpolators, resampler and decimators.
 */
#include "qxmiox/ai/dsa/resampling.h"

#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmiox/ai/dsa/tapSpecifier.h"
#include "registration/dsaTimebase.h"

namespace nOSTRAX100 {
f64 tEngineClock::getFrequency() const { return tuningWord / dsaTimebase::wordsPerHertz; }

tEngineClock computeTuningWord(f64 rate, Status& status) {
  tEngineClock clock;
  if (status.isFatal()) return clock;
  // Doubles the rate into the synthesizer's upper octave: 0.3 of halfFrequency becomes 1.2 after
  // two doublings, with an oversampling of 4. A rate of 0 ends in the error below once the factor
  // overflows to 0.
  for (; rate <= dsaTimebase::halfFrequency; rate *= 2) {
    clock.oversampling *= 2;
    if (!clock.oversampling) {  // beyond 32 bits: the clock all but stands still
      raise(status, {code::internalInconsistency});
      return clock;
    }
  }
  // Rounded up, so that the synthesizer does not fall below the wanted rate.
  clock.tuningWord = convertDoubleToU32(std::ceil(rate * dsaTimebase::wordsPerHertz), status);
  return clock;
}

tDecimation computeDecimation(f64 rate, f64 baseRate, bool isOutput) {
  // Whole octaves, rounded down: a quotient of 5 gives 2, thus a factor of 4 for an output and 8
  // for an input. An input has at least one decimator.
  const u32 octaves = static_cast<u32>(std::max(0, std::ilogb(baseRate / rate)));
  return tDecimation::byOctaves(isOutput ? octaves : octaves + 1);
}

tResamplingRatio toResamplingRatio(u128 numerator, u128 denominator, Status& status, u32 bits) {
  if (status.isFatal()) return {};
  // Reducing first means that bits are dropped below only if the denominator is still too long. It
  // must not be 0.
  const u128 common = gcd(numerator, denominator);
  numerator /= common;
  denominator /= common;
  const u128 whole = numerator / denominator;
  if (whole > 0xFFFFFFFF) {
    raise(status, {code::internalInconsistency});
    return {};
  }
  for (; denominator >> bits; denominator >>= 1) numerator >>= 1;
  return {static_cast<u64>(whole), static_cast<u64>(numerator % denominator), static_cast<u64>(denominator)};
}

tResamplingRatio computeResamplingRatio(u32 baseTuningWord, u32 baseDivisor, const tEngineClock& clock,
                                        tDecimation decimation, bool isOutput, Status& status) {
  // Stands for a ratio of 1. Oversampling and decimation factor are powers of two, so dividing it
  // by them leaves no remainder.
  constexpr u128 one = 1ull << 32;
  if (isOutput) {
    return toResamplingRatio(one / clock.oversampling * clock.tuningWord * decimation.factor * baseDivisor,
                             baseTuningWord, status);
  }
  return toResamplingRatio(one / decimation.factor * baseTuningWord * clock.oversampling,
                           u128(clock.tuningWord) * baseDivisor, status);
}

tFilterDelay computeFilterDelay(const tFilterChain& chain, f64 fixedDelay, iFIRFilterTapSpecifier& taps,
                                Status& status) {
  const auto count = [&](u32 stage, u32 index, u32 filters) {
    return taps.getTapCount(stage, chain.rate, index, filters, status);
  };
  f64 rate = chain.isOutput ? chain.rate : chain.baseRate;  // at which the filter at hand takes samples
  f64 sum = 0;
  const u32 interpolators = 2 + (chain.isOutput ? chain.decimation.exponent : chain.interpolators);
  // Half the filter's length at the doubled rate: 9 taps at 1000 samples a second give 8 * 0.25 /
  // 1000, or 2 ms.
  for (u32 i = 0; i < interpolators; ++i, rate *= 2) sum += (count(0, i, interpolators) - 1.0) * 0.25 / rate;
  sum += count(1, 0, 1) * 0.5 / rate;

  // The quarter takes back two doublings of the interpolators.
  rate *= 4294967296.0 / chain.ratio.get() * 0.25;
  const u32 decimators = chain.isOutput ? 0 : chain.decimation.exponent;
  u32 samples = 0;
  for (u32 i = 0; i < decimators; ++i, rate *= 0.5) {
    const u32 order = count(2, i, decimators) - 1;
    if (status.isFatal()) return {};
    sum += order * 0.5 / rate;
    // Half the earlier count, rounded up because the rate halves, plus half this order. Orders 10
    // and 8 give 5, then 1 + 4 + 2 = 7.
    samples = samples % 2 + order / 2 + samples / 2;
  }
  if (status.isFatal()) return {};
  return {sum - samples / rate + fixedDelay, samples};
}
}  // namespace nOSTRAX100
