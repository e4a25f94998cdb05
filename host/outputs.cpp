// Voltages that modules put out.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "host/module.h"
#include "host/steps.h"
#include "host/task.h"
#include "host/text.h"

// Writes one value without a sample clock and then looks at the simulated terminal itself, so the
// check doesn't depend on what the component says it has put out.
std::string putOutVoltage(Status& status) {
  constexpr f64 volts = 2.5, resolution = 0.0005;
  const tHostModule module("PXIe-R838", status);
  tHostTask task(u"Dev1/ao0", value::analogOutput, status);
  task.set(attribute::outputMinimum, -10, status);
  task.set(attribute::outputMaximum, 10, status);
  task.write({volts}, status);
  const f64 level = module->bench.level(u"ao0");
  require(std::abs(level - volts) < resolution, text("%f V", level));
  return text("ao0 gives %.4f V", level);
}

// Plays the samples once and then compares the level left at the terminal with the last of them.
// `volts` must not be empty, as back() needs an element.
static std::string play(std::string_view model, const std::vector<f64>& volts, f64 rate, Status& status) {
  constexpr f64 resolution = 0.0005;
  const tHostModule module(model, status);
  {
    // The task lives only in this block, so that the level is read after its end.
    tHostTask task(u"Dev1/ao0", value::analogOutput, status);
    task.set(attribute::outputMinimum, -10, status);
    task.set(attribute::outputMaximum, 10, status);
    task.setSampleClock(value::finite, rate, volts.size(), status);
    task.write(volts, status);
    // Without the wait the task would end while samples are still to come, and the terminal would
    // not show the last one.
    task.waitUntilDone(status);
  }
  const f64 level = module->bench.level(u"ao0");  // the last one stays when the task is gone
  require(std::abs(level - volts.back()) < resolution, text("%f V", level));
  return text("%zu samples at %.0f S/s, ends at %.4f V", volts.size(), rate, level);
}

std::string playRamp(Status& status) {
  std::vector<f64> ramp(100);
  // Goes from 0.05 V to 5 V in steps of 0.05 V, so the terminal has to end at 5 V.
  for (std::size_t i = 0; i < ramp.size(); ++i) ramp[i] = 0.05 * static_cast<f64>(i + 1);
  return play("PXIe-R838", ramp, 10000, status);
}

// A cosine, so the first sample is the amplitude itself.
static std::vector<f64> makeTone(f64 amplitude, f64 frequency, f64 rate, u32 samples) {
  std::vector<f64> tone(samples);
  for (u32 i = 0; i < samples; ++i) tone[i] = amplitude * std::cos(2 * std::numbers::pi * frequency * i / rate);
  return tone;
}
// 100 samples at 50000 a second are exactly one period of 500 Hz. The last one is a step before
// the peak, 9 * cos(2 * pi * 0.99), about 8.982 V.
std::string playTone(Status& status) { return play("PXIe-R571", makeTone(9, 500, 50000, 100), 50000, status); }

std::string hearOutput(Status& status) {
  constexpr f64 rate = 100000, amplitude = 3, frequency = 1000;  // samples a second, volts, hertz
  // Ten whole periods of 100 samples each, so the end of the tone meets its beginning without a
  // jump when it is played again and again.
  constexpr u32 samples = 1000;
  const tHostModule module("PXIe-R573", status);
  tHostTask output(u"Dev1/ao0", value::analogOutput, status);
  output.set(attribute::outputMinimum, -10, status);
  output.set(attribute::outputMaximum, 10, status);
  output.setSampleClock(value::continuous, rate, samples, status);
  output.write(makeTone(amplitude, frequency, rate, samples), status);
  tHostTask input(u"Dev1/ai0", value::analogInput, status);
  input.set(attribute::inputSource, u"_diff_ao0_vs_ao0neg", status);  // inside the module, without a wire
  input.setSampleClock(value::finite, rate, samples, status);
  const std::vector<f64> heard = input.read(samples, status);
  // Must come before the loop, which counts on all 1000 samples being there.
  if (status.isFatal()) return "";
  std::vector<u32> rises;  // samples at which it comes from below 0
  for (u32 i = 1; i < samples; ++i)
    if (heard[i - 1] < 0 && heard[i] >= 0) rises.push_back(i);
  // The frequency needs two rises: with one, the distance between the first and the last is 0, and
  // the division below has no meaning.
  require(rises.size() > 1, "hears no tone");
  const f64 volts = std::ranges::max(heard), periods = static_cast<f64>(rises.size() - 1);
  // Ten rises hold nine periods between them. If these take 900 samples, the result is 100000 * 9
  // / 900 = 1000 Hz; a single sample more gives 998.9 Hz, which the check below refuses.
  const f64 hertz = rate * periods / (rises.back() - rises.front());
  require(std::abs(volts - amplitude) < 0.02 && std::abs(hertz - frequency) < 1, text("%f V, %f Hz", volts, hertz));
  return text("%.2f V at %.0f Hz", volts, hertz);
}
