#pragma once
// How long a tone takes from a module's output back to its converter. The output is silent at first: the beginning of
// the tone tells the delay to within a period, its phase tells the rest.
#include "qxmior/cal/internalTask.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
struct tToneDelay {
  f64 frequency = 0, amplitude = 0;  // Hz, volts
  f64 silence = 0, length = 0;       // seconds; the silence is part of the length
  // Part of the record whose phase is measured: a whole number of periods, when the tone has settled. Seconds
  f64 phaseStart = 0, phaseLength = 0;
  f64 correction = 0;         // seconds, what the way through the module adds
  f64 correctionSamples = 0;  // the same in samples of the record
};

std::vector<f64> makeDelayTone(const tToneDelay& tone, f64 outputRate, Status& status);
// Seconds; 0 after an error. A record that is too short is one.
f64 findToneDelay(const tToneDelay& tone, std::span<const f64> record, f64 inputRate, f64 outputRate, Status& status);

struct tToneOutput {  // that plays the tone
  Wide channel;       // "Dev1/ao0"
  i32 terminals = value::differential;
  f64 range = 10;  // volts
};
// Plays the tone while the input runs, which is ready but for its start and stopped afterwards.
f64 measureToneDelay(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDSACaps& caps, const tToneDelay& tone,
                     const tToneOutput& played, tInternalTask& input, Status& status);

f64 getConverterRate(const nOSTRALP100::tBaseRate& base);  // samples a second, past the resampler
}  // namespace nOSTRA100
