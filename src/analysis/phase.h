#pragma once
// How late a sine of known phase arrives.
#include "platform/types.h"

namespace analysis {

// Seconds from the first sample to the zero crossing where the sine begins, found by its first quarter of amplitude.
// At least two periods of silence come before it.
i32 measureSineDelay(std::span<const f64> x, f64 amplitude, f64 period, f64 sampleRate, f64& delay);

// Degrees of a sine, from -90 to 270, of the tone with so many cycles in the record.
f64 measureTonePhase(std::span<const f64> x, f64 cycles);

// The impulse response of moving averages one after the other: two over 50 samples and two over 60. Its sum is 1.
i32 computeFilterResponse(std::vector<f64>& response);

}  // namespace analysis
