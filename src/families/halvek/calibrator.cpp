/*
 * Measures the constants of eight converters and stores them in one area of the loader. The two
 * public methods differ in the origin of the reference voltage and in the area; both run
 * calibrate, which tunes the trims, gathers curves, reference and zeros in a tReadings, and
 * computes and checks constants only if all of that worked. The trims are stored earlier, as soon
 * as they are found. The steps share one task, which connect sets up anew for each signal, and one
 * status.
 */
#include "families/halvek/calibrator.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "analysis/fits.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxpalu/time.h"
#include "qxmior/cal/channelStatistics.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kLimits[] = {0.1, 1, 15, 10};  // of the ranges, volts, in the order of the constants
constexpr u32 kWidestSignal = 3;             // the range in which curves of others and the reference are measured

// Points 0 to 3 must stay in the order of the ranges, since writeConstants takes the terms of
// curves[range]. Point 4 measures the smallest range again, and only its amplitude is used, for
// the gain.
struct tPoint {  // of the curves
  f64 amplitude = 0, limit = 0;
  u32 samples = 0;
  const char16_t* signal = u"calSrcHi";
};
// The smallest range has two: the divided source is free of noise, the other one is known.
constexpr tPoint kCurvePoints[] = {
    {10, 0.1, 1000, u"calSrcLo"}, {1, 1, 1000}, {10, 15, 1000}, {10, 10, 1000}, {0.1, 0.1, 2000}};

struct tBounds {
  f64 low = 0, high = 0;
  bool contain(f64 value) const {
    // Bounds left at {} accept only what is within 1e-7 of zero. Without the tolerance the strict
    // comparisons would refuse even 0. A value that is no number fails both comparisons.
    constexpr f64 tolerance = 1e-7;
    return value > low - tolerance && value < high + tolerance;
  }
};
constexpr tBounds within(f64 limit) { return {-limit, limit}; }
struct tConstantBounds {
  tBounds offset, gain;
  std::array<tBounds, 4> linearity;  // from the second order on
};
constexpr tConstantBounds kBounds[] = {
    {{-0.00178, 0.000721}, {1.01789, 1.03225}, {{{}, within(0.024), {}, within(1.6)}}},
    {{-0.010875, 0.000285}, {1.01822, 1.03192}, {{{}, within(0.00024), {}, within(0.00016)}}},
    {{-0.152342, -0.006507}, {1.02111, 1.02901}, {{{}, within(1.067e-6), {}, within(3.16e-9)}}},
    {{-0.101818, -0.004081}, {1.02204, 1.02806}, {{{}, within(2.4e-6), {}, within(1.6e-8)}}}};

// The cosine of 2 Hz in samples taken a thousand times a second, as the converter would read it if it were straight.
std::vector<f64> fitCosine(std::span<const f64> samples, f64& amplitude) {
  // 1000 samples a second over 2 Hz make 500 a period. The curves have 1000 or 2000 samples, so
  // whole periods, over which a constant offset cancels out of the sums.
  const auto angle = [](std::size_t i) { return 2 * std::numbers::pi * static_cast<f64>(i) / 500; };
  f64 x = 0, y = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    x += samples[i] * std::cos(angle(i));
    y -= samples[i] * std::sin(angle(i));
  }
  // For samples A * cos(angle + p) the sums come to x = n / 2 * A * cos(p) and y = n / 2 * A *
  // sin(p), hence the factor 2 / n here and the phase from atan2.
  amplitude = 2 * std::hypot(x, y) / static_cast<f64>(samples.size());
  const f64 phase = std::atan2(y, x);
  std::vector<f64> cosine;
  for (std::size_t i = 0; i < samples.size(); ++i) cosine.push_back(amplitude * std::cos(angle(i) + phase));
  return cosine;
}
}  // namespace

tHalvekAICalibrator::tHalvekAICalibrator(nQXMRL120::tDriverProxy& driver, const Wide& deviceName,
                                         tHalvekCalibrationLoader& loader, Status& status)
    : driver(driver), deviceName(deviceName), loader(loader) {
  // After an error the sources are empty, so the calibration that follows must get this same
  // status.
  sources.open(driver, status);
}

void tHalvekAICalibrator::selfCalibrate(Status& status) {
  constexpr u32 area = value::selfCalibrationArea;
  calibrate(loader.getCalReferenceVoltage(area, 0, status), area, status);
}

void tHalvekAICalibrator::externalCalibrate(f64 reference, Status& status) {
  constexpr f64 lowest = 6.5, highest = 7.5;
  constexpr u32 area = value::externalCalibrationArea;
  // Negated as a whole, so that a value that is no number is refused too.
  if (!(lowest <= reference && reference <= highest)) {
    raise(status, {code::referenceOutOfRange}, item(report::windowLow, lowest), item(report::windowHigh, highest));
  }
  loader.setCalReferenceVoltage(area, 0, static_cast<f32>(reference), status);
  calibrate(reference, area, status);
}

void tHalvekAICalibrator::calibrate(f64 reference, u32 area, Status& status) {
  AtExit end(status, [&](Status& own) { task.destroy(own); });
  tReadings readings;
  // The trims come first, as all later readings are taken with them. The curves in turn need the
  // offsets of the sources.
  tuneTrims(area, status);
  readCurves(findSourceOffsets(status), readings, status);
  sources.switchOff(status);
  readReference(readings, status);
  readZeros(readings, status);
  if (status.isFatal()) return;
  writeConstants(readings, reference, area, status);
  checkConstants(area, status);
}

void tHalvekAICalibrator::connect(const Wide& signal, f64 rate, u32 samples, Status& status) {
  taskRate = rate;
  task.create(driver,
              {.channels = deviceName + u"/_" + signal + u"_vs_aignd0:7",
               .terminals = value::differential,
               .rate = rate,
               .samples = samples},
              status);
}

std::vector<f64> tHalvekAICalibrator::read(u32 samples, u32 skipped, f64 limit, i32 autoZero, Status& status) {
  task.setChannel(attribute::inputMaximum, limit, status);
  task.setChannel(attribute::inputMinimum, -limit, status);
  task.setChannel(attribute::autoZeroMode, autoZero, status);
  // Raw readings are needed here: with the present constants applied, the new ones would only
  // correct what those leave.
  task.setChannel(attribute::bypassCalibration, u32{1}, status);
  const std::vector<f64> all = task.read(samples, samples / taskRate + 1, status);
  std::vector<f64> kept;
  // Each converter's block loses its own first samples: 1500 read with 500 skipped leave 1000, so
  // converter i starts at i * 1000 in the result. The loop relies on whole blocks, as it ends on
  // equality.
  for (auto block = all.begin(); block != all.end(); block += samples) {
    kept.insert(kept.end(), block + skipped, block + samples);
  }
  return kept;
}
tHalvekAICalibrator::tLevels tHalvekAICalibrator::readMeans(u32 samples, u32 skipped, f64 limit, i32 autoZero,
                                                            Status& status) {
  tLevels levels{};
  std::ranges::copy(computeChannelMeans(read(samples, skipped, limit, autoZero, status), kConverters, status),
                    levels.begin());
  return levels;
}

// The capacitor with the least noise, in steps that become finer.
void tHalvekAICalibrator::tuneTrims(u32 area, Status& status) {
  // Each pass tries 21 distances around the best of the pass before, first -80 to 80 in steps of
  // 8, at last -10 to 10 in steps of 1. That makes 84 measurements, against 162 for each value
  // from 47 to 208.
  constexpr struct { i32 width, step; } passes[] = {{160, 8}, {80, 4}, {40, 2}, {20, 1}};
  constexpr i32 lowest = 47, highest = 208;
  constexpr u8 middle = 128;
  constexpr u32 samples = 20000, settlingTime = 40'000;  // microseconds

  connect(u"aignd", 2e6, samples, status);
  tHalvekCalibrationSources::tTrims best;
  best.fill(middle);
  for (const auto& [width, step] : passes) {
    // best changes during the pass, so distances count from a copy. The least noise starts anew,
    // and the old best competes again at distance 0.
    const auto center = best;
    auto candidates = best;
    tLevels leastNoise;
    leastNoise.fill(std::numeric_limits<f64>::infinity());
    for (i32 distance = -width / 2; distance <= width / 2; distance += step) {
      // The converters move by the same distance in one measurement, but each keeps its own best.
      // The ninth trim is not in this loop and stays at 128.
      for (u32 i = 0; i < kConverters; ++i) {
        candidates[i] = static_cast<u8>(std::clamp(center[i] + distance, lowest, highest));
      }
      sources.setTrims(candidates, status);
      if (status.isNotFatal()) tTimerTimeWasterSleep::sleep(settlingTime);
      const auto noise = computeChannelAcRms(read(samples, 0, kLimits[0], value::none, status), kConverters, status);
      if (status.isFatal()) return;
      for (u32 i = 0; i < kConverters; ++i) {
        // On equal noise the value tried first stays, and a noise that is no number never wins.
        if (!(noise[i] < leastNoise[i])) continue;
        best[i] = candidates[i];
        leastNoise[i] = noise[i];
      }
    }
  }
  for (u32 i = 0; i < best.size(); ++i) loader.setTrimCapValue(area, i, best[i], status);
  // The hardware still holds the last candidates, while the measurements that follow need the best
  // ones.
  sources.setTrims(best, status);
}

tHalvekAICalibrator::tLevels tHalvekAICalibrator::findSourceOffsets(Status& status) {
  constexpr u32 samples = 15, settling = 5;
  tLevels offsets{};
  connect(u"calSrcHi", 10, samples, status);
  sources.stopWave(status);
  // Each turn sets the negative of the offset found so far and adds what is left. If the first
  // turn reads 3 mV in the 10 V range, the second sets -3 mV and reads the small remainder in the
  // 0.1 V range, with 30 samples instead of 15.
  for (const u32 turn : {1, 2, 3}) {
    for (u32 i = 0; i < kConverters; ++i) sources.setLevel(i, -offsets[i], status);
    task.setTiming(attribute::samplesPerChannel, u64{turn * samples}, status);
    const tLevels left = readMeans(turn * samples, settling, turn == 1 ? 10 : 0.1, value::everySample, status);
    for (u32 i = 0; i < kConverters; ++i) offsets[i] += left[i];
  }
  return offsets;
}

void tHalvekAICalibrator::readCurves(const tLevels& sourceOffsets, tReadings& readings, Status& status) {
  constexpr u32 turns = 6, settling = 500, leftOut[] = {2, 4};
  for (u32 turn = 0; turn < turns; ++turn) {
    for (u32 point = 0; point < kPoints && status.isNotFatal(); ++point) {
      const auto& [amplitude, limit, samples, signal] = kCurvePoints[point];
      connect(signal, 1000, settling + samples, status);
      for (u32 i = 0; i < kConverters; ++i) sources.setLevel(i, -sourceOffsets[i], status);
      sources.startWave(amplitude, status);
      const std::vector<f64> all = read(settling + samples, settling, limit, value::none, status);
      if (status.isFatal()) return;
      for (u32 i = 0; i < kConverters; ++i) {
        const auto own = std::span(all).subspan(i * samples, samples);
        tCurve found, &mean = readings.curves[i][point];
        const std::vector<f64> cosine = fitCosine(own, found.amplitude);
        // The fit leads from the readings to the ideal cosine, so its terms correct a reading.
        // Orders 2 and 4 are left out, which is why kBounds wants them at zero.
        checkAnalysis(analysis::fitPolynomial(own, cosine, found.terms, leftOut), status);
        mean.amplitude += found.amplitude / turns;
        for (u32 k = 0; k < mean.terms.size(); ++k) mean.terms[k] += found.terms[k] / turns;
      }
    }
  }
}

void tHalvekAICalibrator::readReference(tReadings& readings, Status& status) {
  constexpr u32 turns = 40, samples = 101;
  connect(u"7VRef", 10000, samples, status);
  for (u32 turn = 0; turn < turns && status.isNotFatal(); ++turn) {
    const tLevels levels = readMeans(samples, 1, kLimits[kWidestSignal], value::once, status);
    for (u32 i = 0; i < kConverters; ++i) readings.reference[i] += levels[i] / turns;
  }
}

void tHalvekAICalibrator::readZeros(tReadings& readings, Status& status) {
  constexpr u32 samples = 11;
  connect(u"aignd", 10000, samples, status);
  for (u32 range = 0; range < kRanges; ++range) {
    // Read without auto-zero, so that the converter's own offset stays in the reading;
    // writeConstants stores its negative.
    readings.zeros[range] = readMeans(samples, 1, kLimits[range], value::none, status);
  }
}

void tHalvekAICalibrator::writeConstants(const tReadings& readings, f64 reference, u32 area, Status& status) {
  constexpr struct {
    u32 point;       // whose amplitude tells the gain
    f64 factor;      // between the amplitude of the widest signal and that one
    f64 correction;  // of the gain
  } kGains[kRanges] = {{4, 100, 6e-6}, {1, 10, 0}, {2, 1, 0}, {3, 1, 0}};
  constexpr u32 kBorrowing = 2;  // no signal fills this range: its curve is that of the widest signal

  for (u32 converter = 0; converter < kConverters; ++converter) {
    const auto& curves = readings.curves[converter];
    const auto& widest = curves[kWidestSignal];
    f64 straight = 0;  // reading of the reference
    // Horner's scheme from the fifth order down to the first; the constant term of the curve is
    // not added.
    for (u32 k = 5; k > 0; --k) straight = (straight + widest.terms[k]) * readings.reference[converter];
    for (u32 range = 0; range < kRanges; ++range) {
      const auto& [point, factor, correction] = kGains[range];
      const f64 share = curves[point].amplitude / widest.amplitude;
      // Ideally a wave of 0.1 V has a share of 0.01, which the factor 100 brings to 1. If the
      // range reads 1 % less than the widest one, 0.99 remains and raises the gain by 1 / 0.99.
      // Likewise a reference of 7 V read as 6.9 V raises it by 7 / 6.9.
      const f64 gain = curves[range].terms[1] / (share * factor * straight / reference) + correction;
      std::vector<f32> linearity;
      for (u32 k = 2; k < 6; ++k) {
        // The 1.5 is 15 V over 10 V. With a share of 1 the third order is divided by 1.5 squared,
        // 2.25, and the fifth by 5.0625.
        linearity.push_back(static_cast<f32>(range == kBorrowing ? widest.terms[k] / std::pow(1.5 * share, k - 1)
                                                                 : curves[range].terms[k]));
      }
      loader.setAIOffsetCalConstant(area, converter, range, static_cast<f32>(-readings.zeros[range][converter]),
                                    status);
      loader.setAIGainCalConstant(area, converter, range, static_cast<f32>(gain), status);
      loader.setAILinearityPolynomial(area, converter, range, linearity, status);
    }
  }
}

void tHalvekAICalibrator::checkConstants(u32 area, Status& status) {
  bool isGood = true;
  // The constants are read back from the loader, so their rounding to f32 is checked as well. Any
  // code but 0 in this separate status fails the check, even if all bounds hold.
  Status reading;  // tells that one is no number
  for (u32 converter = 0; converter < kConverters; ++converter) {
    for (u32 range = 0; range < kRanges; ++range) {
      const auto& [offset, gain, linearity] = kBounds[range];
      std::vector<f32> terms;
      loader.getAILinearityPolynomial(area, converter, range, terms, reading);
      isGood =
          isGood && offset.contain(loader.getAIOffsetCalConstant(area, converter, range, reading)) &&
          gain.contain(loader.getAIGainCalConstant(area, converter, range, reading)) &&
          std::ranges::equal(linearity, terms, [](const tBounds& bounds, f32 term) { return bounds.contain(term); });
    }
  }
  if (isGood && reading.code == 0) return;
  raise(status, {area == value::selfCalibrationArea ? code::selfCalibrationOutside : code::adjustmentFailed});
}
}  // namespace nOSTRA100
