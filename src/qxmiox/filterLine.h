#pragma once
// The digital filter of one trigger or clock terminal: five attributes with consecutive ids and both ends of the line.
#include "platform/qxtolk3ru/chip.h"

namespace nOSTRAX100 {
struct tFilterLine {
  nQXMEL200::tAttribute<u32> enable;
  nQXMEL200::tAttribute<f64> value1;
  nQXMEL200::tAttribute<Name> value2;
  nQXMEL200::tAttribute<f64> value3;
  nQXMEL200::tAttribute<u32> syncEnable;
  Guid sourceDevice, destinationDevice;
  u32 sourceTerminal = 0xFFFFFFFF, destinationTerminal = 0xFFFFFFFF;  // none

  explicit tFilterLine(i32 first)
      : enable(first), value1(first + 1), value2(first + 2), value3(first + 3), syncEnable(first + 4) {}

  nQXTOLK3X100::tTriggerFilterLineSpecification specify(const nQXMEL200::iAttribute* source, u32 line) const {
    return {source,         &enable,           &syncEnable,         &value1, &value2, &value3, nullptr, sourceDevice,
            sourceTerminal, destinationDevice, destinationTerminal, line};
  }
};
}  // namespace nOSTRAX100
