/*
 * Holds the values with which supervisors time analog-output samples and move them, with separate
 * settings for direct register writes, DACs, immediate, DMA and FIFO transfers, and the timing
 * controllers. The settings refer to each other's primitives through peer IDs instead of pointers,
 * since they travel as bytes. An ID that is not filled in stays kNoPrimitive.
 */
#pragma once
// How analog-output samples are timed and moved.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tAORefactorMemoryMappedSettings : tSettingsRecord<tAORefactorMemoryMappedSettings> {
  u32 mappedIOPeerID = kNoPrimitive;
  // The order matters: with {4, 6}, the first sample of a scan belongs to register 4 and the
  // second to register 6.
  std::vector<u32> registerIndices;  // of the direct-data registers, one a sample of a scan
  u32 noSoftwareAction = 0;
  static auto fields(auto& r) { return std::tie(r.mappedIOPeerID, r.registerIndices, r.noSoftwareAction); }
};

struct tDACChannelEntry {
  u32 channel = 0;
  i32 updateMode = 0, word2 = 1, reference = 1, idleBehavior = 2;
  // Each channel carries its own identifier, where other settings have one for the whole record.
  tGeneralIdentifier identifier;
  static auto fields(auto& r) {
    return std::tie(r.channel, r.updateMode, r.word2, r.reference, r.idleBehavior, r.identifier);
  }
};
struct tAORefactorDACSettings : tSettingsRecord<tAORefactorDACSettings> {
  std::vector<tDACChannelEntry> channels;
  static auto fields(auto& r) { return std::tie(r.channels); }
};

struct tAOImmedTransferSettings : tSettingsRecord<tAOImmedTransferSettings> {
  u32 word0 = 0, hardwareTimed = 0, word2 = 0;
  u32 dacPeerID = kNoPrimitive, secondPeerID = kNoPrimitive;
  std::string name;
  u32 simulated = 0;
  static auto fields(auto& r) {
    return std::tie(r.word0, r.hardwareTimed, r.word2, r.dacPeerID, r.secondPeerID, r.name, r.simulated);
  }
};

struct tOutputDMATransferSettings : tSettingsRecord<tOutputDMATransferSettings> {
  i32 word0 = 0;
  u32 word1 = 0;
  i32 word2 = 1;
  u32 word3 = 0, word4 = 0;
  u32 firstPeerID = kNoPrimitive, secondPeerID = kNoPrimitive, thirdPeerID = kNoPrimitive;
  tGeneralIdentifier identifier;
  // Comes after the identifier in fields, apart from the other three peers; moving it up to them
  // would change the wire format.
  u32 fourthPeerID = kNoPrimitive;
  static auto fields(auto& r) {
    return std::tie(r.word0, r.word1, r.word2, r.word3, r.word4, r.firstPeerID, r.secondPeerID, r.thirdPeerID,
                    r.identifier, r.fourthPeerID);
  }
};

struct tOutputFIFOTransferSettings : tSettingsRecord<tOutputFIFOTransferSettings> {
  u32 word0 = 0, bytesPerScan = 0, finite = 0;
  // Counts samples of one channel, while bytesPerScan covers one sample of every channel: 1000
  // samples at 8 bytes a scan make 8000 bytes.
  u64 samplesPerChannel = 0;
  u32 word4 = 0;
  u32 timingPeerID = kNoPrimitive;
  static auto fields(auto& r) {
    return std::tie(r.word0, r.bytesPerScan, r.finite, r.samplesPerChannel, r.word4, r.timingPeerID);
  }
};

// The numbers in the wordN names are positions in fields, not counting channels and count. That is
// why word18 follows onlyOnboardMemory, at 17, and word22 follows word21 although count lies
// between them.
struct tOutputTimingControllerRecord {
  u32 divisor = 0;
  u32 lastSegment = 0, segment = 0, segments = 0;  // samples of the last and of the other segments, and their number
  // The reverse of finite in the other records: a default-built controller is finite, while a
  // default-built tOutputFIFOTransferSettings is not.
  i32 notFinite = 0;
  i32 word5 = 1, word6 = 1, word7 = 0;  // start trigger
  i32 startOnce = 1;
  i32 word9 = 0;
  u32 startDelay = 2;
  i32 word11 = 0, word12 = 0;
  i32 stopOnUnderflow = 0;
  u32 word14 = 1, fifoFed = 0;
  i32 requestCondition = 0;
  u32 onlyOnboardMemory = 0;
  std::vector<u32> channels;
  u32 word18 = 1, word19 = 0, word20 = 0, word21 = 0;
  u64 count = 0;
  u32 word22 = 0;
  i32 sampleClockMode = 0;
  u32 externalReferenceClock = 0, word25 = 0, word26 = 0;
  static auto fields(auto& r) {
    return std::tie(r.divisor, r.lastSegment, r.segment, r.segments, r.notFinite, r.word5, r.word6, r.word7,
                    r.startOnce, r.word9, r.startDelay, r.word11, r.word12, r.stopOnUnderflow, r.word14, r.fifoFed,
                    r.requestCondition, r.onlyOnboardMemory, r.channels, r.word18, r.word19, r.word20, r.word21,
                    r.count, r.word22, r.sampleClockMode, r.externalReferenceClock, r.word25, r.word26);
  }
};
struct tOutputTimingControllerSettings : tSettingsRecord<tOutputTimingControllerSettings> {
  tOutputTimingControllerRecord controller;
  tGeneralIdentifier identifier;
  u32 timingSourceParameter = 0xFFFFFFFF, word1 = 0, simulated = 0, unbuffered = 0;
  static auto fields(auto& r) {
    return std::tie(r.controller, r.identifier, r.timingSourceParameter, r.word1, r.simulated, r.unbuffered);
  }
};

// Unlike the input record, it lists its channels instead of counting them, has no sample period,
// and starts with 4 bytes a sample instead of 2.
struct tOutputHWTSPControllerRecord {
  u32 bytesPerSample = 4, word1 = 100, word2 = 0;
  i32 word3 = 1, waitMode = 1;
  std::vector<u32> channels;
  static auto fields(auto& r) { return std::tie(r.bytesPerSample, r.word1, r.word2, r.word3, r.waitMode, r.channels); }
};
struct tOutputHWTSPControllerSettings
    : tSettingsRecord<tOutputHWTSPControllerSettings> {  // hardware-timed single point
  tOutputHWTSPControllerRecord controller;
  tGeneralIdentifier identifier;
  u32 mappedIOPeerID = kNoPrimitive, streamMappedIOPeerID = kNoPrimitive, controllerPeerID = kNoPrimitive;
  u32 simulated = 0;
  static auto fields(auto& r) {
    return std::tie(r.controller, r.identifier, r.mappedIOPeerID, r.streamMappedIOPeerID, r.controllerPeerID,
                    r.simulated);
  }
};
}  // namespace nOSTRA100
