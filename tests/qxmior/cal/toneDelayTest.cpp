// How late a tone arrives.
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "qxmior/cal/toneDelay.h"

namespace nOSTRA100 {
namespace {
// Makes the tone that is sent and finds the delay of a simulated recording of it. The recording is
// a sine that starts after the silence and the delay, so the right answer is known for each case.
// Records that are too short or without a tone have to be refused.
constexpr tToneDelay kTone{.frequency = 10000,
                           .amplitude = 5,
                           .silence = 0.2,
                           .length = 0.6,
                           .phaseStart = 0.3,
                           .phaseLength = 0.2,
                           .correction = 1e-6,
                           .correctionSamples = 2};
constexpr f64 kInputRate = 250000, kOutputRate = 700000;

// Records 0.55 s, which are 137500 samples at the input rate. Before the delayed start the time is
// negative and the samples stay 0.
std::vector<f64> delayed(f64 delay) {
  std::vector<f64> record(static_cast<u32>(0.55 * kInputRate));
  for (u32 i = 0; i < record.size(); ++i) {
    const f64 time = i / kInputRate - kTone.silence - delay;
    if (time >= 0) record[i] = kTone.amplitude * std::sin(2 * std::numbers::pi * kTone.frequency * time);
  }
  return record;
}

TEST(ToneDelay, IsFoundBeyondAPeriod) {
  Status status;
  const auto waveform = makeDelayTone(kTone, kOutputRate, status);
  // 0.6 s at 700 kHz are 420000 samples, silence included. The tone starts at sample 140000, where
  // the sine itself is 0, so its neighbours are checked.
  EXPECT_EQ(waveform.size(), 420000u);
  EXPECT_EQ(waveform[139999], 0);
  EXPECT_GT(waveform[140001], 0);
  // A period lasts 100 µs, so the phase alone can't tell 164.8 µs from 64.8 µs. The corrections
  // add 1 µs and two input samples of 4 µs, 9 µs in all.
  for (const f64 delay : {0.0, 12e-6, 99e-6, 164.8e-6, 1234e-6}) {
    const f64 corrected = delay + 1e-6 + 2 / kInputRate;
    EXPECT_NEAR(findToneDelay(kTone, delayed(delay), kInputRate, kOutputRate, status), corrected, 1e-9);
  }
  EXPECT_EQ(status.code, 0);
}

TEST(ToneDelay, NeedsTheWholeRecord) {
  const auto record = delayed(0);
  // The phase is measured from 0.3 s to 0.5 s, which needs 125000 samples; the last case is one
  // short.
  for (const u32 samples : {0u, 100u, 124999u}) {
    SCOPED_TRACE(samples);
    Status status;
    EXPECT_EQ(findToneDelay(kTone, std::span(record).first(samples), kInputRate, kOutputRate, status), 0);
    EXPECT_EQ(status.code, code::internalInconsistency);
  }
  Status status;
  EXPECT_EQ(findToneDelay(kTone, std::vector<f64>(record.size()), kInputRate, kOutputRate, status), 0);  // no tone
  EXPECT_EQ(status.code, code::internalInconsistency);
}
}  // namespace
}  // namespace nOSTRA100
