/*
 * Converts volts, hertz and calibration constants into the integer words for excitation and
 * demodulation. The functions keep no state. computeExcitationCodes does the arithmetic without
 * limits, and the checked variant runs it only to see whether the results fit.
 */
#include "families/fendra/excitationCodes.h"

#include <numbers>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/rounding.h"

namespace nFendraCalToPrim {
namespace {
constexpr f64 kCodes = 8388608;                                         // 2^23
constexpr f64 kAmplitude = 12761925 / (std::numbers::sqrt2 * 1000000);  // volts at that many codes
constexpr f64 kStep = 11.996964450600185 / kCodes;                      // volts a code
}  // namespace

void computeExcitationCodes(f64 amplitude, f64 gain, f64 offset, u32& correctedAmplitudeCode, i32& offsetCode,
                            u32& amplitudeCode) {
  const f64 codes = amplitude * kCodes / kAmplitude;
  amplitudeCode = roundTo<u32>(codes);
  // The ideal code divided by the gain: 1 V has the ideal code 929584, and a gain of 1.01 lowers
  // the corrected one to 920380.
  correctedAmplitudeCode = roundTo<u32>(1 / gain * codes);
  offsetCode = roundTo<i32>(offset / std::numbers::sqrt2 / amplitude * kCodes);
}

void computeExcitationCodesChecked(f64 amplitude, f64 gain, f64 offset, Status& status) {
  if (status.isFatal()) return;
  u32 corrected = 0, plain = 0;
  i32 offsetCode = 0;
  computeExcitationCodes(amplitude, gain, offset, corrected, offsetCode, plain);
  constexpr i32 limit = 1 << 23;
  // The amplitude is unsigned and ends at 16777215; the offset is signed, from -8388608 to
  // 8388607.
  if (corrected >= 1u << 24 || offsetCode < -limit || offsetCode >= limit) {
    raise(status, {code::excitationConstantOutside});
  }
}

u8 computeFrequencyClass(f64 frequency, Status& status) {
  constexpr f64 highest = 10000, tolerance = 1e-7;
  // Values closer than a ten-millionth of the bound count as equal, so rounding does not shift the
  // octave.
  const auto isBelow = [=](f64 value, f64 bound) { return value < bound && bound - value > tolerance * bound; };
  if (!isBelow(frequency, highest) && isBelow(highest, frequency)) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return 0;
  u8 octaves = 0;
  // A frequency on a bound stays in the upper octave: 2500 Hz is below 5000 only and gives 1, 400
  // Hz is below all four bounds and gives 4.
  for (f64 bound = highest / 2; octaves < 4 && isBelow(frequency, bound); bound /= 2) ++octaves;
  return octaves;
}

void computeAmplitudeFrequencyWord(f64 factor, f64 amplitude, f64 frequency, u32& low, u32& high) {
  const f64 word = std::numbers::sqrt2 * (factor * amplitude) / kStep * (frequency / 10000) * 0.5 * 8192;
  const u64 rounded = roundTo<u64>(word);
  low = static_cast<u32>(rounded);
  high = static_cast<u32>(rounded >> 32);
}
}  // namespace nFendraCalToPrim
