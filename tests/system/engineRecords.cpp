// What the engine of a delta-sigma module gets to know of the task's channels.
#include "qxmior/settings/input.h"
#include "tests/system/fixture.h"

namespace {
using tWords = std::array<u32, 4>;  // packed samples, channel mask, second mask, last word
// A mask with all 32 bits set. The PXIe-R814 is expected to send it even for ai9 alone.
constexpr u32 all = 0xFFFFFFFF;

// One task and the words expected for it in each timing mode. A singlePoint left at zeros means
// that this mode isn't tried; zeros in buffered are compared like any other words.
struct tTask {
  std::string_view model;
  const char16_t* channels;
  i32 type = value::voltage;
  f64 rate = 1000;
  bool isPacked = false;
  tWords buffered{}, singlePoint{};
};
// Mostly bit n stands for channel n, in whatever order they are named: ai3 and ai1 give 8 + 2 =
// 10. The PXIe-R853 differs, with 1 for ai6:7, and the PXIe-R857 moves its 9 up by four bits to
// 0x90 for single points.
const tTask kInputs[] = {
    {.model = "PXIe-R572", .channels = u"Dev1/ai3, Dev1/ai1", .buffered = {0, 10, 0, 0}},
    {.model = "PXIe-R573", .channels = u"Dev1/ai1", .buffered = {0, 2, 0, 0}},
    {.model = "PXIe-R574", .channels = u"Dev1/ai0:1", .buffered = {0, 3, 0, 0}},
    {.model = "PXIe-R594", .channels = u"Dev1/ai5, Dev1/ai0", .buffered = {0, 33, 33, 0}},
    {.model = "PXIe-R594", .channels = u"Dev1/ai2", .rate = 2e6, .isPacked = true, .buffered = {1, 4, 4, 1}},
    {.model = "PXIe-R595", .channels = u"Dev1/ai1", .isPacked = true, .buffered = {1, 2, 2, 0}},
    {.model = "PXIe-R814", .channels = u"Dev1/ai9", .buffered = {0, all, 0, 0}, .singlePoint = {0, all, 0, 0}},
    {.model = "PXIe-R817", .channels = u"Dev1/ai0:31", .buffered = {0, all, 0, 0}, .singlePoint = {0, all, 0, 0}},
    {.model = "PXIe-R845", .channels = u"Dev1/ai3", .type = value::bridge},
    {.model = "PXIe-R846", .channels = u"Dev1/ai3", .type = value::bridge, .isPacked = true, .buffered = {1, 0, 0, 0}},
    {.model = "PXIe-R853", .channels = u"Dev1/ai6:7", .buffered = {0, 1, 0, 0}, .singlePoint = {0, 2, 0, 0}},
    {.model = "PXIe-R857",
     .channels = u"Dev1/ai3, Dev1/ai0",
     .type = value::lvdt,
     .buffered = {0, 9, 0, 0},
     .singlePoint = {0, 0x90, 0, 0}},
};
// On the PXIe-R573 and PXIe-R574 the outputs lie two bits higher, above the bits of ai0 and ai1:
// ao0:1 gives 3 << 2 = 12, and ao1 gives 2 << 2 = 8. The PXIe-R571 starts at bit 0.
const tTask kOutputs[] = {
    {.model = "PXIe-R571", .channels = u"Dev1/ao1", .buffered = {0, 2, 0, 0}},
    {.model = "PXIe-R573", .channels = u"Dev1/ao0:1", .buffered = {0, 12, 0, 0}},
    {.model = "PXIe-R574", .channels = u"Dev1/ao1", .buffered = {0, 8, 0, 0}},
};

// As the engine learns them with the first commit.
tWords commit(const tTask& test, i32 channelType, i32 mode) {
  const tPlugged module(test.model);
  Status status;
  tHostTask task(test.channels, channelType, status, test.type);
  if (channelType == value::analogOutput) {
    task.set(attribute::outputMinimum, -1.0, status);
    task.set(attribute::outputMaximum, 1.0, status);
  }
  if (test.isPacked) task.set(attribute::packedSamples, 1u, status);
  task.setSampleClock(mode, test.rate, 100, status);
  task->commit(status);
  EXPECT_EQ(describe(status), "0");
  for (const modules::tTraffic& one : module->traffic) {
    // Takes the first call with number 0 to the supervisor of the timing engine and passes over
    // all others.
    if (one.number || !one.receiver.ends_with("DSATimingEngineSupervisor")) continue;
    nOSTRA100::tDSATimingEngineSettings settings;
    nQXORB100::tArrayObjectReader reader(one.input);
    // Decodes the recorded bytes with the settings' own reader, so the words are compared by field
    // and not by their place in the stream.
    settings.readExternal(reader, status.code);
    const nOSTRA100::tTimingEngineRecord& engine = settings.timing.engine;
    return {engine.packedSamples, engine.channelMask, engine.secondChannelMask, engine.lastWord};
  }
  // The zeros returned below would equal what the PXIe-R845 expects, so a missing record has to
  // fail by itself.
  ADD_FAILURE() << "no record";
  return {};
}
}  // namespace

TEST(EngineRecords, NameTheChannels) {
  for (const tTask& test : kInputs) {
    SCOPED_TRACE(test.model);
    EXPECT_EQ(commit(test, value::analogInput, value::finite), test.buffered);
    if (test.singlePoint == tWords{}) continue;
    EXPECT_EQ(commit(test, value::analogInput, value::hardwareTimedSinglePoint), test.singlePoint);
  }
  for (const tTask& test : kOutputs) {
    SCOPED_TRACE(test.model);
    EXPECT_EQ(commit(test, value::analogOutput, value::finite), test.buffered);
  }
}
