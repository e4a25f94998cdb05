/*
 * Defines the settings record, with general and bridge data for each channel, and ties its members
 * by reference in one fixed order.
 */
#pragma once
// What a task tells the bridge inputs.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tOrlinChannelDetail {  // the bridge of a channel
  i32 bridgeConfiguration = 0, nominalResistance = 0;
  u8 shunt = 0, shuntSwitch = 0, excitationTrim = 0;
  u32 groundCoupling = 0;
  static auto fields(auto& r) {
    return std::tie(r.bridgeConfiguration, r.nominalResistance, r.shunt, r.shuntSwitch, r.excitationTrim,
                    r.groundCoupling);
  }
};
// The device expert clears and extends channels and bridges together, so equal indexes belong to
// the same channel.
struct tOrlinChannelInterfaceSettings : tSettingsRecord<tOrlinChannelInterfaceSettings> {
  std::vector<tChannelInterfaceEntry> channels;
  std::vector<tOrlinChannelDetail> bridges;
  tChannelSubRecord trigger;
  std::vector<tValueTriple> calibration;
  tChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.channels, r.bridges, r.trigger, r.calibration, r.tail); }
};
}  // namespace nOSTRA100
