#pragma once
// The channels, accessories and pins of a model's connector.
#include "qxmiorlp/frontEndCaps.h"

namespace nOSTRALP100 {
struct tChannelCaps {
  enum eKind : u32 { output = 1, input = 2, counter = 3 };
  eKind kind = input;
  wtext name = {};
  u32 origin = 0;           // 0 connector, 1 or 2 internal
  list<u8> terminals = {};  // of namespace terminalIndex
  list<u8> usages = {};     // of namespace usage
  text expert = {};         // class of the device expert that serves the channel
  u8 couplings = 1;         // bit 0 DC, bit 1 AC, bit 2 ground
  u32 hardware = 0;         // number of the positive terminal
  u32 paired = kNone;       // of the negative one

  bool supports(u32 usage) const;
};

struct tDigitalCaps : tChannelCaps {
  bool port = false;
  u32 values[2] = {};
  text alias = {};
  list<const tDigitalCaps*> expansion = {};
};

struct tPin {
  i32 terminal = 0;
  u32 pin = 0;
};

struct tPinName {  // printed on an accessory
  u32 pin = 0;
  text name = {};
};

struct tConnectorCaps {
  list<tChannelCaps> inputs = {}, internals = {}, outputs = {}, counters = {};
  list<tDigitalCaps> digital = {};
  list<text> accessories = {};  // module family names of the accepted accessories; empty: takes none
  list<tPin> pins = {};         // sorted by terminal
  text wiringExpert = "nOSTRAX100::tAccWiringSubExpert";

  // Names compare without letter case; null without an error when there is none.
  const tChannelCaps* findAIPhysicalChannel(wtext name) const;  // connector inputs, then internal ones
  const tChannelCaps* findOutputPhysicalChannel(wtext name) const;

  // Between the values of the host and the indices of the records. Unknown: codeNotInTable, and 0, 5 or 52.
  static i32 getTerminalConfiguration(u32 index, Status& status);
  static u32 getTerminalConfigurationIndex(i32 configuration, Status& status);
  static u32 getAIMeasurementTypeIndex(i32 measurementType, Status& status);
  static u32 getUsageType(u32 usage, Status& status);  // kind of channel and measurement type in one number
};
}  // namespace nOSTRALP100
