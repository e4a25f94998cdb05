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

class tUnluckyTool : public tCalibratingTool {  // each step breaks off once
 public:
  tUnluckyTool(tCalibratedModule& use, u32 commands)
      : tCalibratingTool(*use.module, *use.host.getClient(), use.status), commands(commands) {}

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
}  // namespace

TEST(Calibrations, TellTheTemperatureOfTheirConstants) {
  for (const tModelUse& use : kModelUses) {
    if (!use.calibrate) continue;
    tCalibratedModule calibrated(use);
    tCalibratingTool tool(*calibrated.module, *calibrated.host.getClient(), calibrated.status);
    const auto calibrateAt = [&](f64 degrees, void (*steps)(tCalibratingTool&)) {
      calibrated.module->temperature = degrees;
      tool.calibrate(steps);
      return calibrated.getTemperature();
    };
    const f32 measured = calibrateAt(30, use.calibrate);
    EXPECT_EQ(calibrateAt(40, [](tCalibratingTool&) {}), measured) << use.model;  // it was only checked
    EXPECT_EQ(describe(calibrated.status), "0") << use.model;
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
