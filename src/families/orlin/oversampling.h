#pragma once
// How a delta-sigma engine without a resampler makes a sample rate: its converters run at 256 modulator clocks a
// sample, so the synthesizer that clocks them decides the rate. Low rates average over 2^k samples and divide.
#include "platform/qxmdbgu/status.h"

namespace nOSTRAX100 {
inline constexpr f64 kLowRate = 25600;  // samples a second; up to here the low-rate mode

struct tOversampledClock {
  u32 tuningWord = 0;
  u32 clockDoublings = 0;  // synthesizer periods in a modulator clock, as a power of two
  u32 averaging = 0;       // low rate: samples that make one, as a power of two
  u32 divider = 1;         // low rate: 1 to 255
  bool isLowRate = false;

  // The rate may be below what the engine reaches: the lowest rate then, and a warning.
  static tOversampledClock of(f64 rate, Status& status);

  f64 getFrequency() const;                                                       // of the synthesizer, Hz
  u32 getRatio() const { return 256 * divider << (averaging + clockDoublings); }  // synthesizer periods in a sample
  f64 getRate() const { return getFrequency() / getRatio(); }
  f64 getConverterRate() const { return getFrequency() / (256u << clockDoublings); }  // of which samples are made
};

// Delays of the converters in synthesizer periods, unless stated.
struct tConverterDelay {
  u32 alignment = 0;  // before the filter
  u32 filter = 0;
  u32 fixed = 0;     // ticks of 10 ns
  u32 settling = 0;  // samples until the filter has settled

  static tConverterDelay of(const tOversampledClock& clock);
};

f64 roundRequestedRate(f64 rate);  // up to a whole number of samples a second, from 100 on to a multiple of 100
}  // namespace nOSTRAX100
