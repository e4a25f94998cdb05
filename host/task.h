#pragma once
// A measurement task as the host's users know it. An error names what is wrong: see host/explain.h.
#include <set>

#include "host/setting.h"
#include "platform/qxvdxfu/task.h"

class tHostTask {
 public:
  tHostTask(const Wide& channels, i32 channelType, Status&, i32 measured = value::voltage);  // "Dev1/ai0:3,Dev2/ai0"
  tHostTask(const tHostTask&) = delete;
  ~tHostTask();
  nQXMSAI100::tTask* operator->() const { return task; }

  void add(const Wide& channels, i32 measured, Status&);  // a task can measure several things
  void setChannel(i32 id, const auto& wanted, Status& status, const Wide& channels = u"") {  // none: all of the task
    for (auto* one : findOfChannels(id, channels, status)) set(one, wanted, status);
  }
  void setTiming(i32 id, const auto& wanted, Status& status) {  // what one module refuses stays with those before it
    for (auto* one : findOfTiming(id, status)) set(one, wanted, status);
  }
  void setSampleClock(i32 mode, f64 rate, const auto& samples, Status& status) {
    setTiming(attribute::sampleTimingType, value::sampleClock, status);
    setTiming(attribute::sampleMode, mode, status);
    setTiming(attribute::sampleClockRate, rate, status);
    setTiming(attribute::samplesPerChannel, samples, status);
  }
  f64 get(i32 id, Status&);  // a number in force, of the first channel or of the timing

  // All samples of the first channel, then those of the next.
  std::vector<f64> read(u32 samplesPerChannel, Status&);
  void write(std::vector<f64> samples, Status&);
  void waitUntilDone(Status&);

 private:
  nQXMSAI100::AttributeList findOfChannels(i32 id, const Wide& channels, Status&);
  nQXMSAI100::AttributeList findOfTiming(i32 id, Status&);
  void set(nQXMEL200::iAttribute* attribute, const auto& wanted, Status& status) {
    if (status.isFatal()) return;
    if (setAttribute(attribute, wanted, status)) setAttributeStateNotVerified(*task, status);
    addHints(status);
  }
  f64 look(i32 id);        // the same, whatever state the task is in; not a number: there is none
  void addHints(Status&);  // what only the host knows of an error, while task and modules are still there

  const i32 channelType;
  nQXMSAI100::tTask* task = nullptr;
  u64 count = 0;           // of its channels
  std::set<Wide> modules;  // names
};
