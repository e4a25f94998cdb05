#pragma once
// A measurement task as the host's users know it. An error names what is wrong: see host/explain.h.
#include <map>

#include "host/setting.h"
#include "platform/names.h"
#include "platform/os/library.h"
#include "platform/qxvdxfu/task.h"

class tHostTask {
 public:
  // Of "Dev1/ai0:3,Dev2/ai0". What goes wrong in here is told again whenever the task is used.
  tHostTask(const Wide& channels, i32 channelType, Status&, i32 measured = value::voltage);
  tHostTask(const tHostTask&) = delete;
  void add(const Wide& channels, i32 measured, Status&);  // a task can measure several things

  // Of the channels named, else of the whole task: its channels, clocks, triggers and buffers.
  void set(i32 id, const tSetting& wanted, Status&, const Wide& channels = u"");
  void setSampleClock(i32 mode, f64 rate, const tSetting& samplesPerChannel, Status&);
  f64 get(i32 id, Status&);  // a number in force, the first channel's where it has one

  // All samples of the first channel, then those of the next.
  std::vector<f64> read(u32 samplesPerChannel, Status&);
  void write(std::vector<f64> samples, Status&);
  void waitUntilDone(Status&);
  void start(Status&);  // only where no read or write does it
  void stop(Status&);
  nQXMSAI100::tTask* operator->() const { return task.get(); }  // what only tests need

 private:
  template <class F>
  void use(Status&, F&& step);  // the way of all members to the task
  nQXMSAI100::AttributeList find(i32 id, const Wide& channels, Status&) const;
  f64 look(i32 id) const;  // like `get`, whatever state the task is in; not a number: there is none
  bool isClocked() const;
  void checkBuffer(u32 samplesPerChannel, Status&) const;           // that a clocked output is to play
  std::string findMistake(const std::vector<Wide>& refused) const;  // empty: none
  void addHints(Status&) const;

  struct tDestroy {
    void operator()(nQXMSAI100::tTask* task) const {
      Status dropped;
      MAPIDestroyTask(task, nullptr, dropped);
    }
  };
  const std::shared_ptr<void> component = os::tComponent::share();  // stays loaded as long as the task needs it
  const i32 channelType;
  std::unique_ptr<nQXMSAI100::tTask, tDestroy> task;
  Status failure;  // of making the task
  std::vector<Wide> channels;
  std::map<Wide, Guid> modules;  // by their names
  u32 buffered = 0;              // samples of each channel that a clocked output plays when it starts
};
