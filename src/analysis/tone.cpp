/*
 * Measures the strongest tone of a record and can export the input, the fitted sine or what
 * remains without it, together with a spectrum in dB. The record is windowed and transformed, and
 * the three bins around the largest one go through a rough estimate from magnitudes and then
 * Newton's method on a complex fit. Inside, frequencies are in cycles per sample and amplitudes
 * are RMS values; they are converted at the end. A failure clears the results.
 */
#include "analysis/tone.h"

#include <algorithm>
#include <numbers>

#include "analysis/fft.h"
#include "analysis/waveforms.h"
#include "analysis/windows.h"
#include "platform/names.h"

namespace analysis {
namespace {

using Complex = std::complex<f64>;
using Bins = std::array<Complex, 3>;

constexpr f64 derivativeStep = 0x1p-30;  // cycles per sample

// Frequencies are in cycles per sample from here on.
struct SpectralPeak {
  i32 n = 0;
  // start is the frequency of the first of three adjacent bins, binWidth is 1 / n.
  f64 start = 0, binWidth = 0;
  Bins bins;
  f64 end() const { return start + 2 * binWidth; }
};

struct ToneFit {
  Complex amplitude;
  f64 error = 0;  // 0 where two and three bins give the same amplitude
};

// A tone of peak amplitude A in the middle of a bin shows A / sqrt(2) there.
i32 computeWindowedSpectrum(const FftPlan& plan, const f64* x, std::vector<Complex>& spectrum) {
  const i32 n = plan.size;
  std::vector<f64> windowed(x, x + n);
  for (f64& sample : windowed) sample *= 2 * std::numbers::sqrt2 / n;
  if (const i32 status = applyWindowByType(windowed.data(), n, WindowType::hanning, false)) return status;
  if (const i32 status = forwardRealFft(plan, windowed.data(), reinterpret_cast<f64*>(spectrum.data()), 1, 2, n))
    return status;
  unpackHalfcomplex(spectrum.data(), n, false);
  return 0;
}

// The width of the band is in percent of the sampling rate and reaches that far to both sides. For
// 1024 samples at 1024 Hz, centre 200 and width 5 reach 51.2 Hz and search the bins 148 to 251. A
// width of 0 or a band outside the spectrum means a search of all bins below half the rate. The
// three bins taken need n >= 3.
SpectralPeak findSpectralPeak(const std::vector<Complex>& spectrum, f64 dt, const ToneSearchBand* band) {
  const auto n = static_cast<i32>(spectrum.size());
  i32 first = 0, last = (n + 1) / 2 - 1;
  if (band && band->width != 0) {
    const f64 rate = 1 / dt, binWidth = 1 / (n * dt), reach = std::abs(band->width) * 0.01 * rate;
    const f64 low = std::max(0.0, band->centre - reach), high = std::min(rate / 2, band->centre + reach);
    if (rate / 2 > low && high > 0) {
      first = static_cast<i32>(low / binWidth);
      last = static_cast<i32>(std::min<f64>(n / 2, high / binWidth));  // also without an interval
    }
  }
  i32 peak = 0;
  f64 largest = 0;
  for (i32 k = first; k <= last; k++) {
    if (const f64 power = std::norm(spectrum[k]); power > largest) {
      largest = power;
      peak = k;
    }
  }
  // A peak in bin 0 has no lower neighbour, so the bins 0 to 2 are taken and the peak is the first
  // of them.
  const i32 start = std::max(peak - 1, 0);
  return {n, static_cast<f64>(start) / n, 1.0 / n, {spectrum[start], spectrum[start + 1], spectrum[start + 2]}};
}

// Transform of n equal samples, divided by n.
Complex dirichletKernel(f64 frequency, i32 n) {
  const f64 u = std::numbers::pi * frequency;
  return std::polar(1.0, (1.0 - n) * u) * (u == 0 ? 1 : std::sin(n * u) / (n * std::sin(u)));
}

// The Hann window is a constant minus a cosine of one cycle, which adds the two shifted kernels.
// Scaled to 1 at frequency 0, like the spectrum of computeWindowedSpectrum.
Complex hanningKernel(f64 frequency, i32 n) {
  return dirichletKernel(frequency, n) -
         0.5 * (dirichletKernel(frequency - 1.0 / n, n) + dirichletKernel(frequency + 1.0 / n, n));
}

// Compares the third bin's share of the magnitudes with the share a tone at this frequency would
// give. Multiplied out, so it is 0 at a match for any amplitude and divides by nothing. The
// negative frequency is neglected here.
f64 magnitudeFitError(const SpectralPeak& peak, f64 frequency) {
  std::array<f64, 3> kernel, bins;
  for (i32 j = 0; j < 3; j++) {
    kernel[j] = std::abs(hanningKernel(peak.start + j * peak.binWidth - frequency, peak.n));
    bins[j] = std::abs(peak.bins[j]);
  }
  const f64 pair = bins[0] + bins[1], kernelPair = kernel[0] + kernel[1];
  return kernelPair * (pair + bins[2]) - (kernelPair + kernel[2]) * pair;
}

// Central difference; the frequency is in cycles per sample.
template <class F>
f64 slope(const F& error, f64 frequency) {
  return (error(frequency + derivativeStep) - error(frequency - derivativeStep)) / (2 * derivativeStep);
}

// One secant step over a quarter of a bin, below or above the middle bin depending on whether the
// error keeps its direction between the two. Errors of 3 at a and -1 at b put the root three
// quarters of the way to b.
f64 estimateToneFrequency(const SpectralPeak& peak) {
  const auto error = [&](f64 frequency) { return magnitudeFitError(peak, frequency); };
  const f64 middle = peak.start + peak.binWidth, below = middle - 0.25 * peak.binWidth;
  const bool risesThrough = slope(error, below) * slope(error, middle) >= 0;
  const f64 a = risesThrough ? below : middle, b = risesThrough ? middle : middle + 0.25 * peak.binWidth;
  const f64 root = a + error(a) / (error(a) - error(b)) * (b - a);
  // A root that is not a number fails both comparisons and gives the middle, too, so refinement
  // starts within the peak.
  return root >= peak.start && root <= peak.end() ? root : middle;
}

// A real tone shows in every bin with its own kernel and, conjugated, with that of its negative frequency. The
// difference of two products is free of the conjugate.
ToneFit fitToneAtFrequency(const SpectralPeak& peak, f64 frequency) {
  Bins tone, mirror;
  for (i32 j = 0; j < 3; j++) {
    tone[j] = hanningKernel(peak.start + j * peak.binWidth - frequency, peak.n);
    mirror[j] = hanningKernel(peak.start + j * peak.binWidth + frequency, peak.n);
  }
  const auto dot = [](i32 count, const Bins& a, const Bins& b) {
    return conjugatedDotProduct(count, a.data(), 1, b.data(), 1);
  };
  const Complex signal3 = dot(3, tone, peak.bins) - dot(3, peak.bins, mirror);
  const Complex kernel3 = dot(3, tone, tone) - dot(3, mirror, mirror);
  const Complex signal2 = dot(2, tone, peak.bins) - dot(2, peak.bins, mirror);
  const Complex kernel2 = dot(2, tone, tone) - dot(2, mirror, mirror);
  ToneFit fit{signal3 / kernel3, std::abs(signal3 * kernel2) - std::abs(signal2 * kernel3)};
  // At the outer bins, 0 and half the sampling rate among them, the two kernels can coincide.
  const f64 near = 1e-6 * peak.binWidth;
  // At frequency 0 tone and mirror are equal and kernel3 is 0. Both then add up in the bins, so
  // the plain projection is halved: a constant 3 ends as amplitude 3 with phase 90.
  if (std::abs(peak.start - frequency) <= near || std::abs(frequency - peak.end()) <= near)
    fit.amplitude = 0.5 * dot(3, tone, peak.bins) / dot(3, tone, tone);
  return fit;
}

// Newton's method on the error of the fit. The last step is not taken: what is reported lies within the peak. For a
// constant input, whose error is flat at 0, the last step can be 0 / 0.
Tone refineToneFrequency(const SpectralPeak& peak, f64 frequency) {
  const auto error = [&](f64 at) { return fitToneAtFrequency(peak, at).error; };
  Tone tone;
  for (i32 i = 0; i < 100; i++) {
    const ToneFit fit = fitToneAtFrequency(peak, frequency);
    tone = {frequency, std::abs(fit.amplitude), std::arg(fit.amplitude) * 180 / std::numbers::pi};
    const f64 step = fit.error / slope(error, frequency);
    frequency -= step;
    // 1e-8 cycles per sample are 0.01 Hz at a rate of 1 MHz. The negated test also ends the loop
    // on a step that is not a number.
    if (!(std::abs(step) > 1e-8) || frequency > peak.end() || frequency < peak.start) break;
  }
  return tone;
}

// Back to Hz, peak amplitude and the phase of a sine; the fit gives that of a cosine, 90 degrees
// less.
Tone measureTone(const SpectralPeak& peak, f64 dt) {
  if (peak.bins == Bins{}) return {};  // a dead input
  const Tone tone = refineToneFrequency(peak, estimateToneFrequency(peak));
  return {tone.frequency / dt, tone.amplitude * std::numbers::sqrt2, tone.phase + 90};
}

// Writes (n + 1) / 2 values, 4 for n = 7 and for n = 8. An empty bin becomes minus infinity.
void computeSpectrumDb(const std::vector<Complex>& spectrum, f64* decibels) {
  for (size_t k = 0; k < (spectrum.size() + 1) / 2; k++) decibels[k] = 10 * std::log10(std::norm(spectrum[k]));
}

// Modes other than none need room for n samples in signal and (n + 1) / 2 values in spectrum. For
// the residual, signal must not be x itself: the sine is written there before x is read.
i32 extract(const f64* x, i32 n, f64 dt, const ToneSearchBand* band, Tone& tone, ToneExport& exported) {
  const ToneExportMode mode = exported.mode;
  if (n < 3) return code::toneRecordTooShort;
  if (dt < 0) return code::negativeSampleInterval;
  if (mode < ToneExportMode::none || mode > ToneExportMode::residual) return code::analysisSelectorOutOfRange;

  const FftPlanHolder plan(acquireFftPlan(n));
  if (!plan) return code::analysisOutOfMemory;
  std::vector<Complex> spectrum(n);
  if (const i32 status = computeWindowedSpectrum(*plan, x, spectrum)) return status;
  tone = measureTone(findSpectralPeak(spectrum, dt, band), dt);
  exported.interval = dt;
  exported.spectrumStart = 0;
  exported.spectrumBinWidth = 1 / (n * dt);
  if (mode == ToneExportMode::none) return 0;

  if (mode == ToneExportMode::input) {
    std::copy_n(x, n, exported.signal);
  } else {
    const f64 cycles = n * dt * tone.frequency;
    if (const i32 status = generateSinePattern(n, tone.amplitude, tone.phase, cycles, exported.signal)) return status;
    if (mode == ToneExportMode::residual)
      for (i32 i = 0; i < n; i++) exported.signal[i] = x[i] - exported.signal[i];
    // Replaces the spectrum of the input, which the measurement no longer needs.
    if (const i32 status = computeWindowedSpectrum(*plan, exported.signal, spectrum)) return status;
  }
  computeSpectrumDb(spectrum, exported.spectrum);
  return 0;
}

}  // namespace

i32 extractSingleTone(const f64* x, i32 n, f64 dt, const ToneSearchBand* band, Tone& tone, ToneExport* exported) {
  ToneExport nothing;
  ToneExport& output = exported ? *exported : nothing;
  i32 status = code::analysisOutOfMemory;
  try {
    status = extract(x, n, dt, band, tone, output);
  } catch (const std::bad_alloc&) {
  }
  if (!status) return 0;
  tone = {};
  // Keeps the caller's mode and arrays and resets the other fields.
  output = {output.mode, output.signal, output.spectrum};
  if (output.signal) std::fill_n(output.signal, n, 0.0);
  if (output.spectrum) std::fill_n(output.spectrum, (n + 1) / 2, 0.0);
  return status;
}

// Conjugates x, not y. A negative increment walks backwards from the far end: n = 3 with -1 reads
// the elements 2, 1, 0.
std::complex<f64> conjugatedDotProduct(i32 n, const Complex* x, i32 incx, const Complex* y, i32 incy) {
  const auto first = [n](i32 increment) { return increment < 0 ? (1 - i64{n}) * increment : 0; };
  Complex sum;
  for (i64 i = 0; i < n; i++) sum += std::conj(x[first(incx) + i * incx]) * y[first(incy) + i * incy];
  return sum;
}

}  // namespace analysis
