// A tone is found and measured, also in noise.
#include <gtest/gtest.h>

#include <numbers>
#include <random>

#include "analysis/tone.h"
#include "platform/names.h"

namespace analysis {
namespace {

// n must stay declared before x, whose default size is taken from it.
struct Record {
  i32 n = 256;
  f64 dt = 1e-3;
  std::vector<f64> x = std::vector<f64>(n);

  // Adds to what the record holds, so calls can be chained to mix tones. The phase is in degrees.
  Record& add(f64 amplitude, f64 frequency, f64 phase) {
    for (i32 i = 0; i < n; i++)
      x[i] += amplitude * std::sin(2 * std::numbers::pi * frequency * i * dt + phase * std::numbers::pi / 180);
    return *this;
  }
  i32 extract(Tone& tone, const ToneSearchBand* band = nullptr) const {
    return extractSingleTone(x.data(), n, dt, band, tone);
  }
};

TEST(Tone, IsMeasured) {
  struct {
    i32 n;
    f64 dt, frequency, amplitude, phase;
    f64 tolerance;  // of the amplitude; 360 times as much for the phase, a bin times as much for the frequency
  } const cases[] =
      {
          {256, 1e-3, 50.3, 1, 30, 1e-7},           {256, 1e-3, 123.45, 2.5, -60, 1e-7},
          {1009, 1e-3, 100.11, 1, 200, 1e-5},       {125000, 4e-6, 1000, 8.91, 0, 1e-9},
          {125000, 4e-6, 22000.37, 8.91, 90, 1e-3},  // the search ends within 1e-8 cycles per sample
      };
  for (const auto& [n, dt, frequency, amplitude, phase, tolerance] : cases) {
    SCOPED_TRACE(frequency);
    Tone tone;
    ASSERT_EQ(0, (Record{n, dt}.add(amplitude, frequency, phase).extract(tone)));
    // One bin is 1 / (n * dt) wide, 3.9 Hz for 256 samples of 1 ms.
    EXPECT_NEAR(frequency, tone.frequency, tolerance / (n * dt));
    EXPECT_NEAR(amplitude, tone.amplitude, amplitude * tolerance);
    // Compared without wrapping: 200 must come back as 200 and not as -160, and -60 not as 300.
    EXPECT_NEAR(phase, tone.phase, 360 * tolerance);
  }
}

TEST(Tone, IsFoundInNoise) {
  Record record{125000, 4e-6};
  record.add(1, 1000.3, 45);
  // The generator has its default seed, so the noise repeats from run to run and the bounds below
  // are not a matter of luck.
  std::mt19937 random;
  std::normal_distribution<f64> noise(0, 0.01);
  for (f64& sample : record.x) sample += noise(random);
  Tone tone;
  ASSERT_EQ(0, record.extract(tone));
  EXPECT_NEAR(1000.3, tone.frequency, 0.003);
  EXPECT_NEAR(1, tone.amplitude, 2e-4);
  EXPECT_NEAR(45, tone.phase, 0.4);
}

TEST(Tone, IsSearchedInBand) {
  const Record record = Record().add(1, 50, 0).add(0.5, 200.2, 57.3);
  struct {
    ToneSearchBand band;
    // A negative width counts like a positive one. A width of 0, or a band beyond half the sample
    // rate of 1000 Hz, falls back to the strongest tone of the whole record, at 50 Hz.
    f64 frequency;
  } const cases[] = {{{200, 5}, 200.2}, {{200, -5}, 200.2}, {{200, 0}, 50}, {{900, 5}, 50}};
  for (const auto& [band, frequency] : cases) {
    SCOPED_TRACE(testing::Message() << band.centre << ' ' << band.width);
    Tone tone;
    ASSERT_EQ(0, record.extract(tone, &band));
    EXPECT_NEAR(frequency, tone.frequency, 0.01);
  }
}

// Without a tone the kernels leave 0 / 0 on the way.
TEST(Tone, IsFiniteForDeadInput) {
  // Starts from ones to show that the zeros are written.
  Tone tone{1, 1, 1};
  ASSERT_EQ(0, Record().extract(tone));
  EXPECT_EQ(0, tone.frequency);
  EXPECT_EQ(0, tone.amplitude);
  EXPECT_EQ(0, tone.phase);

  // A sine of frequency 0 at 90 degrees is a constant 1, and such a level is reported as a tone
  // near 0 Hz.
  ASSERT_EQ(0, Record().add(1, 0, 90).extract(tone));
  EXPECT_NEAR(0, tone.frequency, 0.01);
  EXPECT_NEAR(1, tone.amplitude, 1e-6);
}

TEST(Tone, IsExported) {
  const Record record = Record().add(2, 50.3, 30);
  std::vector<f64> signal(256), spectrum(128);
  Tone tone;
  ToneExport exported{.signal = signal.data(), .spectrum = spectrum.data()};
  const auto extract = [&](i32 n, ToneExportMode mode) {
    exported.mode = mode;
    return extractSingleTone(record.x.data(), n, record.dt, nullptr, tone, &exported);
  };
  ASSERT_EQ(0, extract(256, ToneExportMode::input));
  EXPECT_EQ(record.x, signal);
  // The level is in decibels of the effective value: an amplitude of 2 gives the root of 2, about
  // 3 dB. The tone at 50.3 Hz lies near bin 13, at 50.3 / 3.906 = 12.9.
  EXPECT_NEAR(20 * std::log10(std::numbers::sqrt2), spectrum[13], 0.5);
  EXPECT_EQ(record.dt, exported.interval);
  EXPECT_NEAR(1000 / 256.0, exported.spectrumBinWidth, 1e-12);

  ASSERT_EQ(0, extract(256, ToneExportMode::tone));
  // The record is nothing but the tone, so the rebuilt tone equals it and the residual below is
  // almost 0.
  for (i32 i = 0; i < 256; i++) ASSERT_NEAR(record.x[i], signal[i], 1e-6);
  EXPECT_NEAR(20 * std::log10(std::numbers::sqrt2), spectrum[13], 0.5);

  ASSERT_EQ(0, extract(256, ToneExportMode::residual));
  for (i32 i = 0; i < 256; i++) ASSERT_NEAR(0, signal[i], 1e-6);
  EXPECT_LT(spectrum[13], -100);

  signal.assign(256, 77);
  spectrum.assign(128, 77);
  // An unknown mode does not leave the results alone: signal, spectrum, tone and interval are all
  // cleared.
  EXPECT_EQ(code::analysisSelectorOutOfRange, extract(256, ToneExportMode{4}));
  EXPECT_EQ(std::vector<f64>(256), signal);
  EXPECT_EQ(std::vector<f64>(128), spectrum);
  EXPECT_EQ(0, tone.amplitude);
  EXPECT_EQ(0, exported.interval);
  EXPECT_EQ(code::toneRecordTooShort, extract(2, ToneExportMode::input));
}

TEST(DotProduct, StepsByIncrements) {
  const std::complex<f64> x[] = {{1, 2}, 10, 100}, y[] = {{3, 4}, 5, 6};
  struct {
    i32 n, incx, incy;
    std::complex<f64> sum;
  } const cases[] = {{0, 1, 1, 0}, {1, 1, 1, {11, -2}}, {3, -1, 1, {356, 388}}, {3, 0, 1, {14 + 8, 4 - 28}}};
  // The first factor is the conjugated one: (1 - 2i)(3 + 4i) = 11 - 2i. With an increment of -1, x
  // is read from its end, so 100 meets 3 + 4i; with 0, its first value is used each time.
  for (const auto& [n, incx, incy, sum] : cases) EXPECT_EQ(sum, conjugatedDotProduct(n, x, incx, y, incy));
}

}  // namespace
}  // namespace analysis
