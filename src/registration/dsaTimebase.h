#pragma once
// The timebase of the delta-sigma converters: a synthesizer with a 32-bit phase accumulator on 100 MHz.
#include "platform/types.h"

namespace dsaTimebase {
inline constexpr double wordsPerHertz = 42.94967296;             // 2^32 / 100 MHz
inline constexpr u32 tuningWord = 1125899907;                    // the first above 26.2144 MHz
inline constexpr double frequency = tuningWord / wordsPerHertz;  // Hz
inline constexpr double halfFrequency = frequency * 0.5;         // Hz, upper end of the search for a rate divisor
inline constexpr double latency = 52426 / frequency;             // seconds
}  // namespace dsaTimebase
