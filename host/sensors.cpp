// Sensors, from the signal at the terminal to the unit of what they measure.
#include <cmath>
#include <numbers>

#include "host/module.h"
#include "host/steps.h"
#include "host/task.h"
#include "host/text.h"

std::string readAccelerometer(Status& status) {
  constexpr f64 rate = 51200, perGravity = 0.1;                                         // samples a second, volts
  constexpr modules::tSignal vibration{.dc = 10, .amplitude = 0.25, .frequency = 160};  // on the sensor's supply
  const tHostModule module("PXIe-R572", status);
  module->bench.terminals[u"ai0"] = vibration;
  tHostTask task(u"Dev1/ai0", value::analogInput, status);
  task.setChannel(attribute::inputMeasurementType, value::accelerometer, status);
  task.setChannel(attribute::excitationValue, 0.004, status);  // amperes
  task.setChannel(attribute::coupling, value::ac, status);
  task.setSampleClock(value::finite, rate, 640, status);
  const std::vector<f64> volts = task.read(640, status);
  if (status.isFatal()) return "";
  const f64 peak = std::ranges::max(volts);
  require(std::abs(peak - vibration.amplitude) < 1e-5, text("%f V", peak));
  return text("vibrates with %.2f g", peak / perGravity);
}

std::string readThermocouple(Status& status) {
  constexpr f64 hot = 0.00738, perDegree = 41e-6;                  // type K: volts
  constexpr f64 ohms = 12000, atRoom = 10000, sensitivity = 3450;  // thermistor where the wires end: kelvins
  constexpr f64 supply = 2.048, series = 40000, room = 298.15;
  const tHostModule module("PXIe-R869", status);
  module->bench.terminals = {{u"ai0", {.dc = hot}}, {u"_cjtemp0", {.dc = ohms}}};
  tHostTask task(u"Dev1/ai0,Dev1/_cjtemp0", value::analogInput, status);
  const std::vector<f64> volts = task.read(1, status);
  if (status.isFatal()) return "";
  const f64 measured = series * volts[1] / (supply - volts[1]);
  require(std::abs(volts[0] - hot) < 1e-7 && std::abs(measured - ohms) < 0.1,
          text("%f V with a cold junction of %f ohms", volts[0], measured));
  const f64 cold = 1 / (1 / room + std::log(measured / atRoom) / sensitivity) - 273.15;
  return text("%.1f degrees Celsius, with the cold junction at %.1f", cold + volts[0] / perDegree, cold);
}

std::string readBridge(Status& status) {
  constexpr f64 strain = 0.0021, resolution = 0.2 / 0x1p24;  // volts a volt of excitation
  const tHostModule module("PXIe-R845", status);
  module->bench.terminals[u"ai0"].dc = strain;
  tHostTask task(u"Dev1/ai0", value::analogInput, status, value::bridge);
  task.setChannel(attribute::bridgeConfiguration, value::fullBridge, status);
  task.setChannel(attribute::excitationValue, 5.0, status);
  task.setSampleClock(value::finite, 1000, 100, status);
  const std::vector<f64> ratios = task.read(100, status);
  if (status.isFatal()) return "";
  require(std::abs(ratios.back() - strain) < resolution, text("%f V/V", ratios.back()));
  return text("%.4f mV/V at 5 V", 1000 * ratios.back());
}

std::string readPosition(Status& status) {
  constexpr f64 ratio = 0.3, perMillimetre = 0.05;  // of the excitation
  const tHostModule module("PXIe-R857", status);
  module->bench.terminals[u"ai0"].dc = ratio;
  tHostTask task(u"Dev1/ai0", value::analogInput, status, value::lvdt);
  task.setChannel(attribute::excitationValue, 3.0, status);
  task.setChannel(attribute::excitationFrequency, 5000.0, status);
  task.setSampleClock(value::finite, 1000, 100, status);
  const std::vector<f64> ratios = task.read(100, status);
  if (status.isFatal()) return "";
  require(std::abs(ratios.back() - ratio) < 1e-7, text("%f V/V", ratios.back()));
  return text("%.1f mm from the middle", ratios.back() / perMillimetre);
}
