#include "host/calibration.h"

#include <cmath>

#include "host/task.h"
#include "host/text.h"
#include "platform/module/module.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/calibration.h"
#include "platform/qxmxdfu/deviceEntry.h"

namespace {
constexpr f64 applied = 3, resolution = 20.0 / 65534;  // volts
std::shared_ptr<modules::tModule> module;
std::unique_ptr<nQXMRL120::tDeviceHost> host;

f64 measure(Status& status) {
  tHostTask task(u"Dev4/ai0", value::analogInput, status);
  task.setChannel(attribute::inputMinimum, -10.0, status);
  task.setChannel(attribute::inputMaximum, 10.0, status);
  const std::vector<f64> volts = task.read(1, status);
  return volts.empty() ? 0 : volts[0];
}
}  // namespace

std::string addInaccurateModule(Status& status) {
  module = std::make_shared<modules::tModule>("PXIe-R812", u"Dev4");
  module->bench.terminals[u"ai0"] = {.dc = applied};
  module->bench.errors[{u"ai0", 10}] = {.gain = 0.02, .offset = -0.1};
  modules::plugIn(module);
  host = std::make_unique<nQXMRL120::tDeviceHost>(module->getGUID(), status);
  const f64 volts = measure(status);
  if (!status.isFatal() && std::abs(volts - applied) < 10 * resolution) throw std::runtime_error("it has no error");
  return text("PXIe-R812 as Dev4 reads %.4f V instead of %.4f V", volts, applied);
}

std::string calibrateItself(Status& status) {
  auto* broker = interfaceOf<nQXCAL100::iCalibrationManagerBroker>(*host->getClient(), status);
  auto* manager = broker ? broker->getCalibrationManager(status) : nullptr;
  if (!manager) throw std::runtime_error("no calibration manager");
  manager->selfCalibrate(status);
  const f64 temperature = manager->getCalibrationTemperature(0, status), volts = measure(status);
  broker->releaseCalibrationManager(status);
  if (!status.isFatal() && std::abs(volts - applied) > 2 * resolution) throw std::runtime_error(text("%f V", volts));

  host->remove(status);
  host.reset();
  modules::unplug(module->getGUID());
  module.reset();
  return text("reads %.4f V now, calibrated at %.1f degrees", volts, temperature);
}
