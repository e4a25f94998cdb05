// Sessions of every model that is calibrated from outside.
#include <thread>

#include "host/models.h"
#include "platform/qxmdbgu/create.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/system/fixture.h"

namespace {
struct tCalibratedModule {  // in its host
  explicit tCalibratedModule(const tModelUse& use) : module(use.model, u"Dev1", false) {
    module->bench.errors[{u"ai0", use.range}] = use.error;
  }
  f32 getTemperature() const {
    return module->memory.get<f32>(module->memory.area(value::externalCalibrationArea).address + 8);
  }
  std::span<const std::byte> getArea() const {
    const auto place = module->memory.area(value::externalCalibrationArea);
    return std::span(module->memory.bytes).subspan(place.address, place.size);
  }

  const tFastClock clock;
  const tPlugged module;
  Status status;
  const nQXMRL120::tDeviceHost host{module->getGUID(), status};
};

struct tUselessTool : tCalibratingTool {  // tells no numbers, whatever becomes of that
  using tCalibratingTool::tCalibratingTool;
  void run(tOperation operation, i32 step, tValues values) override {
    constexpr f64 none = std::numeric_limits<f64>::quiet_NaN();
    const bool isAdjustment = operation == &tCollector::adjustCalibrationStep;
    for (auto& [key, value] : values) {
      if (isAdjustment && std::holds_alternative<f64>(value)) value = none;
      if (auto* list = std::get_if<std::vector<f64>>(&value)) list->back() = none;
    }
    status.clear();
    tCalibratingTool::run(operation, step, values);
    EXPECT_TRUE(status.isFatal() || !isAdjustment) << step;
    status.clear();
    isAdjusted = true;  // else nothing would be stored
  }
};
struct tIdleTool : tCalibratingTool {  // stores what it has not touched
  using tCalibratingTool::tCalibratingTool;
  void run(tOperation, i32, tValues) override { isAdjusted = true; }
};
struct tCarelessTool : tUselessTool {  // corrects itself
  using tUselessTool::tUselessTool;
  void run(tOperation operation, i32 step, tValues values) override {
    if (operation == &tCollector::adjustCalibrationStep) tUselessTool::run(operation, step, values);
    tCalibratingTool::run(operation, step, values);
  }
};
class tUnluckyTool : public tCalibratingTool {  // each step breaks off once
 public:
  tUnluckyTool(modules::tModule& module, nQXMRL120::iDriverClient* client, Status& status, u32 commands)
      : tCalibratingTool(module, client, status), commands(commands) {}

 private:
  void run(tOperation operation, i32 step, tValues values) override {
    constexpr i32 failure = -123;
    module.failAfter(commands, failure);
    tCalibratingTool::run(operation, step, values);
    module.failAfter(0, 0);
    if (status.code != failure) return;
    status.clear();
    tCalibratingTool::run(operation, step, values);
  }
  const u32 commands;  // that a step gets through
};
class tForgetfulTool : public tCalibratingTool {  // initializes its manager before each step
 public:
  tForgetfulTool(modules::tModule& module, nQXMRL120::iDriverClient* client, Status& status)
      : tCalibratingTool(module, client, status),
        managers(interfaceOf<nQXCAL100::iCalibrationManagerBroker>(*client, status)) {}

 private:
  void run(tOperation operation, i32 step, tValues values) override {
    nQXMRL120::tDriverProxy driver(module.getGUID(), status);
    dynamic_cast<nQXCAL110::iCalibrationManager&>(*managers->getCalibrationManager(status)).initialize(driver, status);
    tCalibratingTool::run(operation, step, values);
  }
  nQXCAL100::iCalibrationManagerBroker* const managers;
};
template <class Tool>
f32 calibrateAt(f64 degrees, tCalibratedModule& use, void (*steps)(tCalibratingTool&)) {  // -> what the module tells
  use.module->temperature = degrees;
  Tool(*use.module, use.host.getClient(), use.status).calibrate(steps);
  return use.getTemperature();
}
template <class Tool>  // -> all that it has left in a new module
std::vector<std::byte> findConstants(const tModelUse& use, auto... settings) {
  constexpr u32 stamps = 12;  // bytes: date and temperature
  tCalibratedModule calibrated(use);
  Tool(*calibrated.module, calibrated.host.getClient(), calibrated.status, settings...).calibrate(use.calibrate);
  EXPECT_EQ(describe(calibrated.status), "0");
  const auto constants = calibrated.getArea().subspan(stamps);
  return {constants.begin(), constants.end()};
}
}  // namespace

TEST(Calibrations, TellTheTemperatureOfTheirConstants) {
  for (const tModelUse& use : kModelUses) {
    if (!use.calibrate) continue;
    SCOPED_TRACE(use.model);
    tCalibratedModule module(use);
    const f32 measured = calibrateAt<tCalibratingTool>(30, module, use.calibrate);
    EXPECT_EQ(calibrateAt<tIdleTool>(40, module, [](tCalibratingTool& tool) { tool.adjust(0, {}); }), measured);
    EXPECT_EQ(calibrateAt<tUselessTool>(40, module, use.calibrate), measured);
    EXPECT_EQ(describe(module.status), "0");
  }
}

TEST(Calibrations, StepsCanBeRepeated) {
  for (const tModelUse& use : kModelUses) {
    if (!use.calibrate) continue;
    SCOPED_TRACE(use.model);
    const std::vector<std::byte> expected = findConstants<tCalibratingTool>(use);
    for (const u32 commands : {0u, 5u, 20u, 100u})
      EXPECT_TRUE(findConstants<tUnluckyTool>(use, commands) == expected) << "broken off after " << commands;
    EXPECT_TRUE(findConstants<tCarelessTool>(use) == expected) << "without numbers";
    EXPECT_TRUE(findConstants<tForgetfulTool>(use) == expected) << "initialized again";
  }
}

TEST(Calibrations, AToolThatBreaksOffLeavesTheModuleAsItWas) {
  const tModelUse& use = *std::ranges::find(kModelUses, "PXIe-R814", &tModelUse::model);
  tCalibratedModule module(use);
  module.module->bench.terminals[u"ai0"].dc = 3;
  const std::vector<std::byte> before(module.getArea().begin(), module.getArea().end());
  tCalibratingTool tool(*module.module, module.host.getClient(), module.status);
  const auto breakOff = [&](tCalibratingTool& one) {
    use.calibrate(one);
    throw std::runtime_error("no use to go on");
  };
  EXPECT_THROW(tool.calibrate(breakOff), std::runtime_error);
  EXPECT_TRUE(module.status.isFatal());
  EXPECT_EQ(module.module->bench.terminals[u"ai0"].dc, 3);
  EXPECT_TRUE(std::ranges::equal(module.getArea(), before));
  module.status.clear();
  tool.calibrate(use.calibrate);
  EXPECT_EQ(describe(module.status), "0");
}

TEST(Calibrations, ToolsOfAModuleWaitForEachOther) {
  Status status;
  const tHostModule module("PXIe-R812", status);
  std::array<Status, 2> results;
  std::vector<std::jthread> threads;
  for (Status& result : results) threads.emplace_back([&] { tCalibratingTool(module, result).calibrate(); });
  threads.clear();
  for (const Status& result : results) EXPECT_EQ(result.code, 0);
}

TEST(Calibrations, AToolNeedsNothingThatOthersTakeAway) {
  const tModelUse& use = *std::ranges::find(kModelUses, "PXIe-R814", &tModelUse::model);
  Status status;
  std::optional<tHostModule> module(std::in_place, use.model, status);
  tCalibratingTool tool(*module, status);
  { const tCalibratingTool second(*module, status); }
  module.reset();
  tool.calibrate(use.calibrate);
  EXPECT_EQ(describe(status), "0");

  using tUse = void (*)(tCalibratingTool&);
  constexpr tUse uses[] = {
      [](tCalibratingTool& one) { one.calibrate(); },
      [](tCalibratingTool& one) { one.setUp(0, {}); },
      [](tCalibratingTool& one) { one.getPoints(); },
      [](tCalibratingTool& one) { one.resetSelfCalibration(); },
  };
  status.mergeCode(code::passwordWrong);  // of something else
  tCalibratingTool late(tHostModule("PXIe-R812", status), status);
  for (const tUse one : uses) {
    status.clear();
    one(late);
    EXPECT_EQ(status.code, code::passwordWrong);
  }
}
