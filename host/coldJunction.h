#pragma once
// The temperature where the wires of thermocouples end. It is measured like an input:
//   PXIe-R814, R815  "_cjtemp", a value::builtInThermometer in sixteenths of a degree Celsius; needs a TB-R814
//   PXIe-R869        "_cjtemp0" to "_cjtemp7", in volts. With the simulated terminal blocks _cjtemp0 serves all inputs
#include <cmath>

#include "platform/types.h"

inline f64 coldJunctionOfR869(f64 volts) {  // -> degrees Celsius
  constexpr f64 supply = 2.048, series = 40000, atRoom = 10000, room = 298.15, sensitivity = 3450;  // ohms, kelvins
  const f64 thermistor = series * volts / (supply - volts);
  return 1 / (1 / room + std::log(thermistor / atRoom) / sensitivity) - 273.15;
}
