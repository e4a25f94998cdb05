/*
 * Describes the records that carry channel and accessory settings. Each type lists its members in
 * fields(), which returns references to them in the order of their declaration, so one list serves
 * both reading and writing.
 */
#pragma once
// What a task tells the bridge inputs and their terminal block.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tGroltChannelEntry {
  u32 channel = 0;
  i32 terminalConfiguration = 0, bridgeMode = 0, shuntEnable = 0, gainCode = 3, modeCode = 1, isVoltage = 1;
  u32 excitation = 0, gain = kUnityGain;
  i32 offset = 0;
  u32 singlePoint = 0;
  // Taking r by auto& lets the same list work for constant and changeable records. A member left
  // out here is invisible to whoever goes through the fields.
  static auto fields(auto& r) {
    return std::tie(r.channel, r.terminalConfiguration, r.bridgeMode, r.shuntEnable, r.gainCode, r.modeCode,
                    r.isVoltage, r.excitation, r.gain, r.offset, r.singlePoint);
  }
};
struct tGroltChannelConfigSettings : tSettingsRecord<tGroltChannelConfigSettings> {
  tChannelConfigBlock<tGroltChannelEntry> config;
  std::vector<tWordListsEntry> filters;
  tExtendedChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.config, r.filters, r.tail); }
};

struct tGroltAccessoryConfigurationSettings : tSettingsRecord<tGroltAccessoryConfigurationSettings> {
  tOnWire<u8, u32> excitationSource, firstShunt, secondShunt, nominalResistance;
  u32 channel = 0;
  // Starts at -1 so that an ID not yet filled in differs from 0.
  i32 accessoryPrimitiveID = -1;
  tGeneralIdentifier identifier;
  static auto fields(auto& r) {
    return std::tie(r.excitationSource, r.firstShunt, r.secondShunt, r.nominalResistance, r.channel,
                    r.accessoryPrimitiveID, r.identifier);
  }
};
}  // namespace nOSTRA100
