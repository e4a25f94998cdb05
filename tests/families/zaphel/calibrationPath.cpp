// The input that reads the outputs and the reference of the generator.
#include "families/zaphel/settings.h"
#include "tests/families/measurement.h"

namespace {
constexpr f64 kCode = 24.95 / 0x1p16;  // volts
constexpr char kEngine[] = "tZaphelCalAITimingEngineSupervisor";

struct tPath : tMeasurement {
  explicit tPath(const Name& source) : tMeasurement("PXIe-R571") {
    add(u"_calADC");
    set(attribute::inputSource, source);
  }
  auto getEngine() { return getRecord<nOSTRA100::tZaphelCalAITimingEngineSettings>(kEngine); }
};
}  // namespace

TEST(ZaphelCalibrationPath, ReadsReferenceAndOutputs) {
  const struct {
    Name source;
    f64 volts;
  } cases[] = {{u"_5Vref_vs_aognd", 5},  {u"_aognd_vs_5Vref", -5},  {u"_aognd_vs_aognd", 0},
               {u"_ao0_vs_ao0neg", 2.5}, {u"_ao1_vs_ao1neg", -1.5}, {u"_ao1neg_vs_ao1", 1.5}};
  for (const auto& [source, volts] : cases) {
    tPath path(source);
    path.module->bench.levels = {{u"ao0", 2.5}, {u"ao1", -1.5}};
    path.setClock(100000, 1000);
    const auto readings = path.read(1000);
    for (const f64 reading : readings[0]) ASSERT_NEAR(reading, volts, kCode);
  }
}

TEST(ZaphelCalibrationPath, ConverterMeasuresWrongly) {
  tPath path(u"_5Vref_vs_aognd");
  path.module->bench.errors[{u"_calADC", 10}] = {.gain = 0.01, .offset = -0.02};
  EXPECT_NEAR(path.read(1024)[0][0], 5.03, kCode);
}

TEST(ZaphelCalibrationPath, TakesWholeBlocksAtADividedClock) {
  const struct {
    f64 rate;
    u64 samples;
    u32 blocks;
    u32 divisor;
  } cases[] = {{45500, 1000, 1, 2197}, {100000, 1024, 1, 1000}, {657800, 1025, 2, 152}, {1e8 / 163, 1024, 1, 163}};
  for (const auto& [rate, samples, blocks, divisor] : cases) {
    SCOPED_TRACE(rate);
    tPath path(u"_5Vref_vs_aognd");
    path.setClock(rate, samples);
    path.task->commit(path.status);
    const auto engine = path.getEngine();
    EXPECT_EQ(engine.blocks, blocks);
    EXPECT_EQ(engine.divisorOffset, divisor - 152);
    EXPECT_EQ(engine.startTrigger, 1);
    EXPECT_EQ(path.getTiming<u64>(attribute::samplesPerChannel), 1024 * blocks);
    EXPECT_EQ(path.getTiming<f64>(attribute::sampleClockRate), 1e8 / divisor);
  }
  tPath endless(u"_5Vref_vs_aognd");
  endless.setClock(100000, 1024, value::continuous);
  EXPECT_EQ(endless.verify().substr(0, 6), reported(code::selectorOutOfRange));
  endless.setClock(100000, u64(1) << 42);
  EXPECT_EQ(endless.verify().substr(0, 6), reported(code::valueTooLarge));
}

// A committed task turns to another signal, or waits for another output, without a new commit, and stays with it.
TEST(ZaphelCalibrationPath, ChangesSourceAndTriggerWhileItIsCommitted) {
  tPath path(u"_5Vref_vs_aognd");
  path.setClock(100000, 1024);
  path.setTiming(attribute::startTriggerType, value::digitalEdge);
  path.setTiming(attribute::startTriggerSource, Name(u"AO1"));
  path.task->commit(path.status);
  EXPECT_EQ(path.getEngine().startTrigger, 18);
  path.takeActions(kEngine);
  path.set(attribute::inputSource, Name(u"_aognd_vs_aognd"));
  path.setTiming(attribute::startTriggerSource, Name(u"ao0"));
  EXPECT_EQ(path.takeActions(kEngine), (std::vector<u32>{kRuntimeMsgSetPathSource, kRuntimeMsgSetTriggerSource}));
  EXPECT_NEAR(path.read(1024)[0][0], 0, kCode);
  path.task->uncommit(path.status);
  EXPECT_NEAR(path.read(1024)[0][0], 0, kCode);
  EXPECT_EQ(path.getEngine().startTrigger, 17);
}
