// Sessions of every model that is calibrated from outside.
#include "host/models.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/system/fixture.h"

TEST(Calibrations, TellTheTemperatureOfTheirConstants) {
  for (const tModelUse& use : kModelUses) {
    if (!use.calibrate) continue;
    Status status;
    const tFastClock clock;
    const tPlugged module(use.model, u"Dev1", false);
    const nQXMRL120::tDeviceHost host(module->getGUID(), status);
    tCalibratingTool tool(*module, *host.getClient(), status);
    const u32 area = module->memory.area(value::externalCalibrationArea).address;
    const auto calibrateAt = [&](f64 degrees, void (*steps)(tCalibratingTool&)) {
      module->temperature = degrees;
      tool.calibrate(steps);
      return module->memory.get<f32>(area + 8);
    };
    const f32 measured = calibrateAt(30, use.calibrate);
    EXPECT_EQ(calibrateAt(40, [](tCalibratingTool&) {}), measured) << use.model;  // it was only checked
    EXPECT_EQ(describe(status), "0") << use.model;
  }
}
