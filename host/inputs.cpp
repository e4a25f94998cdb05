// Voltages that modules read.
#include <cmath>
#include <numbers>

#include "host/module.h"
#include "host/steps.h"
#include "host/task.h"
#include "host/text.h"

// 20 V divided into 65534 steps are about 0.0003 V. Both tests below use it as the largest
// difference they accept.
static constexpr f64 kRate = 10000, kResolution = 20.0 / 65534;  // samples a second, volts

// The samples must follow the sine at the terminal.
static std::string readSine(i32 mode, u32 samples, u32 reads, Status& status) {
  // At 10000 samples a second a period has 200 samples. The first one is expected at 0.5 + 2 *
  // sin(1), about 2.183 V.
  constexpr modules::tSignal sine{.dc = 0.5, .amplitude = 2, .frequency = 50, .phase = 1};
  // Declared before the task, so that it is destroyed after it and the task never outlives its
  // module.
  const tHostModule module("PXIe-R812", status);
  module->bench.terminals[u"ai0"] = sine;
  tHostTask task(u"Dev1/ai0", value::analogInput, status);
  task.set(attribute::inputMinimum, -10, status);
  task.set(attribute::inputMaximum, 10, status);
  if (mode != value::onDemand) task.setSampleClock(mode, kRate, samples, status);
  std::vector<f64> volts;
  // The samples of all reads go into one row. The check below counts through it without a break,
  // so a sample lost or repeated between two reads would shift the phase and show as a wrong
  // voltage.
  for (u32 read = 0; read < reads; ++read) {
    for (const f64 one : task.read(samples, status)) volts.push_back(one);
  }
  // Must come before minmax(), which may not be given an empty range.
  if (status.isFatal()) return "";
  for (std::size_t i = 0; i < volts.size(); ++i) {
    const f64 angle = 2 * std::numbers::pi * sine.frequency * static_cast<f64>(i) / kRate + sine.phase;
    const f64 expected = sine.dc + sine.amplitude * std::sin(angle);
    require(std::abs(volts[i] - expected) < kResolution, text("sample %zu reads %f V", i, volts[i]));
  }
  const auto [lowest, highest] = std::ranges::minmax(volts);
  if (volts.size() == 1) return text("%.4f V", lowest);
  return text("%zu samples from %.4f to %.4f V", volts.size(), lowest, highest);
}
std::string readOnce(Status& status) { return readSine(value::onDemand, 1, 1, status); }
std::string readThousand(Status& status) { return readSine(value::finite, 1000, 1, status); }
std::string readContinuously(Status& status) { return readSine(value::continuous, 1000, 5, status); }

std::string readTogether(Status& status) {
  constexpr u32 samples = 1000;
  const tHostModule first("PXIe-R572", status), second("PXIe-R812", status, u"Dev2");
  first->bench.terminals[u"ai0"] = second->bench.terminals[u"ai0"] = {.amplitude = 1, .frequency = 100};
  // At 10000 samples a second this lag is 20 samples, a fifth of a period of 100 Hz. Two sines of
  // 1 V that far apart differ by up to 1.18 V, so modules that don't start together can't pass the
  // check below.
  second->startLag = 0.002;  // seconds, if it started by itself
  tHostTask task(u"Dev1/ai0,Dev2/ai0", value::analogInput, status);
  task.setSampleClock(value::finite, kRate, samples, status);
  // The samples stand channel after channel: 0 to 999 are of Dev1, 1000 to 1999 of Dev2. That is
  // why sample i is compared with sample 1000 + i.
  const std::vector<f64> volts = task.read(samples, status);
  if (status.isFatal()) return "";
  f64 difference = 0;
  for (u32 i = 0; i < samples; ++i) difference = std::max(difference, std::abs(volts[i] - volts[samples + i]));
  require(difference < kResolution, text("the modules are %f V apart", difference));
  return text("%u samples of each, at most %.6f V apart", samples, difference);
}
