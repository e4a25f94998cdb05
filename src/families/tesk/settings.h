#pragma once
// What a task tells the resistance inputs.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tTeskChannelInterfaceSettings : tSettingsRecord<tTeskChannelInterfaceSettings> {
  std::vector<tChannelInterfaceEntry> channels;
  std::vector<i32> resistances;  // a code for each channel
  i32 timingMode = 12;
  std::vector<tValueTriple> calibration;
  u32 scanDelay = 0;
  tChannelSettingsTail tail;
  static auto fields(auto& r) {
    return std::tie(r.channels, r.resistances, r.timingMode, r.calibration, r.scanDelay, r.tail);
  }
};
}  // namespace nOSTRA100
