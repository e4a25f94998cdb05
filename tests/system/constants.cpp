// Modules that have lost calibration constants: their flash was erased and not written again, or is damaged.
#include "host/models.h"
#include "platform/module/streams.h"
#include "platform/module/terminals.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/qxmxdfu/services.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/qxmior/cal/erase.h"
#include "tests/system/fixture.h"

namespace {
// Leaves the module as if its constants had never been written: eraseConstants takes the
// calibration areas and the fill below takes the power-up states. The remove comes last, once the
// memory has changed, and is the only step here that reports into status.
void plugInErased(const tPlugged& module, Status& status) {
  eraseConstants(*module);
  const auto powerUp = module->memory.region(flashRegion::powerUpStates);
  // 0xFF is what a byte of erased flash reads as, so the region looks erased and not zeroed.
  std::fill_n(module->memory.bytes.begin() + powerUp.address, powerUp.size, std::byte{0xFF});
  nQXMRL120::tDeviceHost(module->getGUID(), status).remove(status);
}

// The value that a test expects back from useChannel. A model without inputs has no level of its
// own here and gets 5: volts at an output, or ten times what goes into an amplifier.
f64 getLevel(const tModelUse& use) { return use.inputs.types.empty() ? 5 : use.inputs.level; }

// Returns what the bench sees at the terminal and not what the task was told to write, so a wrong
// constant of the output shows in the result.
f64 drive(const tPlugged& module, const Wide& output, i32 type, f64 level, Status& status) {
  // Amperes for a current output, volts otherwise. The range is set before the write because the
  // written level must lie inside it: 5 V fits ±10, and 0.004 A fits ±0.02.
  const f64 range = type == value::current ? 0.02 : 10;
  tHostTask task(u"Dev1/" + output, value::analogOutput, status, type);
  task.set(attribute::outputMinimum, -range, status);
  task.set(attribute::outputMaximum, range, status);
  task.write({level}, status);
  return module->bench.level(output);
}
// Runs no task. It asks the module for the gain of the named channel and computes the output, so a
// gain of 10 turns 0.5 V into the 5 that getLevel promises.
f64 amplify(const tPlugged& module, const Wide& output, f64 volts, Status& status) {
  nQXMRL120::tDeviceHost host(module->getGUID(), status);
  nQXAVL100::tValue<f64> gain;
  interfaceOf<nQXDCL100::iDeviceAttributes>(*host.getClient(), status)
      ->getAttribute(attribute::powerAmplifierGain, output, gain, status);
  return gain.get() * volts;
}
// Uses a channel in the way its model allows. Inputs take precedence, so a model that has both
// kinds is measured and not driven; one with outputs alone is driven; one with neither counts as
// an amplifier.
f64 useChannel(const tPlugged& module, const tModelUse& use, u32 number, Status& status) {
  const f64 level = getLevel(use);
  if (use.inputs.types.empty()) {
    const bool isAmplifier = use.outputs.empty();
    return isAmplifier ? amplify(module, modules::numbered(u"ch", number), level / 10, status)
                       : drive(module, modules::numbered(u"ao", number), value::voltage, level, status);
  }
  const Wide input = modules::inputName(number);
  // The bench gets its level before the task exists, under the bare input name; the task needs the
  // same name behind "Dev1/".
  module->bench.terminals[input].dc = level;
  tHostTask task(u"Dev1/" + input, value::analogInput, status, use.inputs.types[0]);
  const auto samples = task.read(1, status);
  // A failed read may bring no samples. It then counts as 0, and the caller's comparison fails
  // instead of an element being read that isn't there.
  return samples.empty() ? 0 : samples[0];
}
f64 useFirstChannel(const tPlugged& module, const tModelUse& use, Status& status) {
  return useChannel(module, use, 0, status);
}

struct tHastyTool : tCalibratingTool {  // calibrates the first channel alone
  using tCalibratingTool::tCalibratingTool;

  // Or the clock alone, where all channels must be calibrated together
  template <i32 step>
  static void tuneClock(tCalibratingTool& tool) {
    // The reference value given to the adjustment must be the frequency that is connected here, so
    // the two numbers change together.
    tool.connect({.amplitude = 10, .frequency = 90000});
    tool.adjust(step, {{calibrationKey::referenceValue, 90000.0}});
  }
  static void tuneOutputClock(tCalibratingTool& tool) {
    // Valid only because the session is run by a tHastyTool; with a plain tCalibratingTool this
    // cast would be undefined behaviour.
    const modules::tModule& module = static_cast<tHastyTool&>(tool).module;
    for (u32 i = 0; i < 40; ++i) {
      tool.setUp(calibrationStep::setUpZaphelTimebase, {});
      // The reference is what 22000 becomes with the module's present clock: exactly 22000 at 100
      // MHz, 22000.22 if the clock is 10 ppm fast. It is worked out again in each round, so a
      // change made by one adjustment enters the next.
      tool.adjust(calibrationStep::adjustZaphelTimebase,
                  {{calibrationKey::referenceValue, 22000 * modules::clockOf(module) / 100e6}});
    }
  }

 private:
  void run(tOperation operation, i32 step, tValues values) override {
    // Keeps the first eight characters, as size also counts the terminating zero: "Dev1/ai0:7"
    // becomes "Dev1/ai0", while "Dev1/ai3" stays as it is. The old selection is kept for the end
    // of the method.
    const Wide selected = std::exchange(channels, channels.substr(0, std::size("Dev1/ai0") - 1));
    for (auto& [key, value] : values) {
      // Lists hold one value for each channel, and one channel is left, so they are cut to their
      // first value.
      if (auto* ofEach = std::get_if<std::vector<f64>>(&value)) ofEach->resize(1);
    }
    // A step for other channels is dropped without an error. "Dev1/ai10" doesn't slip through
    // either, because the cut has made it "Dev1/ai1".
    if (channels.ends_with(u'0')) tCalibratingTool::run(operation, step, values);
    // Later steps of the session start from the full selection again, whether or not this one ran.
    channels = selected;
  }
};
}  // namespace

TEST(ErasedModules, WorkWithTheStoresConstants) {
  u32 count = 0;
  for (const tModelUse& use : kModelUses) {
    SCOPED_TRACE(use.model);
    Status status;
    const auto& calibration = nOSTRALP100::tCapsList::findCapsByName(std::string(use.model), status)->calibration;
    // Leaves out models whose capabilities name no loader for their constants, or name this one.
    if (calibration.loader.empty() || calibration.loader == "nOSTRA100::tHCalZCSLoader") continue;
    const tPlugged module(use.model, u"Dev1", false);
    // Removes the device once while its flash is still whole. WarnTheirUsersWithoutACopy skips
    // this step and expects a warning from every model it uses.
    nQXMRL120::tDeviceHost(module->getGUID(), status).remove(status);
    plugInErased(module, status);
    const f64 level = getLevel(use);
    // A tolerance of 0.1 %: for a level of 5 the result must lie between 4.995 and 5.005. Warnings
    // are allowed below, errors are not.
    EXPECT_NEAR(useFirstChannel(module, use, status), level, 1e-3 * level);
    EXPECT_TRUE(status.isNotFatal()) << describe(status);
    ++count;
  }
  // Shows that the filter above has let models through. The number has to follow when kModelUses
  // or the loaders change.
  EXPECT_EQ(count, 14u);
}

TEST(ErasedModules, WarnTheirUsersWithoutACopy) {
  for (const tModelUse& use : kModelUses) {
    if (use.model == "PXIe-R812" || use.model == "PXIe-R826" || use.model == "PXIe-R904") continue;
    SCOPED_TRACE(use.model);
    const tPlugged module(use.model, u"Dev1", false);
    // Three statuses keep the phases apart: erasing, making a task, and using a channel. A warning
    // can thus be pinned to the phase that gave it.
    Status status, made, used;
    plugInErased(module, status);
    const bool isInput = !use.inputs.types.empty();
    // This task is a temporary and is gone at the end of the statement, before useFirstChannel
    // makes its own.
    tHostTask(isInput ? u"Dev1/ai0" : u"Dev1/ao0", isInput ? value::analogInput : value::analogOutput, made,
              isInput ? use.inputs.types[0] : value::voltage);
    EXPECT_EQ(made.code, 0) << describe(made);  // once is enough
    useFirstChannel(module, use, used);
    EXPECT_EQ(used.code, code::coefficientReplaced) << describe(used);
  }
}

TEST(ErasedModules, DontWarnOfConstantsThatNobodyUses) {
  for (const tModelUse& use : kModelUses) {
    if (use.calibrate) continue;  // the others measure with the constants of their self-calibration
    SCOPED_TRACE(use.model);
    const tPlugged module(use.model, u"Dev1", false);
    Status status;
    // Erases the external area alone. plugInErased would take the power-up states too, and the
    // expected code of 0 leaves no room even for a warning.
    eraseConstants(*module, {value::externalCalibrationArea});
    nQXMRL120::tDeviceHost(module->getGUID(), status).remove(status);
    useFirstChannel(module, use, status);
    EXPECT_EQ(status.code, 0) << describe(status);
  }
}

TEST(ErasedModules, KeepTheirClockNearItsMiddle) {
  for (const tModelUse& use : kModelUses) {
    // An amplifier has neither inputs nor outputs and is left out.
    if (use.inputs.types.empty() && use.outputs.empty()) continue;
    SCOPED_TRACE(use.model);
    const tPlugged module(use.model, u"Dev1", false);
    Status status, used;
    plugInErased(module, status);
    // Checked after plugging in and again after a channel was used, since either could move the
    // clock. The status of the use doesn't matter here.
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
      // The host lives in this block only, so the session is over and its client released before a
      // task uses the module.
      nQXMRL120::tDeviceHost host(module->getGUID(), status);
      tCalibratingTool(*module, host.getClient(), status).calibrate(use.calibrate);
    }
    EXPECT_TRUE(status.isNotFatal()) << describe(status);
    if (use.model == "PXIe-R904") continue;  // no tasks
    const f64 level = getLevel(use);
    EXPECT_NEAR(useFirstChannel(module, use, used), level, 1e-3 * level);
    // A full calibration also ends the warning: the code must be 0, not merely free of errors.
    EXPECT_EQ(used.code, 0) << describe(used);
  }
}

// What a session leaves out works with nominal constants, and whoever uses it is warned.
TEST(ErasedModules, CanBeCalibratedInPart) {
  using namespace calibrationStep;
  // With a tuneClock the session adjusts the clock and no channel. Without one the model's own
  // session runs, and tHastyTool narrows its steps to the first channel.
  const struct {
    std::string_view model;
    void (*tuneClock)(tCalibratingTool&) = nullptr;
  } cases[] = {{"PXIe-R571", tHastyTool::tuneOutputClock},
               {"PXIe-R572", tHastyTool::tuneClock<adjustTimebase>},
               {"PXIe-R573", tHastyTool::tuneClock<adjustR573Timebase>},
               {"PXIe-R574", tHastyTool::tuneClock<adjustR573Timebase>},
               {"PXIe-R594", tHastyTool::tuneClock<adjustTimebase>},
               {"PXIe-R595", tHastyTool::tuneClock<adjustTimebase>},
               {"PXIe-R814"},
               {"PXIe-R815"},
               {"PXIe-R816"},
               {"PXIe-R817"},
               {"PXIe-R838"},
               {"PXIe-R845"},
               {"PXIe-R846"},
               {"PXIe-R869"},
               {"PXIe-R872"},
               {"PXIe-R904"}};
  for (const auto& [model, tuneClock] : cases) {
    SCOPED_TRACE(model);
    // Each model of the cases has to be in kModelUses, as the result of the search is used
    // unchecked.
    const tModelUse& use = *std::ranges::find(kModelUses, model, &tModelUse::model);
    const tFastClock clock;
    const tPlugged module(model, u"Dev1", false);
    Status status, first, second, current;
    plugInErased(module, status);
    {
      nQXMRL120::tDeviceHost host(module->getGUID(), status);
      tHastyTool(*module, host.getClient(), status).calibrate(tuneClock ? tuneClock : use.calibrate);
    }
    EXPECT_TRUE(status.isNotFatal()) << describe(status);
    useChannel(module, use, 0, first);
    // Channel 0 is free of warnings only if its own constants were adjusted; a tuned clock alone
    // doesn't achieve that.
    EXPECT_EQ(first.code, tuneClock ? code::coefficientReplaced : 0) << describe(first);
    // Channel 1 was never adjusted. It must still be right within 0.1 %, and must warn.
    EXPECT_NEAR(useChannel(module, use, 1, second), getLevel(use), 1e-3 * getLevel(use));
    EXPECT_EQ(second.code, code::coefficientReplaced) << describe(second);
    if (model != "PXIe-R838") continue;
    // Channel 0 has passed above without a warning, yet ao0 as a current output still gives one. 4
    // mA must come out within 1 µA.
    EXPECT_NEAR(drive(module, u"ao0", value::current, 0.004, current), 0.004, 1e-6);
    EXPECT_EQ(current.code, code::coefficientReplaced) << describe(current);
  }
}

TEST(DamagedModules, MeasureWithTheRestOfTheirConstants) {
  const struct {
    u32 place;                                                      // of a constant of the converter of ai0, for 10 V
    // Losing the offset or the gain may shift the reading by up to 0.12 V, while the higher terms
    // matter so little that 1 µV is enough.
    f64 tolerance;                                                  // volts
  } cases[] = {{37, 0.12}, {165, 0.12}, {329, 1e-6}, {341, 1e-6}};  // offset, gain, terms of second and fifth order
  const tModelUse& use = *std::ranges::find(kModelUses, "PXIe-R821", &tModelUse::model);
  const tPlugged module(use.model, u"Dev1", false);
  // Each round starts from this copy, so just one constant is damaged at a time.
  const auto good = module->memory.bytes;
  for (const auto& [place, tolerance] : cases) {
    // With 0, all four bytes of the constant read 0xFF. With 2, its first two bytes survive and
    // only the last two are 0xFF: for place 37 these are bytes 39 and 40. Such a half-written
    // constant isn't all ones, but must be noticed as well.
    for (const u32 written : {0, 2}) {  // bytes of it since the flash was erased
      SCOPED_TRACE(place);
      module->memory.bytes = good;
      const u32 area = module->memory.area(value::selfCalibrationArea).address;
      std::fill_n(module->memory.bytes.begin() + area + place + written, 4 - written, std::byte{0xFF});
      Status status;
      EXPECT_NEAR(useFirstChannel(module, use, status), use.inputs.level, tolerance);
      EXPECT_EQ(status.code, code::coefficientReplaced);
    }
  }
}
