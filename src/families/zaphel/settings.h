#pragma once
// What a task tells the outputs, and a calibration the converter that reads them back.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tZaphelAOChannelEntry {
  u32 channel = 0;
  i32 range = 1, terminalConfiguration = 0, idleBehavior = 2;
  u32 word4 = 0, gain = 0x400000;
  i32 offset = 0;
  static auto fields(auto& r) {
    return std::tie(r.channel, r.range, r.terminalConfiguration, r.idleBehavior, r.word4, r.gain, r.offset);
  }
};
struct tZaphelChannelConfigSettings : tSettingsRecord<tZaphelChannelConfigSettings> {
  tChannelConfigHeader header;
  std::vector<tChannelGroupEntry> groups;
  std::vector<tZaphelAOChannelEntry> channels;
  tChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.header, r.groups, r.channels, r.tail); }
};

struct tZaphelCalAITimingEngineSettings : tSettingsRecord<tZaphelCalAITimingEngineSettings> {
  tTimingEngineRecord engine;
  u32 blocks = 0;         // of 1024 samples
  i32 source = 0;         // code of the signal that is measured
  i32 startTrigger = 1;   // 1 none, 17 ao0, 18 ao1
  u16 divisorOffset = 0;  // divisor of 100 MHz, less 152
  u32 simulated = 0;
  tGeneralIdentifier outputTiming, inputTiming;
  static auto fields(auto& r) {
    return std::tie(r.engine, r.blocks, r.source, r.startTrigger, r.divisorOffset, r.simulated, r.outputTiming,
                    r.inputTiming);
  }
};
}  // namespace nOSTRA100
