// Grolt: strain and bridge inputs with their own excitation, PXIe-R853.
#include "platform/module/filters.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
using enum eValue;
// Simulates eight strain and bridge inputs together with their excitation. configured stores the
// excitation codes of a task's settings record in module.signals, and excitationOf turns them into
// volts for connection and point. connection answers with a ratio where the internal excitation
// counts, and with plain volts otherwise. Gains, offsets and sources stand in the same record, but
// inputWords describes them and keepCorrections fetches them.
constexpr tModel models[] = {{"PXIe-R853", product::pxieR853, 24, 0, 8, 0}};
constexpr tClassRow supervisors[] = {
    {"tGroltDSATimingEngineSupervisor", eRole::timing},
    {"tResamplingDSAChannelInterfaceSupervisor<nOSTRAP100::tGroltChannelConfigPrimitive,"
     "nOSTRA100::tGroltChannelConfigSettings>",
     eRole::channels},
    {"tGroltAccessorySupervisor", eRole::switches},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tGroltDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};

// The five blocks lie end to end: 26 + 4 * 80 = 346, then 602, 3162, 3418 and finally 3738, the
// size of the area. The codes of the first block and the volts of the last run in step: 16 *
// 0.039063 is about 0.625.
constexpr tFill constants[] = {
    {26, 4, 80, u32_, list<16, 26, 39, 52, 64, 71, 85, 129, 193, 255>},
    {346, 8, 32, u32_, list<unity23>},
    {602, 8, 320, u32_, list<unity23>},
    {3162, 8, 32, u32_, list<unity23>},
    {3418, 4, 80, f32_, list<0.625, 1, 1.5, 2, 2.5, 2.75, 3.3, 5, 7.5, 10>},
};

constexpr tSource sources[] = {{2, "aignd_vs_aignd"}, {3, "paired_channel_excitation"}};

double excitationOf(const tModule& module, u32 channel) {  // volts
  constexpr double step = 0.039063;
  const auto code = module.signals.excitationCodes.find(channel);
  return code == module.signals.excitationCodes.end() ? 0 : code->second * step;
}

// An excitation comes in steps and misses the wanted one a little. A bridge follows it, so its ratio is the same as at
// the wanted one. The voltages of a calibration don't follow.
tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  const tVoltage voltage = terminals.selected(channel);
  const bool isRatio = channel.setting(attribute::inputMeasurementType, value::voltage) != value::voltage &&
                       channel.setting(attribute::excitationSource, value::internal) == value::internal &&
                       channel.setting(attribute::excitedMeasurement, 1) != 0;
  if (!isRatio) return voltage;
  const double excitation = channel.setting(attribute::bypassCalibration, 0) != 0
                                ? excitationOf(terminals.module, numberOf(channel))
                                : channel.setting(attribute::excitationValue, 0);
  // 0.01 V at an excitation of 5 V becomes 0.002. Without an excitation, as when no code has been
  // stored, the voltage stays as it is instead of being divided by zero.
  return excitation > 0 ? scaled(voltage, 1 / excitation) : voltage;
}

std::optional<tVoltage> point(const tTerminals& terminals, std::string_view name, u32 channel) {
  if (name != "paired_channel_excitation") return {};
  // Flipping the lowest bit leads from input 4 to 5 and from 5 to 4.
  return tVoltage{excitationOf(terminals.module, channel ^ 1)};  // two neighbours are a pair
}

void configured(tModule& module, std::string_view supervisor, std::span<const std::byte> fields) {
  constexpr u32 number = 0, excitation = 7;  // words of an input
  if (supervisor.find("GroltChannelConfig") == supervisor.npos) return;
  nQXORB100::tArrayObjectReader reader(fields);
  tResampledChannels start;
  std::vector<std::array<u32, 11>> channels;
  std::vector<tFilterWords> filters;
  i32 code = 0;
  // The reads follow the order of the record. The 17 bytes in the middle have to be skipped, or
  // the filters would be read from the wrong place.
  read(reader, start, code);
  read(reader, channels, code);
  skip<tBytes<17>>(reader, code);
  read(reader, filters, code);
  if (code != 0) return;
  for (const auto& words : channels) module.signals.excitationCodes[words[number]] = words[excitation];
  // Filters are applied for single points only. The inputs share one path, so the first serves for
  // each filter, and there must be one.
  if (!start.isSinglePoint() || start.paths.empty()) return;
  for (const tFilterWords& filter : filters) applyFilter(module, filter.header[0], filter, &start.paths[0]);
}

// The places in inputWords count within the same entries of 11 words that configured reads, so a
// change to their layout concerns both.
constexpr tFamily family{
    .models = models,
    .supervisors = supervisors,
    .external = {3738, constants},
    .sensorStep = 0.25,
    .inputWords =
        {.record = "GroltChannelConfig", .size = 11, .gain = 8, .offset = 9, .isOffsetFirst = true, .source = 2},
    .filters = {.converterRate = 195312.5, .outerTaps = 195, .innerTaps = 39, .isShared = true},
    .sources = sources,
    .connection = connection,
    .point = point,
    .configured = configured};
const tListed listed(family);
}  // namespace
}  // namespace modules
