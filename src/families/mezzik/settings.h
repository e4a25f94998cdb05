#pragma once
// What a task tells the sound and vibration inputs.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
using tMezzikChannelEntry = tExcitedChannelEntry<3>;
struct tMezzikChannelConfigSettings : tSettingsRecord<tMezzikChannelConfigSettings> {
  tChannelConfigBlock<tMezzikChannelEntry> config;
  tChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.config, r.tail); }
};
}  // namespace nOSTRA100
