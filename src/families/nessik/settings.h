/*
 * Defines the record that carries the channel settings of a task, with one entry for each channel
 * and separate lists for groups and filters. The filter entries are of the type that the digital
 * filter expert fills in.
 */
#pragma once
// What a task tells the inputs for voltage and charge.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tNessikChannelEntry {
  u32 channel = 0;
  tTaggedPhysicalValue excitation;
  u32 excitationCode = 0;
  tInterval range;
  i32 terminalConfiguration = 0, coupling = 0;
  u32 gain = kUnityGain;
  i32 offset = 0;
  u32 lowpass = 0;
  // Ties the members by reference in a fixed order, for const and changeable records alike. A new
  // member has to be added here too, or users of fields pass over it.
  static auto fields(auto& r) {
    return std::tie(r.channel, r.excitation, r.excitationCode, r.range, r.terminalConfiguration, r.coupling, r.gain,
                    r.offset, r.lowpass);
  }
};
struct tNessikChannelConfigSettings : tSettingsRecord<tNessikChannelConfigSettings> {
  tChannelConfigHeader header;
  std::vector<tChannelGroupEntry> groups;
  std::vector<tWordListsEntry> filters;
  std::vector<tNessikChannelEntry> channels;
  tChannelSubRecord trigger;
  u32 wordA = 0, packedSamples = 0;
  tChannelSettingsTail tail;
  static auto fields(auto& r) {
    return std::tie(r.header, r.groups, r.filters, r.channels, r.trigger, r.wordA, r.packedSamples, r.tail);
  }
};
}  // namespace nOSTRA100
