#pragma once
// Parts of a device that are served by a supervisor of their own.
#include "qxmior/settings/blocks.h"

namespace nOSTRA100 {
template <class Self>
struct tIdentifiedSettings : tSettingsRecord<Self> {  // tells only which part
  tGeneralIdentifier identifier;
  static auto fields(auto& r) { return std::tie(r.identifier); }
};
struct tResamplingDSA_TCXOSettings : tIdentifiedSettings<tResamplingDSA_TCXOSettings> {};
struct tEEPROMSettings : tIdentifiedSettings<tEEPROMSettings> {};
struct tTemperatureSensorSettings : tIdentifiedSettings<tTemperatureSensorSettings> {};
struct tCalSourceSettings : tIdentifiedSettings<tCalSourceSettings> {};
struct tPowerAmpSettings : tIdentifiedSettings<tPowerAmpSettings> {};

struct tAnalogTriggerSettings : tSettingsRecord<tAnalogTriggerSettings> {
  i32 word0 = 0, word1 = 0;
  u32 word2 = 0, word3 = 0, word4 = 0;
  i32 word5 = 0;
  tGeneralIdentifier identifier;
  u32 word6 = 0xFFFFFFFF, word7 = 0xFFFFFFFF, word8 = 0xFFFFFFFF;
  static auto fields(auto& r) {  // word 5 goes before word 4, and the identifier comes last
    return std::tie(r.word0, r.word1, r.word2, r.word3, r.word5, r.word4, r.word6, r.word7, r.word8, r.identifier);
  }
};

struct tCounterTaskSettings : tSettingsRecord<tCounterTaskSettings> {  // a signal from one of the device's counters
  Guid device;
  Wide counterName;
  u32 initialDelayTicks = 0, pulseTicks = 0;
  Wide sourceTerminal;
  static auto fields(auto& r) {
    return std::tie(r.device, r.counterName, r.initialDelayTicks, r.pulseTicks, r.sourceTerminal);
  }
};

struct tTEDSSettings : tSettingsRecord<tTEDSSettings> {  // the memories of sensors
  tGeneralIdentifier identifier;
  u32 mode = 1;  // 0 as a part of a measurement
  std::vector<u32> channels;
  static auto fields(auto& r) { return std::tie(r.identifier, r.mode, r.channels); }
};

struct tRemotingCalibrationManagerSettings : tSettingsRecord<tRemotingCalibrationManagerSettings> {
  u32 productID = 0;
  Guid device;
  std::string calibrationManager;  // class name
  static auto fields(auto& r) { return std::tie(r.productID, r.device, r.calibrationManager); }
};
}  // namespace nOSTRA100
