// Zaphel: two outputs and an input that reads them, PXIe-R571.
#include "platform/module/channelRecord.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R571", product::pxieR571, 24, 0, 1, 2}};
constexpr tClassRow supervisors[] = {
    {"tZaphelDSATimingEngineSupervisor", eRole::timing},
    {"tZaphelCalAITimingEngineSupervisor", eRole::calEngine},
    {"tZaphelChannelInterfaceSupervisor", eRole::channels},
};
constexpr tFill constants[] = {
    {12, 0, 1, u32_, list<24>},         {16, 0, 1, u64_, list<1767139200>}, {24, 0, 1, f32_, list<5.0>},
    {28, 0, 1, u16_, list<vcxoMiddle>}, {30, 0, 1, f64_, list<1e7>},        {38, 8, 12, f64_, list<0.0002>},
    {134, 8, 12, u32_, list<unity22>},
};

constexpr tSource sources[] = {{2, "aognd_vs_aognd"}, {4, "5vref_vs_aognd"}, {5, "aognd_vs_5vref"},
                               {16, "ao0_vs_ao0neg"}, {17, "ao1_vs_ao1neg"}, {18, "ao0neg_vs_ao0"},
                               {19, "ao1neg_vs_ao1"}};

void configured(tModule& module, std::string_view supervisor, std::span<const std::byte> record) {
  if (!supervisor.ends_with("tZaphelCalAITimingEngineSupervisor")) return;
  nQXORB100::tArrayObjectReader reader(record);
  i32 code = 0;
  skip<std::array<u32, 9>, u64, u32, std::vector<u32>, std::vector<u32>, u32, u32>(reader, code);
  module.signals.sources[0] = reader.readU32(code);
}

tCoding coding(const tModule&, const tScanChannel&) { return {0.00038070678710937504, -12.475}; }

tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  const tVoltage voltage = terminals.selected(channel);
  const double rate = terminals.stream.description.rate;
  // The filter's delay is already taken out.
  return rate > 0 ? shifted(voltage, 8192 / rate - 200e-6) : voltage;
}

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {230, constants},
                         .self = {230, constants},
                         .sensorStep = 0.25,
                         .nominalClock = 100e6,
                         .dacRate = 390625.0 / 3,
                         .hostCorrects = true,
                         .outputWords = {.record = "ZaphelChannelInterface",
                                         .size = 7,
                                         .gain = 5,
                                         .offset = 6,
                                         .unity = unity22,
                                         .isOffsetFirst = true,
                                         .step = 32},
                         .coding = coding,
                         .sources = sources,
                         .connection = connection,
                         .configured = configured};
const tListed listed(family);
}  // namespace
}  // namespace modules
