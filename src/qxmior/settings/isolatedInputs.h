#pragma once
// The settings of modules whose inputs are isolated from each other.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
template <class Self>
struct tIsolatedInputSettings : tSettingsRecord<Self> {
  std::vector<tChannelInterfaceEntry> channels;
  tChannelSubRecord trigger;
  tChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.channels, r.trigger, r.tail); }
};
}  // namespace nOSTRA100
