// Measurements behind the terminal blocks that are sold for a module.
#include "host/module.h"
#include "tests/system/fixture.h"

// Each case builds a fresh module with one block fitted, reads a DC level back through it at the
// full range, then asks for a range 10% wider and expects a refusal.
TEST(TerminalBlocks, ShowWhatTheirTerminalsCarry) {
  const struct {
    std::string_view model;
    u32 block;
    i32 measured;
    f64 highest;
  } cases[] = {{"PXIe-R812", accessory::tbR812, value::voltage, 10},
               {"PXIe-R812", accessory::tbR812B, value::voltage, 300},
               {"PXIe-R812", accessory::tbR812C, value::current, 0.02},
               {"PXIe-R814", accessory::tbR814C, value::current, 10},
               {"PXIe-R826", accessory::tbR826For10V, value::voltage, 10},
               {"PXIe-R826", accessory::tbR826For600V, value::voltage, 600}};
  for (const auto& [model, block, measured, highest] : cases) {
    SCOPED_TRACE(block);
    Status status;
    const tHostModule module(model, status, u"Dev1", static_cast<u16>(block));
    // For the 300 V block this applies 270 V, which must read back within 0.03 V.
    module->bench.terminals[u"ai7"].dc = 0.9 * highest;
    tHostTask task(u"Dev1/ai7", value::analogInput, status, measured);
    const auto limit = [&](f64 end) {
      task.set(attribute::inputMinimum, -end, status);
      task.set(attribute::inputMaximum, end, status);
    };
    limit(highest);
    const std::vector<f64> found = task.read(1, status);
    // A failure here ends the whole test, so found is not indexed after a failed read and later
    // cases do not run.
    ASSERT_EQ(describe(status), "0");
    EXPECT_NEAR(found[0], 0.9 * highest, 1e-4 * highest);
    limit(1.1 * highest);
    task.read(1, status);
    // Both range settings and the read share status, so the error may come from any of them.
    EXPECT_EQ(status.code, code::valueOutOfRange);
  }
}
