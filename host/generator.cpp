/*
 * Plays one period of a cosine on a simulated output and checks that the output keeps the last
 * sample. The module is plugged in before the task is made and unplugged after the inner block has
 * ended it.
 */
#include "host/generator.h"

#include <cmath>
#include <numbers>

#include "host/task.h"
#include "host/text.h"
#include "platform/module/module.h"

std::string playTone(Status& status) {
  constexpr u32 samples = 100, rate = 50000;
  constexpr f64 limit = 1, resolution = 1e-6;  // volts
  const auto module = std::make_shared<modules::tModule>("PXIe-R571", u"Dev7");
  module->isSimulated = true;
  modules::plugIn(module);
  std::vector<f64> tone(samples);
  // Because of i + 1 the last sample is the peak, 0.9 V, which a silent output at 0 V could not
  // pass for.
  for (u32 i = 0; i < samples; ++i) tone[i] = 0.9 * limit * std::cos(2 * std::numbers::pi * (i + 1) / samples);
  {
    tHostTask task(u"Dev7/ao0", value::analogOutput, status);
    task.setChannel(attribute::outputMinimum, -limit, status);
    task.setChannel(attribute::outputMaximum, limit, status);
    task.setSampleClock(value::finite, rate, samples, status);
    task.write(tone, status);
    // Without the wait the block could end the task before its last sample is out.
    if (!status.isFatal()) nQXMSAI100::MAPIWaitUntilDone(*task.operator->(), 1, status);
  }
  const f64 level = module->bench.level(u"ao0");  // the last one stays when the task is gone
  modules::unplug(module->getGUID());
  if (!status.isFatal() && std::abs(level - tone.back()) > resolution) throw std::runtime_error(text("%f V", level));
  return text("%u samples at %u S/s, ends at %.4f V", samples, rate, level);
}
