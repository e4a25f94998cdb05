// Loads the component the way its host does and walks through what it does, one function and one printed line a step.
#include <chrono>
#include <cmath>
#include <filesystem>
#include <numbers>

#include "host/generator.h"
#include "host/modelLife.h"
#include "host/sensors.h"
#include "host/synchronized.h"
#include "host/task.h"
#include "host/text.h"
#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/os/library.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/exchange.h"
#include "platform/qxmxdfu/identifiers.h"
#include "platform/qxpalu/log.h"
#include "platform/qxtolk3ru/mappedIO.h"

namespace {
std::unique_ptr<os::tComponent> component;
std::shared_ptr<modules::tModule> module, inputModule;
constexpr modules::tSignal sine{.dc = 0.5, .amplitude = 2, .frequency = 50, .phase = 1};
constexpr char kClass[] = "nQXMRTB100::tSetExclusiveIdentifier";  // one of the component's

// A step answers what it found. It fails by the status or by an exception.
std::string load(Status&) {
  const auto programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  const auto begun = std::chrono::steady_clock::now();
  component = std::make_unique<os::tComponent>(programs.parent_path() / "lib/libdedoza.so");
  const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - begun;
  if (!component->isLoaded()) throw std::runtime_error(component->getError());
  return text("%.1f ms", taken.count());
}

std::string createObject(Status& status) {
  createAs<nQXMRL100::iResourceIdentifier>(kClass, status);
  return kClass;
}

std::string plugIn(Status&) {
  module = std::make_shared<modules::tModule>("PXIe-R838", u"Dev1");
  module->isSimulated = true;  // has nominal constants, which nobody need read
  modules::plugIn(module);
  return std::string(module->model.name) + " as Dev1";
}

std::string askProductID(Status& status) {
  nQXMRL120::tDriverProxy proxy(module->getGUID(), status);
  const auto [productID] = send<u32>(proxy, kDriverCmdGetProductID, status);
  if (!status.isFatal() && productID != module->model.productID) throw std::runtime_error("another module answers");
  return text("0x%08X", productID);
}

std::string generate(Status& status) {
  tHostTask task(u"Dev1/ao0", value::analogOutput, status);
  task.setChannel(attribute::outputMinimum, -10.0, status);
  task.setChannel(attribute::outputMaximum, 10.0, status);
  task.write({2.5}, status);
  const auto window = nQXTOLK3R100::getChipWindow(module->getGUID(), nQXTOLK3R100::kOutputWindow, status);
  const u32 code = window ? window->read32(0, status) : 0;
  if (!status.isFatal() && code != 4905) throw std::runtime_error(text("code %u", code));
  return text("ao0 gives %.4f V", module->bench.level(u"ao0"));
}

std::string playWaveform(Status& status) {
  constexpr u32 samples = 100, rate = 10000;
  std::vector<f64> ramp(samples);
  for (u32 i = 0; i < samples; ++i) ramp[i] = 0.05 * (i + 1);
  {
    tHostTask task(u"Dev1/ao0", value::analogOutput, status);
    task.setChannel(attribute::outputMinimum, -10.0, status);
    task.setChannel(attribute::outputMaximum, 10.0, status);
    task.setSampleClock(value::finite, rate, samples, status);
    task.write(ramp, status);
    if (!status.isFatal()) nQXMSAI100::MAPIWaitUntilDone(*task.operator->(), 1, status);
  }
  const f64 level = module->bench.level(u"ao0");  // the last one stays when the task is gone
  if (!status.isFatal() && std::abs(level - ramp.back()) > 0.0005) throw std::runtime_error(text("%f V", level));
  u32 divisor = 0;
  for (const modules::tTraffic& one : module->traffic) {
    if (one.receiver != "nOSTRA100::tOutputTimingControllerSupervisor" || one.number != 0) continue;
    divisor = nQXORB100::tArrayObjectReader(one.input).readU32(status.code);  // opens the record
  }
  if (!status.isFatal() && divisor != 100'000'000 / rate) throw std::runtime_error(text("divisor %u", divisor));
  return text("%u samples at %u S/s, ends at %.4f V", samples, rate, level);
}

std::string plugInInput(Status&) {
  inputModule = std::make_shared<modules::tModule>("PXIe-R812", u"Dev2");
  inputModule->isSimulated = true;
  inputModule->bench.terminals[u"ai0"] = sine;
  modules::plugIn(inputModule);
  return std::string(inputModule->model.name) + " as Dev2, with a sine on ai0";
}

// The samples must follow the sine to the converter's resolution.
std::string measure(i32 mode, u32 samples, u32 reads, Status& status) {
  constexpr f64 rate = 10000, resolution = 20.0 / 65534;
  tHostTask task(u"Dev2/ai0", value::analogInput, status);
  task.setChannel(attribute::inputMinimum, -10.0, status);
  task.setChannel(attribute::inputMaximum, 10.0, status);
  if (mode) task.setSampleClock(mode, rate, samples, status);
  f64 lowest = 10, highest = -10;
  for (u32 read = 0, at = 0; read < reads && !status.isFatal(); ++read) {
    for (const f64 volts : task.read(samples, status)) {
      const f64 angle = 2 * std::numbers::pi * sine.frequency * at++ / rate + sine.phase;
      if (std::abs(volts - sine.dc - sine.amplitude * std::sin(angle)) > resolution) {
        throw std::runtime_error(text("sample %u reads %f V", at - 1, volts));
      }
      lowest = std::min(lowest, volts);
      highest = std::max(highest, volts);
    }
  }
  if (samples == 1) return text("%.4f V", lowest);
  return text("%u samples from %.4f to %.4f V", samples * reads, lowest, highest);
}
std::string measureOnDemand(Status& status) { return measure(0, 1, 1, status); }
std::string measureFinite(Status& status) { return measure(value::finite, 1000, 1, status); }
std::string measureContinuously(Status& status) { return measure(value::continuous, 1000, 5, status); }

std::string useModels(Status& status) {
  std::puts("       Every model, first with an error and then calibrated:");
  for (const tModelUse& use : kModelUses) {
    std::printf("       %s ", std::string(use.model).c_str());
    std::puts(useModel(use, status).c_str());
    if (status.isFatal()) return "";
  }
  return text("%zu models", kModelUses.size());
}

std::string unload(Status&) {
  for (auto* plugged : {&module, &inputModule}) {
    modules::unplug((*plugged)->getGUID());
    plugged->reset();
  }
  component.reset();
  i32 code = 0;
  if (!Class::forName(kClass, code).isEmpty()) throw std::runtime_error("its classes are still there");
  return "its classes are gone";
}

constexpr struct {
  const char* name;
  std::string (*run)(Status&);
} kSteps[] = {
    {"load the component", load},  // the first step that fails ends the walk
    {"create an object by its class name", createObject},
    {"plug in an output module", plugIn},
    {"ask for its product id", askProductID},
    {"put out 2.5 V", generate},
    {"play a waveform", playWaveform},
    {"play a tone on a PXIe-R571", playTone},
    {"plug in an input module", plugInInput},
    {"read once", measureOnDemand},
    {"read at 10 kS/s", measureFinite},
    {"read continuously", measureContinuously},
    {"read a sine on two modules at once", readTogether},
    {"read an accelerometer", readAccelerometer},
    {"read a thermocouple", readThermocouple},
    {"read a bridge", readBridge},
    {"read the position of an LVDT", readPosition},
    {"use and calibrate every model", useModels},
    {"unload the component", unload},
    {"load it again", load},
    {"create another object", createObject},
};
}  // namespace

int main() {
  setLogSink([](std::string_view, i32 severity, std::string_view line) {
    if (severity > 10) return;  // no error
    line = line.substr(0, line.find_last_not_of('\n') + 1);
    std::printf("       log: %.*s\n", static_cast<int>(line.size()), line.data());
  });
  for (const auto& step : kSteps) {
    Status status;
    std::string found;
    try {
      found = step.run(status);
      if (status.isFatal()) {
        found.resize(1000);
        status.toString(found.data(), static_cast<u32>(found.size()));
      }
    } catch (const std::exception& error) {
      found = error.what();
      status.mergeCode(code::internalInconsistency);
    }
    std::printf("%-6s %s: %s\n", status.isFatal() ? "FAILED" : "ok", step.name, found.c_str());
    if (status.isFatal()) return 1;
  }
}
