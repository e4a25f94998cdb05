// A calibrating tool writes the constants of a PXIe-R826.
#include "families/yurek/flashAccessor.h"

#include "qxmiorlp/deviceCaps.h"
#include "tests/families/measurement.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
constexpr i32 kExternal = value::externalCalibrationArea;

// The order of the members matters: caps is looked up with status and the accessor is initialized
// with both, so they are declared first.
struct tYurekAccessor : testing::Test {
  tYurekAccessor() {
    accessor.initialize(device.channel, caps, false, status);
    EXPECT_EQ(status.code, 0);
    // Drops what initialization caused, so that a test can expect no traffic at all.
    device->traffic.clear();
  }
  tDevice device{"PXIe-R826"};
  Status status;
  const nOSTRALP100::tDeviceCaps& caps = *nOSTRALP100::tCapsList::findCapsByName("PXIe-R826", status);
  tYurekFlashAccessor accessor;
};

TEST_F(tYurekAccessor, ConstantsWaitUntilTheyAreTransferred) {
  const f32 before = accessor.getAIGainCalConstant(kExternal, 7, 3, status);
  // A set constant can be read back at once but is still pending. transferConstants(1) loads from
  // the module and throws pending values away; transferConstants(0) writes them to it.
  accessor.setAIGainCalConstant(kExternal, 7, 3, 2 * before, status);
  accessor.setAIOffsetCalConstant(kExternal, 7, 3, 0.25f, status);
  EXPECT_EQ(accessor.getAIGainCalConstant(kExternal, 7, 3, status), 2 * before);
  std::array<std::byte, 4> raw{};
  accessor.readRaw(raw, 0, status);  // leaves them alone
  accessor.transferConstants(1, status);
  EXPECT_EQ(accessor.getAIGainCalConstant(kExternal, 7, 3, status), before);

  accessor.writeDefaultConstants(status);
  const std::array<u8, 8> trims{1, 2, 3, 4, 5, 6, 7, 8};
  accessor.setTrimPotValues(kExternal, trims, status);
  // Writing and then loading shows that the values came back from the module and not from the
  // pending copy.
  accessor.transferConstants(0, status);
  accessor.transferConstants(1, status);
  EXPECT_FLOAT_EQ(accessor.getAIGainCalConstant(kExternal, 0, 0, status), 0.000308198f);
  EXPECT_EQ(accessor.getAIOffsetCalConstant(kExternal, 7, 3, status), 0);
  std::array<u8, 8> read{};
  accessor.getTrimPotValues(kExternal, read, status);
  EXPECT_EQ(read, trims);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tYurekAccessor, NewTasksMeasureWithTransferredConstants) {
  constexpr i32 area = value::selfCalibrationArea;
  device->bench.terminals[u"ai2"].dc = 5;
  // Makes a new task for each reading, as constants count for tasks that are created after the
  // transfer.
  const auto measure = [&] {
    tMeasurement task(device.module);
    task.add(u"ai2");
    return task.read(1)[0][0];
  };
  accessor.transferConstants(0, status);
  const f64 before = measure();
  EXPECT_NEAR(before, 5, 0.001);
  // One percent more gain turns 5 V into 5.05 V, but not before the transfer below.
  accessor.setAIGainCalConstant(area, 2, 0, 1.01f * accessor.getAIGainCalConstant(area, 2, 0, status), status);
  EXPECT_EQ(measure(), before);
  accessor.transferConstants(0, status);
  EXPECT_NEAR(measure(), 1.01 * before, 1e-5);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tYurekAccessor, RefusesWhatTheModuleDoesNotHave) {
  std::array<u8, 9> tooMany{};
  // Each number is the line that the accessor records in the status, so it must follow when that
  // code moves. Index 7 and range 3 are accepted above; here 8, 4 and a ninth trim value are one
  // too many.
  const std::pair<u32, std::function<void(Status&)>> refused[] = {
      {142, [&](Status& own) { accessor.getAIGainCalConstant(14695, 0, 0, own); }},
      {177, [&](Status& own) { accessor.setAIGainCalConstant(kExternal, 8, 0, 1, own); }},
      {243, [&](Status& own) { accessor.setAIOffsetCalConstant(kExternal, 0, 4, 1, own); }},
      {273, [&](Status& own) { accessor.getTrimPotValues(kExternal, tooMany, own); }}};
  for (const auto& [line, step] : refused) {
    SCOPED_TRACE(line);
    Status own;
    step(own);
    EXPECT_EQ(own.code, code::selectorOutOfRange);
    EXPECT_EQ(own.getLine(), line);
  }
  // The refusals came before anything was sent to the module.
  EXPECT_TRUE(device->traffic.empty());
}
}  // namespace
}  // namespace nOSTRA100
