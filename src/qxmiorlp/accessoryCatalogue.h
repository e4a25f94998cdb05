#pragma once
// The terminal blocks and other accessories that modules carry.
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRALP100 {
struct tDefaultScaling {  // of every channel behind an accessory that states none itself
  u32 kind = 1, direction = 0;
  u8 coldJunction = 0, coldJunctionIndex = 0;
  std::array<f32, 2> coefficients = {};  // offset, slope
  f32 minimum = 0, maximum = 0;
};

struct tAccessory {
  u32 productID = 0;
  list<tPinName> pinNames = {};  // sorted by pin
  text baseName = {};
  text productType = {};  // the name of its class in the configuration store
  text description = {};  // the module family name that its EEPROM carries
  const tDefaultScaling* defaultEntry = nullptr;
  bool known = true;
  text displayName = {};
  u32 versionWord = 0;
  text pinoutTopic = {};
  text channelExpertClass = "nOSTRAX100::tAccChannelExpert";
  text deviceClientFactoryClass = {};   // empty: not a device of its own
  list<double> bridgeResistances = {};  // nominal values that it completes bridges for, ohms

  bool isSupported() const { return productType != "Unsupported"; }  // by the module that carries it
  bool hasDeviceClient() const { return !deviceClientFactoryClass.empty(); }
  text getTerminalName(const tConnectorCaps& connector, i32 terminal) const;  // as printed on it; empty: none
};

// The accessory whose EEPROM holds this product id, requirement and family name. One that the module does not take
// is "Unsupported", one that nobody knows "Unknown".
const tAccessory& lookupAccessoryByProductId(const tDeviceCaps* module, u32 productID, u32 requirement, text family,
                                             Status& status);
const tAccessory& lookupAccessoryByProductId(u32 productID);  // of any module
const tAccessory& lookupAccessoryByProductType(wtext productType);
// What the configuration store has for the device; null only with an error.
const tAccessory* lookupConnectedAccessory(const Wide& host, const Guid& device, Status& status);
}  // namespace nOSTRALP100
