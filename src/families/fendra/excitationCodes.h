#pragma once
// The words that the excitation of the LVDT module takes, from calibrated quantities.
#include "platform/qxmdbgu/status.h"

namespace nFendraCalToPrim {
void computeExcitationCodes(f64 amplitude, f64 gain, f64 offset, u32& correctedAmplitudeCode, i32& offsetCode,
                            u32& amplitudeCode);
// Refuses constants with which a code would leave its 24 bits.
void computeExcitationCodesChecked(f64 amplitude, f64 gain, f64 offset, Status& status);
// The demodulator has filters for each octave of the excitation: 0 from 5 to 10 kHz, 4 below 625 Hz.
u8 computeFrequencyClass(f64 frequency, Status& status);
void computeAmplitudeFrequencyWord(f64 factor, f64 amplitude, f64 frequency, u32& low, u32& high);
}  // namespace nFendraCalToPrim
