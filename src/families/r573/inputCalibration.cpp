/*
 * Turns readings of known voltages into a correction factor for each input and into gain and
 * offset constants for its ranges. A sine from outside gives the internal reference its value, and
 * that value, passed to measure, sets the scale of the inputs at 10 V. Tones from the module's own
 * outputs carry the scale over to the other ranges, and readings of ground give the offsets.
 * Results stay in memory by input and range until write hands them to the loader.
 */
#include "families/r573/inputCalibration.h"

#include <cmath>

#include "qxmior/cal/rounding.h"

namespace nOSTRA100 {
using tCalibration = tR573InputCalibration;

namespace {
constexpr u32 kExternal = value::externalCalibrationArea, kChannels = tR573InternalSignals::kChannels;
constexpr u32 kDifferential = 0, kPseudoDifferential = 1;  // of the loader
constexpr i32 kCouplings[] = {value::dc, value::ac};
constexpr u32 kReferenceRange = 3;  // 10 V

struct tRangeRules {  // volts; in the order of the ranges
  f64 amplitude = 0, gainLimit = 0, offsetLimit = 0;
};
constexpr tRangeRules kRules[] = {{0.281, 0.00691, 0.001677}, {0.891, 0.00691, 0.002023}, {2.81, 0.00691, 0.003118},
                                  {8.91, 0.00691, 0.006579},  {8.91, 0.01029, 0.017524},  {8.91, 0.01029, 0.052134}};

const Name kGround = u"_aignd_vs_aignd", kReference = u"_calref_vs_aignd", kOutside = u"_external_channel";
const tView kOutputs{{u"_diff_ao0_vs_ao0Neg", u"_diff_ao1_vs_ao1Neg"}};

void checkLimit(f64 error, f64 limit, Status& status) {  // what is no number is outside
  if (!(std::abs(error) <= limit)) raise(status, {code::calibrationFailed});
}
}  // namespace

// The first input reads both the sine and the reference with the same limit of 10 V, so its gain
// error drops out of the quotient. With 6.3 V given, 6.237 V measured and 4.95 V between reference
// and ground, the result is 6.3 * 4.95 / 6.237 = 5 V.
f64 measureR573Reference(tR573InternalSignals& signals, f64 rms, Status& status) {
  constexpr f64 expected = 6.3, lowest = 0.95 * 6.3, highest = 6.615;  // volts RMS
  constexpr f64 frequency = 1000, tolerance = 50;                      // Hz
  signals.createInputs(kExternal, status);
  const tMeasuredTone tone = signals.measureTones({{kOutside, kOutside}}, status)[0];
  const f64 measured = tone.amplitude / std::sqrt(2.0);
  if (!(lowest <= measured && measured <= highest)) {
    raise(status, {code::referenceOutOfRange}, item(report::givenRms, measured), item(report::expectedRms, expected));
  }
  checkLimit(tone.frequency - frequency, tolerance, status);
  const f64 ground = signals.measureLevels({{kGround, kGround}}, status)[0];
  const f64 reference = signals.measureLevels({{kReference, kGround}}, status)[0];
  return rms * (reference - ground) / measured;
}

f64 tCalibration::getLimit(u32 range) const {
  return std::min(frontEnd.ranges[range].interval.high.toDouble(), frontEnd.maximum);
}

// The order matters: gains are multiplied by the factors, and offsets are scaled by the new gains.
// Sizing the ranges here is also what lets write index them.
void tCalibration::measure(f64 reference, Status& status) {
  if (frontEnd.ranges.size() != std::size(kRules)) raise(status, {code::internalInconsistency});
  for (tInput& input : inputs) input.ranges.resize(frontEnd.ranges.size());
  signals.createInputs(kExternal, status);
  measureFactors(reference, status);
  measureGains(status);
  measureOffsets(status);
}

// Swapping ground and reference between the inputs gives each input both levels, and their
// difference is free of its offset. A reference of 5 V read as 4.96 V, with ground at 0.01 V,
// gives 5 / 4.95 = 1.0101.
void tCalibration::measureFactors(f64 reference, Status& status) {
  signals.measureLevels({{kGround, kGround}}, status);  // lets the inputs settle
  const auto second = signals.measureLevels({{kGround, kReference}}, status);
  const auto first = signals.measureLevels({{kReference, kGround}}, status);
  inputs[0].factor = reference / (first[0] - second[0]);
  inputs[1].factor = reference / (second[1] - first[1]);
}

void tCalibration::measureGains(Status& status) {
  const auto measureTone = [&](f64 amplitude, const tView& view) {
    signals.playTone(amplitude, 10, status);
    const auto tones = signals.measureTones(view, status);
    signals.stopOutputs(status);
    return tones;
  };
  const f64 widest = kRules[kReferenceRange].amplitude;
  const auto reference = measureTone(widest, kOutputs);
  for (u32 i = 0; i < frontEnd.ranges.size() && status.isNotFatal(); ++i) {
    const auto tones = measureTone(kRules[i].amplitude, {kOutputs.signals, getLimit(i), value::ac});
    const u32 range = frontEnd.ranges[i].code;
    for (u32 channel = 0; channel < kChannels; ++channel) {
      // True amplitude over measured one. The true one is the corrected reading at 8.91 V scaled
      // to this range's amplitude, which holds because the outputs play both tones in one range.
      // An old constant of 8388608, a gain of 1, and a ratio of 1.002 give 8405385; the error of
      // 0.002 is within 0.00691.
      const f64 ratio = reference[channel].amplitude / tones[channel].amplitude * inputs[channel].factor *
                        kRules[i].amplitude / widest;
      const f64 constant = loader.getAIGainConstant(kExternal, channel, range, kDifferential, status) * ratio;
      tRangeResult& result = inputs[channel].ranges[i];
      result.gain = constant * 0x1p-23;
      result.gainConstant = roundTo<u32>(constant);
      checkLimit(result.gain - 1, kRules[i].gainLimit, status);
    }
  }
}

void tCalibration::measureOffsets(Status& status) {
  // Coupling is the outer loop because a change of it has to settle far longer than a change of
  // range.
  for (u32 coupling = 0; coupling < std::size(kCouplings); ++coupling) {
    for (u32 i = 0; i < frontEnd.ranges.size() && status.isNotFatal(); ++i) {
      const auto grounds = signals.measureLevels({{kGround, kGround}, getLimit(i), kCouplings[coupling]}, status);
      const u32 range = frontEnd.ranges[i].code;
      for (u32 channel = 0; channel < kChannels; ++channel) {
        tRangeResult& result = inputs[channel].ranges[i];
        // Read after the measurement, while the task is still set to this range and coupling.
        const tScaling scaling = signals.getInputScaling(channel, status);
        const f64 correction = -grounds[channel] * result.gain;
        const i32 old =
            loader.getAIOffsetConstant(kExternal, channel, range, kDifferential, kCouplings[coupling], status);
        const f64 volts = old * scaling.weight + scaling.offset + correction;
        // Amounts to the old constant plus correction / weight. With a weight of 1 µV, an old
        // constant of 100, ground read as 50 µV and a gain of 1, the new constant is 50.
        result.offsetConstants[coupling] = roundTo<i32>((volts - scaling.offset) / scaling.weight);
        checkLimit(volts, kRules[i].offsetLimit, status);
        // Only this case matches the view in which correct is applied later: 10 V and DC.
        if (i == kReferenceRange && kCouplings[coupling] == value::dc) inputs[channel].offset = correction;
      }
    }
  }
}

void tCalibration::write(u32 area, Status& status) {
  for (u32 channel = 0; channel < kChannels; ++channel) {
    for (u32 i = 0; i < frontEnd.ranges.size(); ++i) {
      const tRangeResult& result = inputs[channel].ranges[i];
      const u32 range = frontEnd.ranges[i].code;
      // Only differential terminals were measured; pseudo-differential ones get the same
      // constants.
      for (const u32 terminals : {kDifferential, kPseudoDifferential}) {
        loader.setAIGainConstant(area, channel, range, terminals, result.gainConstant, status);
        for (u32 coupling = 0; coupling < std::size(kCouplings); ++coupling) {
          loader.setAIOffsetConstant(area, channel, range, terminals, kCouplings[coupling],
                                     result.offsetConstants[coupling], status);
        }
      }
    }
  }
}
}  // namespace nOSTRA100
