#pragma once
// Accessories that are plugged into a module.
#include "qxmior/settings/blocks.h"
#include "qxmiorlp/accessoryImage.h"

namespace nOSTRA100 {
struct tAccSettings : tSettingsRecord<tAccSettings> {
  tGeneralIdentifier identifier;
  std::vector<u8> image;  // of the EEPROM; empty without an accessory
  static auto fields(auto& r) { return std::tie(r.identifier, r.image); }
};

template <class Self>
struct tAccessorySelection : tSettingsRecord<Self> {
  i32 selector = -1;
  tGeneralIdentifier identifier;
  static auto fields(auto& r) { return std::tie(r.selector, r.identifier); }
};
struct tAccessoryLEDSettings : tAccessorySelection<tAccessoryLEDSettings> {};
struct tTroviAccessorySettings : tAccessorySelection<tTroviAccessorySettings> {};

struct tCalAccessorySteps {  // also the content of a message to the accessory's supervisor
  std::vector<tCalAccessoryStep> steps;
  u32 channel = 0, channels = 0;
  static auto fields(auto& r) { return std::tie(r.steps, r.channel, r.channels); }
};
struct tCalAccessoryConfigurationSettings : tSettingsRecord<tCalAccessoryConfigurationSettings> {
  tCalAccessorySteps configuration;
  tGeneralIdentifier identifier, accessory;
  static auto fields(auto& r) { return std::tie(r.configuration, r.identifier, r.accessory); }
};
}  // namespace nOSTRA100
