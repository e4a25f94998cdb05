#pragma once
// Blocks that several settings records share. The supervisors of a device read the records as plain bytes, so `fields`
// is a wire format: order, widths and signs are fixed. `wordN` and `byteN` are passed on and known only to them.
#include "foundation/physicalValue.h"
#include "platform/qxmxdfu/settingsRecord.h"

namespace nOSTRALP100 {
template <class T>
requires requires(const T& block) { T::fields(block); }
bool operator==(const T& a, const T& b) {  // the same bytes, where isEqual asks for the same quantity
  return T::fields(a) == T::fields(b);
}
}  // namespace nOSTRALP100

namespace nOSTRA100 {
using nOSTRALP100::operator==;
using nQXMRL100::tGeneralIdentifier;
inline constexpr u32 kNoPrimitive = 0xFFFFFFFF;
inline constexpr u32 kUnityGain = 0x800000;  // of calibrated gains, on a scale of 2^23

struct tChannelSettingsTail {
  tGeneralIdentifier identifier;
  u32 simulated = 0;
  i32 timingSource = 0;  // 0 none, 1 and 2 with a parameter
  u32 timingSourceParameter = 0xFFFFFFFF;
  u32 timingEngine = 0xFFFFFFFF;
  static auto fields(auto& r) {
    return std::tie(r.identifier, r.simulated, r.timingSource, r.timingSourceParameter, r.timingEngine);
  }
};
struct tExtendedChannelSettingsTail : tChannelSettingsTail {
  std::vector<tGeneralIdentifier> peers;
  static auto fields(auto& r) { return std::tuple_cat(tChannelSettingsTail::fields(r), std::tie(r.peers)); }
};

struct tChannelSubRecord {  // the analog trigger of a device
  i32 mode = 0;
  u8 position = 0;  // of the source channel in the scanlist
  i32 secondCode = 0;
  i32 firstCode = 0;
  u32 sampleOffset = 0;
  static auto fields(auto& r) { return std::tie(r.mode, r.position, r.secondCode, r.firstCode, r.sampleOffset); }
};

// Multiplexed modules
struct tChannelInterfaceEntry {
  u8 channel = 0;
  i32 terminalMode = 0;
  tInterval range;
  u8 lowpass = 0;
  u8 byte4 = 0;
  i32 word5 = 0;
  static auto fields(auto& r) { return std::tie(r.channel, r.terminalMode, r.range, r.lowpass, r.byte4, r.word5); }
};
struct tValueTriple {  // calibration of one channel
  u32 channel = 0, gain = 0;
  i32 offset = 0;
  static auto fields(auto& r) { return std::tie(r.channel, r.gain, r.offset); }
};

// Timing
struct tTimingControllerRecord {
  i32 word0 = 0, word1 = 0;
  u32 word2 = 0, word3 = 0, word4 = 0, word5 = 1;
  i32 pauseTrigger = 0;
  u32 postTriggerSamples = 0;
  i32 acquisitionMode = 0;  // 2 finite, 1 any other
  u32 pretriggerSamples = 0, retrigger = 0, startDelay = 0, timebaseDivisor = 0, onDemand = 1;
  i32 sampleClockMode = 0;
  u32 word15 = 0, externalReferenceClock = 0, word17 = 0;
  i32 transferCondition = 0;
  u32 channelWord = 4, singlePoint = 0, word21 = 0;
  static auto fields(auto& r) {
    return std::tie(r.word0, r.word1, r.word2, r.word3, r.word4, r.word5, r.pauseTrigger, r.postTriggerSamples,
                    r.acquisitionMode, r.pretriggerSamples, r.retrigger, r.startDelay, r.timebaseDivisor, r.onDemand,
                    r.sampleClockMode, r.word15, r.externalReferenceClock, r.word17, r.transferCondition, r.channelWord,
                    r.singlePoint, r.word21);
  }
};
struct tTimingEngineRecord {
  i32 mode = 5;
  u32 finite = 0;
  i32 word2 = 0;
  u32 channelWord = 4, singlePoint = 0, word5 = 0;
  u32 packedSamples = 0, channelMask = 0, onlyOnboardMemory = 0;
  u64 count = 0;  // samples in that memory
  u32 secondChannelMask = 0;
  std::vector<u32> firstList, channels;
  u32 lastWord = 0;  // its meaning depends on the family
  static auto fields(auto& r) {
    return std::tie(r.mode, r.finite, r.word2, r.channelWord, r.singlePoint, r.word5, r.packedSamples, r.channelMask,
                    r.onlyOnboardMemory, r.count, r.secondChannelMask, r.firstList, r.channels, r.lastWord);
  }
};
struct tTimingControllerPeerRecord {
  tGeneralIdentifier identifier;
  u32 timingSource = 0, timingSourceParameter = 0xFFFFFFFF, word2 = 0xFFFFFFFF, simulated = 0;
  u32 word4 = 0, word5 = 0, word6 = 0;
  static auto fields(auto& r) {
    return std::tie(r.identifier, r.timingSource, r.timingSourceParameter, r.word2, r.simulated, r.word4, r.word5,
                    r.word6);
  }
};

// Delta-sigma modules
struct tChannelConfigHeader {
  u32 channelMask = 0;
  u32 acquisition = 0;  // a second mask or a transfer mode
  i32 timingSource = 0;
  u32 singlePoint = 0;
  i32 delayMode = 5;
  u32 delayCount = 0;
  static auto fields(auto& r) {
    return std::tie(r.channelMask, r.acquisition, r.timingSource, r.singlePoint, r.delayMode, r.delayCount);
  }
};
struct tChannelGroupMember {  // a delay in sample periods
  u32 channel = 0, whole = 0, fraction = 0;
  static auto fields(auto& r) { return std::tie(r.channel, r.whole, r.fraction); }
};
struct tChannelGroupEntry {  // the resampler of a channel or a group of channels
  u32 key = 0;
  u64 ratio = 0;  // whole part; the fraction follows
  u32 splitFraction = 0, numeratorLow = 0, numeratorHigh = 0, denominatorLow = 0, denominatorHigh = 0;
  u32 decimation = 0, highRate = 0;
  std::vector<tChannelGroupMember> delays;
  u32 word4 = 0, lowRate = 0;
  u64 singlePointDelay = 0x7FFFFFFFFFFFFFFF;
  static auto fields(auto& r) {
    return std::tie(r.key, r.ratio, r.splitFraction, r.numeratorLow, r.numeratorHigh, r.denominatorLow,
                    r.denominatorHigh, r.decimation, r.highRate, r.delays, r.word4, r.lowRate, r.singlePointDelay);
  }
};
struct tWordListsEntry {  // the digital filter of a channel
  u32 key = 0xFFFFFFFF;
  u32 design = 0, enable = 0;
  std::vector<u32> firstWords, secondWords;
  u32 order = 0, word6 = 0;
  static auto fields(auto& r) {
    return std::tie(r.key, r.design, r.enable, r.firstWords, r.secondWords, r.order, r.word6);
  }
};
template <class Entry>
struct tChannelConfigBlock {
  tChannelConfigHeader header;
  std::vector<tChannelGroupEntry> groups;
  std::vector<Entry> channels;
  tChannelSubRecord trigger;
  static auto fields(auto& r) { return std::tie(r.header, r.groups, r.channels, r.trigger); }
};
template <i32 noExcitation>
struct tExcitedChannelEntry {  // of modules whose channels choose an excitation current; the codes differ
  u32 channel = 0;
  i32 excitation = noExcitation;
  i32 terminalConfiguration = 0, terminalMode = 0;
  i32 acCoupled = 0;
  tInterval range;
  u32 gain = kUnityGain;
  i32 offset = 0;
  static auto fields(auto& r) {
    return std::tie(r.channel, r.excitation, r.terminalConfiguration, r.terminalMode, r.acCoupled, r.range, r.gain,
                    r.offset);
  }
};

// A stream of signals inside the module
struct tInternalChannelEntry {
  u8 signal = 255, setting = 0;
  u32 word2 = 0;
  u8 source = 0, subIndex = 0;
  static auto fields(auto& r) { return std::tie(r.signal, r.setting, r.word2, r.source, r.subIndex); }
};
struct tInternalStreamBlock {
  i32 clockSource = 0;
  u32 samples = 0;
  std::vector<tInternalChannelEntry> channels;
  static auto fields(auto& r) { return std::tie(r.clockSource, r.samples, r.channels); }
};
}  // namespace nOSTRA100
