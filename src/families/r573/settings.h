/*
 * Declares plain records whose fields functions tie their members into one tuple, so that code
 * which takes a record can walk through it in a fixed order. As fields takes its argument as
 * auto&, one function serves const and mutable records alike. The settings records build on
 * tSettingsRecord and hold the entries as the elements of their configuration.
 */
#pragma once
// What a task tells the vibration inputs and the outputs.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
using tPXIe_R573AIChannelEntry = tExcitedChannelEntry<0>;
struct tPXIe_R573AIChannelConfigSettings : tSettingsRecord<tPXIe_R573AIChannelConfigSettings> {
  tChannelConfigBlock<tPXIe_R573AIChannelEntry> config;
  tChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.config, r.tail); }
};

struct tPXIe_R573AOChannelEntry {
  u32 channel = 0;
  i32 range = 0, terminalConfiguration = 0, idleBehavior = 2;
  u32 word4 = 0, gain = 0x400000;
  i32 offset = 0, outputImpedance = 0;
  u32 commonMode = 0;
  // The tuple holds references and is valid only as long as the record. A new member has to be
  // added here too, or code that walks the fields does not see it.
  static auto fields(auto& r) {
    return std::tie(r.channel, r.range, r.terminalConfiguration, r.idleBehavior, r.word4, r.gain, r.offset,
                    r.outputImpedance, r.commonMode);
  }
};
struct tPXIe_R573AOGeneratorEntry {  // a sine tone and the measurement of its harmonics 2 to 8
  u32 channel = 0;
  u64 tone = 0;
  std::vector<u64> harmonics, harmonicsAtOutputRate;
  u32 harmonicMask = 0, decimation = 0, amplitude = 0;
  i32 offset = 0;
  u64 phase = 0;
  std::vector<u32> parametersA, parametersB, parametersC;  // one a harmonic
  u32 windowOrder = 0;
  std::vector<u32> window;  // its second half
  std::vector<u64> harmonicPhases;
  u32 noiseThreshold = 0, settlingCount = 0;
  static auto fields(auto& r) {
    return std::tie(r.channel, r.tone, r.harmonics, r.harmonicsAtOutputRate, r.harmonicMask, r.decimation, r.amplitude,
                    r.offset, r.phase, r.parametersA, r.parametersB, r.parametersC, r.windowOrder, r.window,
                    r.harmonicPhases, r.noiseThreshold, r.settlingCount);
  }
};
struct tPXIe_R573AOChannelConfigSettings : tSettingsRecord<tPXIe_R573AOChannelConfigSettings> {
  tChannelConfigHeader header;
  std::vector<tChannelGroupEntry> groups;
  std::vector<tPXIe_R573AOChannelEntry> channels;
  std::vector<tPXIe_R573AOGeneratorEntry> generators;
  tChannelSettingsTail tail;
  // The three lists are separate vectors, so each has its own length and may be empty.
  static auto fields(auto& r) { return std::tie(r.header, r.groups, r.channels, r.generators, r.tail); }
};

struct tPXIe_R573InternalStreamSettings : tSettingsRecord<tPXIe_R573InternalStreamSettings> {
  tInternalStreamBlock stream;
  tGeneralIdentifier identifier;
  static auto fields(auto& r) { return std::tie(r.stream, r.identifier); }
};
}  // namespace nOSTRA100
