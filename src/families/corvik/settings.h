#pragma once
// What a task tells thermocouple inputs, and the speed of their converters.
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tCorvikClock {
  u32 word0 = 0, word1 = 0, word2 = 0;
  i32 word3 = 0;
  static auto fields(auto& r) { return std::tie(r.word0, r.word1, r.word2, r.word3); }
};
struct tCorvikChannelInterfaceSettings : tSettingsRecord<tCorvikChannelInterfaceSettings> {
  std::vector<tChannelInterfaceEntry> channels;
  u32 detection = 0, detectionKnown = 0;
  i32 timingMode = 5;
  std::vector<u32> offsets, gains;  // one a converter
  u32 scanDelay = 0;
  tCorvikClock firstClock, secondClock;
  tChannelSettingsTail tail;
  static auto fields(auto& r) {
    return std::tie(r.channels, r.detection, r.detectionKnown, r.timingMode, r.offsets, r.gains, r.scanDelay,
                    r.firstClock, r.secondClock, r.tail);
  }
};

// To the code in command blocks.
inline i32 translateTimingMode(i32 mode, Status& status) {
  if (mode >= 5 && mode <= 11) return mode - 3;
  raise(status, {code::internalInconsistency, "timingModeEnumTranslators"});
  return 2;
}
}  // namespace nOSTRA100
