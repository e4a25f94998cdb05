// Outputs of two modules that play together.
#include "tests/system/fixture.h"

// Two modules of one model share a finite output task. One write supplies both channels with a
// constant 0.25, and each bench must then show that level on its own channel.
TEST(SynchronizedOutputs, PlayOnSeveralModules) {
  for (const std::string_view model : {"PXIe-R571", "PXIe-R573"}) {
    const tPlugged first(model, u"Out1"), second(model, u"Out2");
    Status status;
    {
      tHostTask task(u"Out1/ao0,Out2/ao1", value::analogOutput, status);
      task.set(attribute::outputMinimum, -1.0, status);
      task.set(attribute::outputMaximum, 1.0, status);
      task.setSampleClock(value::finite, 10000, 100, status);
      task.set(attribute::startTriggerSource, u"", status);  // without a trigger nobody needs one
      // Two channels of 100 samples each make 200 values. The 100 given to the strategy and to
      // write() is the count per channel, the same as in the sample clock.
      std::vector<f64> volts(200, 0.25);
      nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), 100);
      u64 count = 0;
      if (status.isNotFatal()) task->getWriter()->write(1, 100, strategy, count, status);
      EXPECT_EQ(describe(status), "0") << model;
    }
    // The inner block has closed, so the task is already destroyed when the levels are read.
    EXPECT_NEAR(first->bench.level(u"ao0"), 0.25, 1e-5) << model;
    EXPECT_NEAR(second->bench.level(u"ao1"), 0.25, 1e-5) << model;
  }
}

TEST(SynchronizedOutputs, AreRefusedWithoutAStrategy) {
  const tPlugged first("PXIe-R838", u"Out1"), second("PXIe-R838", u"Out2");
  Status status;
  tHostTask task(u"Out1/ao0,Out2/ao0", value::analogOutput, status);
  task->verify(status);
  EXPECT_EQ(status.code, code::notSupported);
}
