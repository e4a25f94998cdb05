#pragma once
// What a task tells the inputs on shared converters, and how these divide their time.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tHalvekScanEntry {  // one conversion
  u32 isSample = 0;        // 0: an extra conversion whose result is dropped
  u8 position = 0;         // in the scanlist
  u32 range = 3, multiplexerSlot = 0;
  static auto fields(auto& r) { return std::tie(r.isSample, r.position, r.range, r.multiplexerSlot); }
};
struct tHalvekChannelConfigSettings : tSettingsRecord<tHalvekChannelConfigSettings> {
  i32 timingSource = 0;
  std::vector<std::vector<tHalvekScanEntry>> conversions;  // one list a converter
  u32 conversionMode = 1;
  tChannelSettingsTail tail;
  static auto fields(auto& r) { return std::tie(r.timingSource, r.conversions, r.conversionMode, r.tail); }
};

struct tHalvekTimingSettings : tSettingsRecord<tHalvekTimingSettings> {
  tTimingControllerRecord controller;
  tTimingEngineRecord engine;
  u32 word0 = 0;
  u16 accumulateEnd = 0;
  u32 clock = 0, oversampledAccumulateEnd = 0;
  u16 conversionsPerSample = 0, settleUnits = 0;
  u32 onDemand = 0;
  u8 oversamplingExponent = 0, averagingExponent = 0;
  u32 normalizationHigh = 0, normalizationLow = 0x40000000;  // halves of one factor
  tOnWire<u32, u8> filter, filterEnable;
  u32 externalReferenceClock = 0, startMode = 0xFFFFFFFF, autoZeroOnce = 0;
  tTimingControllerPeerRecord peer;
  static auto fields(auto& r) {
    return std::tie(r.controller, r.engine, r.word0, r.accumulateEnd, r.clock, r.oversampledAccumulateEnd,
                    r.conversionsPerSample, r.settleUnits, r.onDemand, r.oversamplingExponent, r.averagingExponent,
                    r.normalizationHigh, r.normalizationLow, r.filter, r.filterEnable, r.externalReferenceClock,
                    r.startMode, r.autoZeroOnce, r.peer);
  }
};
}  // namespace nOSTRA100
