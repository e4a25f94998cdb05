// Voltages that modules put out.
#include <cmath>
#include <numbers>

#include "host/module.h"
#include "host/steps.h"
#include "host/task.h"
#include "host/text.h"

std::string putOutVoltage(Status& status) {
  constexpr f64 volts = 2.5, resolution = 0.0005;
  const tHostModule module("PXIe-R838", status);
  tHostTask task(u"Dev1/ao0", value::analogOutput, status);
  task.setChannel(attribute::outputMinimum, -10.0, status);
  task.setChannel(attribute::outputMaximum, 10.0, status);
  task.write({volts}, status);
  const f64 level = module->bench.level(u"ao0");
  require(std::abs(level - volts) < resolution, text("%f V", level));
  return text("ao0 gives %.4f V", level);
}

static std::string play(std::string_view model, const std::vector<f64>& volts, f64 rate, Status& status) {
  constexpr f64 resolution = 0.0005;
  const tHostModule module(model, status);
  {
    tHostTask task(u"Dev1/ao0", value::analogOutput, status);
    task.setChannel(attribute::outputMinimum, -10.0, status);
    task.setChannel(attribute::outputMaximum, 10.0, status);
    task.setSampleClock(value::finite, rate, volts.size(), status);
    task.write(volts, status);
    task.waitUntilDone(status);
  }
  const f64 level = module->bench.level(u"ao0");  // the last one stays when the task is gone
  require(std::abs(level - volts.back()) < resolution, text("%f V", level));
  return text("%zu samples at %.0f S/s, ends at %.4f V", volts.size(), rate, level);
}

std::string playRamp(Status& status) {
  std::vector<f64> ramp(100);
  for (std::size_t i = 0; i < ramp.size(); ++i) ramp[i] = 0.05 * static_cast<f64>(i + 1);
  return play("PXIe-R838", ramp, 10000, status);
}

std::string playTone(Status& status) {
  std::vector<f64> tone(100);
  for (std::size_t i = 0; i < tone.size(); ++i)
    tone[i] = 9 * std::cos(2 * std::numbers::pi * static_cast<f64>(i) / 100);
  return play("PXIe-R571", tone, 50000, status);
}
