/*
 * Fills arrays of the caller with sines and ramps, and reports bad arguments by a code before
 * anything is written. The pattern is a sine wave with its frequency derived from the cycles, and
 * its final phase is dropped.
 */
#include "analysis/waveforms.h"

#include <cmath>
#include <numbers>

#include "platform/names.h"

namespace analysis {

i32 generateSineWave(i32 n, f64 amplitude, f64 frequency, f64& phase, f64* y) {
  if (n < 1) return code::analysisLengthTooSmall;
  const f64 first = phase * std::numbers::pi / 180, step = 2 * std::numbers::pi * frequency;
  for (i32 i = 0; i < n; i++) y[i] = amplitude * std::sin(first + i * step);
  phase += frequency * 360 * n;
  phase -= std::floor(phase / 360) * 360;
  if (phase < 0) phase += 360;
  // A tiny negative phase such as -1e-20 has the floor -1, and adding 360 to it rounds to exactly
  // 360.
  if (phase == 360) phase = 0;
  return 0;
}

i32 generateSinePattern(i32 n, f64 amplitude, f64 phase, f64 cycles, f64* y) {
  return generateSineWave(n, amplitude, cycles / n, phase, y);
}

i32 generateRamp(i32 n, f64 start, f64 end, EndPoint endPoint, f64* y, RampScale scale) {
  const bool closed = endPoint == EndPoint::included;
  if (closed && n < 2 && !(n == 1 && start == end)) return code::rampTooShortClosed;
  if (!closed && n < 1) return code::rampTooShortOpen;
  if (scale != RampScale::linear && scale != RampScale::logarithmic) return code::analysisSelectorOutOfRange;
  const bool logarithmic = scale == RampScale::logarithmic;
  if (logarithmic && !(start > 0 && end > 0)) return code::logarithmicRampNotPositive;

  const f64 from = logarithmic ? std::log10(start) : start, to = logarithmic ? std::log10(end) : end;
  // From 0 to 10 with n = 5 the step is 2.5 with the end included and 2 without. A closed ramp of
  // one sample gets no usable step, but the loop doesn't run then.
  const f64 step = (to - from) / (closed ? n - 1 : n);
  y[0] = start;
  for (i32 i = 1; i < n; i++) {
    const f64 value = i * step + from;
    y[i] = logarithmic ? std::pow(10.0, value) : value;
  }
  if (closed) y[n - 1] = end;
  return 0;
}

}  // namespace analysis
