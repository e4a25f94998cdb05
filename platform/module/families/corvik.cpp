// Corvik: thermocouple inputs with cold junctions, PXIe-R869.
#include <cmath>

#include "platform/module/channelRecord.h"
#include "platform/module/storage.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
using enum eValue;
// Simulates 32 thermocouple inputs on two converters and eight cold junction sensors on a third.
// configured takes the source numbers and the constants of each converter from a settings record
// and leaves them in module.signals. The source number at a channel's position then decides in
// connection which voltage it sees, and in coding how much its codes weigh.
constexpr tModel models[] = {{"PXIe-R869", product::pxieR869, 24, 0, 32, 0}};
constexpr tClassRow supervisors[] = {
    {"tChannelInterfaceSupervisor<nOSTRAP100::tCorvikChannelInterfacePrimitive,"
     "nOSTRA100::tCorvikChannelInterfaceSettings>",
     eRole::channels},
};
// The 14 pairs from 16 on end at 128, where the 7 pairs of the third converter begin; these end at
// 184, the size of the area. Each value fills the first four bytes of its pair.
constexpr tFill constants[] = {{16, 8, 14, u32_, list<5368709>}, {128, 8, 7, u32_, list<unity22>}};

u32 placeOf(const tConstant& constant) {  // a pair for each converter and mode
  constexpr u32 converters = 3, firstMode = 2, modes = 7;
  // Modes below 2 wrap around to huge numbers, so the one test against the count of modes rejects
  // them as well as those above 8.
  const u32 mode = constant.mode - firstMode, place = placeInPair(constant.kind);
  if (constant.channel >= converters || mode >= modes || place == noPlace) return noPlace;
  // Converter 2 in mode 2 gives 16 + 8 * 14 = 128, plus the place within the pair.
  return 16 + 8 * (modes * constant.channel + mode) + place;
}

constexpr u32 firstGround = 32, firstColdJunction = 34, coldJunctions = 8;  // numbers of channels
bool isColdJunction(const tModule& module, const tScanChannel& channel) {
  return sourceOf(module, positionOf(channel)) >= firstColdJunction;
}

double resistanceAt(double celsius) {                                  // of a thermistor, ohms
  constexpr double atRoom = 10000, room = 298.15, sensitivity = 3450;  // kelvins
  return atRoom * std::exp(sensitivity * (1 / (celsius + 273.15) - 1 / room));
}
tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  const u32 number = sourceOf(terminals.module, positionOf(channel));
  if (number < firstGround) return terminals.outside(inputName(number));
  if (number < firstColdJunction) return {};
  const Wide sensor = numbered(u"_cjtemp", number - firstColdJunction);
  const bool isConnected = terminals.module.bench.terminals.contains(sensor);
  const double ohms = isConnected ? terminals.outside(sensor).constant : resistanceAt(terminals.module.temperature);
  // At 25 degrees the thermistor has 10000 ohms, which gives 2.048 * 10000 / 50000 = 0.4096 V.
  return {2.048 * ohms / (ohms + 40000)};  // below 40 kilohms at 2.048 V
}
tCoding coding(const tModule& module, const tScanChannel& channel) {
  tCoding coding = usualCoding(module, channel);
  if (isColdJunction(module, channel)) coding.weight *= 2;
  return coding;
}

struct tRecord {  // of a task's channels; each converter has its constants
  std::vector<tInputEntry> channels;
  std::array<u32, 3> words{};
  std::vector<i32> offsets, gains;
  static auto fields(auto& r) { return std::tie(r.channels, r.words, r.offsets, r.gains); }
};
void configured(tModule& module, std::string_view supervisor, std::span<const std::byte> fields) {
  if (supervisor.find("CorvikChannelInterface") == supervisor.npos) return;
  const auto record = readBeginning<tRecord>(fields);
  constexpr double unities[] = {5368709, 5368709, unity22};  // the third converter has the cold junctions
  // keep reads both lists by converter number, so each needs exactly three entries; any other
  // record leaves the module as it was.
  if (!record || record->gains.size() != std::size(unities) || record->offsets.size() != std::size(unities)) return;
  const auto keep = [&](const Wide& channel, u32 converter) {
    const double unity = unities[converter];
    // The offset changes its sign and goes from a scale of 2^22 to the converter's unity: 100
    // becomes about -128 codes on the first two converters and -100 on the third.
    module.signals.corrections[channel] = {record->gains[converter] / unity,
                                           -record->offsets[converter] * unity / unity22};
  };
  // Sources go by position in the record, corrections by channel name.
  for (u32 i = 0; i < record->channels.size(); ++i) module.signals.sources[i] = record->channels[i].channel;
  for (u32 i = 0; i < module.model.inputs; ++i) keep(inputName(i), i % 2);
  for (u32 i = 0; i < coldJunctions; ++i) keep(numbered(u"_cjtemp", i), 2);
}

// There are no inputWords, so keepCorrections passes this family by and configured stores the
// corrections itself.
constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {184, constants},
                         .placeOf = placeOf,
                         .sensorStep = 0.0625,
                         .coding = coding,
                         .connection = connection,
                         .configured = configured};
const tListed listed(family);
}  // namespace
}  // namespace modules
