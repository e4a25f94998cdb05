#pragma once
// The power spectrum of a record, and the strongest tone in it.
#include "platform/types.h"

namespace analysis {

// The n samples, a power of two, become |X[k]|^2 / n^2 for k from 0 to n - 1. Both halves are equal to the last bit.
i32 computePowerSpectrum(std::span<f64> x);

// The frequency of the strongest tone above the second bin, in Hz, from a power of two of at least 4 samples.
i32 findStrongestTone(std::span<const f64> x, f64 sampleRate, f64& frequency);

}  // namespace analysis
