// Packed samples come by DMA alone. Whoever reads them otherwise gets whole ones, and keeps the wish for later.
#include "tests/families/measurement.h"

namespace {
// Asks for packed samples and reads each model in every way it supports without DMA, expecting
// whole samples of 32 bits. The same task is then switched to DMA, where samples of 24 bits are
// expected.
struct tModel {
  std::string_view name;
  i32 type;
  f64 level, resolution;
  bool hasSinglePoint = false;
} const kModels[] = {
    {"PXIe-R594", value::voltage, 4, 1e-5},
    {"PXIe-R595", value::voltage, 4, 1e-5},
    {"PXIe-R845", value::bridge, 0.07, 1e-7, true},
    {"PXIe-R846", value::bridge, 0.07, 1e-7, true},
};

const struct tWay {
  const char* name;
  void (*choose)(tMeasurement& task);
  bool isSinglePoint = false;
} kWays[] = {
    {"on demand", [](tMeasurement& task) { task.setTiming(attribute::sampleTimingType, value::onDemand); }},
    {"programmed",
     [](tMeasurement& task) {
       task.setClock(100, 4);
       task.set(attribute::inputTransferMechanism, value::onDemandTransfer);
     }},
    {"single points", [](tMeasurement& task) { task.setClock(100, 4, value::hardwareTimedSinglePoint); }, true},
};
}  // namespace

TEST(PackedSamples, ComeByDMAAlone) {
  for (const tModel& model : kModels) {
    for (const tWay& way : kWays) {
      // Leaves out single points for the two models that do not mark them as supported.
      if (way.isSinglePoint && !model.hasSinglePoint) continue;
      SCOPED_TRACE(testing::Message() << model.name << ", " << way.name);
      tMeasurement task(model.name);
      task.module->bench.terminals[u"ai1"].dc = model.level;
      task.add(u"ai0:1", model.type);
      task.set(attribute::packedSamples, 1u);
      way.choose(task);
      // Index 1 is ai1, the input that was given the level.
      EXPECT_NEAR(task.read(1)[1][0], model.level, model.resolution);
      EXPECT_EQ(task.get<u32>(attribute::rawSampleWidth), 32u);

      // Stops the task before its transfer and clock change. packedSamples is not set again, so
      // the 24 bits below come from the first wish.
      task.task->stop(task.status);
      task.set(attribute::inputTransferMechanism, value::dma);
      task.setClock(100, 4);
      EXPECT_NEAR(task.read(4)[1][3], model.level, model.resolution);
      EXPECT_EQ(task.get<u32>(attribute::rawSampleWidth), 24u);
    }
  }
}
