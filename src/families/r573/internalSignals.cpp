/*
 * Connects both inputs to chosen signals and reduces each record to a level or a tone, while the
 * outputs play a sine or hold a common-mode voltage. Inputs and outputs are two separate tasks, so
 * a tone can keep running while the inputs change their view. createInputs has to come before a
 * measurement, and creating the outputs is part of playing or holding. Records and output buffers
 * hold the samples of the first channel, then those of the second.
 */
#include "families/r573/internalSignals.h"

#include <numeric>

#include "analysis/levels.h"
#include "analysis/phase.h"
#include "analysis/waveforms.h"
#include "qxmior/cal/channelStatistics.h"

namespace nOSTRA100 {
using tSignals = tR573InternalSignals;

namespace {
constexpr f64 kOutputRate = 250000;  // samples a second
// A whole number of periods lets the buffer repeat without a jump in the sine.
constexpr u32 kToneSamples = 2500;   // ten periods

Wide listOf(const std::vector<Wide>& names, Status& status) {
  Wide list;
  nQXMSAI100::cpVectorToStringWc(names, list, status);
  return list;
}
}  // namespace

tSignals::tR573InternalSignals(nQXMRL120::tDriverProxy& device, const Wide& deviceName, Status& status)
    : device(device) {
  if (status.isFatal()) return;
  nQXMSAI100::get231E(deviceName, inputs, status);
  nQXMSAI100::get231F(deviceName, outputs, status);
  if (inputs.size() != kChannels || outputs.size() != kChannels) raise(status, {code::internalInconsistency});
  checkAnalysis(analysis::computeFilterResponse(filter), status);
}

// Whatever coupling the former task had settled to says nothing about the new one, so it is
// forgotten. With the bypass off, readings go through the constants of the given area.
void tSignals::createInputs(u32 calibrationArea, Status& status) {
  settling.forget();
  input.create(device, {.channels = listOf(inputs, status), .terminals = value::differential}, status);
  input.setChannel(attribute::bypassCalibration, u32{0}, status);
  input.setChannel(attribute::calibrationArea, static_cast<i32>(calibrationArea), status);
}

// Sets up rate, coupling, sources and limits anew for each record, so no view depends on the one
// before. The wait for settling is handed to the read as a callback, which keeps it behind these
// settings.
std::vector<f64> tSignals::read(const tView& view, f64 rate, u32 samples, Status& status) {
  constexpr f64 timeout = 2;                                                             // seconds
  constexpr tSettlingTimes settlingTimes{.toDC = 5000, .toAC = 5000, .unchanged = 100};  // milliseconds
  input.setTiming(attribute::sampleClockRate, rate, status);
  input.setTiming(attribute::samplesPerChannel, u64{samples}, status);
  input.setChannel(attribute::coupling, view.coupling, status);
  for (u32 i = 0; i < kChannels && status.isNotFatal(); ++i) {
    input.setChannel(attribute::inputSource, view.signals[i], status, {inputs[i]});
  }
  input.setChannel(attribute::inputMaximum, view.limit, status);
  input.setChannel(attribute::inputMinimum, -view.limit, status);
  return input.read(samples, timeout, status, [&](Status& own) { settling.wait(input, settlingTimes, own); });
}

// Takes exactly as many samples as the filter has weights, so their weighted sum is one filtered
// value per input. After a fatal error the levels stay 0.
tSignals::tOfEach<f64> tSignals::measureLevels(const tView& view, Status& status) {
  constexpr f64 rate = 3000;
  const std::vector<f64> record = read(view, rate, static_cast<u32>(filter.size()), status);
  tOfEach<f64> levels{};
  for (u32 i = 0; i < kChannels && status.isNotFatal(); ++i) {
    levels[i] = std::inner_product(filter.begin(), filter.end(), record.begin() + i * filter.size(), 0.0);
  }
  return levels;
}

tSignals::tOfEach<tMeasuredTone> tSignals::measureTones(const tView& view, Status& status) {
  constexpr u32 samples = 125000;
  constexpr f64 rate = 250000;
  const std::vector<f64> record = read(view, rate, samples, status);
  // The device may round the requested rate, and the time step scales the frequency found. A
  // record taken at 256000 but taken for 250000 samples a second would show 1000 Hz as 976.6 Hz.
  const f64 actualRate = input.getTiming<f64>(attribute::sampleClockRate, status);
  tOfEach<tMeasuredTone> tones{};
  for (u32 i = 0; i < kChannels && status.isNotFatal(); ++i) {
    const auto channel = std::span(record).subspan(i * samples, samples);
    checkAnalysis(analysis::extractSingleTone(channel.data(), samples, 1 / actualRate, nullptr, tones[i]), status);
    // Half a second holds 500 periods of a 1 kHz tone, so the sine averages out and the offset
    // remains.
    tones[i].mean = analysis::computeMean(channel);
  }
  return tones;
}

void tSignals::createOutputs(f64 range, u32 calibrationArea, u64 samples, Status& status) {
  output.create(device,
                {.channels = listOf(outputs, status),
                 .channelType = value::analogOutput,
                 .terminals = value::differential,
                 .mode = value::continuous,
                 .rate = kOutputRate,
                 .samples = samples},
                status);
  output.setOutputRange(range, value::idleAtZero, status);
  output.setChannel(attribute::bypassCalibration, u32{0}, status);
  output.setChannel(attribute::calibrationArea, static_cast<i32>(calibrationArea), status);
}

void tSignals::playTone(f64 amplitude, f64 range, Status& status) {
  constexpr f64 frequency = 1000;
  createOutputs(range, value::externalCalibrationArea, kToneSamples, status);
  std::vector<f64> tone(kChannels * kToneSamples);
  f64 phase = 0;
  // The frequency is given in periods per sample: 1000 / 250000 = 0.004, which makes 10 periods in
  // 2500 samples.
  checkAnalysis(analysis::generateSineWave(kToneSamples, amplitude, frequency / kOutputRate, phase, tone.data()),
                status);
  std::copy_n(tone.begin(), kToneSamples, tone.begin() + kToneSamples);
  output.write(tone, status);
}
// The samples are zeros, so both terminals of an output sit at the common-mode voltage with no
// difference between them. The level outlasts the stop and can be measured after the return.
void tSignals::holdCommonMode(f64 volts, u32 calibrationArea, Status& status) {
  constexpr u32 samples = 2;
  createOutputs(10, calibrationArea, samples, status);
  output.setChannel(attribute::commonModeOffset, volts, status);
  output.write(std::vector<f64>(kChannels * samples), status);
  stopOutputs(status);
}
// Does nothing if no output task was created yet.
void tSignals::stopOutputs(Status& status) {
  withOwnStatus(status, [&](Status& own) {
    if (output.exists()) output->stop(own);
  });
}
}  // namespace nOSTRA100
