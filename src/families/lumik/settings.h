/*
 * Defines the settings record for the channels and the entries in its lists. Each struct has a
 * fields function that ties its members by reference in order of declaration; because it takes
 * auto&, one list serves const and writable records alike. A new member must be added there too,
 * or code that walks the fields will miss it.
 */
#pragma once
// What a task tells the 32 filtered inputs.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tLumikChannelEntry {
  u32 channel = 0, word1 = 0;
  i32 terminalConfiguration = 0, range = 0;
  // Unity gain and offset 0 are the neutral start until constants are filled in.
  u32 gain = kUnityGain;
  i32 offset = 0;
  static auto fields(auto& r) {
    return std::tie(r.channel, r.word1, r.terminalConfiguration, r.range, r.gain, r.offset);
  }
};
struct tLumikWordList {  // the channels of a group
  u32 key = 0;
  std::vector<u32> channels;
  static auto fields(auto& r) { return std::tie(r.key, r.channels); }
};
struct tLumikGroupPair {
  u32 group = 0, singlePoint = 0;
  static auto fields(auto& r) { return std::tie(r.group, r.singlePoint); }
};
struct tLumikWordListsGroup {  // the filters of a group
  u32 key = 0;
  std::vector<tWordListsEntry> filters;
  static auto fields(auto& r) { return std::tie(r.key, r.filters); }
};
struct tLumikChannelConfigSettings : tSettingsRecord<tLumikChannelConfigSettings> {
  tChannelConfigBlock<tLumikChannelEntry> config;
  std::vector<tLumikWordList> groupChannels;
  std::vector<tLumikGroupPair> groupPairs;
  u32 hasInternalChannel = 0;
  std::vector<tLumikWordListsGroup> groupFilters;
  u32 maximumFilterDelay = 0;
  tChannelSettingsTail tail;
  static auto fields(auto& r) {
    return std::tie(r.config, r.groupChannels, r.groupPairs, r.hasInternalChannel, r.groupFilters, r.maximumFilterDelay,
                    r.tail);
  }
};
}  // namespace nOSTRA100
