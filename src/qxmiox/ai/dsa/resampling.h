#pragma once
// How a resampling delta-sigma engine makes a sample rate. A synthesizer on 100 MHz runs at a power-of-two multiple of
// the sample rate. The converters run at a rate of their own; decimation by a power of two brings their samples near
// the sample rate, and the resampler does the rest by an exact ratio.
#include "qxmiox/ai/dsa/conversions.h"

namespace nOSTRALP100 {
struct tBaseRate;
}

namespace nOSTRAX100 {
struct iFIRFilterTapSpecifier;

struct tEngineClock {
  u32 tuningWord = 0;
  u32 tuningWordLow = 0;                                         // 16 bits more, on modules whose synthesizer has them
  u32 oversampling = 1;                                          // synthesizer periods in a sample
  f64 getFrequency() const;                                      // Hz
  f64 getRate() const { return getFrequency() / oversampling; }  // samples a second
};
tEngineClock computeTuningWord(f64 rate, Status& status);  // rate > 0

inline constexpr u32 kRatioBits = 32;  // of numerator and denominator in the hardware; above 32 they are split

struct tResamplingRatio {  // fixed point: 2^32 takes the samples as they come
  u64 whole = 1ull << 32;
  u64 numerator = 0, denominator = 1;
  f64 get() const { return static_cast<f64>(whole) + static_cast<f64>(numerator) / static_cast<f64>(denominator); }
};
// Shortens the fraction to the given number of bits; the whole part stays exact.
tResamplingRatio toResamplingRatio(u128 numerator, u128 denominator, Status& status, u32 bits = kRatioBits);

struct tDecimation {
  u32 exponent = 0;  // filters in the chain; each halves the rate
  u32 factor = 1;

  static tDecimation byOctaves(u32 octaves) { return {octaves, 1u << octaves % 32}; }
};
tDecimation computeDecimation(f64 rate, f64 baseRate, bool isOutput);
tResamplingRatio computeResamplingRatio(u32 baseTuningWord, u32 baseDivisor, const tEngineClock& clock,
                                        tDecimation decimation, bool isOutput, Status& status);

struct tFilterDelay {
  f64 seconds = 0;
  u32 samples = 0;  // the part that the engine takes back by itself, in sample periods
};
struct tFilterChain {  // what the delay of the filters follows from
  f64 rate = 0, baseRate = 0;
  tDecimation decimation;
  tResamplingRatio ratio;
  bool isOutput = false;
  u32 interpolators = 0;  // of an input, beyond the usual ones
};
tFilterDelay computeFilterDelay(const tFilterChain& chain, f64 fixedDelay, iFIRFilterTapSpecifier& taps,
                                Status& status);
}  // namespace nOSTRAX100
