#pragma once
// What the classes on the device side of a task or a session are for. One class serves all names; a name's role tells
// what its messages mean.
#include "platform/types.h"

namespace modules {
enum class eRole : u8 {
  record,  // only keeps its settings record
  timing,
  singlePoint,
  channels,
  shunt,
  faults,
  calEngine,
  dac,
  amplifier,
  eeprom,
  temperature,
  source,
  counter,
  accessory,
  led,
  configuration,
  switches,
  teds,
  remote,
  transfer  // samples of a stream, and nothing else
};
enum class eStream : u8 { none, input, output };  // the side from which the task library reaches it
struct tClassRow {
  std::string_view name;  // without "nOSTRA100::"
  eRole role = eRole::record;
  eStream stream = eStream::none;
  u8 divisorWord = 0;  // which word of the record divides the timebase for the sample clock, from 1; 0: none
};
}  // namespace modules
