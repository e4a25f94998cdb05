#include "qxmiorlp/connectorCaps.h"

#include <algorithm>

#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/strings.h"

namespace nOSTRALP100 {
namespace {
constexpr std::array kTerminalConfigurations{value::differential, value::pseudoDifferential,
                                             value::referencedSingleEnded, value::nonReferencedSingleEnded};

constexpr u32 kAnalogInput = 1000000000;  // the kind of channel, before the five digits of the measurement type
constexpr std::array<u32, 52> kUsageTypes{
    1000016105, 1000016104, 1000010134, 1000010351, 1000010278, 1000010300, 1000010311, 1000010301, 1000010302,
    1000010303, 1000010322, 1000010350, 1000010323, 1000016106, 1000010354, 1000010356, 1000010352, 1000010353,
    1000014835, 1000015899, 1000015895, 1000015902, 1000015905, 1000015908, 1000015966, 1100010134, 1100014750,
    1100010322, 1400010125, 1400010179, 1400010256, 1400010359, 1400010289, 1400010267, 1400015864, 1400015865,
    1400015866, 1400010360, 1400010361, 1500010062, 1500010063, 1500010064, 1500010119, 1500010268, 1500010269,
    1200010420, 1300010421, 1000016028, 1100016029, 1400016030, 1500016031, 1600016032};

const tChannelCaps* find(list<tChannelCaps> channels, wtext name) {
  const auto found = std::ranges::find_if(
      channels, [=](const tChannelCaps& channel) { return nQXVDXS100::compareFolded(channel.name, name) == 0; });
  return found == channels.end() ? nullptr : &*found;
}

void raiseNotInTable(Status& status, u32 line = std::source_location::current().line()) {
  raise(status, {code::codeNotInTable, "tConnectorCaps", line});
}

u32 indexOf(const auto& table, const auto& wanted, Status& status, u32 absent) {
  if (status.isFatal()) return absent;
  const auto found = std::ranges::find(table, wanted);
  if (found != table.end()) return static_cast<u32>(found - table.begin());
  raiseNotInTable(status);
  return absent;
}
}  // namespace

bool tChannelCaps::supports(u32 usage) const { return std::ranges::find(usages, usage) != usages.end(); }

const tChannelCaps* tConnectorCaps::findAIPhysicalChannel(wtext name) const {
  const tChannelCaps* channel = find(inputs, name);
  return channel ? channel : find(internals, name);
}

const tChannelCaps* tConnectorCaps::findOutputPhysicalChannel(wtext name) const { return find(outputs, name); }

i32 tConnectorCaps::getTerminalConfiguration(u32 index, Status& status) {
  if (status.isFatal()) return 0;
  if (index < kTerminalConfigurations.size()) return kTerminalConfigurations[index];
  raiseNotInTable(status);
  return 0;
}

u32 tConnectorCaps::getTerminalConfigurationIndex(i32 configuration, Status& status) {
  return indexOf(kTerminalConfigurations, configuration, status, 5);
}

u32 tConnectorCaps::getAIMeasurementTypeIndex(i32 measurementType, Status& status) {
  return indexOf(kUsageTypes, kAnalogInput + measurementType, status, 52);
}

u32 tConnectorCaps::getUsageType(u32 usage, Status& status) {
  if (status.isFatal()) return 0;
  if (usage < kUsageTypes.size()) return kUsageTypes[usage];
  raiseNotInTable(status, 74);
  return 0;
}
}  // namespace nOSTRALP100
