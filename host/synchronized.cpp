#include "host/synchronized.h"

#include <cmath>

#include "host/task.h"
#include "host/text.h"
#include "platform/module/module.h"

namespace {
std::shared_ptr<modules::tModule> plugIn(std::string_view model, const Wide& name, f64 startLag) {
  const auto module = std::make_shared<modules::tModule>(model, name);
  module->isSimulated = true;
  module->startLag = startLag;
  module->bench.terminals[u"ai0"] = {.amplitude = 1, .frequency = 100};
  modules::plugIn(module);
  return module;
}
}  // namespace

std::string readTogether(Status& status) {
  constexpr u32 samples = 1000;
  constexpr f64 resolution = 20.0 / 65534;  // volts, of the second module
  const auto first = plugIn("PXIe-R572", u"Dev8", 0), second = plugIn("PXIe-R812", u"Dev9", 0.002);
  f64 difference = 0;
  {
    tHostTask task(u"Dev8/ai0,Dev9/ai0", value::analogInput, status);
    task.setSampleClock(value::finite, 10000, samples, status);
    const std::vector<f64> volts = task.read(samples, status, 2);
    for (u32 i = 0; i < samples && !status.isFatal(); ++i) {
      difference = std::max(difference, std::abs(volts[i] - volts[samples + i]));
    }
  }
  for (const auto& module : {first, second}) modules::unplug(module->getGUID());
  if (difference > resolution) throw std::runtime_error(text("the modules are %f V apart", difference));
  return text("%u samples of each, at most %.6f V apart", samples, difference);
}
