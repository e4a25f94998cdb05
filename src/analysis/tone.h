#pragma once
// Finds and measures a single tone in a record.
#include <complex>

#include "platform/types.h"

namespace analysis {

struct ToneSearchBand {
  f64 centre = 0;  // Hz
  f64 width = 0;   // to both sides of the centre, percent of the sampling rate; 0: no band
};

struct Tone {
  f64 frequency = 0;  // Hz
  f64 amplitude = 0;  // peak, in units of the samples
  f64 phase = 0;      // degrees of a sine, from -90 to 270
};

enum class ToneExportMode : i32 { none, input, tone, residual };

struct ToneExport {
  ToneExportMode mode = ToneExportMode::none;  // every other mode needs both arrays
  f64* signal = nullptr;                       // n values
  f64* spectrum = nullptr;                     // (n + 1) / 2 values, dB
  f64 interval = 0;                            // s
  f64 spectrumStart = 0;                       // Hz
  f64 spectrumBinWidth = 0;
};

// Measures the strongest sine tone in n samples taken every dt seconds. A band limits the search. After a failure all
// outputs are 0.
i32 extractSingleTone(const f64* x, i32 n, f64 dt, const ToneSearchBand* band, Tone& tone,
                      ToneExport* exported = nullptr);

// The sum of conj(x) * y over n elements. Increments count elements; a negative one starts at the far end.
std::complex<f64> conjugatedDotProduct(i32 n, const std::complex<f64>* x, i32 incx, const std::complex<f64>* y,
                                       i32 incy);

}  // namespace analysis
