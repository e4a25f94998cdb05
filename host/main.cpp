// Loads the component the way its host does and walks through what it does, one printed line a step.
#include <chrono>
#include <filesystem>

#include "host/explain.h"
#include "host/modelLife.h"
#include "host/steps.h"
#include "host/text.h"
#include "platform/os/library.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/identifiers.h"
#include "platform/qxpalu/log.h"

namespace {
// Shared by the steps: load() fills it and unload() empties it, so that it can be loaded a second
// time in the same process.
std::unique_ptr<os::tComponent> component;
constexpr char kClass[] = "nQXMRTB100::tSetExclusiveIdentifier";  // one of the component's

// Finds the library from the place of the running program, not from the working directory: a
// program in /a/bin loads /a/lib/libdedoza.so. The time covers only the making of tComponent, not
// the search for the path.
std::string load(Status&) {
  const auto programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  const auto begun = std::chrono::steady_clock::now();
  component = std::make_unique<os::tComponent>(programs.parent_path() / "lib/libdedoza.so");
  const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - begun;
  require(component->isLoaded(), component->getError());
  return text("%.1f ms", taken.count());
}

std::string createObject(Status& status) {
  createAs<nQXMRL100::iResourceIdentifier>(kClass, status);
  return kClass;
}

// Prints a line for each model itself, before main() prints the line of the step. The name goes
// out before the model is used, so if that throws, the output still tells which model it was.
std::string useModels(Status& status) {
  std::puts("       Every model, first with an error and then calibrated:");
  for (const tModelUse& use : kModelUses) {
    std::printf("       %s ", std::string(use.model).c_str());
    std::puts(useModel(use, status).c_str());
    if (status.isFatal()) return "";
  }
  return text("%zu models", kModelUses.size());
}

// Lets go of the component first and then asks for one of its classes by name. An empty answer is
// the proof that unloading has taken its registrations along.
std::string unload(Status&) {
  component.reset();
  i32 code = 0;
  require(Class::forName(kClass, code).isEmpty(), "its classes are still there");
  return "its classes are gone";
}

// The order matters: nothing works before the first load, and the steps after the unloading show
// that the component can come back and make objects again.
constexpr struct {
  const char* name;
  std::string (*run)(Status&);
} kSteps[] = {
    {"load the component", load},  // the first step that fails ends the walk
    {"create an object by its class name", createObject},
    {"put out 2.5 V", putOutVoltage},
    {"play a ramp", playRamp},
    {"play a tone", playTone},
    {"hear an output", hearOutput},
    {"read a sine once", readOnce},
    {"read it at 10 kS/s", readThousand},
    {"read it continuously", readContinuously},
    {"read it on two modules at once", readTogether},
    {"read mains voltage", readMains},
    {"read an accelerometer", readAccelerometer},
    {"read a thermocouple", readThermocouple},
    {"read two of them with a terminal block", readThermocouples},
    {"read a bridge", readBridge},
    {"read four strain gauges", readStrainGauges},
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
    // Cuts the line breaks at the end. If the line has nothing else, find_last_not_of() gives
    // npos, and npos + 1 is 0, which leaves an empty line.
    line = line.substr(0, line.find_last_not_of('\n') + 1);
    // A string_view need not end with a zero, so the length is passed along.
    std::printf("       log: %.*s\n", static_cast<int>(line.size()), line.data());
  });
  for (const auto& step : kSteps) {
    // New for each step, so that no step starts with what an earlier one left behind.
    Status status;
    std::string found;
    bool isRight = true;
    try {
      found = step.run(status);
    } catch (const std::exception& error) {
      found = error.what();
      isRight = false;
    }
    // Looked at after the exception, because a failed call often leads to a failed check later on.
    // The status then tells the cause, and its explanation replaces the text of the exception.
    if (status.isFatal()) {  // and explains what went wrong after it
      found = explain(status);
      isRight = false;
    }
    std::printf("%-6s %s: %s\n", isRight ? "ok" : "FAILED", step.name, found.c_str());
    if (!isRight) return 1;
  }
}
