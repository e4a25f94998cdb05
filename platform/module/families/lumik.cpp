// Lumik: voltage, current and thermocouple inputs behind digital filters, PXIe-R814 to R817.
#include <algorithm>

#include "platform/module/filters.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
constexpr tModel models[] = {{"PXIe-R814", product::pxieR814, 24, 0, 32, 0},
                             {"PXIe-R815", product::pxieR815, 24, 0, 32, 0},
                             {"PXIe-R816", product::pxieR816, 24, 0, 32, 0},
                             {"PXIe-R817", product::pxieR817, 24, 0, 32, 0}};
constexpr tClassRow supervisors[] = {
    {"tLumikDSATimingEngineSupervisor", eRole::timing},
    {"tLumikChannelInterfaceSupervisor", eRole::channels},
    {"tLumikCJCImmediateTransferSupervisor", eRole::transfer, eStream::input},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tLumikDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr tFill constants[] = {{254, 8, 64, eValue::u32_, list<unity23>}};

constexpr u32 coldJunction = 32;  // number of its channel

tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  if (isInput(channel)) return terminals.selected(channel);
  constexpr double steps = 16;  // of the cold junction's sensor, a degree Celsius
  const bool isAlone = terminals.stream.description.channels.size() == 1;  // else the record asks for it
  return {isAlone || sourceOf(terminals.module, coldJunction) ? terminals.module.temperature * steps : 0};
}
tCoding coding(const tModule& module, const tScanChannel& channel) {
  return isInput(channel) ? usualCoding(module, channel) : tCoding{};
}

struct tKeyed {  // of a group of channels
  u32 key = 0;
  std::vector<u32> channels;
  static auto fields(auto& k) { return std::tie(k.key, k.channels); }
};
struct tKeyedFilters {
  u32 key = 0;
  std::vector<tFilterWords> filters;  // one a channel
  static auto fields(auto& k) { return std::tie(k.key, k.filters); }
};
struct tRecord {  // of a task's channels
  tResampledChannels start;
  std::vector<std::array<u32, 6>> channels;
  tBytes<17> trigger{};
  std::vector<tKeyed> groups;
  std::vector<std::array<u32, 2>> pairs;
  u32 hasColdJunction = 0;
  std::vector<tKeyedFilters> filters;
  static auto fields(auto& r) {
    return std::tie(r.start, r.channels, r.trigger, r.groups, r.pairs, r.hasColdJunction, r.filters);
  }
};

constexpr tFilters filters{.converterRate = 195312.5, .outerTaps = 195, .innerTaps = 39};

// Inputs share resamplers in groups of eight. The module itself makes up for the delays of their digital filters.
void configured(tModule& module, std::string_view supervisor, std::span<const std::byte> fields) {
  if (supervisor.find("LumikChannelInterface") == supervisor.npos) return;
  const auto record = readBeginning<tRecord>(fields);
  if (!record) return;
  module.signals.sources[coldJunction] = record->hasColdJunction;
  const bool isSinglePoint = record->start.isSinglePoint();
  const std::vector<tPath>& paths = record->start.paths;
  for (std::size_t i = 0; i < std::min({paths.size(), record->groups.size(), record->filters.size()}); ++i) {
    const auto& [channels, sections] = std::tie(record->groups[i].channels, record->filters[i].filters);
    for (std::size_t k = 0; k < std::min(channels.size(), paths[i].delays.size()); ++k) {
      auto& lag = module.signals.lags[channels[k]].filters;
      lag = isSinglePoint ? std::nullopt : std::optional(lagOf(filters, paths[i], paths[i].delays[k]));
      const std::size_t place = isSinglePoint ? 0 : k;  // one filter serves the single points of a group
      const auto filter = std::ranges::find(sections, place, [](const tFilterWords& one) { return one.header[0]; });
      if (filter != sections.end()) applyFilter(module, channels[k], *filter, isSinglePoint ? &paths[i] : nullptr);
    }
  }
}

constexpr tFamily family{
    .models = models,
    .supervisors = supervisors,
    .external = {766, constants},
    .sensorStep = 0.25,
    .inputWords = {.record = "LumikChannelInterface", .size = 6, .gain = 4, .offset = 5, .isOffsetFirst = true},
    .coding = coding,
    .connection = connection,
    .configured = configured};
const tListed listed(family);
}  // namespace
}  // namespace modules
