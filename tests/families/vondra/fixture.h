/*
 * Gives a test one task on a simulated module that is plugged in before the test and unplugged
 * after it. create makes the task and its channels, the setters and setClock configure it, read
 * fetches volts through the task's reader, and takeTraffic empties the module's record of traffic
 * into a text. These calls share one status, apart from destroy and takeTraffic. task is null
 * until create has run, so create comes before whatever dereferences it.
 */
#pragma once
// A task on a simulated module.
#include <gtest/gtest.h>

#include "foundation/taskAttributes.h"
#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxvdxfu/task.h"
#include "tests/qxmiox/transfer/operations.h"
#include "tests/report.h"

using namespace nQXMSAI100;

class tMeasurement : public testing::Test {
 protected:
  tMeasurement() {
    module->isSimulated = true;
    modules::plugIn(module);
  }
  ~tMeasurement() override {
    // The task goes first, while its module is still plugged in.
    destroy();
    modules::unplug(module->getGUID());
  }
  void create(const Wide& channels, const Wide& name = {}) {  // "ai0:3"
    MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
    ASSERT_EQ(status.code, 0);
    addChannels(channels, name);
  }
  void addChannels(const Wide& channels, const Wide& name) {
    std::vector<Wide> created;
    MAPICreateChannel(*task, name, module->getName() + u"/" + channels, value::voltage, value::analogInput, 0, u"",
                      created, status);
    ASSERT_EQ(status.code, 0);
  }
  void destroy() {
    Status own;
    // exchange clears task, so after a test has called destroy itself the destructor does not pass
    // on a dangling pointer. own keeps an error that the test provoked in status out of this
    // check.
    MAPIDestroyTask(std::exchange(task, nullptr), nullptr, own);
    EXPECT_EQ(own.code, 0);
  }
  template <class T>
  void setTiming(i32 id, const T& value) {
    setTimingAttribute(*task, id, value, status);
  }
  template <class T>
  void setChannels(i32 id, const T& value) {
    setChannelAttribute(*task, id, value, status);
  }
  void setClock(f64 rate, i32 mode, u64 samples) {
    setTiming(attribute::sampleTimingType, value::sampleClock);
    setTiming(attribute::sampleClockRate, rate);
    setTiming(attribute::sampleMode, mode);
    setTiming(attribute::samplesPerChannel, samples);
  }
  std::vector<f64> read(u32 samples, u32 channels = 1) {  // volts, channel by channel
    // Channel c begins at index c * samples: with 10 samples of 2 channels, volts[10] is the first
    // of the second channel.
    std::vector<f64> volts(samples * channels);
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), samples);
    u64 count = 0;
    task->getReader()->read(1, samples, strategy, count, 0, status);
    EXPECT_EQ(count, samples) << describe(status);
    return volts;
  }
  std::string takeTraffic() {  // what the supervisors of the module were told
    std::string text;
    for (const modules::tTraffic& one : std::exchange(module->traffic, {}))
      if (one.number) addOperation(text, one.receiver, one.number);
    return text;
  }

  static Wide nextName() {  // the configuration remembers modules that are gone
    // One counter serves the whole process: Dev1, Dev2 and so on.
    static u32 number = 0;
    const std::string name = "Dev" + std::to_string(++number);
    return Wide(name.begin(), name.end());
  }
  std::shared_ptr<modules::tModule> module = std::make_shared<modules::tModule>("PXIe-R812", nextName());
  tTask* task = nullptr;
  Status status;
};
