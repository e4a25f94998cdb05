// Sessions of every model that is calibrated from outside.
#include "host/models.h"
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

struct tUselessTool : tCalibratingTool {  // reaches the module only to prepare a measurement
  using tCalibratingTool::tCalibratingTool;
  void run(tOperation operation, i32 step, tValues values) override {
    status.clear();
    if (operation == &tCollector::adjustCalibrationStep) module.failAfter(0, -123);
    tCalibratingTool::run(operation, step, values);
    module.failAfter(0, 0);
    status.clear();
  }
};
class tUnluckyTool : public tCalibratingTool {  // each step breaks off once
 public:
  tUnluckyTool(tCalibratedModule& use, u32 commands)
      : tCalibratingTool(*use.module, use.host.getClient(), use.status), commands(commands) {}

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
template <class Tool>
f32 calibrateAt(f64 degrees, tCalibratedModule& use, void (*steps)(tCalibratingTool&)) {  // -> what the module tells
  use.module->temperature = degrees;
  Tool(*use.module, use.host.getClient(), use.status).calibrate(steps);
  return use.getTemperature();
}
}  // namespace

TEST(Calibrations, TellTheTemperatureOfTheirConstants) {
  for (const tModelUse& use : kModelUses) {
    if (!use.calibrate) continue;
    SCOPED_TRACE(use.model);
    tCalibratedModule module(use);
    const f32 measured = calibrateAt<tCalibratingTool>(30, module, use.calibrate);
    EXPECT_EQ(calibrateAt<tCalibratingTool>(40, module, [](tCalibratingTool&) {}), measured);
    EXPECT_EQ(calibrateAt<tUselessTool>(40, module, use.calibrate), measured);
    EXPECT_EQ(describe(module.status), "0");
  }
}

TEST(Calibrations, StepsCanBeRepeated) {
  constexpr u32 stamps = 12;  // bytes: date and temperature
  constexpr u32 never = 1'000'000;
  for (const tModelUse& use : kModelUses) {
    if (!use.calibrate) continue;
    std::vector<std::byte> expected;
    for (const u32 commands : {never, 0u, 5u, 20u, 100u}) {
      SCOPED_TRACE(std::string(use.model) + " after " + std::to_string(commands));
      tCalibratedModule calibrated(use);
      tUnluckyTool(calibrated, commands).calibrate(use.calibrate);
      EXPECT_EQ(describe(calibrated.status), "0");
      const auto constants = calibrated.getArea().subspan(stamps);
      if (commands == never) expected.assign(constants.begin(), constants.end());
      EXPECT_TRUE(std::ranges::equal(constants, expected));
    }
  }
}
