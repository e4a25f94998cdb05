#pragma once
// What a task tells the inputs for position sensors, and which faults of their wiring it watches for.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
inline constexpr u32 kSinglePointProcessors = 4;  // begin here, behind those of buffered samples

struct tFendraChannelEntry {  // excitation and demodulation of a position sensor
  u8 channel = 0;
  u32 frequency = 0;  // phase increment
  u32 amplitude = 0, excitationOffset = 0, secondaryGain = 0, offsetLow = 0, offsetHigh = 0;
  u8 frequencyClass = 0;
  u32 sense = 0, singlePoint = 0;
  u8 excitationSource = 0;  // the channel whose excitation this one uses
  u32 setting = 0, calibrationReset = 0;
  u16 level = 0;
  static auto fields(auto& r) {
    return std::tie(r.channel, r.frequency, r.amplitude, r.excitationOffset, r.secondaryGain, r.offsetLow, r.offsetHigh,
                    r.frequencyClass, r.sense, r.singlePoint, r.excitationSource, r.setting, r.calibrationReset,
                    r.level);
  }
};
struct tFendraChannelConfigSettings : tSettingsRecord<tFendraChannelConfigSettings> {
  tChannelConfigBlock<tFendraChannelEntry> config;
  tExtendedChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.config, r.tail); }
};

struct tFendraFaultDetectionSettings : tSettingsRecord<tFendraFaultDetectionSettings> {
  Guid device;
  u8 flag = 0;
  u32 word = 0;
  static auto fields(auto& r) { return std::tie(r.device, r.flag, r.word); }
};

struct tFendraRawInternalStreamSettings : tSettingsRecord<tFendraRawInternalStreamSettings> {
  tInternalStreamBlock stream;
  tGeneralIdentifier identifier;
  u32 hasSpecialChannel = 0;
  static auto fields(auto& r) { return std::tie(r.stream, r.identifier, r.hasSpecialChannel); }
};
}  // namespace nOSTRA100
