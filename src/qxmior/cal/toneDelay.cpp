/*
 * Measures a delay by playing silence followed by a sine and looking for the sine in a record of
 * the input. makeDelayTone builds the waveform, measureToneDelay plays and records it, and
 * findToneDelay evaluates the record. The silence must be rounded the same way in the first and
 * the last of these steps, because the evaluation subtracts it from the time at which the tone was
 * found.
 */
#include "qxmior/cal/toneDelay.h"

#include <cmath>

#include "analysis/phase.h"
#include "analysis/waveforms.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/rounding.h"
#include "registration/dsaTimebase.h"

namespace nOSTRA100 {
std::vector<f64> makeDelayTone(const tToneDelay& tone, f64 outputRate, Status& status) {
  const u32 silent = roundTo<u32>(tone.silence * outputRate), samples = roundTo<u32>(tone.length * outputRate);
  // At least one sample of tone must remain, or &waveform[silent] below would point past the end.
  if (silent >= samples) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return {};
  std::vector<f64> waveform(samples);
  f64 phase = 0;
  checkAnalysis(analysis::generateSineWave(static_cast<i32>(samples - silent), tone.amplitude,
                                           tone.frequency / outputRate, phase, &waveform[silent]),
                status);
  return waveform;
}

f64 findToneDelay(const tToneDelay& tone, std::span<const f64> record, f64 inputRate, f64 outputRate, Status& status) {
  constexpr f64 searchStart = 0.1;  // seconds
  const f64 period = 1 / tone.frequency;
  const u32 phaseStart = roundTo<u32>(tone.phaseStart * inputRate),
            phaseLength = roundTo<u32>(tone.phaseLength * inputRate), start = roundTo<u32>(searchStart * inputRate);
  // The sum is taken in 64 bits so that two large counts can't wrap and pass. The second test
  // keeps the search from starting on an empty span.
  if (u64{phaseStart} + phaseLength > record.size() || start >= record.size()) {
    raise(status, {code::internalInconsistency});
  }
  if (status.isFatal()) return 0;
  const f64 degrees =
      analysis::measureTonePhase(record.subspan(phaseStart, phaseLength), tone.frequency * tone.phaseLength);
  f64 beginning = 0;
  checkAnalysis(analysis::measureSineDelay(record.subspan(start), tone.amplitude, period, inputRate, beginning),
                status);
  if (status.isFatal()) return 0;
  // The phase gives a zero crossing that is exact but ambiguous by whole periods; the rough
  // beginning picks the period. At 1 kHz, with phaseStart at 0.2 s and 90 degrees, zero is 0.19975
  // s. A beginning found at 0.15012 s gives round(-49.63) = -50 periods, so the tone began at
  // 0.14975 s.
  const f64 zero = phaseStart / inputRate - degrees / 360 * period;
  const f64 periods = std::round((beginning + searchStart - zero) / period);
  const f64 silence = roundTo<u32>(tone.silence * outputRate) / outputRate;
  return periods * period + zero - silence + tone.correction + tone.correctionSamples / inputRate;
}

f64 getConverterRate(const nOSTRALP100::tBaseRate& base) {
  return base.tuningWord / dsaTimebase::wordsPerHertz / base.divisor;
}

f64 measureToneDelay(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDSACaps& caps, const tToneDelay& tone,
                     const tToneOutput& played, tInternalTask& input, Status& status) {
  constexpr f64 timeout = 10;  // seconds
  const f64 outputRate = getConverterRate(caps.output);
  const std::vector<f64> waveform = makeDelayTone(tone, outputRate, status);
  tInternalTask output;
  AtExit end(status, [&](Status& own) { output.destroy(own); });
  output.create(device,
                {.channels = played.channel,
                 .channelType = value::analogOutput,
                 .terminals = played.terminals,
                 .rate = caps.maximumRate,
                 .samples = waveform.size()},
                status);
  output.setOutputRange(played.range, value::idleAtZero, status);
  // The waveform was computed for the converter's own rate, so resampling would change its pitch
  // and the length of the silence.
  output.setChannel(attribute::bypassResampler, u32{1}, status);
  if (!input.exists()) raise(status, {code::notFound});
  if (status.isFatal()) return 0;
  std::vector<f64> record;
  f64 inputRate = 0;
  {
    AtExit stop(status, [&](Status& own) { input->stop(own); });
    input->commit(status);
    input->start(status);
    const u64 samples = input.getTiming<u64>(attribute::samplesPerChannel, status);
    inputRate = input.getTiming<f64>(attribute::sampleClockRate, status);
    // The input is started before this, so that the record holds the beginning of the tone.
    output.write(waveform, status);
    record = input.takeSamples(static_cast<u32>(samples), timeout, status);
  }
  return findToneDelay(tone, record, inputRate, outputRate, status);
}
}  // namespace nOSTRA100
