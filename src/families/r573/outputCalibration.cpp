/*
 * Derives new output constants from what the inputs read while the outputs play or hold known
 * voltages. For gain and offset, a tone in each output range is compared with its nominal
 * amplitude and with zero mean, after the reading is corrected by the input calibration. The
 * results wait in memory until write stores them. The common-mode calibration is separate: it fits
 * a line through four held voltages and sets the constants in the same call.
 */
#include "families/r573/outputCalibration.h"

#include <cmath>

#include "analysis/fits.h"
#include "analysis/waveforms.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/rounding.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kExternal = value::externalCalibrationArea, kChannels = tR573InternalSignals::kChannels;
constexpr f64 kCodeFactor = 0x1p-5;                                      // of the output's codes to its constants
constexpr f64 kOffsetLimits[] = {0.003171, 0.00838, 0.024803, 0.07623};  // volts, in the order of the ranges
constexpr f64 kGainLimit = 0.06294;

constexpr bool isBetween(f64 lowest, f64 value, f64 highest) { return lowest <= value && value <= highest; }
}  // namespace

// Needs inputs that are already measured, as their factor and offset correct the readings. Results
// are appended in the order of the ranges, so one object serves one measurement.
void tR573OutputCalibration::measure(const tR573InputCalibration& inputs, Status& status) {
  if (caps.ranges.size() != std::size(kOffsetLimits)) raise(status, {code::internalInconsistency});
  for (u32 i = 0; i < caps.ranges.size() && status.isNotFatal(); ++i) {
    const f64 high = caps.ranges[i].interval.high.toDouble(), amplitude = 0.891 * high;
    signals.playTone(amplitude, high, status);
    const auto tones = signals.measureTones({{u"_diff_ao0_vs_ao0Neg", u"_diff_ao1_vs_ao1Neg"}}, status);
    signals.stopOutputs(status);
    for (u32 channel = 0; channel < kChannels; ++channel) {
      // The scaling belongs to the range just played; the next playTone creates the task anew.
      const tScaling scaling = signals.getOutputScaling(channel, status);
      const f64 codesPerVolt = scaling.weight * kCodeFactor;
      const u32 range = caps.ranges[i].code;
      const u32 gain = loader.getAOGainConstant(kExternal, channel, value::differential, range, status);
      const i32 offset = loader.getAOOffsetConstant(kExternal, channel, value::differential, range, status);
      // With a constant of 8388608, 8.91 V wanted and 8.82 V found after correction, the new
      // constant is 8474206. That is a gain error of 0.0102, within 0.06294.
      const f64 newGain = gain * amplitude / (tones[channel].amplitude * inputs.getFactor(channel));
      // The old offset in volts less the mean that was still found. At 100000 codes per volt and a
      // scaling offset of 0, an old constant of 500 and a mean of 2 mV give 0.003 V, stored as
      // 300.
      const f64 newOffset = offset / codesPerVolt + scaling.offset - inputs.correct(channel, tones[channel].mean);
      const bool isGood =
          std::abs(newOffset) <= kOffsetLimits[i] && std::abs(newGain * 0x1p-23 - 1) <= kGainLimit;  // and numbers
      if (!isGood) raise(status, {code::calibrationFailed});
      outputs[channel].push_back({roundTo<u32>(newGain), roundTo<i32>(codesPerVolt * (newOffset - scaling.offset))});
    }
  }
}

void tR573OutputCalibration::write(u32 area, Status& status) {
  for (u32 channel = 0; channel < kChannels; ++channel) {
    // A measurement that failed may have left fewer entries than ranges; the check of the status
    // keeps the loop from reaching for them.
    for (u32 i = 0; i < caps.ranges.size() && status.isNotFatal(); ++i) {
      const auto& [gain, offset] = outputs[channel][i];
      for (const i32 terminals : {value::differential, value::pseudoDifferential}) {
        loader.setAOGainConstant(area, channel, terminals, caps.ranges[i].code, gain, status);
        loader.setAOOffsetConstant(area, channel, terminals, caps.ranges[i].code, offset, status);
      }
    }
  }
}

// The list of areas must not be empty. Its first area supplies both the constants in force during
// the measurement and the old values that are adjusted.
void calibrateR573CommonMode(tR573InternalSignals& signals, tPXIe_R573CalibrationLoader& loader,
                             std::span<const u32> areas, Status& status) {
  constexpr u32 steps = 4;
  constexpr f64 divider = 1.002387413;  // in front of the inputs
  const u32 area = areas.front();
  std::array<f64, steps> wanted;
  // Four evenly spaced voltages with both ends included: 5.1, 3.367, 1.633 and -0.1.
  checkAnalysis(analysis::generateRamp(steps, 5.1, -0.1, analysis::EndPoint::included, wanted.data(),
                                       analysis::RampScale::linear),
                status);
  tR573InternalSignals::tOfEach<std::array<f64, steps>> measured{};
  signals.createInputs(area, status);
  for (u32 i = 0; i < steps && status.isNotFatal(); ++i) {
    signals.holdCommonMode(wanted[i], area, status);
    tTimerTimeWasterSleep::sleep(i == 0 ? 2'000'000 : 1'000'000);  // microseconds
    const auto positive = signals.measureLevels({{u"_ao0_vs_aognd", u"_ao1_vs_aognd"}}, status);
    const auto negative = signals.measureLevels({{u"_ao0neg_vs_aognd", u"_ao1neg_vs_aognd"}}, status);
    for (u32 channel = 0; channel < kChannels; ++channel) {
      // The mean of both terminals cancels any voltage between them, and the factor undoes the
      // divider: 2.496 V and 2.492 V give 2.494 * 1.002387 = 2.49995 V.
      measured[channel][i] = (positive[channel] + negative[channel]) / 2 * divider;
    }
  }
  for (u32 channel = 0; channel < kChannels && status.isNotFatal(); ++channel) {
    const analysis::Line line = analysis::fitLine(wanted, measured[channel]);
    // The line maps wanted to real volts, so it is applied on top of the old conversion. A weight
    // of 9e-5 and an offset of -0.4, with slope 1.01 and intercept 0.002, become 9.09e-5 and
    // -0.402.
    const f32 weight = static_cast<f32>(loader.getAOCommonModeLSBWeight(area, channel, status) * line.slope);
    const f32 offset =
        static_cast<f32>(loader.getAOCommonModeOffset(area, channel, status) * line.slope + line.intercept);
    const bool isGood = isBetween(8.795393705295283e-05, weight, 9.171806550657493e-05) &&
                        isBetween(-0.8170510023841857, offset, -0.05294900238418582);
    if (!isGood) raise(status, {code::calibrationFailed});
    for (const u32 written : areas) {
      loader.setAOCommonModeLSBWeight(written, channel, weight, status);
      loader.setAOCommonModeOffset(written, channel, offset, status);
    }
  }
}
}  // namespace nOSTRA100
