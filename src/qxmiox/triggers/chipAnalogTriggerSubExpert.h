#pragma once
// Which terminals feed the chip's comparator for analog triggers.
#include "platform/qxmru2u/routing.h"

namespace nOSTRAX100 {
struct iChipAnalogTriggerSubExpert : virtual Object {
  // The input of the comparator that a terminal feeds.
  virtual u32 selectSource(const Wide& terminal, nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                           Status&) = 0;
};
}  // namespace nOSTRAX100
