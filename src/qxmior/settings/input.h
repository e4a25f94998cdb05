/*
 * Holds the values with which supervisors time analog-input samples and move them. Each settings
 * type joins a record of timing or transfer values with the identifier and peers of the part
 * concerned, and passes the values first. Peers that are given as primitive IDs start as
 * kNoPrimitive, so that 0 remains usable as an ID.
 */
#pragma once
// How analog-input samples are timed and moved.
#include "platform/qxpalu/time.h"
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
struct tImmediateTransferRecord {
  i32 waitMode = 1;  // 2 yields the thread while there is no sample, others poll; 0 is refused
  u32 samplesPerScan = 0, bytesPerSample = 0, finite = 0;
  u64 scansToAcquire = 0;
  u32 periodic = 0;  // the hardware starts the scans, every samplePeriod
  // Goes out as two fields, seconds before fraction, because fields ties the members and not the
  // Time128 itself.
  Time128 samplePeriod;
  u32 strobeSelect = 1;
  u32 unsupportedOption = 0;  // a fixed delay between on-demand samples
  // 1500 means 1.5 ms; 32 bits reach to about 71 minutes.
  u32 onDemandPeriod = 0;     // that delay, in microseconds
  static auto fields(auto& r) {
    return std::tie(r.waitMode, r.samplesPerScan, r.bytesPerSample, r.finite, r.scansToAcquire, r.periodic,
                    r.samplePeriod.seconds, r.samplePeriod.fraction, r.strobeSelect, r.unsupportedOption,
                    r.onDemandPeriod);
  }
};
struct tTransferPeerRecord {
  tGeneralIdentifier identifier;
  // With the default kNoPrimitive, no peer is named for the notice.
  u32 notifyPeerID = kNoPrimitive;  // told when a read times out
  std::string name;
  u32 mappedIOPeerID = kNoPrimitive;
  u32 noSoftwareAction = 0;
  static auto fields(auto& r) {
    return std::tie(r.identifier, r.notifyPeerID, r.name, r.mappedIOPeerID, r.noSoftwareAction);
  }
};
struct tInputImmediateTransferSettings : tSettingsRecord<tInputImmediateTransferSettings> {
  tImmediateTransferRecord transfer;
  tTransferPeerRecord peer;
  static auto fields(auto& r) { return std::tie(r.transfer, r.peer); }
};

// The number in word12 counts positions in fields: eight values come before samplePeriod, at 0 to
// 7, and 8 to 11 are left to the period. By default a scan is one channel of 2 bytes.
struct tHWTSPControllerRecord {
  u32 channelWord = 4, bytesPerSample = 2, channels = 1;
  u32 word3 = 100, word4 = 0, word5 = 0;
  i32 waitMode = 1, sampleClockWaitMode = 1;
  Time128 samplePeriod;
  u32 word12 = 0;
  static auto fields(auto& r) {
    return std::tie(r.channelWord, r.bytesPerSample, r.channels, r.word3, r.word4, r.word5, r.waitMode,
                    r.sampleClockWaitMode, r.samplePeriod.seconds, r.samplePeriod.fraction, r.word12);
  }
};
struct tInputHWTSPControllerSettings : tSettingsRecord<tInputHWTSPControllerSettings> {  // hardware-timed single point
  tHWTSPControllerRecord controller;
  tGeneralIdentifier identifier;
  u32 mappedIOPeerID = kNoPrimitive, controllerPeerID = kNoPrimitive;
  u32 simulated = 0;
  static auto fields(auto& r) {
    return std::tie(r.controller, r.identifier, r.mappedIOPeerID, r.controllerPeerID, r.simulated);
  }
};

struct tInputTimingControllerSettings : tSettingsRecord<tInputTimingControllerSettings> {
  tTimingControllerRecord controller;
  tTimingControllerPeerRecord peer;
  static auto fields(auto& r) { return std::tie(r.controller, r.peer); }
};

// Shares several values with tTimingControllerRecord but in another order, so neither can be read
// as the other.
struct tDSATimingEngineRecord {
  u32 postTriggerSamples = 0, finite = 0, singlePoint = 0, pretriggerSamples = 0, retrigger = 0, onDemand = 1;
  i32 sampleClockMode = 0;
  u32 externalReferenceClock = 0;
  // Has its own finite and singlePoint, apart from those above; setting one of a pair leaves the
  // other at 0.
  tTimingEngineRecord engine;
  u32 delay = 0;  // microseconds
  u32 triggerOffset = 0;
  // The supervisor knows these words by position alone. The defaults that are not zero stand at
  // index 6 (1) and 11 (64) here, and at index 7 (5) in resampling.
  std::array<u32, 14> oversampling{0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 64, 0, 0};
  std::array<u32, 10> resampling{0, 0, 0, 0, 0, 0, 0, 5, 0, 0};
  static auto fields(auto& r) {
    return std::tie(r.postTriggerSamples, r.finite, r.singlePoint, r.pretriggerSamples, r.retrigger, r.onDemand,
                    r.sampleClockMode, r.externalReferenceClock, r.engine, r.delay, r.triggerOffset, r.oversampling,
                    r.resampling);
  }
};
struct tDSATimingEngineSettings : tSettingsRecord<tDSATimingEngineSettings> {
  tDSATimingEngineRecord timing;
  tTimingControllerPeerRecord peer;
  static auto fields(auto& r) { return std::tie(r.timing, r.peer); }
};
}  // namespace nOSTRA100
