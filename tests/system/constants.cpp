// Modules that have lost calibration constants: their flash was erased and not written again, or is damaged.
#include "host/models.h"
#include "platform/module/families.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/qxmior/cal/erase.h"
#include "tests/system/fixture.h"

namespace {
void plugInErased(const tPlugged& module, Status& status) {
  eraseConstants(*module);
  const auto powerUp = module->memory.region(flashRegion::powerUpStates);
  std::fill_n(module->memory.bytes.begin() + powerUp.address, powerUp.size, std::byte{0xFF});
  nQXMRL120::tDeviceHost(module->getGUID(), status).remove(status);
}

f64 useFirstChannel(const tPlugged& module, const tModelUse& use, Status& status) {
  if (use.inputs.types.empty()) {
    tHostTask task(u"Dev1/ao0", value::analogOutput, status);
    task.setChannel(attribute::outputMinimum, -10.0, status);
    task.setChannel(attribute::outputMaximum, 10.0, status);
    task.write({5}, status);
    return module->bench.level(u"ao0");
  }
  module->bench.terminals[u"ai0"].dc = use.inputs.level;
  tHostTask task(u"Dev1/ai0", value::analogInput, status, use.inputs.types[0]);
  const auto samples = task.read(1, status);
  return samples.empty() ? 0 : samples[0];
}
}  // namespace

TEST(ErasedModules, WorkWithTheStoresConstants) {
  u32 count = 0;
  for (const tModelUse& use : kModelUses) {
    SCOPED_TRACE(use.model);
    Status status;
    const auto& calibration = nOSTRALP100::tCapsList::findCapsByName(std::string(use.model), status)->calibration;
    if (calibration.loader.empty() || calibration.loader == "nOSTRA100::tHCalZCSLoader") continue;
    const tPlugged module(use.model, u"Dev1", false);
    nQXMRL120::tDeviceHost(module->getGUID(), status).remove(status);
    plugInErased(module, status);
    const f64 level = use.inputs.types.empty() ? 5 : use.inputs.level;
    EXPECT_NEAR(useFirstChannel(module, use, status), level, 1e-3 * level);
    EXPECT_TRUE(status.isNotFatal()) << describe(status);
    ++count;
  }
  EXPECT_EQ(count, 14u);
}

TEST(ErasedModules, WarnTheirUsersWithoutACopy) {
  for (const tModelUse& use : kModelUses) {
    if (use.model == "PXIe-R812" || use.model == "PXIe-R826" || use.model == "PXIe-R904") continue;
    SCOPED_TRACE(use.model);
    const tPlugged module(use.model, u"Dev1", false);
    Status status, used;
    plugInErased(module, status);
    useFirstChannel(module, use, used);
    EXPECT_EQ(used.code, code::coefficientReplaced) << describe(used);
  }
}

TEST(ErasedModules, KeepTheirClockNearItsMiddle) {
  for (const tModelUse& use : kModelUses) {
    if (use.inputs.types.empty() && use.outputs.empty()) continue;
    SCOPED_TRACE(use.model);
    const tPlugged module(use.model, u"Dev1", false);
    Status status, used;
    plugInErased(module, status);
    EXPECT_EQ(module->signals.clockCode, modules::vcxoMiddle);
    useFirstChannel(module, use, used);
    EXPECT_EQ(module->signals.clockCode, modules::vcxoMiddle);
  }
}

TEST(ErasedModules, CanBeCalibratedFromOutside) {
  for (const tModelUse& use : kModelUses) {
    if (!use.calibrate) continue;
    SCOPED_TRACE(use.model);
    const tFastClock clock;
    const tPlugged module(use.model, u"Dev1", false);
    Status status, used;
    plugInErased(module, status);
    {
      nQXMRL120::tDeviceHost host(module->getGUID(), status);
      tCalibratingTool(*module, host.getClient(), status).calibrate(use.calibrate);
    }
    EXPECT_TRUE(status.isNotFatal()) << describe(status);
    if (use.model == "PXIe-R904") continue;  // no tasks
    const f64 level = use.inputs.types.empty() ? 5 : use.inputs.level;
    EXPECT_NEAR(useFirstChannel(module, use, used), level, 1e-3 * level);
    EXPECT_EQ(used.code, 0) << describe(used);
  }
}

TEST(DamagedModules, MeasureWithTheRestOfTheirConstants) {
  const struct {
    u32 place;                                                      // of a constant of the converter of ai0, for 10 V
    f64 tolerance;                                                  // volts
  } cases[] = {{37, 0.12}, {165, 0.12}, {329, 1e-6}, {341, 1e-6}};  // offset, gain, terms of second and fifth order
  const tModelUse& use = *std::ranges::find(kModelUses, "PXIe-R821", &tModelUse::model);
  const tPlugged module(use.model, u"Dev1", false);
  const auto good = module->memory.bytes;
  for (const auto& [place, tolerance] : cases) {
    SCOPED_TRACE(place);
    module->memory.bytes = good;
    const u32 area = module->memory.area(value::selfCalibrationArea).address;
    std::fill_n(module->memory.bytes.begin() + area + place, 4, std::byte{0xFF});
    Status status;
    EXPECT_NEAR(useFirstChannel(module, use, status), use.inputs.level, tolerance);
    EXPECT_EQ(status.code, code::coefficientReplaced);
  }
}
