#include "platform/module/filters.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "platform/module/terminals.h"

namespace modules {
namespace {
struct tEngine {  // of the record of a task's clock
  std::array<u32, 17> words{};
  u64 count = 0;
  u32 word = 0;
  std::vector<u32> others, channels;
  std::array<u32, 16> moreWords{};
  u32 conversions = 0;               // that add up to a sample; 0: one
  std::array<u32, 10> resampling{};  // the sixth word: the clock's wait after the common start, 10 ns
  static auto fields(auto& e) {
    return std::tie(e.words, e.count, e.word, e.others, e.channels, e.moreWords, e.conversions, e.resampling);
  }
};

void keepFilters(tModule& module, std::span<const std::byte> record) {
  const auto channels = readBeginning<tResampledChannels>(record);
  if (!channels) return;
  const tFilters& filters = module.family.filters;
  for (const tPath& path : channels->paths) {
    for (const tDelay& wait : path.delays) {
      auto& lag = module.signals.lags[filters.isShared ? wait.channel : path.channel].filters;
      lag = channels->isSinglePoint() ? std::nullopt : std::optional(lagOf(filters, path, wait));
    }
  }
}

void keepClock(tModule& module, std::span<const std::byte> record) {
  constexpr double tick = 1e-8, latency = 18;  // seconds; ticks of the clock itself
  const auto engine = readBeginning<tEngine>(record);
  if (!engine) return;
  module.signals.conversions = std::max(1u, engine->conversions);
  for (const u32 channel : engine->channels) {
    module.signals.lags[channel].clock = (engine->resampling[5] - latency) * tick;
  }
}
}  // namespace

double delayOf(const tFilters& filters, const tPath& path) {  // seconds; linear filters delay by half their length
  if (path.mode && filters.directRate) return filters.directDelay;
  constexpr double resamplerTaps = 16, phases = 4;
  double rate = filters.converterRate, delay = 0;
  for (u32 i = 0; i < filters.interpolators; ++i) {  // each doubles the rate
    rate *= 2;
    delay += ((i ? filters.innerTaps : filters.outerTaps) - 1) / 2.0 / rate;
  }
  delay += resamplerTaps / 2 / rate;
  rate /= phases * (static_cast<double>(path.step) + double{1} * path.numerator / path.denominator) * 0x1p-32;
  u32 dropped = 0;  // samples from before the filters were full, which the module keeps to itself
  for (u32 left = path.decimation; left > 1; left /= 2, rate /= 2) {
    const u32 outer = path.isLowRate ? 11 : filters.outerTaps, inner = path.isLowRate ? 7 : filters.innerTaps;
    const u32 order = (left == 2 ? outer : inner) - 1;
    delay += order / 2.0 / rate;
    dropped = dropped / 2 + dropped % 2 + order / 2;
  }
  return delay - dropped / rate;
}

double lagOf(const tFilters& filters, const tPath& path, const tDelay& wait) {
  const double rate = path.mode && filters.directRate ? filters.directRate : filters.converterRate;
  return delayOf(filters, path) - (wait.periods + wait.fraction * 0x1p-32) / rate;
}

void applyFilter(tModule& module, u32 input, const tFilterWords& filter, const tPath* singlePoints) {
  if (filter.direct.empty()) return;
  const auto sumOf = [](const std::vector<i32>& words) { return std::accumulate(words.begin(), words.end(), 0.0); };
  constexpr double unityCorrection = 1.000563 * 0x1p38;  // on this scale all ready-made filters come out at 1
  double passed = std::pow(sumOf(filter.direct) / (0x1p30 + sumOf(filter.recursive)), 2);  // both of its sections
  if (singlePoints) passed *= static_cast<double>(singlePoints->filterCorrection) / unityCorrection;
  auto& [gain, offset] = module.signals.corrections[inputName(input)];
  gain *= passed, offset *= passed;
}

void keepLags(tModule& module, std::string_view supervisor, std::span<const std::byte> record) {
  if (supervisor.ends_with("DSATimingEngineSupervisor")) return keepClock(module, record);
  const tFamily& family = module.family;
  const bool hasFilters = family.filters.converterRate != 0;
  if (hasFilters && supervisor.find(family.inputWords.record) != supervisor.npos) keepFilters(module, record);
}

double lagOf(const tModule& module, const Wide& input) {
  if (!input.starts_with(u"ai")) return 0;
  const auto lag = module.signals.lags.find(lastNumber(folded(input)));
  const bool isKnown = lag != module.signals.lags.end() && lag->second.filters;
  return isKnown ? *lag->second.filters + lag->second.clock : 0;
}
}  // namespace modules
