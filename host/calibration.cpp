/*
 * Shows that a module with a built-in error reads correctly after calibrating itself. One step
 * plugs the module in and proves that its reading of 3 V is off; the next calibrates, measures
 * again and removes the module. They share the module and its host, so calibrateItself needs a
 * module that was added before and leaves none behind. A reading that contradicts the
 * demonstration throws.
 */
#include "host/calibration.h"

#include <cmath>

#include "host/task.h"
#include "host/text.h"
#include "platform/module/module.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/calibration.h"
#include "platform/qxmxdfu/deviceEntry.h"

namespace {
// The range from -10 V to 10 V in 65534 steps, about 0.0003 V each.
constexpr f64 applied = 3, resolution = 20.0 / 65534;  // volts
std::shared_ptr<modules::tModule> module;
std::unique_ptr<nQXMRL120::tDeviceHost> host;

// The limits of 10 V agree with the 10 in the key under which addInaccurate stores the error. No
// sample gives 0, which is far from the applied 3 V.
f64 measure(Status& status) {
  tHostTask task(module->getName() + u"/ai0", value::analogInput, status);
  task.setChannel(attribute::inputMinimum, -10.0, status);
  task.setChannel(attribute::inputMaximum, 10.0, status);
  const std::vector<f64> volts = task.read(1, status);
  return volts.empty() ? 0 : volts[0];
}

// Sleeping only moves the microseconds forward and returns at once. The clock is in force from its
// construction to its destruction, and the time of day stands still meanwhile.
class tHurriedClock : public iClock {  // a simulated module has settled at once
 public:
  tHurriedClock() { setClock(this); }
  ~tHurriedClock() override { setClock(nullptr); }
  tPALTime getTime() override { return begun; }
  u64 getMicroseconds() override { return now; }
  void sleep(u64 microseconds) override { now += microseconds; }

 private:
  const tPALTime begun = tPALSysInfo::getTime();
  // Atomic, so that several threads may sleep and read at once.
  std::atomic<u64> now = 0;
};

std::string addInaccurate(std::string_view model, const Wide& name, const modules::tBench::tError& error,
                          Status& status) {
  module = std::make_shared<modules::tModule>(model, name);
  module->bench.terminals[u"ai0"] = {.dc = applied};
  module->bench.errors[{u"ai0", 10}] = error;
  modules::plugIn(module);
  host = std::make_unique<nQXMRL120::tDeviceHost>(module->getGUID(), status);
  const f64 volts = measure(status);
  // Ten steps are about 0.003 V. A smaller deviation would leave nothing for the calibration to
  // show.
  if (!status.isFatal() && std::abs(volts - applied) < 10 * resolution) throw std::runtime_error("it has no error");
  return text("%s reads %.4f V instead of %.4f V", std::string(model).c_str(), volts, applied);
}
}  // namespace

std::string addInaccurateModule(Status& status) {
  return addInaccurate("PXIe-R812", u"Dev4", {.gain = 0.02, .offset = -0.1}, status);
}

std::string calibrateItself(Status& status) {
  auto* broker = interfaceOf<nQXCAL100::iCalibrationManagerBroker>(*host->getClient(), status);
  auto* manager = broker ? broker->getCalibrationManager(status) : nullptr;
  if (!manager) throw std::runtime_error("no calibration manager");
  // Must be in place before the calibration starts, or its waits would take real time.
  const tHurriedClock clock;
  manager->selfCalibrate(status);
  const f64 temperature = manager->getCalibrationTemperature(0, status), volts = measure(status);
  broker->releaseCalibrationManager(status);
  // Allows two steps, about 0.0006 V: 3.0005 V passes and 3.001 V throws.
  if (!status.isFatal() && std::abs(volts - applied) > 2 * resolution) throw std::runtime_error(text("%f V", volts));

  // The host goes before the module that it serves, and the module is released last because
  // unplugging needs its identifier.
  host->remove(status);
  host.reset();
  modules::unplug(module->getGUID());
  module.reset();
  return text("reads %.4f V now, calibrated at %.1f degrees", volts, temperature);
}

std::string calibrateVibrationModule(Status& status) {
  const std::string before = addInaccurate("PXIe-R573", u"Dev10", {.gain = 0.004, .offset = -0.005}, status);
  // After an error there is nothing to calibrate, so the text of the first part is returned alone.
  return status.isFatal() ? before : before + ", " + calibrateItself(status);
}
