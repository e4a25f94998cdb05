// Sarnix: voltage and current outputs, PXIe-R838.
#include <cmath>

#include "platform/module/module.h"

namespace modules {
namespace {
constexpr tModel models[] = {{"PXIe-R838", product::pxieR838, 0, 0, 0, 8, 0}};
constexpr tClassRow supervisors[] = {{"tSarnixDACSupervisor", eRole::dac}};
constexpr tFill constants[] = {{16, 8, 16, eValue::u32_, list<1000000000>}};

double levelWeight(const tScanChannel* channel) {
  const bool isCurrent = channel && channel->setting(attribute::outputType, value::voltage) == value::current;
  return std::ldexp(isCurrent ? 0.04 : 32, -16) * 1.0437956204379566;
}

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {144, constants},
                         .hasPowerUpStates = true,
                         .sensorStep = 0.0625,
                         .levelWeight = levelWeight};
const tListed listed(family);
}  // namespace
}  // namespace modules
