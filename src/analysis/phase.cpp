/*
 * Times a sine by the first run of samples above a threshold, takes the phase of a tone from one
 * Fourier sum, and builds a filter response by repeated convolution.
 */
#include "analysis/phase.h"

#include <cmath>
#include <numbers>

#include "analysis/convolution.h"
#include "analysis/thresholdRuns.h"
#include "platform/names.h"

namespace analysis {

i32 measureSineDelay(std::span<const f64> x, f64 amplitude, f64 period, f64 sampleRate, f64& delay) {
  constexpr f64 fraction = 0.25;
  const f64 samples = std::trunc(period * sampleRate + 0.5);
  // Four samples a period keep the least run width, perPeriod / 4, at 1 or more. The negated test
  // also refuses a period that is not a number.
  if (!(samples >= 4 && samples < static_cast<f64>(x.size()))) return code::runWidthOutOfRange;
  const i32 perPeriod = static_cast<i32>(samples);
  std::vector<u32> starts(x.size());
  u32 count = 0;
  const i32 status = detectThresholdRuns(x.data(), static_cast<i32>(x.size()), fraction * amplitude, perPeriod / 4,
                                         starts.data(), count);
  if (status) return status;
  if (count == 0 || starts[0] < 2u * perPeriod || x[starts[0]] < 0) return code::toneRecordTooShort;
  // The run starts where the sine has already reached a quarter of its amplitude, asin(0.25) / (2
  // pi) = 0.0402 periods after the crossing. With 100 samples a period that is 4 samples to go
  // back.
  const f64 rise = std::trunc(std::asin(fraction) * perPeriod / (2 * std::numbers::pi) + 0.5);
  delay = (starts[0] - rise) / sampleRate;
  return 0;
}

f64 measureTonePhase(std::span<const f64> x, f64 cycles) {
  f64 re = 0, im = 0;
  for (size_t k = 0; k < x.size(); k++) {
    const f64 angle = -(static_cast<f64>(k) * 2 * std::numbers::pi * cycles / static_cast<f64>(x.size()));
    re += x[k] * std::cos(angle);
    im += x[k] * std::sin(angle);
  }
  // A cosine gives the angle 0 here and is a sine of 90 degrees, hence the offset.
  return std::atan2(im, re) / std::numbers::pi * 180 + 90;
}

i32 computeFilterResponse(std::vector<f64>& response) {
  response = {1};
  for (const i32 width : {50, 50, 60, 60}) {
    const std::vector<f64> average(width, 1.0 / width);
    // The full convolution: the lengths go 1, 50, 99, 158, 217.
    std::vector<f64> longer(response.size() + width - 1);
    const i32 status = convolveSequences(response.data(), static_cast<i32>(response.size()), average.data(), width,
                                         ConvolutionMethod::direct, longer.data());
    if (status) return status;
    response = std::move(longer);
  }
  return 0;
}

}  // namespace analysis
