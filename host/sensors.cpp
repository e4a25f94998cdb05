// Sensors, from the signal at the terminal to the unit of what they measure.
#include <cmath>
#include <numbers>
#include <numeric>

#include "host/coldJunction.h"
#include "host/module.h"
#include "host/steps.h"
#include "host/task.h"
#include "host/text.h"
#include "platform/module/terminals.h"

std::string readMains(Status& status) {
  constexpr f64 mains = 230;                                                         // volts RMS
  const tHostModule module("PXIe-R826", status, u"Dev1", accessory::tbR826For600V);  // alone it takes 10 V
  module->bench.terminals[u"ai0"] = {.amplitude = mains * std::numbers::sqrt2, .frequency = 50};
  tHostTask task(u"Dev1/ai0", value::analogInput, status);
  task.set(attribute::inputMinimum, -400, status);
  task.set(attribute::inputMaximum, 400, status);
  task.setSampleClock(value::finite, 10000, 1000, status);  // five periods
  const std::vector<f64> volts = task.read(1000, status);
  if (status.isFatal()) return "";
  const f64 squares = std::inner_product(volts.begin(), volts.end(), volts.begin(), 0.0);
  const f64 found = std::sqrt(squares / static_cast<f64>(volts.size()));
  require(std::abs(found - mains) < 0.01, text("%f V", found));
  return text("%.1f V with peaks of %.1f V", found, std::ranges::max(volts));
}

std::string readAccelerometer(Status& status) {
  constexpr f64 rate = 51200, perGravity = 0.1;                                         // samples a second, volts
  constexpr modules::tSignal vibration{.dc = 10, .amplitude = 0.25, .frequency = 160};  // on the sensor's supply
  const tHostModule module("PXIe-R572", status);
  module->bench.terminals[u"ai0"] = vibration;
  tHostTask task(u"Dev1/ai0", value::analogInput, status, value::accelerometer);
  task.set(attribute::excitationValue, 0.004, status);  // amperes
  task.set(attribute::coupling, value::ac, status);
  task.setSampleClock(value::finite, rate, 640, status);
  const std::vector<f64> volts = task.read(640, status);
  if (status.isFatal()) return "";
  const f64 peak = std::ranges::max(volts);
  require(std::abs(peak - vibration.amplitude) < 1e-5, text("%f V", peak));
  return text("vibrates with %.2f g", peak / perGravity);
}

std::string readThermocouple(Status& status) {
  constexpr f64 hot = 0.00738, perDegree = 41e-6;  // type K: volts
  const tHostModule module("PXIe-R869", status);
  module->temperature = 20.4;
  module->bench.terminals[u"ai0"].dc = hot;
  tHostTask task(u"Dev1/ai0,Dev1/_cjtemp0", value::analogInput, status);
  const std::vector<f64> volts = task.read(1, status);
  if (status.isFatal()) return "";
  const f64 cold = coldJunctionOfR869(volts[1]);
  require(std::abs(volts[0] - hot) < 1e-7 && std::abs(cold - 20.4) < 0.001,
          text("%f V with a cold junction of %f", volts[0], cold));
  return text("%.1f degrees Celsius, with the cold junction at %.1f", cold + volts[0] / perDegree, cold);
}

std::string readThermocouples(Status& status) {
  constexpr f64 hot = 0.00738, perDegree = 41e-6, perCode = 1 / 16.0;  // type K: volts; the cold junction in degrees
  const tHostModule module("PXIe-R814", status, u"Dev1", accessory::tbR814);  // the cold junction is in the block
  module->temperature = 22.5;
  for (const char16_t* input : {u"ai0", u"ai1"}) module->bench.terminals[input].dc = hot;
  tHostTask task(u"Dev1/ai0:1", value::analogInput, status, value::thermocouple);
  task.add(u"Dev1/_cjtemp", value::builtInThermometer, status);
  const std::vector<f64> found = task.read(1, status);
  if (status.isFatal()) return "";
  const f64 cold = found[2] * perCode;
  require(std::abs(found[1] - hot) < 1e-6 && cold == 22.5, text("%f V with a cold junction of %f", found[1], cold));
  return text("%.1f and %.1f degrees Celsius", cold + found[0] / perDegree, cold + found[1] / perDegree);
}

std::string readBridge(Status& status) {
  constexpr f64 strain = 0.0021, resolution = 0.2 / 0x1p24;  // volts a volt of excitation
  const tHostModule module("PXIe-R845", status);
  module->bench.terminals[u"ai0"].dc = strain;
  tHostTask task(u"Dev1/ai0", value::analogInput, status, value::bridge);
  task.set(attribute::bridgeConfiguration, value::fullBridge, status);
  task.set(attribute::excitationValue, 5, status);
  task.setSampleClock(value::finite, 1000, 100, status);
  const std::vector<f64> ratios = task.read(100, status);
  if (status.isFatal()) return "";
  require(std::abs(ratios.back() - strain) < resolution, text("%f V/V", ratios.back()));
  return text("%.4f mV/V at 5 V", 1000 * ratios.back());
}

std::string readStrainGauges(Status& status) {
  constexpr f64 ohms = 350, excitation = 2.5, gaugeFactor = 2;                 // volts
  const tHostModule module("PXIe-R853", status, u"Dev1", accessory::tbR853B);  // completes bridges of 350 ohms
  for (u32 i = 0; i < 4; ++i) {
    const f64 change = gaugeFactor * 1e-4 * (i + 1);  // of the resistance
    module->bench.terminals[modules::inputName(i)].dc = -excitation * change / (4 + 2 * change);
  }
  tHostTask task(u"Dev1/ai0:3", value::analogInput, status, value::strainGauge);
  task.set(attribute::bridgeConfiguration, value::quarterBridge, status);
  task.set(attribute::bridgeNominalResistance, ohms, status);
  task.set(attribute::excitationValue, excitation, status);
  std::string strains;
  for (const f64 ratio : task.read(1, status))  // volts a volt
    strains += text(" %.0f", -4e6 * ratio / (gaugeFactor * (1 + 2 * ratio)));
  require(strains == " 100 200 300 400" || status.isFatal(), "strains of" + strains);
  return "strains of" + strains + " millionths";
}

std::string readPosition(Status& status) {
  constexpr f64 ratio = 0.3, perMillimetre = 0.05;  // of the excitation
  const tHostModule module("PXIe-R857", status);
  module->bench.terminals[u"ai0"].dc = ratio;
  tHostTask task(u"Dev1/ai0", value::analogInput, status, value::lvdt);
  task.set(attribute::excitationValue, 3, status);
  task.set(attribute::excitationFrequency, 5000, status);
  task.setSampleClock(value::finite, 1000, 100, status);
  const std::vector<f64> ratios = task.read(100, status);
  if (status.isFatal()) return "";
  require(std::abs(ratios.back() - ratio) < 1e-7, text("%f V/V", ratios.back()));
  return text("%.1f mm from the middle", ratios.back() / perMillimetre);
}
