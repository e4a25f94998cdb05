#pragma once
// Vondra and Yurek modules take the same settings.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
template <class Self>
struct tVondraSettings : tSettingsRecord<Self> {
  std::vector<tChannelInterfaceEntry> channels;
  tChannelSubRecord trigger;
  tChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.channels, r.trigger, r.tail); }
};
struct tVondraChannelInterfaceSettings : tVondraSettings<tVondraChannelInterfaceSettings> {};
struct tYurekChannelInterfaceSettings : tVondraSettings<tYurekChannelInterfaceSettings> {};
}  // namespace nOSTRA100
