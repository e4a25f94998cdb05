#pragma once
// The temperature where the wires of thermocouples end. It is measured like an input, in the same task:
//   task.add(u"Dev1/_cjtemp0", value::voltage, status);            PXIe-R869: volts, see below
//   task.add(u"Dev1/_cjtemp", value::builtInThermometer, status);  PXIe-R814, R815: sixteenths of a degree Celsius
// The latter is in the terminal block, a TB-R814. An R869 has _cjtemp0 to _cjtemp7, and the memory of a terminal block
// tells the driver which of them each input needs (coldJunctionChannel); with the simulated ones it is always _cjtemp0.
#include <cmath>

#include "platform/types.h"

inline f64 coldJunctionOfR869(f64 volts) {  // -> degrees Celsius
  constexpr f64 supply = 2.048, series = 40000, atRoom = 10000, room = 298.15, sensitivity = 3450;  // ohms, kelvins
  const f64 thermistor = series * volts / (supply - volts);
  return 1 / (1 / room + std::log(thermistor / atRoom) / sensitivity) - 273.15;
}
