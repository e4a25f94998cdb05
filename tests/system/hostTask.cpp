// What a user may write where a setting or samples are asked for.
#include "host/coldJunction.h"
#include "host/explain.h"
#include "platform/module/terminals.h"
#include "tests/system/fixture.h"

namespace {
using nQXMEL200::tAttribute;

// Returns the value after coercion, which may differ from the one asked for. T must be the
// attribute's exact type, or the cast throws, and at(0) throws if the task has no such timing
// attribute.
template <class T>
T inForce(tHostTask& task, i32 id, Status& status) {
  nQXMSAI100::AttributeList found;
  getTimingAttributePtrList(*task.operator->(), {}, id, found, status);
  return dynamic_cast<tAttribute<T>&>(*found.at(0)).coerced;
}
}  // namespace

TEST(HostTask, TakesWhatFitsASetting) {
  using namespace attribute;
  const tPlugged module("PXIe-R812");
  Status status;
  tHostTask task(u"Dev1/ai0:1", value::analogInput, status);
  // Whole numbers are taken where a setting is a floating-point one, and below a single name is
  // taken for a list of names.
  task.set(inputMaximum, 5, status);
  task.set(inputMinimum, -5, status);
  task.setSampleClock(value::finite, 1000, 10, status);
  task.set(startTriggerOutputTerminals, u"/Dev1/PXI_Trig1", status);
  task.set(referenceTriggerAnalogSource, u"Dev1/ai1", status);
  EXPECT_EQ(describe(status), "0");
  EXPECT_EQ(inForce<u64>(task, samplesPerChannel, status), 10);
  EXPECT_EQ(inForce<std::vector<Name>>(task, startTriggerOutputTerminals, status).at(0), u"/Dev1/PXI_Trig1");

  constexpr char natural[] = "a whole number, not below 0";
  // Each refusal gets a status of its own, so an earlier one can't hide whether this one was
  // reported.
  const auto isRefused = [&](i32 id, const auto& wanted, const char* needed) {
    Status own;
    task.set(id, wanted, own);
    EXPECT_EQ(describe(own), reported(code::wrongClass, {{report::attribute, id}, {report::neededValue, needed}}));
  };
  isRefused(samplesPerChannel, 10.9, natural);
  isRefused(samplesPerChannel, -1, natural);
  // Even 1.0 is refused, so it is the type that counts here and not just the value.
  isRefused(sampleMode, 1.0, "a whole number");
  // This is one more than 32 bits can hold; cut down to them it would silently become 0.
  isRefused(sampleMode, i64{1} << 32, "a whole number");
  isRefused(sampleClockRate, u"1000", "a number");
  isRefused(sampleClockRate, std::nan(""), "a number");
  isRefused(sampleClockSource, 1, "a name");
  // The refused values have left the earlier setting of 10 untouched.
  EXPECT_EQ(inForce<u64>(task, samplesPerChannel, status), 10);
}

TEST(HostTask, TellsAtEachUseWhyItWasNotMade) {
  using tUse = void (*)(tHostTask&, Status&);
  constexpr tUse uses[] = {
      [](tHostTask& task, Status& status) { task.add(u"Dev1/ai1", value::voltage, status); },
      [](tHostTask& task, Status& status) { task.set(attribute::inputMaximum, 1, status); },
      [](tHostTask& task, Status& status) { task.setSampleClock(value::finite, 1000, 10, status); },
      [](tHostTask& task, Status& status) { task.get(attribute::inputMaximum, status); },
      [](tHostTask& task, Status& status) { task.read(1, status); },
      [](tHostTask& task, Status& status) { task.write({1}, status); },
      [](tHostTask& task, Status& status) { task.waitUntilDone(status); },
      [](tHostTask& task, Status& status) { task.start(status); },
      [](tHostTask& task, Status& status) { task.stop(status); },
  };
  const tPlugged module("PXIe-R812");
  Status status;
  // The status is already fatal when the task is constructed, so the task is never made and has to
  // remember the reason.
  status.mergeCode(code::passwordWrong);  // of something else
  tHostTask task(u"Dev1/ai0", value::analogInput, status);
  for (const tUse use : uses) {
    // The caller's status is clean before each use, so the explanation can only come from the task
    // itself.
    status.clear();
    use(task, status);
    EXPECT_EQ(explain(status), "the password is wrong (passwordWrong)\n  so the task of Dev1/ai0 was not made");
  }
  status.clear();
  // The arrow reaches the task underneath, past the remembered reason; having no channels, it
  // refuses for that instead.
  task->start(status);
  EXPECT_EQ(status.code, code::noChannels);
}

TEST(HostTask, TellsWhatIsInForce) {
  const tPlugged module("PXIe-R812");
  Status status;
  tHostTask task(u"Dev1/ai0", value::analogInput, status);
  task.set(attribute::inputMaximum, 4, status);
  // The range is the one chosen for a maximum of 4 V, and the 1000 samples on the next line are a
  // default, as nothing has set them.
  EXPECT_EQ(task.get(attribute::inputRangeHigh, status), 10);
  EXPECT_EQ(task.get(attribute::samplesPerChannel, status), 1000);
  EXPECT_EQ(describe(status), "0");
  task.get(attribute::outputMaximum, status);
  EXPECT_EQ(status.code, code::attributeNotAvailable);
}

TEST(HostTask, CountsItsChannels) {
  const tPlugged input("PXIe-R821"), output("PXIe-R838", u"Dev2");
  input->bench.terminals = {{u"ai0", {.dc = 1}}, {u"Dev1/ai1", {.dc = 2}}, {u"ai2", {.dc = 0.003}}};
  Status status;
  {
    tHostTask task(u"Dev1/ai0:1", value::analogInput, status);
    task.add(u"Dev1/ai2", value::current, status);
    // The limit is meant for the current input only; the two voltage inputs keep theirs.
    task.set(attribute::inputMaximum, 0.01, status, u"Dev1/ai2");
    task.setSampleClock(value::finite, 1000, 2, status);
    const std::vector<f64> all = task.read(2, status);
    ASSERT_EQ(describe(status), "0");
    ASSERT_EQ(all.size(), 6);
    // Samples are grouped by channel, so a value's place is channel * 2 + sample: place 3 is the
    // second sample of ai1.
    for (const auto& [place, expected] : {std::pair(0, 1.0), {1, 1.0}, {2, 2.0}, {3, 2.0}, {4, 0.003}, {5, 0.003}})
      EXPECT_NEAR(all[place], expected, kStep) << place;
    // The task acquires only 2 samples per channel. Asking for 3 times out, but still hands over
    // those that exist.
    const std::vector<f64> fewer = task.read(3, status);
    EXPECT_EQ(status.code, code::readTimedOutByTask);
    EXPECT_EQ(fewer, all);
    status.clear();
    task.write({1}, status);
    EXPECT_EQ(status.code, code::noReaderOrWriter);
  }
  status.clear();
  tHostTask task(u"Dev2/ao0:1", value::analogOutput, status);
  task.set(attribute::outputMaximum, 10, status);
  task.set(attribute::outputMinimum, -10, status);
  task.write({3, 4}, status);
  EXPECT_EQ(describe(status), "0");
  EXPECT_NEAR(output->bench.level(u"ao1"), 4, kStep);
  EXPECT_NEAR(output->bench.level(u"Dev2/ao0"), 3, kStep);
  // One value can't be shared out between two channels.
  task.write({3}, status);
  EXPECT_EQ(status.code, code::sampleCountWrong);
}

TEST(HostTask, ReadsTheTemperatureOfAColdJunction) {
  const tPlugged module("PXIe-R869");
  Status status;
  // The same task is read at each temperature, so every read must fetch a new value. It gives the
  // raw reading, which is converted to degrees afterwards.
  tHostTask task(u"Dev1/_cjtemp3", value::analogInput, status);
  for (const f64 celsius : {0.0, 25.0, 60.0}) {
    module->temperature = celsius;
    EXPECT_NEAR(coldJunctionOfR869(task.read(1, status).at(0)), celsius, 0.001);
  }
}

TEST(HostTask, KeepsItsTimingWhenModulesJoin) {
  const tPlugged modules[] = {tPlugged("PXIe-R812"), tPlugged("PXIe-R814", u"Dev2"), tPlugged("PXIe-R814", u"Dev3"),
                              tPlugged("PXIe-R821", u"Dev4")};
  constexpr u64 samples = 20;
  Status status;
  tHostTask task(u"Dev1/ai0", value::analogInput, status);
  task.setSampleClock(value::finite, 2000, samples, status);
  task.set(attribute::pauseTriggerLevel, 1, status);  // the others have none
  // Each call reads the whole finite acquisition anew, so it also shows that the task still runs
  // after a change of its channels: with three modules it returns 60 values.
  const auto expectTiming = [&](u64 channels) {
    EXPECT_EQ(task.read(samples, status).size(), channels * samples);
    EXPECT_EQ(describe(status), "0");
    EXPECT_NEAR(inForce<f64>(task, attribute::sampleClockRate, status), 2000, 0.001);
    EXPECT_EQ(inForce<i32>(task, attribute::sampleMode, status), value::finite);
  };
  expectTiming(1);
  // The counter doubles as the device number: Dev2 joins when the task is to have 2 channels, Dev3
  // when it is to have 3.
  for (const u64 channels : {2, 3}) {
    SCOPED_TRACE(channels);
    task.add(modules::numbered(u"Dev", channels) + u"/ai0", value::voltage, status);
    expectTiming(channels);
  }
  task.add(u"Dev4/ai0", value::voltage, status);  // can't share a task
  EXPECT_EQ(status.code, code::notSupported);
  status.clear();
  // The refused channel must not linger in the task, which still has to run with its three
  // channels and the old timing.
  expectTiming(3);
}
