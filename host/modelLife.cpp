/*
 * Takes one simulated module through everything a user may do with it and compares each result
 * with its entry in kModelUses. useModel() sets the order: the module is updated by a first
 * driver, and then a second one stays while the module is identified, used, calibrated and given
 * its accessory. The steps share the module, the status and the last value shown. A wrong result
 * ends the life through require(), while errors of the component gather in the status, which the
 * caller has to look at.
 */
#include "host/modelLife.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

#include "host/task.h"
#include "host/text.h"
#include "platform/module/accessories.h"
#include "platform/module/terminals.h"
#include "platform/qxmxdfu/exchange.h"
#include "platform/qxvdxfu/task/physicalChannels.h"
#include "platform/zcs/store.h"

namespace {
constexpr u32 kOldVersion = 0x00090000, kVersionAddress = 0x1A;

bool isAnyOf(i32 type, std::span<const i32> types) { return std::ranges::find(types, type) != types.end(); }

// Holds one plugged module and the steps of its life. reads() and plays() do the measuring for
// both useChannels() and calibrate(), and leave in `shown` the value that calibrate() reports.
// Both also return true when the status has become fatal, so their answer counts only together
// with the status.
class tLife {
 public:
  tLife(const tModelUse& use, Status& status) : use(use), module(use.model), status(status) {
    // Must happen before the first driver comes, or there would be no old version to replace. The
    // address, 26, is no multiple of four, so the number is copied as bytes.
    std::memcpy(&module->memory.bytes[kVersionAddress], &kOldVersion, sizeof kOldVersion);
  }

  void update() {
    nQXMRL120::tDeviceHost(module->getGUID(), status).remove(status);  // waits for the update that has begun
    const bool isUpdatable = module->model.interfaceNumber != 0;
    // A model with interface number 0 is let through without a look at its version.
    require(!isUpdatable || module->memory.get<u32>(kVersionAddress) == modules::kInstalledVersion,
            "it is not updated");
  }
  void identify() {
    nQXMRL120::tDriverProxy proxy(module->getGUID(), status);
    require(send<u32>(proxy, kDriverCmdGetProductID, status) == std::tuple(module->model.productID),
            "it is another one");
    // Compares one by one and in order, so the lists in host/models.cpp must have the order in
    // which the component names the types. A model without inputs has an empty list, and
    // getTypes() gives one too if there is no such channel.
    require(std::ranges::equal(getTypes(u"ai0"), use.inputs.types), "its inputs are for something else");
    require(std::ranges::equal(getTypes(u"ao0"), use.outputs), "its outputs are for something else");
  }
  void useChannels() {
    for (const i32 type : use.inputs.types) require(reads(type), "it reads something else");
    for (const i32 type : use.outputs) require(plays(type), "it puts out something else");
  }
  // Makes the module wrong in one range, sees that the error shows, has it calibrated and sees
  // that it is gone. Only the first type of the inputs and of the outputs is tried. The usual gain
  // error of 0.004 is four times what isNear() lets pass.
  std::string calibrate(nQXMRL120::iDriverClient* client) {  // tells what it changes
    for (u32 i = 0; i < module->model.inputs; ++i) module->bench.errors[{modules::inputName(i), use.range}] = use.error;
    for (u32 i = 0; i < module->model.outputs; ++i)
      module->bench.errors[{modules::numbered(u"ao", i), use.range}] = use.error;
    const auto isRight = [&] {
      return (use.inputs.types.empty() || reads(use.inputs.types[0])) && (use.outputs.empty() || plays(use.outputs[0]));
    };
    // This call does more than check: it leaves the wrong value in `shown`, which the next line
    // keeps for the summary. With a range of 0 there is no error to show, and isRight() isn't
    // called at all. A fatal status passes here and is dealt with below.
    require(use.range == 0 || !isRight() || status.isFatal(), "its error does not show");
    const f64 wrong = shown;
    if (status.isFatal()) return {};
    tCalibratingTool(*module, client, status).calibrate(use.calibrate);
    require(isRight(), "it is still wrong after the calibration");
    if (use.range == 0) return "is calibrated";
    return text("%s %.4f %s, after %s %.4f %s", use.inputs.types.empty() ? "puts out" : "reads", wrong, use.unit,
                use.calibrate ? "a calibration" : "its self-calibration", shown, use.unit);
  }
  // The accessory is noticed in the background, so this asks the store again every millisecond,
  // for ten seconds at most. It looks for an object below this module whose class has the product
  // number of the accessory.
  std::string connectAccessory() {  // -> its name
    module->setAccessory(modules::accessoryImage(use.accessory));
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (std::chrono::steady_clock::now() < end) {
      for (const auto& [id, object] : zcs::tStore::open().read()) {
        if (object.parent != module->getGUID()) continue;
        const auto type = zcs::tStore::open().find(object.classID);
        if (type && std::get<u32>(type->attributes.at(attribute::accessoryClassProductID)) == use.accessory)
          return narrow(type->name);
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    throw std::runtime_error("nobody sees its accessory");
  }
  Guid getGUID() const { return module->getGUID(); }

 private:
  // The component gives each type with the kind of channel in front, as a multiple of 100000. The
  // remainder is the type: 3 * 100000 + 10354 would give 10354.
  std::vector<i32> getTypes(const Wide& channel) {  // that the component names
    std::vector<i32> types;
    for (const auto& one : nQXMSAI100::getPhysicalChannels(module->getGUID(), status)) {
      if (one.name != channel) continue;
      constexpr u32 places = 100000;  // of the type, behind the kind of channel
      for (const u32 usage : one.usageTypes) types.push_back(static_cast<i32>(usage % places));
    }
    return types;
  }
  // `count` must be at least 1: it is unsigned, and 0 - 1 would become a huge channel number.
  Wide allOf(const char16_t* first, u32 count) const {  // "Dev1/ai0:7"
    return module->getName() + u"/" + modules::numbered(first, count - 1);
  }
  // Allows a thousandth of the expected value, so 0.004 V at 4 V. `expected` must be positive, as
  // nothing is near to 0 or to a negative value by this rule.
  static bool isNear(f64 found, f64 expected) { return std::abs(found - expected) < 0.001 * expected; }

  void excite(tHostTask& task) {
    task.set(attribute::excitationKind, value::voltage, status);
    task.set(attribute::excitationSource, value::internal, status);
    task.set(attribute::excitationValue, use.inputs.excitation, status);
    if (!isAnyOf(value::bridge, use.inputs.types)) return;
    task.set(attribute::bridgeConfiguration, value::fullBridge, status);
  }
  // Puts the same signal on all inputs, reads them in one task and compares each with the level.
  // On a wrong value it returns at once, so `shown` holds the first wrong one, otherwise that of
  // the last input.
  bool reads(i32 type) {
    constexpr i32 charges[] = {value::charge, value::otherCharge};
    constexpr i32 ratios[] = {
        value::lvdt, value::rvdt, value::voltageWithExcitation, value::bridge, value::strainGauge, 15899, 15902, 15905};
    const auto& [types, level, excitation, takesRatios] = use.inputs;
    const bool isRatio = isAnyOf(type, ratios) && excitation > 0;
    // For a ratio the terminals need the volts that the excitation would cause, unless they take
    // ratios themselves. With a level of 0.05 and 2.5 V of excitation they carry 0.125 V, and the
    // task still has to read 0.05.
    modules::tSignal signal{.dc = isRatio && !takesRatios ? level * excitation : level};
    tHostTask task(allOf(u"ai0:", module->model.inputs), value::analogInput, status, type);
    if (isRatio || type == 16106) excite(task);
    f64 expected = level;
    u32 count = 1;
    if (isAnyOf(type, charges)) {  // constant ones don't pass; the highest sample of a tone tells its size
      expected = 1e-8;             // coulombs
      count = 8;
      signal = {.amplitude = expected, .frequency = 1000};
      // 8000 samples a second for a tone of 1000 Hz: the eight samples span one period in steps of
      // 45 degrees, so one of them meets the peak.
      task.setSampleClock(value::finite, 1000 * count, count, status);
    }
    for (u32 i = 0; i < module->model.inputs; ++i) module->bench.terminals[modules::inputName(i)] = signal;
    const std::vector<f64> samples = task.read(count, status);
    // Each input has `count` samples in a row, so a step of `count` leads to the next input.
    for (auto input = samples.begin(); input != samples.end() && status.isNotFatal(); input += count) {
      shown = *std::max_element(input, input + count);
      if (!isNear(shown, expected)) return false;
    }
    return true;
  }
  bool plays(i32 type) {
    tHostTask task(allOf(u"ao0:", module->model.outputs), value::analogOutput, status, type);
    if (type == value::functionGenerator) {  // takes no samples, and the simulated terminals don't show its tone
      task.start(status);
      return true;
    }
    // The level is 3 V, or 0.006 A for a current, well within the limits.
    const f64 limit = type == value::current ? 0.02 : 10, level = 0.3 * limit;
    task.set(attribute::outputMinimum, -limit, status);
    task.set(attribute::outputMaximum, limit, status);
    task.write(std::vector(module->model.outputs, level), status);
    for (u32 i = 0; i < module->model.outputs && status.isNotFatal(); ++i) {
      const f64 found = module->bench.level(modules::numbered(u"ao", i));
      // Where a model has both, calibrate() reports what its inputs read, so the outputs leave
      // `shown` alone.
      if (use.inputs.types.empty()) shown = found;
      if (!isNear(found, level)) return false;
    }
    return true;
  }

  const tModelUse& use;
  const modules::tPlugged module;
  Status& status;
  f64 shown = 0;  // what an input has read; without inputs, what an output gives
};
}  // namespace

// The first driver has been removed by the end of update(), before `host` brings the next. `life`
// is declared first and so outlives `host`: the module leaves its slot only after its driver has
// gone.
std::string useModel(const tModelUse& use, Status& status) {
  tLife life(use, status);
  life.update();
  nQXMRL120::tDeviceHost host(life.getGUID(), status);
  life.identify();
  life.useChannels();
  std::string summary = life.calibrate(host.getClient());
  if (use.accessory) summary += "; finds its " + life.connectAccessory();
  host.remove(status);
  return summary;
}
