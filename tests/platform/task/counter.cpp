// Tasks with a counter.
#include "experts.h"
#include "platform/qxtolk3ru/chip.h"

namespace {
struct tRanges : nQXTOLK3X100::iCounterRVIInitializer {
  static inline std::vector<u32> counters;
  void initializeDeviceRanges(u64, Map&, Status&) override {}
  void initializeTimingRanges(u64, Map& map, Status& status) override { set(map, attribute::startTriggerType, status); }
  void initializeChannelRanges(u64, u64, Map& map, Status& status) override {
    set(map, attribute::channelType, status);
  }
  void initializeMeasurement1Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement2Ranges(u32 counter, u32 kind, Chip chip, Map&, Status&) override {
    EXPECT_EQ(kind, 1u);
    EXPECT_NE(chip->names->tables[2][counter], nullptr);
    counters.push_back(counter);
  }
  void initializeMeasurement3Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement4Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement5Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement6Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement7Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement8Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement9Ranges(u32, Chip, Map&, Status&) override {}
  void initializeMeasurement10Ranges(u32, u32, Chip, Map&, Status&) override {}

 private:
  static void set(Map& map, i32 id, Status& status) {
    dynamic_cast<tAttribute<i32>&>(*map.getAttribute(id, status)).initializeValues(value::none, status);
  }
};
}  // namespace

TEST_F(tTasks, CounterKeepsItsSettingsAndHasNoSamples) {
  const auto ranges = registered<tRanges>("nOSTRAX100::tTOLK3CounterNotGarvelUSBRVIInitializer");
  tTask* task = nullptr;
  MAPICreateTask(task, {}, {}, {}, nullptr, {}, status);
  MAPICreateChannel(*task, {}, u"Dev1/_ctr3", value::pulseTicks, value::counterOutput, 0, {}, created, status);
  EXPECT_EQ(tRanges::counters, std::vector<u32>{3});
  AttributeList list;
  getChannelAttributeList(*task, attribute::channelType, {}, list, status);
  EXPECT_EQ(dynamic_cast<tAttribute<i32>&>(*list.at(0)).coerced, value::counterOutput);
  getTimingAttributePtrList(*task, {}, attribute::startTriggerType, list, status);
  EXPECT_EQ(dynamic_cast<tAttribute<i32>&>(*list.at(0)).coerced, value::none);
  task->start(status);
  EXPECT_EQ(stateOf(*task), 4u);
  EXPECT_EQ(task->getReader(), nullptr);
  EXPECT_EQ(task->getWriter(), nullptr);
  MAPIDestroyTask(task, nullptr, status);
}
