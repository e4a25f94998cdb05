#pragma once
// Test waveforms. Phases are degrees of a sine.
#include "platform/types.h"

namespace analysis {

// frequency: cycles per sample. phase comes back as that of the sample after the last one, from 0 to below 360, so that
// the next block continues the wave.
i32 generateSineWave(i32 n, f64 amplitude, f64 frequency, f64& phase, f64* y);

// cycles: periods in the whole record.
i32 generateSinePattern(i32 n, f64 amplitude, f64 phase, f64 cycles, f64* y);

enum class EndPoint : i32 { included, excluded };
enum class RampScale : i32 { linear, logarithmic };

i32 generateRamp(i32 n, f64 start, f64 end, EndPoint endPoint, f64* y, RampScale scale);

}  // namespace analysis
