// Orlin: bridge inputs with shunt calibration, PXIe-R845 and R846.
#include "platform/module/terminals.h"
#include "platform/qxorbu/fields.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R845", product::pxieR845, 24, 24, 8, 0},
                             {"PXIe-R846", product::pxieR846, 24, 24, 8, 0}};
constexpr tClassRow supervisors[] = {
    {"tOrlinDSATimingEngineSupervisor", eRole::timing},
    {"tChannelInterfaceSupervisor<nOSTRAP100::tOrlinChannelInterfacePrimitive,"
     "nOSTRA100::tOrlinChannelInterfaceSettings>",
     eRole::shunt},
    {"tChannelInterfaceSupervisor<nOSTRAP100::tOrlinChannelInterfacePrimitive,nOSTRA100::tTEDSSettings>", eRole::teds},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tOrlinDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr tFill constants[] = {
    {16, 8, 240, f32_, list<1.0>},
    {1936, 1, 80, u8_, list<14, 23, 35, 46, 57, 63, 76, 115, 172, 229>},
    {2016, 4, 24, f32_, list<1.0>},
    {2112, 4, 16, f32_, list<1.0>},
};

struct tWords {  // that correct the codes of an input
  u32 channel = 0, gain = 0;
  i32 offset = 0;
  static auto fields(auto& w) { return std::tie(w.channel, w.gain, w.offset); }
};
struct tRecord {  // of a task's channels
  std::vector<std::array<u8, 27>> channels;
  std::vector<std::array<u8, 15>> bridges;
  std::array<u8, 17> trigger{};
  std::vector<tWords> words;
  static auto fields(auto& r) { return std::tie(r.channels, r.bridges, r.trigger, r.words); }
};
void configured(tModule& module, std::string_view supervisor, std::span<const std::byte> fields) {
  if (!supervisor.ends_with("tOrlinChannelInterfaceSettings>")) return;
  nQXORB100::tArrayObjectReader reader(fields);
  tRecord record;
  i32 code = 0;
  read(reader, record, code);
  if (code < 0) return;
  for (const tWords& one : record.words) {
    module.signals.corrections[one.channel] = {one.gain / unity23, static_cast<double>(one.offset)};
  }
}

// The errors of the hardware show unless the module's constants take them away.
tCoding coding(const tModule& module, const tScanChannel& channel) {
  const tCoding plain = usualCoding(module, channel);
  const auto correction = module.signals.corrections.find(lastNumber(folded(channel.name)));
  if (correction == module.signals.corrections.end()) return plain;
  const bool isCorrected = channel.setting(attribute::bypassCalibration, 0) == 0;
  const tHardwareError error = isCorrected ? errorOf(module, channel) : tHardwareError{};
  const auto& [gain, offset] = correction->second;
  return {plain.weight / ((1 + error.gain) * gain), -(error.offset + offset * plain.weight) / (1 + error.gain)};
}

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {2176, constants},
                         .sensorStep = 0.0625,
                         .coding = coding,
                         .configured = configured};
const tListed listed(family);
}  // namespace
}  // namespace modules
