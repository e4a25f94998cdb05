// Inputs that measure wrongly until their module holds the constants that take the error away.
#include "tests/families/frontEnd.h"
#include "tests/families/measurement.h"

namespace {
struct tCase {
  std::string_view model;
  Wide channel;
  i32 type;
  f64 range, level;
  u32 place;  // of gain and offset in the external area, for each setting of the converter
  u32 settings;
  f64 unity;
  f64 offset;  // that takes away one unit of error in front of the gain
  f64 middle = 0;
  f64 rate = 0;  // 0: on demand
};
constexpr f64 kOhms = 825 / 0x1p24;  // of a code
const tCase kCases[] = {
    {"PXIe-R815", u"ai5", value::voltage, 10, 8, 254 + 16 * 5 + 8, 1, 0x1p23, -0x1p24 / 20},
    {"PXIe-R817", u"ai31", value::voltage, 42, 38, 254 + 16 * 31, 1, 0x1p23, -0x1p24 / 84, 0, 51200},
    {"PXIe-R853", u"ai3", value::voltage, 10, 8, 346 + 32 * 3 + 24, 1, 0x1p23, -0x1p24 / 20},
    {"PXIe-R594", u"ai2", value::voltage, 10, 8, 62 + 32 * 2 + 24, 1, 10703864, -0x1p24 / 20 / 1.02},
    {"PXIe-R594", u"ai2", value::voltage, 10, 8, 62 + 32 * 2 + 24, 1, 10703864, -0x1p24 / 20 / 1.02, 0, 2e7},
    {"PXIe-R872", u"ai7", value::resistance, 412.5, 300, 16 + 8 * 7, 1, 5592405, 0.75 / kOhms, 0x1p23},
    {"PXIe-R869", u"ai3", value::voltage, 0.08, 0.05, 16 + 56, 7, 5368709, 0x1p24 / 0.16 / 1.28 / 1.02},
};

struct tInput : tMeasurement {
  explicit tInput(const tCase& c, const std::vector<std::byte>& memory = {}) : tMeasurement(c.model) {
    if (!memory.empty()) module->memory.bytes = memory;  // is read when the task meets its device
    add(c.channel, c.type);
    if (c.rate > 0) setClock(c.rate, 10);
    if (c.type == value::voltage && c.settings > 1) set(attribute::autoZeroMode, value::none);  // would hide the offset
  }
};
void put(tMeasurement& task, u32 place, u32 word) {
  const u32 address = task.module->memory.area(value::externalCalibrationArea).address + place;
  std::memcpy(&task.module->memory.bytes[address], &word, sizeof word);
}
}  // namespace

TEST(Corrections, ConstantsTakeAwayTheErrorOfTheFrontEnd) {
  for (const tCase& c : kCases) {
    SCOPED_TRACE(c.model);
    const tFrontEndError error{.gain = 0.02, .offset = 1e-3 * c.range};
    tInput task(c);
    task.module->bench.errors[{c.channel, c.range}] = {error.gain, error.offset};
    task.module->bench.terminals[c.channel].dc = c.level;
    const f64 resolution = 3e-7 * c.range;
    EXPECT_NEAR(task.read(1)[0][0], error.of(c.level), resolution);
    task.task->uncommit(task.status);
    for (u32 i = 0; i < c.settings; ++i) {
      put(task, c.place + 8 * i, error.getGainWord(c.unity));
      put(task, c.place + 8 * i + 4, static_cast<u32>(std::lround(c.middle + error.offset * c.offset)));
    }
    tInput calibrated(c, task.module->memory.bytes);
    calibrated.module->bench = task.module->bench;
    EXPECT_NEAR(calibrated.read(1)[0][0], c.level, resolution);
  }
}
