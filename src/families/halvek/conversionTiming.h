#pragma once
// How a converter divides the time between two samples among its channels. Times are ticks of the 100 MHz timebase, or
// steps of 50 ticks.
#include <optional>

#include "platform/names.h"

namespace nOSTRAX100 {
struct tConversionTask {
  u32 conversions = 1;  // of the busiest converter for one sample
  i32 autoZero = value::none;
  bool isCombined = false;   // each sample takes a second input into the measurement
  bool isUnclocked = false;  // samples begin when software or a foreign clock wants them
  bool isOnDemand = false;
};
u32 getShortestPeriod(const tConversionTask& task);  // in which all inputs settle

struct tConversionTiming {
  u32 accumulateEnd = 0, oversampledAccumulateEnd = 0;  // steps
  u16 settleUnits = 0, conversionsPerSample = 0;
  u8 oversamplingExponent = 0, averagingExponent = 0;  // to the base of 2
  u32 autoZeroDelay = 0;                               // before the first sample, ticks
  u64 normalization = 0;                               // 2^62 / accumulated conversions
};
// Without a result the converters cannot work at this rate.
std::optional<tConversionTiming> computeConversionTiming(const tConversionTask& task, f64 rate);

struct tInputFilter {
  u8 setting = 0, enable = 0;
};
tInputFilter chooseInputFilter(const tConversionTask& task, f64 rate, u32 conversionsPerSample);
}  // namespace nOSTRAX100
