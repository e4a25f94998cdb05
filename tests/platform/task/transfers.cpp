// Samples that a task reads and writes.
#include "experts.h"

namespace {
constexpr f64 kInputStep = 20 / 65534.0;
}

TEST_F(tTasks, InputChannelsKeepTheirOrderInBothForms) {
  modules[0]->bench.terminals[u"ai0"] = {5};
  modules[0]->bench.terminals[u"ai2"] = {-1};
  tTask& task = create(u"Dev1/ai2, Dev1/ai0");
  EXPECT_EQ(created, (std::vector<Wide>{u"Dev1/ai2", u"Dev1/ai0"}));
  setTiming(task, attribute::samplesPerChannel, u64{3});
  const auto volts = read(task, 3, 2);
  ASSERT_EQ(volts.size(), 6u);
  for (size_t i = 0; i < 6; ++i) EXPECT_NEAR(volts[i], i < 3 ? -1 : 5, kInputStep);
  std::array<i16, 6> codes{};
  u64 count = 0;
  task.getReader()->readRaw(1, 3, codes.data(), count, status);
  EXPECT_EQ(count, 3u);
  EXPECT_EQ(codes, (std::array<i16, 6>{-3277, 16384, -3277, 16384, -3277, 16384}));
  EXPECT_EQ(task.getWriter(), nullptr);
}

TEST_F(tTasks, FiniteTaskEndsWithItsLastSample) {
  tTask& task = create(u"Dev1/ai0");
  EXPECT_EQ(read(task, 4).size(), 4u);
  EXPECT_EQ(stateOf(task), 4u);
  MAPIWaitUntilDone(task, 0.1, status);
  EXPECT_EQ(takeCode(), code::readTimedOutByTask);  // six samples wait for a reader
  EXPECT_EQ(read(task, 6).size(), 6u);
  EXPECT_EQ(stateOf(task), 3u);  // begun by a read, ended by a read
  MAPIWaitUntilDone(task, 0.1, status);
  EXPECT_EQ(read(task, 10).size(), 10u);

  task.start(status);
  EXPECT_EQ(read(task, 15).size(), 10u);  // what arrived is delivered
  EXPECT_EQ(takeCode(), code::readTimedOutByTask);
  EXPECT_EQ(stateOf(task), 4u);  // begun by its user
  task.stop(status);
  EXPECT_EQ(read(task, 1, 1, 0).size(), 0u);
  EXPECT_EQ(takeCode(), code::readTimedOutByTask);
}

TEST_F(tTasks, ContinuousReadsFollowTheSignalWithoutGap) {
  modules[0]->bench.terminals[u"ai0"] = {0, 8, 0.01, 0};
  tTask& task = create(u"Dev1/ai0");
  setTiming(task, attribute::sampleMode, value::continuous);
  auto values = read(task, 50000);  // more than a block
  for (const f64 next : read(task, 50000)) values.push_back(next);
  ASSERT_EQ(values.size(), 100000u);
  for (size_t i = 1; i < values.size(); ++i) ASSERT_LT(std::abs(values[i] - values[i - 1]), 0.002) << i;
  EXPECT_NEAR(values[25000], 8, 0.001);  // a quarter of the period at 1 kHz
  MAPIWaitUntilDone(task, 0.1, status);
  EXPECT_EQ(takeCode(), code::readTimedOutByTask);
}

TEST_F(tTasks, OnDemandTaskRunsForOneTransfer) {
  modules[0]->bench.terminals[u"ai0"] = {2};
  tTask &inputs = create(u"Dev1/ai0"), &outputs = create(u"Dev3/ao0", value::analogOutput);
  for (tTask* task : {&inputs, &outputs}) setTiming(*task, attribute::sampleTimingType, value::onDemand);
  EXPECT_NEAR(read(inputs, 1)[0], 2, kInputStep);
  EXPECT_EQ(write(outputs, {1.5}), 1u);
  EXPECT_NEAR(modules[2]->bench.level(u"ao0"), 1.5, 1e-6);
  EXPECT_EQ(stateOf(inputs), 3u);
  EXPECT_EQ(stateOf(outputs), 3u);
  EXPECT_EQ(write(outputs, {1}, 0), 0u);  // nothing takes it
  EXPECT_EQ(takeCode(), code::readTimedOutByTask);
}

TEST_F(tTasks, BufferedOutputPlaysAndKeepsItsLastLevel) {
  tTask& task = create(u"Dev3/ao0", value::analogOutput);
  EXPECT_EQ(write(task, {1, 2, 3}, 0), 3u);
  EXPECT_EQ(stateOf(task), 3u);
  EXPECT_EQ(modules[2]->bench.level(u"ao0"), 0);
  task.start(status);
  EXPECT_NEAR(modules[2]->bench.level(u"ao0"), 3, 1e-6);
  task.stop(status);

  EXPECT_EQ(write(task, {4, 5}), 2u);
  EXPECT_EQ(stateOf(task), 4u);
  MAPIWaitUntilDone(task, 0.1, status);
  EXPECT_EQ(stateOf(task), 3u);  // its settings can change again
  EXPECT_NEAR(modules[2]->bench.level(u"ao0"), 5, 1e-6);

  EXPECT_EQ(write(task, {6, 11}), 0u);  // the second one is out of range, so the first stays here, too
  EXPECT_EQ(takeCode(), code::valueOutOfRange);
  EXPECT_NEAR(modules[2]->bench.level(u"ao0"), 5, 1e-6);
  const i32 code = 1 << 20;
  u64 count = 0;
  task.getWriter()->writeRaw(1, 1, &code, count, status);
  EXPECT_EQ(count, 1u);
  EXPECT_NEAR(modules[2]->bench.level(u"ao0"), code * tTestChannel::kOutputWeight, 1e-9);
}

TEST_F(tTasks, DeviceWithoutStreamTakesNoSamples) {
  struct tGenerator : tTestOutputs {
    Object* getInterface(const Class& type, Status& status) override {
      const bool isStream = type == nQXORB100::classOf<nQXMSEL200::iTerminalProviderExpert>();
      return isStream ? nullptr : tTestOutputs::getInterface(type, status);
    }
  };
  const auto generator = registered<tGenerator>("test::tOutputs");
  tTask& task = create(u"Dev3/ao0", value::analogOutput);
  EXPECT_EQ(write(task, {1, 2}), 0u);
  EXPECT_EQ(takeCode(), code::notSupported);
  destroy(&task);
}

TEST_F(tTasks, TwoTasksShareAModule) {
  modules[0]->bench.terminals[u"ai0"] = {1};
  modules[0]->bench.terminals[u"ai1"] = {2};
  tTask &first = create(u"Dev1/ai0"), &second = create(u"Dev1/ai1");
  first.start(status);
  EXPECT_NEAR(read(second, 10)[9], 2, kInputStep);
  destroy(&second);
  EXPECT_NEAR(read(first, 10)[9], 1, kInputStep);
}

TEST_F(tTasks, ReferencedBridgeReadsInItsOwnUnit) {
  struct tExcited : tTestInputs {
    iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& physical,
                                        Status& status) override {
      auto* channel = tTestInputs::createChannelExpert(name, physical, status);
      dynamic_cast<tAttributes&>(*channel).add(attribute::excitationActualValue, 2.5, nullptr);
      return channel;
    }
  };
  const auto excited = registered<tExcited>("test::tInputs");
  modules[0]->bench.terminals[u"ai0"] = {5};
  for (const auto& [type, expected] : {std::pair{value::bridge, 2.0}, {value::voltage, 5.0}}) {
    tTask* task = nullptr;
    MAPICreateTask(task, {}, {}, {}, nullptr, {}, status);
    MAPICreateChannel(*task, {}, u"Dev1/ai0", type, value::analogInput, 0, {}, created, status);
    EXPECT_NEAR(read(*task, 10)[0], expected, kInputStep);
    MAPIDestroyTask(task, nullptr, status);
  }
}
