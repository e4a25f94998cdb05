#pragma once
// A measurement task as the host's users know it. An error names what is wrong: see host/explain.h.
#include <set>

#include "host/setting.h"
#include "platform/names.h"
#include "platform/os/library.h"
#include "platform/qxvdxfu/task.h"

class tHostTask {
 public:
  tHostTask(const Wide& channels, i32 channelType, Status&, i32 measured = value::voltage);  // "Dev1/ai0:3,Dev2/ai0"
  tHostTask(const tHostTask&) = delete;
  ~tHostTask();
  void add(const Wide& channels, i32 measured, Status&);  // a task can measure several things

  void setChannel(i32 id, const tSetting& wanted, Status&, const Wide& channels = u"");  // none: all of the task
  void setTiming(i32 id, const tSetting& wanted, Status&);  // what one module refuses may stay with others
  void setSampleClock(i32 mode, f64 rate, const tSetting& samplesPerChannel, Status&);
  f64 get(i32 id, Status&);  // a number in force, of the first channel or of the timing

  // All samples of the first channel, then those of the next.
  std::vector<f64> read(u32 samplesPerChannel, Status&);
  void write(std::vector<f64> samples, Status&);
  void waitUntilDone(Status&);
  nQXMSAI100::tTask* operator->() const { return task; }  // what else it can do: start, stop

 private:
  tHostTask(i32 channelType, Status&);  // without channels
  void set(const nQXMSAI100::AttributeList& attributes, const tSetting& wanted, Status&);
  f64 look(i32 id);        // like `get`, whatever state the task is in; not a number: there is none
  void addHints(Status&);  // what only the host knows of an error, while task and modules are still there

  const std::shared_ptr<void> component = os::tComponent::share();  // stays loaded as long as the task needs it
  const i32 channelType;
  nQXMSAI100::tTask* task = nullptr;
  std::vector<Wide> channels;
  std::set<Wide> modules;  // also of channels that were refused
};
