/*
 * Turns a record into its power spectrum in place, and finds the frequency of a tone from the
 * windowed spectrum of a copy. Both need a power of two as length, which the spectrum checks for
 * both; an empty record fails that check, too.
 */
#include "analysis/powerSpectrum.h"

#include <algorithm>
#include <cmath>

#include "analysis/fft.h"
#include "analysis/windows.h"
#include "platform/names.h"

namespace analysis {

i32 computePowerSpectrum(std::span<f64> x) {
  if (!std::has_single_bit(x.size())) return code::transformLengthMismatch;
  const i32 n = static_cast<i32>(x.size());
  const FftPlanHolder plan(acquireFftPlan(n));
  if (!plan) return code::analysisOutOfMemory;
  std::vector<f64> spectrum(x.size());
  if (const i32 status = forwardRealFft(*plan, x.data(), spectrum.data(), 1, 1, n)) return status;
  const f64 scale = 1 / (static_cast<f64>(n) * n);
  for (i32 k = 0; k <= n / 2; k++) {
    // Halfcomplex order: the imaginary part of bin k stands at n - k. Bins 0 and n / 2 have none.
    const f64 re = spectrum[k], im = k > 0 && k < n - k ? spectrum[n - k] : 0;
    x[k] = x[(n - k) % n] = (re * re + im * im) * scale;
  }
  return 0;
}

// A tone between two bins of a Hann-windowed spectrum shows in both. The ratio of their magnitudes gives its place.
i32 findStrongestTone(std::span<const f64> x, f64 sampleRate, f64& frequency) {
  if (x.size() < 4) return code::analysisLengthTooSmall;
  std::vector<f64> power(x.begin(), x.end());
  const i32 n = static_cast<i32>(power.size());
  if (const i32 status = applyWindowByType(power.data(), n, WindowType::hanning, false)) return status;
  if (const i32 status = computePowerSpectrum(power)) return status;
  // Among equal values max_element takes the first, so a tone's bin in the lower half wins over
  // its mirror image.
  const auto peak = std::max_element(power.begin() + 2, power.end());
  const f64 here = std::sqrt(*peak), below = std::sqrt(*(peak - 1)),
            above = peak + 1 == power.end() ? 0 : std::sqrt(*(peak + 1));
  f64 place = static_cast<f64>(peak - power.begin());
  // For a Hann window the ratio r of the peak to its larger neighbour puts the tone (2 - r) / (r +
  // 1) bins towards that neighbour: r = 2 is the bin itself, r = 1 half way. Equal neighbours need
  // no shift, and silence divides nothing.
  if (below > above) place += (here / below - 2) / (here / below + 1);
  if (above > below) place += (2 - here / above) / (here / above + 1);
  frequency = sampleRate / n * place;
  return 0;
}

}  // namespace analysis
